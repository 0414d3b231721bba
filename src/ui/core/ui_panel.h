#pragma once
#include "engine/math.h"
#include "engine/node.h"
#include "kit/engine.h"

namespace QelUiPanel {
void AddBorder(Node& panel, Color color, float thickness);  // half of it lies outside
}
