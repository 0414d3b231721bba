/*
 * Turns the largest mesh of a cape into cloth and drives it with wind. The mesh is made a skinned
 * one if need be, then gets its coefficients from the height of its vertices, its fabric values,
 * and capsules on the nodes around it. A wind component on the same node then sets the
 * accelerations of the cloth at every update while that cloth is enabled.
 */
#include "world/avatar/dress/cape_cloth.h"

#include "engine/base/clock.h"
#include "engine/physics/collider.h"
#include "world/avatar/dress/attachment_basics.h"

namespace Dress {

namespace {

struct BodyCapsule {
  std::string_view name;
  float radius;
  float height;
  Vec3 center;
};
constexpr BodyCapsule kChest{.name = kChestCapsule, .radius = 0.18f, .height = 0.46f, .center = {0, 0.02f, -0.02f}};
constexpr BodyCapsule kNeck{.name = "CapeColNeck", .radius = 0.1f, .height = 0.16f, .center = {0, 0.03f, 0}};
constexpr BodyCapsule kHead{.name = "CapeColHead", .radius = 0.15f, .height = 0.26f, .center = {0, 0.1f, -0.02f}};

// Size is the number of vertices. On a tie the first stays, and a renderer without a mesh counts
// as 0.
Ref<Renderer> LargestRenderer(Node& cape) {
  const auto vertices = [](const Renderer& each) { return each.GetMesh() ? each.GetMesh()->positions.size() : 0; };
  Ref<Renderer> largest;
  cape.Each<Renderer>([&](Renderer& renderer) {
    if (!IsCollisionSkin(renderer) && (!largest || vertices(renderer) > vertices(*largest))) largest = renderer;
  });
  return largest;
}

// Cloth needs a skin, so a rigid mesh gets one bone that all its vertices follow.
SkinnedRenderer& Skinned(Renderer& renderer) {
  Node& node = renderer.node();
  const auto old = node.Get<SkinnedRenderer>();
  if (old && !old->bones.empty()) return *old;

  // The skin data is written to a copy, so others that use the same mesh do not get it.
  auto mesh = renderer.GetMesh()->Copy();
  mesh->bindPoses = {Mat4(1)};
  mesh->weights = std::vector<SkinWeight>(mesh->positions.size());
  auto& skin = node.Need<SkinnedRenderer>();
  skin.rootBone = Node::Create("CapeRoot", &node);
  skin.bones = {skin.rootBone};
  skin.mesh = std::move(mesh);
  if (!old) {
    // The materials must be taken over before the old renderer is destroyed. After that the
    // reference passed in is dead, and callers have to go on with the returned skin.
    skin.shared = renderer.shared;
    Destroy(renderer);
  }
  return skin;
}

CapsuleCollider& PutCapsule(Node& bone, const BodyCapsule& shape) {
  // A capsule left by an earlier cape is reused, so changing capes does not pile them up.
  const auto known = bone.Child(shape.name);
  auto& capsule = (known ? *known : Node::Create(shape.name, &bone)).Need<CapsuleCollider>();
  capsule.radius = shape.radius;
  // A capsule cannot be shorter than its two round ends: the neck's 0.16 becomes 0.2 and the
  // head's 0.26 becomes 0.3, while the chest keeps 0.46.
  capsule.height = std::max(shape.height, 2 * shape.radius);
  capsule.center = shape.center;
  capsule.trigger = true;
  capsule.Reshaped();
  return capsule;
}

void BindCapeBody(Cloth& cloth) {
  Node* holder = cloth.node().Parent();
  if (!holder) return;
  // There is a first child in any case, since the cloth's own node hangs below the holder.
  Node& head = *holder->Children().front();
  if (Node* chest = holder->Parent()) cloth.capsules.emplace_back(PutCapsule(*chest, kChest));
  cloth.capsules.emplace_back(PutCapsule(*holder, kNeck));
  cloth.capsules.emplace_back(PutCapsule(head, kHead));
}

void SetFabric(Cloth& cloth) {
  cloth.useGravity = true;
  cloth.damping = 0.48f;
  cloth.stretchingStiffness = 0.9f;
  cloth.bendingStiffness = 0.58f;
  cloth.friction = 0.35f;
  cloth.sleepThreshold = 0.02f;
  cloth.worldVelocityScale = 0.18f;
  cloth.worldAccelerationScale = 0.04f;
  cloth.randomAcceleration = {0.04f, 0.02f, 0.04f};
  // A starting value: QelCapeWind overwrites this and the random acceleration, so lasting changes
  // to either belong in its Update.
  cloth.externalAcceleration = Vec3(0);
}

}  // namespace

bool AddCapeCloth(Node& cape, bool gravity) {
  const auto renderer = LargestRenderer(cape);
  if (!renderer) return false;
  // A second call leaves an existing cloth as it is, including the gravity it was given.
  if (renderer->node().Get<Cloth>()) return true;
  const Mesh* mesh = renderer->GetMesh();
  if (mesh && !mesh->Readable()) LogWarning("[Cape] Cloth mesh unreadable: {}", mesh->name);
  if (!mesh || !mesh->Readable() || mesh->positions.empty()) return false;

  SkinnedRenderer& skin = Skinned(*renderer);
  auto& cloth = skin.node().Add<Cloth>();
  // Computed from the skin's mesh, which may be the new copy, so that there is one coefficient for
  // each of its vertices.
  cloth.coefficients = CapePins(*skin.mesh);
  SetFabric(cloth);
  BindCapeBody(cloth);
  skin.node().Need<QelCapeWind>().Gravity = gravity;
  return true;
}

// Below the pinned part the freedom grows with the square of the depth.
std::vector<Cloth::Coefficient> CapePins(const Mesh& mesh) {
  constexpr float kLeastSpan = 0.05f;
  constexpr float kPinnedShare = 0.2f;
  constexpr float kLeastFreedom = 0.035f;
  constexpr float kHemFreedomShare = 0.32f;
  constexpr float kCollisionDistance = 0.02f;
  Box box;
  for (Vec3 vertex : mesh.positions) box.Add(vertex);
  // The least span keeps a flat mesh from dividing by zero below; all of its vertices then lie
  // above the pin line.
  const float span = std::max(box.Size().y, kLeastSpan);
  const float pinLine = box.max.y - kPinnedShare * span;
  const float lowerSpan = std::max(pinLine - box.min.y, kLeastSpan);

  std::vector<Cloth::Coefficient> pins(mesh.positions.size());
  for (size_t i = 0; i < pins.size(); ++i) {
    const float depth = std::min((pinLine - mesh.positions[i].y) / lowerSpan, 1.f);
    // For a cape from y 0 to 1 the pin line is at 0.8. A vertex at 0.4 has depth 0.5 and may move
    // 0.035 + 0.285 * 0.25, about 0.106; the hem may move 0.32. Vertices on or above the line keep
    // the default coefficient.
    if (depth > 0) pins[i] = {glm::mix(kLeastFreedom, kHemFreedomShare * span, depth * depth), kCollisionDistance};
  }
  return pins;
}

}  // namespace Dress

void QelCapeWind::Started() { _lastPos = node().WorldPos(); }

void QelCapeWind::Update() {
  constexpr float kStillWithin = 0.02f;  // metres in a frame
  if (!_cloth) _cloth = node().Get<Cloth>();
  if (!_cloth || !_cloth->IsEnabled()) return;
  const Vec3 position = node().WorldPos();
  // The exchange yields the old position and stores the new one. At 60 frames a second this treats
  // anything slower than 1.2 metres a second as standing.
  if (glm::distance(std::exchange(_lastPos, position), position) < kStillWithin) _cloth->ClearTransformMotion();

  _time += Clock::Delta();
  const auto sway = float(std::sin(1.15 * _time));
  const auto gust = float(std::sin(0.52 * _time + 0.8));
  const float push = Gravity ? 0.55f : 0.2f;
  const Quat turn = node().WorldRot();
  // The wind is given in the space of the cape and turned into the world, so it follows the
  // wearer. Its z part swings between about 0.59 and 1.35 and so keeps its direction, while the
  // sideways part changes sign.
  _cloth->externalAcceleration = turn * Vec3(0.62f * sway, -push, 1.35f * (0.28f * gust + 0.72f));
  _cloth->randomAcceleration = turn * Vec3(0.05f * sway, 0, 0.04f);
}
