// Stands in for src/world/units/npc_unit.h until it is built.
#include "world/units/npc_unit.h"

#include "kit/unbuilt.h"

void QelNpcUnit::Update() {}
void QelNpcUnit::PlayAttack(float) { Unbuilt("QelNpcUnit::PlayAttack"); }
void QelNpcUnit::PlayAttackSound() { Unbuilt("QelNpcUnit::PlayAttackSound"); }
void QelNpcUnit::PlayStruckSound() { Unbuilt("QelNpcUnit::PlayStruckSound"); }
