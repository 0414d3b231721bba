/*
 * Turns the costume slots into one Costume and puts that on a body. Collecting goes through the
 * slots in ascending order and offers each item first as an attachment by its kind, then by its
 * slot, and last as armour. Armour is then laid over the roles of the PartCache, and attachments
 * are hung on the bones unless a setting hides them. A separate check compares the same slots with
 * what the body still carries, so that a caller can tell when to dress it again.
 */
#include "world/avatar/dress/costume_items.h"

#include "model/items/item_craft_tables.h"
#include "model/items/item_database.h"
#include "model/items/item_slot_map.h"
#include "world/avatar/dress/attachment_basics.h"
#include "world/avatar/dress/bone_lookup.h"
#include "world/avatar/dress/costume_plugs.h"
#include "world/avatar/dress/part_cache.h"
#include "world/avatar/dress/part_stems.h"
#include "world/avatar/dress/pathos_glow.h"
#include "world/avatar/dress/player_equip_applier.h"
#include "world/avatar/dress/plug_effects.h"

namespace Dress {

namespace {

using namespace QelItemSlotMap;
using QelPlayerEquipApplier::Hidden;
using QelPlayerEquipApplier::ItemIdAt;
using QelPlayerEquipApplier::Items;

uint8_t CosmeticKind(uint32_t itemId) {
  const QelItemResolved item = QelItemDatabase::Resolve(itemId);
  // An item that does not resolve has kind 0 and is left to its slot.
  return item.Ok() ? InferVisualAttach(item) : 0;
}

// ---- Collecting. Each step tells whether it has dealt with the item.

bool TakeFirst(uint32_t& place, uint32_t itemId) {
  // True even when the place is taken: a second wing found by kind is thus dropped and not tried
  // as armour as well.
  if (place == 0) place = itemId;
  return true;
}

bool TakeFirst(Costume::Plug& place, Costume::Plug item) {
  if (place.itemId == 0) place = item;
  return true;
}

bool TakePlug(Costume& costume, Costume::Plug item, uint8_t kind) {
  switch (kind) {
    // Gloves without a pathos resource are not dealt with here and go on to the choice by slot.
    case ItemSlotCosprePathosGloves: return PathosResource(item.itemId) && TakeFirst(costume.pathos, item.itemId);
    case ItemSlotCospreWings: return TakeFirst(costume.wing, item);
    case ItemSlotCospreFairy: return TakeFirst(costume.fairy, item);
    case ItemSlotCospreTatto: return TakeFirst(costume.tattoo, item);
    case ItemSlotCospreTalisman: return TakeFirst(costume.talisman, item);
    case ItemSlotCospreEmblem: return TakeFirst(costume.emblem, item.itemId);
    default: return false;
  }
}

bool TakeBySlot(Costume& costume, Costume::Plug item) {
  switch (item.slot) {
    // The slot's own item replaces one that came here by its kind from an earlier slot, whereas
    // TakeFirst would keep the earlier one.
    case CospArrWings: costume.wing = item; break;
    case CospArrFairy: costume.fairy = item; break;
    case CospArrTattoo: costume.tattoo = item; break;
    case CospArrTalisman: costume.talisman = item; break;
    case CospArrGlove:
    case CospArrGlove2:
      // An item in a glove slot ends here even without a resource, so it does not go on to the
      // armour step.
      if (PathosResource(item.itemId)) TakeFirst(costume.pathos, item.itemId);
      break;
    // Items at a bag index count as dealt with and show nothing.
    default: return IsCospBagIndex(item.slot);
  }
  return true;
}

bool TakeCosplay(Costume& costume, uint32_t itemId) {
  const auto row = QelItemCraftTables::TryCosplay(itemId);
  if (!row) return false;
  // A cosplay item is a whole outfit, and each part it names replaces what was collected so far. A
  // 0 in the row leaves that place alone, so an outfit without a helmet keeps the one already
  // found.
  if (row->Helmet) costume.helmet = row->Helmet;
  if (row->Upper) costume.upper = row->Upper;
  if (row->Lower) costume.lower = row->Lower;
  if (row->Hands) costume.hands = row->Hands;
  if (row->Feet) costume.feet = row->Feet;
  Trace("[Equip] Cosplay item={} upper={} lower={} hands={} feet={} helmet={} face={}", itemId, row->Upper, row->Lower,
        row->Hands, row->Feet, row->Helmet, row->Face);
  return true;
}

bool TakeArmorByKind(Costume& costume, uint32_t itemId, uint8_t kind) {
  switch (kind) {
    case ItemSlotCosprePathosGloves: return TakeFirst(costume.pathos, itemId);
    case ItemSlotCosprePauldron: return TakeFirst(costume.upper, itemId);
    case ItemSlotCosprePants: return TakeFirst(costume.lower, itemId);
    case ItemSlotCospreHelmet: return TakeFirst(costume.helmet, itemId);
    case ItemSlotCospreGloves: return TakeFirst(costume.hands, itemId);
    case ItemSlotCospreBoots: return TakeFirst(costume.feet, itemId);
    default: return false;
  }
}

void TakeArmor(Costume& costume, Costume::Plug item, uint8_t kind) {
  const auto [itemId, slot] = item;
  if (!QelItemDatabase::Resolve(itemId).Ok())
    return WarnMissOnce(itemId, 0, Miss::CostumeItem, fmt::format("[Equip] Cospre resolve miss item={}", itemId));
  // An outfit is looked for before the slot is considered, so one lying in the breast slot fills
  // all its places instead of only the upper one.
  if (slot <= CospArrExtra && TakeCosplay(costume, itemId)) return;
  if (slot == CospArrHelmet)
    costume.helmet = itemId;
  else if (slot == CospArrBreast)
    costume.upper = itemId;
  else
    TakeArmorByKind(costume, itemId, kind);
}

// ---- Putting on

// A costume replaces only the roles for which it has a part. A role without an item of its own tries the set's.
void ApplyCospreArmorSet(PartCache& parts, uint8_t race, const Costume& costume) {
  uint32_t set = 0;
  // The first item among upper, lower, hands and feet stands for the set. With lower 700 and feet
  // 800 the set is 700: upper and hands try 700, and feet keep 800. The helmet neither gives the
  // set nor borrows from it.
  for (uint32_t itemId : {costume.upper, costume.lower, costume.hands, costume.feet}) TakeFirst(set, itemId);
  Trace("[Equip] Cospre armor set helmet={} upper={} lower={} hands={} feet={} set={}", costume.helmet, costume.upper,
        costume.lower, costume.hands, costume.feet, set);
  const auto orSet = [&](uint32_t itemId) { return itemId ? itemId : set; };
  const auto tryRole = [&](PartRole role, uint32_t itemId) {
    // The stem is tested first because ApplyArmorRole begins by restoring the body's own part,
    // which would wipe out the ordinary armour of a role that the costume does not cover.
    if (!ResolvePartStemForRole(itemId, race, role).empty()) parts.ApplyArmorRole(role, itemId, race);
  };
  tryRole(PartRole::HairHelmet, costume.helmet);
  tryRole(PartRole::Upper, orSet(costume.upper));
  // A robe covers the legs, so the lower part is hidden even if the costume has a lower item.
  if (IsRobeItem(orSet(costume.upper)))
    parts.HidePartRole(PartRole::Lower);
  else
    tryRole(PartRole::Lower, orSet(costume.lower));
  tryRole(PartRole::Hands, orSet(costume.hands));
  tryRole(PartRole::Feet, orSet(costume.feet));
}

void AttachPlugs(Node& body, const Bones& bones, const Costume& costume, Hidden hidden) {
  const auto shows = [](std::string_view label, uint32_t itemId, bool hide) {
    if (itemId != 0 && hide) Trace("[Equip] {} skip item={} — hide setting", label, itemId);
    return itemId != 0 && !hide;
  };
  const auto attach = [&](std::string_view label, Costume::Plug plug, bool hide = false) {
    if (shows(label, plug.itemId, hide)) AttachCosmeticPlug(body, bones, plug.itemId, plug.slot, label);
  };
  if (shows(Label::Pathos, costume.pathos, hidden.pathos)) AttachPathosGlow(body, bones, costume.pathos);
  attach(Label::Wing, costume.wing, hidden.wings);
  attach(Label::Fairy, costume.fairy, hidden.fairy);
  attach(Label::Tattoo, costume.tattoo);
  attach(Label::Talisman, costume.talisman);
  // Costume keeps no slot for the emblem, so the extra slot is named. AttachCosmeticPlug uses the
  // slot only for its log line.
  attach(Label::Emblem, {costume.emblem, CospArrExtra});
}

}  // namespace

Costume CollectCostume(Items cospre) {
  Costume costume;
  for (int slot = 0; slot < int(cospre.size()); ++slot) {
    const Costume::Plug item{ItemIdAt(cospre, slot), slot};
    if (item.itemId == 0) continue;
    const uint8_t kind = CosmeticKind(item.itemId);
    // The order matters: kind outranks slot, and armour gets only what both have refused. Since
    // slots ascend, the first item for a place is the one in the lowest slot.
    if (!TakePlug(costume, item, kind) && !TakeBySlot(costume, item)) TakeArmor(costume, item, kind);
  }
  return costume;
}

void ApplyCospreItems(Node& body, std::string_view avatarId, uint8_t race, Items cospre, Hidden hidden) {
  // Comes before the test for emptiness, so that taking off the last costume item also removes its
  // attachments.
  ClearCosprePlugs(body);
  if (cospre.empty()) return;
  PartCache& parts = PartCache::Ensure(body, avatarId);
  const Bones bones = ResolveBonesOrdered(body, avatarId);
  const Costume costume = CollectCostume(cospre);
  // Roles without a costume part keep what they show now, so ordinary armour has to be on the body
  // before this.
  ApplyCospreArmorSet(parts, race, costume);
  AttachPlugs(body, bones, costume, hidden);
}

bool CospreStillAttached(Node& body, Items cospre, Hidden hidden) {
  const auto isThere = [&](std::string_view label) {
    // Matches the start of the names that costume plugs are given, whatever stem follows the
    // label.
    const std::string prefix = fmt::format("{}{}", kCostumePrefix, label);
    return FirstBelow(body, [&](const Node& node) { return node.Name().starts_with(prefix); }) != nullptr;
  };
  const auto isLost = [&](std::string_view label, CospSlot slot) {
    // A wing, fairy or talisman whose node is there but whose effects have died counts as lost
    // too.
    return ItemIdAt(cospre, slot) != 0 && !(isThere(label) && QelCosprePlugFx::PlugsFxLive(body, label));
  };
  // A hidden attachment is absent on purpose and must not count as lost, or the check would fail
  // each time.
  if (!hidden.wings && isLost(Label::Wing, CospArrWings)) return false;
  if (!hidden.fairy && isLost(Label::Fairy, CospArrFairy)) return false;
  if (isLost(Label::Talisman, CospArrTalisman)) return false;
  const bool pathos = PathosResource(ItemIdAt(cospre, CospArrGlove)) || PathosResource(ItemIdAt(cospre, CospArrGlove2));
  if (!hidden.pathos && pathos && !(isThere(Label::Pathos) && QelPathosHandFx::HandsFxLive(body))) return false;
  const uint32_t extra = ItemIdAt(cospre, CospArrExtra);
  // The extra slot may hold other things than an emblem, so it counts only when the item's kind
  // says so. For an emblem the node alone is enough.
  return extra == 0 || CosmeticKind(extra) != ItemSlotCospreEmblem || isThere(Label::Emblem);
}

}  // namespace Dress
