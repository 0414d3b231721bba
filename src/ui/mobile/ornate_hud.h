// Dresses the stick, the combat buttons and the skill slots of a layout in the ornate images of the packs. Whatever
// is missing stays as the layout made it, and dressing twice does no harm.
//
//   QelOrnateHud::ApplyControls(*panel);
//   QelOrnateHud::FitSkillIcon(slot);     // after its icon has changed
#pragma once
#include "engine/ui/graphic.h"
#include "kit/engine.h"

namespace QelOrnateHud {

inline constexpr float kKnobSize = 86;

void ApplyMove(Node& root);
Ref<Node> FindRun(Node& root);  // the run button, whose name packs spell in several ways
void ApplyControls(Node& root);
void SquareSkillSlots(Node& root);
void FitSkillIcon(Node& skill);
std::shared_ptr<Sprite> Load(std::string_view name);

}  // namespace QelOrnateHud

namespace QelCircleClip {

inline void Apply(TexImage& icon) { icon.round = true; }

}  // namespace QelCircleClip
