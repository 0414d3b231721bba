// The members of QelSkillUse that hear the server. Its answers may come late, twice, for another skill or never.
#include "engine/base/log.h"
#include "fx/fx_mgr.h"
#include "items/service/item_service.h"
#include "model/chat/msg_bus.h"
#include "model/skills/skill_database.h"
#include "model/skills/skill_kinds.h"
#include "model/texts/ui_text.h"
#include "model/units/player_state.h"
#include "net/game_client/game_client.h"
#include "net/records/magic_packet.h"
#include "net/session/net_session.h"
#include "net/wire/sub_opcodes.h"
#include "skills/magic_answers.h"
#include "skills/skill_director.h"
#include "skills/skill_transform.h"
#include "skills/skill_use.h"
#include "world/avatar/anim/player_anim_driver.h"
#include "world/units/buff_runtime.h"
#include "world/units/local_player.h"

namespace {

// Takes the server's answers about skills and settles what was shown ahead of them. One effecting
// request at a time is held as pending: an effecting answer or the timeout passes it to
// ConfirmPending, which shows the outcome; a miss only ends the wait, and a rejection goes on to
// UndoRejected. Items, cooldowns and buffs are also settled for answers that match nothing
// pending, since the wait may be over by then. Effects of other casters go to the buff tracking.
int16_t OwnId() { return QelPlayerState::Current().SocketId; }

// Casting itself and any code not listed share the default text, so a rejection is shown with some
// reason whatever its code.
std::string FailText(int32_t code) {
  switch (code) {
    case QelSkillFailMsg::NoEffect: return QelText::SkillFailNoEffect();
    case QelSkillFailMsg::AttackZero: return QelText::SkillFailMiss();
    case QelSkillFailMsg::EndCombo: return QelText::SkillFailEndCombo();
    default: return QelText::SkillFailCasting();
  }
}

// For the target's bar to show the hit.
void RequestTargetHpAfterHit(int16_t targetId) {
  if (targetId <= 0 || targetId == OwnId()) return;
  if (auto* game = GameClient(Gate::Gameplay)) game->SendTargetHp(targetId, true);
}

}  // namespace

// ---- The pending request

void QelSkillUse::BeginPending(const Cast& cast) {
  // A newer request replaces the one still waiting, which then gets no outcome from here. Its
  // timer must stop too, or it would confirm the newer cast too early.
  ClearPendingWaitOnly();
  _pending = cast;
  // A place within 0.1 of the origin counts as none: (0.05, 0, 0.05) has a squared length of 0.005
  // and is dropped. The outcome then goes by the target.
  if (cast.place && glm::dot(*cast.place, *cast.place) <= 0.01f) _pending->place.reset();
  _pendingCo = After(*this, PendingConfirmTimeoutSec, [this] { ConfirmPending("timeout", std::nullopt); });
}

// An answer without a skill is about whatever is pending.
bool QelSkillUse::IsPending(uint32_t skillId) const {
  return _pending && (skillId == 0 || skillId == _pending->skill->dwID);
}

// The server has taken a consumable, even if its answer came too late for the skill itself.
void QelSkillUse::AcceptItemOf(uint32_t skillId) {
  // Call this before the wait is cleared: for an answer with id 0, only the pending cast can tell
  // which item was used.
  QelItemService::AcceptUsedItem(IsPending(skillId) ? _pending->skill->dwID : skillId);
}

void QelSkillUse::ClearPendingWaitOnly() {
  _pendingCo.Stop();
  _pending.reset();
}

// Without the server's word the buff is only assumed.
void QelSkillUse::ConfirmPending(std::string_view reason, std::optional<float> remainingSec) {
  if (!_pending) return;
  // Clearing the wait destroys the pending cast, so the rest works on a copy. Clearing it first
  // also means that a second answer finds nothing to confirm.
  Cast cast = *_pending;
  const QelSkillRow& skill = *cast.skill;
  ClearPendingWaitOnly();
  if (!cast.target) cast.target = QelMagicAnswers::FindActor(cast.targetId);

  LogInfo("[Skill] Confirmed '{}' id={} via {}", skill.szName, skill.dwID, reason);
  if (!cast.bodyShown) PlaySkillAnimation(skill);
  // Once confirmed, this skill must no longer be the one whose effects UndoRejected stops when a
  // rejection names no known skill.
  _castFxSkill = nullptr;
  ShowOutcome(cast);
  if (ShouldApplyType4ToSelf(cast))
    remainingSec ? QelBuffRuntime::Ensure().ApplyType4(skill, *remainingSec) : QelBuffRuntime::Ensure().Assume(skill);
  RequestTargetHpAfterHit(cast.targetId);
  if (!skill.szName.empty()) QelMsgBus::SkillName(QelText::Line(QelText::IdUsing, "Using {0}", skill.szName));
}

void QelSkillUse::ShowOutcome(const Cast& cast) {
  const QelSkillRow& skill = *cast.skill;
  // A flight brings its own hit effect, so nothing more is played for it here; one already begun
  // by SendFlying is not launched twice.
  if (skill.iFlyingFX >= 1 && !cast.place && cast.target) {
    if (!cast.flightShown) PlayFlight(cast);
  } else if (!skill.IsMoveSpeedBuff() || QelSkillDirector::IsAbilityTargetFx(skill.iTargetFX)) {
    QelSkillDirector::PlayEffecting(skill, &node(), cast.target.get(), cast.place);
  }
}

// ---- Buffs

bool QelSkillUse::ShouldApplyType4ToSelf(const Cast& cast) {
  const QelSkillRow& skill = *cast.skill;
  if (cast.place || IsAreaSkill(skill)) return false;
  const bool lasts =
      skill.IsTableType(4) || skill.IsTableType(5) || skill.IsSelfBuffSkill() || QelBuffRuntime::IsTrackableBuff(skill);
  if (!lasts) return false;
  // With own id 7, a lasting skill aimed at 7 counts unless it is hostile. Aimed at 12, or while
  // the own id is not valid, it counts only if it can be for nobody but the caster.
  return QelSocketId::IsValid(OwnId()) && cast.targetId == OwnId() ? !IsHostileSkill(skill) : IsOnlyForSelf(skill);
}

// ---- Effects

void QelSkillUse::HandleMagicIncoming(const QelMagicPacket& magic) {
  if (magic.Sub != QelMagicOpcode::Effecting) return;
  const bool own = QelSocketId::IsValid(OwnId()) && magic.CasterId == OwnId();
  // A miss travels in the word of the duration, and must not be taken for one.
  if (magic.FailCode() == QelSkillFailMsg::AttackZero) {
    if (own) HandleOwnMiss(magic.SkillId);
    return;
  }
  // This stands before the split because a transformation is tried for any caster, not just the
  // own character.
  if (magic.SkillId != 0) QelSkillTransform::TryApplyFromEffect(magic.SkillId, magic.CasterId, magic.RemainingSec());
  if (own)
    HandleOwnEffect(magic);
  else
    QelBuffRuntime::Ensure().TrackEffect(magic);
}

// A buff for the party is told for each member, and the first answer may be another's.
void QelSkillUse::HandleOwnEffect(const QelMagicPacket& magic) {
  AcceptItemOf(magic.SkillId);
  // Read this before ConfirmPending clears the wait. Asked afterwards it would be false, and the
  // target's health would be requested a second time.
  const bool awaited = IsPending(magic.SkillId);
  if (awaited) ConfirmPending("effecting", magic.RemainingSec());
  if (magic.SkillId == 0) return;
  const QelSkillRow* skill = QelSkillDatabase::Find(magic.SkillId);
  // If caster 7 is told of target 12 and then of 7, the first answer ends the wait; the second
  // finds nothing pending, yet still sets the own buff with the server's time.
  const bool onAnother = magic.TargetId > 0 && magic.TargetId != magic.CasterId;
  if (skill && QelBuffRuntime::IsTrackableBuff(*skill) && !onAnother && !IsAreaSkill(*skill))
    QelBuffRuntime::Ensure().ApplyType4(*skill, magic.RemainingSec());
  else if (!awaited)
    RequestTargetHpAfterHit(magic.TargetId);
}

// A miss is a skill carried out: the item stays spent, and cooldown and animation run on. Only the
// wait ends, without an effect.
void QelSkillUse::HandleOwnMiss(uint32_t skillId) {
  const QelSkillRow* skill = QelSkillDatabase::Find(skillId);
  const bool named = skill && !skill->szName.empty();
  QelMsgBus::SkillMiss(named ? fmt::format("{} missed", skill->szName) : QelText::SkillFailMiss());
  AcceptItemOf(skillId);
  if (IsPending(skillId)) ClearPendingWaitOnly();
}

// ---- Rejections

void QelSkillUse::HandleMagicFail(const QelMagicPacket& magic) {
  constexpr float kStillActiveSec = 1.2f;
  const int32_t code = magic.FailCode();
  const QelSkillRow* skill = QelSkillDatabase::Find(magic.SkillId);
  // During a volley, "no effect" may concern a single arrow and must not undo the whole cast. An
  // item skill used meanwhile is still handled as rejected.
  const bool ofArrow = _arrowHitsCo.Running() && !(skill && IsItemSkill(*skill));
  if (code == QelSkillFailMsg::KillFlying || (code == QelSkillFailMsg::NoEffect && ofArrow)) return;
  if (IsPending(magic.SkillId)) {
    // The pending row also serves a rejection with id 0, for which the database search cannot be
    // relied on.
    skill = _pending->skill;
    ClearPendingWaitOnly();
  }
  UndoRejected(skill, magic.SkillId);
  if (code == QelSkillFailMsg::Casting && (!skill || skill == _castSkill || (!IsItemSkill(*skill) && !IsCasting()))) {
    if (_anim) _anim->InterruptAction();
    _type1AnimCo.Stop();
    if (_player) _player->AttackMoveAllowed = false;  // the blow that he could walk out of has ended
  }

  // A buff has no effect when the server knows it to be active already.
  if (code == QelSkillFailMsg::NoEffect && skill && QelBuffRuntime::IsTrackableBuff(*skill)) {
    const auto* buffs = QelBuffRuntime::Instance();
    // The word that would carry the remaining time holds the code here, so a buff not yet shown
    // gets the duration from its table.
    if (!buffs || !buffs->HasActiveBuff(*skill, kStillActiveSec))
      QelBuffRuntime::Ensure().ApplyType4(*skill, QelBuffRuntime::TableDuration);
    return;
  }
  LogWarning("[Skill] MAGIC_FAIL skill={} code={} → {}", magic.SkillId, code, FailText(code));
  QelMsgBus::SkillFail(FailText(code));
  if (magic.SkillId != 0) OnMagicFail(magic.SkillId);
}

void QelSkillUse::UndoRejected(const QelSkillRow* skill, uint32_t skillId) {
  if (skill && IsItemSkill(*skill)) QelItemService::RestoreUsedItem(skill->dwID);
  if (const QelSkillRow* shown = skill ? skill : _castFxSkill) QelSkillDirector::StopCast(*shown, &node());
  if (skill && skill->iFlyingFX >= 1) QelFxMgr::Ensure().Stop(skill->iFlyingFX, node());
  ClearCooldown(skillId);
  if (auto* buffs = QelBuffRuntime::Instance()) buffs->TakeBack(skill ? skill->dwID : skillId);
  if (_player && skill && skill->IsMoveSpeedBuff()) _player->ClearMoveSpeedBuff();
  // A rejected potion loses its own traces but leaves a running cast alone. Without a known skill
  // there is nothing to compare, so whatever is under way ends.
  if (skill && skill != _castSkill) return;  // another one may be under way by now

  // Both coroutines send requests when they resume, so they must stop or the rejected cast would
  // go on.
  _arrowHitsCo.Stop();
  _castCo.Stop();
  AbandonCast();
}
