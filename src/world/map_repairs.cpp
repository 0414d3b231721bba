#include "world/map_repairs.h"

#include "boot/content.h"
#include "boot/device_log.h"
#include "engine/assets/template.h"
#include "engine/base/log.h"
#include "engine/gpu/texture.h"
#include "engine/media/audio.h"
#include "engine/render/cloth.h"
#include "engine/render/renderer.h"
#include "engine/render/terrain.h"
#include "kit/pick.h"
#include "kit/walk.h"
#include "world/map_data_files.h"
#include "world/map_fly_camera.h"
#include "world/shader_bind.h"
#include "world/terrain_material_binder.h"

namespace {

constexpr std::string_view kFallbackShader = "Qel/MobileDiffuse";

// Stops at the first match on a branch, because whatever lies below disappears with it. The count
// is therefore of switched-off tops, not of all hidden objects.
int HideWaterBelow(Node& node) {
  if (ContainsAny(node.Name(), {"river", "lake", "water"})) {
    node.SetActive(false);
    return 1;
  }
  int hidden = 0;
  for (Node* child : node.Children()) hidden += HideWaterBelow(*child);
  return hidden;
}

std::string Tex(const Material* material, PropertyId property) {
  const Texture* texture = material ? material->GetTexture(property).get() : nullptr;
  return texture ? fmt::format("Texture {}x{} RGBA32", texture->Width(), texture->Height()) : "missing";
}

std::string DescribeTerrain(const Terrain& terrain) {
  const Material* material = terrain.material.get();
  return fmt::format("terrain shader={} supported={} playerShader=True weight={} array={} basemap={:.0f}",
                     material ? material->Shader() : "none",
                     material && HasShader(material->Shader()) ? "True" : "False", Tex(material, "_sWeight1"),
                     Tex(material, "_sTerrain"), terrain.baseMapDistance);
}

// An empty slot gets a new material for itself. One whose shader is missing is changed in place,
// which also mends it for the other renderers that share it.
void FillBrokenSlots(Renderer& renderer) {
  for (auto& material : renderer.shared) {
    if (!material)
      material = Material::Make(kFallbackShader);
    else if (!HasShader(material->Shader()))
      material->SetShader(kFallbackShader);
  }
}

void RepairFlag(Node& flag) {
  const auto skin = flag.Get<SkinnedRenderer>();
  // Cloth stays only on a skinned mesh with bones. The loop removes each Cloth on the node, and
  // relies on Destroy taking effect at once.
  if (!skin || !skin->mesh || skin->bones.empty())
    while (auto cloth = flag.Get<Cloth>()) Destroy(*cloth);
  if (flag.Below<Renderer>()) return;
  auto source = QelContent::Load<Template>("Assets/Nodes/Object/obj_mora_flag01.prefab");
  if (!source) source = QelContent::Load<Template>("Nodes/Object/obj_mora_flag01.prefab");
  if (!source) return;
  Node& standIn = source->Make(&flag);
  standIn.SetName("obj_mora_flag_standin");
  standIn.SetPos(Vec3(0));
  standIn.SetEuler(Vec3(0));
  standIn.SetScale(Vec3(1));
}

}  // namespace

void MapRepairs::StripEditorRigs(Roots& roots, Ref<Camera> worldCamera) {
  int cameras = 0;
  int managers = 0;
  int listeners = 0;
  const auto strip = [](Object& object, int& count) {
    Destroy(object);
    ++count;
  };
  for (const Ref<Node>& root : roots) {
    if (!root) continue;
    // A camera goes with its whole node, which may be the root itself, hence the second check of
    // root. Rigs and listeners lose only the component. Without a world camera, every camera and
    // listener goes.
    root->Each<Camera>([&](Camera& camera) {
      if (worldCamera != &camera) strip(camera.node(), cameras);
    });
    if (!root) continue;
    root->Each<CameraManager>([&](CameraManager& rig) { strip(rig, managers); });
    root->Each<AudioListener>([&](AudioListener& listener) {
      if (!worldCamera || &listener.node() != &worldCamera->node()) strip(listener, listeners);
    });
  }
  std::erase(roots, nullptr);
  if (cameras + managers + listeners == 0) return;
  LogInfo("[World] Editor rig(s) stripped from map scene: cameras={} cameraManagers={} audioListeners={}", cameras,
          managers, listeners);
}

void MapRepairs::HideSurfaceWater(const Roots& roots) {
  int hidden = 0;
  for (const Ref<Node>& root : roots)
    if (root) hidden += HideWaterBelow(*root);
  if (hidden) LogInfo("[World] Surface water hidden: {}", hidden);
}

void MapRepairs::RepairTerrain(Node& root) {
  bool described = false;
  root.Each<Terrain>([&](Terrain& terrain) {
    if (terrain.material && terrain.material->Shader() != QelShaderBind::kTerrainShader)
      terrain.material->SetShader(QelShaderBind::kTerrainShader);
    terrain.baseMapDistance = 20000;
    // Only the first terrain is described, and after its shader was set, so the line shows the
    // repaired state.
    if (!std::exchange(described, true)) QelDeviceLog::Line(DescribeTerrain(terrain));
  });
}

void MapRepairs::FixTerrainMaterials(Node& mapRoot, std::string_view mapId) {
  const auto meta = QelTerrainMeta::Load(mapId);
  mapRoot.Each<Terrain>([&](Terrain& terrain) {
    // Colormap maps get their material from the binder. Elsewhere the shader is replaced only if
    // the device lacks it; a map without readable terrain data goes that way too.
    if (meta && QelTerrainMaterialBinder::IsColormapMode(&*meta))
      QelTerrainMaterialBinder::ApplyToTerrain(terrain, mapId, *meta);
    else if (terrain.material && !HasShader(terrain.material->Shader()))
      terrain.material->SetShader(QelShaderBind::kTerrainShader);
  });
  mapRoot.Each<Renderer>(FillBrokenSlots);
}

void MapRepairs::RepairMissingMoraFlags(const Roots& roots) {
  // The flags are collected first because RepairFlag adds children and removes components, which
  // would change the tree under the walk.
  std::vector<Ref<Node>> flags;
  const auto find = [&flags](Node& node) {
    if (node.Named("obj_mora_flag")) flags.push_back(node);
  };
  for (const Ref<Node>& root : roots)
    if (root) EachBelow(*root, find);
  for (const Ref<Node>& flag : flags) RepairFlag(*flag);
}
