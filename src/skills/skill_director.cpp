/*
 * Turns a skill row into effects, body animations and sounds, in the order in which a skill is
 * seen: the cast, the flight, the outcome. The cast puts its effects into fixed slots of the
 * caster, and StopCast, which the flight calls before its first arrow, finds them again by effect
 * number and slot. The animation functions pick a state that the body can play, fit its length to
 * the cast time and report how it was played. Nothing is remembered between calls, so joints,
 * effect numbers and weapon hands are worked out anew from the row and the driver.
 */
#include "skills/skill_director.h"

#include "engine/base/log.h"
#include "fx/audio_mgr.h"
#include "fx/fx_camera_shake.h"
#include "fx/fx_mgr.h"
#include "fx/fx_table.h"
#include "model/skills/skill_class_gate.h"
#include "model/skills/skill_kinds.h"
#include "model/skills/skill_timing.h"
#include "world/avatar/anim/player_anim_driver.h"
#include "world/avatar/body/ani_states.h"
#include "world/world_bootstrap.h"

namespace {

constexpr int32_t kCastFx = 2601, kHealCastFx = 2602, kItemFx = 701;
constexpr int32_t kSecondJointFactor = 1000;
constexpr float kItemFxSeconds = 3.2f;
// A play no longer than this counts as a body that has not moved.
constexpr float kShortestPlay = 0.01f;
constexpr float kFreeFlightMetres = 12, kFreeFlightHeight = 1.05f;
// 15 degrees, the angle between neighbouring arrows of a fan.
constexpr float kFanStep = std::numbers::pi_v<float> / 12;

// iSelfPart1 packs two joints into one number: 5006 gives 6 as the first and 5 as the second, and
// 6 alone gives 0 as the second, which PlayCastFx takes for none.
int32_t FirstJoint(const QelSkillRow& skill) { return skill.iSelfPart1 % kSecondJointFactor; }
int32_t SecondJoint(const QelSkillRow& skill) { return std::abs(skill.iSelfPart1 / kSecondJointFactor); }
// These two numbers stand for the ground instead of a part of the body, so PlayTarget needs a
// point for them.
bool IsGroundJoint(int32_t joint) { return joint == 254 || joint == 255; }

bool IsOwnBody(const Node* unit) { return unit && unit == QelWorldBootstrap::OwnBody(); }

// A given place wins over the target, and the target over the caster. The result is empty when all
// three are missing.
std::optional<Vec3> PlaceOf(std::optional<Vec3> place, const Node* target, const Node* caster) {
  if (place) return place;
  if (target) return target->WorldPos();
  if (caster) return caster->WorldPos();
  return std::nullopt;
}

void TriggerOnSelf(int32_t fxId, Node* unit, int32_t joint, int32_t slot) {
  QelFxMgr::Ensure().TriggerBundle(fxId, unit, joint, unit, joint, slot);
}

void TriggerOnGround(int32_t fxId, Node* caster, Vec3 place) {
  QelFxMgr::Ensure().TriggerBundleAt(fxId, caster, 0, place, 0, QelFxBundle::MoveNone, 0, true);
}

// A heal or item effect is stopped on the unit before it is triggered again, so that quick repeats
// do not pile up. An item's effect starts from the unit itself even when there is a caster, and is
// ended after 3.2 seconds.
void TriggerOnUnit(const QelSkillRow& skill, int32_t fxId, Node* caster, Node& unit) {
  QelFxMgr& effects = QelFxMgr::Ensure();
  if (QelSkillDirector::IsHealTargetFx(fxId) || IsItemSkill(skill)) effects.Stop(fxId, unit);
  Node* source = caster && !IsItemSkill(skill) ? caster : &unit;
  effects.TriggerBundle(fxId, source, skill.iTargetPart, unit, skill.iTargetPart);
  if (IsItemSkill(skill)) effects.StopAfter(fxId, unit, kItemFxSeconds);
}

QelFxBundle* FlyTo(const QelSkillRow& skill, Node* caster, Vec3 point) {
  return QelFxMgr::Ensure().TriggerBundleAt(skill.iFlyingFX, caster, FirstJoint(skill), point, 0,
                                            QelFxBundle::MoveFixed);
}

// An item shows 701 whatever its row says. Four area skills that share effect 801 get another one
// by the size of their id: 111757 gives 3211 and 211757 gives 3210. Other skills keep the row's
// number, which may be below 1 for no effect.
int32_t TargetFx(const QelSkillRow& skill) {
  constexpr int32_t kSharedFx = 801, kFirstNationFx = 3211, kSecondNationFx = 3210;
  constexpr uint32_t kWithNationFx[] = {111757, 112757, 211757, 212757}, kSecondNationIds = 200000;
  if (IsItemSkill(skill)) return kItemFx;
  if (skill.iTargetFX != kSharedFx || !IsAreaSkill(skill) || !std::ranges::count(kWithNationFx, skill.dwID))
    return skill.iTargetFX;
  return skill.dwID < kSecondNationIds ? kFirstNationFx : kSecondNationFx;
}

bool FxHasSound(int32_t fxId) {
  const QelFxEffectRow* row = fxId >= 1 ? QelFxTable::Find(fxId) : nullptr;
  return row && row->SoundId > 0;
}

// The first match decides, so a shot sounds like an arrow even if it also restores something.
int32_t HitSound(const QelSkillRow& skill) {
  constexpr int32_t kArrow = 5500, kHeal = 204, kBlow = 100, kSpell = 205;
  if (IsShotSkill(skill)) return kArrow;
  if (skill.IsHpVitalSkill() || skill.IsDurationHeal() || skill.IsMpVitalSkill()) return kHeal;
  return IsMeleeSkill(skill) ? kBlow : kSpell;
}

std::string_view StateOf(int32_t animId) { return animId >= 1 ? QelEAni::ToStateName(animId) : ""; }

// The first that the body can play; without a body, the first that has a name.
std::string_view PickExisting(const QelPlayerAnimDriver* anim, std::initializer_list<std::string_view> states) {
  // Empty names are passed over, so callers can list the state of a missing animation number
  // without testing it.
  for (const std::string_view state : states)
    if (!state.empty() && (!anim || anim->HasState(state))) return state;
  return "";
}

// Without a driver the hands come from the local player's equipment, whoever the caster is.
QelWeaponHands HandsOf(const QelPlayerAnimDriver* anim) {
  return anim ? anim->Hands() : QelWeaponAnimResolve::FromLocalEquipped();
}

}  // namespace

namespace QelSkillDirector {

bool IsAbilityTargetFx(int32_t fxId) {
  return (fxId >= 701 && fxId <= 703) || fxId == 3200 || fxId == 3201 || (fxId >= 32063 && fxId <= 32077);
}

bool IsHealTargetFx(int32_t fxId) { return (fxId >= 601 && fxId <= 603) || fxId == 605; }

// The target effect alone is enough for a heal. Otherwise the row must be of type 3 with a
// positive iStartDamage, and must not be hostile.
bool IsHealSkill(const QelSkillRow& skill) {
  return IsHealTargetFx(skill.iTargetFX) || (skill.IsTableType(3) && skill.iStartDamage >= 1 && !IsHostileSkill(skill));
}

// ---- The cast

int32_t RemapSelfFx(const QelSkillRow& skill, int32_t fxId) {
  // Only effect 2601 of a heal is replaced: by nothing for a rogue or an instant cast, by 2602 for
  // the rest. Other numbers pass through unchanged, even those below 1, so callers still have to
  // test the result.
  if (fxId != kCastFx || !IsHealSkill(skill)) return fxId;
  return QelSkillClassGate::IsRogueSkill(skill) || skill.CastSeconds() <= kInstantCastSec ? 0 : kHealCastFx;
}

// The result speaks for the body alone; the effect may be visible although this returns false.
bool PlayCast(const QelSkillRow& skill, Node* caster, QelPlayerAnimDriver* anim, float castSec, QelAnimPlayInfo* play) {
  PlayCastFx(skill, caster);
  return PlayCastAnim(skill, caster ? anim : nullptr, castSec, play);
}

void PlayCastFx(const QelSkillRow& skill, Node* caster) {
  if (!caster || IsItemSkill(skill) || IsMeleeSkill(skill)) return;
  // A speed buff shows a cast effect only when its target effect is one of the ability effects.
  if (skill.IsMoveSpeedBuff() && !IsAbilityTargetFx(skill.iTargetFX)) return;
  const int32_t fxId = RemapSelfFx(skill, skill.iSelfFX1);
  if (fxId < 1) return;
  TriggerOnSelf(fxId, caster, FirstJoint(skill), IdxCast1);
  // The same effect can run on two joints at once. Each has its own slot, or StopCast could not
  // address both.
  if (SecondJoint(skill) > 0) TriggerOnSelf(fxId, caster, SecondJoint(skill), IdxCast2);
}

void StopCast(const QelSkillRow& skill, Node* caster) {
  if (!caster) return;
  QelFxMgr& effects = QelFxMgr::Ensure();
  // Both numbers are tried because PlayCastFx may have started the replacement: a heal whose row
  // says 2601 runs as 2602. A replacement of 0 is skipped.
  for (const int32_t fxId : {skill.iSelfFX1, RemapSelfFx(skill, skill.iSelfFX1)}) {
    if (fxId < 1) continue;
    effects.Stop(caster, fxId, IdxCast1);
    effects.Stop(caster, fxId, IdxCast2);
  }
  if (skill.iSelfFX2 > 0) effects.Stop(caster, skill.iSelfFX2, IdxFinish);
}

// An instant or missing castSec falls back to the table's cast time, then to a swing of the
// weapon, then to one second without a driver. A caller that passes 0 therefore does not ask for a
// play of no length.
float BodyFitSeconds(const QelSkillRow& skill, const QelPlayerAnimDriver* anim, float castSec) {
  if (castSec <= kInstantCastSec) castSec = QelSkillTiming::CastSeconds(skill);
  if (castSec > kInstantCastSec) return castSec;
  return anim ? QelWeaponAnimResolve::SwingSeconds(anim->Hands(), anim->IsLocal()) : 1;
}

// The weapon's own start of a shot is returned without asking whether the body has it, which is
// why ResolveCastState sends the result through PickExisting once more.
std::string_view ResolveShootState(const QelSkillRow& skill, const QelPlayerAnimDriver* anim) {
  const std::string_view own = PickExisting(anim, {StateOf(skill.iSelfAnimID1), StateOf(skill.iSelfAnimID2)});
  return own.empty() ? QelWeaponAnimResolve::Type2ShootStart(HandsOf(anim)) : own;
}

std::string_view ResolveCastState(const QelSkillRow& skill, const QelPlayerAnimDriver* anim) {
  const int32_t animId = skill.iSelfAnimID1;
  if (animId <= 0) return "";
  const QelWeaponHands hands = HandsOf(anim);
  if (IsShotSkill(skill) && (hands.IsCrossbow || hands.IsLauncher))
    return PickExisting(anim, {ResolveShootState(skill, anim)});
  const bool ranged = hands.IsBow || hands.IsCrossbow || hands.IsLauncher;
  // Without a ranged weapon, a skill that is no shot must not take a shooting pose. It resolves to
  // no state, and the effects play alone.
  if (!ranged && !IsShotSkill(skill) && QelEAni::IsRangedShoot(animId)) return "";
  // The action remapped for the weapon is the last choice, after both animations of the row. A 0
  // here becomes an empty name and drops out.
  const int32_t forWeapon = QelEAni::IsWeaponSkill(animId) ? QelWeaponAnimResolve::RemapSkillAct(animId, hands) : 0;
  return PickExisting(anim, {StateOf(animId), StateOf(skill.iSelfAnimID2), StateOf(forWeapon)});
}

bool PlayCastAnim(const QelSkillRow& skill, QelPlayerAnimDriver* anim, float castSec, QelAnimPlayInfo* play) {
  // Cleared before the first return, so that after a failure the caller does not read the times of
  // an earlier play.
  if (play) *play = {};
  if (!anim || IsMeleeSkill(skill) || IsItemSkill(skill) || skill.IsMoveSpeedBuff() || skill.ShouldSkipBodyAnim())
    return false;
  const std::string_view state = ResolveCastState(skill, anim);
  if (state.empty()) return false;
  const float fit = BodyFitSeconds(skill, anim, castSec);
  const QelAnimPlayInfo played = anim->PlayCast(state, fit);
  LogInfo(
      "[Skill] '{}' id={} type={}/{} tableAnim={} played={} cast={:.2f} fit={:.2f} speed={:.3f} strikeAt={:.3f} "
      "total={:.3f}",
      skill.szName, skill.dwID, skill.dw1stTableType, skill.dw2ndTableType, skill.iSelfAnimID1, state,
      QelSkillTiming::CastSeconds(skill), fit, played.Speed, played.StrikeAt, played.Total);
  if (play) *play = played;
  return played.Ok && played.Total > kShortestPlay;
}

// The melee counterpart of PlayCastAnim. The act chosen for the weapon hands comes first, then the
// row's second animation, then its first; if the body has none of them, the driver's attack clip
// stands in.
bool PlayType1Act(const QelSkillRow& skill, QelPlayerAnimDriver* anim, float castSec, QelAnimPlayInfo* play) {
  if (play) *play = {};
  if (!anim || !anim->IsReady()) return false;
  const int act = anim->States().Type1Act(skill.iAct1, skill.iAct2, skill.iAct3, anim->Hands());
  std::string_view state = PickExisting(anim, {StateOf(act), StateOf(skill.iSelfAnimID2), StateOf(skill.iSelfAnimID1)});
  if (state.empty()) state = anim->AttackClipWithoutAdvance();
  if (state.empty()) return false;
  const float fit = BodyFitSeconds(skill, anim, castSec);
  const QelAnimPlayInfo played = anim->PlayType1Hit(state, true, fit);
  if (fit > kInstantCastSec && played.Ok) anim->MarkStretchedCast(skill.dwID);
  LogInfo(
      "[Skill] '{}' type1 act={}/{}/{}→{} anim={} cast={:.2f} fit={:.2f} speed={:.3f} dur={:.2f} strike0={:.3f} "
      "strikeAt={:.3f}",
      skill.szName, skill.iAct1, skill.iAct2, skill.iAct3, act, played.State, castSec, fit, played.Speed, played.Total,
      played.Strike0, played.StrikeAt);
  if (play) *play = played;
  return played.Total > kShortestPlay;
}

// ---- The flight

Vec3 FlatForward(const Node* unit) {
  // A unit that looks almost straight up or down has no usable flat direction: below a length of
  // 0.1 normalizing would be unstable, so +Z is returned, as it is for no unit.
  const Vec3 flat = unit ? unit->Forward() * Vec3(1, 0, 1) : Vec3(0);
  return glm::dot(flat, flat) > 0.01f ? glm::normalize(flat) : Vec3(0, 0, 1);
}

// Turns the flat way to the aim around the caster in steps of 15 degrees. With 5 arrows, pairs 1
// and 2 pass the test and give the aim, +15, -15, +30 and -30 degrees. With 4, only pair 1 passes,
// which leaves three points. One arrow or fewer gives the aim alone.
std::vector<Vec3> ArrowLandings(Node* caster, Node* target, int arrows) {
  constexpr int kMostArrows = 255;  // whatever a broken table says
  if (!caster) return {};
  const Vec3 origin = QelFxBundle::Chest(caster);
  const Vec3 ahead = FlatForward(caster) * kFreeFlightMetres;
  const Vec3 aim = target && target != caster ? QelFxBundle::Chest(target) : origin + ahead;
  Vec3 way = (aim - origin) * Vec3(1, 0, 1);
  // A target straight above or below leaves no flat way to turn, so the side arrows spread over
  // the free flight ahead.
  if (glm::dot(way, way) < 0.01f) way = ahead;

  std::vector<Vec3> points{aim};
  // The caster's axis at the height of the aim, so that the side arrows land level with the first.
  const Vec3 centre(origin.x, aim.y, origin.z);
  for (int pair = 1; 2 * pair < std::min(arrows, kMostArrows); ++pair)
    for (const float side : {1.f, -1.f})
      points.push_back(centre + glm::angleAxis(side * float(pair) * kFanStep, Vec3(0, 1, 0)) * way);
  return points;
}

// The first arrow is bound to the target when there is one besides the caster; the side arrows fly
// to fixed points. The caller gets the first one alone, and null also means that no side arrows
// were sent.
QelFxBundle* PlayFlying(const QelSkillRow& skill, Node* caster, Node* target) {
  if (!caster || skill.iFlyingFX < 1) return nullptr;
  StopCast(skill, caster);
  const Vec3 ahead = caster->WorldPos() + Vec3(0, kFreeFlightHeight, 0) + FlatForward(caster) * kFreeFlightMetres;
  const Ref<QelFxBundle> flight = target && target != caster
                                      ? QelFxMgr::Ensure().TriggerBundle(skill.iFlyingFX, caster, FirstJoint(skill),
                                                                         target, 0, 0, QelFxBundle::MoveFlex)
                                      : FlyTo(skill, caster, ahead);
  if (!flight || skill.iNumArrow < 2) return flight.get();
  const std::vector<Vec3> landings = ArrowLandings(caster, target, skill.iNumArrow);
  // The first landing belongs to the arrow already in flight. Skipping it is valid because a
  // caster exists here, so the list holds at least the aim.
  for (const Vec3 point : std::span(landings).subspan(1)) FlyTo(skill, caster, point);
  return flight.get();
}

// ---- The outcome

void PlayEffecting(const QelSkillRow& skill, Node* caster, Node* target, std::optional<Vec3> place) {
  PlayFinish(skill, caster);
  PlayTarget(skill, caster, target, place);
  PlayHitSound(skill, caster, target, place);
}

void PlayFinish(const QelSkillRow& skill, Node* caster) {
  const int32_t fxId = RemapSelfFx(skill, skill.iSelfFX2);
  if (caster && fxId >= 1) TriggerOnSelf(fxId, caster, skill.iSelfPart2, IdxFinish);
}

void PlayTarget(const QelSkillRow& skill, Node* caster, Node* target, std::optional<Vec3> place) {
  const int32_t fxId = TargetFx(skill);
  if (fxId < 1) return;
  const bool onGround = IsGroundJoint(skill.iTargetPart);
  QelFxCameraShake::CheckEarthFx(fxId, IsOwnBody(caster), onGround && IsOwnBody(target));
  const std::optional<Vec3> point = PlaceOf(place, target, caster);
  if (onGround) {
    if (point) TriggerOnGround(fxId, caster, *point);
    // A ground effect ends here even without a point, so it is not hung on a unit instead.
    return;
  }
  // When cast and outcome share one effect, the cast's copy has to go first, or both would show
  // together.
  if (fxId == skill.iSelfFX1) StopCast(skill, caster);
  if (place || IsAreaSkill(skill)) return TriggerOnGround(fxId, caster, point.value_or(Vec3(0)));
  if (Node* unit = target ? target : caster) TriggerOnUnit(skill, fxId, caster, *unit);
}

void PlayHitSound(const QelSkillRow& skill, Node* caster, Node* target, std::optional<Vec3> place) {
  // One effect with a sound of its own is enough to leave out the general hit sound, which would
  // otherwise play over it.
  if (FxHasSound(skill.iTargetFX) || FxHasSound(skill.iFlyingFX) || FxHasSound(skill.iSelfFX2)) return;
  QelAudioMgr::Play(HitSound(skill), PlaceOf(place, target, caster));
}

}  // namespace QelSkillDirector
