/*
 * Finds textures for models through a fixed table that pairs mesh names with texture names by
 * position. Apply visits a model's renderers, and Bind looks each one up with TexturePath, loads
 * the picture and replaces the renderer's materials with new ones. CoReadTextures goes through the
 * same table entry, so it asks for the same paths that Apply will need later. A model that isn't
 * in the table gets no textures, and its renderers keep the materials they have.
 */
#include "world/avatar/body/glb_albedo.h"

#include "boot/content.h"
#include "engine/base/log.h"
#include "engine/base/text.h"
#include "engine/gpu/texture.h"
#include "engine/render/renderer.h"
#include "engine/scene/step.h"

namespace {

// Meshes and their textures in the same order; one texture serves all when there is just one.
struct Model {
  std::string_view name, folder, meshes, textures;
};
constexpr std::string_view kChairs = "Assets/Nodes/ChrSelect/Chairs/", kBodies = "Assets/Nodes/Item/";
// The two lists of an entry must stay in step: a mesh added in the middle of one without its
// texture shifts all that follow. A texture may be named repeatedly, as bbline is for part_4,
// part_6 and part_7 of ka_chairs.
constexpr Model kModels[] = {
    {"ka_chairs", kChairs,
     "part_0 part_1 part_2 part_3 part_4 part_5 part_6 part_7 part_8 part_9 part_10 part_11 part_12 part_13",
     "rock22l flag rock21l rock16l bbline bb bbline bbline fur rock16l rock22l rock22l rock22l rock22l"},
    {"el_chairs", kChairs, "part_0 part_1 part_2 part_3 part_4 part_5", "c back05m wee wall25m b sil"},
    {"upc_el_ba", kBodies, "upc_el_ba_upper upc_el_ba_lower face00 upc_el_ba_hands upc_el_ba_feet upc_el_ba_hair00",
     "upc_el_ba_upper upc_el_ba_lower upc_el_ba_face00 upc_el_ba_hands upc_el_ba_feet upc_el_ba_hair00"},
    {"upc_el_rf", kBodies, "upc_el_rf_upper upc_el_rf_lower face00 upc_el_rf_hands upc_el_rf_feet upc_el_rf_hair00",
     "upc_el_rf_upper upc_el_rf_lower upc_el_rf_face00 upc_el_rf_hands upc_el_rf_feet upc_el_rf_hair00"},
    {"upc_el_rm", kBodies, "upc_el_rm_upper lower face00 upc_el_rm_hands upc_el_rm_feet upc_el_rm_hair00",
     "upc_el_rm_upper upc_el_rm_lower upc_el_rm_face00 upc_el_rm_hands upc_el_rm_feet upc_el_rm_hair00"},
    {"upc_ka_at", kBodies, "upper lower face00 hands feet hair00",
     "upc_ka_at_upper upc_ka_at_lower upc_ka_at_face00 upc_ka_at_hands upc_ka_at_feet upc_ka_at_hair00"},
    {"upc_ka_rf", kBodies, "upc_ka_pu_upper upc_ka_pu_lower face00 upc_ka_pu_hands upc_ka_pu_feet hair00",
     "upc_ka_pu_upper upc_ka_pu_lower upc_ka_pu_face00 upc_ka_pu_hands upc_ka_pu_feet upc_ka_pu_hair00"},
    {"upc_ka_rf_wiz", kBodies, "upper lower face00 hands feet hair00",
     "upc_ka_pu_wiz_upper upc_ka_pu_wiz_lower upc_ka_pu_wiz_face00 upc_ka_pu_wiz_hands upc_ka_pu_wiz_feet "
     "upc_ka_pu_wiz_hair00"},
    {"upc_ka_tu", kBodies, "upc_ka_tu_upper upc_ka_tu_lower face00 upc_ka_tu_hands upc_ka_tu_feet hair00",
     "upc_ka_tu_upper upc_ka_tu_lower upc_ka_tu_face00 upc_ka_tu_hands upc_ka_tu_feet upc_ka_tu_hair00"},
    {"upc_ka_wt", kBodies, "upc_ka_wt_upper face00 upc_ka_wt_hands upc_ka_wt_feet hair00",
     "upc_ka_wt_upper upc_ka_wt_face00 upc_ka_wt_hands upc_ka_wt_feet upc_ka_wt_hair00"},
    {"upc_vozezu", kBodies, "upper lower head00 hand feet", "upc_ka_vozezu"},
    {"upc_portu", kBodies, "upper lower head00 hand feet", "upc_el_vozezu"},
};

const Model* FindModel(std::string_view name) {
  const auto* model = std::ranges::find_if(kModels, [&](const Model& m) { return EqualFold(m.name, name); });
  return model == std::end(kModels) ? nullptr : model;
}

std::string PathOf(const Model& model, std::string_view texture) {
  return fmt::format("{}{}.png", model.folder, texture);
}

std::string MeshName(const Renderer& renderer) {
  const Mesh* mesh = renderer.GetMesh();
  return mesh ? mesh->name : renderer.node().Name();
}

bool Bind(Renderer& renderer, std::string_view model, std::string_view shader) {
  const std::string mesh = MeshName(renderer);
  std::string path = QelGlbAlbedo::TexturePath(model, mesh);
  // The node's name is tried only when the table doesn't list the mesh's name. A listed texture
  // that fails to load gets no second try.
  if (path.empty()) path = QelGlbAlbedo::TexturePath(model, renderer.node().Name());
  const auto texture = path.empty() ? nullptr : QelContent::Load<Texture>(path);
  if (!texture) return false;
  // One material is made for each slot the renderer had, all with the same texture. A renderer
  // without slots still gets one, or it would have nothing to show the texture with.
  MaterialList made(std::max<size_t>(renderer.shared.size(), 1));
  for (auto& material : made) {
    material = Material::Make(shader);
    material->name = fmt::format("{}_{}", model, mesh);
    material->Set("_MainTex", texture);
    // Hair drops pixels up to a higher alpha than other parts do; the mesh's name decides, so
    // "upc_el_ba_hair00" gets 0.3.
    material->Set("_Cutoff", ContainsFold(mesh, "hair") ? 0.3f : 0.01f);
  }
  renderer.shared = std::move(made);
  return true;
}

}  // namespace

std::string QelGlbAlbedo::TexturePath(std::string_view modelName, std::string_view meshName) {
  const Model* model = FindModel(modelName);
  if (!model) return "";
  const auto meshes = Split(model->meshes, " "), textures = Split(model->textures, " ");
  const size_t at =
      size_t(std::ranges::find_if(meshes, [&](auto& mesh) { return EqualFold(mesh, meshName); }) - meshes.begin());
  // The index is held to the last texture, which lets a single one serve all meshes: "hand" of
  // upc_vozezu is at 3, and min(3, 0) picks upc_ka_vozezu. With lists of equal length it changes
  // nothing: "face00" of upc_ka_rf is at 2 and gives "Assets/Nodes/Item/upc_ka_pu_face00.png".
  return at == meshes.size() ? "" : PathOf(*model, textures[std::min(at, textures.size() - 1)]);
}

// The name is taken by value because the coroutine outlives the call that starts it. All loads are
// requested in the first step, and the later frames only wait until each texture is decoded.
// Textures that can't be loaded are left out, so they don't hold up the end.
Step QelGlbAlbedo::CoReadTextures(std::string modelName) {
  const Model* model = FindModel(modelName);
  if (!model) co_return;
  std::vector<std::shared_ptr<Texture>> textures;
  for (const std::string& name : Split(model->textures, " "))
    if (auto texture = QelContent::Load<Texture>(PathOf(*model, name))) textures.push_back(std::move(texture));
  while (!std::ranges::all_of(textures, &Texture::Decoded)) co_await NextFrame();
}

void QelGlbAlbedo::Apply(Node& model, std::string_view modelName) {
  if (modelName.empty()) return;
  const std::string_view shader = EndsFold(modelName, "chairs") ? "Diffuse" : "Qel/Character";
  bool any = false;
  model.Each<Renderer>([&](Renderer& renderer) { any |= Bind(renderer, modelName, shader); });
  // One bound renderer is enough to keep this quiet, so a model with only some parts textured
  // gives no warning.
  if (!any) LogWarning("[ChrSelect] Albedo bağlanamadı {}", modelName);
}
