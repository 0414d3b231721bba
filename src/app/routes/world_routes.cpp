#include "app/routes/routes.h"
#include "engine/base/log.h"
#include "model/units/targetable.h"
#include "net/records/ingress_state.h"
#include "net/records/own_character_records.h"
#include "net/records/target_hp_packet.h"
#include "ui/screens/market/merchant_stall.h"
#include "ui/screens/status/target_bar_hud.h"
#include "world/avatar/body/blink_fx.h"
#include "world/avatar/remote/other_player.h"
#include "world/hud/warp_screen.h"
#include "world/npc/npc_world.h"
#include "world/ports.h"
#include "world/units/combat_sync.h"
#include "world/units/local_player.h"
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

void TakeDeath(int16_t who) {
  const bool known = Player().SocketId >= 0;
  if (!known) Player().NoteUnresolvedDeath(who);
  if (auto combat = OfPlayer<QelCombatSync>()) return combat->HandleDead(who);
  if (!known || !IsSelf(who)) return QelNpcWorld::Ensure().HandleDead(who);
  if (!Player().IsDead) Player().MarkDead();
  ShowDeathBox();
}

void TakeRegene(const QelRegenePacket& point) {
  if (auto combat = OfPlayer<QelCombatSync>()) return combat->HandleRegene(point);
  Player().ClearDead();
  const Vec3 at(point.X, point.Y, point.Z);
  if (auto body = OfPlayer<QelLocalPlayer>())
    body->ApplyRegeneTeleport(at);
  else
    QelIngressState::Current().StashRegene(at);
  HideDeathBox();
}

void SetHostile(int16_t who, bool hostile, std::string_view from) {
  auto* unit = QelTargetable::FindByServerId(who);
  if (!unit || unit->ServerIsTarget() == hostile) return;
  LogInfo("[Target] sid={} isTarget={} from={}", who, hostile, from);
  unit->SetServerIsTarget(hostile);
}

void TakeTargetHp(const QelTargetHpPacket& points) {
  SetHostile(points.TargetId, points.IsTarget, "TargetHp");
  ToWindow (&QelTargetBarHud::ApplyTargetHp)(points);
}

void TakeAttack(const QelAttackPacket& attack) {
  if (auto combat = OfPlayer<QelCombatSync>()) combat->HandleAttack(attack);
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

}  // namespace

void SetWorldRoutes(QelNetSession& session) {
  QelGameEvents& on = session.Events;

  // The world around.
  on.OnNpcInOut.Set(session, ToWorld(&QelNpcWorld::HandleNpcInOut));
  on.OnNpcReqIn.Set(session, ToWorld(&QelNpcWorld::HandleNpcReqInBatch));
  on.OnNpcRegion.Set(session, ToWorld(&QelNpcWorld::HandleNpcRegion));
  on.OnNpcMove.Set(session, ToWorld(&QelNpcWorld::HandleNpcMove));
  on.OnItemDrop.Set(session, ToWorld(&QelNpcWorld::HandleItemDrop));
  on.OnUserInOut.Set(session, ToWorld(&QelUserWorld::HandleUserInOut));
  on.OnReqUserIn.Set(session, ToWorld(&QelUserWorld::HandleReqUserInBatch));
  on.OnRegionChange.Set(session, ToWorld(&QelUserWorld::HandleRegionChange));
  on.OnUserMove.Set(session, ToWorld(&QelUserWorld::HandleMove));
  on.OnUserRotate.Set(session, ToWorld(&QelUserWorld::HandleRotate));
  on.OnUserStateChange.Set(session, TakeState);
  on.OnRecruitPartyState.Set(session, QelSeekingParty::Show);
  on.OnWarpList.Set(session, ToWindow(&QelWarpScreen::Show));
  on.OnWarpListResult.Set(session, ToWindow(&QelWarpScreen::HandleResult));
  on.OnWarp.Set(session, ToWindow(&QelWorldBootstrap::ApplySameZoneWarp));
  on.OnZoneChangeTeleport.Set(session, ToWindow(&QelWorldBootstrap::ApplyZoneChangeTeleport));
  on.OnZoneChangeLoaded.Set(session, ToWindow(&QelWorldBootstrap::FinishZoneChangeLoaded));

  // Stalls in the world.
  QelUserWorld::OnStall.Set(session, ShowStall);
  QelUserWorld::OnInterest.Set(session, QelMerchantStall::RefreshViewLimits);
  QelOtherPlayer::OnBodyView.Set(session, FitStall);
  QelMerchantRegistry::OnOwnCleared.Set(session, RemoveOwnStall);

  // Fighting.
  on.OnAttack.Set(session, TakeAttack);
  on.OnDead.Set(session, TakeDeath);
  on.OnRegene.Set(session, TakeRegene);
  on.OnTargetHp.Set(session, TakeTargetHp);
  on.OnTargetFlags.Set(session, [](const std::vector<QelTargetFlag>& flags) {
    for (const QelTargetFlag& flag : flags) SetHostile(flag.SocketId, flag.Hostile, "HostileList");
  });
  on.OnPartyLeaderTarget.Set(session, [](int16_t who) { LogInfo("[QelNet] Party leader target sid={}", who); });
}
