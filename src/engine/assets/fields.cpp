/*
 * Runs a stored action by looking up its name in the tables of the target's components; the first
 * match is called.
 */
#include "engine/assets/fields.h"

#include "engine/base/log.h"
#include "engine/scene/node.h"

namespace engine {

void StoredCall::Fields(FieldList& f) { f("at", &StoredCall::at)("call", &StoredCall::call)("arg", &StoredCall::arg); }

void StoredCall::Run() const {
  if (!at) return LogWarning("[Scene] the object for \"{}\" is gone", call);
  // SetActive belongs to the node, so no table needs it; without a bool it is searched like other
  // names.
  if (auto* active = std::get_if<bool>(&arg); active && call == "SetActive") return at->SetActive(*active);
  for (Component* c : at->Components()) {
    if (!c->Class().fields) continue;
    for (auto& [name, run] : c->Class().fields().calls)
      if (call == name) return run(*c, arg);
  }
  LogWarning("[Scene] \"{}\" has no \"{}\"", at->Name(), call);
}

}  // namespace engine
