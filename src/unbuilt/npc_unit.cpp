// Stands in for src/world/units/npc_unit.h until it is built.
#include "world/units/npc_unit.h"

void QelNpcUnit::Update() {}
