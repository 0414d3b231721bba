// Stands in for src/fx/weapon_glow_applier.h until it is built.
#include "fx/weapon_glow_applier.h"

#include "kit/unbuilt.h"

void QelWeaponGlowApplier::Apply(Node&, uint32_t, uint32_t, Node*, Node*) { Unbuilt("QelWeaponGlowApplier::Apply"); }
void QelWeaponGlowApplier::Clear(Node&) { Unbuilt("QelWeaponGlowApplier::Clear"); }
