// Stands in for src/world/avatar/dress/player_equip_applier.h until it is built.
#include "world/avatar/dress/player_equip_applier.h"

#include "kit/unbuilt.h"

namespace QelPlayerEquipApplier {

// These are free functions in a namespace, and the names they pass to Unbuilt leave out the
// QelPlayerEquipApplier prefix that class methods elsewhere include. No mesh on the node is
// changed.
void ApplyFromPlayer(Node&, std::string_view, uint8_t, Items, bool, Items, Hidden) { Unbuilt("ApplyFromPlayer"); }
void ApplyNativeRaceBase(Node&, std::string_view) { Unbuilt("ApplyNativeRaceBase"); }
void ApplyFaceHair(Node&, std::string_view, int, int) { Unbuilt("ApplyFaceHair"); }
// The slots come as a span, which does not own them; nothing is kept after the call.
void ApplyHandPlugs(Node&, std::string_view, std::span<const QelEquipSlot>, bool) { Unbuilt("ApplyHandPlugs"); }
// The two overloads differ only in the third parameter and pass the same name.
void ApplyClanVisuals(Node&, std::string_view, const QelPlayerState&) { Unbuilt("ApplyClanVisuals"); }
void ApplyClanVisuals(Node&, std::string_view, const ClanLook&) { Unbuilt("ApplyClanVisuals"); }
void PreviewPersonalCape(Node&, std::string_view, int16_t, CapeColor) { Unbuilt("PreviewPersonalCape"); }
void ForceRestoreBaseMeshes(Node&, std::string_view) { Unbuilt("ForceRestoreBaseMeshes"); }

}  // namespace QelPlayerEquipApplier
