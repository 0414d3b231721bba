// Walks over a node and all that is below it, depth first. They include inactive nodes, and work on a template's source
// too.
//
//   EachBelow(body, [&](Node& node) { names.push_back(node.Name()); });
//   Node* wings = FirstBelow(body, [](const Node& node) { return node.Name().starts_with("Wing_"); });
#pragma once
#include "engine/scene/node.h"

template <class Visit>
void EachBelow(engine::Node& root, Visit&& visit) {
  visit(root);
  for (engine::Node* child : root.Children()) EachBelow(*child, visit);
}

template <class Test>
engine::Node* FirstBelow(engine::Node& root, Test&& test) {
  if (test(root)) return &root;
  for (engine::Node* child : root.Children())
    if (engine::Node* found = FirstBelow(*child, test)) return found;
  return nullptr;
}
