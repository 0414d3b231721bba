/*
 * Keeps the HUD layout as JSON in the preferences, under a key with the character's name. Load and
 * Save both pass the file through Clamp, so what callers get and what is stored is in range.
 * Capture and Apply only carry single places between a widget and a file in memory; nothing lasts
 * until Save.
 */
#include "ui/screens/hotkeys/hud_layout_edit.h"

#include "engine/base/json.h"
#include "engine/platform/prefs.h"
#include "engine/ui/rect.h"
#include "model/units/player_state.h"
#include "ui/mobile/free_drag.h"

namespace {

void Clamp(QelHudLayoutFile& file) {
  using namespace QelHudLayout;
  file.slotCount = std::clamp(file.slotCount, MinSlots, MaxSlots);
  // A scale of 0.01 or less, or NaN, which fails the comparison, becomes 1; 0.3 becomes 0.65 and 2
  // becomes 1.6.
  for (float* scale : {&file.joystickScale, &file.hotkeyScale, &file.attackScale})
    *scale = *scale > 0.01f ? std::clamp(*scale, MinScale, MaxScale) : 1;
  std::erase_if(file.widgets, [](auto& widget) { return !std::isfinite(widget.x) || !std::isfinite(widget.y); });
}

}  // namespace

void QelHudWidgetPos::Fields(FieldList& f) {
  f("id", &QelHudWidgetPos::id)("x", &QelHudWidgetPos::x)("y", &QelHudWidgetPos::y);
}

void QelHudLayoutFile::Fields(FieldList& f) {
  f("slotCount", &QelHudLayoutFile::slotCount)("joystickScale", &QelHudLayoutFile::joystickScale);
  f("hotkeyScale", &QelHudLayoutFile::hotkeyScale)("attackScale", &QelHudLayoutFile::attackScale);
  f("widgets", &QelHudLayoutFile::widgets);
}

// Characters without a name share one layout, that of "default".
std::string QelHudLayout::PrefsKey() {
  const std::string& name = QelPlayerState::Current().Name;
  return "QelHudLayout_" + (name.empty() ? "default" : name);
}

QelHudLayoutFile QelHudLayout::Load() {
  try {
    auto file = Json::Read<QelHudLayoutFile>(Prefs::Text(PrefsKey())).value_or(QelHudLayoutFile());
    Clamp(file);
    return file;
  } catch (const JsonError&) {
    return {};  // the next save replaces it
  }
}

void QelHudLayout::Save(QelHudLayoutFile& file) {
  Clamp(file);
  Prefs::SetText(PrefsKey(), Json::Write(file));
  Prefs::Save();
}

void QelHudLayout::Capture(QelHudLayoutFile& file, std::string_view id, const UiRect* widget) {
  if (!widget || id.empty()) return;
  const QelHudWidgetPos place{.id = std::string(id), .x = widget->Pos().x, .y = widget->Pos().y};
  // An id that is there already is overwritten, so Capture adds no second entry for it.
  if (auto known = std::ranges::find(file.widgets, id, &QelHudWidgetPos::id); known != file.widgets.end())
    *known = place;
  else
    file.widgets.push_back(place);
}

void QelHudLayout::Apply(const QelHudLayoutFile& file, std::string_view id, UiRect* widget) {
  const auto place = std::ranges::find(file.widgets, id, &QelHudWidgetPos::id);
  if (!widget || place == file.widgets.end()) return;
  // The place may come from a larger screen, or be so far out that nothing could be measured there.
  constexpr float kFarthest = 10000;
  // A saved 25000 becomes 10000 here, and ClampToCanvas then brings the widget in from there.
  widget->SetPos(glm::clamp(Vec2(place->x, place->y), -kFarthest, kFarthest));
  QelFreeDrag::ClampToCanvas(*widget);
}
