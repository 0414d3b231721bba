/*
 * Answers the hunt's questions about the player's own bag, gear and party, and sends the uses that
 * follow from them. Nothing is cached: each call reads the current player state again, so an
 * answer holds only for the moment it is given. The checks for a return to town are small
 * predicates that TownReason tries in turn, each behind its own option. The use functions turn a
 * found bag slot into its index and pass that to the item service, whose result goes back to the
 * caller.
 */
#include "ui/screens/autohunt/hunt_supplies.h"

#include "engine/base/text.h"
#include "items/service/item_service.h"
#include "items/service/pet_loot.h"
#include "model/autohunt/genie_options.h"
#include "model/items/consumables.h"
#include "model/items/item_database.h"
#include "model/items/item_slot_map.h"
#include "model/skills/skill_class_gate.h"
#include "model/skills/skill_database.h"
#include "model/social/party_state.h"
#include "model/units/player_state.h"
#include "skills/skill_use.h"

namespace {

constexpr uint32_t ArrowItemId = 391010000;
constexpr int32_t kHighestToRepair = 99;

const QelPlayerState& Me() { return QelPlayerState::Current(); }

// Adds up whole stacks, with a count of 0 taken as one item. The limit itself is still enough:
// with a limit of 10, ten potions give false and nine give true, and a limit of 0 is never
// undercut.
bool PotionsBelow(int kind, uint16_t limit) {
  int64_t count = 0;
  for (const QelItemData& item : Me().Inventory)
    if (!item.IsEmpty() && QelGenieOptions::PotionKind(item.ItemId) == kind) count += std::max(item.Count, 1);
  return count < limit;
}

// Other job families never run out. For a rogue, arrows in the bag or worn both count, as does an
// unlimited supply.
bool OutOfArrows() {
  if (QelSkillClassGate::GetJobFamily(Me().ClassId) != QelSkillClassGate::JobFamily::Rogue) return false;
  if (QelItemService::HasUnlimitedArrow() || Me().CountInventoryItem(ArrowItemId) > 0) return false;
  return std::ranges::count(Me().Equipped, ArrowItemId, &QelItemData::ItemId) == 0;
}

// The own entry in the member list is skipped, or the player would count as company.
bool OthersAlive() {
  return std::ranges::any_of(QelPartyState::Current().Members, [](const QelPartyMember& member) {
    return member.SocketId != Me().SocketId && member.Hp >= 1;
  });
}

// An empty hand is not broken. The maximum above 1 is required because a durability of 0 says
// nothing about an item that cannot wear.
bool IsBrokenWeapon(QelInventoryLayout::EquipSlot hand) {
  const QelItemData& held = Me().Equipped[hand];
  if (held.IsEmpty() || held.Durability >= 1) return false;
  const QelItemResolved item = QelItemDatabase::Resolve(held.ItemId);
  return item.Ok() && QelItemSlotMap::IsWeaponClass(item.Basic->ByClass) && item.MaxDurability() > 1;
}

// Recognised by the name of the skill that the item casts, not by item id, so different hammer
// items match alike.
bool IsMagicHammer(const QelItemData& slot) {
  if (slot.IsEmpty()) return false;
  const QelItemResolved item = QelItemDatabase::Resolve(slot.ItemId);
  if (!item.Ok() || !QelConsumables::IsUsableConsumable(item)) return false;
  const QelSkillRow* skill = QelSkillDatabase::Find(QelConsumables::ResolveConsumableSkillId(item));
  return skill && EqualFold(skill->szName, "Magic Hammer");
}

}  // namespace

// The order is the priority: the first reason that applies is the one shown, even when several do.
std::string_view HuntSupplies::TownReason(const QelGenieOptions& options, bool sawParty) {
  using enum QelGenieOptions::Flag;
  const QelGenieWire& wire = options.Wire;
  if (wire.Other[TownWithoutHp] && PotionsBelow(QelConsumables::Hp, wire.HpItemCount))
    return "HP potions are under the town limit.";
  if (wire.Other[TownWithoutMp] && PotionsBelow(QelConsumables::Mp, wire.MpItemCount))
    return "MP potions are under the town limit.";
  if (wire.Other[TownWithoutArrows] && OutOfArrows()) return "Out of arrows.";
  // Without sawParty, a hunt begun alone would end at once.
  if (wire.Other[TownWithoutParty] && !InParty() && sawParty) return "The party broke up.";
  if (wire.Other[TownWhenLast] && InParty() && !OthersAlive()) return "You are the last one alive.";
  if (wire.Other[TownWhenWorn] &&
      (IsBrokenWeapon(QelInventoryLayout::HandRight) || IsBrokenWeapon(QelInventoryLayout::HandLeft)))
    return "Weapon durability is 0.";
  return "";
}

bool HuntSupplies::InParty() { return QelPartyState::Current().Members.size() >= 2; }

std::optional<int> HuntSupplies::FamiliarSatisfaction() {
  const auto& special = Me().Equipped[QelInventoryLayout::Shoulder].Special;
  if (!special || !QelPetLoot::FamiliarInPetSlot(Me())) return std::nullopt;
  return special->Satisfaction;
}

// Accepts a durability from 1 to 99 on gear that can wear. At 100 it is left alone, and at 0 it is
// not counted here either.
bool HuntSupplies::NeedsRepair() {
  return std::ranges::any_of(Me().Equipped, [](const QelItemData& worn) {
    if (worn.IsEmpty() || worn.Durability < 1 || worn.Durability > kHighestToRepair) return false;
    const QelItemResolved item = QelItemDatabase::Resolve(worn.ItemId);
    return item.Ok() && item.MaxDurability() > 1 && !item.IsStackable();
  });
}

// The bag comes first: when a stack with this id exists, its result is final and no skill is
// tried. An id of 0 is turned away before it could match a slot without an item.
bool HuntSupplies::UseItemOrSkill(uint32_t id) {
  if (id == 0) return false;
  const auto& bag = Me().Inventory;
  if (const auto stack = std::ranges::find(bag, id, &QelItemData::ItemId); stack != bag.end())
    return QelItemService::TryUseBag(int(stack - bag.begin()));
  const QelSkillRow* skill = QelSkillDatabase::Find(id);
  QelSkillUse* caster = QelSkillUse::Instance();
  return skill && caster && !caster->IsCasting() && caster->Use(*skill);
}

bool HuntSupplies::UseMagicHammer() {
  const auto& bag = Me().Inventory;
  const auto hammer = std::ranges::find_if(bag, IsMagicHammer);
  return hammer != bag.end() && QelItemService::TryUseBag(int(hammer - bag.begin()));
}
