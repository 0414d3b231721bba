// The materials of a body that can be seen through: a ghost, or a body under spawn protection.
#pragma once
#include "engine/render/renderer.h"
#include "kit/engine.h"
#include "world/avatar/body/look_override.h"

namespace SeeThrough {

inline constexpr std::string_view kShader = "Qel/CharacterStealth";

bool IsBodyRenderer(const Renderer&);  // neither particles nor a part of the nameplate
MaterialList MaterialsLike(const MaterialList& own, std::string_view name, Color tint);

// Shows the parts of a near body in place of the merged one: how they blend depends on which of them is drawn first.
void TakeApart(const Node& body, LookOverride::Edit&);

}  // namespace SeeThrough
