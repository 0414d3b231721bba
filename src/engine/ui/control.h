// Control: what buttons, toggles, sliders, input fields and scrollbars have in common.
#pragma once
#include "engine/ui/graphic.h"
#include "engine/ui/pointer.h"

namespace engine {

// How a control shows what is done to it.
struct ButtonLook {
  enum class Kind { None, Tint, Sprite } kind = Kind::Tint;
  Color normal = kWhite, highlighted{0.96f, 0.96f, 0.96f}, pressed{0.78f, 0.78f, 0.78f},
        disabled{0.78f, 0.78f, 0.78f, 0.5f};
  float fade = 0.1f;  // seconds from one colour to the next
  std::shared_ptr<Sprite> pressedSprite;
  static void Fields(FieldList&);
};

class Control : public PointerComponent {
 public:
  using Base = PointerComponent;
  using Needs = UiRect;
  bool interactable = true;  // its own switch; canvas groups above may switch it off too
  bool Usable() const;       // both
  Ref<Graphic> target;       // shows the look; none: the graphic beside it
  ButtonLook look;

  void OnPointerEnter(PointerEvent&);
  void OnPointerExit(PointerEvent&);
  void OnPointerDown(PointerEvent&);
  void OnPointerUp(PointerEvent&);
  void Enabled();
  void Disabled();
  void LateUpdate();
  static void Fields(FieldList&);

 private:
  void ShowLook(bool atOnce);
  bool _over = false, _held = false;
};

// Runs the actions that a layout has stored; they may destroy whoever stores them.
void RunStored(std::vector<StoredCall> calls);

}  // namespace engine
