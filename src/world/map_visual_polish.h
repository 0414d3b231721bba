// Fits the renderers of a map to the device: which cast shadows, which are foliage, which are glowing effects.
//
//   QelMapVisualPolish::Apply(mapRoot, sun, true);                       // at once, for a template map
//
//   auto job = QelMapVisualPolish::BeginSpread(root, sun, true);         // or over several frames
//   while (!QelMapVisualPolish::StepSpread(job, 280)) co_await NextFrame();
#pragma once
#include "engine/render/camera.h"
#include "engine/render/renderer.h"
#include "kit/engine.h"

namespace QelFoliageCutout {

// The cut-out copy of each material that was met; none for one that can't be converted.
using Clones = std::map<std::shared_ptr<Material>, std::shared_ptr<Material>>;

bool LooksLikeFoliage(std::string_view name);
bool ApplyCutout(Material&);
int TryFixRenderer(MeshRenderer&, Clones*);  // the slots converted; without clones the materials themselves change
int FixUnder(Node& root, bool cloneShared);

}  // namespace QelFoliageCutout

namespace QelMapFxMaterials {

inline constexpr std::string_view kFxShader = "Qel/FxAdditive";

bool IsFxName(std::string_view name);
void Apply(Node& root);
void TryApply(MeshRenderer&);

}  // namespace QelMapFxMaterials

namespace QelMapVisualPolish {

struct SpreadJob {
  std::deque<Ref<Node>> Nodes;  // still to visit, breadth first
  QelFoliageCutout::Clones FoliageClones;
  Ref<Node> Root;
  Ref<Light> Sun;
  bool Mobile = false, ShadowsOn = false;
  int FoliageFixed = 0;
  bool TerrainDone = false;
};

void Apply(Node& mapRoot, Ref<Light> sun, bool mobileBudget);
SpreadJob BeginSpread(Node& root, Ref<Light> sun, bool mobileBudget);
bool StepSpread(SpreadJob&, int budget);  // true when it is finished

}  // namespace QelMapVisualPolish
