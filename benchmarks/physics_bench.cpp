// Rays to the ground of a town: rolling ground of 32,768 triangles with houses on it.
#include <benchmark/benchmark.h>
#include <btBulletCollisionCommon.h>

#include "benchmarks/limits.h"
#include "engine/base/random.h"
#include "engine/physics/character_controller.h"
#include "engine/physics/queries.h"
#include "support/ground.h"
#include "world/units/ground_probe.h"

namespace {

// The ground lies between -2 and 2, as the sum of a sine and a cosine. A ray from kTop that
// reaches 20 down ends at -10, well below it.
constexpr int kSide = 256;
constexpr float kTop = 10, kReach = 20;

// Quads of 2 by 2 make 128 * 128 = 16,384 of them, two triangles each.
std::vector<TestQuad> RollingGround() {
  const auto at = [](int x, int z) { return Vec3(x, std::sin(x * 0.1f) + std::cos(z * 0.13f), z); };
  std::vector<TestQuad> quads;
  for (int z = 0; z < kSide; z += 2)
    for (int x = 0; x < kSide; x += 2) quads.push_back({at(x, z), at(x, z + 2), at(x + 2, z + 2), at(x + 2, z)});
  return quads;
}

// Draws hundredths, so 12,345 becomes 123.45. The braces below fix the order of the two draws, x
// before z, so a seed gives the same places with each compiler.
std::vector<Vec3> Places(size_t count, int seed) {
  Random random(seed);
  const auto any = [&] { return float(random.Below(kSide * 100)) / 100; };
  std::vector<Vec3> places(count);
  for (Vec3& place : places) place = {any(), kTop, any()};
  return places;
}

// Houses are 2 wide and reach from -2 to 3, above the highest ground, so a ray may meet a roof
// first. They are drawn from another seed than the places that are asked.
struct Town : TestGround {
  explicit Town(size_t colliders) {
    Quads(RollingGround());
    for (const Vec3 place : Places(colliders, 2)) Block({place.x, -2, place.z}, {place.x + 2, 3, place.z + 2});
    Physics::Ray({0, kTop, 0}, {0, -1, 0}, kReach);  // builds the trees
  }
};

// Goes round the 1024 places, made before the clock starts, so that the rays don't fall on one
// spot of the tree.
void EachPlace(benchmark::State& state, auto query) {
  const std::vector<Vec3> places = Places(1024, 1);
  size_t next = 0;
  for (auto _ : state) benchmark::DoNotOptimize(query(places[next++ % places.size()]));
}

void GroundRay(benchmark::State& state) {
  const Town town(size_t(state.range(0)));
  std::array<Hit, 96> hits;
  EachPlace(state, [&](Vec3 from) { return Physics::RayAll(from, {0, -1, 0}, kReach, {}, hits).size(); });
}

// The same triangles in a world of their own, without the houses.
void GroundRay_bullet(benchmark::State& state) {
  const auto point = [](Vec3 v) { return btVector3(v.x, v.y, v.z); };
  btTriangleMesh triangles;
  for (const auto& [a, b, c, d] : RollingGround()) {
    // Each quad is cut along the line from a to c.
    triangles.addTriangle(point(a), point(b), point(c));
    triangles.addTriangle(point(a), point(c), point(d));
  }
  // The shape keeps a pointer to the triangles and builds its tree here, outside the timed loop.
  // Triangles, shape and ground are declared before the world, so they outlive it; its destructor
  // still touches the objects in it.
  btBvhTriangleMeshShape shape(&triangles, true);
  btCollisionObject ground;
  ground.setCollisionShape(&shape);
  btDefaultCollisionConfiguration configuration;
  btCollisionDispatcher dispatcher(&configuration);
  btDbvtBroadphase broadPhase;
  btCollisionWorld world(&dispatcher, &broadPhase, &configuration);
  world.addCollisionObject(&ground);
  EachPlace(state, [&](Vec3 from) {
    const btVector3 to = point(from - Vec3(0, kReach, 0));
    btCollisionWorld::ClosestRayResultCallback nearest(point(from), to);
    world.rayTest(point(from), to, nearest);
    // The part of the ray up to the hit: ground at height 0 gives 0.5, and a miss leaves it at 1.
    return nearest.m_closestHitFraction;
  });
}

void GroundProbe(benchmark::State& state) {
  const Town town(200);
  EachPlace(state, [](Vec3 at) { return QelGroundProbe::TryGetHeight(at.x, at.z, 3.45f, 2, 0); });
}

void ControllerStep(benchmark::State& state) {
  const Town town(200);
  Node& body = Node::Create("Body", &town.root);
  auto& controller = body.Add<CharacterController>();
  controller.center.y = 1;
  controller.radius = 0.22f;
  EachPlace(state, [&](Vec3 at) {
    // Sets the body on the ground below the place before it moves, so the figure holds a ray as
    // well as the step. A miss gives the point of an empty Hit.
    body.SetPos(Physics::Ray(at, {0, -1, 0}, kReach, {.layers = 1 << 8}).value_or(Hit{}).point);
    controller.Move({0.1f, 0, 0});
    return body.Pos();
  });
}

BENCHMARK(GroundRay)->Arg(200)->Arg(2000);
BENCHMARK(GroundRay_bullet);
BENCHMARK(GroundProbe);
BENCHMARK(ControllerStep);
// Both are ratios and so don't depend on the machine's speed: ten times the houses may cost at
// most twice the time.
const Limits limits{{"GroundRay/200", 1.5, "GroundRay_bullet"}, {"GroundRay/2000", 2, "GroundRay/200"}};

}  // namespace
