/*
 * Keeps pointers to the known component classes in the order of their adding and finds one by its
 * full or short name.
 */
#include "engine/scene/class_registry.h"

#include "engine/base/text.h"

namespace engine {

namespace {

std::vector<ComponentClass*>& Classes() {
  static auto& classes = *new std::vector<ComponentClass*>;
  return classes;
}

}  // namespace

void AddClass(ComponentClass& known) { Classes().push_back(&known); }

std::span<ComponentClass* const> AllClasses() { return Classes(); }

ComponentClass* FindClass(std::string_view name) {
  static auto& known = *new TextMap<ComponentClass*>;
  if (auto found = known.find(name); found != known.end()) return found->second;
  // A miss isn't remembered, so a class added later can still be found; the first one added wins a
  // shared short name.
  for (ComponentClass* c : Classes()) {
    std::string_view full = c->name;
    // In "QelKeepAwake.Host" the dot is at 12, so "Host" matches from 13; without a dot, npos + 1
    // wraps to 0 and the full name is compared again.
    if (full == name || full.substr(full.rfind('.') + 1) == name) return known[std::string(name)] = c;
  }
  return nullptr;
}

}  // namespace engine
