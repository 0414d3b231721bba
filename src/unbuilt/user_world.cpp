// Stands in for src/world/units/user_world.h until it is built.
#include "world/units/user_world.h"

#include "kit/unbuilt.h"

// This handler and those below drop their arguments and record nothing about a unit. Their order
// therefore makes no difference here, and TryGet answers null even for an id that a handler has
// just been given.
void QelUserWorld::HandleTag(int16_t, const std::string&, uint8_t, uint8_t, uint8_t, uint8_t) {
  Unbuilt("QelUserWorld::HandleTag");
}
void QelUserWorld::HandleLookChange(int16_t, uint8_t, uint32_t, uint16_t) { Unbuilt("QelUserWorld::HandleLookChange"); }
void QelUserWorld::HandleHelmetToggle(int16_t, bool, bool) { Unbuilt("QelUserWorld::HandleHelmetToggle"); }
void QelUserWorld::HandleDuty(int16_t, uint8_t) { Unbuilt("QelUserWorld::HandleDuty"); }
void QelUserWorld::HandleClanChange(int16_t, uint16_t, const std::string&, uint8_t, uint8_t) {
  Unbuilt("QelUserWorld::HandleClanChange");
}
void QelUserWorld::HandleClanDestroyed(int16_t) { Unbuilt("QelUserWorld::HandleClanDestroyed"); }
void QelUserWorld::HandleNeedParty(int16_t, uint8_t) { Unbuilt("QelUserWorld::HandleNeedParty"); }
void QelUserWorld::HandleGenie(int16_t, bool) { Unbuilt("QelUserWorld::HandleGenie"); }
void QelUserWorld::HandleWornCape(const QelWornCape&) { Unbuilt("QelUserWorld::HandleWornCape"); }
void QelUserWorld::ApplyAuthority(int16_t, uint8_t) { Unbuilt("QelUserWorld::ApplyAuthority"); }
// The name is empty for any id, so callers need a text of their own to show.
std::string QelUserWorld::NameOf(int16_t) const { return Unbuilt("QelUserWorld::NameOf", std::string()); }
void QelUserWorld::RefreshViewOptions() { Unbuilt("QelUserWorld::RefreshViewOptions"); }
// The buffer isn't read in this method or the next two, so its read position stays where the
// caller left it.
void QelUserWorld::HandleUserInOut(QelByteBuffer&) { Unbuilt("QelUserWorld::HandleUserInOut"); }
void QelUserWorld::HandleReqUserInBatch(QelByteBuffer&) { Unbuilt("QelUserWorld::HandleReqUserInBatch"); }
void QelUserWorld::HandleRegionChange(QelByteBuffer&) { Unbuilt("QelUserWorld::HandleRegionChange"); }
void QelUserWorld::HandleMove(int16_t, float, float, float, float, std::optional<bool>) {
  Unbuilt("QelUserWorld::HandleMove");
}
void QelUserWorld::HandleRotate(int16_t, float) { Unbuilt("QelUserWorld::HandleRotate"); }
void QelUserWorld::HandleStateChange(int16_t, uint8_t, uint32_t) { Unbuilt("QelUserWorld::HandleStateChange"); }
// Update and Created do without the Unbuilt call that the other members make, and so have no
// effect at all.
void QelUserWorld::Update() {}
void QelUserWorld::Created() {}
// Callers must take the path for a player who isn't there, as null comes back for any id.
QelOtherPlayer* QelUserWorld::TryGet(int16_t) const { return Unbuilt("QelUserWorld::TryGet", nullptr); }
void QelUserWorld::HandleDead(int16_t) { Unbuilt("QelUserWorld::HandleDead"); }
void QelUserWorld::HandleAttack(int16_t, int16_t) { Unbuilt("QelUserWorld::HandleAttack"); }
// The reference isn't kept, so the player needn't outlive the call.
void QelUserWorld::EnqueueDress(QelOtherPlayer&) { Unbuilt("QelUserWorld::EnqueueDress"); }
void QelUserWorld::RefreshStealthLooks() { Unbuilt("QelUserWorld::RefreshStealthLooks"); }
// There is nothing to empty, since no handler here stores a unit.
void QelUserWorld::Clear() { Unbuilt("QelUserWorld::Clear"); }
void QelUserWorld::ResnapAllGround() { Unbuilt("QelUserWorld::ResnapAllGround"); }
