// The parts of a skill tree's layout that depend on the class, and its tooltip. What a layout lacks is passed over.
//
//   SkillTreeElements::ShowHeaders(root, classId);
//   SkillTreeElements::ShowTooltip(root, hovered);
#pragma once
#include "engine/scene/node.h"
#include "kit/engine.h"

struct QelSkillRow;

namespace SkillTreeElements {

// What a layout calls the four families of the first nation, and then those of the second.
inline constexpr std::string_view kClassKeys[] = {"berserker", "hunter", "sorcerer", "shaman",
                                                  "blade",     "ranger", "mage",     "cleric"};

void SetVisible(Node& root, std::string_view id, bool visible);
void SetText(Node& root, std::string_view id, std::string_view text);

void ShowHeaders(Node& root, uint16_t classId);
void ShowTabButtons(Node& root, uint16_t classId, int chosenTab);
void ShowTooltip(Node& root, const QelSkillRow* skill);  // none hides it

// The area of a slot, cleared of all that the layout has drawn there; none when there is no such area.
Node* PrepareSlotArea(Node& root, int slot);

}  // namespace SkillTreeElements
