// What the stages have in common on which a body is shown in a window.
#pragma once
#include "engine/scene/node.h"
#include "kit/engine.h"

namespace PreviewStage {

inline constexpr uint8_t kLayer = 30;  // only their cameras and lights see it

void AddLight(Node& stage, std::string_view name, Vec3 euler, float intensity, Color color = kWhite);
std::optional<Box> TryBounds(Node& body);  // parts that are too flat or too large to belong to a body don't count

}  // namespace PreviewStage
