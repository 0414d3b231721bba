// The members of QelSkillUse that lead a cast from its first request to its end.
#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "fx/audio_mgr.h"
#include "fx/fx_bundle.h"
#include "model/skills/skill_kinds.h"
#include "model/skills/skill_timing.h"
#include "net/session/net_session.h"
#include "net/wire/sub_opcodes.h"
#include "skills/magic_answers.h"
#include "skills/skill_director.h"
#include "skills/skill_target.h"
#include "skills/skill_use.h"
#include "world/avatar/anim/player_anim_driver.h"
#include "world/npc/npc_unit.h"
#include "world/units/local_player.h"

namespace {

// Leads a cast along the game clock and the body's animation. CoFinishCast waits for the strike,
// lets Strike arm the cooldown and decide whether to go on, sends the flying request if there is a
// flight, then the effecting one, and stays until the clip ends. Its steps share the phase, the
// flight number and the player's movement flags, which have to be released on the way out. Arrow
// volleys and the effects of a flight run in coroutines of their own beside it.
constexpr float ArcherFlyMinSec = 0.32f, ArcherFlyMaxSec = 1.25f;
constexpr float StrikeFallbackSlackSec = 0.3f;  // after which the timer stands in for a strike that never came
constexpr float ArrowHitStaggerSec = 0.08f;
constexpr float kArrowLeadSec = 0.1f, kSpellLeadSec = 0.2f;  // from the flying to the effecting request

bool SpendsArrows(const QelSkillRow& skill) { return skill.dwExhaustItem == ArrowItemId; }

float ResolveType2FlyWait(const QelSkillRow& skill, float clipSec) {
  constexpr float kReleaseShare = 0.65f, kShortestClip = 0.15f, kUsualRelease = 0.455f;
  // Without arrows the cast time counts, with 0.32 s as the least. With arrows a 1 s clip gives
  // 0.65 s, a 3 s clip is cut from 1.95 to 1.25 s, a 0.4 s clip is raised from 0.26 to 0.32 s, and
  // no clip gives 0.455 s.
  if (!SpendsArrows(skill)) return std::max(QelSkillTiming::CastSeconds(skill), ArcherFlyMinSec);
  return std::clamp(clipSec > kShortestClip ? kReleaseShare * clipSec : kUsualRelease, ArcherFlyMinSec,
                    ArcherFlyMaxSec);
}

}  // namespace

// ---- The body

QelAnimPlayInfo QelSkillUse::PlaySkillAnimation(const QelSkillRow& skill) {
  // This comes back untouched for items, for skills without a body animation and for melee skills,
  // whose clip is followed inside CoPlayType1Act instead.
  QelAnimPlayInfo play;
  if (!_anim || IsItemSkill(skill)) return play;
  const float castSec = QelSkillTiming::CastSeconds(skill);
  if (skill.IsMoveSpeedBuff() || skill.ShouldSkipBodyAnim()) {
    LogInfo("[Skill] '{}' type={}/{} anim=none", skill.szName, skill.dw1stTableType, skill.dw2ndTableType);
  } else if (IsMeleeSkill(skill)) {
    // An older act left running would see the new clip's serial, leave its loop and put the stance
    // over the new blow.
    _type1AnimCo.Stop();
    _type1AnimCo = Start(*this, CoPlayType1Act(&skill));
  } else if (!IsShotSkill(skill)) {
    QelSkillDirector::PlayCastAnim(skill, _anim.get(), castSec, &play);
  } else if (const std::string_view state = QelSkillDirector::ResolveShootState(skill, _anim.get()); !state.empty()) {
    LogInfo("[Skill] '{}' type={}/{} weapon={} anim={} cast={:.2f}", skill.szName, skill.dw1stTableType,
            skill.dw2ndTableType, _anim->Hands().AnimClass, state, castSec);
    play = _anim->PlayCast(state, QelSkillDirector::BodyFitSeconds(skill, _anim.get(), castSec));
  }
  return play;
}

Step QelSkillUse::CoPlayType1Act(const QelSkillRow* skill) {
  const float castSec = QelSkillTiming::CastSeconds(*skill);
  QelAnimPlayInfo play;
  if (QelSkillDirector::PlayType1Act(*skill, _anim.get(), castSec, &play)) {
    const double end = Clock::Game() + std::max(play.Total, kInstantCastSec);
    while (Clock::Game() < end && StillPlays(play)) co_await NextFrame();
    TakeStance();
  } else {
    const float fit = QelSkillDirector::BodyFitSeconds(*skill, _anim.get(), castSec);
    const std::string_view swing = _anim->AttackClipWithoutAdvance();
    LogInfo("[Skill] '{}' type1 fallback anim={} fit={:.2f}", skill->szName, swing, fit);
    _anim->PlayType1Hit(swing, false, fit);
  }
  // Stopping the coroutine from outside skips this line, so whoever does that must clear the flag,
  // as HandleMagicFail does.
  _player->AttackMoveAllowed = false;
}

// The serial tells this clip from a later one that also locks the body. A play that never began
// gives false, so loops waiting on it end at once.
bool QelSkillUse::StillPlays(const QelAnimPlayInfo& play) const {
  return play.Ok && _anim && _anim->IsActionLocked() && _anim->LastPlaySerial() == play.Serial;
}

void QelSkillUse::TakeStance() {
  if (!_anim) return;
  _anim->ClearCombatHold();
  _anim->PlayTargetStance();
}

// ---- The phases

Step QelSkillUse::CoFinishCast(Cast cast) {
  const QelSkillRow& skill = *cast.skill;
  _phase = Phase::WindUp;
  // A skill that shoots allows walking, any other locks it. The flag set here must be taken back
  // however the cast ends.
  _castSkill = _castFxSkill = &skill;
  (cast.shoots ? _player->AttackMoveAllowed : _player->CastMoveLocked) = true;

  const double began = Clock::Game();
  const float expected = ExpectedStrike(cast);
  const bool strikeDriven = cast.play.Ok && cast.play.HasStrike0();
  const auto struck = [&] { return strikeDriven && _anim && _anim->StrikeFired(cast.play.Serial, 0); };
  // With a strike expected at 0.6 s, the animation normally ends the wait and the timer steps in
  // at 0.9 s. Without a strike mark the timer alone decides, with no slack.
  const double deadline = began + expected + (strikeDriven ? StrikeFallbackSlackSec : 0);
  while (Clock::Game() < deadline && !struck()) {
    // The loop asks for the strike first, so a clip that has struck and ended within one frame is
    // not taken for an interrupted one.
    if (cast.play.Ok && _anim && !StillPlays(cast.play)) {
      LogInfo("[Skill] Cast '{}' interrupted before strike (+{:.3f}s)", skill.szName, Clock::Game() - began);
      InterruptCast();
      co_return;
    }
    co_await NextFrame();
  }
  LogInfo("[Skill] Strike0 '{}' +{:.3f}s expected={:.3f} via={} clipT={:.3f}", skill.szName, Clock::Game() - began,
          expected, struck() ? "anim" : "timer", _anim ? _anim->CurrentClipTime() : 0);
  if (!Strike(cast)) co_return;

  const bool flies = cast.shoots || skill.iFlyingFX > 0;
  if (flies) {
    // From this phase on moving no longer cancels the cast, since the request for the flight is
    // about to go out.
    _phase = Phase::Flying;
    SendFlying(cast, expected);
    const float lead = cast.shoots && SpendsArrows(skill) ? kArrowLeadSec : kSpellLeadSec;
    co_await Seconds(lead);
    // The target may have died or gone during the lead, so it is looked up again before the
    // effecting request.
    if (!FindTargetAgain(cast)) co_return;
  }

  _phase = Phase::Tail;
  SendEffecting(cast, flies);
  _player->CastMoveLocked = false;
  LogInfo("[Skill] Sent Effecting after cast '{}' id={} (await confirm)", skill.szName, skill.dwID);
  // The tail counts from the start of the cast, not from the strike: of a 1.4 s clip, 0.6 s are
  // left when the request goes out at 0.8 s.
  const double tailEnd = began + (cast.play.Ok ? cast.play.Total : expected);
  while (Clock::Game() < tailEnd && StillPlays(cast.play)) co_await NextFrame();
  EndCast(cast, tailEnd);
  LogInfo("[Skill] Cast tail done '{}' +{:.3f}s total={:.3f}", skill.szName, Clock::Game() - began, tailEnd - began);
}

float QelSkillUse::ExpectedStrike(const Cast& cast) const {
  const QelAnimPlayInfo& play = cast.play;
  // The clip's own strike mark comes first, then the release time of a shot, then the clip's
  // estimate. Only without a clip does the bare cast time count, and never less than an instant
  // cast.
  if (play.Ok && play.HasStrike0()) return play.StrikeAt;
  if (cast.shoots) return ResolveType2FlyWait(*cast.skill, play.Total);
  return play.Ok ? play.StrikeAt : std::max(cast.seconds, kInstantCastSec);
}

// False when the cast ends here.
bool QelSkillUse::Strike(Cast& cast) {
  const float tailShare = QelAnimTiming::CastFactor(cast.play.ClipLen, cast.play.Strike0);
  ArmCooldown(cast, QelAnimTiming::CooldownTotal(QelSkillTiming::RecastSeconds(*cast.skill), cast.seconds, tailShare));
  if (MoveBlocksSkill()) {
    InterruptCast();
    return false;
  }
  if (!cast.shoots) _player->CastMoveLocked = false;
  // The blow is struck, so walking away may now cut the clip short without cancelling the cast.
  if (cast.play.Ok && _anim) _anim->LetMovementEndAction();
  if (GameClient(Gate::Gameplay)) return FindTargetAgain(cast);
  AbandonCast();
  if (cast.shoots && _anim) _anim->InterruptAction();
  return false;
}

// A blow whose target has died meanwhile ends, and costs no cooldown.
bool QelSkillUse::FindTargetAgain(Cast& cast) {
  if (cast.place) return true;
  cast.target = QelMagicAnswers::FindActor(cast.targetId);
  // Only a melee skill needs a living target. Others go on without one, so cast.target may be null
  // even after true is returned.
  if (!IsMeleeSkill(*cast.skill) || SkillTarget{cast.targetId, cast.target}.StillLiving(*cast.skill)) return true;
  ClearCooldown(cast.skill->dwID);
  AbandonCast();
  return false;
}

void QelSkillUse::SendFlying(Cast& cast, float waited) {
  const QelSkillRow& skill = *cast.skill;
  const Data data = DataAt(cast.wirePlace, NextType2FlyIdx());
  Send(QelMagicOpcode::Flying, cast, IsMeleeSkill(skill) ? kBlowData : data);
  if (IsShotSkill(skill) || (cast.shoots && SpendsArrows(skill))) QelAudioMgr::Ensure().PlayArrow();
  LogInfo("[Skill] Sent Flying '{}' id={} tid={} pos=({},{},{}) idx={} wait={:.2f} clip={:.2f}", skill.szName,
          skill.dwID, cast.targetId, data[0], data[1], data[2], _type2FlyIdx, waited, cast.play.Total);
  _player->CastMoveLocked = false;
  // This must be set before SendEffecting copies the cast into the pending request, or the
  // confirmation would launch a second flight.
  cast.flightShown = skill.iFlyingFX >= 1 && cast.target && !cast.place;
  if (cast.flightShown) PlayFlight(cast);
}

void QelSkillUse::SendEffecting(const Cast& cast, bool flew) {
  const QelSkillRow& skill = *cast.skill;
  const int16_t index = flew ? _type2FlyIdx : int16_t{0};
  // The wait begins before anything is sent, so that an answer finds it in place.
  BeginPending(cast);
  if (IsShotSkill(skill) && !cast.place && skill.iNumArrow > 1) {
    _arrowHitsCo.Stop();
    _arrowHitsCo = Start(*this, CoArrowVolley(cast, index));
  } else if (IsMeleeSkill(skill)) {
    Send(QelMagicOpcode::Effecting, cast, kBlowData);
  } else {
    Send(QelMagicOpcode::Effecting, cast, DataAt(cast.wirePlace, index, index));
    // A flight is closed under the number its effecting request carried. A volley does this itself
    // after its last arrow.
    if (flew) Send(QelMagicOpcode::Fail, cast, DataAt(cast.wirePlace, QelSkillFailMsg::KillFlying, index));
  }
}

void QelSkillUse::EndCast(const Cast& cast, double tailEnd) {
  constexpr double kNearlyOverSec = 0.08;
  if (_anim) {
    // With 0.05 s left the blow counts as played out. With 0.2 s left, or another clip on the
    // body, it was cut short and the stance would disturb what follows.
    const bool playedOut = _anim->LastPlaySerial() == cast.play.Serial && tailEnd - Clock::Game() <= kNearlyOverSec;
    if (IsMeleeSkill(*cast.skill) && playedOut) TakeStance();
  }
  _phase = Phase::Idle;
  if (cast.shoots) _player->AttackMoveAllowed = false;
}

// ---- Flights

int16_t QelSkillUse::NextType2FlyIdx() {
  constexpr int16_t kLast = 30000;
  // The numbers run from 1 to 30000 and then start at 1 again. Zero is left out, as it marks a
  // cast that did not fly.
  _type2FlyIdx = int16_t(_type2FlyIdx % kLast + 1);
  return _type2FlyIdx;
}

// The first arrow always hits, the others of the fan when they land within the body.
Step QelSkillUse::CoArrowVolley(Cast cast, int16_t index) {
  constexpr float kShortestFlight = 0.02f;
  const QelSkillRow& skill = *cast.skill;
  // The landings are worked out once, at the start, while the body is looked up anew for each
  // arrow. Who steps aside meanwhile can escape the later ones.
  const std::vector<Vec3> landings = QelSkillDirector::ArrowLandings(&node(), cast.target.get(), skill.iNumArrow);
  const float flight = QelFxBundle::FlightSeconds(QelFxBundle::Chest(node()), landings.front());
  if (flight > kShortestFlight) co_await Seconds(flight);

  for (size_t arrow = 0; arrow < landings.size() && GameClient(Gate::Gameplay); ++arrow) {
    const Ref<Node> target = QelMagicAnswers::FindActor(cast.targetId);
    if (!target) break;
    if (arrow > 0) {
      const BodyCircle body = BodyCircle::Of(*target);
      // With a body radius of 1, an arrow landing 0.8 away hits. One at 1.3 is passed over and
      // takes neither a pause nor a flight number.
      if (const float off = GroundDistance(landings[arrow], body.centre); off > body.radius) {
        LogInfo("[Skill] Arrow {}/{} '{}' miss dist={:.1f} body={:.1f}", arrow + 1, landings.size(), skill.szName, off,
                body.radius);
        continue;
      }
      co_await Seconds(ArrowHitStaggerSec);
      // The target can vanish during the pause. The break still leads to the closing message
      // below.
      if (!target) break;
      index = NextType2FlyIdx();
    }
    Send(QelMagicOpcode::Effecting, cast, DataAt(target->WorldPos(), index, index));
    LogInfo("[Skill] Arrow {}/{} '{}' id={} idx={} hit", arrow + 1, landings.size(), skill.szName, skill.dwID, index);
  }
  Send(QelMagicOpcode::Fail, cast, DataAt(cast.wirePlace, QelSkillFailMsg::KillFlying, index));
}

// The hit shows once: when the flight arrives, or a little after it should have.
void QelSkillUse::PlayFlight(const Cast& cast) {
  constexpr float kGraceSec = 0.35f;
  QelFxBundle* flight = QelSkillDirector::PlayFlying(*cast.skill, &node(), cast.target.get());
  // The arrival and the timer hold copies of this function, so the flag lives behind a shared
  // pointer. A plain bool would be copied with each, and the hit would show twice.
  const auto showHit = [shown = std::make_shared<bool>(), skill = cast.skill, caster = Ref<Node>(node()),
                        target = cast.target] {
    if (!std::exchange(*shown, true)) QelSkillDirector::PlayEffecting(*skill, caster.get(), target.get());
  };
  if (flight) flight->OnArrived = showHit;
  // A target is required here; both callers check for it first.
  const Vec3 goal = QelFxBundle::Chest(cast.target);
  const float seconds = flight && flight->IsAlive() ? flight->FlightSecondsTo(goal)
                                                    : QelFxBundle::FlightSeconds(QelFxBundle::Chest(node()), goal);
  // This drops only the timer of an earlier flight, whose arrival can still show its hit. For a
  // flight of 0.6 s the new timer fires after 0.95 s.
  _flyFxCo.Stop();
  _flyFxCo = After(*this, seconds + kGraceSec, showHit);
}
