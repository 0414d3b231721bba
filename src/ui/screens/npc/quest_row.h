// What the rows of both quest lists show: the one on its own page, and the one in the character's sheet.
#pragma once
#include "engine/base/math.h"
#include "kit/engine.h"

namespace QuestRow {

Color Accent(uint8_t state);
std::string_view Status(uint8_t state);
// The title, and below it in small letters how far the player is.
std::string TitleWithProgress(uint16_t questId, uint8_t state, int progressSize);

}  // namespace QuestRow
