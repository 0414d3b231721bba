// AnvilLayout: the slots, texts and buttons of the anvil's window, on an exported layout or on a group of the HUD's.
//
//   _layout = AnvilLayout(*this, *this, actions);
//   _layout.WireAnvil(root);
//   _layout.Paint(_slots);
//
// Whatever the layout lacks is skipped.
#pragma once
#include "ui/screens/craft/layout_slot.h"
#include "ui/screens/craft/upgrade_slots.h"

class AnvilLayout {
 public:
  enum SlotKind : uint8_t { Bag, Upgrade, Mat, Result, Preview };

  struct Actions {
    std::function<void()> close;
    std::function<void()> upgrade;
    std::function<void()> preview;
    std::function<void(const SlotCell&)> pointAt;
    std::function<void()> pointAway;
  };

  AnvilLayout() = default;
  AnvilLayout(SlotHost& host, Component& owner, Actions actions);
  void WireAnvil(Node& root);
  void WireGroup(Node& root);

  UpgradeSlots::Present MaterialSlots() const;
  void Paint(const UpgradeSlots& slots) const;  // with the bag, the gold and the price
  void ShowPreview(uint32_t itemId) const;      // 0 hides these two
  void ShowResult(uint32_t itemId) const;
  void HideAreYouSure() const;

 private:
  LayoutSlot Slot(Ref<Node> area, SlotKind kind, int index, Ref<Text> count = nullptr) const;
  void WireAnvilSlots(Node& root);
  void WireAnvilButtons(Node& root);
  void EnsureAnvilBagSlots(Node& items);

  SlotHost* _host = nullptr;
  Ref<Component> _owner;
  Actions _actions;

  std::array<LayoutSlot, kBagSlots> _bag;
  std::array<LayoutSlot, UpgradeSlots::ReqSlots> _materials;
  LayoutSlot _item;
  LayoutSlot _preview;
  LayoutSlot _result;
  Ref<Node> _outHint;
  Ref<Node> _areYouSure;
  Ref<Text> _gold;
  Ref<Text> _needCoins;
};
