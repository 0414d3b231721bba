/*
 * Gives the stall windows their common frame and scale, and builds their check boxes and lists of
 * cells. CurrencyToggles keeps one chosen currency and makes all its boxes show it, whichever
 * window they are in.
 */
#include "ui/screens/own_stall/own_stall_window.h"

#include "boot/settings.h"
#include "ui/core/kit/text_look.h"

OwnStallWindow::OwnStallWindow(const char* name, const Place& place, int order)
    : CodeWindow({.name = name, .place = place, .layer = {.order = order}, .frame = look::kFrame, .inHud = true}) {}

void OwnStallWindow::ApplyScale() { SetScale(QelSettings::MerchantUiScale); }

std::vector<Ref<Node>> CellsOf(const Panel& panel, const SlotGrid& grid) {
  std::vector<Ref<Node>> cells;
  // The name is the prefix and the index, such as "at0" and "at1", so the result is in slot order.
  for (int i = 0; i < grid.count; ++i) cells.push_back(panel.node().Child(grid.prefix + std::to_string(i)));
  return cells;
}

Toggle& AddCaptionedCheckbox(const Panel& panel, std::string_view name, Vec2 at, std::string_view caption,
                             float captionWidth, std::function<void(bool)> action) {
  constexpr float kSide = 22, kGap = 3;
  Toggle& toggle = panel.AddCheckbox(name, At(at.x, at.y, kSide, kSide), std::move(action));
  const Panel box(toggle.node(), toggle);
  box.AddLabel("Caption", At(kSide + kGap, 0, captionWidth, kSide), caption, look::Sized(look::kLabel, 13)).hit = true;
  return toggle;
}

void CurrencyToggles::Add(const Panel& panel, Vec2 at, std::string_view caption, uint8_t type, float captionWidth) {
  Toggle& toggle = AddCaptionedCheckbox(panel, "Unit", at, caption, captionWidth, [this, type](bool) { Choose(type); });
  // Set silently, since a normal change would run Choose while the boxes are still being added.
  toggle.SetSilently(type == _chosen);
  _toggles.emplace_back(toggle, type);
}

void CurrencyToggles::Choose(uint8_t type) {
  _chosen = type;
  for (auto& [toggle, itsType] : _toggles)
    if (toggle) toggle->SetSilently(itsType == type);
  if (onChosen) onChosen();
}
