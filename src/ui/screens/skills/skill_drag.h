// The one skill that the player carries from a skill window to a slot: under his finger, or kept until he taps a slot.
//
//   QelSkillDrag::Begin(skill, icon, event);                       // the window, when a finger comes down
//   bar.TryDropAt(event.pos) ? QelSkillDrag::End() : QelSkillDrag::KeepPick();      // and when it lifts
//   if (const QelSkillRow* picked = QelSkillDrag::Current()) ...   // a slot that is tapped
#pragma once
#include "kit/engine.h"

struct QelSkillRow;
namespace engine {
class Texture;
struct PointerEvent;
}  // namespace engine

namespace QelSkillDrag {

const QelSkillRow* Current();
inline bool HasPick() { return Current() != nullptr; }
bool IsDragging();  // a finger is down, and the icon follows it

void Begin(const QelSkillRow* skill, std::shared_ptr<Texture> icon, const PointerEvent&);  // nothing without a skill
void Move(const PointerEvent&);
void KeepPick();  // the icon goes, the skill stays picked
void End();

}  // namespace QelSkillDrag
