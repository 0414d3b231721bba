// Stands in for src/world/units/combat_sync.h until it is built.
#include "world/units/combat_sync.h"

#include "kit/unbuilt.h"

void QelCombatSync::HandleAttack(const QelAttackPacket&) { Unbuilt("QelCombatSync::HandleAttack"); }
void QelCombatSync::HandleDead(int16_t) { Unbuilt("QelCombatSync::HandleDead"); }
void QelCombatSync::HandleRegene(const QelRegenePacket&) { Unbuilt("QelCombatSync::HandleRegene"); }
