// CombatControls: the hotkey bar on the layout "Controls": six pages of four slots in a fan round the attack button,
// and up to six more that the player has added, which serve every page.
//
//   auto& controls = panel.Add<CombatControls>();
//   controls.Wire(bar);
//   for (auto& view : controls.ShowPage(2)) ...
#pragma once
#include "ui/screens/hotkeys/controls_layout.h"

class HotkeySlotView;
class QelHotkeyHud;

class CombatControls : public Component {
 public:
  static constexpr int kPages = 6, kSlots = 4, kMaxExtraSlots = 6;

  void Wire(QelHotkeyHud& bar);
  // Its slots in their order. One that the layout lacks is none, and can still be used by its key.
  std::vector<Ref<HotkeySlotView>> ShowPage(int page);

  UiRect* AddExtraSlot();  // none when there is no room
  void RemoveExtraSlot();
  void LoadLayout();           // as far as this screen has room for it
  float FittingScale() const;  // what the player has set, or less where the screen lacks the room
  float Scale() const { return _scale; }
  void ResetLayout();

 private:
  void WirePageSelector();
  void WirePages();
  HotkeySlotView& WireSkillSlot(Node& slot, int position);
  void SpreadStartingSkills();
  void SetExtraCount(int count);
  void RebuildExtraSlots();
  void MakeExtraSlot(Node& pattern, int index);
  void KeepExtraSlotsInside();
  void MoveToFreePlace(UiRect& slot);
  bool LiesOnAnother(const UiRect& slot);
  Vec2 ExtraSlotPosition(int index) const;
  Vec2 PlaceOnRings(int place) const;
  bool IsOnChat(Vec2 extraSlot) const;
  void MeasureReach();
  void SetScale(float);

  Ref<QelHotkeyHud> _bar;
  Ref<UiRect> _attack;
  std::array<Ref<Node>, kPages> _pages;
  std::array<std::array<Ref<HotkeySlotView>, kSlots>, kPages> _skills;
  Ref<Node> _extraHolder;
  std::vector<Ref<HotkeySlotView>> _extraSlots;
  int _extraCount = 0;
  float _scale = 1;
  Vec2 _reach{1};  // how far they reach to the left and up from their corner, in their default places and size
  ControlsLayout _layout;
};
