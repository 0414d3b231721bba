/*
 * Keeps the picked skill and the drag as two separate states, so a pick can outlast the finger
 * that made it. Begin sets both, KeepPick ends the drag, and End clears the pick as well.
 */
#include "ui/screens/skills/skill_drag.h"

#include "ui/core/kit/code_window.h"
#include "ui/core/kit/drag_ghost.h"

namespace {

constexpr float kGhostSize = 72;
constexpr int kAboveAllWindows = 8000;

const QelSkillRow* picked = nullptr;
bool dragging = false;
DragGhost ghost;

}  // namespace

const QelSkillRow* QelSkillDrag::Current() { return picked; }

bool QelSkillDrag::IsDragging() { return dragging; }

void QelSkillDrag::Begin(const QelSkillRow* skill, std::shared_ptr<Texture> icon, const PointerEvent& event) {
  if (!skill) return;
  picked = skill;
  dragging = true;
  // Without a HUD canvas there is no ghost, yet the pick still counts.
  if (hudCanvas) ghost.Show(*hudCanvas, std::move(icon), kGhostSize, kAboveAllWindows, kWhite);
  Move(event);
}

void QelSkillDrag::Move(const PointerEvent& event) {
  if (dragging) ghost.MoveTo(event.pos);
}

void QelSkillDrag::KeepPick() {
  dragging = false;
  ghost.Hide();
}

void QelSkillDrag::End() {
  picked = nullptr;
  KeepPick();
}
