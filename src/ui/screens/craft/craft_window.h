// CraftWindow: what the windows for combining and dismantling share: the frame, the gold and the bag below their own
// slots.
//
//   void QelItemCrashHud::Build(Panel window) {
//     AddHeader("Item Dissassembling");
//     _source = AddSlot("Source", {257, 79}, 68, KindSource, 0);
//     AddBag(226);
//   }
#pragma once
#include "kit/timing.h"
#include "ui/core/kit/code_window.h"
#include "ui/core/kit/slot_cell.h"
#include "ui/screens/craft/bag_ref.h"

class CraftWindow : public CodeWindow, public SlotHost {
 public:
  using Base = CodeWindow;

  void Open(int16_t npcSid);
  void Hide() { Close(); }
  bool IsVisible() const { return IsOpen(); }

 protected:
  static constexpr int KindBag = 0;
  static constexpr float kFaded = 0.45f;

  CraftWindow(const char* name, float height);

  virtual void Reset() = 0;  // on opening
  virtual void PaintOwnSlots() = 0;
  virtual bool IsPlaced(int bag) const = 0;
  virtual int BagOf(const SlotCell& cell) const = 0;  // -1 for a slot that shows nothing of the bag
  void Closed() override;

  void AddHeader(std::string_view title);
  void AddTextButton(std::string_view caption, const Place& place, std::function<void()> action);
  Node& AddSlot(std::string_view name, Vec2 at, float size, int kind, int index);
  void AddBag(float goldTop);  // the gold, and the bag below it

  void Repaint();
  void ShowTip(const QelItemData& item) const;
  int16_t Npc() const { return _npc; }

  BagRef TakeDragged() { return std::exchange(_dragged, {}); }  // empty when the item has left its slot meanwhile
  void IgnoreTapsBriefly();
  bool IgnoresTaps() const { return _ignoreTaps.Running(); }

 private:
  std::shared_ptr<Texture> IconOf(const SlotCell& cell) override;
  void OnLift(SlotCell& cell) override;

  int16_t _npc = 0;
  Ref<Text> _gold;
  std::array<Ref<Node>, kBagSlots> _bag;
  BagRef _dragged;
  Countdown _ignoreTaps;
};
