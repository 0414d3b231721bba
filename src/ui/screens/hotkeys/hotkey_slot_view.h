// HotkeySlotView: shows a cell of the hotkey bar in a slot of a layout: icon, cooldown, count and lack of mana.
//
//   auto& view = HotkeySlotView::OfControls(slot);
//   view.Show(cell);     // when the cell or the character has changed
//   view.Tick();         // every frame
#pragma once
#include "engine/ui/text.h"
#include "kit/engine.h"
#include "ui/screens/hotkeys/hotkey_cells.h"

struct QelSkillRow;

class HotkeySlotView : public Component {
 public:
  // Both put the slot's parts in order. Those of the plain bar show only the icon and the sweep.
  static HotkeySlotView& OfControls(Node& slot);
  static HotkeySlotView& OfPlainBar(Node& slot);

  void Show(const HotkeyCell&);
  void Tick();
  bool Contains(Vec2 screen) const;  // never on the plain bar, whose slots only take drops themselves

 private:
  void ShowItem(uint32_t itemId);
  void ShowSkill(uint32_t skillId);
  void ShowIcon(std::shared_ptr<Texture>);
  void TickCooldown();
  void ShowCount(int count);
  void SetLowMana(bool low);

  bool _ofControls = false;
  Ref<TexImage> _icon;
  Ref<Image> _sweep;
  Ref<Text> _seconds, _count;
  Ref<Node> _lowMana;

  uint32_t _itemId = 0;
  uint32_t _cooldownSkill = 0;
  float _cooldownSpan = 1;  // seconds of a whole turn
  int32_t _manaCost = 0;
  int _shownTenths = -1, _shownCount = -1;  // texts are only written when they change
};
