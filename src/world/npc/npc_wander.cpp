/*
 * Moves an NPC around its spawn point in a loop of two states: it stands until a timer runs out,
 * picks a destination, walks there and stands again. Configure has to come first, since it sets
 * the spawn point, the speed and the animator that the loop uses. Steps are planned in x and z,
 * and the height is found anew for each one.
 */
#include "world/npc/npc_wander.h"

#include "engine/assets/fields.h"
#include "engine/base/clock.h"
#include "engine/base/random.h"
#include "world/avatar/body/chr_clip_binder.h"
#include "world/npc/npc_unit.h"
#include "world/npc/npc_visual.h"
#include "world/units/character_ground_snap.h"
#include "world/units/ground_probe.h"

namespace {

constexpr std::string_view kIdle[] = {"0_basic", "0_base", "ANI_BREATH", "Idle"};
// The run clip comes last, so it serves only models that have none of the walk clips.
constexpr std::string_view kWalk[] = {"1_walk", "ANI_WALK", "Walk", "2_run"};
constexpr int kWalksBeforeHome = 2;

Random dice;

}  // namespace

void QelNpcWander::Fields(FieldList& f) {
  f("walkSpeed", &QelNpcWander::walkSpeed)("standTime", &QelNpcWander::standTime);
  f("turnSpeed", &QelNpcWander::turnSpeed)("arriveDistance", &QelNpcWander::arriveDistance);
  f("maxLeash", &QelNpcWander::maxLeash);
}

void QelNpcWander::Configure(Vec3 spawn, float scale, int actType) {
  _spawn = spawn;
  _wanders = actType == ActWander;
  if (!_wanders) return SetEnabled(false);
  // Scale 1 gives 2.2 and scale 2 gives 4.4. Anything below 0.5 counts as 0.5, whose 1.1 is then
  // raised to 1.2.
  walkSpeed = std::clamp(std::max(scale, 0.5f) * 2.2f, 1.2f, 4.5f);
  // The first wait is random, so NPCs configured together don't all set off at once.
  _standTimer = dice.Range(0.4f, standTime);
  _moving = false;
  const auto animator = node().Below<Animator>();
  _anim = animator && animator->IsEnabled() ? animator : nullptr;
  Play(kIdle);
}

void QelNpcWander::Update() {
  if (_moving) return Walk();
  _standTimer -= float(Clock::Delta());
  if (_standTimer <= 0) PickDestination();
}

void QelNpcWander::Walk() {
  if (GroundDistance(node().WorldPos(), _dest) <= arriveDistance) {
    _moving = false;
    _standTimer = standTime * dice.Range(0.7f, 1.3f);
    return Play(kIdle);
  }
  const Vec2 at = StepToward(node(), _dest, walkSpeed, turnSpeed);
  const auto unit = node().Get<QelNpcUnit>();
  node().SetWorldPos(unit ? unit->Plant(at.x, at.y)
                          : Vec3(at.x, QelCharacterGroundSnap::ResolveSurfaceY(at.x, at.y, NAN), at.y));
  Play(kWalk);
}

// At walkSpeed 2.2 the reach is 2, so each axis is rolled from -2 to 2. A roll of (0, 0) would be
// no walk at all and is replaced by 3 to 7 either way on both axes.
Vec2 QelNpcWander::RandomStep() const {
  const int reach = std::clamp(ToInt(RoundEven(walkSpeed)), 1, 1000);
  const Vec2 step(dice.Between(-reach, reach), dice.Between(-reach, reach));
  if (step != Vec2(0)) return step;
  const auto far = [] { return dice.Between(3, 7) * (dice.Unit() < 0.5 ? -1 : 1); };
  return Vec2(far(), far());
}

void QelNpcWander::PickDestination() {
  _dest = node().WorldPos();
  if (_patternFrame >= kWalksBeforeHome) {
    _dest = {_spawn.x, _dest.y, _spawn.z};
    _patternFrame = 0;
  } else {
    const Vec2 step = RandomStep();
    _dest += Vec3(step.x, 0, step.y);
    ++_patternFrame;
  }
  // A goal beyond the leash is pulled in along its line from the spawn to half the leash: with
  // maxLeash 100, one that is 120 away ends up 50 away. The raised count makes the next walk the
  // one home.
  if (const float away = GroundDistance(_dest, _spawn); away > maxLeash) {
    _dest = _spawn + (_dest - _spawn) * Vec3(1, 0, 1) * (maxLeash * 0.5f / away);
    _patternFrame = kWalksBeforeHome;
  }
  if (const auto ground = QelGroundProbe::TryGetHeight(_dest.x, _dest.z, _dest.y + 8, 30, _dest.y))
    _dest.y = ground->height;
  _moving = true;
  Play(kWalk);
}

void QelNpcWander::Play(std::span<const std::string_view> states) {
  const std::string_view state = NpcVisual::FirstState(_anim, states);
  if (!state.empty() && !QelChrClipBinder::IsName(_anim, state)) QelChrClipBinder::Play(_anim, state, 0.15f);
}
