// For elements that an exported layout may lack: what is missing is passed over, so that steps can be chained.
//
//   SetActive(FindNamed(FindNamed(panel, "Logs"), "Full"), false);
//   _name = FindNamed<Text>(root, "TextName");
#pragma once
#include "engine/scene/node.h"
#include "engine/ui/text.h"
#include "kit/engine.h"

// Its own component, or the first one below it.
template <class T>
Ref<T> PartOf(const Ref<Node>& element) {
  return element ? element->Get<T>() : nullptr;
}
template <class T>
Ref<T> PartBelow(const Ref<Node>& element) {
  return element ? element->Below<T>() : nullptr;
}

// The first object of that name, in any case of letters.
inline Ref<Node> FindNamed(const Node& root, std::string_view name) { return root.Find(name, Case::Ignore); }
inline Ref<Node> FindNamed(const Ref<Node>& root, std::string_view name) {
  return root ? FindNamed(*root, name) : nullptr;
}

// Its component. Unlike FindElement, this does not go on to a second object of the same name.
template <class T, class Root>
Ref<T> FindNamed(const Root& root, std::string_view name) {
  return PartOf<T>(FindNamed(root, name));
}

inline void SetActive(const Ref<Node>& element, bool active) {
  if (element) element->SetActive(active);
}
inline void SetText(const Ref<Text>& label, std::string_view text) {
  if (label) label->Set(text);
}

// Empties a list of elements, of which some may be gone already.
inline void DestroyAll(std::vector<Ref<Node>>& elements) {
  for (const Ref<Node>& element : std::exchange(elements, {}))
    if (element) Destroy(*element);
}
