// Component: behaviour and data on a Node.
//
//   class Spinner : public Component {
//    public:
//     float speed = 90;
//     void Update() { node().SetEuler({0, speed * float(Clock::Game()), 0}); }
//     static void Fields(FieldList& f) { f("speed", &Spinner::speed); }   // what files can carry and copies take along
//   };
//
// A class has any of these, public and without arguments; found at compile time, so one it lacks costs nothing:
//   Created Enabled Disabled Started Update LateUpdate Destroyed AppQuit, AppPaused(bool) AppFocus(bool)
//   static constexpr int kUpdateOrder, kLateOrder;   lower runs first, 0 when absent
//   using Needs = UiRect;                            added before it when the object has none
//   using Base = CodeWindow;                         a class that derives from another component class names it:
//                                                    callbacks and fields of the base run first, then its own
#pragma once
#include "engine/scene/ref.h"

namespace engine {

class Node;
class FieldList;
struct ComponentClass;  // what the engine knows of a class (component_class.h)

class Component : public Object {
 public:
  Node& node() const { return *_node; }  // valid in constructors and member initialisers too
  void SetEnabled(bool);
  bool IsEnabled() const { return _enabled; }
  bool Running() const { return _running; }  // created, enabled and its object active
  const ComponentClass& Class() const { return *_class; }
  bool Listed() const;  // searches find it: alive, in a scene, and not being destroyed

 protected:
  Component();

 private:
  friend class Lifecycle;
  friend class Node;
  friend class Steps;
  Node* _node;
  const ComponentClass* _class = nullptr;
  bool _enabled = true, _running = false, _created = false, _started = false, _dying = false;
  bool _hasSteps = false;  // it has started a routine or a timer at some time
};

// Makes classes known to files by name. Each subsystem has one function that calls it, and main calls them all.
template <class... T>
void Register();

// f(T&) for every live component of the class and of those derived from it, in creation order. f may create and
// destroy.
template <class T, class F>
void All(F f);
template <class T>
Ref<T> First();

}  // namespace engine

#include "engine/scene/component_class.h"
