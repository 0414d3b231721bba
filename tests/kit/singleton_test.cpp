/*
 * Checks that a Singleton component exists once at a time: Ensure creates or returns it, a second
 * Add yields an empty Ref, and destroying its node frees the place.
 */
#include "kit/singleton.h"

#include <doctest/doctest.h>

#include "engine/scene/lifecycle.h"
#include "kit/engine.h"

namespace {
struct Voice : Component, Singleton<Voice> {
  int words = 0;
  void Created() { words = 1; }
};
}  // namespace

TEST_CASE("there is one of a kind") {
  Voice& first = Voice::Ensure();
  CHECK(first.words == 1);
  CHECK(&Voice::Ensure() == &first);
  Node& other = Node::Create("other");
  Ref<Voice> second = other.Add<Voice>();
  CHECK_FALSE(second);
  CHECK(Voice::Instance() == &first);
  Destroy(first.node());
  CHECK(Voice::Instance() == nullptr);

  Node& host = Node::Create("host");
  // Refusing the second Voice must not destroy the host.
  Voice::Ensure(&host);
  host.Add<Voice>();
  CHECK(host.Alive());
  CHECK(host.Components().size() == 1);
  Destroy(host);
  Lifecycle::FreeDestroyed();
}
