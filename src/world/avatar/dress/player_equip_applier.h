#pragma once
#include "engine/scene/node.h"
#include "kit/engine.h"
#include "net/records/character_records.h"

// Dresses the bodies of players in what they wear.
namespace QelPlayerEquipApplier {

void ApplyNativeRaceBase(Node& body, std::string_view avatarId);  // what everybody of the race wears beneath
void ApplyFaceHair(Node& body, std::string_view avatarId, uint8_t face, uint8_t hair);
// By the slots of the character list; no slots: bare hands.
void ApplyHandPlugs(Node& body, std::string_view avatarId, std::span<const QelEquipSlot> equips, bool weaponGlow);

}  // namespace QelPlayerEquipApplier
