/*
 * Gives a map its colliders in one of two ways. AttachFromResources handles a template at once: it
 * builds one unseen mesh from the collision file and drops the map's other mesh colliders, or
 * without a usable file adds colliders to the larger visible objects. BeginSceneCollision instead
 * collects what a loaded scene brought, and PromoteSceneCollision moves it to the map layer in
 * portions, called until it returns true. The list between those two is shared state, so a new
 * BeginSceneCollision discards an unfinished one.
 */
#include "world/map_collision.h"

#include <numeric>

#include "boot/tuning/crowd_collision.h"
#include "engine/base/json.h"
#include "engine/base/log.h"
#include "engine/physics/collider.h"
#include "engine/render/renderer.h"
#include "engine/render/terrain.h"
#include "kit/pick.h"
#include "model/zones/physics_layers.h"
#include "world/map_data_files.h"
#include "world/npc/npc_unit.h"
#include "world/warp_gate.h"

namespace {

constexpr float kHighestVertex = 500;
constexpr float kFacesDown = -0.7f;

struct CollisionFile {
  std::vector<float> verts;  // x, y and z of each, in the world
  std::vector<int32_t> tris;

  static void Fields(FieldList& f) {
    f("verts", &CollisionFile::verts);
    f("tris", &CollisionFile::tris);
  }

  // None for an index outside the array, or for a position that isn't finite or lies too high or
  // low; the triangle that uses it is then dropped. Nine floats hold vertices 0 to 2: index 2
  // reads up to element 8, index 3 would need element 11.
  std::optional<Vec3> Vertex(int32_t index) const {
    if (index < 0 || size_t(index) * 3 + 2 >= verts.size()) return std::nullopt;
    const float* at = &verts[size_t(index) * 3];
    const bool usable = std::isfinite(at[0]) && std::abs(at[1]) <= kHighestVertex && std::isfinite(at[2]);
    return usable ? std::optional(Vec3(at[0], at[1], at[2])) : std::nullopt;
  }
};

// The colliders of a zone scene that are still to be promoted. There is one map at a time.
struct Promotion {
  std::vector<Ref<MeshCollider>> colliders;
  size_t next = 0;
  std::string mapId;
};
Promotion promotion;

bool IsOfUnit(const Node& node) { return node.layer == QelPhysicsLayers::Pawn || node.layer == QelPhysicsLayers::Npc; }

bool IsUnderSpawnOrFx(const Node& start) {
  for (const Node* node = &start; node; node = node->Parent()) {
    const std::string& name = node->Name();
    if (name.starts_with("NpcSpawns_") || name.starts_with("WarpGates_") || ContainsFold(name, "Nameplate"))
      return true;
  }
  return false;
}

bool NeverCollides(const Node& node) {
  return node.Name().starts_with("Collision_") || node.Name().starts_with("WarpGate_") || node.Get<QelWarpGate>() ||
         IsUnderSpawnOrFx(node);
}

bool LooksLikeFoliage(std::string_view name) {
  return ContainsAny(name, {"grass", "flower", "leaf", "bush", "weed", "fern", "decal", "fx_", "particle"});
}

void PromoteTerrainToMapLayer(Node& root) {
  root.Each<Terrain>([](Terrain& terrain) { terrain.node().SetLayerBelow(QelPhysicsLayers::Map); });
}

Ref<Node> BuildOpdCollision(Node& mapRoot, std::string_view mapId) {
  const auto file = LoadMapText(mapId, "collision");
  if (!file) LogWarning("[QelMap] Maps/{}/collision.json is missing. The map extraction tool makes it.", mapId);
  const auto mesh = file ? QelMapCollision::ReadCollisionMesh(file->text, mapId) : nullptr;
  if (!mesh) return nullptr;
  Node& collision = Node::Create(mesh->name);
  collision.layer = QelPhysicsLayers::Map;
  // The file's vertices are world coordinates, so the object keeps its world pose instead of
  // taking on the root's offset.
  collision.SetParent(&mapRoot, Keep::World);
  auto& renderer = collision.Add<MeshRenderer>();
  renderer.mesh = mesh;
  renderer.SetEnabled(false);
  collision.Add<MeshCollider>().mesh = mesh;
  return collision;
}

// Runs only once the file's mesh exists, since the map would otherwise lose the ground it has.
// Triggers and the colliders of units, gates and NPCs stay.
void StripRuntimeVisualColliders(Node& mapRoot, const Node& keep) {
  mapRoot.Each<MeshCollider>([&](MeshCollider& collider) {
    const Node& node = collider.node();
    if (&node == &keep || collider.trigger || IsOfUnit(node) || node.Above<QelWarpGate>() || node.Above<QelNpcUnit>())
      return;
    Destroy(collider);
  });
}

int AttachMeshCollidersToObjects(Node& mapRoot) {
  int added = 0;
  mapRoot.Each<MeshRenderer>([&](MeshRenderer& visual) {
    Node& node = visual.node();
    if (!visual.mesh || NeverCollides(node)) return;
    if (node.Get<Collider>()) {
      if (!node.Get<TerrainCollider>() && !IsOfUnit(node)) node.layer = QelPhysicsLayers::Map;
      return;
    }
    const Vec3 size = visual.mesh->bounds.Size() * node.WorldScale();
    // The second test admits thin floors: 4 by 0.1 by 4 has a volume of only 1.6, but its
    // footprint passes.
    const bool sizeable = size.x * size.y * size.z >= 2 || (size.x >= 2 && size.z >= 2);
    if (!sizeable || LooksLikeFoliage(node.Name())) return;
    node.Add<MeshCollider>().mesh = visual.mesh;
    node.layer = QelPhysicsLayers::Map;
    ++added;
  });
  return added;
}

void Promote(MeshCollider& collider) {
  Node& node = collider.node();
  node.layer = QelPhysicsLayers::Map;
  collider.Prepare();
  const auto renderer = node.Get<Renderer>();
  if (renderer && (ContainsFold(node.Name(), "collision") || BeginsFold(node.Name(), "OPD")))
    renderer->SetEnabled(false);
}

}  // namespace

std::shared_ptr<Mesh> QelMapCollision::ReadCollisionMesh(std::string_view json, std::string_view mapId) {
  const auto file = ParseMapJson<CollisionFile>(json);
  if (!file || file->verts.size() < 9 || file->tris.size() < 3) {
    LogError("[QelMap] Bad collision.json for '{}'", mapId);
    return nullptr;
  }
  std::vector<Vec3> positions;
  int flipped = 0;
  for (size_t i = 0; i + 2 < file->tris.size(); i += 3) {
    const auto a = file->Vertex(file->tris[i]);
    auto b = file->Vertex(file->tris[i + 1]);
    auto c = file->Vertex(file->tris[i + 2]);
    if (!a || !b || !c) continue;
    // Swapping two corners turns over a triangle that faces down. With a at the origin, b at (1,
    // 0, 0) and c at (0, 0, 1), the product's y is -1, which is below -0.7; after the swap it is
    // 1.
    if (glm::cross(*b - *a, *c - *a).y < kFacesDown) {
      std::swap(b, c);
      ++flipped;
    }
    positions.insert(positions.end(), {*a, *b, *c});
  }
  if (positions.empty()) {
    LogError("[QelMap] No usable collision tris for '{}'", mapId);
    return nullptr;
  }
  LogInfo("[QelMap] OPD collision '{}': verts={} tris={} flippedWalk={}", mapId, positions.size(), positions.size() / 3,
          flipped);
  // Each kept triangle brought three vertices of its own, so the indices just count up and dropped
  // triangles need no renumbering.
  std::vector<uint32_t> indices(positions.size());
  std::iota(indices.begin(), indices.end(), 0);
  auto mesh = std::make_shared<Mesh>();
  mesh->name = fmt::format("Collision_{}", mapId);
  mesh->positions = std::move(positions);
  mesh->SetTriangles(0, std::move(indices));
  mesh->RecalcBounds();
  return mesh;
}

Ref<Node> QelMapCollision::AttachFromResources(Node& mapRoot, std::string_view mapId) {
  if (mapId.empty()) return nullptr;
  PromoteTerrainToMapLayer(mapRoot);
  const Ref<Node> collision = BuildOpdCollision(mapRoot, mapId);
  // The number in the log line comes from the very call that adds the colliders, so that call must
  // stay even if the line goes.
  if (collision)
    StripRuntimeVisualColliders(mapRoot, *collision);
  else
    LogInfo("[QelMap] No collision file for '{}': {} visual mesh colliders added", mapId,
            AttachMeshCollidersToObjects(mapRoot));
  return collision;
}

void QelMapCollision::BeginSceneCollision(std::span<const Ref<Node>> roots, Node& mapRoot, std::string_view mapId) {
  promotion = {.mapId = std::string(mapId)};
  bool anyTerrain = false;
  for (const Ref<Node>& root : roots) {
    PromoteTerrainToMapLayer(*root);
    anyTerrain |= bool(root->Below<TerrainCollider>());
    root->Each<MeshCollider>([](MeshCollider& collider) {
      if (!collider.trigger) promotion.colliders.push_back(collider);
    });
  }
  // A terrain collider or any collected collider means that the scene brings its own collision.
  // Otherwise the file's mesh is built here, already on the map layer, and the first
  // PromoteSceneCollision returns true at once.
  if (roots.empty() || anyTerrain || !promotion.colliders.empty()) return;
  LogWarning("[QelMap] Scene map '{}' has no colliders — building OPD collision.json.", mapId);
  BuildOpdCollision(mapRoot, mapId);
}

bool QelMapCollision::PromoteSceneCollision(int budget) {
  auto& [colliders, next, mapId] = promotion;
  if (colliders.empty()) return true;
  // A budget below 1 counts as 1, so that each call gets further. With 1000 colliders and a budget
  // of 400, three calls reach 400, 800 and 1000, and the third returns true. Colliders destroyed
  // in the meantime are passed over.
  for (const size_t end = std::min(next + size_t(std::max(budget, 1)), colliders.size()); next < end; ++next)
    if (colliders[next]) Promote(*colliders[next]);
  if (next < colliders.size()) return false;
  LogInfo("[QelMap] Scene collision '{}': {} mesh colliders promoted to the map layer", mapId, colliders.size());
  // Emptying the list makes further calls return true without binding again.
  QelCrowdCollision::Bind(std::exchange(colliders, {}));
  return true;
}
