// QelGenieSlotView: a square of the automatic hunt's options. It takes the skill that is picked; a tap without one
// empties it.
//
//   square.Add<QelGenieSlotView>().Bind(QelGenieOptions::SlotAttack + 2, hud);
#pragma once
#include "engine/ui/graphic.h"
#include "engine/ui/pointer.h"
#include "kit/engine.h"

class QelGenieHud;

class QelGenieSlotView : public PointerComponent {
 public:
  int UiSlot = 0;

  void Bind(int uiSlot, QelGenieHud& owner);
  void SetId(uint32_t skillOrItem);

  void OnDrop(PointerEvent&);
  void OnPointerUp(PointerEvent&);
  void OnPointerClick(PointerEvent&);

 private:
  void TakePickedSkill();

  Ref<QelGenieHud> _owner;
  Ref<TexImage> _icon;
  int _offeredFrame = -1;  // one release comes as up to three events
};
