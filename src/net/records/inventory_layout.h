#pragma once

// The item slots of a character, numbered as on the wire: worn items, bag, costumes, magic bags.
namespace QelInventoryLayout {
constexpr int SlotMax = 14;  // worn
constexpr int HaveMax = 28;  // in the bag
constexpr int CospMax = 11;  // costumes
constexpr int MbagMax = 12;  // in one magic bag
constexpr int MbagCount = 2;

constexpr int Total = SlotMax + HaveMax;
constexpr int InventoryCosp = Total;  // where the costumes begin
constexpr int InventoryMbag = InventoryCosp + CospMax;
constexpr int InventoryTotal = InventoryMbag + MbagMax * MbagCount;
constexpr int SkillBucketCount = 9;

enum EquipSlot : uint8_t {
  EarRight,
  Head,
  EarLeft,
  Neck,
  Upper,
  Shoulder,
  HandRight,
  Belt,
  HandLeft,
  RingRight,
  Lower,
  RingLeft,
  Gloves,
  Shoes
};

// The worn items that the character list shows, in its order.
constexpr std::array<uint8_t, 8> AllCharEquipToSlot = {Head,     Upper, Shoulder, HandRight,
                                                       HandLeft, Lower, Gloves,   Shoes};

// Where a costume lies that travels as the n-th of the eleven. The same table leads back.
constexpr std::array<uint8_t, CospMax> CospOrder = {0, 1, 2, 3, 4, 7, 8, 5, 6, 9, 10};

constexpr int BagToWireSlot(int bagIndex) { return bagIndex + SlotMax; }
constexpr int8_t StorePackageWireSlot(int bagIndex) { return static_cast<int8_t>(BagToWireSlot(bagIndex)); }
}  // namespace QelInventoryLayout
