/*
 * Builds a stall's counter through a chain of fallbacks: the model for the kind of stall, the
 * older counter model, a mesh read from JSON, and last a plain cube. A null from one step sends
 * BuildStallProp on to the next, and whatever comes out gets the same name and pose. Models, mesh
 * and counter material are kept in function statics, so that later stalls share them.
 */
#include "ui/screens/market/stall_prop.h"

#include "boot/pack.h"
#include "engine/assets/fields.h"
#include "engine/assets/template.h"
#include "engine/base/json.h"
#include "engine/base/log.h"
#include "engine/gpu/texture.h"
#include "engine/physics/collider.h"
#include "engine/render/renderer.h"
#include "kit/guarded.h"
#include "model/items/item_glb.h"

namespace {

constexpr std::string_view kFolder = "Misc/Stall/";
constexpr std::string_view kMeshResource = "Misc/Stall/mesh";
constexpr std::string_view kTexResource = "Misc/Stall/counter";
constexpr std::string_view kLegacyCounter = "obj_counter";
constexpr std::string_view kShader = "Qel/MobileDiffuse";

// Flat arrays: three floats for a vertex, two for its texture coordinates, three indices for a
// triangle.
struct QelMeshJson {
  std::vector<float> verts;
  std::vector<float> uvs;
  std::vector<int> tris;
  static void Fields(FieldList& f) {
    f("verts", &QelMeshJson::verts)("uvs", &QelMeshJson::uvs)("tris", &QelMeshJson::tris);
  }
};

std::string_view PropStem(bool buying, bool slaveVariant) {
  if (buying) return slaveVariant ? "buyer_slave" : "buyer";
  return slaveVariant ? "obj_counter_g_slave" : "obj_counter_g";
}

// The packs are asked before the item model index. Only a hit is final: a miss stays null in the
// map and is tried again at the next call, while isNew limits the warning to the first miss.
std::shared_ptr<Template> LoadModel(std::string_view stem) {
  static std::map<std::string_view, std::shared_ptr<Template>> models;  // the stems are constants
  const auto [known, isNew] = models.try_emplace(stem);
  auto& model = known->second;
  if (!model) model = QelPack::Load<Template>(fmt::format("{}{}", kFolder, stem));
  if (!model) model = QelItemGlb::TryLoad(stem);
  if (!model && isNew)
    LogWarning("[Merchant] Stall model '{}' is neither in the packs nor in the item model index", stem);
  return model;
}

Node* CreatePropFromGlb(Node& parent, std::string_view stem) {
  const auto model = LoadModel(stem);
  if (!model) return nullptr;
  Node& prop = model->Make(&parent);
  // Without colliders the counter takes no part in physics, whatever the model brought along.
  prop.Each<Collider>([](Collider& collider) { Destroy(collider); });
  prop.Each<Renderer>([](Renderer& part) { part.castShadows = part.receiveShadows = false; });
  return &prop;
}

// Gives null for less than one whole triangle. Floats beyond the last full vertex are ignored: 10
// of them make 3 vertices.
std::shared_ptr<Mesh> MakeMesh(const QelMeshJson& json) {
  const size_t count = json.verts.size() / 3;
  if (count < 3 || json.tris.size() < 3) return nullptr;
  auto mesh = std::make_shared<Mesh>();
  mesh->name = "merchant_stall_obj_counter";
  for (size_t i = 0; i < count; ++i) {
    mesh->positions.Edit().emplace_back(json.verts[3 * i], json.verts[3 * i + 1], json.verts[3 * i + 2]);
    // Texture coordinates are used only if they cover all vertices, so 4 vertices need at least 8
    // floats. A shorter array is dropped whole, which keeps uvs and positions equally long.
    if (json.uvs.size() >= 2 * count) mesh->uvs.Edit().emplace_back(json.uvs[2 * i], json.uvs[2 * i + 1]);
  }
  // Cuts off an incomplete last triangle: of 8 indices, 6 are used.
  if (!mesh->SetTriangles(0, {json.tris.begin(), json.tris.end() - json.tris.size() % 3})) return nullptr;
  mesh->RecalcNormals();
  mesh->RecalcBounds();
  return mesh;
}

std::shared_ptr<Mesh> LoadCounterMesh() {
  const auto file = QelPack::Load<TextAsset>(kMeshResource);
  if (!file) {
    LogWarning("[Merchant] Stall mesh '{}' is missing", kMeshResource);
    return nullptr;
  }
  std::shared_ptr<Mesh> mesh;
  Guarded("[Merchant] Stall mesh parse failed", [&] {
    mesh = MakeMesh(Json::Read<QelMeshJson>(file->text).value_or(QelMeshJson()));
    // Treats a file without usable triangles like one that can't be parsed. Either way mesh is
    // still null, which leads the caller to the block.
    if (!mesh) throw std::runtime_error("no valid triangles");
  });
  return mesh;
}

std::shared_ptr<Material> Plain(Color color) {
  const auto material = Material::Make(kShader);
  material->Set("_Color", color);
  return material;
}

std::shared_ptr<Material> CounterMaterial() {
  constexpr Color kUntextured{0.75f, 0.55f, 0.2f};
  const auto texture = QelPack::Load<Texture>(kTexResource);
  const auto material = Plain(texture ? kWhite : kUntextured);
  material->name = "merchant_stall_counter";
  if (texture) material->Set("_MainTex", texture);
  return material;
}

// A mesh that failed to load is asked for again with each new prop. The counter material waits for
// the mesh, so the block never causes the texture to be loaded.
Node& CreatePropVisual(Node& parent) {
  constexpr Vec3 kBlockSize{0.85f, 0.32f, 0.5f};
  constexpr Color kBlockColor{0.45f, 0.32f, 0.18f};
  static std::shared_ptr<Mesh> mesh;
  static std::shared_ptr<Material> material;
  if (!mesh) mesh = LoadCounterMesh();
  if (mesh && !material) material = CounterMaterial();

  Node& prop = Node::Create("", &parent);
  // The shape is a child because BuildStallProp resets the scale of the outer node to 1, which
  // would undo the size of the block if it were set there.
  Node& shape = Node::Create(mesh ? "StallMesh" : "StallBlock", &prop);
  if (!mesh) shape.SetScale(kBlockSize);
  auto& renderer = shape.Add<MeshRenderer>();
  renderer.mesh = mesh ? mesh : Mesh::Cube();
  renderer.shared = {mesh ? material : Plain(kBlockColor)};
  return prop;
}

}  // namespace

Node& BuildStallProp(Node& parent, bool buying, bool slaveVariant) {
  constexpr Vec3 kBeforeKeeper{0, 0.02f, 1.05f};
  Node* prop = CreatePropFromGlb(parent, PropStem(buying, slaveVariant));
  if (!prop) prop = CreatePropFromGlb(parent, kLegacyCounter);
  if (!prop) prop = &CreatePropVisual(parent);
  prop->SetName("StallProp");
  // Position, rotation and scale are all overwritten, so a pose that the model brought on its root
  // node has no effect.
  prop->SetPos(kBeforeKeeper);
  prop->SetEuler(Vec3(0));
  prop->SetScale(Vec3(1));
  KeepWhole(*prop);
  return *prop;
}
