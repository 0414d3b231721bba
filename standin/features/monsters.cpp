// Monsters: they stroll around their posts, go for whoever comes near or hits them, give up far from home, and come
// back some time after their death.
#include "model/skills/skill_row.h"
#include "model/units/npc_names.h"
#include "net/records/own_character_records.h"
#include "standin/server/feature.h"
#include "standin/world/walk.h"

namespace {

// Moves the monsters one tick at a time. For each npc a short-lived Monster is made around the
// world, the zone and the npc, so what must last from tick to tick is kept in Npc. A tick first
// walks towards the goal, then decides: one on its way home takes no notice of anybody, one with a
// foe chases it, and the rest stroll after a pause. Giving up only starts the way home; Arrive
// restores the hp there and forgets the foe.
constexpr float kStrollRadius = 6;
constexpr float kLeash = 25;
constexpr float kStrollSpeed = 1.5f;
constexpr float kChaseSpeed = 3;
constexpr float kReturnSpeed = 4;
constexpr double kStrikeSeconds = 2;
constexpr double kRespawnSeconds = 10;
constexpr double kMissChance = 0.05;

bool calm = false;

class Monster {
 public:
  Monster(World& world, Zone& zone, Npc& npc) : _world(world), _zone(zone), _npc(npc) {}

  void Tick() {
    if (_npc.Dead()) return AwaitRespawn();
    if (_npc.goal) _npc.at = Toward(_npc.at, *_npc.goal, _npc.speed * float(World::kTickSeconds));
    // An empty goal equals no position, so this holds only for a walker that is exactly at its
    // goal.
    if (_npc.goal == _npc.at) Arrive();
    // Comes after the step, so a monster that is calm or returning still finishes its walk.
    if (calm || !_npc.kind->monster || _npc.kind->attack == 0 || _npc.returning) return;
    if (!_npc.foe) Notice();
    if (_npc.foe) return Chase();
    if (!_npc.goal && _world.Now() >= _npc.restsUntil) Stroll();
  }

 private:
  Vec3 Home() const { return {_npc.home.x, 0, _npc.home.z}; }

  void Arrive() {
    _npc.goal.reset();
    _npc.restsUntil = _world.Now() + _world.random.Range(2, 7);
    if (!std::exchange(_npc.returning, false)) return;
    _npc.hp = _npc.kind->hp;
    _npc.foe.reset();
  }

  void Stroll() { _world.Walk(_zone, _npc, SomewhereAround(Home(), kStrollRadius, _world.random), kStrollSpeed); }

  // Bots have to strike first, or a crowd would never be left in peace.
  void Notice() {
    for (const Hero* hero : _world.Heroes())
      if (hero->connection && Present(*hero) && FlatDistance(hero->At(), _npc.at) < _npc.kind->notices)
        _npc.foe = hero->SocketId;
  }

  bool Present(const Hero& hero) const { return hero.zone == _zone.id && !hero.Dead() && !hero.hidden; }

  float ChaseSpeed() const {
    // The curse is a percentage: 50 gives a speed of 1.5, and 0 or less leaves the full speed of
    // 3.
    const int32_t percent = _npc.Cursed(&QelSkillRow::iMoveSpeed, _world.Now());
    return percent > 0 ? kChaseSpeed * float(percent) / 100 : kChaseSpeed;
  }

  void Chase() {
    Hero* foe = _world.FindHero(*_npc.foe);
    if (!foe || !Present(*foe) || FlatDistance(_npc.at, Home()) > kLeash) return GiveUp();
    const float reach = _npc.kind->Reach(), distance = FlatDistance(_npc.at, foe->At());
    if (distance <= reach) Strike(*foe);
    // With a reach of 2 it stands when more than 1.2 and up to 2 away. Closer than that it strikes
    // as well, but moves out to 1.5.
    if (distance <= reach && distance > reach * 0.6f) return Stand();
    // Below 0.1 the way is too short to divide by, so a fixed direction serves.
    const Vec3 apart = distance > 0.1f ? FlatWay(foe->At(), _npc.at) / distance : Vec3(0, 0, 1);
    const Vec3 beside = foe->At() + apart * (reach * 0.75f);
    const bool onCourse = _npc.goal && _npc.speed == ChaseSpeed() && FlatDistance(*_npc.goal, beside) < 0.5f;
    if (!onCourse) _world.Walk(_zone, _npc, beside, ChaseSpeed());
  }

  // Its foe may have come towards it, and would soon be inside it.
  void Stand() {
    if (_npc.goal) _world.Walk(_zone, _npc, _npc.at, kChaseSpeed);
  }

  void GiveUp() {
    _npc.returning = true;
    _world.Walk(_zone, _npc, Home(), kReturnSpeed);
  }

  void Strike(Hero& foe) {
    if (_world.Now() < _npc.strikesAt) return;
    // Set before the dice are thrown, so a miss costs the two seconds too.
    _npc.strikesAt = _world.Now() + kStrikeSeconds;
    const bool hits = _world.random.Unit() >= kMissChance;
    const int32_t attack = _npc.kind->attack + _npc.Cursed(&QelSkillRow::iAttack, _world.Now());
    // An attack of 50 against an armour of 100 does 50 * 100 / 200 = 25, and a hit does at least
    // 1.
    const int32_t damage = std::max(attack * 100 / (100 + foe.Armour()), 1);
    const auto outcome = damage >= foe.Hp ? QelAttackResult::TargetDead : QelAttackResult::Success;
    _world.TellZone(_zone.id, BlowOf(_npc.id, foe.SocketId, hits ? outcome : QelAttackResult::Fail));
    if (hits) SetHp(_world, foe, foe.Hp - damage, QelNpcName(_npc.kind->id));
  }

  void AwaitRespawn() {
    // A dead npc comes here on every tick; the flag lets only the first one set the timer.
    if (!std::exchange(_npc.respawns, false)) return;
    // The id is captured and not the npc, so nothing here depends on that object still being there
    // after ten seconds.
    _world.After(kRespawnSeconds, [&world = _world, &zone = _zone, id = _npc.id] { world.Respawn(zone, id); });
  }

  World& _world;
  Zone& _zone;
  Npc& _npc;
};

void Tick(World& world) {
  for (Zone& zone : world.Zones())
    for (auto& [id, npc] : zone.npcs) Monster(world, zone, npc).Tick();
}

void Calm(World&, Hero&, Words words) { calm = Number(words[1]) != 0; }

const FeatureRegistration kMonsters({
    .commands = {{"calm", "0|1", "monsters neither stroll nor fight", Calm}},
    .tick = Tick,
});

}  // namespace
