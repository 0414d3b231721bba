/*
 * Makes popups from templates on the HUD's canvas and edits their parts by name. A popup is
 * mounted hidden, so its screen can fill in texts, wire buttons and scale it before showing it.
 * Nothing is remembered between calls: the canvas is looked up for each mount, and each part for
 * each edit.
 */
#include "ui/mobile/export_popup.h"

#include "boot/pack.h"
#include "engine/assets/template.h"
#include "engine/base/log.h"
#include "engine/ui/canvas.h"
#include "engine/ui/controls.h"
#include "engine/ui/text.h"
#include "ui/core/root/game_ui.h"

Ref<Node> QelQelmUiUtil::HudCanvas() {
  if (const QelGameUi* ui = QelGameUi::Instance())
    if (const auto canvas = ui->HudRoot().Below<Canvas>()) return canvas->node();
  // Without a HUD canvas, the first active one that the walk meets is taken.
  Ref<Node> any;
  All<Canvas>([&](Canvas& canvas) {
    if (!any && canvas.node().Active()) any = canvas.node();
  });
  return any;
}

Ref<Node> QelQelmUiUtil::Mount(std::string_view resourcePath, std::string_view name, float scale) {
  constexpr float kTolerance = 1e-6f;
  const auto canvas = HudCanvas();
  if (!canvas) return nullptr;
  const auto source = QelPack::Load<Template>(resourcePath);
  if (!source) {
    LogWarning("[QelmUi] Missing prefab Resources/{}", resourcePath);
    return nullptr;
  }
  Node& copy = source->Make(canvas.get(), CopyAs::Inactive);
  copy.SetName(name);
  if (!copy.rect) return nullptr;
  if (std::abs(1 - scale) >= kTolerance) copy.rect->SetScale(Vec2(scale));
  return copy;
}

void QelQelmUiUtil::FitToCanvas(Node& panel, float designWidth, float designHeight, float maxScale) {
  constexpr Vec2 kLargestShare{0.94f, 0.92f};
  constexpr float kSmallestScale = 0.2f;
  const auto canvas = panel.Parent() ? panel.Parent()->Above<Canvas>() : nullptr;  // not the panel's own
  if (!canvas || !panel.rect) return;
  // The tighter direction decides. A 500 by 500 design on a 1000 by 500 canvas gives 1.88 and
  // 0.92, so 0.92 is used if `maxScale` allows it. The lower bound is applied last and wins over
  // both the fit and `maxScale`. Neither design size may be zero.
  const Vec2 fit = canvas->node().rect->Local().size * kLargestShare / Vec2(designWidth, designHeight);
  panel.rect->SetScale(Vec2(std::max(std::min({fit.x, fit.y, maxScale}), kSmallestScale)));
}

void QelQelmUiUtil::SetText(const Node& root, std::string_view childName, std::string_view value) {
  const auto child = root.Find(childName);
  if (const auto text = child ? child->Below<Text>() : nullptr) text->Set(value);
}

void QelQelmUiUtil::SetActiveChild(const Node& root, std::string_view childName, bool active) {
  if (const auto child = root.Find(childName)) child->SetActive(active);
}

Ref<Button> QelQelmUiUtil::WireButton(const Node& root, std::string_view childName, std::function<void()> action) {
  const auto child = root.Find(childName);
  if (!child) return nullptr;
  auto button = child->Below<Button>();
  // A button is added only where the child itself has a graphic.
  if (!button && child->Get<Graphic>()) button = child->Add<Button>();
  if (!button) return nullptr;
  // Both lists are emptied, so wiring twice doesn't run two actions. An empty action leaves the
  // button doing nothing.
  button->storedClick.clear();
  button->onClick.Clear();
  if (action) button->onClick.Add(*button, std::move(action));
  return button;
}
