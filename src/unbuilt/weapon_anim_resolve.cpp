// Stands in for src/world/avatar/anim/weapon_anim_resolve.h until it is built.
#include "world/avatar/anim/weapon_anim_resolve.h"

#include "kit/unbuilt.h"

QelWeaponHands QelWeaponAnimResolve::FromLocalEquipped() {
  return Unbuilt("QelWeaponAnimResolve::FromLocalEquipped", QelWeaponHands{});
}
