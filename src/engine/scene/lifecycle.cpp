/*
 * Takes nodes and components from construction to release. Trees are built loose, without
 * callbacks, then linked into a scene, entered in the live lists of their classes and brought up
 * to date by Refresh, which compares a component's state with what it was last told. Refresh also
 * fills the per-class lists that the update passes walk. Destruction makes the last calls and
 * moves the objects to a shared list; FreeDestroyed has to come after the passes, since the class
 * lists may hold pointers to dead components until then.
 */
#include "engine/scene/lifecycle.h"

#include "engine/base/log.h"
#include "engine/scene/class_registry.h"
#include "engine/scene/scene_store.h"
#include "engine/scene/step.h"

namespace engine {

namespace {

std::vector<Ref<Component>> notStarted;          // running, their started callback still due
std::vector<std::unique_ptr<Object>> destroyed;  // freed when the frame ends

// Callbacks below a node in tree order, parents first.
void Collect(Node& node, std::vector<Component*>& into) {
  into.insert(into.end(), node.Components().begin(), node.Components().end());
  for (Node* child : node.Children()) Collect(*child, into);
}

}  // namespace

void Lifecycle::Call(Component& c, Callback callback, bool flag) {
  // The list has the base's calls first. Each has its own try, so a base callback that throws is
  // logged and the derived one still runs.
  for (auto call : c._class->calls[size_t(callback)]) {
    try {
      call(c, flag);
    } catch (const std::exception& e) {
      constexpr const char* kNames[] = {"Created",    "Enabled",   "Disabled", "Started",   "Update",
                                        "LateUpdate", "Destroyed", "AppQuit",  "AppPaused", "AppFocus"};
      LogError("{}.{}: {}", c._class->name, kNames[size_t(callback)], e.what());
    }
    // A dying component only ends the Created calls: Disabled and Destroyed are made with _dying
    // already set and must get through their whole list.
    if (!c.Alive() || (c._dying && callback == Callback::Created)) return;  // it destroyed itself
  }
}

// Compares the component's present state with what it was last told, and tells it the difference.
void Lifecycle::Refresh(Component& c) {
  if (!c.Alive()) return;
  auto active = [&] { return c._node->_active && !c._dying; };
  if (active() && !c._created) {
    c._created = true;
    Call(c, Callback::Created);
    if (!c.Alive()) return;
  }
  // Asked anew, because Created may have disabled the component, deactivated its node or begun its
  // destruction.
  bool run = active() && c._enabled;
  if (run == c._running) return;
  // Set before the callbacks, so a Refresh from inside one sees the new state and doesn't tell it
  // twice.
  c._running = run;
  if (!run) return Call(c, Callback::Disabled);
  auto* type = const_cast<ComponentClass*>(c._class);
  if (!type->calls[size_t(Callback::Update)].empty()) {
    type->updating.push_back(&c);
    type->unsorted = true;
  }
  if (!type->calls[size_t(Callback::LateUpdate)].empty()) {
    type->updatingLate.push_back(&c);
    type->unsortedLate = true;
  }
  // One switched off and on again before its Started gets a second entry, which RunStarted skips.
  if (!c._started && !type->calls[size_t(Callback::Started)].empty()) notStarted.push_back(c);
  Call(c, Callback::Enabled);
}

void Lifecycle::SetActiveBelow(Node& node, bool parentActive, std::vector<Component*>& changed) {
  bool active = node._activeSelf && parentActive;
  // Nothing below can change if this node doesn't. A child with _activeSelf false therefore stays
  // out of `changed` with its whole subtree when its parent is switched on.
  if (active == node._active) return;
  node._active = active;
  changed.insert(changed.end(), node._components.begin(), node._components.end());
  for (Node* child : node._children) SetActiveBelow(*child, active, changed);
}

// After a change of activity, parent or scene: the components are listed first, since callbacks may change the tree.
void Lifecycle::RefreshBelow(Node& node) {
  std::vector<Component*> changed;
  // A root counts as having an active parent if it stands in a scene, so loose and dying trees
  // come out inactive.
  SetActiveBelow(node, !node._dying && (node._parent ? node._parent->_active : node._scene != 0), changed);
  if (!node._active)
    for (Component* c : changed) Steps::EndOf(*c, false);
  // Plain pointers do here: a component destroyed by an earlier callback is buried, not yet freed,
  // and Refresh passes over it.
  for (Component* c : changed) Refresh(*c);
}

Node& Lifecycle::MakeLoose(std::string_view name, Node* parent) {
  Node& made = *new Node(name);
  if (parent) Link(made, parent);
  return made;
}

Component& Lifecycle::AddLoose(Node& node, const ComponentClass& type) {
  if (!type.make) throw std::logic_error(type.name + " can't be added");
  for (auto* need : type.needs)
    if (!detail::FindOn(node, *need)) AddLoose(node, *need);
  // The constructor of Component takes its node from here. The former value is put back, also
  // after a throw, since a constructor may itself add components to another node.
  Node* outer = std::exchange(_constructing, &node);
  Component* made = nullptr;
  try {
    made = type.make();
  } catch (...) {
    _constructing = outer;
    throw;
  }
  _constructing = outer;
  made->_class = &type;
  node._components.push_back(made);
  return *made;
}

void Lifecycle::Join(Component& c) {
  // Entered for each base as well, which is how All and First find derived components through a
  // base class.
  for (auto* type = const_cast<ComponentClass*>(c._class); type; type = const_cast<ComponentClass*>(type->base))
    type->live.push_back(&c);
}

void Lifecycle::JoinBelow(Node& node) {
  for (Component* c : node._components) Join(*c);
  for (Node* child : node._children) JoinBelow(*child);
}

void Lifecycle::Link(Node& node, Node* parent, int scene) {
  node._parent = parent;
  // Only a root carries a scene number, a child has 0. A root linked with scene 0 goes to the
  // active scene.
  node._scene = parent ? 0 : scene ? scene : SceneStore::Get().active;
  auto& siblings = parent ? parent->_children : SceneStore::Get().RootsOf(node);
  siblings.push_back(&node);
  // Takes the mark from the new parent in both directions: what moves into a dying tree dies with
  // it, and what a callback moves out of one is cleared and survives.
  MarkDying(node, parent && parent->_dying);
  node._stale = false;
  node.Moved();
}

void Lifecycle::Unlink(Node& node) {
  if (node._parent)
    std::erase(node._parent->_children, &node);
  else if (node._scene)
    std::erase(SceneStore::Get().RootsOf(node), &node);
  node._parent = nullptr;
  node._scene = 0;
}

// A tree whose root stands in no scene is still being built, or a template's source.
bool Lifecycle::InScene(const Node& node) {
  const Node* root = &node;
  while (root->_parent) root = root->_parent;
  // A tree being destroyed is already unlinked and has scene 0, but still counts, so that what
  // callbacks add to it joins the live lists.
  return root->_scene || root->_dying;
}

void Lifecycle::Attach(Node& loose, Node* parent) {
  Link(loose, parent);
  if (parent && !parent->Alive()) return Bury(loose);  // destroyed earlier in this frame: what comes to it goes with it
  if (!InScene(loose)) return;
  JoinBelow(loose);
  RefreshBelow(loose);
}

void Lifecycle::Attach(std::span<Node* const> loose, int scene) {
  std::vector<Ref<Node>> roots;
  // Every root is linked and joined before the first callback, so a callback in one tree can
  // already find components of the others. The Refs cover roots that an earlier callback destroys.
  for (Node* node : loose) {
    Link(*node, nullptr, scene);
    JoinBelow(*node);
    roots.push_back(*node);
  }
  for (auto& root : roots)
    if (root) RefreshBelow(*root);
}

// Deletes at once and without callbacks. The tree must not have joined the live lists, since
// nothing here takes its components out of them.
void Lifecycle::Discard(Node& loose) {
  Unlink(loose);
  Free(loose);
}

void Lifecycle::Free(Node& loose) {
  for (Node* child : loose._children) Free(*child);
  for (Component* c : loose._components) delete c;
  delete &loose;
}

Component& detail::AddComponent(Node& node, const ComponentClass& type) {
  size_t before = node.Components().size();
  Component& made = Lifecycle::AddLoose(node, type);
  std::vector<Ref<Component>> added;  // what it needs came first
  // With 2 components before and one missing need, the node now has 4: index 2 is the needed one,
  // index 3 the one asked for, and they are told in that order.
  for (size_t i = before; i < node.Components().size(); ++i) added.push_back(*node.Components()[i]);
  Lifecycle::Tell(added);
  return made;
}

void Lifecycle::Tell(std::span<const Ref<Component>> added) {
  // All join before any is refreshed, so callbacks find the whole group. One added to a dead node
  // is buried instead and gets no callback.
  for (auto& c : added) {
    if (!c->node().Alive())
      Bury(*c);
    else if (InScene(c->node()))
      Join(*c);
  }
  for (auto& c : added)
    if (c) Refresh(*c);
}

void Lifecycle::MarkDying(Node& node, bool dying) {
  node._dying = dying;
  for (Node* child : node._children) MarkDying(*child, dying);
}

// Disabled for all that run, then destroyed for all that were created, the subtree whole but without a parent. What
// callbacks move out before its turn survives, what they add dies too.
void Lifecycle::DestroyNode(Node& node) {
  // A dying node without a parent is the root of a destruction already running. A child inside
  // such a tree gets past this, is unlinked and finishes its own destruction first.
  if (node._dying && !node._parent) return;
  Unlink(node);
  MarkDying(node, true);
  std::vector<Component*> all;
  Collect(node, all);
  for (Component* c : all) Steps::EndOf(*c, true);
  // The nodes are marked dying, so this makes them inactive and sends Disabled through the whole
  // tree before the first Destroyed.
  RefreshBelow(node);
  // Callbacks may add components or nodes, so the tree is collected again until a pass finds
  // nothing new.
  for (bool more = true; more;) {
    more = false;
    all.clear();
    Collect(node, all);
    for (Component* c : all) {
      // Skips what had its turn, what a callback destroyed by itself, and what was moved out to a
      // node that isn't dying.
      if (c->_dying || !c->Alive() || !c->_node->_dying) continue;
      c->_dying = more = true;
      c->_node->_destroyedBegan = true;
      if (c->_running) {
        c->_running = false;
        Call(*c, Callback::Disabled);
      }
      // A component whose node was never active has had no Created, and so gets no Destroyed
      // either.
      if (c->_created) Call(*c, Callback::Destroyed);
    }
  }
  if (node._dying) Bury(node);  // else a callback moved the object itself out
}

void Lifecycle::Bury(Node& node) {
  for (Node* child : node._children) Bury(*child);
  for (Component* c : node._components) Bury(*c);
  node.Forget();
  destroyed.emplace_back(&node);
}

void Lifecycle::Bury(Component& c) {
  c.Forget();
  destroyed.emplace_back(&c);
  // Join entered it in the live list of each of these classes, so each needs the sweep in
  // FreeDestroyed.
  for (auto* type = const_cast<ComponentClass*>(c._class); type; type = const_cast<ComponentClass*>(type->base))
    type->anyDead = true;
}

void Lifecycle::DestroyComponent(Component& c) {
  if (c._dying) return;
  Steps::EndOf(c, true);
  // Set before the callbacks, so that destroying the component again from one of them returns at
  // once.
  c._dying = true;
  if (c._running) {
    c._running = false;
    Call(c, Callback::Disabled);
  }
  if (c._created) Call(c, Callback::Destroyed);
  if (!c.Alive()) return;  // a callback destroyed the whole object
  std::erase(c._node->_components, &c);
  Bury(c);
}

void Destroy(Object& object) {
  if (!object.Alive()) return;
  if (auto* node = dynamic_cast<Node*>(&object))
    Lifecycle::DestroyNode(*node);
  else
    Lifecycle::DestroyComponent(static_cast<Component&>(object));
}

void Lifecycle::RunStarted() {
  // Goes by index, because a Started callback can set further components running, and push_back
  // may move the vector's memory.
  for (size_t i = 0; i < notStarted.size(); ++i) {  // grows while it runs
    auto c = notStarted[i].get();
    if (!c || !c->_running || c->_started) continue;  // one that was switched off comes again when it runs
    c->_started = true;
    Call(*c, Callback::Started);
  }
  notStarted.clear();
}

// One callback of every running component: classes by ascending order number, within a class in creation order.
void Lifecycle::RunAll(Callback callback, int ComponentClass::*order, std::vector<Component*> ComponentClass::*list,
                       bool ComponentClass::*unsorted, int64_t ComponentClass::*time) {
  static std::vector<ComponentClass*>
      classes;  // kept for its memory; both passes are on the main thread and never nest
  classes.clear();
  for (ComponentClass* c : AllClasses()) {
    c->*time = 0;
    if (!(c->*list).empty()) classes.push_back(c);
  }
  // Stable, so classes with equal numbers keep the order in which they became known: A, B, C with
  // 0, -10, 0 run as B, A, C.
  std::ranges::stable_sort(classes, {}, order);
  // What joins during the pass waits for the next frame.
  static std::vector<size_t> counts;
  counts.clear();
  for (ComponentClass* c : classes) {
    auto& all = c->*list;
    if (std::exchange(c->*unsorted, false)) {
      // Switching a component off and on before the sweep enters it twice. Sorting brings equal
      // ids together for unique: 7, 3, 7 becomes 3, 7.
      std::ranges::sort(all, {}, &Object::Id);
      all.erase(std::unique(all.begin(), all.end()), all.end());
    }
    counts.push_back(all.size());
  }
  auto begin = std::chrono::steady_clock::now();
  for (size_t k = 0; k < classes.size(); ++k) {
    ComponentClass& type = *classes[k];
    const std::span calls(type.calls[size_t(callback)]);
    const auto& all = type.*list;  // grows while it runs
    bool left = false;
    for (size_t i = 0, count = counts[k]; i < count; ++i) {
      Component* c = all[i];
      // The try spans all calls of one component: if the base's throws, its own is skipped for
      // this frame, and the next component goes on.
      try {
        for (auto call : calls)
          if (c->_running) call(*c, false);
      } catch (const std::exception& e) {
        LogError("{}.{}: {}", type.name, callback == Callback::Update ? "Update" : "LateUpdate", e.what());
      }
      left |= !c->_running;
    }
    // Erased only after the loop, since erasing inside it would shift the entries under the index
    // and the count.
    if (left) std::erase_if(type.*list, [](Component* c) { return !c->_running; });
    const auto end = std::chrono::steady_clock::now();
    // The end of one class is the beginning of the next, so one clock reading per class is enough.
    type.*time = std::chrono::nanoseconds(end - std::exchange(begin, end)).count();
  }
}

void Lifecycle::RunUpdates() {
  RunAll(Callback::Update, &ComponentClass::updateOrder, &ComponentClass::updating, &ComponentClass::unsorted,
         &ComponentClass::updateNs);
}

void Lifecycle::RunLateUpdates() {
  RunAll(Callback::LateUpdate, &ComponentClass::lateOrder, &ComponentClass::updatingLate, &ComponentClass::unsortedLate,
         &ComponentClass::lateNs);
}

void Lifecycle::FreeDestroyed() {
  for (ComponentClass* type : AllClasses())
    if (std::exchange(type->anyDead, false)) {
      // The lists are swept before anything is freed, since the test still reads the dead
      // components.
      std::erase_if(type->live, [](Component* c) { return !c->Alive(); });
      std::erase_if(type->updating, [](Component* c) { return !c->Alive(); });
      std::erase_if(type->updatingLate, [](Component* c) { return !c->Alive(); });
    }
  // Emptied through a local, so that a destructor which destroys more objects fills a fresh list,
  // not the one being cleared; those wait for the next call.
  auto dead = std::exchange(destroyed, {});
  dead.clear();
}

void Lifecycle::TellAll(Callback callback, bool flag) {
  std::vector<Ref<Component>> all;
  for (ComponentClass* type : AllClasses())
    if (!type->calls[size_t(callback)].empty())
      for (Component* c : type->live)
        if (c->_class == type && c->Listed() && c->_created) all.push_back(*c);
  for (auto& c : all)
    if (c) Call(*c, callback, flag);
}

void Lifecycle::DestroyEverything() {
  SceneStore::Get().GiveUpChanges();
  // Destroyed callbacks may create new roots, so this repeats until a pass finds none alive.
  for (bool more = true; more;) {
    more = false;
    std::vector<Ref<Node>> roots;
    for (auto& scene : SceneStore::Get().scenes) roots.insert(roots.end(), scene.roots.begin(), scene.roots.end());
    for (auto& root : roots)
      if (root) {
        Destroy(*root);
        more = true;
      }
  }
  Steps::StopEverything();
  FreeDestroyed();
}

}  // namespace engine
