// Stands in for src/engine until it is built.
#include "engine/scenes.h"
#include "kit/unbuilt.h"

void engine::Scenes::Keep(Node&) { Unbuilt("Scenes::Keep"); }
