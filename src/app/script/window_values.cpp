// What the open windows do to the rest of the interface:
//
//   check windows == ""                  their names, the lowest first
//   check cut == ""                      what an edge of a window or of the screen runs through: texts, buttons of the
//                                        HUD, and windows themselves
#include "engine/platform/device.h"
#include "engine/scene/node.h"
#include "engine/script/script.h"
#include "engine/ui/canvas.h"
#include "engine/ui/controls.h"
#include "engine/ui/text.h"
#include "ui/core/kit/escape_key.h"
#include "ui/core/kit/pixel_box.h"
#include "ui/core/kit/window_frame.h"
#include "ui/core/root/game_ui.h"

namespace {

// Leaves out frames that are inactive or marked covered. Windows and WhatIsCut both start from
// this list, so they agree on what counts as open.
std::vector<WindowFrame*> OpenWindows() {
  std::vector<WindowFrame*> open;
  All<WindowFrame>([&](WindowFrame& frame) {
    if (frame.node().Active() && !frame.covered) open.push_back(&frame);
  });
  return open;
}

std::string Windows() {
  std::string names;
  for (const WindowFrame* frame : OpenWindows()) names += (names.empty() ? "" : " ") + frame->node().Name();
  return names;
}

// Boxes that don't meet give a minimum above the maximum: 0 to 10 and 20 to 30 give 20 to 10, a
// width of -10. RunsThrough relies on this to refuse them.
PixelBox Common(const PixelBox& one, const PixelBox& other) {
  return {glm::max(one.min, other.min), glm::min(one.max, other.max)};
}

// Looks at the node and everything above it. The alphas are tested one by one, not multiplied: two
// nested groups of 0.6 still count as seen.
bool IsSeen(const Node& node) {
  for (const Node* above = &node; above; above = above->Parent())
    if (const auto group = above->Get<CanvasGroup>(); group && group->alpha < 0.5f) return false;
  return true;
}

// Where the letters are that can be seen; empty for those that can't.
PixelBox LettersOf(Text& text) {
  if (text.Get().empty() || text.color.a == 0 || !IsSeen(text.node())) return {};
  const UiRect& rect = *text.node().rect;
  // The carets before the first letter and after the last one span the box, since the node's own
  // rectangle may be larger than its text.
  const Rect first = text.CaretAt(0), last = text.CaretAt(text.Get().size());
  PixelBox letters;
  for (const Vec2 corner : {first.pos, first.Max(), last.pos, last.Max()}) {
    const Vec2 point = rect.ToScreen(corner);
    letters.Include({point, point});
  }
  // What a scroll area or another clipping parent hides must not count as cut, so each one narrows
  // the box. Letters wholly outside leave an empty box.
  for (const Node* above = &text.node(); above; above = above->Parent())
    if (const auto clip = above->Get<ClipRect>()) letters = Common(letters, PixelBox::Of(*above->rect));
  return letters;
}

// A letter's rim may touch an edge.
bool RunsThrough(const PixelBox& edges, const PixelBox& element) {
  constexpr float kRim = 3;
  const PixelBox common = Common(element, edges);
  // A text of 100 by 20 with 40 of its width inside has inside (40, 20) and outside (60, 0): cut.
  // With only 2 sticking out, outside is (2, 0) and it passes.
  const Vec2 inside = common.max - common.min, outside = element.max - element.min - inside;
  return !common.Empty() && std::min(inside.x, inside.y) > kRim && std::max(outside.x, outside.y) > kRim;
}

std::string WhatIsCut() {
  const PixelBox screen{Vec2(0), Device::ScreenSize()};
  const auto windows = OpenWindows();
  const auto isCut = [&](const Node& element, const PixelBox& place) {
    if (element.Above<HearsEscape>()) return false;  // tooltips lie over everything
    // Only the dimmer's own node is let off here, not what lies below it.
    if (std::ranges::any_of(windows, [&](const WindowFrame* window) { return window->dimmer == &element; }))
      return false;
    return RunsThrough(screen, place) || std::ranges::any_of(windows, [&](const WindowFrame* window) {
             return !element.IsWithin(window->node()) && RunsThrough(window->Bounds(), place);
           });
  };
  std::string cut;
  QelGameUi::Ensure().node().Each<Text>([&](Text& text) {
    if (text.Running() && isCut(text.node(), LettersOf(text))) cut += fmt::format("\"{}\" ", text.Get());
  });
  // Buttons in windows are passed over, unlike the texts above, which are also held against the
  // edges of windows other than their own.
  QelGameUi::Ensure().node().Each<Button>([&](Button& button) {
    const Node& node = button.node();
    if (button.Running() && !node.Above<WindowFrame>() && IsSeen(node) && isCut(node, PixelBox::Of(*node.rect)))
      cut += node.Name() + " ";
  });
  // Windows aren't compared with one another. Where two overlap, only texts that cross the other's
  // edge are reported.
  for (const WindowFrame* window : windows) {
    const PixelBox place = window->Bounds();
    if (RunsThrough(screen, place) || (windowFoot && PixelBox::Of(*windowFoot).Overlaps(place, -3)))
      cut += window->node().Name() + " ";
  }
  return cut;
}

const ScriptValue kWindows("windows", Windows);
const ScriptValue kCut("cut", WhatIsCut);

}  // namespace
