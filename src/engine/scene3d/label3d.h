// A text in the world that always faces the camera. All of them together are one draw per font.
#pragma once
#include "engine/component.h"
#include "engine/math.h"

namespace engine {

class Label3d : public Component {
 public:
  std::string text;
  float height = 0.18f;  // of a letter, in metres
  Color color = kWhite, rim = kBlack.WithAlpha(0.8f);
  static void Fields(FieldList&);
};

}  // namespace engine
