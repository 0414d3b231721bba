/*
 * Hangs up to two looping effects on a weapon's plane and scales them to its mesh. Attach puts the
 * component on a new child of the plane, and Enabled starts a main and a tail loop on that parent.
 * Each loop looks up its row, spawns the bundle through the effect manager and has it fitted;
 * disabling the component stops both. The anchor component at the end works alone and corrects its
 * object's scale after the parents have moved.
 */
#include "fx/fx_weapon_glow.h"

#include "engine/assets/fields.h"
#include "engine/base/log.h"
#include "engine/base/text.h"
#include "engine/render/renderer.h"
#include "fx/fx_math.h"
#include "fx/fx_mgr.h"
#include "fx/fx_table.h"
#include "kit/walk.h"

namespace {

constexpr float kWeaponFitBoost = 1.35f;
constexpr float kSmallest = 0.05f;

// "Untitled_fx (2)" counts as "Untitled_fx".
std::string_view BaseName(const Node& node) {
  // The search starts at the second character, so a name that begins with " (" isn't cut down to
  // nothing.
  return std::string_view(node.Name()).substr(0, node.Name().find(" (", 1));
}

bool HasSize(const Box& box) { return QelFxMath::SquaredLength(box.Size()) > 1e-8f; }

// In the node's own space: of its mesh, else of the bulkiest solid one below it.
Box MeshBounds(Node& plane) {
  if (const auto own = plane.Get<MeshRenderer>(); own && own->mesh) return own->mesh->bounds;
  if (const auto own = plane.Get<SkinnedRenderer>(); own && own->mesh) return own->mesh->bounds;
  Box bounds;
  float largest = 0;
  plane.Each<MeshRenderer>([&](MeshRenderer& part) {
    // Effect nodes are passed over, so that a glow already hanging there can't decide the size.
    if (!part.mesh || ContainsFold(part.node().Name(), "_fx") || part.node().Above<QelFxBundle>()) return;
    const Vec3 size = part.mesh->bounds.Size();
    // A perfectly flat mesh has no volume and never gets past this test. The volumes are those of
    // the meshes' own bounds, before any node scale.
    if (!(size.x * size.y * size.z > largest)) return;
    largest = size.x * size.y * size.z;
    bounds = part.mesh->bounds.Moved(glm::inverse(plane.World()) * part.node().World());
  });
  return bounds;
}

// On a tie x wins if it is among the thinnest, then y. (0.1, 2, 0.5) gives 0, and (1, 0.2, 0.2)
// gives 1.
int ThinnestAxis(Vec3 size) {
  if (size.y <= size.z && size.y < size.x) return 1;
  return size.z < size.y && size.z < size.x ? 2 : 0;
}

Vec3 UnitVector(int axis) { return glm::mat3(1)[axis]; }

// The bundle looks along the plane's thinnest axis, with its longest as up.
void Fit(Node& bundle, Node& plane, Node* boundsRoot, float fitBoost) {
  Box bounds = MeshBounds(plane);
  Vec3 center = bounds.Center();
  if (!HasSize(bounds) && boundsRoot) {
    bounds = MeshBounds(*boundsRoot);
    // The centre is carried over into the plane's space by way of the world, but the size used
    // below stays in the root's own space.
    center = plane.ToLocal(boundsRoot->ToWorld(bounds.Center()));
  }
  // With no size to go by, the bundle keeps the pose it was spawned with.
  if (!HasSize(bounds)) return;
  const Vec3 size = bounds.Size();
  const int normal = ThinnestAxis(size);
  int up = (normal + 1) % 3;
  int side = (normal + 2) % 3;
  if (size[side] > size[up]) std::swap(up, side);
  // For a size of (0.1, 2, 0.5) and a boost of 1.35, x is the normal, y is up and z the side, so
  // the scale is (0.675, 2.7). The lower limits keep it from reaching zero.
  const Vec2 scale = glm::max(Vec2(size[side], size[up]), kSmallest) * std::max(fitBoost, kSmallest);
  bundle.SetPos(center);
  bundle.SetRot(LookRotation(UnitVector(normal), UnitVector(up)));
  bundle.SetScale(Vec3(scale, 1));
}

}  // namespace

Node* QelFxWeaponGlow::FindPlane(Node& model) {
  const auto first = [&](auto test) {
    return FirstBelow(model, [&](const Node& node) { return &node != &model && test(BaseName(node)); });
  };
  // An exact name anywhere below the model beats a mere "_fx" ending, even one that comes earlier
  // in the tree. The model's own node never counts.
  Node* named = first([](std::string_view name) { return EqualFold(name, "Untitled_fx"); });
  return named ? named : first([](std::string_view name) { return EndsFold(name, "_fx"); });
}

QelFxWeaponGlow* QelFxWeaponGlow::Attach(Node& fxNode, int32_t mainId, int32_t tailId) {
  if (mainId < 1) return nullptr;
  auto& glow = Node::Create("FxGlow", &fxNode).Add<QelFxWeaponGlow>();
  glow._main.fxId = mainId;
  glow._tail.fxId = tailId;
  // The ids are set only after Add, and Enabled does nothing without a main id, so it has to be
  // called here once they are known.
  if (glow.Running()) glow.Enabled();
  return &glow;
}

QelFxBundle* QelFxWeaponGlow::AttachLoopToPlane(Node& plane, std::string_view stem, Node* boundsRoot, float fitBoost) {
  if (stem.empty()) return nullptr;
  const QelFxBundle::Spawn spawn{.MoveType = QelFxBundle::MoveNone,
                                 .Source = plane,
                                 .Target = plane,
                                 .Follow = plane,
                                 .InheritFollowRotation = true,
                                 .Looping = true,
                                 .StickParent = true,
                                 .PinLive = true};
  QelFxBundle* bundle = QelFxMgr::Ensure().TriggerFile(stem, spawn);
  if (bundle)
    Fit(bundle->node(), plane, boundsRoot, fitBoost);
  else
    LogWarning("[Glow] bundle yok stem='{}' node='{}'", stem, plane.Name());
  return bundle;
}

void QelFxWeaponGlow::Enabled() {
  Node* plane = node().Parent();
  // Without a main id the tail doesn't start either. A main bundle still held means that the loops
  // were started already.
  if (!plane || _main.fxId < 1 || _main.bundle) return;
  _main.Start(*plane);
  _tail.Start(*plane);
}

void QelFxWeaponGlow::ReleaseFx() {
  _main.Stop();
  _tail.Stop();
}

void QelFxWeaponGlow::Loop::Start(Node& plane) {
  Stop();
  // An unknown id, such as a tail of 0, leaves this loop without a bundle, and the other one runs
  // regardless.
  const QelFxEffectRow* row = QelFxTable::Find(fxId);
  bundle = row ? AttachLoopToPlane(plane, row->File, nullptr, kWeaponFitBoost) : nullptr;
  if (bundle) serial = bundle->Serial;
}

void QelFxWeaponGlow::Loop::Stop() {
  // The reference is emptied first, so a second Stop does nothing. If the serial has changed, the
  // bundle is serving someone else by now and must be left running.
  const Ref<QelFxBundle> running = std::exchange(bundle, nullptr);
  if (!running || running->Serial != serial) return;
  QelFxMgr* effects = QelFxMgr::Instance();
  if (effects && running->Listed()) running->node().SetParent(&effects->node());  // so that it outlives the weapon
  running->Stop(true);
}

void QelWeaponGlowAnchor::Fields(FieldList& f) {
  f("Avatar", &QelWeaponGlowAnchor::Avatar)("DesiredLocal", &QelWeaponGlowAnchor::DesiredLocal);
}

void QelWeaponGlowAnchor::LateUpdate() {
  const Node* parent = node().Parent();
  if (!parent) return;
  // With an avatar at scale 2 and a parent at 4, a desired 1 becomes a local 0.5, which is 2 in
  // the world. The lower limit avoids a division by zero.
  node().SetScale(DesiredLocal * (Avatar ? Avatar->WorldScale() : Vec3(1)) / glm::max(parent->WorldScale(), 1e-5f));
}
