// Stands in for src/world/units/buff_runtime.h until it is built.
#include "world/units/buff_runtime.h"

#include "kit/unbuilt.h"

// Must return a value, so it passes false to Unbuilt along with its name; the others pass the name
// alone. Parameters stay unnamed because nothing here reads them.
bool QelBuffRuntime::IsTrackableBuff(const QelSkillRow&) { return Unbuilt("QelBuffRuntime::IsTrackableBuff", false); }
void QelBuffRuntime::ApplyType4OrQueue(const QelSkillRow&, float) { Unbuilt("QelBuffRuntime::ApplyType4OrQueue"); }
void QelBuffRuntime::ClearPending() { Unbuilt("QelBuffRuntime::ClearPending"); }
void QelBuffRuntime::CancelSkill(uint32_t, By) { Unbuilt("QelBuffRuntime::CancelSkill"); }
void QelBuffRuntime::Extend(uint32_t) { Unbuilt("QelBuffRuntime::Extend"); }
void QelBuffRuntime::ExpireWire(uint8_t) { Unbuilt("QelBuffRuntime::ExpireWire"); }
