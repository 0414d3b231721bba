/*
 * Follows the selected target with two objects: an effect under the own character that turns
 * towards the target, and a ring on the ground below the target. Selection and hostility events
 * lead to Apply, which creates what is lacking and shows it. LateUpdate then moves both every
 * frame, until the target is gone or Hide clears it. The effect is a child of the player, while
 * the ring has no parent and is placed in world space.
 */
#include "world/units/select_target_marker.h"

#include "boot/content.h"
#include "boot/pack.h"
#include "engine/assets/template.h"
#include "engine/base/log.h"
#include "engine/gpu/texture.h"
#include "engine/physics/collider.h"
#include "engine/render/camera.h"
#include "engine/render/particle_system.h"
#include "fx/fx_ground.h"
#include "model/units/targetable.h"
#include "world/units/local_player.h"

namespace {

constexpr std::string_view kAdditive = "Qel/FxAdditive";
constexpr float kEffectLift = 0.05f, kRingLift = 0.04f;
// These numbers are part of the ring models' file names, so they cannot be changed freely:
// kMonster loads targetsymbol_2. Only kFriendly has a name of its own.
enum RingKind { kFriendly = 0, kMonster = 2, kSecondNation = 3, kFirstNation = 4 };

RingKind KindOf(const QelTargetable& unit) {
  // Any nation other than 1 gets the second nation's ring.
  if (unit.IsPlayer) return unit.Nation == 1 ? kFirstNation : kSecondNation;
  return unit.ServerIsTarget() ? kMonster : kFriendly;
}

std::string RingPath(int kind) {
  const std::string model = kind == kFriendly ? "hunt_targetsymbol" : fmt::format("targetsymbol_{}", kind);
  return "Assets/Nodes/Misc/TargetSymbol/" + model + ".glb";
}

std::shared_ptr<Material> MakeAdditive(std::string_view name, std::shared_ptr<Texture> texture) {
  auto material = Material::Make(kAdditive);
  material->name = name;
  material->Set("_MainTex", std::move(texture));
  material->Set("_Tint", kWhite);
  return material;
}

void AddPointer(Node& parent) {
  Node& pointer = Node::Create("TargetLooker", &parent);
  pointer.SetPos({0, 0.03f, 0});
  pointer.SetRot(Yaw(180));
  pointer.SetScale(Vec3(0.17547666f));
  // The ready material is preferred; without it one is built from the texture.
  auto material = QelPack::Load<Material>("Fx/SelectTarget/TargetLooker");
  if (!material) material = MakeAdditive("TargetLookerRuntime", QelPack::Load<Texture>("Fx/SelectTarget/TARGET-UI"));
  auto& renderer = pointer.Add<MeshRenderer>();
  renderer.mesh = Mesh::Plane();
  renderer.shared = {material};
  renderer.castShadows = renderer.receiveShadows = false;
}

// The ring's colours are added to the ground, which its alpha darkens first.
void BlendAsRing(Renderer& renderer) {
  constexpr float kOne = 1, kOneMinusAlpha = 10;
  for (auto& material : renderer.shared) {
    // Only the main texture is carried over from the model's own material; a missing material
    // gives a ring part without a texture.
    material = MakeAdditive("TargetRingBlend", material ? material->GetTexture("_MainTex") : nullptr);
    material->Set("_SrcBlend", kOne);
    material->Set("_DstBlend", kOneMinusAlpha);
  }
  renderer.castShadows = renderer.receiveShadows = false;
}

}  // namespace

QelSelectTargetMarker* QelSelectTargetMarker::Ensure(QelLocalPlayer* player) {
  if (!player) return nullptr;
  auto& marker = player->node().Need<QelSelectTargetMarker>();
  marker.Bind();
  return &marker;
}

void QelSelectTargetMarker::Bind() {
  // The events report only later changes, so the present selection is applied by hand at the end.
  QelTargetable::SelectionChanged.Set(*this, &QelSelectTargetMarker::Apply);
  QelTargetable::HostilityChanged.Set(*this, [this](QelTargetable& unit) {
    // Hostility can change the kind of ring, but only the marked unit's matters.
    if (_bound == &unit) Apply(&unit);
  });
  Apply(QelTargetable::Current.get());
}

void QelSelectTargetMarker::Destroyed() {
  if (_playerFx) Destroy(*_playerFx);
  // The ring has no parent, so it would outlive the player if it were not destroyed here.
  if (_targetRing) Destroy(*_targetRing);
}

void QelSelectTargetMarker::Apply(QelTargetable* unit) {
  // Selecting oneself shows no marker, the same as selecting nothing.
  if (!unit || &unit->node() == &node()) return Hide();
  _bound = unit;
  if (!_playerFx) MakePlayerEffect();
  // The ring is reused from target to target and made anew only when the kind differs.
  if (!_targetRing || _ringKind != KindOf(*unit)) MakeRing(KindOf(*unit));
  if (_playerFx) _playerFx->SetActive(true);
  if (_targetRing) _targetRing->SetActive(true);
}

void QelSelectTargetMarker::Hide() {
  _bound = nullptr;
  if (_playerFx) _playerFx->SetActive(false);
  if (_targetRing) _targetRing->SetActive(false);
}

void QelSelectTargetMarker::MakePlayerEffect() {
  const auto effect = QelPack::Load<Template>("Fx/SelectTarget/SelectTarget");
  if (!effect) return;
  _playerFx = effect->Make(&node());
  _playerFx->SetName("SelectTarget");
  _playerFx->SetPos({0, kEffectLift, 0});
  _playerFx->SetScale(Vec3(1));
  // The effect is shown without its particles: they are cleared and switched off.
  _playerFx->Each<ParticleSystem>([](ParticleSystem& particles) {
    particles.Stop(ParticleSystem::Live::Clear);
    particles.SetEnabled(false);
  });
  _lookAt = _playerFx->Child("LookAtTarget");
  // An effect without this child is turned as a whole; FollowPlayer tells the two cases apart.
  if (!_lookAt) _lookAt = _playerFx;
  if (!_lookAt->Child("TargetLooker")) AddPointer(*_lookAt);
}

void QelSelectTargetMarker::MakeRing(int kind) {
  if (_targetRing) Destroy(*_targetRing);
  const auto model = QelContent::Load<Template>(RingPath(kind));
  if (!model) return LogWarning("[Target] Missing ring " + RingPath(kind));
  _targetRing = model->Make();
  _targetRing->SetName("TargetRing");
  _targetRing->SetScale(Vec3(1.5f));
  _targetRing->Each<Renderer>(BlendAsRing);
  // The ring is only a picture and must not take part in physics.
  _targetRing->Each<Collider>([](Collider& collider) { Destroy(collider); });
  _ringMark = _targetRing->Find("part_0");
  _ringKind = kind;
}

void QelSelectTargetMarker::LateUpdate() {
  // A dead unit stays marked as long as its BundleId is not 0.
  if (!_bound || (_bound->IsDead && _bound->BundleId == 0)) return Hide();
  if (_playerFx) FollowPlayer();
  if (_targetRing) FollowTarget();
}

void QelSelectTargetMarker::FollowPlayer() {
  const Vec3 at = node().WorldPos();
  const auto ground = QelFxGround::TryGroundY(at);
  // The lift applies only where ground was found; otherwise the effect stays at the character's
  // own height.
  _playerFx->SetWorldPos({at.x, ground ? ground->y + kEffectLift : at.y, at.z});
  const Vec3 way = (_bound->node().WorldPos() - at) * Vec3(1, 0, 1);
  // This is a squared length, so the limit is 0.02 m. Closer than that the direction means
  // nothing, and the last rotation is kept.
  if (glm::dot(way, way) <= 0.0004f) return;
  _playerFx->SetWorldRot(LookRotation(way));
  // Skipped when _lookAt is the effect itself, for that would undo the rotation just set.
  if (_lookAt && _lookAt != _playerFx) _lookAt->SetEuler(Vec3(0));
}

void QelSelectTargetMarker::FollowTarget() {
  const Vec3 at = _bound->node().WorldPos();
  // Without ground the unit's own height stands in, and the lift is added in either case.
  _targetRing->SetWorldPos({at.x, QelFxGround::TryGroundY(at).value_or(QelFxGround::Ground{at.y}).y + kRingLift, at.z});
  const Ref<Camera> camera = Camera::Main();
  if (!_ringMark || !camera) return;
  const Vec3 away = _ringMark->WorldPos() - camera->node().WorldPos();
  // The mark looks along the camera's line of sight with the camera's up direction, so it stays
  // upright on the screen. Within 0.01 m there is no usable direction.
  if (glm::length(away) >= 0.01f) _ringMark->SetWorldRot(LookRotation(away, camera->node().DirToWorld({0, 1, 0})));
}
