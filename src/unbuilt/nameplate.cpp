// Stands in for src/world/units/nameplate.h until it is built.
#include "world/units/nameplate.h"

#include "kit/unbuilt.h"

// Ensure does the one piece of real work: it returns whatever unit.Need gives for QelNameplate, as
// a reference, so callers have no null to test. The setters drop their text, colours and ids and
// pass only their names to Unbuilt, so a plate holds nothing from them.
QelNameplate& QelNameplate::Ensure(engine::Node& unit) { return unit.Need<QelNameplate>(); }
void QelNameplate::PushSymbols(int16_t, int16_t, int16_t) { Unbuilt("QelNameplate::PushSymbols"); }
void QelNameplate::PushDuty(int16_t, uint8_t) { Unbuilt("QelNameplate::PushDuty"); }
void QelNameplate::SetInfoString(const std::string&, engine::Color) { Unbuilt("QelNameplate::SetInfoString"); }
void QelNameplate::ClearInfoString() { Unbuilt("QelNameplate::ClearInfoString"); }
void QelNameplate::ShowSpeech(int16_t, const std::string&, const std::string&) { Unbuilt("QelNameplate::ShowSpeech"); }
// These four bodies are empty and make no Unbuilt call, so running them has no effect however
// often it happens.
void QelNameplate::Enabled() {}
void QelNameplate::Disabled() {}
void QelNameplate::LateUpdate() {}
void QelNameplate::Destroyed() {}
void QelNameplate::SetOtherPlayer(std::string_view, uint8_t, std::string_view) {
  Unbuilt("QelNameplate::SetOtherPlayer");
}
// The tier is a plain int here, while QelMerchantStall::SetLod takes a QelPlayerLodTier.
void QelNameplate::SetLodTier(int) { Unbuilt("QelNameplate::SetLodTier"); }
void QelNameplate::SyncFromPlayerState() { Unbuilt("QelNameplate::SyncFromPlayerState"); }
void QelNameplate::SetLocalPlayer(std::string_view, std::string_view) { Unbuilt("QelNameplate::SetLocalPlayer"); }
void QelNameplate::SetNpc(std::string_view, bool, uint8_t) { Unbuilt("QelNameplate::SetNpc"); }
