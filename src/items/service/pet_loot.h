#pragma once
#include "net/records/item_data.h"

struct QelPlayerState;

// The familiar's own slot. With the right item in it, the server collects loot for the player.
namespace QelPetLoot {
constexpr uint32_t AutoLootItemId = 700012000;
constexpr uint8_t WirePos = 3;  // of the slot, among the familiar's

inline QelItemData Item;       // what lies there
inline bool AutoLoot = false;  // the server collects

bool IsLootItem(uint32_t itemId);    // it belongs into the slot
bool IsAutoLootId(uint32_t itemId);  // and makes the server collect
bool HasAutoLootEquipped();
bool FamiliarInPetSlot(const QelPlayerState& player);

void SetItem(const QelItemData& item);
void SetAutoLoot(bool on);
void RequestAutoLoot();  // once, until it is answered
void Clear();
}  // namespace QelPetLoot
