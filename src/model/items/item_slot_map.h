// Where an item may be worn. Attach points are the tables' ItemSlotType; places are indices into what the own character
// wears (QelInventoryLayout::EquipSlot) and into its costumes; -1 is no place.
#pragma once
#include "data/rows/item_rows.h"
#include "net/records/inventory_layout.h"
#include "net/records/item_data.h"

struct QelItemResolved;

namespace QelItemSlotMap {

/// The places for costumes.
enum CospSlot : uint8_t {
  CospArrWings,
  CospArrHelmet,
  CospArrGlove,
  CospArrGlove2,
  CospArrBreast,
  CospArrFairy,
  CospArrTattoo,
  CospArrBag1,
  CospArrBag2,
  CospArrTalisman,
  CospArrExtra
};
constexpr uint8_t KindCospre = 252;  // the class of costumes

using Worn = std::span<const QelItemData>;

// ---- Worn items.
int ResolveEquipSlot(uint8_t attachPoint, Worn equipped);  // where it would go now
bool CanPlaceInEquipSlot(uint8_t attachPoint, int slotIndex);
/// The other hand when it must be empty first, for an item that takes both hands or joins one that does; else -1.
int OppositeHandToClear(uint8_t attachPoint, int targetSlot, Worn equipped);

// ---- Costumes.
int ResolveCospIndex(uint8_t attachPoint, Worn cospre);
bool CanPlaceInCospSlot(uint8_t attachPoint, int arrayIndex);
// Two pairs trade places, so the same table serves both ways. -1 for what is no slot.
constexpr int CospWireToArray(int wirePos) {
  return wirePos >= 0 && wirePos < QelInventoryLayout::CospMax ? QelInventoryLayout::CospOrder[wirePos] : -1;
}
constexpr int CospArrayToWire(int arrayIndex) { return CospWireToArray(arrayIndex); }
constexpr bool IsCospBagIndex(int arrayIndex) { return arrayIndex == CospArrBag1 || arrayIndex == CospArrBag2; }
/// For QelUserInfoPacket::ToCospreSlots: where another player's costume belongs that came as the n-th.
int OpcVisualSlot(uint32_t itemId, int opcIndex, Worn dest);
/// The attach point of a costume. Many have none in the tables, but a model or a name that tells.
uint8_t InferVisualAttach(const QelItemResolved& item);
constexpr bool IsCospreAttach(uint8_t a) { return a >= ItemSlotCosprePathosGloves && a <= ItemSlotCospreEmblem; }
constexpr bool IsLiveCospArmor(uint8_t a) { return a == ItemSlotCosprePauldron || a == ItemSlotCospreHelmet; }
bool IsPathosResrc(uint32_t resrc);
bool IsWingResrc(uint32_t resrc);
bool IsCouponName(std::string_view name);

// ---- Kinds.
constexpr bool IsDual(uint8_t a) { return a == ItemSlot1HEitherHand; }
constexpr bool IsTwoHand(uint8_t a) { return a == ItemSlot2HRightHand || a == ItemSlot2HLeftHand; }
constexpr bool IsWeaponPlug(uint8_t a) { return a <= ItemSlot2HLeftHand; }
constexpr bool IsArmorPart(uint8_t a) { return a >= ItemSlotPauldron && a <= ItemSlotBoots; }
constexpr bool IsJewelry(uint8_t a) { return a >= ItemSlotEarring && a <= ItemSlotBelt; }
bool IsWeaponClass(uint8_t byClass);
bool CanHotkeyUse(const QelItemResolved& item);

}  // namespace QelItemSlotMap
