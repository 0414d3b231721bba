/*
 * Runs the automatic hunt for as long as _hunt holds a value. Update lets Tick through when its
 * timer is due; Tick settles the origin and the caster, heals, gives buffs precedence over
 * fighting, and leaves the town check for last, because that may end the hunt and empty _hunt. The
 * numbers come from HuntRules and the targets from HuntTargets, while casts go out through
 * _caster. What was cast or refused is remembered in the deadlines of _hunt, which later ticks
 * consult before they try the same skill again.
 */
#include "ui/screens/autohunt/genie_runtime.h"

#include "engine/base/log.h"
#include "fx/genie_fx.h"
#include "fx/genie_range_decal.h"
#include "model/autohunt/genie_options.h"
#include "model/items/consumables.h"
#include "model/items/item_database.h"
#include "model/skills/moral.h"
#include "model/skills/skill_cooldowns.h"
#include "model/skills/skill_database.h"
#include "model/skills/skill_timing.h"
#include "model/units/player_state.h"
#include "model/units/targetable.h"
#include "net/game_client/game_client.h"
#include "net/session/net_session.h"
#include "skills/skill_transform.h"
#include "skills/skill_use.h"
#include "ui/screens/autohunt/genie_hud.h"
#include "ui/screens/autohunt/hunt_supplies.h"
#include "ui/screens/autohunt/hunt_targets.h"
#include "world/units/buff_runtime.h"
#include "world/units/combat_controller.h"
#include "world/units/local_player.h"
#include "world/world_bootstrap.h"

namespace {

using Options = QelGenieOptions;

// Seconds.
constexpr float kPotionGap = 1.4f, kSupportGap = 0.45f, kRefusedAttackGap = 0.35f;
// A refused cast is locked for a fixed time, since the skill's own cast and recast times say
// nothing about when a refusal will pass.
constexpr float kRefusedAttackLock = 1.4f, kRefusedRecoveryLock = 1.6f, kRefusedSupportLock = 8;
constexpr float kFailLock = 2.2f, kFailHold = 10, kHoldThatStays = 8;
constexpr float kHammerGap = 8, kNoHammerGap = 1;
constexpr float kBuffAlmostOver = 2;

// Metres.
constexpr float kLeastActivityRange = 4, kLeastAttackRange = 1.5f, kLeastMarkerRadius = 1.5f;
// The margin keeps a character at the edge of the range from being called back for every small
// step; the second value is how near the anchor counts as having returned.
constexpr float kLeashMargin = 1, kAtAnchor = 1.5f;

constexpr uint8_t kRegeneInTown = 1;

// Tries the world's own body first, then the caster's node, then the first local player; null when
// none of them is there.
Node* PlayerObject() {
  if (Node* body = QelWorldBootstrap::OwnBody()) return body;
  if (const auto* caster = QelSkillUse::Instance()) return &caster->node();
  const auto player = First<QelLocalPlayer>();
  return player ? &player->node() : nullptr;
}

// While the world is being entered, the body may be there without having its place yet.
std::optional<Vec3> PlayerPlace() {
  const auto* world = QelWorldBootstrap::Instance();
  const Node* body = PlayerObject();
  if (!body || (world && world->Entering())) return std::nullopt;
  return body->WorldPos();
}

// Accepts null, because End and Attack hand over whatever Find returned.
void StandStill(QelLocalPlayer* player) {
  if (!player) return;
  if (auto* combat = player->Combat()) combat->EndContinuousAttack(false);
  player->ClearCombatMoveTarget();
}

void RunTo(QelLocalPlayer& player, Vec3 point) {
  player.SetRunning(true);
  player.SetCombatMoveTarget(point);
}

}  // namespace

// ---- Beginning and end

void QelGenieRuntime::Begin(std::shared_ptr<QelGenieOptions> options) {
  _opt = options ? std::move(options) : std::make_shared<QelGenieOptions>();
  _opt->EnsureDefaults();
  // Locks, turn order and origin all start empty, so Settle below takes the present place as the
  // new origin.
  _hunt = Hunt();
  // Without a decal to resize, RefreshRangeDecal shows one at the new origin; the old one would
  // only have changed its radius.
  _rangeDecal = nullptr;
  Options::Running = true;
  if (auto* player = QelLocalPlayer::Find()) player->EndJourney();
  Settle();
  LogInfo("[Zever] Runtime ON");
}

void QelGenieRuntime::End() {
  // A second call, or one without a hunt, does nothing. The state goes first, so a failure
  // reported while the cast is interrupted below finds no hunt in OnSkillFail and is ignored.
  if (!_hunt) return;
  _hunt.reset();
  Options::Running = false;
  StandStill(QelLocalPlayer::Find());
  if (auto* caster = QelSkillUse::Instance()) caster->InterruptCast();
  RemoveTraces();
  LogInfo("[Zever] Runtime OFF");
}

void QelGenieRuntime::Destroyed() {
  // After End there is nothing left to undo. Otherwise only the flag and the traces are cleared;
  // the character and its cast are left alone here.
  if (!_hunt) return;
  Options::Running = false;
  RemoveTraces();
}

// Catches up with a character that came into the world after the hunt began.
void QelGenieRuntime::Settle() {
  // Taken once per hunt. While PlayerPlace has no answer it stays empty and is asked for again at
  // the next tick.
  if (!_hunt->origin) _hunt->origin = PlayerPlace();
  // The comparison subscribes once per caster and moves on to a new one when the instance has
  // changed.
  if (QelSkillUse* caster = QelSkillUse::Instance(); caster && _caster != caster) {
    _caster = caster;
    caster->OnMagicFail.Set(*this, &QelGenieRuntime::OnSkillFail);
  }
  // The flag for the warning lies outside Hunt, so a missing body is logged once for this object
  // and not once per hunt or tick.
  if (Node* body = PlayerObject())
    QelGenieFx::Show(*body);
  else if (!std::exchange(_loggedMissingHost, true))
    LogWarning("[Zever] fx host missing");
  RefreshRangeDecal();
}

// May be called without a hunt or before the origin is known; then it does nothing, and Settle
// catches up at a later tick.
void QelGenieRuntime::RefreshRangeDecal() {
  if (!_hunt || !_hunt->origin) return;
  const float radius = std::max<float>(_opt->ActRange(), kLeastMarkerRadius);
  if (_rangeDecal)
    _rangeDecal->SetRadius(radius);
  else
    _rangeDecal = QelGenieRangeDecal::ShowAt(*_hunt->origin, radius);
}

void QelGenieRuntime::RemoveTraces() {
  // Clearing _caster matters as much as dropping the handler: Settle subscribes only when the
  // instance differs from it, so the next hunt would otherwise hear of no failures.
  if (_caster) _caster->OnMagicFail.Drop(*this);
  _caster = nullptr;
  Node* body = PlayerObject();
  if (body) QelGenieFx::Hide(*body);
  QelGenieRangeDecal::Hide(body);
  _rangeDecal = nullptr;
}

void QelGenieRuntime::Update() {
  // Death or a closed gate only pauses the hunt: origin and locks are kept, and it goes on once
  // both conditions have passed.
  if (!_hunt || QelPlayerState::Current().IsDead || !GameClient(Gate::Gameplay)) return;
  if (_hunt->tick.Due(Clock::Game())) Tick();
}

// A sitting character spends the tick on standing up. Upkeep has to stay last, since it can reset
// _hunt, which the other steps read without a check.
void QelGenieRuntime::Tick() {
  Settle();
  if (auto* player = QelLocalPlayer::Find(); player && player->IsSitting()) return player->EnsureStanding();
  Recover();
  if (!Support()) Attack();
  Upkeep();
}

// ---- Skills

QelGenieRuntime::Slotted QelGenieRuntime::Resolve(uint32_t id) {
  // Looks for a skill first and for a scroll's skill second. The skill stays null for an empty
  // slot or an unknown id, and callers must test it before IsReady or Extend, which dereference
  // it.
  if (id == 0) return {};
  const QelSkillRow* skill = QelSkillDatabase::Find(id);
  if (!skill && Options::IsScrollItem(id))
    skill = QelSkillDatabase::Find(QelConsumables::ResolveConsumableSkillId(QelItemDatabase::Resolve(id)));
  return {id, skill};
}

HuntRules::SkillTimes QelGenieRuntime::TimesOf(const QelSkillRow& skill) {
  return {.cast = QelSkillTiming::CastSeconds(skill),
          .recast = QelSkillTiming::RecastSeconds(skill),
          .duration = float(skill.iDuration)};
}

// False without a caster as well, so whoever gets true may use _caster directly.
bool QelGenieRuntime::CasterIdle() const { return _caster && !_caster->IsCasting() && !_caster->HasPending(); }

// Both ids have to be free, as a scroll can be blocked under its item id or under the skill behind
// it.
bool QelGenieRuntime::IsReady(Slotted slotted) const {
  const auto waits = [this](uint32_t id) {
    return _hunt->locks.Running(id, Clock::Game()) || QelSkillCooldowns::IsOn(id);
  };
  return !waits(slotted.id) && !waits(slotted.skill->dwID);
}

// Needs _caster to be set; the callers make sure of that beforehand. The result tells whether the
// cast was accepted, which decides between a lock from the skill's times and a fixed one.
bool QelGenieRuntime::Cast(const QelSkillRow& skill) {
  return IsRegionMoral(skill.iTarget) ? _caster->UseAt(skill, HuntTargets::AimPoint(skill)) : _caster->Use(skill);
}

void QelGenieRuntime::Extend(HuntRules::Deadlines& deadlines, Slotted slotted, float seconds) {
  deadlines.Extend(slotted.id, Clock::Game(), seconds);
  deadlines.Extend(slotted.skill->dwID, Clock::Game(), seconds);
}

void QelGenieRuntime::OnSkillFail(uint32_t skillId) {
  if (!_hunt) return;
  const double now = Clock::Game();
  _hunt->locks.Extend(skillId, now, kFailLock);
  // With 5 s left the hold is stretched to 10 s; with 9 s left it stays at 9, so a hold that is
  // already long enough isn't moved by the failure.
  if (_hunt->supportHolds.Left(skillId, now) <= kHoldThatStays) _hunt->supportHolds.Extend(skillId, now, kFailHold);
}

// ---- Recovery

void QelGenieRuntime::Recover() {
  const QelPlayerState& me = QelPlayerState::Current();
  const int hp = HuntRules::Percent(me.Hp, me.HpMax);
  const int mp = HuntRules::Percent(me.Mp, me.MpMax);
  // The gap starts only after something was used, and it is shared by all three kinds. Potions
  // don't wait for the caster; the recovery skills below do.
  if (Clock::Game() >= _hunt->nextPotionAt && UsePotion(hp, mp)) _hunt->nextPotionAt = Clock::Game() + kPotionGap;
  if (!_opt->Wire.RecoveryMode || !CasterIdle()) return;
  // An accepted healing skill ends the step. If none was ready or it was refused, mana still gets
  // its chance in the same tick.
  if (hp < _opt->SkillRecoveryRate() && CastRecoverySkill(true)) return;
  if (mp < _opt->SkillRecoveryRate()) CastRecoverySkill(false);
}

bool QelGenieRuntime::UsePotion(int hpPercent, int mpPercent) {
  const QelGenieWire& wire = _opt->Wire;
  // Health comes before mana and mana before the familiar. A use that fails falls through to the
  // next kind, and at most one succeeds per call.
  const auto use = [&](Options::Vital kind) { return HuntSupplies::UseItemOrSkill(wire.VitalSkill[kind]); };
  if (wire.VitalMode[Options::Hp] && hpPercent <= _opt->PotionRate(Options::Hp) && use(Options::Hp)) return true;
  if (wire.VitalMode[Options::Mp] && mpPercent <= _opt->PotionRate(Options::Mp) && use(Options::Mp)) return true;
  const std::optional<int> satisfaction = HuntSupplies::FamiliarSatisfaction();
  if (!satisfaction) return false;
  // Two separate reasons to feed: the rate set for the familiar, if that mode is on, or plain
  // hunger, if feeding is switched on. Both use the same slot.
  const bool belowRate = HuntRules::SatisfactionPercent(*satisfaction) < _opt->PotionRate(Options::Pet);
  const bool hungry = wire.Other[Options::FeedFamiliar] && HuntRules::IsHungry(*satisfaction);
  return ((wire.VitalMode[Options::Pet] && belowRate) || hungry) && use(Options::Pet);
}

bool QelGenieRuntime::CastRecoverySkill(bool forHp) {
  for (const uint32_t id : _opt->Wire.RecoverySkill) {
    const Slotted slotted = Resolve(id);
    if (!slotted.skill || Options::IsPotionItem(id)) continue;
    const bool heals = slotted.skill->IsHpVitalSkill();
    // A skill that restores both counts as healing, so it is not chosen for low mana.
    const bool fits = forHp ? heals : !heals && slotted.skill->IsMpVitalSkill();
    if (!fits || !IsReady(slotted)) continue;
    const bool accepted = Cast(*slotted.skill);
    // The first ready skill settles the call even when refused. Its lock of 1.6 s then lets the
    // next tick reach a later slot.
    Extend(_hunt->locks, slotted, accepted ? HuntRules::RecoveryLock(TimesOf(*slotted.skill)) : kRefusedRecoveryLock);
    return accepted;
  }
  return false;
}

// ---- Buffs

bool QelGenieRuntime::Support() {
  const QelGenieWire& wire = _opt->Wire;
  const bool assists = wire.AssistMode && std::ranges::any_of(wire.AssistSkill, [](uint32_t id) { return id != 0; });
  if ((!assists && wire.TransformSkillId == 0) || !_caster) return false;
  // A cast under way, of whatever kind, holds the attack back, so that no new attack skill gets in
  // ahead of the buffs.
  if (!CasterIdle()) return true;
  const std::vector<uint32_t> wanted = WantedSupports();
  // Between two rounds nothing is cast, but a missing buff still makes the attack wait.
  if (Clock::Game() < _hunt->nextAssistAt)
    return std::ranges::any_of(wanted, [this](uint32_t id) { return IsMissing(id); });
  // The search stops at the first buff accepted, so there is one per round. A refused one doesn't
  // stop it.
  const bool cast = std::ranges::any_of(wanted, [this](uint32_t id) { return IsMissing(id) && CastSupport(id); });
  _hunt->nextAssistAt = Clock::Game() + (cast ? kSupportGap : SupportSleep());
  return cast;
}

std::vector<uint32_t> QelGenieRuntime::WantedSupports() const {
  const QelGenieWire& wire = _opt->Wire;
  // The transformation stands first and so is cast first. It may be 0, as may the slots below;
  // IsMissing turns those down.
  std::vector<uint32_t> wanted{wire.TransformSkillId};
  for (size_t slot = 0; wire.AssistMode && slot < wire.AssistSkill.size(); ++slot)
    if (!wire.AssistParty[slot] || HuntSupplies::InParty()) wanted.push_back(wire.AssistSkill[slot]);
  return wanted;
}

bool QelGenieRuntime::IsMissing(uint32_t supportId) const {
  const Slotted slotted = Resolve(supportId);
  if (!slotted.skill) return false;
  const QelSkillRow& skill = *slotted.skill;
  // Other skills in an assist slot are passed over, or they would be cast again and again for want
  // of a buff to find. The transformation is exempt from this test.
  if (supportId != _opt->Wire.TransformSkillId && !Options::IsSupportBuff(skill) && !Options::IsScrollSkill(skill))
    return false;
  if (QelSkillTransform::ActiveSkillId == skill.dwID) return false;  // a disguise is no buff
  const QelBuffRuntime* buffs = QelBuffRuntime::Instance();
  if (buffs && (buffs->HasActiveBuff(skill, kBuffAlmostOver) || buffs->HasSkill(supportId, kBuffAlmostOver)))
    return false;
  // The hold covers buffs that the lookup above doesn't show, for instance right after the cast.
  const auto held = [this](uint32_t id) { return _hunt->supportHolds.Running(id, Clock::Game()); };
  return !held(supportId) && !held(skill.dwID) && IsReady(slotted);
}

// Only for ids that IsMissing has accepted: the skill is used here without a test for null.
bool QelGenieRuntime::CastSupport(uint32_t supportId) {
  const Slotted slotted = Resolve(supportId);
  if (!Cast(*slotted.skill)) {
    Extend(_hunt->supportHolds, slotted, kRefusedSupportLock);
    _hunt->locks.Extend(supportId, Clock::Game(), kRefusedSupportLock);
    return false;
  }
  // The hold follows the buff's duration and the lock its recast: 60 s and 10 s give a hold of 60
  // s and a lock of 10 s.
  Extend(_hunt->supportHolds, slotted, HuntRules::SupportHold(TimesOf(*slotted.skill)));
  Extend(_hunt->locks, slotted, HuntRules::SupportLock(TimesOf(*slotted.skill)));
  return true;
}

float QelGenieRuntime::SupportSleep() const {
  // Collects what is left of holds and of running buffs, so that the next round falls near the
  // first one to end.
  std::vector<float> remainders = _hunt->supportHolds.AllLeft(Clock::Game());
  if (const QelBuffRuntime* buffs = QelBuffRuntime::Instance())
    for (const uint32_t id : _opt->Wire.AssistSkill)
      if (id != 0) remainders.push_back(buffs->RemainingForSkill(id));
  return HuntRules::SupportSleep(remainders);
}

// ---- Fighting

float QelGenieRuntime::ActivityRange() const { return std::max<float>(_opt->ActRange(), kLeastActivityRange); }

// None when no slot holds an attack skill.
std::optional<float> QelGenieRuntime::LongestAttackReach() const {
  std::optional<float> longest;
  for (const uint32_t id : _opt->Wire.AttackSkill)
    if (const QelSkillRow* skill = QelSkillDatabase::Find(id); skill && Options::IsAttackSkill(*skill))
      longest = std::max(longest.value_or(0), QelSkillTiming::Reach(*skill));
  return longest;
}

void QelGenieRuntime::Attack() {
  QelLocalPlayer* player = QelLocalPlayer::Find();
  const std::optional<float> reach = LongestAttackReach();
  // Attack skills in the slots keep the hunt fighting even with the attack mode off. This comes
  // before the null test because StandStill accepts null.
  if (!_opt->Wire.AttackMode && !reach) return StandStill(player);
  if (!player || !player->Combat() || !_hunt->origin) return;

  const HuntTargets::Camp camp{.anchor = *_hunt->origin, .range = ActivityRange()};
  const Vec3 here = player->node().WorldPos();
  const float strayed = glm::distance(here, camp.anchor);
  // With a range of 10 m the character is called back beyond 11 m, and the cast is broken off so
  // that it can run.
  if (strayed > camp.range + kLeashMargin) {
    StandStill(player);
    if (_caster) _caster->InterruptCast();
    return RunTo(*player, camp.anchor);
  }
  if (const QelTargetable* target = HuntTargets::Choose(camp, here, _opt->Wire.Other[Options::PartyLeader]))
    return Fight(*player, target->node().WorldPos(), reach.value_or(0));
  StandStill(player);
  // Without a target it walks home, but not for the last 1.5 m.
  if (strayed > kAtAnchor) RunTo(*player, camp.anchor);
}

void QelGenieRuntime::Fight(QelLocalPlayer& player, Vec3 target, float skillReach) {
  const Vec3 here = player.node().WorldPos();
  const HuntRules::Plan plan =
      HuntRules::PlanFight({.basicAttack = _opt->AutoRAttack() && !_opt->Wire.Other[Options::BasicAttackOff],
                            .attackRange = std::max<float>(_opt->AttackRange(), kLeastAttackRange),
                            .activityRange = ActivityRange(),
                            .skillReach = skillReach,
                            .distance = glm::distance(here, target)});
  if (!plan.strikes) player.Combat()->EndContinuousAttack(false);  // first, since it also ends the walk
  // The point is worked out anew at each tick, so the walk follows a moving target.
  if (plan.approachTo)
    RunTo(player, HuntRules::PointBefore(target, here, *plan.approachTo));
  else
    player.ClearCombatMoveTarget();
  // A bow without arrows or mana ends the attack at once, and each time the player is told.
  if (plan.strikes && (!_caster || _caster->HasSuppliesToShoot() || _hunt->emptyShot.Due(Clock::Game())))
    player.Combat()->BeginContinuousAttack(false);
  if (plan.casts && Clock::Game() >= _hunt->nextSkillAt) TryCastAttackSkills();
}

// The skills take turns: the search goes on behind the one that was tried last.
void QelGenieRuntime::TryCastAttackSkills() {
  if (!CasterIdle() || _caster->IsAimingRegion()) return;
  // Works on a copy in which the filled slots are moved together: 0, 7, 0, 9 becomes 7, 9 with a
  // count of 2. With a count of 0 the loop doesn't run, so there is no division by zero.
  auto filled = _opt->Wire.AttackSkill;
  const auto count = size_t(std::remove(filled.begin(), filled.end(), 0u) - filled.begin());
  if (_hunt->attackCursor >= count) _hunt->attackCursor = 0;
  for (size_t step = 0; step < count; ++step) {
    const size_t place = (_hunt->attackCursor + step) % count;
    const Slotted slotted{filled[place], QelSkillDatabase::Find(filled[place])};
    if (!slotted.skill || !Options::IsAttackSkill(*slotted.skill) || !IsReady(slotted)) continue;
    // Moves on even if the cast is refused, so one stubborn skill can't keep the others from their
    // turn.
    _hunt->attackCursor = place + 1;
    const bool accepted = Cast(*slotted.skill);
    const HuntRules::SkillTimes times = TimesOf(*slotted.skill);
    Extend(_hunt->locks, slotted, accepted ? HuntRules::AttackLock(times) : kRefusedAttackLock);
    // The lock concerns this skill alone; this gap holds back all attack skills.
    _hunt->nextSkillAt = Clock::Game() + (accepted ? HuntRules::AttackGap(times) : kRefusedAttackGap);
    return;
  }
}

// ---- Town, repairs and time

void QelGenieRuntime::Upkeep() {
  // Stays set once a party was seen, so TownReason still learns of it after the party is gone.
  _hunt->sawParty |= HuntSupplies::InParty();
  // Returns at once, as the hunt may be over and the lines below need _hunt.
  if (const auto reason = HuntSupplies::TownReason(*_opt, _hunt->sawParty); !reason.empty())
    return TryTownReturn(reason);
  const auto& flags = _opt->Wire.Other;
  const bool hammerDue = flags[Options::UseHammer] && Clock::Game() >= _hunt->hammerAt;
  // Another 8 s pass after a hammer was used, but only 1 s after a failed try.
  if (hammerDue && (!_caster || CasterIdle()) && HuntSupplies::NeedsRepair())
    _hunt->hammerAt = Clock::Game() + (HuntSupplies::UseMagicHammer() ? kHammerGap : kNoHammerGap);
  const QelGenieHud* hud = QelGenieHud::Instance();
  // Tried at each tick within the time window until it succeeds, then no more in this hunt.
  if (flags[Options::UseSpirit] && !_hunt->spiritUsed && hud && HuntRules::WantsSpirit(hud->RemainSeconds()))
    _hunt->spiritUsed = QelGenieHud::TryUseGenieSpirit(GameClient(Gate::Gameplay));
}

void QelGenieRuntime::TryTownReturn(std::string_view reason) {
  QelGameClient* game = GameClient(Gate::Gameplay);
  // Tested before End, so without a connection the hunt goes on and the next tick can try again.
  if (!game) return;
  End();
  if (auto* hud = QelGenieHud::Instance()) hud->NotifyStopped(fmt::format("Zever: {}", reason));
  game->SendRegene(kRegeneInTown);
}
