// Client code writes the engine's names bare. Include this beside the engine headers that you use.
#pragma once

namespace engine {}
using namespace engine;  // here and nowhere else
