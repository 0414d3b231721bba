/*
 * Turns pointer events on a skill icon into picks, drops, hovers and clicks. A press on a usable
 * skill begins a pick in QelSkillDrag, movement is passed on to it, and the release offers it to
 * the hotkey bar and then to the genie window. When neither takes it, the pick is kept for a later
 * tap. Hold must set the skill first; until then presses and clicks do nothing.
 */
#include "ui/screens/skills/skill_icon_source.h"

#include "model/skills/skill_row.h"
#include "ui/core/ui_icons.h"
#include "ui/screens/autohunt/genie_hud.h"
#include "ui/screens/hotkeys/hotkey_hud.h"
#include "ui/screens/skills/skill_drag.h"

namespace {

bool TryDrop(Vec2 screen) {
  if (auto* bar = QelHotkeyHud::Instance(); bar && bar->TryDropAt(screen)) return true;
  auto* genie = QelGenieHud::Instance();
  return genie && genie->TryDropSkillAt(screen);
}

}  // namespace

std::shared_ptr<Texture> SkillIconSource::IconOf(const QelSkillRow& skill, bool usable) {
  if (usable) return QelUiIcons::GetSkillIcon(skill.IconId());
  const QelUiIcons::Icon unknown = QelUiIcons::Load("skillicon_enigma");
  return unknown ? unknown : QelUiIcons::GetSkillIcon(0);
}

void SkillIconSource::Hold(const QelSkillRow* skill, bool usable) {
  _skill = skill;
  // _usable implies a skill, which lets OnPointerDown dereference _skill after checking _usable
  // alone.
  _usable = skill && usable;
}

void SkillIconSource::OnPointerEnter(PointerEvent&) {
  if (onHover && _skill) onHover(_skill);
}

void SkillIconSource::OnPointerExit(PointerEvent&) {
  if (onHover) onHover(nullptr);
}

void SkillIconSource::OnPointerDown(PointerEvent& event) {
  if (!_usable) return;
  if (onHover) onHover(nullptr);
  _carrying = true;
  QelSkillDrag::Begin(_skill, IconOf(*_skill, true), event);
  if (auto* bar = QelHotkeyHud::Instance()) bar->BringToFront();
}

void SkillIconSource::OnPointerUp(PointerEvent& event) {
  _carrying = false;
  if (!QelSkillDrag::HasPick()) return;
  if (!event.cancelled && TryDrop(event.pos))
    QelSkillDrag::End();
  else
    QelSkillDrag::KeepPick();
}

void SkillIconSource::OnPointerClick(PointerEvent&) {
  if (onClick && _skill) onClick(*_skill);
}

void SkillIconSource::OnInitializePotentialDrag(PointerEvent& event) {
  if (eager) event.NoThreshold();
}

void SkillIconSource::OnBeginDrag(PointerEvent& event) {
  // The press may already have begun the pick, and then it must not begin a second time.
  if (eager && !QelSkillDrag::HasPick()) OnPointerDown(event);
}

void SkillIconSource::OnDrag(PointerEvent& event) { QelSkillDrag::Move(event); }

void SkillIconSource::OnEndDrag(PointerEvent& event) {
  if (eager) OnPointerUp(event);
}

// Its window has closed under the finger, so no release will come to take the ghost away.
void SkillIconSource::Disabled() {
  if (std::exchange(_carrying, false)) QelSkillDrag::KeepPick();
}
