/*
 * Grows the buttons below a root and lays each one's own labels over its whole face. A mark on
 * every enlarged button keeps a second pass from scaling it again, while its labels are still set
 * anew.
 */
#include "ui/core/mobile_touch.h"

#include "engine/scene/node.h"
#include "engine/ui/controls.h"

namespace {

void Enlarge(UiRect& rect, float scale) {
  // The middle comes from the old pivot, so it is taken before SetPivot: at x 10, 100 wide, pivot
  // 0, it is 60.
  const Vec2 size = rect.Size(), middle = rect.Pos() + size * (Vec2(0.5f) - rect.Pivot());
  rect.SetPivot(Vec2(0.5f)).SetSize(size * scale).SetPos(middle);
}

}  // namespace

void QelMobileTouch::EnlargeButtons(Node& root, float scale) {
  if (scale <= 1.01f) return;
  root.Each<Button>([&](Button& button) {
    Node& node = button.node();
    const Vec2 size = node.rect->Size();
    if (std::min(size.x, size.y) < 2) return;  // stretched with its parent, or folded away
    if (!node.Get<QelMobileTouchMark>()) {
      Enlarge(*node.rect, scale);
      node.Add<QelMobileTouchMark>();
    }
    CenterOwnLabels(button);
  });
}

void QelMobileTouch::CenterButtonTexts(Node& root) { root.Each<Button>(CenterOwnLabels); }

void QelMobileTouch::CenterOwnLabels(Button& button) {
  button.node().Each<Text>([&](Text& label) {
    if (label.node().Above<Button>() != &button) return;
    label.align = Align::Center;
    label.byShape = label.cut = true;
    label.wrap = false;
    label.node().rect->SetPivot(Vec2(0.5f)).Stretch();
  });
}
