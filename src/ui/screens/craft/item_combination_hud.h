// QelItemCombinationHud: combines up to ten materials from the bag, and a shadow piece, into a new item.
//
//   if (auto* window = QelItemCombinationHud::Instance()) window->Open(npcSid);
#pragma once
#include "kit/singleton.h"
#include "net/records/in_flight.h"
#include "ui/screens/craft/craft_window.h"

struct QelItemPick;

class QelItemCombinationHud : public CraftWindow, public Singleton<QelItemCombinationHud> {
 public:
  using Base = CraftWindow;
  static constexpr int CraftSlots = 10;
  static constexpr int CraftCols = 5;

  QelItemCombinationHud() : CraftWindow("ItemCombination", 421) {}

  void OnMixResult(uint8_t result, uint32_t itemId, uint32_t reqCoins);
  bool TryDropFromInventory(Vec2 screen, int bagIndex);  // true when the point is over one of its own slots

 private:
  enum : int { KindCraft = 1, KindShadow };
  struct Material {
    BagRef item;
    int quantity = 0;

    int Count() const;  // as far as the stack still has that many
  };

  void Build(Panel window) override;
  void Reset() override;
  void Closed() override;
  void PaintOwnSlots() override;
  bool IsPlaced(int bag) const override { return _shadow.Is(bag) || IsMaterial(bag); }
  int BagOf(const SlotCell& cell) const override;
  void OnTap(SlotCell& cell, PointerEvent& event) override;
  GhostLook Ghost() const override { return {.size = 42}; }
  void OnPut(SlotCell& from, SlotCell* to) override;

  bool IsMaterial(int bag) const;
  void PlaceByTap(int bag);
  void PlaceShadow(BagRef item);
  void PlaceMaterial(int slot, BagRef item, int fromSlot = -1);
  void TakeOut(int bag);
  void Combine();
  std::optional<std::vector<QelItemPick>> FittedMaterials() const;

  std::array<Ref<Node>, CraftSlots> _craft;
  Ref<Node> _shadowView;
  std::array<Material, CraftSlots> _materials;
  BagRef _shadow;
  InFlight<> _mix;
};
