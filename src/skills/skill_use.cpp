/*
 * Carries a skill of the own character from the key press to the first request to the server.
 * UseWith finds the row for the own class and checks it, then goes to a unit or to an area, whose
 * place is either given or chosen with the region marker. Both ways fill a Cast: BeginCast
 * announces it and leaves the rest to a coroutine, while CastInstant sends the effect at once and
 * waits for confirmation. InterruptCast undoes whatever is under way.
 */
#include "skills/skill_use.h"

#include "engine/base/log.h"
#include "engine/base/text.h"
#include "items/service/item_service.h"
#include "model/autohunt/genie_options.h"
#include "model/chat/msg_bus.h"
#include "model/skills/skill_class_gate.h"
#include "model/skills/skill_cooldowns.h"
#include "model/skills/skill_database.h"
#include "model/skills/skill_kinds.h"
#include "model/skills/skill_timing.h"
#include "model/texts/ui_text.h"
#include "model/units/player_state.h"
#include "net/game_client/game_client.h"
#include "net/session/net_session.h"
#include "net/wire/sub_opcodes.h"
#include "skills/region_aim.h"
#include "skills/skill_director.h"
#include "skills/skill_target.h"
#include "skills/skill_transform.h"
#include "world/avatar/anim/player_anim_driver.h"
#include "world/avatar/body/blink_fx.h"
#include "world/units/buff_runtime.h"
#include "world/units/local_player.h"

namespace {

QelPlayerState& Me() { return QelPlayerState::Current(); }
bool HasOwnId() { return QelSocketId::IsValid(Me().SocketId); }

bool Refuse(std::string_view why) {
  QelMsgBus::SkillFail(why);
  return false;
}

// The skill as the own class has it.
const QelSkillRow* ForOwnClass(const QelSkillRow& named) {
  // Items belong to no class and pass as they are. A null result has already been explained to the
  // player.
  if (IsItemSkill(named)) return &named;
  const QelSkillRow* skill = QelSkillClassGate::ResolveForLocalPlayer(named);
  if (!skill) {
    Refuse(QelText::SkillFailWrongClass());
    LogWarning("[Skill] Class gate blocked id={} (no remapped skill for job)", named.dwID);
  } else if (skill->dwID != named.dwID) {
    LogInfo("[Skill] Remapped id {} → {} '{}' (class={})", named.dwID, skill->dwID, skill->szName, Me().ClassId);
  }
  return skill;
}

bool HasNeedItem(const QelSkillRow& skill) {
  constexpr uint32_t kFirstItemId = 1000;  // the numbers below name no item
  if (skill.dwNeedItem < kFirstItemId) return true;
  // Type 5 asks for iNeedStone pieces, at least one; other skills ask for a single piece, whatever
  // iNeedStone says.
  return Me().CountInventoryItem(skill.dwNeedItem) >= (skill.IsTableType(5) ? std::max(skill.iNeedStone, 1) : 1);
}

int CountArrows() {
  constexpr int kUnlimited = 9999;
  if (QelItemService::HasUnlimitedArrow()) return kUnlimited;
  int count = Me().CountInventoryItem(ArrowItemId);
  // Worn arrows count as well, and a worn stack with a count of 0 still counts as one.
  for (const QelItemData& worn : Me().Equipped)
    if (worn.ItemId == ArrowItemId) count += std::max<int>(worn.Count, 1);
  return count;
}

bool HasArrowsFor(const QelSkillRow& skill) {
  // Skills that use no arrows pass. An iNumArrow of 0 still asks for one arrow.
  return skill.dwExhaustItem != ArrowItemId || CountArrows() >= std::max(skill.iNumArrow, 1);
}

// A basic attack with a bow or the like is a skill, too.
const QelSkillRow* BasicShot(const QelWeaponHands& hands) {
  // Null for other weapons, which have no basic shot. When the table lacks the id for the class,
  // 102003 is tried before giving up.
  if (!hands.IsLauncher && !hands.IsBow) return nullptr;
  constexpr uint32_t kLauncherShot = 102009, kFirstShot = 102003;
  const uint32_t skillId = hands.IsLauncher ? kLauncherShot : QelSkillClassGate::ResolveArcheryBasicId(Me().ClassId);
  const QelSkillRow* skill = QelSkillDatabase::Find(skillId);
  if (!skill) skill = QelSkillDatabase::Find(kFirstShot);
  if (!skill) LogWarning("[Skill] Ranged R-attack missing table id={}", skillId);
  return skill;
}

bool HasCastTime(const QelSkillRow& skill) {
  // A negative iSelfAnimID1 makes the skill instant, whatever its cast time.
  return skill.iSelfAnimID1 >= 0 && QelSkillTiming::CastSeconds(skill) > kInstantCastSec;
}

int32_t Rounded(float value) { return ToInt(std::nearbyint(value)); }

}  // namespace

// Has to come before any use: without a player UseWith refuses everything, while the driver may be
// null. Death goes through the same path as any other interruption.
void QelSkillUse::Bind(QelLocalPlayer& player, QelPlayerAnimDriver* anim) {
  _player = player;
  _anim = anim;
  Me().Died.Set(*this, &QelSkillUse::InterruptCast);
}

// ---- The checks. Their order decides which refusal the player reads.

bool QelSkillUse::UseWith(const QelSkillRow& named, std::optional<Vec3> place) {
  if (named.dwID == 0 || !_player) return false;
  if (QelBlinkFx::LocalBlinking()) return Refuse("You cannot use skills while under spawn protection.");
  // A casting phase whose coroutine has stopped would not end by itself, so it is cleared before
  // the checks can stumble over it.
  if (!QelGenieOptions::Running && IsCasting() && !_castCo.Running()) InterruptCast();
  const QelSkillRow* skill = ForOwnClass(named);
  // The named id travels along with the resolved row because cooldowns are kept under both.
  if (!skill || !MayUse(*skill, named.dwID)) return false;
  if (!IsAreaSkill(*skill)) return CastAtTarget(*skill, named.dwID);
  return place ? CastRegionAt(*skill, *place) : BeginRegionAim(*skill);
}

// Death, a spell under way, a running cooldown and a missing connection refuse without a message;
// the other checks tell the player why. Items skip the checks for sitting, disguise and a running
// spell.
bool QelSkillUse::MayUse(const QelSkillRow& skill, uint32_t namedId) const {
  const bool ofClass = !IsItemSkill(skill);
  if (Me().IsDead) return false;
  if (ofClass && _player->IsSitting()) return Refuse(QelText::SkillFailSit());
  if (ofClass && QelSkillTransform::BlocksOtherSkills() && skill.dwID != QelSkillTransform::ActiveSkillId)
    return Refuse(QelText::SkillFailEndCombo());
  if (!HasNeedItem(skill)) return Refuse(QelText::SkillFailEndCombo());
  if (QelSkillClassGate::IsCommanderSkill(skill) && !QelSkillClassGate::IsWarCommander(Me()))
    return Refuse("Only the war commander can use this skill.");
  if (ofClass && IsSpellMagic()) return false;
  if (QelSkillCooldowns::IsOn(skill.dwID) || QelSkillCooldowns::IsOn(namedId)) return false;
  if (skill.iExhaustMSP > 0 && Me().Mp < skill.iExhaustMSP) return Refuse(QelText::SkillFailMp());
  return GameClient(Gate::Gameplay) != nullptr;
}

bool QelSkillUse::CastAtTarget(const QelSkillRow& skill, uint32_t namedId) {
  const std::optional<SkillTarget> target = SkillTarget::Resolve(skill, node());
  if (!target || !HasOwnId()) return false;
  if (IsShotSkill(skill) && !HasArrowsFor(skill)) return Refuse(QelText::SkillFailNoArrow());
  if (IsMeleeSkill(skill) && !target->StillLiving(skill)) return false;
  // Has to be noted before MoveBlocksSkill reads it. A stick already held at the press is no wish
  // to cancel, so a running player can still cast.
  _stickHeldAtCast = _player->WantsToMove();
  if (!IsItemSkill(skill)) {
    if (MoveBlocksSkill()) return Refuse("Skill cancelled.");
    InterruptBasicForSkill(skill);
    _player->EnsureStanding();
    Face(target->body);
  }

  Cast cast{.skill = &skill, .aliasId = namedId, .targetId = target->id, .target = target->body};
  // The target's position goes to the server alone. The cast's place stays empty, since that would
  // make it an area cast.
  if (IsShotSkill(skill) && target->body) cast.wirePlace = target->body->WorldPos();
  // A shot goes through BeginCast even without a cast time.
  if (IsShotSkill(skill) || (!IsItemSkill(skill) && HasCastTime(skill)))
    BeginCast(cast);
  else
    CastInstant(cast);
  return true;
}

bool QelSkillUse::UseRangedBasicAttack() {
  const QelWeaponHands hands = QelWeaponAnimResolve::FromLocalEquipped();
  const QelSkillRow* skill = BasicShot(hands);
  if (!skill) return false;
  const std::string_view weapon = hands.IsCrossbow ? "crossbow" : hands.IsLauncher ? "launcher" : "bow";
  LogInfo("[Combat] Ranged R-attack id={} '{}' weapon={}", skill->dwID, skill->szName, weapon);
  return Use(*skill);
}

bool QelSkillUse::HasSuppliesToShoot() const {
  const QelSkillRow* skill = BasicShot(QelWeaponAnimResolve::FromLocalEquipped());
  // True without a bow or launcher, as there is no shot that needs supplies.
  return !skill || (HasArrowsFor(*skill) && Me().Mp >= skill->iExhaustMSP);
}

// ---- Areas

bool QelSkillUse::IsAimingRegion() const { return _regionAim && _regionAim->Active(); }

void QelSkillUse::CancelRegionAim() {
  if (_regionAim) _regionAim->Cancel(true);
}

// A second press of the same skill ends the aiming.
bool QelSkillUse::BeginRegionAim(const QelSkillRow& skill) {
  _regionAim = node().Need<QelRegionAim>();
  if (_regionAim->Active() && _regionAim->Skill()->dwID == skill.dwID) {
    CancelRegionAim();
    return false;
  }
  _regionAim->Begin(skill);
  LogInfo("[Skill] Region aim '{}' id={} radius={}", skill.szName, skill.dwID, skill.iRadius);
  return true;
}

void QelSkillUse::ConfirmRegionAim(Vec3 place) {
  if (!IsAimingRegion()) return CancelRegionAim();
  const QelSkillRow& skill = *_regionAim->Skill();
  // A place out of reach leaves the aiming active, so the player can choose another.
  if (!CheckValidDistance(skill, node(), place, 0)) return;
  // The marker is not hidden here because it becomes the target of the cast. The skill reference
  // points to the table row, so it outlives the aiming.
  _regionAim->Cancel(false);
  SendAtPosition(skill, place, _regionAim->Marker());
}

bool QelSkillUse::CastRegionAt(const QelSkillRow& skill, Vec3 place) {
  // Checked before the aiming is cancelled, so that a refused place leaves it as it was.
  if (!HasOwnId() || !CheckValidDistance(skill, node(), place, 0)) return false;
  CancelRegionAim();
  SendAtPosition(skill, place, nullptr);
  return true;
}

void QelSkillUse::SendAtPosition(const QelSkillRow& skill, Vec3 place, Ref<Node> marker) {
  // Asked again although MayUse has done so: between the start of the aiming and the release, a
  // cooldown may have begun or the connection may have gone.
  if (!HasOwnId() || !GameClient(Gate::Gameplay) || QelSkillCooldowns::IsOn(skill.dwID)) return;
  _stickHeldAtCast = _player->WantsToMove();
  if (MoveBlocksSkill()) return QelMsgBus::SkillFail("Skill cancelled.");
  if (!IsItemSkill(skill) && IsSpellMagic()) return;
  InterruptBasicForSkill(skill);
  _player->EnsureStanding();
  // The marker has to be at the place before Face turns the body towards it.
  if (marker) marker->SetWorldPos(place);
  Face(marker);

  const Cast cast{.skill = &skill, .target = marker, .place = place, .wirePlace = place};
  if (IsShotSkill(skill) || HasCastTime(skill))
    BeginCast(cast);
  else
    CastInstant(cast);
}

// ---- The first request

void QelSkillUse::InterruptBasicForSkill(const QelSkillRow& skill) {
  // Items and buffs on oneself let a running swing finish, and a spell under way is not cut off
  // here.
  if (IsItemSkill(skill) || skill.IsSelfBuffSkill() || IsSpellMagic()) return;
  if (_anim && _anim->IsActionLocked()) _anim->InterruptAction();
}

void QelSkillUse::Face(Ref<Node> target) {
  if (!target) return;
  // Height is dropped so that the body stays upright. Closer than 0.1 metres there is no clear
  // direction, and the old rotation stays.
  const Vec3 way = (target->WorldPos() - node().WorldPos()) * Vec3(1, 0, 1);
  if (glm::dot(way, way) > 0.01f) node().SetWorldRot(LookRotation(way));
}

void QelSkillUse::CastInstant(Cast cast) {
  const QelSkillRow& skill = *cast.skill;
  const bool blow = IsMeleeSkill(skill) && !cast.place;
  // The cooldown runs from the request on, before the server has answered; ClearCooldown can take
  // it back.
  ArmCooldown(cast, QelSkillTiming::RecastSeconds(skill));
  if (blow) {
    _player->AttackMoveAllowed = true;
    PlaySkillAnimation(skill);
    cast.bodyShown = true;
  } else {
    _castFxSkill = &skill;
    cast.bodyShown = QelSkillDirector::PlayCast(skill, &node(), _anim.get(), 0);
  }
  // The wait is set up before the request leaves, so that an answer finds it.
  BeginPending(cast);
  const Data data = blow ? kBlowData : DataAt(cast.wirePlace);
  Send(QelMagicOpcode::Effecting, cast, data);
  // An area cast ends here. What follows, the used item and the buff assumed ahead of the server's
  // answer, concerns casts at a unit.
  if (cast.place)
    return LogInfo("[Skill] Sent Effecting '{}' id={} pos=({},{},{})", skill.szName, skill.dwID, data[0], data[1],
                   data[2]);

  QelItemService::ConsumeUsedItem(skill);
  LogInfo("[Skill] Sent Effecting '{}' id={} tid={} (await confirm)", skill.szName, skill.dwID, cast.targetId);
  if (QelBuffRuntime::IsTrackableBuff(skill) && ShouldApplyType4ToSelf(cast)) QelBuffRuntime::Ensure().Assume(skill);
}

void QelSkillUse::BeginCast(Cast cast) {
  const QelSkillRow& skill = *cast.skill;
  cast.seconds = QelSkillTiming::CastSeconds(skill);
  // An area skill with a flying effect shoots as well, even if it is no shot by kind.
  cast.shoots = IsShotSkill(skill) || (cast.place && skill.iFlyingFX > 0);
  if (!IsShotSkill(skill)) {
    _player->HaltMovementForCast();
    cast.bodyShown = IsMeleeSkill(skill)
                         ? QelSkillDirector::PlayType1Act(skill, _anim.get(), cast.seconds, &cast.play)
                         : QelSkillDirector::PlayCast(skill, &node(), _anim.get(), cast.seconds, &cast.play);
  }
  // Catches shots, which skipped the block above, and shooting area skills for which no cast
  // animation could be played.
  if (cast.shoots && !cast.bodyShown) {
    cast.play = PlaySkillAnimation(skill);
    cast.bodyShown = true;
  }

  // The server reads the cast time of an area from another word.
  constexpr size_t kAreaTenths = 6, kTenths = 7, kFasterPercent = 8;
  Data data = cast.place ? DataAt(*cast.place) : Data{};
  // The time goes out in tenths of a second, so 1.5 seconds become 15.
  data[cast.place ? kAreaTenths : kTenths] = Rounded(cast.seconds * 10);
  data[kFasterPercent] = QelSkillTiming::CastData8(skill);
  Send(QelMagicOpcode::Casting, cast, data);
  // The old coroutine is stopped before its handle is replaced, or two of them could finish casts
  // side by side.
  _castCo.Stop();
  _castCo = Start(*this, CoFinishCast(cast));
}

QelSkillUse::Data QelSkillUse::DataAt(Vec3 place, int32_t d3, int32_t d4) {
  // The server gets whole metres in 16 bits: 103.6 becomes 104.
  const auto metres = [](float value) { return int16_t(Rounded(value)); };
  return {metres(place.x), metres(place.y), metres(place.z), d3, d4};
}

void QelSkillUse::Send(uint8_t sub, const Cast& cast, const Data& data) {
  if (auto* game = GameClient(Gate::Gameplay))
    game->SendMagicProcess(sub, cast.skill->dwID, Me().SocketId, cast.targetId, data);
}

// ---- Cooldowns

void QelSkillUse::ArmCooldown(const Cast& cast, float seconds) {
  // Both ids are blocked, so that neither the named skill nor its version for the class can be
  // pressed again. The pair is remembered because ClearCooldown is given just one of them.
  QelSkillCooldowns::Arm(cast.skill->dwID, seconds);
  QelSkillCooldowns::Arm(cast.aliasId, seconds);
  _aliases[cast.skill->dwID] = cast.aliasId;
}

void QelSkillUse::ClearCooldown(uint32_t skillId) {
  QelSkillCooldowns::Clear(skillId);
  // Takes the pair out of the map in one step; an id without an entry clears nothing more.
  if (const auto alias = _aliases.extract(skillId)) QelSkillCooldowns::Clear(alias.mapped());
}

// ---- Cancelling

const QelSkillRow* QelSkillUse::CurrentSkill() const {
  if (_castFxSkill) return _castFxSkill;
  return _pending ? _pending->skill : nullptr;
}

bool QelSkillUse::MoveBlocksSkill() const {
  if (QelGenieOptions::Running) return false;
  // An item that is being used does not mind walking.
  if (const QelSkillRow* skill = CurrentSkill(); IsCasting() && skill && IsItemSkill(*skill)) return false;
  // Only a movement begun after the press counts, as _stickHeldAtCast covers a stick that was held
  // all along.
  return _player->WantsToMove() && !_stickHeldAtCast;
}

bool QelSkillUse::CancelForMove() {
  if (!Rules().movingCancels || !MoveBlocksSkill()) return false;
  InterruptCast();
  return true;
}

void QelSkillUse::InterruptCast() {
  // The server is told first, while the phase still shows that it is waiting; AbandonCast resets
  // the phase at the end.
  if (Rules().serverWaits && HasOwnId())
    Send(QelMagicOpcode::Fail, {.skill = _castSkill, .targetId = Me().SocketId},
         DataAt(Vec3(0), QelSkillFailMsg::Casting));
  _castCo.Stop();
  _type1AnimCo.Stop();
  // Has to read the phase before AbandonCast as well: during a cast _castSkill names the effects
  // to stop, otherwise the skill whose effects were shown last.
  if (const QelSkillRow* shown = IsCasting() ? _castSkill : _castFxSkill) QelSkillDirector::StopCast(*shown, &node());
  _arrowHitsCo.Stop();
  ClearPendingWaitOnly();
  if (_anim) _anim->InterruptAction();
  CancelRegionAim();
  AbandonCast();
}

void QelSkillUse::AbandonCast() {
  // The phase is reset even without a player. The two movement flags are released together, or the
  // character would stay locked after an interrupted cast.
  _phase = Phase::Idle;
  if (!_player) return;
  _player->CastMoveLocked = false;
  _player->AttackMoveAllowed = false;
}
