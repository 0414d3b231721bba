// QelWeaponGlowApplier: puts the glows that the item tables name onto the weapons in a body's hands.
#pragma once
#include "engine/scene/node.h"
#include "kit/engine.h"

namespace QelWeaponGlowApplier {

void Apply(Node& avatar, uint32_t rhItemId, uint32_t lhItemId, Node* rhPlug, Node* lhPlug);
void Clear(Node& avatar);

}  // namespace QelWeaponGlowApplier
