// Fits the renderers of a map to the device.
#pragma once
#include "engine/render/camera.h"
#include "kit/engine.h"

namespace QelMapVisualPolish {
void Apply(Node& mapRoot, Ref<Light> sun, bool mobileBudget);
}
