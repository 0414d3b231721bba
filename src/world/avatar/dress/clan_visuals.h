// What a body shows of its clan: the cape, and on the right arm an addon whose glow tells the member's rank.
//
//   Dress::ApplyClanVisuals(body, avatarId, look);     // replaces what it showed before
#pragma once
#include "engine/scene/node.h"
#include "kit/engine.h"

namespace QelPlayerEquipApplier {
struct ClanLook;
}

namespace Dress {

void ApplyClanVisuals(Node& body, std::string_view avatarId, const QelPlayerEquipApplier::ClanLook& look);

}  // namespace Dress
