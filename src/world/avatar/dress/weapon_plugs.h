// Weapons and shields in the hands of a body.
//
//   Dress::ApplyWeaponPlugs(body, avatarId, sword, shield, true);
//
// A hand joint gets a holder "Plug_<stem>" with a QelHandPlug, and the holder the model "Plug_RH_<stem>" or
// "Plug_LH_<stem>": an item model, a unique weapon, a template of the plug catalog or a plain mesh.
#pragma once
#include "engine/scene/node.h"
#include "kit/engine.h"

namespace Dress {

void ApplyWeaponPlugs(Node& body, std::string_view avatarId, uint32_t rhItemId, uint32_t lhItemId, bool weaponGlow);
Node& MakePlugHolder(Node& parent, std::string_view stem, bool rightHand);
void AlignUniqueToR5cPlug(Node& unique);  // its weapon mesh comes to lie on the holder's origin and axes

}  // namespace Dress
