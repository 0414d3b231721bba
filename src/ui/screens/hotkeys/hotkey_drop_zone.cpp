#include "ui/screens/hotkeys/hotkey_drop_zone.h"

#include "model/skills/skill_row.h"
#include "ui/core/kit/find_element.h"
#include "ui/core/ui_icons.h"
#include "ui/screens/autohunt/genie_hud.h"
#include "ui/screens/hotkeys/hotkey_hud.h"
#include "ui/screens/hotkeys/hud_layout_edit.h"
#include "ui/screens/skills/skill_drag.h"

void HotkeyDropZone::Add(Node& element, QelHotkeyHud& owner, int position) {
  OnClick(element, owner, [&owner, position] { owner.UseSlot(position); });
  auto& zone = element.Need<HotkeyDropZone>();
  zone._owner = owner;
  zone._position = position;
}

void HotkeyDropZone::TakePick() {
  if (!QelSkillDrag::HasPick()) return;
  if (_owner) _owner->Assign(_position, *QelSkillDrag::Current());
  QelSkillDrag::End();
}

void HotkeyDropZone::OnDrop(PointerEvent&) { TakePick(); }

void HotkeyDropZone::OnPointerUp(PointerEvent& event) {
  if (!_draggingOut && !event.cancelled) TakePick();
}

void HotkeyDropZone::OnPointerClick(PointerEvent& event) {
  if (_owner && event.button == PointerButton::Right) _owner->ClearSlot(_position);
}

void HotkeyDropZone::OnBeginDrag(PointerEvent& event) {
  const QelSkillRow* skill = _owner && !QelHudLayout::Editing ? _owner->PeekSkill(_position) : nullptr;
  if (!skill) return;
  _draggingOut = true;
  _owner->IgnoreUseBriefly();
  QelSkillDrag::Begin(skill, QelUiIcons::GetSkillIcon(skill->IconId()), event);
}

void HotkeyDropZone::OnDrag(PointerEvent& event) {
  if (_draggingOut) QelSkillDrag::Move(event);
}

void HotkeyDropZone::OnEndDrag(PointerEvent& event) {
  if (!std::exchange(_draggingOut, false)) return;
  if (_owner && QelSkillDrag::HasPick()) DropOut(event.pos);
  QelSkillDrag::End();
}

// A slot that has heard the drop itself has taken a copy before this. One that lies under something else gets the skill
// here, and then this slot gives it up.
void HotkeyDropZone::DropOut(Vec2 screen) {
  const int target = _owner->SlotAt(screen);
  if (target < 0 || target == _position) {
    if (auto* genie = QelGenieHud::Instance()) genie->TryDropSkillAt(screen);
  } else if (_owner->Assign(target, *QelSkillDrag::Current())) {
    _owner->ClearSlot(_position);
  }
}

// Another finger has turned the page, or the game was left: the drag's end won't be heard.
void HotkeyDropZone::Disabled() {
  if (std::exchange(_draggingOut, false)) QelSkillDrag::End();
}
