// The portraits of NPCs, found by their names.
//
//   QelNpcPortrait::Apply(window, "[Inn Hostess] Maud", "kron");      // shows "NpcImg/maud" in each "img_npc"
#pragma once
#include "engine/gpu/texture.h"
#include "engine/scene/node.h"
#include "kit/engine.h"

namespace QelNpcPortrait {

inline constexpr std::string_view kDefault = "kron";

std::string ResolveStem(std::string_view displayName);
std::string AliasStem(std::string_view stem);
std::shared_ptr<Texture> Load(std::string_view stem);
void Apply(Node& root, std::string_view npcDisplayName, std::string_view fallbackStem = kDefault);

}  // namespace QelNpcPortrait
