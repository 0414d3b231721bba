#include "ui/core/ui_keep_in_screen.h"

#include "engine/base/clock.h"
#include "engine/scene/node.h"
#include "engine/ui/canvas.h"

void QelUiKeepInScreen::PlayIn() {
  UiRect& rect = *node().rect;
  if (!_home) _home = rect.Pos();
  rect.SetPos(*_home);
  _slide.Stop();
  _slide = Start(*this, CoSlide());
}

Step QelUiKeepInScreen::CoSlide() {
  co_await NextFrame();  // layouts have done their work then
  UiRect& rect = *node().rect;
  const Vec2 from = rect.Pos(), to = Clamped();
  const double seconds = std::max(SlideSeconds, 0.05f);
  for (double t = 0; t < seconds; co_await NextFrame()) {
    t += Clock::RealDelta();
    const float left = 1 - float(std::min(t / seconds, 1.0));
    rect.SetPos(from + (to - from) * (1 - left * left));
  }
  rect.SetPos(from);
  rect.SetPos(Clamped());  // the window or the screen may have changed meanwhile
}

// Where there isn't room for both sides, the right and the upper edge count.
Vec2 QelUiKeepInScreen::Clamped() const {
  UiRect& rect = *node().rect;
  auto canvas = node().Above<Canvas>();
  UiRect* parent = node().Parent() ? node().Parent()->rect : nullptr;
  if (!canvas || !parent) return rect.Pos();
  UiRect& screen = *canvas->Root()->node().rect;
  const float margin = Margin * (screen.WorldScale().x > 0.001f ? screen.WorldScale().x : 1);
  auto inside = [margin](float low, float high, float from, float to) {
    if (high > to - margin) return to - margin - high;
    return low < from + margin ? from + margin - low : 0;
  };
  const auto window = rect.Corners(), room = screen.Corners();  // [0] lower left, [2] upper right
  const Vec2 shift(inside(window[0].x, window[2].x, room[0].x, room[2].x),
                   inside(window[0].y, window[2].y, room[0].y, room[2].y));
  return rect.Pos() + parent->ToLocal(shift) - parent->ToLocal(Vec2(0));
}
