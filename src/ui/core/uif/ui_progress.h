// QelUiProgress: a bar that shows an amount by cutting its filling from the right.
#pragma once
#include "engine/base/math.h"
#include "engine/scene/component.h"
#include "kit/engine.h"

namespace engine {
class TexImage;
}

class QelUiProgress : public Component {
 public:
  Ref<TexImage> fill;
  float fullWidth = 1;
  Rect fullUv{{0, 0}, {1, 1}};

  void Setup(TexImage& filling, float width, const Rect& uv);  // full at first
  void SetAmount(float amount);                                // 0 to 1
  static void Fields(FieldList&);
};
