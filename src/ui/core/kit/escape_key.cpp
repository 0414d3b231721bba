#include "ui/core/kit/escape_key.h"

#include <ranges>

#include "engine/platform/input.h"
#include "engine/scene/node.h"
#include "engine/ui/controls.h"
#include "engine/ui/painter.h"
#include "ui/core/kit/window_frame.h"
#include "ui/core/uif/ui_element.h"

namespace {

// What layouts and code call the buttons that close a window or a box in it.
bool IsWayOut(const Node& button) {
  constexpr std::string_view kNames[] = {
      "X",      "Close",      "CloseX",     "RuntimeClose", "ButtonClose", "btn_close", "btn_exit",      "Btn_X",
      "Cancel", "Btn_Cancel", "btn_cancel", "Back",         "No",          "btn_no",    "ButtonDecline", "Kapat"};
  const auto tag = button.Get<QelUiElement>();
  return std::ranges::any_of(kNames,
                             [&](std::string_view name) { return button.Named(name) || (tag && tag->id == name); });
}

void Leave(WindowFrame& window) {
  for (const UiHit& hit : UiPainter::Get().Hits() | std::views::reverse) {
    if (!hit.graphic || !hit.graphic->Running() || hit.graphic->node().Above<WindowFrame>() != &window) continue;
    if (const auto button = hit.graphic->node().Above<Button>(); button && IsWayOut(button->node()))
      return button->Click();
  }
  if (window.dismiss) window.dismiss();
}

}  // namespace

void EscapeKey::Update() {
  if (!Input::Pressed(Key::Escape)) return;
  Ref<WindowFrame> last;
  for (const UiHit& hit : UiPainter::Get().Hits() | std::views::reverse) {
    if (!hit.graphic || !hit.graphic->Running()) continue;
    const Node& element = hit.graphic->node();
    if (!last && element.Above<HearsEscape>()) return;
    const auto window = element.Above<WindowFrame>();
    const bool isLater = window && (!last || (!last->isQuestion && window->Opened() > last->Opened()));
    if (isLater) last = window;
  }
  if (last) Leave(*last);
}
