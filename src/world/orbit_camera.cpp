/*
 * Holds a camera at a yaw, a pitch and a distance around a followed node. Mouse, fingers, scroll
 * wheel and automatic turning only change those numbers during LateUpdate, and Place at its end
 * turns them into a position and a rotation. The target comes from Bind, or from Started if there
 * is none yet; without one, or with LockCam set, the frame is skipped. Each finger has its own
 * record, so a touch that begins on the interface doesn't turn the view.
 */
#include "world/orbit_camera.h"

#include "boot/mobile_perf.h"
#include "boot/settings.h"
#include "engine/assets/fields.h"
#include "engine/base/clock.h"
#include "engine/platform/input.h"
#include "engine/render/camera.h"
#include "engine/ui/pointer.h"
#include "ui/core/touch_claims.h"
#include "world/world_bootstrap.h"

namespace {

constexpr float kDefaultDistance = 12, kDefaultPitch = 30;
constexpr float kLeastPitch = 8, kMostPitch = 75;

float YawOf(const Node& node) { return ToEuler(node.WorldRot()).y; }

}  // namespace

void CameraMMO::ApplyQelmDefaults() {
  mouseButton = 1;
  distance = kDefaultDistance;
  minDistance = 3;
  maxDistance = 18;
  zoomSpeedMouse = 1;
  rotationSpeed = 2;
  // Equal limits mean a fixed pitch: Bind snaps to it, and AddPitch moves all three values
  // together.
  xMinAngle = xMaxAngle = _pitch = kDefaultPitch;
  offset = {0, 1.78f, 0};
  RotateAround = false;
  RotateAroundSpeed = 50;
  carpanSensitivity = 1;
  ApplyLens();
}

void CameraMMO::ApplyLens() {
  const Ref<Camera> camera = node().Get<Camera>();
  if (!camera) return;
  camera->fov = 70;
  QelMobilePerf::ApplyCameraLens(*camera);
  camera->clear = Camera::Clear::Color;
  camera->background = QelMobilePerf::Horizon;
}

void CameraMMO::Bind(Node* follow, float initialYaw) {
  target = follow;
  _yaw = initialYaw;
  // With limits of 10 and 50 the ceiling is still 70, so a pitch of 80 becomes 70. With both at
  // 30, a pitch of 60 passes this clamp and the next line sets it to 30.
  _pitch = std::clamp(_pitch, std::min(xMinAngle, xMaxAngle), std::max(xMinAngle, 70.f));
  if (std::abs(xMinAngle - xMaxAngle) < 1e-4f) _pitch = xMinAngle;
  ApplyLens();
}

void CameraMMO::AddPitch(float delta) {
  // The limits move along, or the next Bind would snap the pitch back to the old angle. A pitch of
  // 70 raised by 10 stops at 75.
  xMinAngle = xMaxAngle = _pitch = std::clamp(_pitch + delta, kLeastPitch, kMostPitch);
}

void CameraMMO::AddDistance(float delta) { distance = std::max(std::min(distance + delta, maxDistance), minDistance); }
// Only a deadline is stored. Place adds the half turn until it passes, and since _yaw stays as it
// is, the view returns by itself.
void CameraMMO::LookBackward() { _lookBackwardUntil = Clock::Real() + 2.2; }

void CameraMMO::ResetCamera() {
  distance = kDefaultDistance;
  xMinAngle = xMaxAngle = _pitch = kDefaultPitch;
  _lookBackwardUntil = 0;
  if (target && !TouchClaims::stick.active) _yaw = YawOf(*target);
}

void CameraMMO::Enabled() {
  _instance = *this;
  ApplyLens();
}

void CameraMMO::Disabled() {
  // A camera enabled later may have taken the place, and it must keep it.
  if (_instance == this) _instance = nullptr;
}

void CameraMMO::Started() {
  ApplyLens();
  Node* body = QelWorldBootstrap::OwnBody();
  if (target || !body) return;
  target = body;
  _yaw = YawOf(*target);
}

void CameraMMO::LateUpdate() {
  if (LockCam || !target) return;
  const bool stickHeld = TouchClaims::stick.held;
  // The pitch is noted when the stick is first held and written back after the turning below, so
  // it stays fixed until release. Fingers can still change the yaw meanwhile.
  if (stickHeld && !_stickWasActive) _pitchLockedWhileStick = _pitch;
  _stickWasActive = stickHeld;
  if (!stickHeld) TurnByMouse();
  if (QelSettings::FingerCamera) TurnByFingers();
  if (stickHeld) _pitch = _pitchLockedWhileStick;
  // A positive axis moves the camera closer: 0.1 at zoom speed 1 shortens the distance by 0.8.
  if (std::abs(Input::ScrollAxis()) > 0.0001f) AddDistance(Input::ScrollAxis() * zoomSpeedMouse * -8);
  if (RotateAround) _yaw += float(Clock::RealDelta()) * float(RotateAroundSpeed);
  Place();
}

void CameraMMO::TurnByMouse() {
  if (GMPCMODE || !Input::MouseDown(mouseButton) || TouchClaims::LookSuppressed()) return;
  if (ui::IsOver(MouseFinger(mouseButton))) return;
  _yaw += carpanSensitivity * float(Clock::RealDelta()) * Input::MouseAxes().x * rotationSpeed * 40;
}

void CameraMMO::TurnByFingers() {
  const bool suppressed = TouchClaims::LookSuppressed();
  for (const Touch& touch : Input::Touches()) {
    if (touch.phase == TouchPhase::Ended || touch.phase == TouchPhase::Cancelled) {
      // Forgotten on release, so that a later touch with the same id starts without an old origin
      // or block.
      _fingers.erase(touch.finger);
      continue;
    }
    const bool began = touch.phase == TouchPhase::Began;
    const bool onInterface = began && ui::IsOver(touch.finger);
    // The block set below lasts until the finger is lifted, even if it slides off the interface.
    if (onInterface) TouchClaims::SuppressLook();
    if (onInterface || TouchClaims::HasOwner(touch.finger))
      _fingers[touch.finger] = {.blocked = true};
    else if (began)
      _fingers[touch.finger] = {.origin = touch.pos};
    else if (!suppressed && touch.phase == TouchPhase::Moved)
      FollowFinger(touch);
  }
}

// A finger must travel LookDragPixels from its origin before it turns the view, so a short tap
// doesn't. The move that crosses the threshold only starts the drag; turning begins with the next
// one. A finger without an origin takes its present position.
void CameraMMO::FollowFinger(const Touch& touch) {
  constexpr float kDegreesAPixel = 0.12f, kMostDegrees = 12;
  Finger& finger = _fingers[touch.finger];
  if (finger.blocked) return;
  if (finger.dragging) {
    const float sensitivity = std::max(QelSettings::AreaSkillsCameraRotateSensitivity, 0.2f) * carpanSensitivity;
    // At sensitivity 1 and rotation speed 2, 20 pixels turn the view by 4.8 degrees, while 60
    // pixels would give 14.4 and are cut to 12.
    _yaw += std::clamp(sensitivity * touch.delta.x * rotationSpeed * kDegreesAPixel, -kMostDegrees, kMostDegrees);
  } else if (finger.origin) {
    finger.dragging = glm::distance(touch.pos, *finger.origin) >= LookDragPixels;
  } else {
    finger.origin = touch.pos;
  }
}

void CameraMMO::Place() {
  const Quat look = FromEuler({_pitch, Clock::Real() < _lookBackwardUntil ? _yaw + 180 : _yaw, 0});
  // The vector points backwards along the view, so the camera faces the target's position plus the
  // offset from the chosen distance.
  node().SetWorldPos(target->WorldPos() + offset + look * Vec3(0, 0, -distance));
  node().SetWorldRot(look);
}

void CameraMMO::Fields(FieldList& f) {
  f("target", &CameraMMO::target)("offset", &CameraMMO::offset)("mouseButton", &CameraMMO::mouseButton);
  f("distance", &CameraMMO::distance)("minDistance", &CameraMMO::minDistance)("maxDistance", &CameraMMO::maxDistance);
  f("zoomSpeedMouse", &CameraMMO::zoomSpeedMouse)("rotationSpeed", &CameraMMO::rotationSpeed);
  f("xMinAngle", &CameraMMO::xMinAngle)("xMaxAngle", &CameraMMO::xMaxAngle);
  f("RotateAround", &CameraMMO::RotateAround)("RotateAroundSpeed", &CameraMMO::RotateAroundSpeed);
  f("LockCam", &CameraMMO::LockCam)("carpanSensitivity", &CameraMMO::carpanSensitivity);
  f("GMPCMODE", &CameraMMO::GMPCMODE);
}
