#pragma once
#include "engine/base/math.h"
#include "engine/scene/node.h"
#include "kit/engine.h"

namespace QelUiPanel {
void AddBorder(Node& panel, Color color, float thickness);  // half of it lies outside
}
