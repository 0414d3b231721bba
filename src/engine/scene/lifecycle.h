// The order of callbacks: who is told what, and when. Used by the loop, the template reader and the tests.
#pragma once
#include "engine/scene/node.h"

namespace engine {

class Lifecycle {
 public:
  // A tree under construction, or a template's source: nothing in it runs or is found until it is attached.
  static Node& MakeLoose(std::string_view name, Node* parent = nullptr);
  static Component& AddLoose(Node&, const ComponentClass&);
  static Node& CopyLoose(Node& source, Node* parent = nullptr);
  static void Attach(Node& loose, Node* parent);  // no parent: a root of the active scene
  // As roots of that scene, all of them before the first callback.
  static void Attach(std::span<Node* const> loose, int scene);
  static void Discard(Node& loose);                         // frees a tree that was never attached
  static void Tell(std::span<const Ref<Component>> added);  // components that came to a finished object
  static void RefreshBelow(Node&);                          // tells its components what changed above them

  // The loop's steps.
  static void RunStarted();
  static void RunUpdates();
  static void RunLateUpdates();
  static void FreeDestroyed();
  static void TellAll(Callback, bool flag = false);  // AppPaused, AppFocus, AppQuit
  static void DestroyEverything();

 private:
  friend class Node;
  friend class Component;
  friend void Destroy(Object&);
  friend struct SceneStore;
  static inline Node* _constructing = nullptr;  // whose component's constructor runs
  static void Call(Component&, Callback, bool flag = false);
  static void Refresh(Component&);
  static void SetActiveBelow(Node&, bool parentActive, std::vector<Component*>& changed);
  static void Join(Component&);
  static void JoinBelow(Node&);
  static bool InScene(const Node&);
  static void DestroyNode(Node&);
  static void Free(Node& loose);
  static void Bury(Node&);
  static void Bury(Component&);
  static void RunAll(Callback, int ComponentClass::*order, std::vector<Component*> ComponentClass::*list,
                     bool ComponentClass::*unsorted, int64_t ComponentClass::*time);
  static void DestroyComponent(Component&);
  static void MarkDying(Node&, bool dying);
  static void Unlink(Node&);
  static void Link(Node&, Node* parent, int scene = 0);  // no scene: the active one
};

}  // namespace engine
