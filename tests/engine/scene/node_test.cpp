/*
 * Writes down the callbacks of components as letters in one shared string and compares it after
 * each change to the node tree. Speakers add the letters, while an actor changes the tree from
 * inside one chosen callback. Calls to create, switch or destroy are heard at once, whereas starts
 * and updates wait for a frame. Taking the string empties it, so each check sees only what came
 * since the last one. Further cases cover searches, places in the world and routines tied to an
 * owner.
 */
#include "engine/scene/node.h"

#include <doctest/doctest.h>

#include "engine/base/log.h"
#include "support/frame.h"

using namespace engine;

namespace {

std::string heard;
std::string Take() { return std::exchange(heard, ""); }

// Each callback adds the word and a sign: + created, e enabled, s started, u update, l late
// update, d disabled, - destroyed.
struct Speaker : Component {
  std::string word = "a";
  void Created() { heard += word + "+"; }
  void Enabled() { heard += word + "e"; }
  void Started() { heard += word + "s"; }
  void Update() { heard += word + "u"; }
  void LateUpdate() { heard += word + "l"; }
  void Disabled() { heard += word + "d"; }
  void Destroyed() { heard += word + "-"; }
};

// Base makes the speaker's callbacks run as well, and first: an update is heard as "bu!", not as
// "!" alone.
struct Louder : Speaker {
  using Base = Speaker;
  void Update() { heard += "!"; }
};

// Does something once, in the callback that is asked for.
struct Actor : Component {
  Callback when = Callback::Count;
  std::function<void()> act;
  void Do(Callback now) {
    // The action is taken out before it runs, so it can't run a second time when it sets off the
    // same callback again.
    if (now == when) std::exchange(act, [] {})();
  }
  void Enabled() { Do(Callback::Enabled); }
  void Update() { Do(Callback::Update); }
  void Disabled() { Do(Callback::Disabled); }
  void Destroyed() { Do(Callback::Destroyed); }
};

struct Only : Component {  // there is one of it
  static inline Ref<Only> instance;
  void Created() {
    // The newcomer takes its whole node with it and returns before it could replace the instance.
    if (instance) return Destroy(node());
    instance = *this;
  }
};

template <int Order>
struct Ordered : Component {
  // The late order is the negative one, so the late updates run the other way round: 1123, then
  // 3211.
  static constexpr int kUpdateOrder = Order, kLateOrder = -Order;
  void Update() { heard += std::to_string(Order); }
  void LateUpdate() { heard += std::to_string(Order); }
};

// a is the parent of b and c; b has an actor before its speaker.
struct Family {
  Node &a = Add("a"), &b = Add("b", &a), &c = Add("c", &a);
  Actor& actor = *b.Get<Actor>();

  // The actor is added before the speaker, so its action is done before the node's own letter is
  // heard. The letters of the making are thrown away.
  static Node& Add(const char* name, Node* parent = nullptr) {
    Node& made = Node::Create(name, parent);
    made.Add<Actor>();
    made.Add<Speaker>().word = name;
    Take();
    return made;
  }
  ~Family() {
    Lifecycle::DestroyEverything();
    Take();
  }
  void In(Callback when, std::function<void()> act) {
    actor.when = when;
    actor.act = std::move(act);
  }
};

}  // namespace

TEST_CASE("callbacks come in their order") {
  Node& root = Node::Create("root");
  root.Add<Speaker>();
  CHECK(Take() == "a+ae");
  Frame();
  CHECK(Take() == "asaual");
  root.SetActive(false);
  // A component added to an inactive node isn't even created yet. Its word can still be set, and
  // all its callbacks come once the node is active.
  root.Add<Louder>().word = "b";
  Frame();
  CHECK(Take() == "ad");
  root.SetActive(true);
  Frame();
  CHECK(Take() == "aeb+bebsaubu!albl");
  Ref<Louder> louder = root.Get<Louder>();
  CHECK(root.Below<Speaker>() == root.Get<Speaker>());
  Destroy(root);
  // The whole tree is switched off first and only then destroyed, each time from the parent down.
  CHECK(Take() == "adbda-b-");
  CHECK_FALSE(louder);
  CHECK_THROWS_AS(louder->SetEnabled(false), MissingRef);
  Frame();
  CHECK(Take() == "");
}

TEST_CASE("classes run by their order numbers, not by age") {
  Node& node = Node::Create("n");
  node.Add<Ordered<3>>();
  node.Add<Ordered<1>>();
  node.Add<Ordered<2>>();
  node.Add<Ordered<1>>();
  Frame();
  CHECK(Take() == "11233211");
  Destroy(node);
}

TEST_CASE("callbacks may change the tree that is being switched or destroyed") {
  Family f;
  Node& outside = Node::Create("outside");
  SUBCASE("what is moved out before its turn survives") {
    // The order is a, b, c, so c leaves before it would have been switched off.
    f.In(Callback::Disabled, [&] { f.c.SetParent(&outside); });
    Destroy(f.a);
    CHECK(Take() == "adbda-b-");  // c never noticed
    CHECK(f.c.Active());
    Frame();
    CHECK(Take() == "cscucl");
  }
  SUBCASE("after it was switched off it is switched on again") {
    // By now c has heard its "d", so its new active parent switches it on; that comes before "b-"
    // because the actor stands before the speaker.
    f.In(Callback::Destroyed, [&] { f.c.SetParent(&outside); });
    Destroy(f.a);
    CHECK(Take() == "adbdcda-ceb-");
  }
  SUBCASE("once its own destruction has begun it stays") {
    int warnings = 0;
    LogListener listener([&](LogLevel, std::string_view) { ++warnings; });
    f.In(Callback::Destroyed, [&] { f.b.SetParent(&outside); });
    Destroy(f.a);
    CHECK(Take() == "adbdcda-b-c-");
    CHECK(warnings == 1);
    CHECK(outside.Children().empty());
  }
  SUBCASE("what is added under it dies with it") {
    f.In(Callback::Destroyed, [&] { Node::Create("late", &f.b).Add<Speaker>().word = "late"; });
    Destroy(f.a);
    CHECK(Take() == "adbdcda-b-c-");
    CHECK_FALSE(Node::FindActive("late"));
  }
  SUBCASE("a part of it may be destroyed first, and all of it twice") {
    // The inner call brings c's end forward, ahead of "b-". Destroying a again, from inside or
    // afterwards, adds nothing.
    f.In(Callback::Destroyed, [&] {
      Destroy(f.c);
      Destroy(f.a);
    });
    Destroy(f.a);
    Destroy(f.a);
    CHECK(Take() == "adbdcda-c-b-");
  }
  SUBCASE("a brother switched off meanwhile hears nothing") {
    f.a.SetActive(false);
    Take();
    f.In(Callback::Enabled, [&] { f.c.SetActive(false); });
    f.a.SetActive(true);
    CHECK(Take() == "aebe");
  }
  SUBCASE("copies, and destruction by an update") {
    // All speakers update before the actor does, hence "aubucu" first. The copy of c adds "a+ae",
    // then c ends with "cdc-". The copy of a takes b and the new copy under it along, but not the
    // dead c: three times "a+ae". The four copies then start and get a late update, but no update.
    f.In(Callback::Update, [&] {
      Copy(f.c, &f.b);
      Destroy(f.c);
      Copy(f.a, &outside);
    });
    Frame();
    // Copies have the words of their class. They start in this frame, in time for their late update.
    CHECK(Take() == "asbscsaubucua+aecdc-a+aea+aea+aeasasasasalblalalalal");
    CHECK(f.b.Children().size() == 1);
    CHECK(outside.Children()[0]->Children()[0]->Children().size() == 1);
  }
}

TEST_CASE("a second one of a kind destroys itself while it is being added") {
  Node &first = Node::Create("first"), &second = Node::Create("second");
  first.Add<Only>();
  Only& added = second.Add<Only>();
  CHECK_FALSE(added.Alive());  // dead, but a valid reference until the frame ends
  CHECK_FALSE(second.Alive());
  CHECK(Only::instance == first.Get<Only>());
  Destroy(first);
  Frame();
  CHECK_FALSE(Only::instance);
}

TEST_CASE("what is added to an object that was destroyed in this frame is gone with it") {
  Node &gone = Node::Create("gone"), &other = Node::Create("other");
  Destroy(gone);
  Take();
  CHECK_FALSE(gone.Add<Speaker>().Alive());
  CHECK_FALSE(Node::Create("late", &gone).Add<Speaker>().Alive());
  // A destroyed node takes no children, so this one stays a root and has to be destroyed by
  // itself.
  other.SetParent(&gone);
  CHECK_FALSE(other.Parent());
  Frame();
  CHECK(Take() == "");
  CHECK_FALSE(First<Speaker>());
  Destroy(other);
}

TEST_CASE("searches see what is there at the call") {
  Family f;
  f.a.SetActive(false);
  CHECK(f.a.Find("C", Case::Ignore) == &f.c);
  CHECK_FALSE(f.a.Find("C"));
  CHECK(f.a.Child("b") == &f.b);
  CHECK_FALSE(Node::FindActive("b"));
  CHECK_FALSE(f.a.Below<Speaker>(Inactive::No));
  CHECK(f.b.Above<Speaker>() == f.b.Get<Speaker>());
  // -1 means the last place, so b goes behind c.
  f.b.SetIndex(-1);
  CHECK(f.a.Below<Actor>()->node().Children()[0] == &f.c);
  int seen = 0;
  All<Speaker>([&](Speaker& s) {
    ++seen;
    if (&s.node() == &f.a) {
      // The search goes through what was there when it began, less what has died: a and b are
      // seen, c is gone before its turn and the new one comes too late.
      Destroy(f.c);
      Family::Add("new", &f.a);
    }
  });
  CHECK(seen == 2);
  CHECK(f.a.Children().size() == 2);
}

TEST_CASE("places follow the parent, or stay in the world when asked to") {
  Node &car = Node::Create("car"), &wheel = Node::Create("wheel", &car);
  car.SetPos({10, 0, 0});
  car.SetEuler({0, 90, 0});
  car.SetScale(Vec3(2));
  wheel.SetPos({0, 0, 1});
  auto near = [](Vec3 a, Vec3 b) { return glm::distance(a, b) < 1e-4f; };
  // The quarter turn points the car's z along x and the scale doubles it: (0, 0, 1) becomes (2, 0,
  // 0), plus the car's (10, 0, 0).
  CHECK(near(wheel.WorldPos(), {12, 0, 0}));
  CHECK(near(wheel.Forward(), {1, 0, 0}));
  car.SetActive(false);
  car.SetPos({0, 5, 0});
  CHECK(near(wheel.WorldPos(), {2, 5, 0}));
  wheel.SetParent(nullptr, Keep::World);
  CHECK(near(wheel.Pos(), {2, 5, 0}));
  CHECK(near(wheel.Scale(), Vec3(2)));
  // Without the request the numbers stay the same and are now read from the car, so the place in
  // the world changes.
  wheel.SetParent(&car);
  CHECK(near(wheel.Pos(), {2, 5, 0}));
  Lifecycle::DestroyEverything();
}

TEST_CASE("a wait may end its own routine, fail, or outlive its owner") {
  struct Owner : Component {
    int at = 0;
    Step StopsItself() {
      at = 1;
      // The comma stops all of the owner's routines first and then reports the wait as over. The
      // routine must not go on even so, which leaves the number at 2.
      co_await Until([this] { return at == 2 && (StopAll(*this), true); });
      at = 3;
    }
    Step Fails() {
      co_await Until([this] { return at == 2 ? throw std::runtime_error("no") : false; });
      at = 3;
    }
  };
  Node& node = Node::Create("n");
  auto& owner = node.Add<Owner>();
  Start(owner, owner.StopsItself());
  StepHandle fails = Start(owner, owner.Fails());
  owner.at = 2;
  Frame();
  CHECK(owner.at == 2);
  CHECK_FALSE(fails.Running());

  bool called = false;
  Destroy(owner);
  // The owner is dead but can still be named until the frame ends. A timer asked for on it never
  // rings.
  After(owner, 0, [&] { called = true; });
  Frame();
  Frame();
  CHECK_FALSE(called);
  Destroy(node);
  Frame();
}
