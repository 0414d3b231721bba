/*
 * Gives an NPC that looks like a piece of the map its visual. TrySpawn first looks for a matching
 * object already in the loaded scenes, near the wanted position, and marks it as bound; only if
 * there is none does it build a new node from meshes and materials in the pack. Shapes read from
 * the pack are cached for each map and stem. Either way the root then gets a collider if it has
 * none, so that it can be interacted with.
 */
#include "world/npc/map_shape_visual.h"

#include "boot/pack.h"
#include "engine/physics/collider.h"
#include "engine/render/renderer.h"
#include "engine/scene/scenes.h"
#include "kit/pick.h"
#include "world/map_object_marker.h"
#include "world/npc/npc_visual.h"
#include "world/units/unit_bounds.h"

using namespace QelMapShapeVisual;

namespace {

constexpr int kMostParts = 8;
constexpr std::string_view kBakedSuffix = "_lit";

struct Shape {
  std::vector<std::shared_ptr<Mesh>> meshes;
  MaterialList materials;  // one for each mesh; may be missing
};

// Ignores case. With the stem "gate01" the names "gate01" and "Event8_gate01.r5shape" both match;
// a name that merely contains the stem needs the prefix.
bool IsBindRoot(std::string_view name, std::string_view stem) {
  constexpr std::string_view kEnding = ".r5shape";
  if (EqualFold(name, AnvilEventObject) || EqualFold(name, stem)) return true;
  if (EndsFold(name, kEnding)) name.remove_suffix(kEnding.size());
  return BeginsFold(name, "Event8_") && ContainsFold(name, stem);
}

void CollectBindRoots(Node& node, std::string_view stem, std::vector<Node*>& found) {
  // An inactive node ends the search for its whole branch.
  if (!node.Active()) return;
  if (IsBindRoot(node.Name(), stem)) found.push_back(&node);
  for (Node* child : node.Children()) CollectBindRoots(*child, stem, found);
}

Node* BindToMap(std::string_view stem, Vec3 position, const Node* parent) {
  std::vector<Node*> candidates;
  // The same node may be found here and again below. That does no harm, as only the nearest one is
  // used.
  All<QelMapObjectMarker>([&](QelMapObjectMarker& marker) {
    if (marker.shapeName.empty() || !marker.node().Active()) return;
    if (IsBindRoot(marker.shapeName, stem) || IsBindRoot(marker.node().Name(), stem))
      candidates.push_back(&marker.node());
  });
  if (const auto named = Node::FindActive(AnvilEventObject)) candidates.push_back(named.get());
  std::vector<Scene> scenes = Scenes::All();
  if (parent) scenes.push_back(parent->GetScene());  // that of the objects that are kept over scene loads
  for (const Scene& scene : scenes)
    for (Node* root : scene.Roots()) CollectBindRoots(*root, stem, candidates);

  Node** nearest = Nearest(candidates, position, {.limit = BindRadius}, [](Node* node) { return node->WorldPos(); });
  // Nothing within BindRadius, so the caller builds the shape itself.
  if (!nearest) return nullptr;
  // Marked only once: on a later call the node may be found by its marker, and a second one would
  // be added without this check.
  if (!IsBoundMapShape(**nearest)) (*nearest)->Add<QelMapObjectMarker>().shapeName = stem;
  return *nearest;
}

bool IsEffectVisual(const Component& part) { return ContainsAny(part.node().Name(), {"fx", "glow", "spark"}); }

void FitInteractionCollider(Node& root) {
  // A collider that is already there is kept, so a second spawn on the same object doesn't add
  // another.
  if (root.Below<Collider>()) return;
  // Effects are left out, or a wide glow would make the box far larger than the object.
  const Box bounds = UnionBounds(root, [](const Renderer& part) { return part.IsEnabled() && !IsEffectVisual(part); });
  // With nothing visible to measure, a capsule stands on the root's origin: its centre at 0.6 is
  // half of its height.
  if (bounds.Empty()) {
    auto& capsule = root.Add<CapsuleCollider>();
    capsule.height = 1.2f;
    capsule.radius = 0.55f;
    capsule.center = {0, 0.6f, 0};
    return;
  }
  const Vec3 scale = root.WorldScale();
  auto& box = root.Add<BoxCollider>();
  box.center = root.ToLocal(bounds.Center());
  // The bounds are in world units and the collider's size is local, so 3 at a scale of 2 becomes
  // 1.5. A scale below 0.0001 is replaced by 1 to avoid dividing by zero, and each side is at
  // least 0.4, so that a flat object can be hit.
  box.size = glm::max(bounds.Size() / glm::mix(scale, Vec3(1), glm::lessThan(scale, Vec3(0.0001f))), 0.4f);
}

Shape ReadShape(std::string_view mapId, std::string_view stem) {
  const std::string folder = "Maps/" + Lower(mapId);
  Shape shape;
  for (int part = 0; part < kMostParts; ++part) {
    const auto mesh = QelPack::Load<Mesh>(fmt::format("{}/meshes/{}_p{}", folder, stem, part));
    // Parts must be numbered from 0 without a gap: the first missing one ends the list.
    if (!mesh) break;
    shape.meshes.push_back(mesh);
  }
  if (shape.meshes.empty())
    if (const auto whole = QelPack::Load<Mesh>(fmt::format("{}/meshes/{}", folder, stem))) shape.meshes = {whole};
  for (size_t part = 0; part < shape.meshes.size(); ++part) {
    const std::string path = fmt::format("{}/GeneratedMaterials/{}_p{}", folder, stem, part);
    const auto baked = QelPack::Load<Material>(path + std::string(kBakedSuffix));
    // Pushed even when neither material exists, so that the index of a material stays that of its
    // mesh. A shape in one piece uses the material of part 0.
    shape.materials.push_back(baked ? baked : QelPack::Load<Material>(path));
  }
  return shape;
}

const Shape* FindShape(std::string_view stem, std::string_view currentMapId) {
  static TextMap<Shape> cache;
  for (std::string_view mapId : {currentMapId, std::string_view("14th_oldrezaded"), std::string_view("rezaded")}) {
    if (mapId.empty()) continue;
    const auto [entry, isNew] = cache.try_emplace(fmt::format("{}|{}", Lower(mapId), stem));
    // A shape that wasn't found stays in the cache as an empty entry, so the pack isn't searched
    // for it again; the loop goes on to the next map.
    if (isNew) entry->second = ReadShape(mapId, stem);
    if (!entry->second.meshes.empty()) return &entry->second;
  }
  return nullptr;
}

Node& Build(const Shape& shape, std::string_view stem, const NpcVisual::Placement& placement) {
  Node& root = Node::Create(stem, placement.parent);
  placement.Put(root);
  for (size_t i = 0; i < shape.meshes.size(); ++i) {
    auto& part = Node::Create(fmt::format("{}_p{}", stem, i), &root).Add<MeshRenderer>();
    part.mesh = shape.meshes[i];
    // A part without a material borrows that of the first part; if that is missing too, the
    // renderer's materials aren't touched.
    if (const auto material = shape.materials[i] ? shape.materials[i] : shape.materials[0]) part.shared = {material};
  }
  return root;
}

}  // namespace

Ref<Node> QelMapShapeVisual::TrySpawn(std::string_view shapeStem, std::string_view mapId, Vec3 position, Quat rotation,
                                      Node* parent) {
  if (shapeStem.empty()) return nullptr;
  Node* root = BindToMap(shapeStem, position, parent);
  if (root) {
    // Must come before the collider is fitted, which measures only enabled renderers.
    EnsureRenderersEnabled(*root);
    root->Each<Collider>([&](Collider& collider) {
      // Colliders on effects below the root are switched off, so that a spark or glow can't be hit
      // in place of the object. The root keeps its own even if its name matches.
      if (&collider.node() != root && IsEffectVisual(collider)) collider.SetEnabled(false);
    });
  } else if (const Shape* shape = FindShape(shapeStem, mapId)) {
    root = &Build(*shape, shapeStem, {position, rotation, parent});
  }
  if (!root) return nullptr;
  KeepWhole(*root);
  FitInteractionCollider(*root);
  return root;
}

bool QelMapShapeVisual::IsBoundMapShape(const Node& node) { return bool(node.Get<QelMapObjectMarker>()); }

void QelMapShapeVisual::EnsureRenderersEnabled(Node& root) {
  root.Each<Renderer>([](Renderer& part) {
    // An inactive mesh renderer without a mesh has nothing to draw and is left as it is.
    const bool unused = !part.node().Active() && part.node().Get<MeshRenderer>() && !part.GetMesh();
    if (!unused) part.SetEnabled(true);
  });
}
