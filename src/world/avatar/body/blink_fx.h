#pragma once

// Characters that can't be touched for a while blink.
namespace QelBlinkFx {
void ApplyLocal(uint32_t value);  // the own character
}
