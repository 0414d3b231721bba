#include "world/units/way_round.h"

namespace {

constexpr float kProgress = 0.5f;
constexpr double kPatience = 1;
constexpr float kTurnsAway[] = {0, 35, 70, 105, 140, 175};  // from a wall that he has before him

Vec3 FirstFree(Vec3 heading, std::span<const float> turns, const WayRound::IsFree& isFree) {
  for (const float turn : turns)
    if (const Vec3 dir = Yaw(turn) * heading; isFree(dir)) return dir;
  return heading;
}

}  // namespace

Vec3 WayRound::Next(Vec3 here, Vec3 goal, const IsFree& isFree, double now) {
  constexpr float kLittleTurns[] = {0, 35, -35, 70, -70, 105, -105};
  constexpr double kLongestSearch = 60;  // a closed yard has no way out
  const Vec3 ahead = glm::normalize(goal - here);
  // Both are held against where the goal is now, or nobody would come nearer to one who flees.
  const bool nearer = glm::distance(here, goal) < glm::distance(_nearest, goal) - kProgress;
  if (nearer && (!_follows || isFree(ahead))) {
    _follows = false;
    _nearest = here;
    _nearestAt = now;
  }
  if (!_follows && now > _nearestAt + kPatience) {
    _follows = true;
    Turn(ahead, kTurnsAway, here, isFree, now);
  }
  const bool searches = _follows && now < _nearestAt + kLongestSearch;
  return searches ? AlongWall(here, isFree, now) : FirstFree(ahead, kLittleTurns, isFree);
}

// He turns towards the wall once for each stretch of his way, whatever the frames are like.
Vec3 WayRound::AlongWall(Vec3 here, const IsFree& isFree, double now) {
  constexpr float kStretch = 0.5f;
  constexpr float kTurns[] = {-35, 0, 35, 70, 105, 140, 175};
  const bool hasCome = glm::distance(here, _turnedAt) >= kStretch;
  if (!hasCome && isFree(_heading) && now < _turnedSince + kPatience) return _heading;
  const bool stands = !hasCome && isFree(_heading);  // a slope or a step, which is no wall
  return Turn(_heading, stands ? std::span<const float>(kTurnsAway).subspan(1) : kTurns, here, isFree, now);
}

Vec3 WayRound::Turn(Vec3 from, std::span<const float> turns, Vec3 here, const IsFree& isFree, double now) {
  _turnedAt = here;
  _turnedSince = now;
  return _heading = FirstFree(from, turns, isFree);
}
