// CameraManager: a free camera for looking at a map scene by itself. The world removes it from the scenes it loads.
#pragma once
#include "engine/scene/component.h"
#include "kit/engine.h"

class CameraManager : public Component {
 public:
  float moveSpeed = 20, sprintSpeed = 50;
  float lookSpeed = 2;
  float yaw = 0, pitch = 0;

  void Update();
  static void Fields(FieldList&);
};
