// QelItemShine: the pulsing gold shine of reverse weapons and armour.
#pragma once
#include "kit/engine.h"

namespace engine {
class Renderer;
}

// The dresser calls these while the body's LookOverride is lifted.
namespace QelItemShine {

void Apply(Renderer& renderer, uint32_t itemId);  // clears it for items that don't shine
void Clear(Renderer& renderer);

}  // namespace QelItemShine
