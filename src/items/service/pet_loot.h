#pragma once

struct QelItemData;

// The familiar's own slot. With the right item in it, the server collects loot for the player.
namespace QelPetLoot {
constexpr uint32_t AutoLootItemId = 700012000;

void SetItem(const QelItemData& item);
void SetAutoLoot(bool on);
void RequestAutoLoot();  // once, until it is on
}  // namespace QelPetLoot
