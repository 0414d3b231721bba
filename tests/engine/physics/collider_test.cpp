#include "engine/physics/collider.h"

#include <doctest/doctest.h>

#include "engine/scene/node.h"

using namespace engine;

namespace {
bool MetAt(Vec3 place, ColliderFilter filter = {}) { return !Overlap({place - 0.1f, place + 0.1f}, filter).empty(); }
}  // namespace

TEST_CASE("a box meets the shape, not the room around it") {
  Node& node = Node::Create("shape");
  node.SetPos({10, 0, 0});
  node.SetScale(Vec3(2));
  Vec3 on, beside;  // both within its bounds
  SUBCASE("a beam, turned") {
    node.Add<BoxCollider>().size = {0.2f, 0.2f, 4};
    node.SetRot(Yaw(45));
    on = {12, 0, 2};
    beside = {12, 0, -2};
  }
  SUBCASE("a capsule that leans") {
    node.Add<CapsuleCollider>().height = 4;
    node.SetEuler({45, 0, 0});
    on = {10.9f, 1.5f, 1.5f};
    beside = {10, 1.5f, -0.5f};
  }
  SUBCASE("a mesh is hollow") {
    node.Add<MeshCollider>().mesh = Mesh::Cube();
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
