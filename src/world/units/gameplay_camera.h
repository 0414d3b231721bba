// QelGameplayCamera: owns the camera that follows the own character. It hands the work to the orbit rig, and drives the
// main camera itself only when it is bound without one.
//
//   player.Need<QelGameplayCamera>().Bind(&camera, &player, yaw);
#pragma once
#include "engine/render/camera.h"
#include "kit/engine.h"

class QelGameplayCamera : public Component {
 public:
  enum class ViewPoint : uint8_t { Backward, FirstPerson, Forward, ThirdPerson };
  static constexpr int kLateOrder = -100;  // before whatever projects through the camera

  float fieldOfView = 70, nearClip = 0.15f, farClip = 110;
  float distance = 12, minDistance = 3, maxDistance = 12;
  float pitchDegrees = 30, minPitch = 8, maxPitch = 75;
  float playerHeight = 1.8f, lookHeightFactor = 0.9889f;
  float yawSensitivity = 2, zoomSensitivity = 1, pitchKeySpeed = 40;
  float collideRadius = 0.25f;

  void Bind(Camera* camera, Node* target, float initialYawDegrees);
  float Yaw() const;
  ViewPoint CurrentView() const { return _view; }
  ViewPoint CycleViewPoint();
  bool EnsureCamera();
  void ApplyCameraLens();

  void Enabled() { HideOwnBody(_view == ViewPoint::FirstPerson); }
  void Disabled() { HideOwnBody(false); }
  void LateUpdate();

 private:
  void HideOwnBody(bool hidden);
  void ReadControls();
  Vec3 ResolveEye(Vec3 at, Vec3 desired) const;

  Ref<Camera> _camera;
  Ref<Node> _target;
  float _yaw = 0;
  ViewPoint _view = ViewPoint::ThirdPerson;
};
