// Cuts lines that are too long for their place. Text::smallest makes them smaller instead.
//
//   CutToFit(label);      // "Toad hunt at dusk in the sou…"
#pragma once
#include "engine/base/text.h"
#include "engine/scene/node.h"
#include "engine/ui/text.h"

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
