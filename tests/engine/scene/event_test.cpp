/*
 * Checks who is called by an event, and in which order, while its handlers change it. Each
 * listener adds its own mark to one shared string, which is taken and compared after every call.
 */
#include "engine/scene/event.h"

#include <doctest/doctest.h>

#include "engine/scene/lifecycle.h"

using namespace engine;

TEST_CASE("an event calls those who listen now, in the order in which they came") {
  struct Listener : Component {
    std::string* heard = nullptr;
    void OnWord(const std::string& word) { *heard += "m" + word; }
    void OnAny() { *heard += "n"; }
  };
  Node& node = Node::Create("n");
  Listener &a = node.Add<Listener>(), &b = node.Add<Listener>();
  std::string heard;
  a.heard = b.heard = &heard;
  auto take = [&] { return std::exchange(heard, ""); };

  // It is held by pointer so that a handler can free it in the middle of a call.
  auto event = std::make_unique<Event<const std::string&>>();
  CHECK_FALSE(event->Any());
  event->Set(a, [&](const std::string& word) { heard += "a" + word; });
  event->Add(b, &Listener::OnWord);
  event->Add(b, &Listener::OnAny);
  Token token = event->Listen([&] { heard += "t"; });
  (*event)("1");
  CHECK(take() == "a1m1nt");

  // A handler may replace itself (its place stays), drop others, destroy owners, give tokens up and free the event.
  event->Set(a, [&](const std::string& word) {
    heard += "A" + word;
    event->Set(a, [&] { heard += "x"; });
    event->Drop(b);
    token.Reset();
  });
  (*event)("2");
  // Whoever gave up a token falls silent at once: the "t" is missing.
  CHECK(take() == "A2m2n");  // those dropped meanwhile still hear it
  (*event)("3");
  CHECK(take() == "x");
  event->Set(a, [&] {
    heard += "y";
    Destroy(b);
    event.reset();
  });
  event->Add(b, &Listener::OnAny);
  (*event)("4");
  // The destroyed owner is not called any more, even though its handler was still to come.
  CHECK(take() == "y");
  Lifecycle::DestroyEverything();
}
