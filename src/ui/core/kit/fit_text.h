// A line that is made smaller until it fits.
//
//   ShrinkToFit(label, label.Get(), 110, 10);
#pragma once
#include "engine/ui/text.h"

// The client's font rules end with the first step down: they would take it back, again and again.
inline void ShrinkToFit(engine::Text& label, std::string_view line, float width, float smallest) {
  constexpr float kStep = 0.5f;
  while (label.size > smallest && label.Measure(line).x > width) {
    label.managed = false;
    label.size -= kStep;
  }
}
