/*
 * Walks a body over a flat map of boxes: WayRound names a direction for each step, asking IsFree
 * about the spot just ahead, and Walker takes the step if there is room. The tests look at where
 * he ends up, not at the way he takes.
 */
#include "world/units/way_round.h"

#include <doctest/doctest.h>

#include <algorithm>

namespace {

struct Wall {
  float left, bottom, right, top;
};

// A fort with a gate in its east wall, and a hut that stands in the way outside.
constexpr Wall kWalls[] = {{0, 0, 1, 40},   {0, 0, 40, 1},    {0, 39, 40, 40},
                           {39, 0, 40, 14}, {39, 18, 40, 40}, {50, 40, 56, 50}};

// The body is a square that reaches 0.4 to each side, so the gate from z = 14 to 18 lets its
// centre through between 14.4 and 17.6.
bool IsFree(Vec3 at) {
  constexpr float kBody = 0.4f;
  return std::ranges::none_of(kWalls, [&](const Wall& wall) {
    return at.x > wall.left - kBody && at.x < wall.right + kBody && at.z > wall.bottom - kBody &&
           at.z < wall.top + kBody;
  });
}

struct Walker {
  Vec3 here;
  float frames = 15;  // a second
  WayRound way;
  double now = 100;

  void Travel(Vec3 goal, double seconds) {
    constexpr float kSpeed = 5.5f;
    const double end = now + seconds;
    // way and now outlast the call, so a second Travel goes on with the same walk. A step into a
    // wall is dropped whole, without sliding along it.
    for (; now < end && glm::distance(here, goal) > 1; now += 1 / frames) {
      const Vec3 dir = way.Next(
          here, goal, [&](Vec3 to) { return IsFree(here + to * 0.6f); }, now);
      const Vec3 next = here + dir * (kSpeed / frames);
      if (IsFree(next)) here = next;
    }
  }
};

}  // namespace

TEST_CASE("a walker finds out of a fort whose gate is not on his way, and past a hut, at any frame rate") {
  for (const float frames : {8.f, 15.f, 60.f}) {
    CAPTURE(frames);
    const Vec3 goal(75, 0, 68);
    Walker walker{.here = {10, 0, 10}, .frames = frames};
    walker.Travel(goal, 60);
    CHECK(glm::distance(walker.here, goal) <= 1);
  }
}

TEST_CASE("a walker doesn't run for ever round a hut that he can't enter") {
  // The goal lies inside the hut. Five looks, a second apart, must find him at its east face, as a
  // single one could catch a runner passing by.
  const Vec3 goal(53, 0, 45);
  Walker walker{.here = {70, 0, 45}};
  walker.Travel(goal, 70);
  for (int i = 0; i < 5; ++i) {
    walker.Travel(goal, 1);
    CHECK(glm::distance(walker.here, Vec3(56, 0, 45)) < 2);
  }
}

TEST_CASE("a walker runs straight after one who flees as fast as he runs") {
  Vec3 here(100, 0, 0);
  WayRound way;
  // The goal stays 5 ahead, so the distance never shrinks, and that alone must not count as being
  // blocked.
  for (double now = 100; now < 110; now += 0.1) {
    const Vec3 dir = way.Next(
        here, here + Vec3(5, 0, 0), [](Vec3) { return true; }, now);
    CHECK(dir.x > 0.99f);
    here += dir * 0.5f;
  }
}
