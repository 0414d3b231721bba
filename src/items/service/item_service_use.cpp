/*
 * Decides what using a bag item means: wearing it, opening a prompt or casting its skill.
 * TryUseConsumable notes the tapped slot in useBagHint and casts; ConsumeUsedItem then picks the
 * slot that pays and hands one piece to TakenItems. AcceptUsedItem and RestoreUsedItem later
 * settle that piece by skill id. The remaining functions recognise special items by id, with a
 * name search as a second way.
 */
#include "engine/base/log.h"
#include "items/service/item_service.h"
#include "items/service/pet_loot.h"
#include "items/service/taken_items.h"
#include "kit/pick.h"
#include "model/items/consumables.h"
#include "model/items/item_database.h"
#include "model/items/item_slot_map.h"
#include "model/skills/skill_database.h"
#include "model/skills/skill_kinds.h"
#include "model/trade/exchange_state.h"
#include "model/units/player_state.h"
#include "skills/skill_use.h"
#include "world/ports.h"

namespace {

constexpr uint32_t kGenieSpiritItemIds[] = {810305000, 810306000, 810378000, 811062000, 900772000,
                                            700091000, 700092000, 700093000, 700094000, 700095000};

int useBagHint = -1;  // the slot that the player has tapped, while its skill is on its way to being sent

// Empty slots are skipped before the test runs, so a test may count on a real item. Gives -1 when
// nothing fits.
template <class Test>
int FirstInBag(Test test) {
  const auto& bag = QelPlayerState::Current().Inventory;
  const auto found = std::ranges::find_if(bag, [&](const QelItemData& item) { return !item.IsEmpty() && test(item); });
  return found == bag.end() ? -1 : int(found - bag.begin());
}

// False when the item has no skill, the skill has no row, or there is no QelSkillUse to cast it.
// TryUseBag can then go on to treat the item as gear.
bool CastItemSkill(const QelItemResolved& item) {
  const uint32_t skillId = QelConsumables::ResolveConsumableSkillId(item);
  if (!skillId) return false;
  const QelSkillRow* skill = QelSkillDatabase::Find(skillId);
  if (!skill) LogWarning("[Item] Consumable skill missing id={}", skillId);
  auto* caster = QelSkillUse::Instance();
  if (!skill || !caster) return false;
  LogInfo("[Item] Use consumable '{}' skill={}", item.DisplayName(), skillId);
  return caster->Use(*skill);
}

}  // namespace

bool QelItemService::TryUseBag(int bagIndex) {
  const QelItemData* slot = SlotRef{SlotRef::Bag, bagIndex}.Item();
  const QelItemResolved item = slot ? QelItemDatabase::Resolve(slot->ItemId) : QelItemResolved();
  if (!item.Ok()) return false;
  // Loot items go to the shoulder slot, the one QelPetLoot reads. The move's result is final here,
  // so a refused move doesn't fall through to casting.
  if (QelPetLoot::IsLootItem(item.ItemId)) return TryMoveBagToEquip(bagIndex, QelInventoryLayout::Shoulder);
  // The order counts: the first that takes the item ends the search, and equipping is tried after
  // all three have declined.
  if (PromptMonsterStone(item) || UseSpecialItem(bagIndex, item) || TryUseConsumable(item, bagIndex)) return true;
  const int equipSlot = QelItemSlotMap::ResolveEquipSlot(item.Basic->ByAttachPoint, QelPlayerState::Current().Equipped);
  // An item with a place to wear it may also be usable from the hotkey bar, and such an item isn't
  // equipped by a tap unless it is a familiar.
  const bool isGear =
      equipSlot >= 0 && (QelItemDatabase::IsFamiliar(item.ItemId) || !QelItemSlotMap::CanHotkeyUse(item));
  return (isGear || IsCospreItem(item)) && TryEquipFromBag(bagIndex);
}

bool QelItemService::TryUseConsumable(const QelItemResolved& item, int bagIndex) {
  // Asked again here because callers can come in without TryUseBag.
  if (PromptMonsterStone(item)) return true;
  // Set before the cast, since ConsumeUsedItem reads it once the skill is sent. It stays set after
  // a successful cast, as the sending may come later.
  useBagHint = bagIndex;
  if (CastItemSkill(item)) return true;
  // Left standing, the hint would steer a later skill to this slot.
  useBagHint = -1;
  return false;
}

bool QelItemService::BagMatches(const QelItemData& item, const QelSkillRow& skill) {
  if (item.IsEmpty()) return false;
  // Two ways to match: the skill's row names the item it uses up, or the item's own consumable
  // skill is this one. The plain id comparison comes first and spares a lookup.
  if (skill.dwExhaustItem == item.ItemId) return true;
  const QelItemResolved resolved = QelItemDatabase::Resolve(item.ItemId);
  return resolved.Ok() && QelConsumables::ResolveConsumableSkillId(resolved) == skill.dwID;
}

int QelItemService::FindConsumableBag(const QelSkillRow& skill, int hint) {
  const auto& bag = QelPlayerState::Current().Inventory;
  const auto isUsable = [&](const QelItemData& item) {
    // The index comes from the item's address, so the reference must point into the bag itself; a
    // copy would give a meaningless number. Items on offer in an exchange are not spent.
    return BagMatches(item, skill) && !QelExchangeState::Current().IsBeingOffered(int(&item - bag.data()));
  };
  const QelItemData* hinted = SlotRef{SlotRef::Bag, hint}.Item();
  // With hint 7, slot 7 is taken while it still matches; otherwise the first matching slot from
  // the front. A hint of -1 finds no item and goes straight to the search.
  return hinted && isUsable(*hinted) ? hint : FirstInBag(isUsable);
}

void QelItemService::ConsumeUsedItem(const QelSkillRow& skill) {
  // Cleared for whatever skill is sent, so a hint serves once. If no slot fits, Take receives -1
  // and does nothing.
  const int hint = std::exchange(useBagHint, -1);
  if (IsItemSkill(skill)) TakenItems::Take(FindConsumableBag(skill, hint), 1, skill.dwID);
}

void QelItemService::AcceptUsedItem(uint32_t skillId) {
  // Zero stands for no skill, as in CastItemSkill, so it settles nothing; RestoreUsedItem does the
  // same.
  if (skillId) TakenItems::Accept(skillId);
}

void QelItemService::RestoreUsedItem(uint32_t skillId) {
  if (skillId) TakenItems::GiveBack(skillId);
}

uint32_t QelItemService::ResolveHotkeySkillId(const QelItemResolved& item) {
  if (!item.Ok()) return 0;
  // Tried in this order, and the first within the hotkey range wins: 0, 45 and 500123 give 500123.
  // With none in range the answer is 0.
  const uint32_t candidates[] = {QelConsumables::ResolveConsumableSkillId(item), item.Ext ? item.Ext->DwEffectID1 : 0,
                                 item.Basic->DwEffectID1};
  return FirstOf(candidates, IsHotkeySkillId).value_or(0);
}

bool QelItemService::IsUnlimitedArrow(uint32_t itemId) {
  // Both ids are answered without a lookup: 0 gives false, the known arrow true.
  if (itemId == 0 || itemId == UnlimitedArrowItemId) return itemId != 0;
  const QelItemResolved item = QelItemDatabase::Resolve(itemId);
  return item.Ok() && ContainsFold(item.DisplayName(), "Unlimited Arrow");
}

bool QelItemService::HoldsUnlimitedArrow(std::span<const QelItemData> slots) {
  return std::ranges::any_of(slots, IsUnlimitedArrow, &QelItemData::ItemId);
}

bool QelItemService::HasUnlimitedArrow() {
  const QelPlayerState& player = QelPlayerState::Current();
  return HoldsUnlimitedArrow(player.Inventory) || HoldsUnlimitedArrow(player.Equipped) ||
         HoldsUnlimitedArrow(player.Cospre) || HoldsUnlimitedArrow(player.MagicBags);
}

bool QelItemService::IsGenieSpiritItem(uint32_t itemId, std::string_view displayName) {
  return std::ranges::count(kGenieSpiritItemIds, itemId) ||
         ContainsAny(displayName, {"spirit of genie", "genie spirit", "cin ruhu"});
}

int QelItemService::TryFindGenieSpirit() {
  // Two passes: the first compares without resolving any item, the second brings in display names.
  // A match of the first pass therefore wins even if it lies further back in the bag.
  const int byId = FirstInBag([](const QelItemData& item) { return IsGenieSpiritItem(item.ItemId, ""); });
  if (byId >= 0) return byId;
  return FirstInBag([](const QelItemData& item) {
    const QelItemResolved resolved = QelItemDatabase::Resolve(item.ItemId);
    return resolved.Ok() && IsGenieSpiritItem(item.ItemId, resolved.DisplayName());
  });
}

bool QelItemService::IsPersonalCapeVoucher(uint32_t itemId, std::string_view name) {
  // By name it takes a word from each group: "personal cape" passes, "cape" alone doesn't.
  return itemId == PersonalCapeVoucherId ||
         (ContainsAny(name, {"cape", "cloak", "pelerin"}) && ContainsAny(name, {"personal", "kisisel", "kişisel"}));
}
