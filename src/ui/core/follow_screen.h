// Keeps an element over a point of the world.
//
//   button.SetActive(FollowScreen(*button.rect, camera, head, {0, 46}));
#pragma once
#include "engine/render/camera.h"
#include "engine/scene/node.h"
#include "engine/ui/rect.h"
#include "kit/engine.h"

// The element's anchors lie in the middle of its parent. It stays put for a shift below `slack` units, so that it
// doesn't tremble. False when the point lies behind the camera.
inline bool FollowScreen(UiRect& element, const Camera& camera, Vec3 point, Vec2 offset = {0, 0}, float slack = 0) {
  constexpr float kNearest = 0.05f;
  const Vec3 onScreen = camera.WorldToScreen(point);
  if (!(onScreen.z >= kNearest)) return false;
  const UiRect& parent = *element.node().Parent()->rect;
  const Vec2 target = parent.ToLocal(Vec2(onScreen)) - parent.Local().Center() + offset;
  if (glm::distance(target, element.Pos()) > slack) element.SetPos(target);
  return true;
}
