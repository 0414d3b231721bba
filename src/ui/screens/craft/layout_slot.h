// LayoutSlot: an area of a crafting window that shows an item. One that the layout lacks shows nothing.
//
//   _piece = LayoutSlot(FindElement(root, "a_piece"));
//   _piece.Paint(item.ItemId);
//   _bag[slot].PaintStack(ItemAtBag(slot), placed);
#pragma once
#include "net/records/item_data.h"
#include "ui/core/kit/slot_cell.h"

class LayoutSlot {
 public:
  LayoutSlot() = default;
  // The area takes touches from now on. Its icon and its labels are made when it has none.
  explicit LayoutSlot(Ref<Node> area, Ref<Text> count = nullptr, float emptyAlpha = 0);

  explicit operator bool() const { return bool(_icon); }
  Node& node() const { return *_area; }

  void Paint(uint32_t itemId, float alpha = 1) const;  // the icon and the upgrade level; 0 empties it
  void PaintStack(const QelItemData& item, bool placed) const;
  void WriteCount(int count) const;  // from 2 on

 private:
  Ref<Node> _area;
  Ref<TexImage> _icon;
  Ref<Text> _count;
  Ref<Text> _plus;
  float _emptyAlpha = 0;
};

// An element becomes a button that does only this. Without a picture it gets one that is hardly seen, to take touches.
void WireButton(Ref<Node> element, Component& owner, std::function<void()> action);
void HideItemTip();  // unless it is pinned
