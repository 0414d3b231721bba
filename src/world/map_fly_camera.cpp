/*
 * Moves the object with the keys each frame, along its own axes, and turns it with the mouse while
 * button 1 is held.
 */
#include "world/map_fly_camera.h"

#include "engine/assets/fields.h"
#include "engine/base/clock.h"
#include "engine/platform/input.h"
#include "engine/scene/node.h"

void CameraManager::Update() {
  const float way = (Input::Down(Key::Shift) ? sprintSpeed : moveSpeed) * float(Clock::Delta());
  // Q wins when both keys are held. The value joins the other two axes before the turn into world
  // space, so "up" tilts with the camera.
  const float up = Input::Down(Key::Q) ? -1 : Input::Down(Key::E) ? 1 : 0;
  const Vec2 axes = Input::MoveAxes();
  node().SetWorldPos(node().WorldPos() + node().DirToWorld(Vec3(axes.x, up, axes.y) * way));
  if (!Input::MouseDown(1)) return;
  yaw += lookSpeed * Input::MouseAxes().x;
  pitch -= lookSpeed * Input::MouseAxes().y;
  node().SetWorldRot(FromEuler({pitch, yaw, 0}));
}

void CameraManager::Fields(FieldList& f) {
  f("moveSpeed", &CameraManager::moveSpeed)("sprintSpeed", &CameraManager::sprintSpeed);
  f("lookSpeed", &CameraManager::lookSpeed);
}
