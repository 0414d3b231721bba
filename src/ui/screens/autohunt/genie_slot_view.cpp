/*
 * Shows one slot's icon and turns drops, releases and taps into requests to the HUD, which decides
 * whether a skill may go in. All three events pass through TakePickedSkill, and the frame number
 * it notes keeps one release from counting twice.
 */
#include "ui/screens/autohunt/genie_slot_view.h"

#include "engine/base/clock.h"
#include "model/items/item_database.h"
#include "model/skills/skill_database.h"
#include "ui/core/kit/panel.h"
#include "ui/core/ui_icons.h"
#include "ui/screens/autohunt/genie_hud.h"
#include "ui/screens/skills/skill_drag.h"

namespace {

// Skills are looked up before items; an item that can't be resolved uses the id itself as its icon
// number.
QelUiIcons::Icon IconOf(uint32_t id) {
  if (id == 0) return nullptr;
  if (const QelSkillRow* skill = QelSkillDatabase::Find(id)) return QelUiIcons::GetSkillIcon(skill->IconId());
  const QelItemResolved item = QelItemDatabase::Resolve(id);
  return QelUiIcons::GetItemIcon(item.Ok() ? item.IconId() : id);
}

}  // namespace

void QelGenieSlotView::Bind(int uiSlot, QelGenieHud& owner) {
  UiSlot = uiSlot;
  _owner = owner;
  if (!_icon) _icon = Panel(node(), *this).AddImage("Icon", Stretched(10, 10, 10, 10));
}

void QelGenieSlotView::SetId(uint32_t skillOrItem) { QelUiIcons::Put(*_icon, IconOf(skillOrItem)); }

void QelGenieSlotView::TakePickedSkill() {
  const QelSkillRow* skill = QelSkillDrag::HasPick() ? QelSkillDrag::Current() : nullptr;
  // The frame is noted before the HUD answers, so a refused skill isn't offered again in this
  // frame either.
  if (!skill || !_owner || std::exchange(_offeredFrame, Clock::Frame()) == Clock::Frame()) return;
  if (_owner->TryAssignSlot(UiSlot, skill->dwID)) QelSkillDrag::End();
}

void QelGenieSlotView::OnDrop(PointerEvent&) { TakePickedSkill(); }

// A press that goes on to scroll the page puts nothing here.
void QelGenieSlotView::OnPointerUp(PointerEvent& event) {
  if (!event.cancelled) TakePickedSkill();
}

void QelGenieSlotView::OnPointerClick(PointerEvent&) {
  TakePickedSkill();
  // Without the frame test, the tap that has just filled the square would empty it again.
  if (_owner && _offeredFrame != Clock::Frame()) _owner->ClearSlot(UiSlot);
}
