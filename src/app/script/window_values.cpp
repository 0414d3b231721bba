// What the open windows do to the rest of the interface:
//
//   check windows == ""                  their names, the lowest first
//   check cut == ""                      texts that a window's edge or the screen's runs through
#include "engine/platform/device.h"
#include "engine/scene/node.h"
#include "engine/script/script.h"
#include "engine/ui/canvas.h"
#include "engine/ui/text.h"
#include "ui/core/kit/escape_key.h"
#include "ui/core/kit/pixel_box.h"
#include "ui/core/kit/window_frame.h"
#include "ui/core/root/game_ui.h"

namespace {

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

PixelBox Common(const PixelBox& one, const PixelBox& other) {
  return {glm::max(one.min, other.min), glm::min(one.max, other.max)};
}

// Where the letters are that can be seen; empty for those that can't.
PixelBox LettersOf(Text& text) {
  if (text.Get().empty() || text.color.a == 0) return {};
  const UiRect& rect = *text.node().rect;
  const Rect first = text.CaretAt(0), last = text.CaretAt(text.Get().size());
  PixelBox letters;
  for (const Vec2 corner : {first.pos, first.Max(), last.pos, last.Max()}) {
    const Vec2 point = rect.ToScreen(corner);
    letters.Include({point, point});
  }
  for (const Node* above = &text.node(); above; above = above->Parent()) {
    if (const auto group = above->Get<CanvasGroup>(); group && group->alpha < 0.5f) return {};
    if (const auto clip = above->Get<ClipRect>()) letters = Common(letters, PixelBox::Of(*above->rect));
  }
  return letters;
}

// Tooltips lie over everything, and a letter's rim may touch an edge.
std::string CutTexts() {
  constexpr float kRim = 3;
  const PixelBox screen{Vec2(0), Device::ScreenSize()};
  const auto windows = OpenWindows();
  std::string cut;
  QelGameUi::Ensure().node().Each<Text>([&](Text& text) {
    if (!text.Running() || text.node().Above<HearsEscape>()) return;
    const PixelBox letters = LettersOf(text);
    if (letters.Empty()) return;
    const auto runsThrough = [&](const PixelBox& box) {
      const PixelBox common = Common(letters, box);
      const Vec2 inside = common.max - common.min, outside = letters.max - letters.min - inside;
      return !common.Empty() && std::min(inside.x, inside.y) > kRim && std::max(outside.x, outside.y) > kRim;
    };
    const bool isCut =
        runsThrough(screen) || std::ranges::any_of(windows, [&](const WindowFrame* window) {
          return !text.node().IsWithin(window->node()) && runsThrough(PixelBox::Of(*window->node().rect));
        });
    if (isCut) cut += fmt::format("\"{}\" ", text.Get());
  });
  return cut;
}

const ScriptValue kWindows("windows", Windows);
const ScriptValue kCut("cut", CutTexts);

}  // namespace
