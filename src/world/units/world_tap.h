// WorldTap: a touch or click that is meant for the world, and what it points at.
//
//   if (auto at = WorldTap::Pressed(); at && !WorldTap::IsBlockingUi(*at)) Select(WorldTap::PickTargetable(camera, *at));
#pragma once
#include "engine/render/camera.h"
#include "kit/engine.h"

class QelTargetable;

namespace WorldTap {

std::optional<Vec2> Pressed();  // where the first finger, or the left mouse button, went down in this frame

// A window that takes every tap on it says so in TouchClaims. A modal one claims the whole screen.
bool IsBlockingUi(Vec2 screen);

// The unit under the point, else one close to it: fingers are thick.
QelTargetable* PickTargetable(const Camera&, Vec2 screen);

// Opens the stall of a unit that has one, else talks to an NPC.
void Address(QelTargetable& unit);
bool TryOpenMerchantStall(const QelTargetable&);  // false: it keeps none

}  // namespace WorldTap
