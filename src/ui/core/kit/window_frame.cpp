#include "ui/core/kit/window_frame.h"

#include "engine/scene/node.h"
#include "ui/core/kit/drag_move.h"
#include "ui/core/safe_area.h"

namespace {

// What the command bar takes from a window's height: twice its own for one in the middle, which stays there. Nothing
// once the player has moved it away from the screen's foot, where windows may cover it.
float FootRoom(const UiRect& canvas, const UiRect& window) {
  if (!windowFoot || !windowFoot->node().Active()) return 0;
  const PixelBox bar = PixelBox::Around(windowFoot->node());
  const float floor = PixelBox::Of(canvas).min.y;
  if (bar.min.y - floor > bar.max.y - bar.min.y) return 0;
  return (bar.max.y - floor) / canvas.WorldScale().y * (window.Pivot().y == 0.5f ? 2 : 1);
}

}  // namespace

PixelBox WindowFrame::Bounds() const {
  PixelBox bounds = PixelBox::Of(*node().rect);
  if (annex && annex->node().Active()) bounds.Include(PixelBox::Of(*annex));
  return bounds;
}

void WindowFrame::FitToScreen() {
  constexpr float kMargin = 8;
  UiRect& window = *node().rect;
  if (window.Scale().x != _fitted) _own = window.Scale().x;  // it has been set since
  if (window.Pos() != _kept) _home = window.Pos();
  window.SetPos(_home);
  _fitted = LargestScale(window, _own, {0, std::max(HeightTaken(window), kMargin)});
  window.SetScale(Vec2(_fitted));
  KeepInParent(window);
  _kept = window.Pos();
}

bool WindowFrame::IsSeen(const Node* window) {
  const auto frame = window && window->Active() ? window->Below<WindowFrame>() : nullptr;
  return frame && !frame->covered;
}

bool WindowFrame::ComeBack(const Node* window) {
  const auto frame = window ? window->Below<WindowFrame>() : nullptr;
  if (!frame || !frame->covered) return false;
  frame->Enabled();
  return true;
}

void MarkQuestion(Node& box, std::function<void()> no) {
  auto& frame = box.Need<WindowFrame>();
  frame.isQuestion = true;
  frame.dismiss = std::move(no);
}

float HeightTaken(const UiRect& window) {
  const float anchor = std::lerp(window.AnchorMin().y, window.AnchorMax().y, window.Pivot().y);
  return std::abs(window.Pos().y + (anchor - window.Pivot().y) * window.node().Parent()->rect->Local().size.y);
}

// On wide phones what the case leaves of the canvas can be lower than a tall window.
float LargestScale(const UiRect& window, float wanted, Vec2 pos) {
  constexpr float kSmallest = 0.2f;
  UiRect& canvas = *window.node().Parent()->rect;
  const Vec2 room = QelSafeArea::Bounds(canvas).Local().size - glm::abs(pos) - Vec2(0, FootRoom(canvas, window));
  const Vec2 largest = room / glm::max(window.Local().size, 1.f);
  return std::min(wanted, std::max(std::min(largest.x, largest.y), kSmallest));
}
