// PlainHotkeyBar: the hotkey bar of packs without the combat controls: five to eight slots on an arc round an attack
// button, and a banner with which they and the stick are made larger or smaller.
//
//   auto plain = PlainHotkeyBar::Mount(hudCanvas, bar);
#pragma once
#include "engine/scene/node.h"
#include "kit/engine.h"

class HotkeySlotView;
class QelHotkeyHud;

class PlainHotkeyBar : public Component {
 public:
  static Ref<PlainHotkeyBar> Mount(Node& canvas, QelHotkeyHud& bar);  // throws for a layout without the cluster

  UiRect* Cluster() const { return _cluster->rect; }
  std::vector<Ref<HotkeySlotView>> VisibleSlots() const;
  void PlaceForCharacter();
  void Arrange();  // the slots and the banner, as the layout file and the editing of the HUD say

 private:
  struct Movable {
    std::string_view id;
    Ref<UiRect> rect;
    Vec2 home;
  };

  void Wire();
  void MakeMovable(Node& element, std::string_view widgetId);
  void EnsureEditBanner();
  void AddVisibleSlot();
  void NudgeHotkeyScale(float step);
  void NudgeStickScale(float step);

  Ref<QelHotkeyHud> _bar;
  Ref<Node> _cluster, _editBanner;
  std::vector<Ref<HotkeySlotView>> _slots;
  std::vector<Movable> _movables;
  int _visibleSlots = 0;
};
