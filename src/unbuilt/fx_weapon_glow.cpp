// Stands in for src/fx/fx_weapon_glow.h until it is built.
#include "fx/fx_weapon_glow.h"

#include "kit/unbuilt.h"

QelFxBundle* QelFxWeaponGlow::AttachLoopToPlane(Node&, std::string_view, Node*, float) {
  return Unbuilt("QelFxWeaponGlow::AttachLoopToPlane", nullptr);
}
void QelFxWeaponGlow::ReleaseFx() { Unbuilt("QelFxWeaponGlow::ReleaseFx"); }
