/*
 * Renders a dressed avatar with a camera of its own into a texture that a window's image displays.
 * Showing binds the image first, which also prepares stage and camera, then makes sure of the
 * right body and dresses it. Dressing starts a short countdown during which LateUpdate refits the
 * camera to the body's bounds. A key computed from the look lets repeated syncs skip the dressing,
 * and hiding only switches the camera off and forgets the image.
 */
#include "ui/screens/inventory/inventory_portrait.h"

#include "engine/gpu/texture.h"
#include "engine/render/camera.h"
#include "engine/scene/scenes.h"
#include "engine/ui/graphic.h"
#include "model/units/player_state.h"
#include "net/session/new_char_stats.h"
#include "world/avatar/body/chr_body.h"
#include "world/avatar/body/chr_select_avatar.h"
#include "world/avatar/body/preview_stage.h"
#include "world/avatar/dress/player_equip_applier.h"

namespace {

constexpr Vec3 kStageOrigin{3600, 0, 3600};
constexpr float kFieldOfView = 22;
constexpr float kUsualAspect = 0.66f;
constexpr int kTextureHeight = 640;
constexpr int kFramesAfterDressing = 4;
constexpr int kFramesAfterNewBody = 6;

// An order-dependent hash: the same item in another slot gives another key. Race 1 with class 101
// starts at 31 + 101 + 16337 = 16469, and mixing in 5 gives 16469 * 31 + 5 = 510544. Overflow
// simply wraps, as the type is unsigned. The hide flags are included so that toggling one
// redresses the body even though the item ids are unchanged. Whatever else comes to affect the
// look has to be mixed in here, or Sync will not notice it.
uint32_t VisualKey(const QelPlayerState& state) {
  uint32_t key = state.Race * 31u + state.ClassId + 16337;
  const auto mix = [&](uint32_t value) { key = key * 31 + value; };
  for (const QelItemData& item : state.Equipped) mix(item.ItemId);
  for (const QelItemData& item : state.Cospre) mix(item.ItemId);
  mix(state.HideHelmet);
  mix(state.HideMinerva);
  mix(state.Face);
  mix(state.Hair);
  return key;
}

}  // namespace

QelInventoryPortrait& QelInventoryPortrait::Ensure() {
  if (!_instance) _instance = CreateDetached("InventoryPortrait", kStageOrigin);
  return *_instance;
}

// The result is not stored in _instance, so HideActive does not reach it and its owner has to hide
// it. Portraits share one layer, so each needs an origin well away from the others to stay out of
// their pictures.
QelInventoryPortrait& QelInventoryPortrait::CreateDetached(std::string_view name, Vec3 stageOrigin) {
  Node& host = Node::Create(name);
  Scenes::Keep(host);
  auto& portrait = host.Add<QelInventoryPortrait>();
  portrait._stageOrigin = stageOrigin;
  return portrait;
}

void QelInventoryPortrait::HideActive() {
  if (_instance) _instance->Hide();
}

void QelInventoryPortrait::Show(TexImage& target, const QelPlayerState& state) {
  // Has to precede Sync, which does nothing without a target.
  BindTarget(target);
  Sync(state);
}

void QelInventoryPortrait::ShowLook(TexImage& target, uint8_t race, uint16_t classId, Items equipped, Items costumes) {
  BindTarget(target);
  if (!EnsureBody(race, classId)) return;
  Dress(race, equipped, costumes);
  // This look did not come from a player state, so the key is cleared to make the next Sync dress
  // the body again.
  _visualKey = 0;
  _cam->SetEnabled(true);
}

void QelInventoryPortrait::Sync(const QelPlayerState& state) {
  if (!_target || !EnsureBody(state.Race, state.ClassId)) return;
  // The exchange stores the new key and compares the old one in a single step. EnsureBody has run
  // before it, and a rebuilt body has reset the key to 0, so new bodies get dressed as well.
  if (const uint32_t key = VisualKey(state); std::exchange(_visualKey, key) != key) {
    Dress(state.Race, state.VisualEquipped(), state.VisualCospre());
    QelPlayerEquipApplier::ApplyFaceHair(*_avatar, _avatarId, state.Face, state.Hair);
    // The camera draws this layer alone; parts added with the face and hair would be missing from
    // the picture without it.
    _avatar->SetLayerBelow(PreviewStage::kLayer);
  }
  _cam->SetEnabled(true);
}

void QelInventoryPortrait::Hide() {
  // Without a target, later calls of Sync are ignored until the portrait is shown again.
  _target = nullptr;
  _fitFrames = 0;
  if (_cam) _cam->SetEnabled(false);
}

void QelInventoryPortrait::LateUpdate() {
  if (_fitFrames < 1 || !_avatar || !_cam->IsEnabled()) return;
  --_fitFrames;
  FitCamera();
}

// ---- The stage

void QelInventoryPortrait::EnsureStage() {
  if (_stage) return;
  _stage = Node::Create("Stage", &node());
  _stage->SetWorldPos(_stageOrigin);
  PreviewStage::AddLight(*_stage, "PortraitLight", {28, -24, 0}, 1.25f, {1, 0.96f, 0.9f});
  PreviewStage::AddLight(*_stage, "FillLight", {10, 150, 0}, 0.4f);
  _stage->SetLayerBelow(PreviewStage::kLayer);
}

void QelInventoryPortrait::EnsureCamera() {
  if (_cam) return;
  _cam = Node::Create("PortraitCamera", &node()).Add<Camera>();
  _cam->background = {0.07f, 0.06f, 0.06f};
  _cam->fov = kFieldOfView;
  _cam->nearClip = 0.05f;
  _cam->farClip = 30;
  _cam->order = -30;
  _cam->layers = 1u << PreviewStage::kLayer;
  _cam->SetEnabled(false);
}

void QelInventoryPortrait::BindTarget(TexImage& target) {
  _target = target;
  node().SetActive(true);
  EnsureStage();
  EnsureCamera();
  const Vec2 size = target.node().rect->Local().size;
  // An image that has no layout yet, with a height of 2 or less, gets the usual aspect. One of 200
  // by 300 gives 0.667 and a texture 427 wide; one of 800 by 400 gives 2, and its width of 1280 is
  // cut to 768.
  _cam->aspect = size.y > 2 ? std::max(size.x / size.y, 0.3f) : kUsualAspect;
  const int width = int(std::clamp(std::nearbyint(_cam->aspect * kTextureHeight), 128.f, 768.f));
  // The texture is kept as long as the width stays the same, so showing the portrait on every
  // refresh does not allocate.
  if (!_rt || _rt->Width() != width) {
    _rt = RenderTexture::Make(width, kTextureHeight, RenderTexture::Kind::Plain);
    _rt->name = "InventoryPortraitRT";
  }
  _cam->target = _rt;
  target.texture = _rt;
  target.color = kWhite;
  target.uv = {.size = Vec2(1)};
  target.hit = false;
  target.SetEnabled(true);
}

// ---- The body

bool QelInventoryPortrait::EnsureBody(uint8_t race, uint16_t classId) {
  const std::string_view avatarId = QelNewCharStats::ResolveAvatarId(race, classId);
  if (avatarId.empty()) return false;
  if (!_avatar || avatarId != _avatarId) Rebuild(avatarId);
  return bool(_avatar);
}

void QelInventoryPortrait::Rebuild(std::string_view avatarId) {
  if (_avatar) Destroy(*_avatar);
  _avatarId = avatarId;
  // The new body wears nothing from the old one, so the remembered look no longer holds.
  _visualKey = 0;
  _avatar = QelChrBody::Instantiate(_avatarId, _stage.get());
  // The reference stays empty on failure, EnsureBody reports false, and the next call tries again.
  if (!_avatar) return;
  _avatar->SetName("InventoryPortrait_" + _avatarId);
  _avatar->SetPos({0, 0.02f, 0});
  _avatar->SetRot(Yaw(12));
  _avatar->SetScale(Vec3(1));
  _avatar->SetLayerBelow(PreviewStage::kLayer);

  auto& avatar = _avatar->Need<QelChrSelectAvatar>();
  avatar.BindAvatarId(_avatarId);
  avatar.ApplyRenderAlways();
  avatar.PlayCreateIdle();
  if (avatar.animator) avatar.animator->Evaluate(0.05f);  // the first frame shows it posed
  _fitFrames = kFramesAfterNewBody;
}

void QelInventoryPortrait::Dress(uint8_t race, Items equipped, Items costumes) {
  QelPlayerEquipApplier::ApplyFromPlayer(*_avatar, _avatarId, race, equipped, true, costumes);
  _avatar->SetLayerBelow(PreviewStage::kLayer);
  // The larger count wins, so dressing a body that was just built does not shorten its 6 frames to
  // 4.
  _fitFrames = std::max(_fitFrames, kFramesAfterDressing);
}

// ---- Framing

void QelInventoryPortrait::FitCamera() {
  // The distance is the larger of what height and width need. With half extents of 0.9 high and
  // 0.4 wide at an aspect of 0.66, height needs 0.9 / 0.194 = 4.63 and width 0.4 / 0.128 = 3.12,
  // so the camera stands 4.63 * 1.2 = 5.56 away. The lower limits on the extents keep tiny bounds
  // from pulling the camera into the body.
  constexpr float kMargin = 1.2f;
  const std::optional<Box> bounds = PreviewStage::TryBounds(*_avatar);
  // With nothing to measure, a fixed view of a point 1.05 above the stage is used.
  if (!bounds) return Aim(_stageOrigin + Vec3(0, 1.05f, 0), {0, 0.05f, 3.6f});
  const Vec3 extent = bounds->Size() / 2.f;
  const float tanVertical = std::tan(glm::radians(kFieldOfView / 2));
  const float tanHorizontal = std::max(_cam->aspect * tanVertical, 0.05f);
  const float distance = std::max(std::max(extent.y, 0.4f) / tanVertical, std::max(extent.x, 0.2f) / tanHorizontal);
  // Aiming a little below the centre moves the body up in the picture; for a half height of 0.9
  // that is 0.198, and never more than 0.32.
  Aim(bounds->Center() - Vec3(0, std::min(0.22f * extent.y, 0.32f), 0), {0, 0.02f, kMargin * distance});
}

void QelInventoryPortrait::Aim(Vec3 at, Vec3 offset) {
  _cam->node().SetWorldPos(at + offset);
  _cam->node().SetWorldRot(LookRotation(-offset));
}
