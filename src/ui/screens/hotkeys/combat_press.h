// The buttons under the right thumb: attack, and the choice of a target.
//
//   CombatButtons::Wire(controlsPanel);
#pragma once
#include "engine/ui/controls.h"
#include "engine/ui/pointer.h"
#include "kit/engine.h"

// Makes a button act when the finger comes down, not when it lifts.
class QelCombatPress : public PointerComponent {
 public:
  std::function<void()> Action;
  void OnPointerDown(PointerEvent&);
};

// Makes a button of it. A pack may bring a control with its image switched off, which would take no touches.
Button& NeedControl(Node& element);

namespace CombatButtons {

void Attack();
void Wire(Node& controls);
void WirePress(Node& button, std::function<void()> action);

}  // namespace CombatButtons
