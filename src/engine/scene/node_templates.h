// Definitions of the templates that node.h declares.
#pragma once
#include "engine/scene/node.h"

namespace engine {

namespace detail {
Component& AddComponent(Node&, const ComponentClass&);
// The first component of the class on an object, or none.
inline Component* FindOn(const Node& node, const ComponentClass& wanted) {
  // With several matches the order of the component list decides.
  for (Component* c : node.Components())
    if (c->Class().Is(wanted)) return c;
  return nullptr;
}
Component* FindBelow(const Node&, const ComponentClass&, Inactive);
void Collect(Node&, const ComponentClass&, Inactive, std::vector<Ref<Component>>&);
}  // namespace detail

template <class T>
T& Node::Add() {
  return static_cast<T&>(detail::AddComponent(*this, ClassOf<T>()));
}

template <class T>
T& Node::Need() {
  Component* found = detail::FindOn(*this, ClassOf<T>());
  return found ? static_cast<T&>(*found) : Add<T>();
}

template <class T>
Ref<T> Node::Get() const {
  // Casting a null pointer keeps it null, so a missing component becomes an empty Ref.
  return static_cast<T*>(detail::FindOn(*this, ClassOf<T>()));
}

template <class T>
Ref<T> Node::Above(Inactive inactive) const {
  // With Inactive::No an inactive node is passed over but the climb goes on, since a parent above
  // it may be active.
  for (const Node* n = this; n; n = n->Parent())
    if (inactive == Inactive::Yes || n->Active())
      if (Component* found = detail::FindOn(*n, ClassOf<T>())) return static_cast<T*>(found);
  return nullptr;
}

template <class T>
Ref<T> Node::Below(Inactive inactive) const {
  return static_cast<T*>(detail::FindBelow(*this, ClassOf<T>(), inactive));
}

template <class T, class F>
void Node::Each(F f, Inactive inactive) {
  // The list is complete before the first call of f, so components that f adds aren't visited, and
  // those it destroys read as none and are skipped below.
  std::vector<Ref<Component>> found;
  detail::Collect(*this, ClassOf<T>(), inactive, found);
  for (auto& c : found)
    if (c) f(static_cast<T&>(*c));
}

}  // namespace engine
