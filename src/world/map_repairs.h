// Maps are authored content. Before one is used, what must not run in the game is taken out, and what the device can't
// draw is repaired. Whatever is missing for a repair makes it do nothing.
#pragma once
#include "engine/render/camera.h"
#include "engine/scene/node.h"
#include "kit/engine.h"

namespace MapRepairs {

using Roots = std::vector<Ref<Node>>;

void StripEditorRigs(Roots&, Ref<Camera> worldCamera);  // roots that were cameras leave the list
void HideSurfaceWater(const Roots&);
void RepairTerrain(Node& root);                                   // of zone scenes
void FixTerrainMaterials(Node& mapRoot, std::string_view mapId);  // of template maps
void RepairMissingMoraFlags(const Roots&);

}  // namespace MapRepairs
