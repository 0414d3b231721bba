// Stands in for src/world/units until it is built.
#include "kit/unbuilt.h"
#include "world/units/buff_runtime.h"
#include "world/units/user_world.h"

void QelBuffRuntime::ClearPending() { Unbuilt("QelBuffRuntime::ClearPending"); }
void QelUserWorld::HandleTag(int16_t, const std::string&, uint8_t, uint8_t, uint8_t, uint8_t) { Unbuilt("QelUserWorld::HandleTag"); }
