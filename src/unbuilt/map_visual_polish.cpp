// Stands in for src/world/map_visual_polish.h until it is built.
#include "world/map_visual_polish.h"

#include "kit/unbuilt.h"

void QelMapVisualPolish::Apply(Node&, Ref<Light>, bool) { Unbuilt("QelMapVisualPolish::Apply"); }
