/*
 * Sorts upgrade materials by id and tells which of them may lie together and fit the item,
 * answering with a refusal text or with nothing. PlaceRequirementError judges one piece about to
 * be added and passes it through ComboError; DescribeSendError judges the finished set. Both use
 * Tally to sum up what is placed. Where several rules are broken, the order of the checks decides
 * which text comes back. The lookups of QelUpgradeSettings at the end stand apart and search its
 * own tables.
 */
#include "model/items/upgrade_catalog.h"

#include "model/items/item_database.h"

namespace QelUpgradeCatalog {
namespace {

using Scroll = QelUpgradeScrollType;
using namespace QelUpgradeIds;

// Both ends belong to the range, but only ids a whole number of steps above first count. With
// first 379016000 and step 1000, 379017000 is in and 379017500 is not.
struct ScrollRange {
  uint32_t first, last, step;
  Scroll type;
};
// The ranges don't overlap, so their order has no effect; if two did, GetScrollType would take the
// earlier. The step of a single id is 1 because the remainder by 0 is undefined.
constexpr ScrollRange kScrolls[] = {
    {379016000, 379035000, 1000, Scroll::HighClass},
    {379138000, 379141000, 1000, Scroll::HighClass},
    {379205000, 379206000, 1000, Scroll::MiddleClass},
    {379208000, 379220000, 1000, Scroll::MiddleClass},
    {379221000, 379235000, 1000, Scroll::LowClass},
    {379255000, 379255000, 1, Scroll::LowClass},
    {HighToRebirth, HighToRebirth, 1, Scroll::HighToRebirth},
    {RebirthClass, RebirthClass, 1, Scroll::RebirthClass},
    {AccessoryScrollMin, AccessoryScrollMax, 1, Scroll::AccessoriesClass},
    {ClassScroll, ClassScroll, 1, Scroll::ClassScroll},
};

constexpr std::string_view kLogosWithTrina = "Cannot use Blessing Logos with Trina.";
constexpr std::string_view kLowWithMid = "Cannot use Low and Mid Trina together.";
constexpr std::string_view kTrinaWithKarivdis = "Cannot use Trina and Karivdis together.";
constexpr std::string_view kWrongScroll = "That scroll does not match this item class.";

// What lies on the anvil beside the item itself.
struct Tally {
  // Sorts each id into one of three groups, with scrolls tested before copies. A scroll, the
  // origin twice and a Ring Trina give that scroll, copies 2 and one extra. Zeros are skipped, so
  // empty places may be passed along.
  Tally(Ids placed, uint32_t originId) {
    for (uint32_t id : placed) {
      if (id == 0) continue;
      if (GetScrollType(id) != Scroll::Invalid)
        scroll = scroll == Scroll::Invalid ? GetScrollType(id) : scroll;
      else if (id == originId)
        ++copies;
      else
        extras.push_back(id);
    }
  }
  // Looks among the extras alone; neither scrolls nor copies of the origin are found here.
  bool Has(uint32_t id) const { return std::ranges::count(extras, id); }

  Scroll scroll = Scroll::Invalid;  // the first one
  int copies = 0;
  std::vector<uint32_t> extras;
};

Error ErrorIf(bool wrong, std::string_view text) { return wrong ? Error(text) : std::nullopt; }

Error TrinaError(uint32_t itemId, const Tally& placed, bool accessory) {
  if (placed.Has(BlessingLogos)) return kLogosWithTrina;
  if ((IsLowTrina(itemId) || IsMiddleTrina(itemId)) && (placed.Has(LowTrina) || placed.Has(MiddleTrina)))
    return kLowWithMid;
  if ((IsTrina(itemId) || IsKarivdis(itemId)) && (placed.Has(Trina) || placed.Has(Karivdis))) return kTrinaWithKarivdis;
  if (IsRingTrina(itemId) && placed.Has(RingTrina)) return "Only one Ring Trina can be placed.";
  // Without accessory, one extra of whatever kind blocks the next, and the tests above just choose
  // a more exact text. With accessory, those tests are the whole limit: a Low Trina may join a
  // Ring Trina, for example.
  return ErrorIf(!accessory && !placed.extras.empty(), "Only one Trina / Karivdis / Logos can be placed.");
}

// DescribeSendError calls this once Blessing Logos is among the extras, with an originId that
// isn't 0.
Error LogosError(const Tally& placed, uint32_t originId) {
  if (placed.Has(LowTrina) || placed.Has(MiddleTrina) || placed.Has(Karivdis) || placed.Has(Trina))
    return kLogosWithTrina;
  if (placed.scroll == Scroll::HighToRebirth || placed.scroll == Scroll::AccessoriesClass)
    return "Blessing Logos cannot be used with this scroll.";
  return ErrorIf(!LogosAllowedOnItem(ItemTypeOf(originId)),
                 "Blessing Logos only works on Unique / Upgrade / Reverse items.");
}

// An item without a basic record gives a default one, so callers get default field values and need
// no check.
QelItemBasic BasicOf(uint32_t itemId) { return QelItemDatabase::Resolve(itemId).Basic.value_or(QelItemBasic()); }

}  // namespace

Scroll GetScrollType(uint32_t itemId) {
  // The lower bound is tested before the subtraction, which would wrap around for smaller unsigned
  // ids.
  for (const ScrollRange& range : kScrolls)
    if (itemId >= range.first && itemId <= range.last && (itemId - range.first) % range.step == 0) return range.type;
  return Scroll::Invalid;
}

bool IsAccessoryScroll(uint32_t itemId) { return GetScrollType(itemId) == Scroll::AccessoriesClass; }
bool IsWeaponScroll(uint32_t itemId) { return GetScrollType(itemId) != Scroll::Invalid && !IsAccessoryScroll(itemId); }

bool IsAnyTrina(uint32_t itemId) {
  return IsTrina(itemId) || IsKarivdis(itemId) || IsLowTrina(itemId) || IsMiddleTrina(itemId) || IsRingTrina(itemId);
}

bool IsExtraMaterial(uint32_t itemId) { return IsAnyTrina(itemId) || IsLogos(itemId); }
bool IsLegacyCompound(uint32_t itemId) { return BasicOf(itemId).DwEffectID2 == 255; }

bool IsWeaponMaterial(uint32_t itemId) {
  // Ring Trina is the one extra material that doesn't count for weapons.
  return IsWeaponScroll(itemId) || (IsExtraMaterial(itemId) && !IsRingTrina(itemId)) || IsLegacyCompound(itemId);
}

bool ScrollMatchesItemClass(Scroll scroll, int16_t itemClass) {
  const auto takes = [scroll](std::initializer_list<Scroll> kinds) {
    // No scroll is no mismatch, so Invalid passes for each class. Class 3, for example, takes
    // HighClass but refuses LowClass.
    return scroll == Scroll::Invalid || std::ranges::count(kinds, scroll);
  };
  switch (itemClass) {
    case 1: return takes({Scroll::LowClass, Scroll::MiddleClass, Scroll::HighClass, Scroll::ClassScroll});
    case 2: return takes({Scroll::MiddleClass, Scroll::HighClass, Scroll::HighToRebirth, Scroll::ClassScroll});
    case 3: return takes({Scroll::HighClass, Scroll::HighToRebirth, Scroll::ClassScroll});
    case 4: return takes({Scroll::RebirthClass});
    case 8: return takes({Scroll::AccessoriesClass});
    default: return true;
  }
}

bool LogosAllowedOnItem(uint8_t itemType) {
  using namespace QelItemAttrib;
  return itemType == Unique || itemType == Upgrade || itemType == Reverse || itemType == Reverse + 1;
}

int16_t ItemClassOf(uint32_t itemId) { return BasicOf(itemId).SiItemClass; }
uint8_t GradeOf(uint32_t itemId) { return BasicOf(itemId).ByGrade; }

uint8_t ItemTypeOf(uint32_t itemId) {
  const QelItemResolved item = QelItemDatabase::Resolve(itemId);
  // A resolved item may still lack Ext, so both are tested; the type is then 0.
  return item.Ok() && item.Ext ? item.Ext->ByMagicOrRare : 0;
}

// Checks the new piece against those placed, not against the origin's class or type. Scrolls are
// counted apart from extras, so one scroll and one Trina go together, while a second of either is
// refused.
Error ComboError(uint32_t itemId, Ids alreadyPlaced, uint32_t originId, bool accessory) {
  const Tally placed(alreadyPlaced, originId);
  if (GetScrollType(itemId) != Scroll::Invalid)
    return ErrorIf(placed.scroll != Scroll::Invalid, "Only one upgrade scroll can be placed.");
  if (IsAnyTrina(itemId)) return TrinaError(itemId, placed, accessory);
  if (IsLogos(itemId)) return ErrorIf(!placed.extras.empty(), "Only one Blessing Logos can be placed.");
  return ErrorIf(!accessory && !placed.extras.empty(), "Only one extra material can be placed.");
}

Error PlaceRequirementError(uint32_t itemId, Ids alreadyPlaced, uint32_t originId, bool accessory) {
  if (accessory) {
    if (IsLogos(itemId)) return "Blessing Logos cannot be used on accessories.";
    if (IsAnyTrina(itemId) || IsAccessoryScroll(itemId) || IsLegacyCompound(itemId))
      return ComboError(itemId, alreadyPlaced, originId, true);
    // The test for a missing origin also keeps an itemId of 0 from passing as the same accessory.
    return ErrorIf(!originId || itemId != originId,
                   "Only the same accessory, an accessory scroll, or Ring Trina goes here.");
  }
  if (!IsWeaponMaterial(itemId)) return "Only upgrade scrolls, Trina, Karivdis, or Blessing Logos go here.";
  // Without an origin there is no class to compare, so the combination decides alone. A scroll
  // placed before its item is still compared with it in DescribeSendError.
  if (const Error error = ComboError(itemId, alreadyPlaced, originId, false); error || !originId) return error;
  return ErrorIf(IsWeaponScroll(itemId) && !ScrollMatchesItemClass(GetScrollType(itemId), ItemClassOf(originId)),
                 kWrongScroll);
}

Error DescribeSendError(uint32_t originId, Ids materials, uint8_t upgradeOpcode) {
  if (!originId) return "Place an item to upgrade.";
  const bool accessory = upgradeOpcode == QelItemUpgradePacket::UpgradeAccessory;
  const Tally placed(materials, originId);
  if (placed.scroll == Scroll::Invalid) return accessory ? "Add an accessory scroll." : "Add a scroll / material.";
  if (!ScrollMatchesItemClass(placed.scroll, ItemClassOf(originId))) return kWrongScroll;
  // These pairs are tested again on the whole set, as this function doesn't rely on each piece
  // having gone through PlaceRequirementError.
  if (placed.Has(Karivdis) && placed.Has(Trina)) return kTrinaWithKarivdis;
  if (placed.Has(MiddleTrina) && placed.Has(LowTrina)) return kLowWithMid;
  if (const Error error = placed.Has(BlessingLogos) ? LogosError(placed, originId) : std::nullopt) return error;
  // Two copies beside the item itself make the three.
  return ErrorIf(accessory && placed.copies < 2, "Accessory upgrade needs 3 copies of the same item.");
}

void PackWeaponSlots(std::span<const QelItemUpgradePacket::Placed> placed,
                     std::span<QelItemUpgradePacket::Placed> slots) {
  std::vector ordered(placed.begin(), placed.end());
  const auto scroll = std::ranges::find_if(ordered, IsWeaponScroll, &QelItemUpgradePacket::Placed::ItemId);
  // Rotating keeps the order of the others, where a swap would not: Trina, Logos, scroll becomes
  // scroll, Trina, Logos.
  if (scroll != ordered.end()) std::rotate(ordered.begin(), scroll, scroll + 1);
  // slots[0] is left for the item. Pieces beyond the last slot are dropped and unused slots keep
  // what they held. Comparing i + 1 with the size, not i with size - 1, also holds for an empty
  // span.
  for (size_t i = 0; i < ordered.size() && i + 1 < slots.size(); ++i) slots[i + 1] = ordered[i];
}

}  // namespace QelUpgradeCatalog

std::optional<uint32_t> QelUpgradeSettings::TryGetNewItem(uint32_t originId, uint32_t scrollId) {
  const auto found = NewItem.find(PackKey(originId, scrollId));
  // A stored result of 0 counts as none.
  if (!originId || !scrollId || found == NewItem.end() || !found->second) return std::nullopt;
  return found->second;
}

std::optional<uint32_t> QelUpgradeSettings::TryGetCoins(uint8_t itemType, uint8_t grade, uint32_t slotA,
                                                        uint32_t slotB) {
  constexpr uint8_t kAnyGrade = 99;
  for (const Row& row : Settings) {
    const auto takes = [&](uint32_t itemId) { return row.r1 == itemId || row.r2 == itemId; };
    // Each slot only has to equal one of the row's two ids, so their order doesn't matter, and an
    // empty slot is matched by a 0 in the row. The first fitting row wins, so one with grade 99
    // hides a later one with the exact grade.
    if (row.t == itemType && (row.g == grade || row.g == kAnyGrade) && takes(slotA) && takes(slotB)) return row.c;
  }
  return std::nullopt;
}
