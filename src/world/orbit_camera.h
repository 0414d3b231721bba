// CameraMMO: the world camera's rig. It circles the own character, and turns by a drag on free screen space.
//
//   auto& rig = camera.Need<CameraMMO>();
//   rig.ApplyQelmDefaults();
//   rig.Bind(&player, yaw);
#pragma once
#include "engine/base/math.h"
#include "engine/scene/component.h"
#include "kit/engine.h"

namespace engine {
struct Touch;
}

class CameraMMO : public Component {
 public:
  static constexpr int kLateOrder = -100;  // before whatever projects through the camera
  static constexpr float LookDragPixels = 20;

  Ref<Node> target;
  int mouseButton = 1;
  float distance = 12, minDistance = 3, maxDistance = 18;
  float zoomSpeedMouse = 1, rotationSpeed = 2;
  float xMinAngle = 30, xMaxAngle = 30;
  Vec3 offset{0, 1.78f, 0};  // of the pivot from the target
  bool RotateAround = false, LockCam = false;
  int RotateAroundSpeed = 50;
  float carpanSensitivity = 1;
  bool GMPCMODE = false;  // the mouse doesn't turn it

  static CameraMMO* Instance() { return _instance.get(); }  // the one enabled last

  void ApplyQelmDefaults();
  void ApplyLens();
  void Bind(Node* follow, float initialYaw);

  float Yaw() const { return _yaw; }
  float Pitch() const { return _pitch; }  // positive looks down
  void AddYaw(float degrees) { _yaw += degrees; }
  void AddPitch(float delta);
  void AddDistance(float delta);
  void LookBackward();
  void ResetCamera();

  void Enabled();
  void Disabled();
  void Started();
  void LateUpdate();
  static void Fields(FieldList&);

 private:
  struct Finger {
    std::optional<Vec2> origin;
    bool blocked = false;  // until it is lifted
    bool dragging = false;
  };
  void TurnByMouse();
  void TurnByFingers();
  void FollowFinger(const Touch&);
  void Place();

  static inline Ref<CameraMMO> _instance;
  float _yaw = 0, _pitch = 30;
  double _lookBackwardUntil = 0;
  float _pitchLockedWhileStick = 30;
  bool _stickWasActive = false;
  std::map<int, Finger> _fingers;
};
