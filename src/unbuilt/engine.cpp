// Stands in for src/engine until it is built.
#include "engine/component.h"
#include "engine/scenes.h"
#include "kit/unbuilt.h"

namespace engine {

void Scenes::Keep(Node&) { Unbuilt("Scenes::Keep"); }

}  // namespace engine
