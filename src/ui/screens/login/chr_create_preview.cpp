/*
 * Films one body on a stage of its own and puts the picture into an image of the interface. Show
 * builds stage and camera when first needed, ties image, texture and camera together in BindTarget
 * and then spawns the body or keeps the one it has. For some frames after that LateUpdate binds
 * and frames again, since the image's shape and the body's bounds may still change; it hides the
 * preview when the image is gone. Face, hair, clothes and turning act on the present body and do
 * nothing without one, so they come after Show.
 */
#include "ui/screens/login/chr_create_preview.h"

#include "boot/settings.h"
#include "engine/base/log.h"
#include "engine/base/text.h"
#include "engine/gpu/texture.h"
#include "engine/render/camera.h"
#include "engine/render/renderer.h"
#include "engine/ui/graphic.h"
#include "model/items/item_glb.h"
#include "model/units/player_state.h"
#include "world/avatar/body/chr_body.h"
#include "world/avatar/body/chr_select_avatar.h"
#include "world/avatar/body/preview_stage.h"
#include "world/avatar/dress/base_looks.h"
#include "world/avatar/dress/player_equip_applier.h"

namespace {

constexpr std::string_view kShader = "Qel/CharacterPreview";
constexpr Vec3 kStagePoint{2500, 0, 2500};
constexpr float kFieldOfView = 24;
// Stands in while the image has no size yet; it gives a texture of 406 x 720.
constexpr float kUsualAspect = 0.56369984f;
constexpr int kTextureHeight = 720;
constexpr float kNarrowestTexture = 128;
constexpr float kWidestTexture = 1024;
constexpr float kLeastCutoff = 0.01f;
constexpr float kHairCutoff = 0.3f;

// The materials are shared with the bodies of the world, so the preview takes copies.
template <class F>
void UsePreviewShader(Renderer& renderer, F adjust) {
  MaterialList materials = renderer.shared;
  for (auto& material : materials) {
    // A material that has the preview shader already counts as done: it is neither copied nor
    // adjusted again, so repeated calls don't pile up copies.
    if (!material || material->Shader() == kShader) continue;
    material = material->Copy();
    material->SetShader(kShader);
    adjust(*material);
  }
  renderer.shared = std::move(materials);
}

void ForceOpaquePreview(Node& body) {
  body.Each<Renderer>([](Renderer& renderer) {
    UsePreviewShader(renderer, [](Material& material) {
      const float cutoff = material.Number("_Cutoff");
      // A cutoff that the material brings along stays; zero or less becomes kLeastCutoff.
      material.Set("_Cutoff", cutoff > 0 ? cutoff : kLeastCutoff);
      // The camera's background is clear, so a body with less than full alpha would let the window
      // show through.
      material.Set("_Color", material.Tint("_Color").WithAlpha(1));
    });
  });
}

void ShowHeadInPreview(Node& body) {
  body.Each<SkinnedRenderer>([](SkinnedRenderer& skin) {
    // Either name may tell what a part is, so both are searched. Equipment is left out even if its
    // name has "head" in it, as "EquipPart_head" would; that test minds upper and lower case, the
    // others don't.
    const std::string key = skin.node().Name() + " " + (skin.mesh ? skin.mesh->name : "");
    const bool hair = ContainsFold(key, "hair");
    const bool head = hair || ContainsFold(key, "face") || ContainsFold(key, "head");
    if (!head || key.find("EquipPart_") != std::string::npos) return;
    skin.SetEnabled(true);
    skin.forcedOff = false;
    UsePreviewShader(skin, [&](Material& material) {
      material.Set("_Cutoff", hair ? kHairCutoff : kLeastCutoff);
      material.Set("_Color", kWhite);
    });
  });
}

void WarnOfMissingLook(std::string_view avatarId, std::string_view part, int style) {
  // Styles have at least two digits, and a negative one counts as 0: "face" with 3 ends in
  // "_face03", with -1 in "_face00".
  const std::string stem = fmt::format("{}_{}{:02}", Dress::FaceHairPrefix(avatarId), part, std::max(style, 0));
  if (!QelItemGlb::TryGetMesh(stem)) LogWarning("[ChrCreate] Missing look {}", stem);
}

// For a narrow image the camera steps back, or the arms would be cut off.
float FullBodyDistance(float aspect) { return 4.7f * std::max(kUsualAspect / std::max(aspect, 0.2f), 1.f); }

float DistanceToSee(Vec3 size, float aspect) {
  constexpr float kMargin = 1.16f;
  const float tanVertical = std::tan(glm::radians(kFieldOfView / 2));
  const float tanHorizontal = std::max(std::max(aspect, 0.2f) * tanVertical, 0.05f);
  return kMargin * std::max(std::max(size.y / 2, 0.45f) / tanVertical, std::max(size.x / 2, 0.25f) / tanHorizontal);
}

}  // namespace

void QelChrCreatePreview::Show(TexImage& target, std::string_view avatarId) {
  node().SetActive(true);
  // BindTarget needs both the image and the camera, and SetAvatar needs the stage as the body's
  // parent, which fixes the order here.
  _target = target;
  if (!_stage) BuildStage();
  if (!_camera) BuildCamera();
  BindTarget();
  SetAvatar(avatarId);
}

void QelChrCreatePreview::Hide() {
  ClearAvatar();
  // The image is made clear so that it doesn't keep the last picture. Stage, camera and texture
  // stay for the next Show.
  if (_target) {
    _target->texture = nullptr;
    _target->color = kWhite.WithAlpha(0);
  }
  _target = nullptr;
  if (_camera) {
    _camera->SetEnabled(false);
    _camera->target = nullptr;
  }
  node().SetActive(false);
}

void QelChrCreatePreview::HideIfPresent() {
  if (auto* preview = Instance()) preview->Hide();
}

void QelChrCreatePreview::LateUpdate() {
  if (!_target) return Hide();  // the image went with its window or its scene
  // Something else may have changed the image's texture; the preview takes it back.
  if (_target->texture != _texture) BindTarget();
  if (_fitFrames < 1 || !_avatar) return;
  // When the count is used up, the framing stands still: a later change of the image's shape is
  // not followed until SetAvatar or UseShopFrame sets the count again.
  --_fitFrames;
  BindTarget();
  FitCameraToAvatar();
}

// ---- The stage

void QelChrCreatePreview::BuildStage() {
  _stage = Node::Create("Stage", &node());
  _stage->SetWorldPos(kStagePoint);
  PreviewStage::AddLight(*_stage, "PreviewLight", {35, -30, 0}, 1.35f, {1, 0.97f, 0.92f, 1});
  PreviewStage::AddLight(*_stage, "FillLight", {15, 140, 0}, 0.45f, {0.7f, 0.8f, 1, 1});
  // Marks just the nodes that exist now. Bodies and clothes added later must be marked again, or
  // the camera, which sees this layer alone, won't draw them.
  _stage->SetLayerBelow(PreviewLayer);
}

void QelChrCreatePreview::BuildCamera() {
  _camera = Node::Create("PreviewCamera", &node()).Add<Camera>();
  _camera->fov = kFieldOfView;
  _camera->nearClip = 0.05f;
  _camera->farClip = 40;
  _camera->order = -20;
  _camera->layers = 1u << PreviewLayer;
  _camera->background = kBlack.WithAlpha(0);
  _camera->multisample = false;
}

void QelChrCreatePreview::BindTarget() {
  // The height is fixed and the width follows the image: an aspect of 0.75 gives 540, while 2
  // would give 1440 and is held at 1024. A new texture is made only when the width changes.
  const int width = int(std::clamp(std::nearbyint(TargetAspect() * kTextureHeight), kNarrowestTexture, kWidestTexture));
  if (!_texture || _texture->Width() != width) {
    _texture = RenderTexture::Make(width, kTextureHeight, RenderTexture::Kind::Plain);
    _texture->name = "ChrCreatePreviewRT";
  }
  _camera->target = _texture;
  _camera->SetEnabled(true);
  _target->texture = _texture;
  _target->color = kWhite;
  _target->uv = {{0, 0}, {1, 1}};
  _target->SetEnabled(true);
}

float QelChrCreatePreview::TargetAspect() const {
  if (!_target) return kUsualAspect;
  const UiRect& rect = *_target->node().rect;
  // A mirrored image has a negative scale, hence the absolute values.
  const Vec2 size = glm::abs(rect.Local().size * rect.WorldScale());
  return size.x >= 1 && size.y >= 1 ? size.x / size.y : kUsualAspect;
}

// ---- The body

bool QelChrCreatePreview::HasAvatar(std::string_view avatarId) const {
  return _avatar && EqualFold(_avatarId, avatarId);
}

void QelChrCreatePreview::SetAvatar(std::string_view avatarId) {
  if (avatarId.empty()) return ClearAvatar();
  // Back to the frame that follows the body's size; UseShopFrame must therefore be called after
  // Show.
  _fullBody = false;
  // The same body stays with its face, hair and turn; just its hands are set again, with no
  // equipment given.
  if (HasAvatar(avatarId))
    QelPlayerEquipApplier::ApplyHandPlugs(*_avatar, _avatarId, {}, true);
  else if (!SpawnAvatar(avatarId))
    return LogWarning("[ChrCreate] Missing node character '{}'", avatarId);
  FitCameraToAvatar();
  _fitFrames = 4;
}

bool QelChrCreatePreview::SpawnAvatar(std::string_view avatarId) {
  ClearAvatar();
  _avatarId = avatarId;
  _avatar = QelChrBody::Instantiate(_avatarId, _stage.get());
  // The id is already stored at this point, but HasAvatar also asks for a body, so the next Show
  // tries again.
  if (!_avatar) return false;
  _avatar->SetName("Preview_" + _avatarId);
  _avatar->SetPos({0, 0.05f, 0});
  _avatar->SetRot(Yaw(18));
  _avatar->SetScale(Vec3(1));

  auto& avatar = _avatar->Need<QelChrSelectAvatar>();
  avatar.BindAvatarId(_avatarId);
  avatar.ApplyRenderAlways();
  QelPlayerEquipApplier::ApplyNativeRaceBase(*_avatar, _avatarId);
  QelPlayerEquipApplier::ApplyHandPlugs(*_avatar, _avatarId, {}, true);
  // Layer and materials come after the race base and the hands, for both steps reach only the
  // parts that are there by now.
  _avatar->SetLayerBelow(PreviewLayer);
  ForceOpaquePreview(*_avatar);
  avatar.PlayCreateIdle();
  if (avatar.animator) avatar.animator->Evaluate(0.05f);  // the first frame shows it posed
  return true;
}

void QelChrCreatePreview::ClearAvatar() {
  if (_avatar) Destroy(*_avatar);
  _avatarId.clear();
  // The next body must not take over the hair of this one through a negative style.
  _hair = 0;
}

void QelChrCreatePreview::ApplyStyle(int face, int hair) {
  if (!_avatar) return;
  // ApplyStyle(2, 3) and then ApplyStyle(4, -1) gives face 4 with hair 3.
  if (hair >= 0) _hair = hair;
  WarnOfMissingLook(_avatarId, "face", face);
  WarnOfMissingLook(_avatarId, "hair", _hair);
  QelPlayerEquipApplier::ApplyFaceHair(*_avatar, _avatarId, face, _hair);
  // Must follow ApplyFaceHair, so that the head parts it has just set get the preview shader and
  // are switched on.
  ShowHeadInPreview(*_avatar);
}

void QelChrCreatePreview::DressLikeLocal() {
  if (!_avatar) return;
  const auto& player = QelPlayerState::Current();
  QelPlayerEquipApplier::ApplyFromPlayer(
      *_avatar, _avatarId, player.Race, player.VisualEquipped(), false, player.VisualCospre(),
      {.wings = QelSettings::HideMyWings, .pathos = QelSettings::HideMyPathos, .fairy = QelSettings::HideMyFairy});
  // Face and hair come after the clothes: ApplyStyle switches the head's renderers on again if
  // dressing has turned them off.
  ApplyStyle(player.Face, player.Hair);
  _avatar->SetLayerBelow(PreviewLayer);
}

void QelChrCreatePreview::SetPersonalCape(int16_t capeId, uint8_t r, uint8_t g, uint8_t b) {
  // Cape 0 changes nothing; it doesn't take off a cape already shown.
  if (!_avatar || capeId == 0) return;
  QelPlayerEquipApplier::PreviewPersonalCape(*_avatar, _avatarId, capeId, {r, g, b});
  _avatar->SetLayerBelow(PreviewLayer);
}

void QelChrCreatePreview::AddYaw(float degrees) {
  // Multiplied from the left, the turn is about the world's axis, whatever way the body faces.
  if (_avatar) _avatar->SetWorldRot(Yaw(degrees) * _avatar->WorldRot());
}

// ---- Framing

void QelChrCreatePreview::UseShopFrame() {
  // Nothing moves yet: LateUpdate frames the body over the next frames.
  _fullBody = true;
  _fitFrames = 6;
}

void QelChrCreatePreview::FitCameraToAvatar() {
  const std::optional<Box> bounds = PreviewStage::TryBounds(*_avatar);
  // Moves the body sideways and in depth until its bounds are centred on the stage point: a centre
  // 0.2 too far right moves it 0.2 left. Its height stays, so the bounds' middle in y still holds
  // below.
  if (bounds) _avatar->SetWorldPos(_avatar->WorldPos() + (kStagePoint - bounds->Center()) * Vec3(1, 0, 1));
  _camera->aspect = TargetAspect();
  // Measured from the feet and not from the bounds, so tall and short bodies keep their difference
  // in size. The distance is 4.7, and 9.4 for an image half as wide as usual.
  if (_fullBody) {
    const Vec3 feet = _avatar->WorldPos();
    return Aim(feet + Vec3(0, 1.24f, FullBodyDistance(_camera->aspect)), feet + Vec3(0, 1.2f, 0));
  }
  // A body without bounds gets a fixed height and distance instead.
  const Vec3 middle(kStagePoint.x, bounds ? bounds->Center().y : kStagePoint.y + 1.15f, kStagePoint.z);
  const float distance = bounds ? DistanceToSee(bounds->Size(), _camera->aspect) : 4.4f;
  Aim(middle + Vec3(0, 0, distance), middle);
}

void QelChrCreatePreview::Aim(Vec3 from, Vec3 at) {
  _camera->node().SetWorldPos(from);
  _camera->node().SetWorldRot(LookRotation(at - from));
}
