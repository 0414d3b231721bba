/*
 * Keeps the gear and materials on the anvil as references to bag slots, and builds the upgrade
 * request from them. Taps and drops go through the rule checks, which either fill a slot or return
 * a refusal text. Taking gear off is remembered in _takenOff, and Pack later reads that when it
 * adds accessory copies by itself. Pack changes nothing on the anvil: it arranges a separate array
 * of pairs, with the gear first and the materials after it.
 */
#include "ui/screens/craft/upgrade_slots.h"

#include "model/items/item_database.h"
#include "model/items/item_slot_map.h"
#include "model/items/upgrade_catalog.h"

namespace {

namespace Catalog = QelUpgradeCatalog;
using Pair = QelItemUpgradePacket::Placed;
using Refusal = UpgradeSlots::Refusal;

// Fills the request's unused positions: id 0 marks a pair as empty for the loops below.
constexpr Pair kEmptyPair{.ItemId = 0, .BagPos = -1};
constexpr std::string_view kNoGear = "Only upgradeable gear goes in the anvil slot.";

// Where the server expects an accessory's materials: two copies, the scroll, and an extra.
constexpr int kCopySlots = 2, kScrollSlot = 2, kExtraSlot = 3;

Pair PairOf(const BagRef& placed) { return {placed.ItemId(), int8_t(placed.Slot())}; }
bool IsScroll(uint32_t itemId) { return Catalog::GetScrollType(itemId) != QelUpgradeScrollType::Invalid; }

}  // namespace

// ---- Rules

bool UpgradeSlots::IsAccessoryScroll(uint32_t itemId) {
  return Catalog::IsAccessoryScroll(itemId) || Catalog::IsRingTrina(itemId);
}

bool UpgradeSlots::CanUpgradeItem(uint32_t itemId) const {
  const QelItemResolved item = QelItemDatabase::Resolve(itemId);
  if (!item.Ok() || !item.Ext) return false;
  const uint8_t worn = item.Basic->ByAttachPoint;
  const uint8_t type = item.Ext->ByMagicOrRare;
  // Accessories must be worn as jewelry. For the other kinds the attach point may be at most
  // ItemSlotBoots.
  if (ForAccessories() ? !QelItemSlotMap::IsJewelry(worn) : worn > ItemSlotBoots) return false;
  return type == QelItemAttrib::Unique || type == QelItemAttrib::Upgrade || QelItemGrade::IsReverse(type);
}

Refusal UpgradeSlots::RequirementError(uint32_t itemId, int ignoredSlot) const {
  // An accessory is a material only as a copy: with an empty anvil slot any upgradeable one will
  // do, afterwards only the same id.
  if (ForAccessories() && CanUpgradeItem(itemId))
    return !_item || _item.ItemId() == itemId ? Refusal() : "Accessory copies must be the same item.";
  std::vector<uint32_t> others;
  for (int slot = 0; slot < ReqSlots; ++slot)
    if (slot != ignoredSlot && Material(slot)) others.push_back(Material(slot).ItemId());
  return Catalog::PlaceRequirementError(itemId, others, _item.ItemId(), ForAccessories());
}

bool UpgradeSlots::HasMaterial() const { return std::ranges::any_of(_materials, &BagRef::ItemId); }

std::optional<int> UpgradeSlots::MaterialSlotOf(int bag) const {
  for (int slot = 0; slot < ReqSlots; ++slot)
    if (Material(slot).Is(bag)) return slot;
  return std::nullopt;
}

// Scroll and extra have fixed places and are tried first; what is left can only be a copy for slot
// 0 or 1. No result means that no fitting slot is free.
std::optional<int> UpgradeSlots::AccessorySlotFor(uint32_t itemId) const {
  if (Catalog::IsAccessoryScroll(itemId) && IsFree(kScrollSlot)) return kScrollSlot;
  if (Catalog::IsExtraMaterial(itemId) && IsFree(kExtraSlot)) return kExtraSlot;
  for (int slot = 0; slot < kCopySlots; ++slot)
    if (IsFree(slot) && CanUpgradeItem(itemId)) return slot;
  return std::nullopt;
}

// Both callers run with an item on the anvil, so the comparison is with a real id.
bool UpgradeSlots::IsSpareCopy(int bag) const { return ItemAtBag(bag).ItemId == _item.ItemId() && !IsPlaced(bag); }

// One that has been moved in the bag since then may lie in any slot.
bool UpgradeSlots::WasTakenOff(int bag) const {
  // An entry whose reference no longer holds makes this true for every bag slot, so no copy at all
  // is then added unseen.
  return std::ranges::any_of(_takenOff, [=](const auto& entry) { return entry.first == bag || !entry.second; });
}

// ---- Placing

Refusal UpgradeSlots::PlaceByTap(int bag) {
  const uint32_t itemId = ItemAtBag(bag).ItemId;
  if (!itemId || IsPlaced(bag)) return std::nullopt;
  // The first upgradeable item goes to the anvil slot. Once that is taken, the same kind of item
  // falls through to the material rules.
  if (IsAllowedUpgradeItem(itemId)) return TrySetUpgrade(bag);
  if (const auto slot = ForAccessories() ? AccessorySlotFor(itemId) : std::nullopt) return TrySetMat(*slot, bag);
  if (RequirementError(itemId))
    return _item && CanUpgradeItem(itemId) ? "Upgrade slot already has an item." : "That item cannot be placed here.";
  for (int slot = 0; slot < ReqSlots; ++slot)
    if (IsFree(slot)) return TrySetMat(slot, bag);
  return "Material slots are full.";
}

Refusal UpgradeSlots::TrySetUpgrade(int bag) {
  // A bag slot already used as material is passed over, since it would otherwise be placed twice.
  if (ItemAtBag(bag).IsEmpty() || MaterialSlotOf(bag)) return std::nullopt;
  if (!CanUpgradeItem(ItemAtBag(bag).ItemId)) return kNoGear;
  _item = BagRef(bag);
  if (ForAccessories()) TryAutoPlaceAccessoryCopies();
  return std::nullopt;
}

// The inner loop ends as soon as the slot is filled, and a placed bag slot is no longer spare.
// With the item in bag slot 3 and copies in 5 and 9, slot 0 gets 5 and slot 1 gets 9.
void UpgradeSlots::TryAutoPlaceAccessoryCopies() {
  for (int slot = 0; slot < kCopySlots; ++slot)
    for (int bag = 0; bag < kBagSlots && IsFree(slot); ++bag)
      if (IsSpareCopy(bag)) _materials[size_t(slot)] = BagRef(bag);
}

Refusal UpgradeSlots::TrySetMat(int slot, int bag) {
  if (slot < 0 || slot >= ReqSlots || ItemAtBag(bag).IsEmpty()) return std::nullopt;
  // Placing a bag slot again where it already lies is allowed; from any other place it is ignored.
  if (IsPlaced(bag) && !Material(slot).Is(bag)) return std::nullopt;
  const Refusal refusal = RequirementError(ItemAtBag(bag).ItemId, slot);
  if (!refusal) _materials[size_t(slot)] = BagRef(bag);
  return refusal;
}

Refusal UpgradeSlots::DropOnUpgrade(int bag) {
  // Checked before anything is taken out, so a refusal leaves the anvil as it was.
  if (!CanUpgradeItem(ItemAtBag(bag).ItemId)) return kNoGear;
  // If the dropped item was a material it must leave that slot first, or TrySetUpgrade would
  // ignore it. The second call also notes the replaced gear as taken off.
  TakeOut(bag);
  TakeOut(_item.Slot());
  return TrySetUpgrade(bag);
}

Refusal UpgradeSlots::DropOnMat(int slot, int bag) {
  const auto source = MaterialSlotOf(bag);
  if (source == slot) return std::nullopt;
  TakeOut(Material(slot).Slot());
  if (!source) return TrySetMat(slot, bag);
  // The target was emptied just above, so the swap moves the material and leaves its old slot
  // empty.
  std::swap(_materials[size_t(slot)], _materials[size_t(*source)]);
  return std::nullopt;
}

void UpgradeSlots::TakeOut(int bag) {
  // Must run before the slots are cleared, because IsPlaced would be false afterwards. The stored
  // reference lets WasTakenOff notice when the item has moved.
  if (IsPlaced(bag) && CanUpgradeItem(ItemAtBag(bag).ItemId)) _takenOff[bag] = BagRef(bag);
  if (_item.Is(bag)) _item = {};
  if (const auto slot = MaterialSlotOf(bag)) _materials[size_t(*slot)] = {};
}

// Assigning a fresh object keeps the kind and layout, and also forgets what was taken off.
void UpgradeSlots::ClearAllSlots() { *this = {_kind, _present}; }

bool UpgradeSlots::DropChanged() {
  bool any = _item.DropIfChanged();
  // The |= operator doesn't short-circuit, so each material is checked even after a change was
  // found.
  for (BagRef& material : _materials) any |= material.DropIfChanged();
  return any;
}

// ---- What will come of it

uint32_t UpgradeSlots::FirstMaterial(bool (*test)(uint32_t)) const {
  const auto found = std::ranges::find_if(_materials, test, &BagRef::ItemId);
  return found == _materials.end() ? 0 : found->ItemId();
}

uint32_t UpgradeSlots::EstimateNeedCoins() const {
  constexpr uint32_t kCoinsAGrade = 10'000, kCoinsAnAccessoryGrade = 5'000;
  const uint32_t itemId = _item.ItemId();
  if (!_item || !QelItemDatabase::Resolve(itemId).Ok()) return 0;
  const uint8_t grade = Catalog::GradeOf(itemId);
  const auto listed = QelUpgradeSettings::TryGetCoins(Catalog::ItemTypeOf(itemId), grade, FirstMaterial(IsScroll),
                                                      FirstMaterial(Catalog::IsExtraMaterial));
  // A listed price of 0 counts as not listed. The estimate then grows with the grade: grade 3
  // gives 4 x 10,000 = 40,000, or 20,000 for accessories.
  if (listed.value_or(0) != 0) return *listed;
  return (grade + 1u) * (ForAccessories() ? kCoinsAnAccessoryGrade : kCoinsAGrade);
}

uint32_t UpgradeSlots::GuessNextUpgradeId() const {
  const uint32_t itemId = _item.ItemId();
  if (!_item) return 0;
  // Without a listed result the next id is assumed to follow directly, so one ending in 1 leads to
  // one ending in 2. An id ending in 9 has no successor and gives 0.
  return QelUpgradeSettings::TryGetNewItem(itemId, FirstMaterial(IsScroll)).value_or(itemId % 10 == 9 ? 0 : itemId + 1);
}

// ---- The request

UpgradeSlots::Request UpgradeSlots::Pack() const {
  if (!_item) return {.refusal = "Place an item to upgrade."};
  if (!CanUpgradeItem(_item.ItemId())) return {.refusal = "That item cannot be upgraded here."};
  Pairs pairs;
  pairs.fill(kEmptyPair);
  pairs[0] = PairOf(_item);
  Refusal refusal = ForAccessories() ? PackAccessorySlots(pairs) : PackWeaponSlots(pairs);
  std::vector<uint32_t> materials;
  for (const Pair& pair : std::span(pairs).subspan(1))
    if (pair.ItemId) materials.push_back(pair.ItemId);
  if (!refusal) refusal = Catalog::DescribeSendError(_item.ItemId(), materials, uint8_t(_kind));
  return {.pairs = pairs, .refusal = refusal, .materialsAtFault = refusal.has_value()};
}

Refusal UpgradeSlots::PackWeaponSlots(Pairs& pairs) const {
  std::vector<Pair> placed;
  // Gaps between filled slots are dropped here, so the catalog receives the materials in slot
  // order without empty pairs.
  for (const BagRef& material : _materials)
    if (material) placed.push_back(PairOf(material));
  if (placed.empty()) return "Add a scroll / material.";
  Catalog::PackWeaponSlots(placed, pairs);
  return std::nullopt;
}

Refusal UpgradeSlots::PackAccessorySlots(Pairs& pairs) const {
  const auto materials = std::span(pairs).subspan(1);
  // Empty slots are copied as well, so position n of this span still matches material slot n.
  std::ranges::transform(_materials, materials.begin(), PairOf);
  // Scroll and extra are both located before any swap. The extra is the first filled position that
  // holds neither the scroll nor a copy of the gear.
  const auto scroll = std::ranges::find_if(materials, IsAccessoryScroll, &Pair::ItemId);
  auto extra = materials.begin();
  while (extra != materials.end() && (extra == scroll || !extra->ItemId || extra->ItemId == _item.ItemId())) ++extra;
  if (scroll != materials.end()) {
    std::swap(*scroll, materials[kScrollSlot]);
    // The swap may have moved the extra. With the scroll in 0 and the extra in 2, the scroll goes
    // to 2 and the extra to 0, so its iterator must follow before it is swapped into 3.
    if (extra == materials.begin() + kScrollSlot) extra = scroll;
  }
  if (extra != materials.end()) std::swap(*extra, materials[kExtraSlot]);
  // Runs after the swaps, when scroll and extra have left the copy positions.
  FillMissingCopies(pairs);
  const bool hasScroll = std::ranges::any_of(pairs, Catalog::IsAccessoryScroll, &Pair::ItemId);
  return hasScroll ? Refusal() : "Add an accessory scroll.";
}

// These copies are not shown on the anvil, so none may be one that the player has chosen to keep.
void UpgradeSlots::FillMissingCopies(Pairs& pairs) const {
  // Declared outside both loops so that the second copy goes on searching behind the first;
  // restarting at 0 could send the same bag slot twice. A position that already holds a copy is
  // skipped.
  int bag = 0;
  for (Pair& copy : std::span(pairs).subspan(1, kCopySlots))
    for (; bag < kBagSlots && copy.ItemId != _item.ItemId(); ++bag)
      if (IsSpareCopy(bag) && !WasTakenOff(bag)) copy = PairOf(BagRef(bag));
}
