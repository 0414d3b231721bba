// The materials of a body that can be seen through: a ghost, or a body under spawn protection.
#pragma once
#include "engine/render/renderer.h"
#include "kit/engine.h"

namespace SeeThrough {

inline constexpr std::string_view kShader = "Qel/CharacterStealth";

bool IsBodyRenderer(const Renderer&);  // neither particles nor a part of the nameplate
MaterialList MaterialsLike(const MaterialList& own, std::string_view name, Color tint);

}  // namespace SeeThrough
