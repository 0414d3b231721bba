/*
 * Mounts the skills layout when the host is created and passes opening, closing and toggling on to
 * the UISkills component at its root. Without that component _skills stays null, and these calls
 * do nothing.
 */
#include "ui/screens/skills/skills_panel_hud.h"

#include "engine/base/log.h"
#include "ui/core/kit/template_mount.h"
#include "ui/screens/skills/ui_skills.h"

void QelSkillsPanelHud::Created() {
  const auto layout = MountTemplate(
      node(),
      {.path = "UI/QelmExport/Skills/Skills", .layerName = "SkillsPanel", .windowName = "Skills", .layer = {320}});
  if (!layout) return;
  layout->SetActive(true);
  layout->Need<UiRect>().Stretch().SetScale(Vec2(1));
  _skills = layout->Get<UISkills>();
  if (!_skills) return LogError("[SkillsPanel] The layout's root carries no UISkills component.");
  _skills->Hide();
}

bool QelSkillsPanelHud::Available() { return bool(Ensure()._skills); }

bool QelSkillsPanelHud::IsOpen() const { return _skills && _skills->IsVisible(); }

void QelSkillsPanelHud::Toggle() {
  if (_skills) _skills->TogglePanel();
}

void QelSkillsPanelHud::Show() {
  if (_skills) _skills->Show();
}

void QelSkillsPanelHud::Hide() {
  // A closed panel is left alone, because UISkills::Hide would also end a skill pick begun
  // elsewhere.
  if (IsOpen()) _skills->Hide();
}
