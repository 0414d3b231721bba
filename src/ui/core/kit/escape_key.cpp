/*
 * Goes through what was drawn from front to back, picks one window to close and acts on it after
 * the loop.
 */
#include "ui/core/kit/escape_key.h"

#include <ranges>

#include "engine/platform/input.h"
#include "engine/scene/node.h"
#include "engine/ui/controls.h"
#include "engine/ui/painter.h"
#include "ui/core/kit/window_frame.h"
#include "ui/core/uif/ui_element.h"

namespace {

// The X in the corner of a window that is a layout.
bool IsCross(const Node& button) {
  constexpr std::string_view kNames[] = {"btn_close", "ButtonClose", "RuntimeClose", "Close"};
  const auto tag = button.Get<QelUiElement>();
  return std::ranges::count(kNames, button.Name()) > 0 || (tag && std::ranges::count(kNames, tag->id) > 0);
}

}  // namespace

void EscapeKey::Update() {
  if (!Input::Pressed(Key::Escape)) return;
  Ref<WindowFrame> last;
  Ref<Button> cross;
  for (const UiHit& hit : UiPainter::Get().Hits() | std::views::reverse) {
    if (!hit.graphic || !hit.graphic->Running()) continue;
    const Node& element = hit.graphic->node();
    // Only counts while no window is chosen, so such an element takes the key from windows behind
    // it but not from one in front.
    if (!last && element.Above<HearsEscape>()) return;
    const auto window = element.Above<WindowFrame>();
    // A question, once found, isn't replaced. Otherwise the window opened later wins.
    if (!window || (last && (last->isQuestion || window->Opened() <= last->Opened()))) continue;
    const auto button = element.Above<Button>();
    // A window without `dismiss` is chosen only through its X, so `cross` is set whenever it has
    // to be clicked below.
    if (!window->dismiss && !(button && IsCross(button->node()))) continue;
    last = window;
    cross = button;
  }
  if (last) last->dismiss ? last->dismiss() : cross->Click();
}
