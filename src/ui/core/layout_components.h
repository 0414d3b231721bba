// Small components that exported layouts carry.
//
//   if (auto amount = window.Below<InputFormatter>()) Withdraw(amount->GetValue());
#pragma once
#include "engine/scene/step.h"
#include "engine/ui/input_field.h"
#include "engine/ui/text.h"
#include "kit/engine.h"

class ContentFitterRefresh : public Component {
 public:
  void RefreshContentFitters();  // lays out all below it now, hidden elements too
};

// Swells for a moment when it is pressed.
class ImageBouncingEffects : public PointerComponent {
 public:
  using Needs = UiRect;
  Vec3 originalScale{0};

  void Created();
  void OnPointerDown(PointerEvent&);
  static void Fields(FieldList&);

 private:
  Step Boing();
  StepHandle _bounce;
};

// An input field for whole numbers.
class InputFormatter : public Component {
 public:
  Ref<InputField> inputField;  // none: the one beside it

  int GetValue() const;  // of its digits alone; 0 without any, or with too many
  void Started();
  static void Fields(FieldList&);
};

// Only data: the loading overlay does the work.
class LoadingScreen : public Component {
 public:
  Ref<Image> bg;
  Ref<Text> loadingGame;
  bool teleport = false;
  std::string loadingArea;
  static void Fields(FieldList&);
};

// The program's version, unless the layout has written something else.
void WriteVersion(Text&);

class versionText : public Component {
 public:
  void Started();
};
