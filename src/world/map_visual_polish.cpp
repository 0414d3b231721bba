/*
 * Sets shadows over a whole map and turns foliage materials into cutouts and effect materials into
 * additive ones. QelMapVisualPolish::Apply does shadows and foliage in one go, while BeginSpread
 * and StepSpread walk the tree over many calls, with their state in the SpreadJob, and also handle
 * effects and cloth. Renderers share materials, so both ways swap in copies instead of editing the
 * originals: cutouts come from a clone table, additive twins from a static cache. Finish ends
 * either way.
 */
#include "world/map_visual_polish.h"

#include "boot/mobile_perf.h"
#include "engine/assets/fields.h"
#include "engine/base/log.h"
#include "engine/gpu/texture.h"
#include "engine/render/cloth.h"
#include "engine/render/terrain.h"
#include "engine/scene/node.h"
#include "kit/pick.h"
#include "world/vertex_manager.h"

namespace {

constexpr int kCutoutQueue = 2450;
constexpr float kSmallestCaster = 0.35f, kSmallestMobileCaster = 8;  // cubic metres

void MakeCutout(Material& material, float cutoff) {
  material.SetKeyword("_ALPHATEST_ON", true);
  material.Set("_Cutoff", cutoff);
  material.Set("_Cull", 0.f);
  material.queue = kCutoutQueue;
}

bool IsFoliage(const Node& node, const Material& material) {
  using QelFoliageCutout::LooksLikeFoliage;
  const auto& texture = material.GetTexture("_MainTex");
  return LooksLikeFoliage(node.Name()) || LooksLikeFoliage(material.name) ||
         (texture && LooksLikeFoliage(texture->name));
}

// Renderers that share a material share its additive twin, for as long as any of them lives.
std::shared_ptr<Material> AdditiveTwinOf(const std::shared_ptr<Material>& source) {
  // Both sides are weak, so the cache keeps no material alive; the renderers own the twins.
  // Ordering by owner still works after a key has expired, and entries whose twin is gone are
  // erased at the next call.
  static std::map<std::weak_ptr<Material>, std::weak_ptr<Material>, std::owner_less<>> twins;
  std::erase_if(twins, [](const auto& entry) { return entry.second.expired(); });
  if (auto known = twins[source].lock()) return known;
  auto twin = Material::Make(QelMapFxMaterials::kFxShader);
  twin->Set("_MainTex", source->GetTexture("_MainTex"));
  twin->Set("_SrcBlend", 5.f);
  twin->Set("_DstBlend", 1.f);
  twins[source] = twin;
  return twin;
}

// A missing sun doesn't forbid shadows; the performance setting alone then decides.
bool ShadowsOn(Ref<Light> sun) { return QelMobilePerf::SunShadowMode() && (!sun || sun->shadows); }

void PolishOne(MeshRenderer& renderer, bool mobile, bool shadowsOn) {
  const bool effect = ContainsAny(renderer.node().Name(), {"fx_", "zz_fx", "zzfx"});
  const Vec3 size = renderer.Bounds().Size();
  renderer.receiveShadows = shadowsOn && !effect && !renderer.lightMapped;
  // Small things cast none: a box of 1 by 1 by 1 passes the limit of 0.35 but not the mobile one
  // of 8, which takes 2 by 2 by 2. What receives no shadows casts none either.
  renderer.castShadows =
      renderer.receiveShadows && size.x * size.y * size.z >= (mobile ? kSmallestMobileCaster : kSmallestCaster);
}

void Finish(const QelMapVisualPolish::SpreadJob& job, std::string_view how) {
  if (job.Root) job.Root->Each<Terrain>([](Terrain& terrain) { terrain.baseMapDistance = 20000; });
  if (job.Sun) job.Sun->layers = ~0u;
  LogInfo("[Visuals] Map polish {} on '{}' mobile={} shadows={} foliageCutout={}", how,
          job.Root ? job.Root->Name() : "?", job.Mobile ? "True" : "False", job.ShadowsOn ? "True" : "False",
          job.FoliageFixed);
}

void Visit(QelMapVisualPolish::SpreadJob& job, Node& node) {
  const auto skin = node.Get<SkinnedRenderer>();
  if (auto cloth = node.Get<Cloth>(); cloth && (!skin || skin->bones.empty())) cloth->SetEnabled(false);
  if (auto renderer = node.Get<MeshRenderer>()) {
    PolishOne(*renderer, job.Mobile, job.ShadowsOn);
    // Has to follow PolishOne, which could otherwise switch shadows back on for effects such as a
    // "lamp" that its own shorter list of names lacks.
    QelMapFxMaterials::TryApply(*renderer);
    job.FoliageFixed += QelFoliageCutout::TryFixRenderer(*renderer, &job.FoliageClones);
  }
  job.Nodes.insert(job.Nodes.end(), node.Children().begin(), node.Children().end());
}

}  // namespace

// ---- Foliage

bool QelFoliageCutout::LooksLikeFoliage(std::string_view name) {
  return ContainsAny(
      name, {"tree",  "bush",  "gras",   "leaf",   "reed",      "flora",    "plant", "fern", "vine", "pine", "fir",
             "spruc", "cedar", "branch", "flower", "torn_gren", "grentree", "tr0",   "ip01", "ip03", "ip20"});
}

// True when this call made the material a cutout. A Standard material that tests alpha already
// gives false, as does any other shader.
bool QelFoliageCutout::ApplyCutout(Material& material) {
  if (material.Shader() == "Qel/MobileDiffuse") {
    MakeCutout(material, 0.1f);
    return true;
  }
  if (material.Shader().find("Standard") == std::string::npos) return false;
  if (material.Keyword("_ALPHATEST_ON")) {
    material.Set("_Cull", 0.f);
    return false;
  }
  MakeCutout(material, 0.4f);
  material.Set("_Mode", 1.f);
  material.Set("_SrcBlend", 1.f);
  material.Set("_DstBlend", 0.f);
  material.Set("_ZWrite", 1.f);
  material.Set("_Color", material.Tint("_Color").WithAlpha(1));
  return true;
}

int QelFoliageCutout::TryFixRenderer(MeshRenderer& renderer, Clones* clones) {
  int converted = 0;
  for (auto& material : renderer.shared) {
    if (!material || !IsFoliage(renderer.node(), *material)) continue;
    // Without a clone table the shared material itself changes, for everything that uses it.
    if (!clones) {
      converted += ApplyCutout(*material);
      continue;
    }
    auto [entry, isNew] = clones->try_emplace(material);
    // Each source is tried once. If it can't be converted its entry stays null, and later slots
    // with it are passed over without another copy.
    if (isNew) {
      const auto copy = material->Copy();
      copy->name = material->name + " (Cutout)";
      if (ApplyCutout(*copy)) entry->second = copy;
    }
    if (!entry->second) continue;
    material = entry->second;
    ++converted;
  }
  return converted;
}

int QelFoliageCutout::FixUnder(Node& root, bool cloneShared) {
  Clones clones;
  int converted = 0;
  root.Each<MeshRenderer>(
      [&](MeshRenderer& renderer) { converted += TryFixRenderer(renderer, cloneShared ? &clones : nullptr); });
  return converted;
}

// ---- Fire, smoke and lamps

bool QelMapFxMaterials::IsFxName(std::string_view name) {
  return ContainsAny(
      name, {"fx_", "zz_fx", "zzfx", "smoke", "smog", "fire", "falls", "waterfall", "lamp", "fog", "torch", "lava"});
}

void QelMapFxMaterials::Apply(Node& root) { root.Each<MeshRenderer>(TryApply); }

void QelMapFxMaterials::TryApply(MeshRenderer& renderer) {
  if (!IsFxName(renderer.node().Name()) || renderer.node().Get<VertexManager>()) return;
  for (auto& material : renderer.shared) {
    // Slots that already have the effect shader are left alone, so a second run changes nothing.
    if (!material || material->Shader() == kFxShader) continue;
    material = AdditiveTwinOf(material);
    renderer.castShadows = false;
    renderer.receiveShadows = false;
  }
}

// ---- The whole map

void QelMapVisualPolish::Apply(Node& mapRoot, Ref<Light> sun, bool mobileBudget) {
  SpreadJob job = BeginSpread(mapRoot, sun, mobileBudget);
  mapRoot.Each<MeshRenderer>([&](MeshRenderer& renderer) { PolishOne(renderer, job.Mobile, job.ShadowsOn); });
  job.FoliageFixed = QelFoliageCutout::FixUnder(mapRoot, true);
  Finish(job, "applied");
}

QelMapVisualPolish::SpreadJob QelMapVisualPolish::BeginSpread(Node& root, Ref<Light> sun, bool mobileBudget) {
  // The shadow choice is made once here, so that all nodes get the same one even if the setting
  // changes during the spread.
  return {.Nodes = {root}, .Root = root, .Sun = sun, .Mobile = mobileBudget, .ShadowsOn = ShadowsOn(sun)};
}

bool QelMapVisualPolish::StepSpread(SpreadJob& job, int budget) {
  // A budget below 1 counts as 1. For a root with three childless children and a budget of 2, the
  // first call visits the root and one child and returns false; the second visits the other two
  // and finishes. Nodes destroyed meanwhile are skipped but use up budget.
  for (int visited = 0; visited < std::max(budget, 1) && !job.Nodes.empty(); ++visited) {
    const Ref<Node> node = job.Nodes.front();
    job.Nodes.pop_front();
    if (node) Visit(job, *node);
  }
  if (!job.Nodes.empty()) return false;
  // TerrainDone lets Finish run once, however often a finished job is stepped.
  if (!std::exchange(job.TerrainDone, true)) Finish(job, "spread");
  return true;
}
