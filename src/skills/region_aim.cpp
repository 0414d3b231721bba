/*
 * Lets the player choose the place of a region skill with mouse or finger. Begin sets the skill
 * and shows a marker with a ring of pointers; Update then grows and turns the ring and moves the
 * marker until the press ends. Release passes the place to QelSkillUse and leaves `_skill` set, so
 * the aim lasts until Cancel. The finger in use is kept in TouchClaims::aimFinger, where code
 * outside can see that it is taken.
 */
#include "skills/region_aim.h"

#include "boot/settings.h"
#include "engine/base/clock.h"
#include "engine/physics/queries.h"
#include "engine/platform/input.h"
#include "engine/render/camera.h"
#include "engine/ui/pointer.h"
#include "fx/fx_ids.h"
#include "fx/fx_mgr.h"
#include "model/skills/skill_row.h"
#include "model/units/player_state.h"
#include "skills/skill_director.h"
#include "skills/skill_use.h"
#include "ui/core/touch_claims.h"
#include "world/units/ground_probe.h"

namespace {

constexpr int kNoFinger = -1, kLeftButton = 0;

// Changes the height alone, and keeps the old one if no ground is found.
Vec3 Grounded(Vec3 point, float fromY, float maxDrop) {
  if (const auto ground = QelGroundProbe::TryGetHeight(point.x, point.z, fromY, maxDrop)) point.y = ground->height;
  return point;
}
// Starts a little above the point, so that one slightly below the surface still finds it.
Vec3 OnGroundNear(Vec3 point) { return Grounded(point, point.y + 8, 40); }
Vec3 OnGroundFromSky(Vec3 point) { return Grounded(point, 80, 200); }

float Rate(float sensitivity, float usual, float slowest) {
  // A sensitivity of 5 counts as 3; below 0.1 the setting is ignored for the slowest rate.
  return sensitivity < 0.1f ? slowest : std::min(sensitivity, 3.f) * usual;
}

bool IsDown(const Touch& touch) { return touch.phase != TouchPhase::Ended && touch.phase != TouchPhase::Cancelled; }

}  // namespace

bool QelRegionAim::ClaimsFinger(int finger) { return TouchClaims::Aims(finger); }

void QelRegionAim::Begin(const QelSkillRow& skill) {
  constexpr float kUsualRadius = 4;
  // Ends an aim that is still running, so its signs and its finger aren't left behind.
  Cancel(true);
  _skill = &skill;
  _zoneRot = 0;
  _zoneRadiusEff = 0;
  // A radius of 10 gives a ring of 9 and one of 2 gives 1; 0 and 1 give the usual 4. The ring
  // starts at 0 and grows to this in Update.
  _zoneRadiusMax = skill.iRadius < 2 ? kUsualRadius : float(skill.iRadius - 1);
  // The anchors must exist before they are placed, and be placed before the signs are shown, since
  // Sign::Show starts the effect where its anchor is.
  EnsureMarker();
  PlaceAhead();
  UpdateZonePointers();
  const bool varevad = QelPlayerState::Current().Nation == QelFxIds::NationVarevad;
  _cursor.Show(varevad ? QelFxIds::RegionTargetElWizard : QelFxIds::RegionTargetKaWizard, node());
  for (Sign& pointer : _pointers) pointer.Show(QelFxIds::ZonePointer, node());
}

void QelRegionAim::Cancel(bool hideMarker) {
  _skill = nullptr;
  _holding = false;
  TouchClaims::aimFinger = kNoFinger;
  _cursor.Hide();
  for (Sign& pointer : _pointers) pointer.Hide();
  if (hideMarker && Marker()) Marker()->SetActive(false);
}

void QelRegionAim::Destroyed() {
  // The marker needn't be hidden first, as it is destroyed next.
  Cancel(false);
  if (Marker()) Destroy(*Marker());
}

void QelRegionAim::Update() {
  if (!Active()) return;
  // The marker can vanish on its own, and the steps below use it without asking.
  if (Input::Pressed(Key::Escape) || !Marker()) return Cancel(true);
  constexpr float kSlowestGrowth = 3, kSlowestTurn = 5;
  const auto seconds = float(Clock::Delta());
  _zoneRadiusEff += Rate(QelSettings::AreaSkillsSensitivity, ZoneGrowPerSec, kSlowestGrowth) * seconds;
  _zoneRadiusEff = std::min(_zoneRadiusEff, _zoneRadiusMax);
  _zoneRot += Rate(QelSettings::AreaSkillsCameraRotateSensitivity, ZoneRotDegPerSec, kSlowestTurn) * seconds;
  // With any finger on the screen the mouse is ignored, so the two don't pull at the marker in
  // turn.
  if (Input::Touches().empty() && Input::HasMouse())
    FollowMouse();
  else
    FollowTouches();
  // Last, because the pointers stand around the place that the marker has just been given.
  UpdateZonePointers();
}

// ---- What is seen

void QelRegionAim::EnsureMarker() {
  // The marker is kept between aims and switched on again; the nodes are created once.
  if (Marker()) return Marker()->SetActive(true);
  _cursor.anchor = Node::Create("RegionAimMarker");
  Node& ring = Node::Create("ZonePointers", Marker().get());
  for (size_t i = 0; i < ZonePointerCount; ++i) _pointers[i].anchor = Node::Create(fmt::format("ZonePtr{}", i), &ring);
}

void QelRegionAim::UpdateZonePointers() {
  for (size_t i = 0; i < ZonePointerCount; ++i) {
    // The pointers are spread evenly over the circle and turned together by `_zoneRot`. Each finds
    // its own ground, so the ring follows a slope.
    const float angle = glm::radians(float(i) * 360 / ZonePointerCount + _zoneRot);
    const Vec3 outward(std::cos(angle), 0, std::sin(angle));
    _pointers[i].anchor->SetWorldPos(OnGroundNear(Position() + outward * _zoneRadiusEff));
  }
}

void QelRegionAim::Sign::Show(int32_t fxId, Node& player) {
  const QelFxOptions options{.looping = true, .worldPos = anchor->WorldPos(), .followOverride = anchor};
  effect = QelFxMgr::Ensure().Trigger(fxId, player, anchor, options);
}

// The manager may have given the bundle to another effect meanwhile.
void QelRegionAim::Sign::Hide() {
  if (effect && effect->IsAlive() && effect->Follow == anchor) effect->Stop(true);
  effect = nullptr;
}

// ---- Input

void QelRegionAim::FollowMouse() {
  // The marker follows the mouse without a button held.
  PlaceFromScreen(Input::MousePos());
  if (ui::IsOver(MouseFinger(kLeftButton))) return;
  if (Input::MousePressed(kLeftButton) && !ui::IsHasty(Input::MousePos(), Input::MouseChangedAt(kLeftButton)))
    _holding = true;
  // Needs a press that was counted during this aim, so a button that was down before doesn't
  // confirm a place.
  if (_holding && !Input::MouseDown(kLeftButton)) Release();
}

void QelRegionAim::FollowTouches() {
  const Touch* touch = TryAimTouch();
  if (!touch) {
    // Until a finger aims, the marker stays ahead of the player as he walks and turns.
    if (!_holding) PlaceAhead();
    return;
  }
  TouchClaims::aimFinger = touch->finger;
  PlaceFromScreen(touch->pos);
  _holding = true;
  if (!IsDown(*touch)) Release();
}

const Touch* QelRegionAim::TryAimTouch() {
  // The finger that already aims comes first, whatever others do. If it is gone, its claim is
  // dropped, and a finger that has just come down outside the interface may take over.
  for (const Touch& touch : Input::Touches())
    if (ClaimsFinger(touch.finger)) return &touch;
  TouchClaims::aimFinger = kNoFinger;
  for (const Touch& touch : Input::Touches())
    if (touch.phase == TouchPhase::Began && !ui::IsOver(touch.finger) && !ui::IsHasty(touch.pos, touch.at))
      return &touch;
  return nullptr;
}

void QelRegionAim::Release() {
  // Hold and claim are cleared before the call, so that an aim begun or ended by it isn't
  // overwritten afterwards.
  _holding = false;
  TouchClaims::aimFinger = kNoFinger;
  if (auto* caster = QelSkillUse::Instance()) caster->ConfirmRegionAim(Position());
}

// ---- Places

void QelRegionAim::PlaceAhead() {
  constexpr float kMetres = 6;
  Marker()->SetWorldPos(OnGroundFromSky(node().WorldPos() + QelSkillDirector::FlatForward(&node()) * kMetres));
}

void QelRegionAim::PlaceFromScreen(Vec2 screen) {
  const std::optional<Vec3> point = TryPickGround(screen);
  // A look into the sky has no ground, and the marker goes back to its place ahead.
  if (!point) return PlaceAhead();
  Marker()->SetWorldPos(*point);
}

std::optional<Vec3> QelRegionAim::TryPickGround(Vec2 screen) const {
  constexpr float kFarthest = 220;
  const Ref<Camera> camera = Camera::Main();
  if (!camera) return std::nullopt;
  const Ray ray = camera->ScreenRay(screen);
  std::array<Hit, 64> buffer;  // each triangle of a house is one
  std::optional<Hit> nearest;
  // Goes through each hit for the smallest distance and doesn't rely on their order; what the
  // camera sees through is left out.
  for (const Hit& hit : Physics::RayAll(ray.from, ray.dir, kFarthest, {}, buffer))
    if (!camera->SeesThrough(hit) && (!nearest || hit.distance < nearest->distance)) nearest = hit;
  if (nearest) return OnGroundNear(nearest->point);
  // Without a hit the ray is cut with the level of the player's feet node: from height 12 to 2
  // with a slope of -0.5 that is 20 along the ray. A level ray divides by zero and a rising one
  // gives a negative value when the camera is above; both are turned away.
  const float toLevel = (node().WorldPos().y - ray.from.y) / ray.dir.y;
  if (!std::isfinite(toLevel) || toLevel <= 0) return std::nullopt;
  return OnGroundFromSky(ray.from + ray.dir * toLevel);
}
