// Stands in for src/world/units/npc_special.h until it is built.
#include "world/units/npc_special.h"

#include "kit/unbuilt.h"

bool QelNpcSpecial::IsNonInteractive(std::string_view) { return Unbuilt("QelNpcSpecial::IsNonInteractive", false); }
