/*
 * Makes one hidden copy of a named template on its own layer, then shows, scales and hides it.
 * Both Created and Present go through Build, which does nothing once the window exists and tries
 * again if the template was missing.
 */
#include "ui/core/kit/template_window.h"

#include "boot/pack.h"
#include "engine/assets/template.h"
#include "engine/base/log.h"
#include "ui/core/kit/panel.h"
#include "ui/core/kit/window_frame.h"

namespace {

// Without a template at the exact path, one of that name from the folder will do, or else the
// first one there.
std::shared_ptr<Template> FindTemplate(std::string_view name) {
  const std::string folder = fmt::format("UI/QelmExport/{}", name);
  if (auto exact = QelPack::Load<Template>(fmt::format("{}/{}", folder, name))) return exact;
  const auto all = QelPack::LoadAll<Template>(folder);
  for (const auto& candidate : all)
    if (candidate->name == name) return candidate;
  return all.empty() ? nullptr : all.front();
}

}  // namespace

void TemplateWindow::Build() {
  if (_root) return;
  const auto source = FindTemplate(_spec.name);
  if (!source) return LogError("[{0}] Missing Resources/UI/QelmExport/{0}/{0}", _spec.name);
  _root = source->Make(&AddLayer(node(), "Layer", {_spec.order}), CopyAs::Inactive);
  _root->SetName(_spec.name);
  _root->Need<WindowFrame>().dismiss = [this] { Dismiss(); };
  if (_spec.asAuthored) {
    _root->SetActive(true);
    _root->SetActive(false);
  } else {
    _root->Need<UiRect>().PinTo(Vec2(0.5f)).SetPos({0, 0});
  }
  LogInfo("[{}] Prefab ready", _spec.name);
}

void TemplateWindow::Present() {
  Build();
  if (!_root) return;
  _root->SetActive(true);
  _root->SetIndex(-1);
  WindowFrame::ComeBack(_root.get());
  // Sets the scale now, or the window would keep its former one until the next LateUpdate.
  LateUpdate();
}

// The screen may change while it is open.
void TemplateWindow::LateUpdate() {
  if (!IsOpen()) return;
  UiRect& window = *_root->rect;
  // A window that hangs 40 from its edge has 40 less of the height to fit into.
  window.SetScale(Vec2(LargestScale(window, _spec.scale, {0, HeightTaken(window)})));
}

// An open window that lies behind a later one is brought back instead of closed.
void TemplateWindow::PresentOrDismiss() {
  if (!IsOpen())
    Present();
  else if (!WindowFrame::ComeBack(_root.get()))
    Dismiss();
}

void TemplateWindow::Dismiss() {
  if (_root) _root->SetActive(false);
}
