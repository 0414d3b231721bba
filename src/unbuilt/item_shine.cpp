// Stands in for src/fx/item_shine.h until it is built.
#include "fx/item_shine.h"

#include "kit/unbuilt.h"

void QelItemShine::Apply(Renderer&, uint32_t) { Unbuilt("QelItemShine::Apply"); }
void QelItemShine::Clear(Renderer&) { Unbuilt("QelItemShine::Clear"); }
