/*
 * Picks the monster to attack and the ground point for area skills from the live targetable units.
 * Choose prefers the party leader's recent target, then the present selection, then the nearest
 * monster, and selects whatever it newly picks. AimPoint finds a place first and then corrects its
 * height by a ground probe. The selection in QelTargetable::Current is the state that both share,
 * so an area skill is aimed at a hostile unit that Choose has selected.
 */
#include "ui/screens/autohunt/hunt_targets.h"

#include "engine/base/clock.h"
#include "engine/scene/node.h"
#include "model/skills/moral.h"
#include "model/skills/skill_row.h"
#include "model/social/party_state.h"
#include "model/units/player_state.h"
#include "model/units/targetable.h"
#include "ui/screens/autohunt/hunt_supplies.h"
#include "world/units/ground_probe.h"
#include "world/units/local_player.h"
#include "world/units/remote_player_state.h"
#include "world/units/user_world.h"

using HuntTargets::Camp;

namespace {

constexpr double kLeaderAttackAge = 4;
constexpr float kAimSearchRadius = 18, kAimAhead = 6;
constexpr float kProbeAbove = 8, kProbeDrop = 40;

float Distance(const QelTargetable& unit, Vec3 point) { return glm::distance(unit.node().WorldPos(), point); }

// Accepts null, so callers can pass the result of a lookup unchecked. Units that are marked for
// manual selection only are left out.
bool IsPrey(const QelTargetable* unit) {
  return unit && !unit->IsPlayer && unit->ServerIsTarget() && !unit->ManualSelect && !unit->IsDead &&
         unit->ServerId >= 1;
}

bool InCamp(const QelTargetable& unit, const Camp& camp) { return Distance(unit, camp.anchor) <= camp.range; }

// Of equally near ones the first.
QelTargetable* NearestPrey(Vec3 point, float nearerThan, const Camp* camp) {
  // The limit shrinks to each nearer unit found. The comparison is strict, so a unit at exactly
  // the starting limit is not taken.
  QelTargetable* nearest = nullptr;
  for (QelTargetable* unit : QelTargetable::Live()) {
    if (!IsPrey(unit) || !unit->IsHostile() || (camp && !InCamp(*unit, *camp))) continue;
    if (const float distance = Distance(*unit, point); distance < nearerThan) {
      nearerThan = distance;
      nearest = unit;
    }
  }
  return nearest;
}

// Null unless the leader is someone else whose state is known and whose last target is still
// living prey inside the camp.
QelTargetable* LeadersTarget(const Camp& camp) {
  QelUserWorld* others = QelUserWorld::Instance();
  if (!others || !HuntSupplies::InParty()) return nullptr;
  const auto& members = QelPartyState::Current().Members;
  const auto leader = std::ranges::find_if(members, &QelPartyMember::IsLeader);
  if (leader == members.end() || leader->SocketId < 0 || leader->SocketId == QelPlayerState::Current().SocketId)
    return nullptr;
  const QelRemotePlayerState* state = others->TryGetState(leader->SocketId);
  // An attack 3 seconds old is still followed; one 5 seconds old is not.
  if (!state || Clock::Real() - state->LastCombatAt > kLeaderAttackAge || state->LastAttackTarget <= 0) return nullptr;
  QelTargetable* unit = QelTargetable::FindByServerId(state->LastAttackTarget);
  return IsPrey(unit) && unit->IsAlive() && InCamp(*unit, camp) ? unit : nullptr;
}

// Dropping the height leaves almost nothing when the player faces nearly straight up or down. A
// squared length under 0.01, so a length under 0.1, gives the fixed direction instead, which also
// avoids normalising a zero vector.
Vec3 FlatFacing(const QelLocalPlayer* player) {
  constexpr float kNearlyVertical = 0.01f;
  const Vec3 facing = player ? player->node().Forward() * Vec3(1, 0, 1) : Vec3(0);
  return glm::dot(facing, facing) < kNearlyVertical ? Vec3(0, 0, 1) : glm::normalize(facing);
}

// Skills that are not aimed at an area of enemies land where the player stands.
Vec3 PlaceToAimAt(const QelSkillRow& skill) {
  const QelLocalPlayer* player = QelLocalPlayer::Find();
  const Vec3 here = player ? player->node().WorldPos() : Vec3(0);
  if (skill.iTarget != MoralAreaEnemy) return here;
  const QelTargetable* target = QelTargetable::Current.get();
  // The null camp lifts the camp's limits: here only the distance from the player counts.
  if (!target || target->IsPlayer || !target->IsHostile()) target = NearestPrey(here, kAimSearchRadius, nullptr);
  return target ? target->node().WorldPos() : here + FlatFacing(player) * kAimAhead;
}

}  // namespace

QelTargetable* HuntTargets::Choose(const Camp& camp, Vec3 player, bool followsLeader) {
  if (QelTargetable* led = followsLeader ? LeadersTarget(camp) : nullptr; led && QelTargetable::Current != led)
    QelTargetable::Select(led);
  QelTargetable* target = QelTargetable::Current.get();
  // Two circles of the same radius apply, one around the player and one around the anchor. With a
  // range of 25, prey 20 from the player but 30 from the anchor is given up. A leader's target
  // selected above has to pass this too.
  if (IsPrey(target) && Distance(*target, player) <= camp.range && InCamp(*target, camp)) return target;
  target = NearestPrey(player, camp.range, &camp);
  if (target) QelTargetable::Select(target);
  return target;
}

Vec3 HuntTargets::AimPoint(const QelSkillRow& areaSkill) {
  Vec3 point = PlaceToAimAt(areaSkill);
  // The point carries the height of a unit or of the player, which need not match the ground
  // there. When the probe finds nothing, that height stays.
  if (const auto ground = QelGroundProbe::TryGetHeight(point.x, point.z, point.y + kProbeAbove, kProbeDrop))
    point.y = ground->height;
  return point;
}
