// UpgradeSlots: what lies on the anvil, the rules by which it gets there, and the request that it makes.
//
//   if (const auto refusal = slots.PlaceByTap(bag)) QelMsgBus::System(*refusal);
//   const UpgradeSlots::Request request = slots.Pack();
//
// A bag slot is placed at most once. What the rules pass over in silence has no refusal.
#pragma once
#include "net/records/item_upgrade_packet.h"
#include "ui/screens/craft/bag_ref.h"

enum class QelItemUpgradeOpcode : uint8_t { Upgrade = 2, Accessories = 3, UpgradeRebirth = 7 };

class UpgradeSlots {
 public:
  static constexpr int ReqSlots = 9;
  static constexpr int WireSlots = 10;
  using Refusal = std::optional<std::string_view>;
  using Pairs = std::array<QelItemUpgradePacket::Placed, WireSlots>;
  using Present = std::array<bool, ReqSlots>;  // the material slots that the layout has

  struct Request {
    Pairs pairs;
    Refusal refusal;
    bool materialsAtFault = false;
  };

  UpgradeSlots() = default;
  UpgradeSlots(QelItemUpgradeOpcode kind, Present present) : _kind(kind), _present(present) {}

  QelItemUpgradeOpcode Kind() const { return _kind; }
  const BagRef& Item() const { return _item; }
  const BagRef& Material(int slot) const { return _materials.at(size_t(slot)); }
  bool IsPlaced(int bag) const { return _item.Is(bag) || MaterialSlotOf(bag); }
  bool HasMaterial() const;

  Refusal PlaceByTap(int bag);
  Refusal TrySetUpgrade(int bag);
  Refusal TrySetMat(int slot, int bag);
  Refusal DropOnUpgrade(int bag);
  Refusal DropOnMat(int slot, int bag);
  void TakeOut(int bag);
  void ClearAllSlots();
  bool DropChanged();  // empties the slots whose items have left their place in the bag; true when there were any

  bool CanUpgradeItem(uint32_t itemId) const;
  Refusal RequirementError(uint32_t itemId, int ignoredSlot = -1) const;
  bool IsValidRequirementItem(uint32_t itemId, int ignoredSlot) const { return !RequirementError(itemId, ignoredSlot); }
  bool IsAllowedUpgradeItem(uint32_t itemId) const { return !_item && CanUpgradeItem(itemId); }
  static bool IsAccessoryScroll(uint32_t itemId);  // or the Ring Trina

  uint32_t EstimateNeedCoins() const;
  uint32_t GuessNextUpgradeId() const;
  Request Pack() const;

 private:
  bool ForAccessories() const { return _kind == QelItemUpgradeOpcode::Accessories; }
  bool IsFree(int slot) const { return _present[size_t(slot)] && !Material(slot); }
  std::optional<int> MaterialSlotOf(int bag) const;
  std::optional<int> AccessorySlotFor(uint32_t itemId) const;
  bool IsSpareCopy(int bag) const;
  bool WasTakenOff(int bag) const;
  void FillMissingCopies(Pairs& pairs) const;
  uint32_t FirstMaterial(bool (*test)(uint32_t)) const;
  void TryAutoPlaceAccessoryCopies();
  Refusal PackAccessorySlots(Pairs& pairs) const;
  Refusal PackWeaponSlots(Pairs& pairs) const;

  QelItemUpgradeOpcode _kind = QelItemUpgradeOpcode::Upgrade;
  Present _present{};
  BagRef _item;
  std::array<BagRef, ReqSlots> _materials;
  std::map<int, BagRef> _takenOff;  // the gear that the player has taken off the anvil, by its bag slot
};
