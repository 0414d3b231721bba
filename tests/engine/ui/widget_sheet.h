// Everything the interface can show, on one canvas of 1920 x 1080 units. Good for a look, and as an example.
#pragma once
#include "engine/scene/node.h"

namespace engine {

Node& MakeWidgetSheet();

}  // namespace engine
