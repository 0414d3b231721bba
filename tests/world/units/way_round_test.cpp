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

bool IsFree(Vec3 at) {
  constexpr float kBody = 0.4f;
  return std::ranges::none_of(kWalls, [&](const Wall& wall) {
    return at.x > wall.left - kBody && at.x < wall.right + kBody && at.z > wall.bottom - kBody &&
           at.z < wall.top + kBody;
  });
}

}  // namespace

TEST_CASE("a walker finds out of a fort whose gate is not on his way, and past a hut, at any frame rate") {
  for (const float frames : {8.f, 15.f, 60.f}) {
    CAPTURE(frames);
    constexpr float kSpeed = 5.5f;
    const Vec3 goal(75, 0, 68);
    Vec3 here(10, 0, 10);
    WayRound way;
    double now = 100;
    for (; now < 160 && glm::distance(here, goal) > 1; now += 1 / frames) {
      const Vec3 dir = way.Next(
          here, goal, [&](Vec3 to) { return IsFree(here + to * 0.6f); }, now);
      const Vec3 next = here + dir * (kSpeed / frames);
      if (IsFree(next)) here = next;
    }
    CHECK(glm::distance(here, goal) <= 1);
  }
}

TEST_CASE("a walker runs straight after one who flees as fast as he runs") {
  Vec3 here(100, 0, 0);
  WayRound way;
  for (double now = 100; now < 110; now += 0.1) {
    const Vec3 dir = way.Next(
        here, here + Vec3(5, 0, 0), [](Vec3) { return true; }, now);
    CHECK(dir.x > 0.99f);
    here += dir * 0.5f;
  }
}
