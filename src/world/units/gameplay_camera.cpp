/*
 * Follows a node with the camera and offers four views of it. Bind with a camera passes the
 * following to the CameraMMO rig and switches this component off, so LateUpdate stays idle and the
 * view cycling and the yaw go through the rig. Bound without one, it looks up the main camera,
 * reads mouse and keys in LateUpdate, and sets the eye from _yaw, pitchDegrees and distance,
 * pulled in before walls.
 */
#include "world/units/gameplay_camera.h"

#include "boot/mobile_perf.h"
#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "engine/physics/queries.h"
#include "engine/platform/input.h"
#include "engine/scene/node.h"
#include "world/avatar/body/look_override.h"
#include "world/avatar/body/see_through.h"
#include "world/orbit_camera.h"

namespace {

struct View {
  std::string_view name;
  float pitch;
  std::optional<float> distance;  // none: as near as it goes
};
// The order must be that of ViewPoint, whose value is the index into this table.
constexpr View kViews[] = {
    {"Backward", 20, 5.5f}, {"FirstPerson", 12, {}}, {"Forward", 18, 4.5f}, {"ThirdPerson", 30, 12}};

}  // namespace

void QelGameplayCamera::Bind(Camera* camera, Node* target, float initialYawDegrees) {
  _camera = camera;
  _target = target ? target : &node();
  _yaw = initialYawDegrees;
  _view = ViewPoint::ThirdPerson;
  distance = 12;
  pitchDegrees = 30;
  ApplyCameraLens();
  if (!camera) return;
  camera->subject = _target;
  auto& rig = camera->node().Need<CameraMMO>();
  rig.ApplyQelmDefaults();
  rig.Bind(_target.get(), initialYawDegrees);
  // LateUpdate would otherwise move the same camera as the rig.
  SetEnabled(false);
}

float QelGameplayCamera::Yaw() const {
  const auto* rig = CameraMMO::Instance();
  return rig ? rig->Yaw() : _yaw;
}

void QelGameplayCamera::ApplyCameraLens() {
  if (!_camera) return;
  _camera->fov = fieldOfView;
  QelMobilePerf::ApplyCameraLens(*_camera);
  // Read back, because the call above may have changed the planes, and ResolveEye relies on
  // nearClip.
  nearClip = _camera->nearClip;
  farClip = _camera->farClip;
  _camera->SetEnabled(true);
}

bool QelGameplayCamera::EnsureCamera() {
  // A camera that has gone or was switched off gives way to the main one, which the lens call
  // enables.
  if (_camera && _camera->IsEnabled()) return true;
  _camera = Camera::Main();
  ApplyCameraLens();
  return bool(_camera);
}

QelGameplayCamera::ViewPoint QelGameplayCamera::CycleViewPoint() {
  const size_t next = (size_t(_view) + 1) % std::size(kViews);
  _view = ViewPoint(next);
  pitchDegrees = kViews[next].pitch;
  distance = kViews[next].distance.value_or(minDistance);
  if (auto* rig = CameraMMO::Instance()) {
    rig->distance = distance;
    // AddPitch takes a difference: from 30 to the 20 of Backward it is -10.
    rig->AddPitch(pitchDegrees - rig->Pitch());
  }
  // With the rig in charge the eye is set minDistance away even in this view, so the body remains
  // visible.
  HideOwnBody(IsEnabled() && _view == ViewPoint::FirstPerson);
  EnsureCamera();
  LogInfo("[Cam] ViewPoint={} dist={:.1f}", kViews[next].name, distance);
  return _view;
}

// In first person the eye is inside the body, and would see it from within.
void QelGameplayCamera::HideOwnBody(bool hidden) {
  if (!_target) return;
  if (!hidden) return LookOverride::Clear(*_target, LookOverride::Layer::FirstPerson);
  LookOverride::Set(*_target, LookOverride::Layer::FirstPerson, [body = _target](LookOverride::Edit& edit) {
    const auto hide = [&](Renderer& part) {
      if (SeeThrough::IsBodyRenderer(part)) edit.SetEnabled(part, false);
    };
    if (body) body->Each<Renderer>(hide);
  });
}

void QelGameplayCamera::LateUpdate() {
  if (!EnsureCamera() || !_target) return;
  ReadControls();
  Node& eye = _camera->node();
  if (_view == ViewPoint::FirstPerson) {
    eye.SetWorldPos(_target->WorldPos() + Vec3(0, 0.92f * playerHeight, 0));
    // The pitch counts for about a third here: 12 degrees tilt the eye by 4.2.
    eye.SetWorldRot(FromEuler({pitchDegrees * 0.35f, _yaw, 0}));
    return;
  }
  const Vec3 at = _target->WorldPos() + Vec3(0, playerHeight * lookHeightFactor, 0);
  const Quat look = FromEuler({pitchDegrees, _view == ViewPoint::Backward ? _yaw + 180 : _yaw, 0});
  eye.SetWorldPos(ResolveEye(at, at + look * Vec3(0, 0, -distance)));
  eye.SetWorldRot(look);
}

void QelGameplayCamera::ReadControls() {
  const auto zoom = [&](float by) {
    if (_view != ViewPoint::FirstPerson) distance = std::clamp(distance - 4 * by, minDistance, maxDistance);
  };
  if (Input::MouseDown(1)) {
    _yaw += Input::MouseAxes().x * yawSensitivity;
    zoom(Input::MouseAxes().y * zoomSensitivity);
  }
  if (std::abs(Input::ScrollAxis()) > 0.0001f) zoom(Input::ScrollAxis());
  const float tilt = float(Input::Down(Key::Home)) - float(Input::Down(Key::End));
  pitchDegrees = std::clamp(pitchDegrees + tilt * pitchKeySpeed * float(Clock::Delta()), minPitch, maxPitch);
}

Vec3 QelGameplayCamera::ResolveEye(Vec3 at, Vec3 desired) const {
  const float wanted = glm::distance(at, desired);
  if (wanted < 0.001f) return desired;
  const Vec3 dir = (desired - at) / wanted;
  std::array<Hit, 64> hits;  // each triangle of a wall is one
  float nearest = wanted;
  for (const Hit& hit : Physics::SweepAll({at, at, collideRadius}, dir, wanted, {}, hits))
    if (!hit.collider->node().IsWithin(*_target)) nearest = std::min(nearest, hit.distance);
  // A wall met at 5 on a way of 12 puts the eye at 4.75, with collideRadius 0.25 to spare. However
  // near the wall is, the eye keeps nearClip + 0.15 from the point that it looks at.
  return nearest < wanted ? at + dir * std::max(nearClip + 0.15f, nearest - collideRadius) : desired;
}
