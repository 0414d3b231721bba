/*
 * Runs one server NPC: orders come in through Bind, MoveTo, PlayAttack and SetHp, and Update
 * carries them out frame by frame. A living unit ends its attack, has its feet seated on the
 * ground and walks; a dead one only decays. The attack lock ties these together: while it lasts,
 * walking waits and PlayLoop refuses, and EndAttack then takes up walk or idle again. Playback
 * relies on the clip names that CacheAnim finds. MarkDead starts the death clip, Decay freezes its
 * end, fades the corpse and has the world remove it, and Revive makes the unit live again.
 */
#include "world/npc/npc_unit.h"

#include "engine/base/clock.h"
#include "engine/base/random.h"
#include "engine/render/renderer.h"
#include "fx/audio_mgr.h"
#include "fx/npc_look_sound_db.h"
#include "kit/pick.h"
#include "model/units/targetable.h"
#include "net/records/npc_info_packet.h"
#include "world/avatar/body/chr_clip_binder.h"
#include "world/npc/npc_symbol_fx.h"
#include "world/npc/npc_visual.h"
#include "world/npc/npc_wander.h"
#include "world/npc/npc_world.h"
#include "world/units/character_ground_snap.h"
#include "world/units/click_volume.h"

namespace {

using Binder = QelChrClipBinder;

constexpr std::string_view kIdle[] = {"0_basic", "ANI_BREATH", "ANI_IDLE", "ANI_BREATH0", "basic"};
constexpr std::string_view kWalk[] = {"1_walk", "ANI_WALK", "walk"};
constexpr std::string_view kRun[] = {"2_run", "ANI_RUN", "run"};
constexpr std::string_view kAttack[] = {"4_attack0",     "ANI_STRUCK0",         "ANI_ATTACK",
                                        "ANI_ATTACK_A0", "ANI_NAKED_ATTACK_A0", "attack0"};
constexpr std::string_view kAttackAlt[] = {"5_attack1", "ANI_STRUCK1", "ANI_STRUCK2", "ANI_ATTACK_WITH_NAKED_WHEN_MOVE",
                                           "attack1"};
constexpr std::string_view kDeath[] = {
    "10_dead0",        "10_dead1", "11_dead0", "11_dead1", "12_dead0", "ANI_DEAD_ROLL", "ANI_DEAD_KNOCKDOWN",
    "ANI_DEAD_NEATLY", "ANI_DIE",  "ANI_DEAD", "dead0",    "dead1",    "die",           "death"};

constexpr float kLeastSpeed = 0.05f;
constexpr float kRunFromSpeed = 3.2f;
constexpr float kWalkClipSpeed = 1.5f;  // metres a second at which the clips' feet don't slide
constexpr float kRunClipSpeed = 4;
constexpr float kTurnSpeed = 540;
constexpr float kArriveDistance = 0.12f;
constexpr float kMostLift = 2.8f;
constexpr double kLongestDeathClip = 8;
constexpr float kLastFrame = 0.999f;

// Exact names go first, then a clip with one of the words in its name that the animator can play.
// Without words only the exact names count.
std::string FindState(Ref<Animator> animator, std::span<const std::string_view> names,
                      std::initializer_list<std::string_view> words = {}) {
  if (const std::string_view named = NpcVisual::FirstState(animator, names); !named.empty()) return std::string(named);
  for (const auto& clip : Binder::ClipsOf(animator))
    if (clip && ContainsAny(clip->name, words) && Binder::Has(animator, clip->name)) return clip->name;
  return "";
}

// One of a pair of sounds, or the other when the look lacks it.
int32_t Either(int32_t first, int32_t second, bool preferSecond) {
  // Sounds 5 and 0 with the second preferred swap to 0 and 5, and 5 is the answer. With both
  // missing it is a number not above 0, which PlaySound ignores.
  if (preferSecond) std::swap(first, second);
  return first > 0 ? first : second;
}

}  // namespace

Vec2 StepToward(Node& walker, Vec3 target, float speed, float turnDegreesPerSecond) {
  const Vec3 from = walker.WorldPos();
  const Vec2 way(target.x - from.x, target.z - from.z);
  const float distance = glm::length(way);
  if (distance <= 0.01f) return {target.x, target.z};
  const float seconds = float(Clock::Delta());

  const Vec3 forward = walker.Forward();
  const float yaw = glm::degrees(std::atan2(forward.x, forward.z));
  // The remainder takes the shorter way round: from 170 to -170 degrees it is 20, not -340.
  const float turn = std::remainder(glm::degrees(std::atan2(way.x, way.y)) - yaw, 360.f);
  const float mostTurn = std::abs(turnDegreesPerSecond) * seconds;
  walker.SetWorldRot(Yaw(yaw + std::clamp(turn, -mostTurn, mostTurn)));
  // The share of the way is capped at 1 so that a long frame can't overshoot: speed 3 for 0.1 s
  // over a distance of 0.2 gives 1.5, so 1.
  return Vec2(from.x, from.z) + way * std::min(speed * seconds / distance, 1.f);
}

QelTargetable* QelNpcUnit::Targetable() const { return node().Get<QelTargetable>().get(); }
QelTargetable& QelNpcUnit::EnsureTargetable() { return node().Need<QelTargetable>(); }

bool QelNpcUnit::IsHostile() const {
  const QelTargetable* selectable = Targetable();
  return selectable && selectable->ServerIsTarget();
}

bool QelNpcUnit::AttackLocked() const { return Clock::Game() < _attackLockUntil; }
bool QelNpcUnit::IsAttacking() const { return !IsDead && AttackLocked(); }

void QelNpcUnit::Bind(const QelNpcInfoPacket& record) {
  // Cleared first, because UpdateFromServer replaces the sounds only when the new look has some;
  // the former NPC's would stay.
  _lookSounds = nullptr;
  UpdateFromServer(record);
  QelClickVolume::Ensure(node());
  // Goes before SetIdle, which does nothing for a dead unit and needs the names that CacheAnim
  // looks up in here.
  ForgetDeath();
  SetAnimNear(true);
  SetIdle();
}

void QelNpcUnit::UpdateFromServer(const QelNpcInfoPacket& record) {
  ServerId = record.ServerId;
  ProtoId = record.ProtoId;
  PictureId = record.PictureId;
  Level = record.Level;
  NpcType = record.NpcType;
  EnsureTargetable().SetServerIsTarget(record.IsTarget);
  if (const auto sounds = PictureId ? QelNpcLookSoundDb::TryGet(PictureId) : std::nullopt)
    _lookSounds = std::make_shared<QelNpcLookSounds>(*sounds);
}

void QelNpcUnit::CacheAnim() {
  const auto animator = node().Below<Animator>();
  // The speed is read only from an animator that is new here. Later it holds the pace of some
  // clip, which would pile up with each call.
  if (animator && animator != _anim) _ownAnimSpeed = std::max(animator->speed, 0.01f);
  _anim = animator;
  _states = {.idle = FindState(_anim, kIdle, {"breath", "idle", "basic"}),
             .walk = FindState(_anim, kWalk),
             .run = FindState(_anim, kRun),
             .attack = FindState(_anim, kAttack),
             .attackAlt = FindState(_anim, kAttackAlt),
             .death = FindState(_anim, kDeath, {"dead", "die", "death"})};
}

void QelNpcUnit::Destroyed() {
  if (_anim) _anim->speed = _ownAnimSpeed;  // for the body's next unit
}

void QelNpcUnit::Update() {
  if (IsDead) return Decay();
  if (_attackLockUntil > 0 && !AttackLocked()) EndAttack();
  if (!_moving && Clock::Game() >= _groundFixAt) SeatFeet();
  if (_moving && !AttackLocked()) Walk();
}

// ---- Moving

void QelNpcUnit::MoveTo(Vec3 target, float speed) {
  if (IsDead) return;
  _moveTarget = target;
  _moveSpeed = speed;
  _moving = speed > kLeastSpeed;
  if (_moving) return PlayWalk();
  node().SetWorldPos(Plant(target.x, target.z));
  SeatFeet();
  SetIdle();
}

Vec3 QelNpcUnit::Plant(float x, float z) {
  if (!_pivotAboveFeet || Clock::Game() >= _pivotSampleAt) {
    _pivotSampleAt = Clock::Game() + 0.75;
    // Pivot at 10.9 and feet at 10 give 0.9, so ground at 12 puts the pivot at 12.9. The sample
    // serves for 0.75 s, so the body isn't measured each frame.
    _pivotAboveFeet = std::clamp(node().WorldPos().y - QelCharacterGroundSnap::VisualFeetY(node()), 0.f, 2.4f);
  }
  return {x, QelCharacterGroundSnap::ResolveSurfaceY(x, z, NAN) + *_pivotAboveFeet, z};
}

void QelNpcUnit::SeatFeet() {
  _groundFixAt = Clock::Game() + 0.5;
  QelCharacterGroundSnap::AlignPivotToGround(node(), NAN, kMostLift);
  // The alignment may have moved the pivot, so Plant must measure again.
  _pivotAboveFeet.reset();
}

void QelNpcUnit::Walk() {
  // Within 0.12 of the target the walk ends, and this last step lands on the target itself.
  _moving = GroundDistance(node().WorldPos(), _moveTarget) > kArriveDistance;
  const Vec2 at =
      _moving ? StepToward(node(), _moveTarget, _moveSpeed, kTurnSpeed) : Vec2(_moveTarget.x, _moveTarget.z);
  node().SetWorldPos(Plant(at.x, at.y));
  if (!_moving) SetIdle();
}

void QelNpcUnit::SetIdle() { PlayLoop(_states.idle, 1); }

void QelNpcUnit::PlayWalk() {
  const bool runs = !_states.run.empty() && (_moveSpeed >= kRunFromSpeed || _states.walk.empty());
  // Speed 3 with a walk clip plays it at 3 / 1.5 = 2 times its pace, speed 4 plays the run at 1.
  // The limits keep extreme speeds from all but stopping the legs or making them whirl.
  const float pace = std::clamp(_moveSpeed / (runs ? kRunClipSpeed : kWalkClipSpeed), 0.35f, 2.5f);
  if (runs || !_states.walk.empty()) PlayLoop(runs ? _states.run : _states.walk, pace);
}

// A loop that plays already goes on: starting it again with each of the server's moves would make the NPC stumble.
void QelNpcUnit::PlayLoop(const std::string& state, float speed) {
  if (!_anim || IsDead || AttackLocked()) return;
  // Set even when the loop goes on, so that its pace follows a new speed.
  _anim->speed = speed * _ownAnimSpeed;
  if (!Binder::IsName(_anim, state)) Binder::Play(_anim, state, 0.12f);
}

// ---- Fighting

const std::string& QelNpcUnit::ResolveAttackState() {
  if (_states.attack.empty() && _states.attackAlt.empty()) CacheAnim();
  // The count starts at 0, so the first attack takes attack and the second attackAlt. A look with
  // just one of them uses it each time.
  const bool second = ++_attackFlip % 2 == 0 || _states.attack.empty();
  return second && !_states.attackAlt.empty() ? _states.attackAlt : _states.attack;
}

void QelNpcUnit::PlayAttack(float durationSec) {
  if (IsDead || !_anim || AttackLocked()) return;
  const std::string& state = ResolveAttackState();
  if (state.empty()) return;
  const float clipLength = Binder::ClipLength(_anim, state, 0.7f);
  const float playLength = durationSec > 0.05f ? durationSec : clipLength;
  // A 1.2 s clip asked to last 0.6 s plays at double speed and locks for 0.552 s. The lock ends a
  // little before the clip, so the next loop can blend in.
  _anim->speed = std::max(clipLength, 0.05f) / std::max(playLength, 0.05f) * _ownAnimSpeed;
  Binder::Play(_anim, state, 0.08f);
  _attackLockUntil = Clock::Game() + playLength * 0.92f;
}

void QelNpcUnit::EndAttack() {
  _attackLockUntil = 0;
  if (_moving)
    PlayWalk();
  else
    SetIdle();
}

void QelNpcUnit::SetHp(int32_t hp, int32_t hpMax) {
  Hp = std::max(hp, 0);
  HpMax = std::max(hpMax, 1);
  if (QelTargetable* selectable = Targetable()) {
    selectable->Hp = Hp;
    selectable->HpMax = HpMax;
    // Can only set the flag: hp above 0 doesn't bring a unit back, Revive does.
    selectable->IsDead |= Hp == 0;
  }
  if (Hp == 0) MarkDead();
}

void QelNpcUnit::MarkDead() {
  // A second report of 0 hp must not restart the corpse's time or its sound.
  if (IsDead) return;
  _moving = false;
  _attackLockUntil = 0;
  IsDead = true;
  Hp = 0;
  _deadAt = Clock::Game();
  PlayDeadSound();

  if (const auto wander = node().Get<QelNpcWander>()) wander->SetEnabled(false);
  if (QelTargetable* selectable = Targetable()) {
    selectable->IsDead = true;
    selectable->Hp = 0;
  }
  if (const auto symbol = node().Get<QelNpcSymbolFxHost>()) Destroy(*symbol);
  if (QelTargetable::Current && QelTargetable::Current->ServerId == ServerId) QelTargetable::Clear();
  PlayDeath();
}

void QelNpcUnit::PlayDeath() {
  if (_states.death.empty()) CacheAnim();
  if (_states.death.empty() || !_anim) return;
  _dying = true;
  // SetAnimNear may have switched the animator off while the unit was far away.
  _anim->SetEnabled(true);
  _anim->speed = 1;
  Binder::Play(_anim, _states.death);
  _anim->Evaluate(0);
}

void QelNpcUnit::WatchDeathClip(double sinceDeath) {
  const QelChrClipBinder* binder = Binder::Of(_anim);
  if (!binder) return;
  const float time = binder->CurrentNormalizedTime();
  // A clip that loops would be at its start again in the next frame.
  const float step = float(Clock::Delta()) / Binder::ClipLength(_anim, _states.death, 1);
  // With a 1 s clip and a 0.1 s frame, a looping one at 0.92 is stopped now, since 1.02 would
  // wrap. One that doesn't loop can wait for 0.98.
  const bool atEnd = binder->CurrentMeta().Loop ? time >= 0.96f || time + step >= 1 : time >= 0.98f;
  if ((atEnd && binder->Current() == _states.death) || sinceDeath >= kLongestDeathClip)
    FreezeDeathAt(std::min(time, kLastFrame));
}

void QelNpcUnit::FreezeDeathAt(float normalizedTime) {
  _dying = false;
  _anim->speed = 0;
  Binder::Play(_anim, _states.death, 0, normalizedTime);
  _anim->Evaluate(0);
}

void QelNpcUnit::Decay() {
  // IsDead is public, so a unit may be dead without MarkDead; its time as a corpse then starts
  // now.
  if (!_deadAt) _deadAt = Clock::Game();
  const double sinceDeath = Clock::Game() - *_deadAt;
  if (_dying) WatchDeathClip(sinceDeath);
  const float left = CorpseRemainSec - float(sinceDeath);
  // At 16.5 s after death 1.5 s are left, so the alpha is 0.5.
  if (left <= CorpseRemoveSec) SetRendererAlpha(left / CorpseRemoveSec);
  if (auto* world = QelNpcWorld::Instance(); world && left <= 0) world->DespawnCorpse(ServerId, &node());
}

void QelNpcUnit::ForgetDeath() {
  IsDead = false;
  BundleId = 0;
  _deadAt.reset();
  _dying = false;
  SetRendererAlpha(1);
  CacheAnim();
}

void QelNpcUnit::Revive() {
  if (!IsDead) return;
  // Zeros mean unknown here, not dead; IsDead alone decides that.
  Hp = 0;
  HpMax = 0;
  ForgetDeath();
  // While the server moves it, nothing else may.
  if (const auto wander = node().Get<QelNpcWander>()) wander->SetNear(ServerId < 1);
  if (QelTargetable* selectable = Targetable()) {
    selectable->IsDead = false;
    selectable->BundleId = 0;
    selectable->Hp = 0;
    selectable->HpMax = 0;
  }
  SetIdle();
}

// ---- Sounds

void QelNpcUnit::PlaySound(int32_t soundId) const {
  if (soundId > 0) QelAudioMgr::Play(soundId, node().WorldPos());
}

void QelNpcUnit::PlayAttackSound() {
  if (IsDead || !_lookSounds || Clock::Game() - _lastAttackSndAt < 0.35) return;
  _lastAttackSndAt = Clock::Game();
  PlaySound(Either(_lookSounds->Attack0, _lookSounds->Attack1, _attackSndFlip++ % 2));
}

void QelNpcUnit::PlayStruckSound() {
  if (!IsDead && _lookSounds) PlaySound(Either(_lookSounds->Struck0, _lookSounds->Struck1, _struckSndFlip++ % 2));
}

void QelNpcUnit::PlayDeadSound() {
  static Random dice;
  // Doesn't ask IsDead as the other sounds do, since MarkDead has set it by now. Chance picks the
  // sound because a count would start each NPC on the same one.
  if (_lookSounds) PlaySound(Either(_lookSounds->Dead0, _lookSounds->Dead1, dice.Unit() >= 0.5));
}

int32_t QelNpcUnit::ResolveSoundForAnimCue(int slot) const {
  if (!_lookSounds) return 0;
  // An attack is asked for first, since _moving stays set while the walk waits for it to end.
  if (IsAttacking()) return Either(_lookSounds->Attack0, _lookSounds->Attack1, slot >= 1);
  if (IsMoving()) return _lookSounds->Move;
  return slot == 0 || slot == 1 ? Either(_lookSounds->Breath0, _lookSounds->Breath1, slot == 1) : 0;
}

// ---- Drawing

void QelNpcUnit::SetRendererAlpha(float alpha) {
  node().Each<Renderer>([&](Renderer& part) { part.SetFade(std::clamp(alpha, 0.f, 1.f)); });
}

// One that dies far away goes on falling: else its corpse would stand upright when the player comes near.
void QelNpcUnit::SetAnimNear(bool near) {
  if (!_anim) CacheAnim();
  if (_anim) _anim->SetEnabled(near || _moving || _dying || AttackLocked());
}

bool QelNpcUnit::OnScreen() {
  if (_screenRends.empty()) node().Each<Renderer>([&](Renderer& part) { _screenRends.push_back(part); }, Inactive::No);
  // A part can be gone since the list was gathered, hence the test for null.
  return std::ranges::any_of(_screenRends, [](const auto& part) { return part && part->IsEnabled() && part->Seen(); });
}
