// Stands in for src/world/units until it is built.
#include "kit/unbuilt.h"
#include "world/units/buff_runtime.h"
#include "world/units/combat_sync.h"
#include "world/units/local_player.h"
#include "world/units/loot_controller.h"
#include "world/units/nameplate.h"
#include "world/units/npc_world.h"
#include "world/units/user_world.h"

// The answer is false for any skill row, so a caller that asks first will track no buff.
bool QelBuffRuntime::IsTrackableBuff(const QelSkillRow&) { return Unbuilt("QelBuffRuntime::IsTrackableBuff", false); }
// Nothing is applied or queued, which leaves ClearPending with nothing to drop.
void QelBuffRuntime::ApplyType4OrQueue(const QelSkillRow&, float) { Unbuilt("QelBuffRuntime::ApplyType4OrQueue"); }
void QelBuffRuntime::ClearPending() { Unbuilt("QelBuffRuntime::ClearPending"); }
void QelUserWorld::HandleTag(int16_t, const std::string&, uint8_t, uint8_t, uint8_t, uint8_t) {
  Unbuilt("QelUserWorld::HandleTag");
}
void QelBuffRuntime::CancelSkill(uint32_t, By) { Unbuilt("QelBuffRuntime::CancelSkill"); }
// No buff is recorded by the methods above, so there is no end time to move.
void QelBuffRuntime::Extend(uint32_t) { Unbuilt("QelBuffRuntime::Extend"); }
// The value isn't matched against anything, so repeated or unknown ones make no difference.
void QelBuffRuntime::ExpireWire(uint8_t) { Unbuilt("QelBuffRuntime::ExpireWire"); }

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
// An empty name comes back for any id, so an empty result says nothing about whether the player
// exists.
std::string QelUserWorld::NameOf(int16_t) const { return Unbuilt("QelUserWorld::NameOf", std::string()); }
void QelUserWorld::RefreshViewOptions() { Unbuilt("QelUserWorld::RefreshViewOptions"); }

// This one does real work, unlike its neighbours: it asks the unit's node for its nameplate and
// returns a reference, so callers have no null to test. The other nameplate methods can be called
// on the result, though they don't change it.
QelNameplate& QelNameplate::Ensure(engine::Node& unit) { return unit.Need<QelNameplate>(); }
void QelNameplate::PushSymbols(int16_t, int16_t, int16_t) { Unbuilt("QelNameplate::PushSymbols"); }
void QelNameplate::PushDuty(int16_t, uint8_t) { Unbuilt("QelNameplate::PushDuty"); }
// Neither the text nor the colour is kept, so ClearInfoString has nothing to take away.
void QelNameplate::SetInfoString(const std::string&, engine::Color) { Unbuilt("QelNameplate::SetInfoString"); }
void QelNameplate::ClearInfoString() { Unbuilt("QelNameplate::ClearInfoString"); }

// The three combat handlers don't pass their event on to QelUserWorld or QelNpcWorld, so a death
// reported here doesn't reach the HandleDead of either.
void QelCombatSync::HandleAttack(const QelAttackPacket&) { Unbuilt("QelCombatSync::HandleAttack"); }
void QelCombatSync::HandleDead(int16_t) { Unbuilt("QelCombatSync::HandleDead"); }
void QelCombatSync::HandleRegene(const QelRegenePacket&) { Unbuilt("QelCombatSync::HandleRegene"); }
void QelLootController::OnBundleOpen(const QelBundleOpenPacket&) { Unbuilt("QelLootController::OnBundleOpen"); }
// The position is ignored and the player isn't moved, so code that runs after this call can't
// count on the new place.
void QelLocalPlayer::ApplyRegeneTeleport(Vec3) { Unbuilt("QelLocalPlayer::ApplyRegeneTeleport"); }
// This and the next two leave the buffer unread, with its read position where the caller had it.
void QelNpcWorld::HandleNpcInOut(QelByteBuffer&) { Unbuilt("QelNpcWorld::HandleNpcInOut"); }
void QelNpcWorld::HandleNpcReqInBatch(QelByteBuffer&) { Unbuilt("QelNpcWorld::HandleNpcReqInBatch"); }
void QelNpcWorld::HandleNpcRegion(QelByteBuffer&) { Unbuilt("QelNpcWorld::HandleNpcRegion"); }
void QelNpcWorld::HandleNpcMove(const QelNpcMovePacket&) { Unbuilt("QelNpcWorld::HandleNpcMove"); }
// The drop isn't recorded, so OnBundleOpen above has no bundle to look up from here.
void QelNpcWorld::HandleItemDrop(const QelItemDropPacket&) { Unbuilt("QelNpcWorld::HandleItemDrop"); }
void QelNpcWorld::HandleDead(int16_t) { Unbuilt("QelNpcWorld::HandleDead"); }
void QelUserWorld::HandleUserInOut(QelByteBuffer&) { Unbuilt("QelUserWorld::HandleUserInOut"); }
void QelUserWorld::HandleReqUserInBatch(QelByteBuffer&) { Unbuilt("QelUserWorld::HandleReqUserInBatch"); }
void QelUserWorld::HandleRegionChange(QelByteBuffer&) { Unbuilt("QelUserWorld::HandleRegionChange"); }
void QelUserWorld::HandleMove(int16_t, float, float, float, float, std::optional<bool>) {
  Unbuilt("QelUserWorld::HandleMove");
}
void QelUserWorld::HandleRotate(int16_t, float) { Unbuilt("QelUserWorld::HandleRotate"); }
void QelUserWorld::HandleStateChange(int16_t, uint8_t, uint32_t) { Unbuilt("QelUserWorld::HandleStateChange"); }
// The speech is neither shown nor kept for later.
void QelNameplate::ShowSpeech(int16_t, const std::string&, const std::string&) { Unbuilt("QelNameplate::ShowSpeech"); }
