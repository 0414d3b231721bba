// Stands in for src/fx/fx_bundle.h until it is built.
#include "fx/fx_bundle.h"

#include "kit/unbuilt.h"

bool QelFxBundle::IsAlive() const { return Unbuilt("QelFxBundle::IsAlive", false); }
void QelFxBundle::Stop(bool) { Unbuilt("QelFxBundle::Stop"); }
void QelFxBundle::SeatHaloOnMesh() { Unbuilt("QelFxBundle::SeatHaloOnMesh"); }
