// For elements that an exported layout may lack: what is missing is passed over, so that steps can be chained.
//
//   SetActive(FindNamed(FindNamed(panel, "Logs"), "Full"), false);
//   _name = FindNamed<Text>(root, "TextName");
#pragma once
#include "engine/scene/node.h"
#include "kit/engine.h"

// The first object of that name, in any case of letters.
inline Ref<Node> FindNamed(const Node& root, std::string_view name) { return root.Find(name, Case::Ignore); }
inline Ref<Node> FindNamed(const Ref<Node>& root, std::string_view name) {
  return root ? FindNamed(*root, name) : nullptr;
}

// Its component. Unlike FindElement, this does not go on to a second object of the same name.
template <class T, class Root>
Ref<T> FindNamed(const Root& root, std::string_view name) {
  const Ref<Node> found = FindNamed(root, name);
  return found ? found->Get<T>() : nullptr;
}

inline void SetActive(const Ref<Node>& element, bool active) {
  if (element) element->SetActive(active);
}
