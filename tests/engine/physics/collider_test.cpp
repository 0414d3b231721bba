/*
 * Checks overlaps, rays, sweeps and the character controller against small scenes of colliders.
 * Nodes are moved, switched off or destroyed and then queried straight away, with no frame in
 * between, so a query has to find the present state by itself. Only the fronts of triangles count
 * for a ray, and several cases rest on that.
 */
#include "engine/physics/collider.h"

#include <doctest/doctest.h>

#include "engine/physics/character_controller.h"
#include "engine/physics/queries.h"
#include "support/ground.h"

using namespace engine;

namespace {
constexpr Vec3 kDown{0, -1, 0};
// Asks with a box of 0.2 a side around the place.
bool MetAt(Vec3 place, ColliderFilter filter = {}) { return !Overlap({place - 0.1f, place + 0.1f}, filter).empty(); }
}  // namespace

TEST_CASE("a box meets the shape, not the room around it") {
  Node& node = Node::Create("shape");
  node.SetPos({10, 0, 0});
  node.SetScale(Vec3(2));
  Vec3 on, beside;  // both within its bounds
  SUBCASE("a beam, turned") {
    node.Add<BoxCollider>().size = {0.2f, 0.2f, 4};
    // Scaled by 2, the beam is 8 long and now runs from about (7.2, -2.8) to (12.8, 2.8) in x and
    // z. So (12, 2) lies on it, and (12, -2) in an empty corner of its bounds.
    node.SetRot(Yaw(45));
    on = {12, 0, 2};
    beside = {12, 0, -2};
  }
  SUBCASE("a capsule that leans") {
    node.Add<CapsuleCollider>().height = 4;
    // The axis now leans along y = z. The first point is 0.9 away from it, the second 2 / sqrt(2)
    // = 1.41.
    node.SetEuler({45, 0, 0});
    on = {10.9f, 1.5f, 1.5f};
    beside = {10, 1.5f, -0.5f};
  }
  SUBCASE("a mesh is hollow") {
    node.Add<MeshCollider>().mesh = Mesh::Cube();
    // On the face at x = 11, while the other point is inside the cube and touches no triangle.
    on = {11, 0.3f, 0.6f};
    beside = {10.5f, 0, 0};
  }
  CHECK(MetAt(on));
  CHECK_FALSE(MetAt(beside));
  node.SetPos({10, 9, 0});
  CHECK_FALSE(MetAt(on));
  Destroy(node);
}

TEST_CASE("a query leaves out triggers, other layers and what is switched off") {
  Node& node = Node::Create("shape");
  // Has no mesh and so must add nothing: once the box is a trigger, the query finds nothing here.
  node.Add<MeshCollider>();
  auto& box = node.Add<BoxCollider>();
  node.layer = 8;
  CHECK(MetAt({}, {1 << 8}));
  CHECK_FALSE(MetAt({}, {1 << 9}));
  box.trigger = true;
  CHECK_FALSE(MetAt({}));
  CHECK(MetAt({}, {.triggers = true}));
  node.SetActive(false);
  CHECK_FALSE(MetAt({}, {.triggers = true}));
  Destroy(node);
}

TEST_CASE("a ray hits the front of every triangle on its way, also of a mirrored or stretched mesh") {
  TestGround ground;
  Node& node =
      ground.Quads({Level({-5, -5}, {5, 5}, 0), Level({-5, -5}, {5, 5}, 2), Turned(Level({-5, -5}, {5, 5}, 1))});
  // The heights 0, 2 and 1 become 0, 4 and 2. A ray from above hits the first two and passes the
  // turned one at 2.
  node.SetScale(Vec3(1, 2, 1));
  SUBCASE("as it is") {}
  // A negative scale reverses the winding of the triangles, yet their fronts must stay fronts.
  SUBCASE("mirrored") { node.SetScale(Vec3(-1, 2, 3)); }
  std::array<Hit, 8> buffer;
  for (const Vec3 dir : {kDown, glm::normalize(Vec3(0.1f, -1, 0.2f))}) {
    const auto hits = Physics::RayAll({1, 9, 0}, dir, 20, {}, buffer);
    REQUIRE(hits.size() == 2);
    // The hits may come in either order, so their sum is checked: 0 + 4.
    CHECK(hits[0].point.y + hits[1].point.y == doctest::Approx(4));
    CHECK(hits[0].normal.y == doctest::Approx(1));
    CHECK(Physics::Ray({1, 9, 0}, dir, 20)->point.y == doctest::Approx(4));
  }
  CHECK(Physics::Ray({1, 0.5f, 0}, -kDown, 20)->normal.y == doctest::Approx(-1));
  // More hits than the buffer holds are dropped.
  CHECK(Physics::RayAll({1, 9, 0}, kDown, 20, {}, std::span(buffer).first(1)).size() == 1);
  CHECK_FALSE(Physics::Ray({1, 9, 0}, kDown, 4.9f));
  CHECK_FALSE(Physics::Ray({NAN, 9, 0}, kDown, 20));

  // Both ends in one place make a ball. From 9 down to the surface at 4 it travels 5 less its
  // radius, 4.5.
  const Capsule ball{{1, 9, 0}, {1, 9, 0}, 0.5f};
  const auto swept = Physics::SweepAll(ball, kDown, 5, {}, buffer);
  REQUIRE(!swept.empty());
  CHECK(std::ranges::min(swept, {}, &Hit::distance).distance == doctest::Approx(4.5).epsilon(0.001));
}

TEST_CASE("queries see a collider where it is now, among many, and never one that is gone or nowhere") {
  TestGround ground;
  for (int i = 0; i < 200; ++i) ground.Block({i * 3, 0, 10}, {i * 3 + 1, 1, 11});
  Node& unit = Node::Create("unit", &ground.root);
  Node& volume = Node::Create("volume", &unit);
  auto& capsule = volume.Add<CapsuleCollider>();
  // Where nothing is hit the height is 0, which the last check uses.
  const auto topAt = [](float x, float z) { return Physics::Ray({x, 9, z}, kDown, 20).value_or(Hit{}).point.y; };
  CHECK(topAt(300.5f, 10.5f) == doctest::Approx(1));
  for (const float x : {0.f, 0.3f, 0.6f, 40.f}) {
    unit.SetPos({x, 2, 0});
    CHECK(topAt(x, 0) == doctest::Approx(3).epsilon(0.001));
  }
  capsule.center.x = 5;
  // A change to the shape's own fields has to be announced, unlike a move of its node.
  capsule.Reshaped();
  CHECK(topAt(45, 0) > 2);
  // A collider at infinity must not spoil the search for the others.
  unit.SetPos({INFINITY, 0, 0});
  CHECK(topAt(300.5f, 10.5f) == doctest::Approx(1));
  unit.SetPos({0, 2, 0});
  Destroy(unit);
  CHECK(topAt(5, 0) == 0);
}

TEST_CASE("a terrain's collider is the surface that is sampled, from every direction") {
  TestGround ground;
  const Terrain& terrain = ground.Hills({-8, 1, -8}, {16, 4, 16}, {0, 1, 0, 0.5f, 0, 0.2f, 0, 0.7f, 0.1f});
  for (const Vec3 dir : {kDown, glm::normalize(Vec3(1, -1.1f, 0.3f)), glm::normalize(Vec3(-1, -2, -1))}) {
    for (float x = -7; x < 8; x += 1) {  // the seams between quads too
      // SampleHeight counts from the terrain's own height, which is 1.
      const Vec3 on(x, terrain.SampleHeight(x, -x / 2) + 1, -x / 2);
      const auto hit = Physics::Ray(on - dir * 30.f, dir, 60);
      REQUIRE(hit);
      CHECK(glm::distance(hit->point, on) < 0.001f);
    }
  }
  CHECK_FALSE(Physics::Ray({9, 9, 0}, kDown, 20));
  CHECK_FALSE(Physics::Ray({0, -5, 0}, -kDown, 20));
}

TEST_CASE("the character controller slides, steps and climbs") {
  TestGround ground;
  ground.Block({-20, -1, -20}, {20, 0, 20});
  Vec3 way(0, 0, 1);
  Vec3 end(0, 0, 5);  // after 5 m
  // Rises from z = 2 over 10 m at the given angle.
  const auto ramp = [&](float degrees) {
    ground.Quads({Ramp({-20, 2}, {20, 12}, 0, 10 * std::tan(glm::radians(degrees)))});
  };
  SUBCASE("a step within its reach") {
    ground.Block({-20, 0, 2}, {20, 0.35f, 9});
    end.y = 0.35f;
  }
  SUBCASE("one that is higher") {
    ground.Block({-20, 0, 2}, {20, 0.5f, 9});
    // The wall at 2, less the radius 0.22 and the skin 0.04. The same sum gives the other stops at
    // 1.74.
    end.z = 1.74f;
  }
  SUBCASE("a wall, aslant") {
    ground.Block({-20, 0, 2}, {20, 3, 9});
    way = {0.6f, 0, 0.8f};
    // Only the z part is blocked; x goes its full way, 0.6 * 5 = 3.
    end = {3, 0, 1.74f};
  }
  SUBCASE("a corner") {
    ground.Block({-20, 0, 2}, {20, 3, 9});
    ground.Block({2, 0, -9}, {9, 3, 9});
    way = {0.6f, 0, 0.8f};
    end = {1.74f, 0, 1.74f};
  }
  SUBCASE("a beam at the head's height") {
    ground.Block({-20, 1.4f, 2}, {20, 3, 9});
    end.z = 1.74f;
  }
  SUBCASE("a beam just above the head") { ground.Block({-20, 1.85f, 2}, {20, 3, 9}); }
  SUBCASE("a wall from behind") {
    ground.Quads({Turned(Wall(-20, 20, 2, 3))});
    end.z += 0.26f;  // half-way through, it is pushed out in front
  }
  SUBCASE("a layer that doesn't stop it") { ground.Block({-20, 0, 2}, {20, 3, 9}).layer = 10; }
  SUBCASE("a gentle slope") {
    ramp(20);
    end.y = 1.11f;
  }
  SUBCASE("a steep one") {
    ramp(45);
    // Over the limit of 30 degrees, so it stops where its round foot meets the slope: 2 - 0.26 *
    // tan(22.5°) = 1.89.
    end.z = 1.89f;
  }
  SUBCASE("a wall that it starts in") {
    ground.Block({0.1f, 0, -9}, {9, 3, 9});
    // Pushed out to 0.1 - 0.26.
    end.x = -0.16f;
  }
  Node& body = Node::Create("body", &ground.root);
  auto& controller = body.Add<CharacterController>();
  controller.height = 1.8f;
  controller.center.y = 0.9f;
  controller.radius = 0.22f;
  controller.skinWidth = 0.04f;
  controller.stepOffset = 0.4f;
  controller.slopeLimit = 30;
  controller.stoppedBy = ~(1u << 10);
  for (int frame = 0; frame < 50; ++frame) controller.Move(way * 0.1f);
  const Vec3 at = body.WorldPos();
  INFO(at.x, " ", at.y, " ", at.z);
  CHECK(glm::distance(at, end) < 0.03f);

  controller.Move({0, -100, 0});  // no fall is too fast for the floor
  CHECK(body.WorldPos().y == doctest::Approx(at.y).epsilon(0.01));
}
