// WorldTap: a touch or click that is meant for the world, and what it points at.
//
//   if (auto at = WorldTap::Tapped()) Select(WorldTap::PickTargetable(camera, *at));
#pragma once
#include "engine/render/camera.h"
#include "kit/engine.h"

class QelTargetable;

namespace WorldTap {

// Where a finger has tapped the world in this frame, or the left mouse button went down on it. A tap that just misses
// the window of an NPC isn't meant for whoever stands behind it.
std::optional<Vec2> Tapped();

// The unit under the point, else one close to it: fingers are thick.
QelTargetable* PickTargetable(const Camera&, Vec2 screen);

// Opens the stall of a unit that has one, else talks to an NPC.
void Address(QelTargetable& unit);
bool TryOpenMerchantStall(const QelTargetable&);  // false: it keeps none

}  // namespace WorldTap
