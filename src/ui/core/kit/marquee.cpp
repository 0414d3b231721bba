/*
 * Moves a label leftwards through its parent: Start measures and places the line, and repeated
 * calls of Advance shift it until it has passed the end and the label is let go.
 */
#include "ui/core/kit/marquee.h"

#include "engine/scene/node.h"
#include "engine/ui/rect.h"

void Marquee::Start(Text& label, std::string_view line, float margin) {
  label.wrap = false;
  label.align = Align::Left;
  label.Set(line);
  const float width = label.Preferred().x;
  const float strip = label.node().Parent()->rect->Local().size.x;
  label.node().rect->SetAnchors({0, 0}, {0, 1}).SetPivot({0, 0.5f}).SetSize({width, 0}).SetPos({strip + margin, 0});
  _label = label;
  _end = -width - margin;
}

bool Marquee::Advance(float distance) {
  if (!_label) return false;
  UiRect& rect = *_label->node().rect;
  rect.SetPos(rect.Pos() - Vec2(distance, 0));
  if (rect.Pos().x < _end) _label = nullptr;
  return Running();
}
