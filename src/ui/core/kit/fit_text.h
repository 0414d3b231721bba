// Lines that are too long for their place: made smaller, or cut.
//
//   ShrinkToFit(label, label.Get(), 110, 10);
//   CutToFit(label);      // "Toad hunt at dusk in the sou…"
#pragma once
#include "engine/base/text.h"
#include "engine/scene/node.h"
#include "engine/ui/text.h"

// The client's font rules end with the first step down: they would take it back, again and again.
inline void ShrinkToFit(engine::Text& label, std::string_view line, float width, float smallest) {
  constexpr float kStep = 0.5f;
  while (label.size > smallest && label.Measure(line).x > width) {
    label.managed = false;
    label.size -= kStep;
  }
}

// One that isn't wrapped. An element without a width of its own leaves it whole.
inline void CutToFit(engine::Text& label) {
  const engine::Rect room = label.node().rect->Local();
  label.cut = true;
  if (room.size.x <= 0 || label.Preferred().x <= room.size.x) return;
  const auto align = std::exchange(label.align, engine::Align::UpperLeft);  // its letters are counted from there
  const float dots = 1.4f * label.size;  // with half a letter, since the nearest end of one counts
  const size_t end = label.LetterAt(room.Max() - engine::Vec2(dots, 0));
  label.align = align;
  label.Set(engine::TrimEnd(label.Get().substr(0, end)) + "…");
}
