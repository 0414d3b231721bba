// Leads past what stands between a walker and his goal. Where a wall is near he turns a little; where that brings him
// no nearer to the goal he follows the wall until it does. Each way has its own.
#pragma once
#include <cmath>
#include <functional>
#include <span>

#include "engine/base/math.h"
#include "kit/engine.h"

class WayRound {
 public:
  using IsFree = std::function<bool(Vec3 dir)>;  // whether he can take a step that way
  // The direction of the next step, for points at one height. `now` stands still while something else holds him.
  Vec3 Next(Vec3 here, Vec3 goal, const IsFree& isFree, double now);

 private:
  Vec3 Turn(Vec3 from, std::span<const float> turns, Vec3 here, const IsFree& isFree, double now);
  Vec3 AlongWall(Vec3 here, const IsFree& isFree, double now);

  Vec3 _nearest{INFINITY};  // to the goal he has been here, or before he followed the wall
  double _nearestAt = 0;
  bool _follows = false;
  Vec3 _heading{0}, _turnedAt{0};
  double _turnedSince = 0;
};
