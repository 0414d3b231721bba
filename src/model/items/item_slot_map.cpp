/*
 * Turns an attach point into a place by looking it up in one of two tables, for gear or for
 * costumes, and picks between paired places by what is worn. The CanPlace functions use the same
 * tables but ignore what is worn. Weapons that need both hands also depend on the item in the
 * other hand, which is resolved from the database. OpcVisualSlot adds a guess from model number
 * and name for costumes whose attach point tells nothing. Nothing here moves an item; callers get
 * an index or -1.
 */
#include "model/items/item_slot_map.h"

#include "kit/engine.h"
#include "kit/pick.h"
#include "model/items/item_database.h"
#include "net/records/inventory_layout.h"

namespace {

namespace Slot = QelInventoryLayout;
using namespace QelItemSlotMap;

struct Place {
  uint8_t attachPoint;
  int first, second = -1;  // some kinds have two places
};

constexpr Place kEquipPlaces[] = {
    {ItemSlot1HEitherHand, Slot::HandRight, Slot::HandLeft},
    {ItemSlot1HRightHand, Slot::HandRight},
    {ItemSlot1HLeftHand, Slot::HandLeft},
    {ItemSlot2HRightHand, Slot::HandRight},
    {ItemSlot2HLeftHand, Slot::HandLeft},
    {ItemSlotPauldron, Slot::Upper},
    {ItemSlotPads, Slot::Lower},
    {ItemSlotHelmet, Slot::Head},
    {ItemSlotGloves, Slot::Gloves},
    {ItemSlotBoots, Slot::Shoes},
    {ItemSlotEarring, Slot::EarRight, Slot::EarLeft},
    {ItemSlotNecklace, Slot::Neck},
    {ItemSlotRing, Slot::RingRight, Slot::RingLeft},
    {ItemSlotShoulder, Slot::Shoulder},
    {ItemSlotFamiliar, Slot::Shoulder},
    {ItemSlotPetScroll, Slot::Shoulder},
    {ItemSlotBelt, Slot::Belt},
};

constexpr Place kCospPlaces[] = {
    {ItemSlotCospreWings, CospArrWings},
    {ItemSlotCospreHelmet, CospArrHelmet},
    {ItemSlotCosprePathosGloves, CospArrGlove, CospArrGlove2},
    {ItemSlotCosprePauldron, CospArrBreast},
    {ItemSlotCospreFairy, CospArrFairy},
    {ItemSlotCospreTatto, CospArrTattoo},
    {ItemSlotBag, CospArrBag1, CospArrBag2},
    {ItemSlotCospreTalisman, CospArrTalisman},
    {ItemSlotCospreEmblem, CospArrExtra},
};

// The first match wins, so an attach point should stand in a table only once. An unlisted one
// gives a Place whose two slots are both -1.
constexpr Place PlaceOf(std::span<const Place> places, uint8_t attachPoint) {
  for (const Place& place : places)
    if (place.attachPoint == attachPoint) return place;
  return {attachPoint, -1};
}

bool Fits(std::span<const Place> places, uint8_t attachPoint, int slot) {
  const Place place = PlaceOf(places, attachPoint);
  // Without the test for slot >= 0, a slot of -1 would match the unused second place of most
  // entries.
  return slot >= 0 && (slot == place.first || slot == place.second);
}

// An index outside the span counts as empty, so a short or empty list of worn items is accepted.
bool Holds(Worn worn, int slot) { return slot >= 0 && slot < std::ssize(worn) && !worn[slot].IsEmpty(); }

// The first place, unless only the second is free.
int PreferEmpty(Worn worn, const Place& place) {
  // With the right ear taken and the left free, an earring goes left. With both taken it goes
  // right, to replace what is there.
  const bool second =
      place.second >= 0 && place.second < std::ssize(worn) && Holds(worn, place.first) && !Holds(worn, place.second);
  return second ? place.second : place.first;
}

bool HoldsKind(Worn equipped, int slot, uint8_t attachPoint) {
  if (!Holds(equipped, slot)) return false;
  const QelItemResolved item = QelItemDatabase::Resolve(equipped[slot].ItemId);
  return item.Ok() && item.Basic->ByAttachPoint == attachPoint;
}

}  // namespace

namespace QelItemSlotMap {

int ResolveEquipSlot(uint8_t attachPoint, Worn equipped) {
  // A weapon for both hands is replaced, never joined.
  if (IsDual(attachPoint) && HoldsKind(equipped, Slot::HandRight, ItemSlot2HRightHand)) return Slot::HandRight;
  return PreferEmpty(equipped, PlaceOf(kEquipPlaces, attachPoint));
}

bool CanPlaceInEquipSlot(uint8_t attachPoint, int slotIndex) { return Fits(kEquipPlaces, attachPoint, slotIndex); }

// A two-handed item clears whatever the other hand holds. A one-handed item clears it only if that
// is itself two-handed: a right-hand sword put in HandRight gives HandLeft when a two-handed
// weapon hangs there, but -1 when a shield does.
int OppositeHandToClear(uint8_t attachPoint, int targetSlot, Worn equipped) {
  const int other = targetSlot == Slot::HandRight ? Slot::HandLeft : Slot::HandRight;
  if (IsTwoHand(attachPoint)) return Holds(equipped, other) ? other : -1;
  const bool joinsLeft = targetSlot == Slot::HandRight && (IsDual(attachPoint) || attachPoint == ItemSlot1HRightHand);
  const bool joinsRight = targetSlot == Slot::HandLeft && (IsDual(attachPoint) || attachPoint == ItemSlot1HLeftHand);
  if (joinsLeft && HoldsKind(equipped, Slot::HandLeft, ItemSlot2HLeftHand)) return Slot::HandLeft;
  return joinsRight && HoldsKind(equipped, Slot::HandRight, ItemSlot2HRightHand) ? Slot::HandRight : -1;
}

int ResolveCospIndex(uint8_t attachPoint, Worn cospre) {
  return PreferEmpty(cospre, PlaceOf(kCospPlaces, attachPoint));
}
bool CanPlaceInCospSlot(uint8_t attachPoint, int arrayIndex) { return Fits(kCospPlaces, attachPoint, arrayIndex); }

int OpcVisualSlot(uint32_t itemId, int opcIndex, Worn dest) {
  static constexpr int kUsual[] = {CospArrWings,  CospArrHelmet, CospArrGlove,    CospArrGlove2,
                                   CospArrBreast, CospArrFairy,  CospArrTalisman, CospArrExtra};
  // Passing dest lets paired places fill in turn: a second pair of pathos gloves gets
  // CospArrGlove2 once CospArrGlove is taken. Only when this finds no place does the order of
  // arrival decide, and that list skips tattoo and bags, so index 6 is the talisman.
  const int told = ResolveCospIndex(InferVisualAttach(QelItemDatabase::Resolve(itemId)), dest);
  if (told >= 0) return told;
  return opcIndex >= 0 && opcIndex < std::ssize(kUsual) ? kUsual[opcIndex] : -1;
}

// The order of the tests matters. A costume's own attach point is believed before any guess, and
// coupons leave early because a "wing voucher" would otherwise be taken for wings. Model numbers
// and names follow, and the first kind that matches wins.
uint8_t InferVisualAttach(const QelItemResolved& item) {
  if (!item.Ok()) return 0;
  const std::string_view name = item.Basic->SzName;
  const uint8_t attachPoint = item.Basic->ByAttachPoint;
  const uint32_t resrc = item.Basic->DwIDResrc;
  if (IsCospreAttach(attachPoint) || IsCouponName(name)) return attachPoint;
  if (IsPathosResrc(resrc) || ContainsAny(name, {"pathos"})) return ItemSlotCosprePathosGloves;
  if (IsWingResrc(resrc) || ContainsAny(name, {"wing", "kanat", "cupid"})) return ItemSlotCospreWings;
  if (ContainsAny(name, {"fairy", "peri", "dryad", "oread", "nereid"})) return ItemSlotCospreFairy;
  if (ContainsAny(name, {"tattoo", "dovme", "dövme"})) return ItemSlotCospreTatto;
  if (ContainsAny(name, {"talisman", "tilsim", "tılsım", "tilsım"})) return ItemSlotCospreTalisman;
  if (ContainsAny(name, {"emblem", "embelm"})) return ItemSlotCospreEmblem;
  return attachPoint;
}

// The last two digits of the model id are ignored, so 50860000 to 50860099 all match.
bool IsPathosResrc(uint32_t resrc) { return resrc / 100 == 508'600; }

bool IsWingResrc(uint32_t resrc) {
  const uint32_t model = resrc / 100;
  return model == 508'220 || model == 900'178 || (model >= 900'452 && model <= 900'459) || model == 900'767 ||
         model == 900'768;
}

bool IsCouponName(std::string_view name) {
  return ContainsAny(name, {"certificate", "coupon", "voucher", "sertifika", "kupon"});
}

bool IsWeaponClass(uint8_t byClass) {
  // binary_search needs this list in ascending order; a class added out of place could be missed.
  static constexpr uint8_t kClasses[] = {11, 21, 22, 31, 32, 41, 42, 51, 52, 70, 71, 80, 100, 110};
  return std::ranges::binary_search(kClasses, byClass);
}

bool CanHotkeyUse(const QelItemResolved& item) {
  if (!item.Ok()) return false;
  const QelItemBasic& basic = *item.Basic;
  // Attach point 0 doesn't settle it, so class and damage do: a weapon class or any damage of 1 or
  // more rules the item out. Other attach points count only beyond the belt, which leaves out gear
  // up to there.
  if (basic.ByAttachPoint == 0) return !IsWeaponClass(basic.ByClass) && basic.SiDamage < 1;
  return basic.ByAttachPoint > ItemSlotBelt;
}

}  // namespace QelItemSlotMap
