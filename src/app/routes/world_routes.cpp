#include "app/routes/routes.h"
#include "engine/base/log.h"
#include "fx/audio_mgr.h"
#include "fx/fx_mgr.h"
#include "net/records/clan_records.h"
#include "net/records/worn_cape.h"
#include "skills/magic_answers.h"
#include "ui/screens/market/merchant_stall.h"
#include "world/avatar/body/blink_fx.h"
#include "world/avatar/remote/other_player.h"
#include "world/hud/warp_screen.h"
#include "world/nameplates/nameplate.h"
#include "world/npc/npc_world.h"
#include "world/units/local_player.h"
#include "world/units/loot_controller.h"
#include "world/units/seeking_party.h"
#include "world/units/user_world.h"

namespace {

void TakeState(int16_t who, uint8_t type, uint32_t value) {
  constexpr uint8_t kBlinks = 3;
  if (type == kBlinks && IsSelf(who))
    QelBlinkFx::ApplyLocal(value);
  else
    QelUserWorld::Ensure().HandleStateChange(who, type, value);
}

void TakeObjectEvent(uint8_t type, uint8_t result, int16_t who) {
  constexpr uint8_t kAnvil = 8;
  constexpr int kFailedFx = 10100, kDoneFx = 10101;
  if (type != kAnvil || result > 1) return;
  if (const auto anvil = QelMagicAnswers::FindActor(who))
    QelFxMgr::Ensure().Trigger(result == 1 ? kDoneFx : kFailedFx, *anvil, *anvil);
}

void TakeCape(const QelWornCape& cape) {
  if (IsSelf(cape.SocketId)) ToLive (&QelWorldBootstrap::RefreshWornCape)();
  ToLive (&QelUserWorld::HandleWornCape)(cape);
}

// A clan has registered a new mark. Its members' records aren't sent again.
void TakeClanMark(uint8_t, const QelTovriksPackets::MarkResult& mark) {
  if (mark.ClanId == 0) return;
  if (Player().TovriksId == int16_t(mark.ClanId)) {
    Player().MarkVersion = int16_t(mark.MarkVersion);
    Player().Changed();
  }
  ToLive (&QelUserWorld::HandleClanMark)(mark.ClanId, mark.MarkVersion);
}

void TakeSound(uint32_t id, bool force, float volume) {
  if (!QelAudioMgr::Ensure().PlayOnce(wire::Nearest<int32_t>(id), {}, force, volume))
    LogInfo("[QelGame] PlaySound missing id={}", id);
}

void ShowStall(Node& body, const QelMerchantRegistry::Info* stall) {
  if (!stall) return QelMerchantStall::DetachLocal(body);
  QelMerchantStall::AttachLocal(body, stall->ItemIds, stall->Premium, stall->State == QelMerchantRegistry::Buying);
}

void FitStall(QelOtherPlayer& keeper) {
  if (const auto stall = keeper.node().Below<QelMerchantStall>()) {
    if (!keeper.IsMerchant) return QelMerchantStall::DetachLocal(keeper.node());
    return stall->SetLod(keeper.LodTier());
  }
  const auto* known = keeper.IsMerchant ? QelMerchantRegistry::TryGet(keeper.ServerId) : nullptr;
  if (known && known->State <= QelMerchantRegistry::Buying) ShowStall(keeper.node(), known);
}

void RemoveOwnStall() {
  if (const auto body = OfPlayer<QelLocalPlayer>()) QelMerchantStall::DetachLocal(body->node());
}

// What was on its way when the character left for the hall neither moves it nor puts anybody there.
template <class T, class... P>
auto ToEntered(void (T::*handle)(P...)) {
  return [handle](P... a) {
    if (QelWorldBootstrap::Entered()) (T::Ensure().*handle)(a...);
  };
}

void TakeDrop(const QelItemDropPacket& drop) {
  ToEntered (&QelNpcWorld::HandleItemDrop)(drop);
  if (auto loot = OfPlayer<QelLootController>()) loot->OnDrop(drop);
}

}  // namespace

void SetWorldRoutes(QelNetSession& session) {
  QelGameEvents& on = session.Events;

  // The world around.
  on.OnNpcInOut.Set(session, ToEntered(&QelNpcWorld::HandleNpcInOut));
  on.OnNpcReqIn.Set(session, ToEntered(&QelNpcWorld::HandleNpcReqInBatch));
  on.OnNpcRegion.Set(session, ToEntered(&QelNpcWorld::HandleNpcRegion));
  on.OnNpcMove.Set(session, ToWorld(&QelNpcWorld::HandleNpcMove));
  on.OnItemDrop.Set(session, TakeDrop);
  on.OnUserInOut.Set(session, ToEntered(&QelUserWorld::HandleUserInOut));
  on.OnReqUserIn.Set(session, ToEntered(&QelUserWorld::HandleReqUserInBatch));
  on.OnRegionChange.Set(session, ToEntered(&QelUserWorld::HandleRegionChange));
  on.OnUserMove.Set(session, ToWorld(&QelUserWorld::HandleMove));
  on.OnUserRotate.Set(session, ToWorld(&QelUserWorld::HandleRotate));
  on.OnUserStateChange.Set(session, TakeState);
  on.OnRecruitPartyState.Set(session, QelSeekingParty::Show);
  on.OnObjectEvent.Set(session, TakeObjectEvent);
  on.OnPlaySound.Set(session, TakeSound);
  on.OnWarpList.Set(session, ToWindow(&QelWarpScreen::Show));
  on.OnWarpListResult.Set(session, ToWindow(&QelWarpScreen::HandleResult));
  on.OnWarp.Set(session, ToEntered(&QelWorldBootstrap::ApplySameZoneWarp));
  on.OnZoneChangeTeleport.Set(session, ToEntered(&QelWorldBootstrap::ApplyZoneChangeTeleport));
  on.OnZoneChangeLoaded.Set(session, ToEntered(&QelWorldBootstrap::FinishZoneChangeLoaded));
  session.OnReentry.Set(session, ToWorld(&QelWorldBootstrap::EnterWorld));

  // What has changed about other players. Only those in the world are known.
  on.OnUserLook.Set(session, ToLive(&QelUserWorld::HandleLookChange));
  on.OnUserHelmet.Set(session, ToLive(&QelUserWorld::HandleHelmetToggle));
  on.OnUserCape.Set(session, TakeCape);
  on.OnUserTag.Set(session, ToLive(&QelUserWorld::HandleTag));
  on.OnUserGenie.Set(session, ToLive(&QelUserWorld::HandleGenie));
  on.OnUserAuthority.Set(session, ToLive(&QelUserWorld::ApplyAuthority));
  on.OnUserDuty.Set(session, ToLive(&QelUserWorld::HandleDuty));
  on.OnUserClan.Set(session, ToLive(&QelUserWorld::HandleClanChange));
  on.OnUserSymbols.Set(session, QelNameplate::PushSymbols);
  on.OnTovriksDestroyed.Set(session, ToLive(&QelUserWorld::HandleClanDestroyed));
  on.OnTovriksMark.Set(session, TakeClanMark);

  // Stalls in the world.
  QelUserWorld::OnStall.Set(session, ShowStall);
  QelUserWorld::OnInterest.Set(session, QelMerchantStall::RefreshViewLimits);
  QelOtherPlayer::OnBodyView.Set(session, FitStall);
  QelMerchantRegistry::OnOwnCleared.Set(session, RemoveOwnStall);
}
