/*
 * Turns the server's fight verdicts into swings, sounds, chat lines and the own death screen. An
 * attack packet first makes a remote attacker swing, then its result picks a miss line, a hit
 * effect or a death. The own death can arrive by packet, by the player state's signal, at binding
 * or through the retry in Update, and these ways meet in PresentLocalDeath. There _deathPresented
 * keeps the animation to one showing per death, until a revival or a regene clears it.
 */
#include "world/units/combat_sync.h"

#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "fx/audio_mgr.h"
#include "fx/fx_mgr.h"
#include "model/chat/msg_bus.h"
#include "model/texts/ui_text.h"
#include "model/units/player_state.h"
#include "model/units/targetable.h"
#include "skills/magic_answers.h"
#include "world/avatar/anim/player_anim_driver.h"
#include "world/npc/npc_unit.h"
#include "world/npc/npc_world.h"
#include "world/ports.h"
#include "world/units/combat_controller.h"
#include "world/units/local_player.h"
#include "world/units/user_world.h"

namespace {

QelPlayerState& Player() { return QelPlayerState::Current(); }
// An invalid id is nobody's, even while the own SocketId still holds the same invalid value.
bool IsMe(int16_t id) { return QelSocketId::IsValid(id) && id == Player().SocketId; }

QelNpcUnit* NpcOf(int16_t id) {
  auto* npcs = QelNpcWorld::Instance();
  return npcs ? npcs->TryGet(id) : nullptr;
}

std::string ResolveName(int16_t id) {
  if (IsMe(id)) return Player().Name.empty() ? "You" : Player().Name;
  const QelTargetable* unit = QelTargetable::FindByServerId(id);
  return unit ? unit->DisplayName : fmt::format("#{}", id);
}

// A unit that can't be found counts as fallen too, since it may have left the registry before the
// answer came.
bool HasFallen(int16_t id) {
  const QelTargetable* unit = QelTargetable::FindByServerId(id);
  return !unit || unit->IsDead;
}

void TellMiss(const QelAttackPacket& attack) {
  if (!IsMe(attack.AttackerId) && !IsMe(attack.TargetId)) return;
  if (IsMe(attack.AttackerId) && HasFallen(attack.TargetId)) return;  // while the blow was on its way to the server
  const std::string who = IsMe(attack.AttackerId) ? "You" : ResolveName(attack.AttackerId);
  QelMsgBus::AttackLine(QelText::Line(QelText::IdMissed, "{0} Missed.", who));
}

}  // namespace

void QelCombatSync::Bind(QelPlayerAnimDriver* anim) {
  _anim = anim;
  Player().Died.Set(*this, &QelCombatSync::PresentLocalDeath);
  Player().Revived.Set(*this, &QelCombatSync::OnStateRevived);
  // For a character that was dead before the signals were connected.
  if (Player().IsDead) PresentLocalDeath();
}

// ---- Blows

void QelCombatSync::HandleAttack(const QelAttackPacket& attack) {
  if (attack.AttackerId == attack.TargetId) return;
  if (!IsMe(attack.AttackerId)) PlayRemoteAttackerAnim(attack);
  switch (attack.Result) {
    case QelAttackResult::Fail: return TellMiss(attack);
    case QelAttackResult::Success: return ShowHit(attack);
    case QelAttackResult::TargetDead:
      // First, because a dying NPC drops the selection, and that would end the attack without a word.
      if (IsMe(attack.AttackerId)) StopOwnAttack();
      if (IsMe(attack.TargetId))
        HandleLocalDeath();
      else if (auto* npcs = QelNpcWorld::Instance())
        npcs->HandleDead(attack.TargetId);
  }
}

Node* QelCombatSync::BodyOf(int16_t serverId) const {
  if (IsMe(serverId)) return &node();
  const QelTargetable* unit = QelTargetable::FindByServerId(serverId);
  return unit ? &unit->node() : nullptr;
}

void QelCombatSync::PlayRemoteAttackerAnim(const QelAttackPacket& attack) {
  QelNpcUnit* npc = NpcOf(attack.AttackerId);
  if (!npc) {
    if (auto* users = QelUserWorld::Instance()) users->HandleAttack(attack.AttackerId, attack.TargetId);
    return;
  }
  if (const Node* victim = BodyOf(attack.TargetId)) {
    // The level part of the way is what counts, so the NPC doesn't tilt: from (0,0,0) to (3,2,4)
    // it faces (3,0,4). When the two stand within about 3 cm of each other there is no usable
    // direction, and it keeps its old one.
    const Vec3 way = (victim->WorldPos() - npc->node().WorldPos()) * Vec3(1, 0, 1);
    if (glm::dot(way, way) > 0.001f) npc->node().SetWorldRot(LookRotation(way));
  }
  npc->PlayAttack(0);
  npc->PlayAttackSound();
}

void QelCombatSync::ShowHit(const QelAttackPacket& attack) {
  if (IsMe(attack.AttackerId) || IsMe(attack.TargetId))
    LogInfo("[Combat] Attack OK {} → {} result=1", ResolveName(attack.AttackerId), ResolveName(attack.TargetId));
  Node* victim = BodyOf(attack.TargetId);
  if (!victim) return;
  QelMagicAnswers::ShowHit(BodyOf(attack.AttackerId), *victim);
  QelAudioMgr::Ensure().PlayBlow(victim->WorldPos());
  if (QelNpcUnit* npc = NpcOf(attack.TargetId)) npc->PlayStruckSound();
}

void QelCombatSync::StopOwnAttack() {
  if (const auto combat = node().Get<QelCombatController>()) combat->StopAttack(true);
}

// ---- Death and return

void QelCombatSync::HandleDead(int16_t serverId) {
  if (IsMe(serverId)) return HandleLocalDeath();
  // The id isn't sorted into NPC or user here, so both worlds are told.
  if (auto* npcs = QelNpcWorld::Instance()) npcs->HandleDead(serverId);
  if (auto* users = QelUserWorld::Instance()) users->HandleLife(serverId, false);
}

void QelCombatSync::HandleLocalDeath() {
  if (!Player().IsDead) Player().MarkDead();
  PresentLocalDeath();
}

void QelCombatSync::PresentLocalDeath() {
  // Update waits while Reviving is busy, so a request left from before would keep the death box
  // from coming back.
  Player().Reviving.Drop();
  StopOwnAttack();
  // exchange hands back the old flag while setting it, so later calls for the same death just show
  // the box again.
  if (!std::exchange(_deathPresented, true)) {
    if (const auto anim = _anim ? _anim : node().Get<QelPlayerAnimDriver>()) anim->PlayDeath();
    LogInfo("[Combat] Local player dead — death anim + respawn UI");
  }
  ShowDeathBox();
}

// The box is the only way back to life, so one that was closed without a request returns.
void QelCombatSync::Update() {
  if (!Player().IsDead || Player().Reviving.Busy() || Clock::Real() < _deathUiRetry || !IsDeathBoxHidden()) return;
  // Real time, one second apart: a box found hidden at 100.0 is shown, and the next try comes at
  // 101.0 at the earliest.
  _deathUiRetry = Clock::Real() + 1;
  PresentLocalDeath();
}

void QelCombatSync::OnStateRevived() {
  _deathPresented = false;
  HideDeathBox();
  if (_anim) _anim->PlayRevive();
}

void QelCombatSync::HandleRegene(const QelRegenePacket& point) {
  _deathPresented = false;
  // While IsDead holds, Update would find the box hidden and open it again.
  Player().ClearDead();
  if (const auto player = node().Get<QelLocalPlayer>()) player->ApplyRegeneTeleport({point.X, point.Y, point.Z});
  HideDeathBox();
  // After the teleport, so that the effect starts from the place of return.
  QelFxMgr::Ensure().TriggerWarp(node(), Player().Nation);
  LogInfo("[Combat] Regene at ({:.1f},{:.1f},{:.1f})", point.X, point.Y, point.Z);
}
