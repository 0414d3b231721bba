// The screen in pixels. The loop keeps it up to date; scripts and tests may set it.
#pragma once
#include "engine/math.h"

namespace engine {

struct Screen {
  Vec2 size{1920, 1080};
  Rect safe{{0, 0}, {1920, 1080}};  // without notches and rounded corners
  float dpi = 160;
};
inline Screen screen;

}  // namespace engine
