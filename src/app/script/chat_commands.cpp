// For the chat's scripts: `remove PMArea` leaves the client as a pack without that layout would.
#include "engine/scene/node.h"
#include "engine/script/script.h"
#include "engine/ui/input_field.h"
#include "kit/engine.h"

namespace {

void Remove(Script&, ScriptWords words) {
  const auto found = FindNodes(words[0].text);
  if (found.empty()) throw ScriptError("there is no such object");
  Destroy(*found.front());
}

const ScriptCommand kRemove("remove", "NAME", Remove);

// What stands in the field that has the focus.
const ScriptValue kTyped("typed", [] { return ui::Focused() ? ui::Focused()->Value() : "(no focus)"; });

}  // namespace
