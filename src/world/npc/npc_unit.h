// QelNpcUnit: an NPC or monster that the server runs. It walks to where the server says, plays its look's clips and
// sounds, and lies as a corpse for a while.
//
//   unit.MoveTo({move.X, move.Y, move.Z}, move.Speed);
//   unit.PlayAttack();
//   unit.SetHp(0, 500);          // dies
#pragma once
#include "engine/base/math.h"
#include "engine/scene/component.h"
#include "kit/engine.h"

class QelTargetable;
struct QelNpcInfoPacket;
struct QelNpcLookSounds;
namespace engine {
class Animator;
class Renderer;
}  // namespace engine

class QelNpcUnit : public Component {
 public:
  static constexpr float CorpseRemainSec = 18;
  static constexpr float CorpseRemoveSec = 3;  // the last of them, in which it fades

  int16_t ServerId = 0;
  int32_t ProtoId = 0;
  uint16_t PictureId = 0;
  uint8_t Level = 0;
  uint8_t NpcType = 0;
  uint32_t SellingGroup = 0;  // the server's records carry none
  bool IsDead = false;
  int32_t Hp = 0;
  int32_t HpMax = 0;  // 0: the server hasn't told
  uint32_t BundleId = 0;

  QelTargetable* Targetable() const;
  QelTargetable& EnsureTargetable();
  bool IsHostile() const;
  bool IsAttacking() const;
  bool IsMoving() const { return !IsDead && _moving; }

  void Bind(const QelNpcInfoPacket&);  // as a living NPC, whatever it was before
  void UpdateFromServer(const QelNpcInfoPacket&);

  // ---- Moving
  void MoveTo(Vec3 target, float speed);  // without speed it is there at once
  Vec3 Plant(float x, float z);           // where it would stand on the ground there
  void SetIdle();
  void PlayWalk();

  // ---- Fighting
  void PlayAttack(float durationSec = 0);  // 0: as long as the clip
  void SetHp(int32_t hp, int32_t hpMax);
  void MarkDead();
  void Revive();

  // ---- Sounds
  void PlayAttackSound();
  void PlayStruckSound();
  void PlayDeadSound();
  int32_t ResolveSoundForAnimCue(int slot) const;

  // ---- Drawing
  void SetRendererAlpha(float alpha);
  void SetAnimNear(bool near);
  bool OnScreen();

  void Update();
  void Destroyed();

 private:
  struct States {  // the look's names for them; empty where it has none
    std::string idle, walk, run, attack, attackAlt, death;
  };

  void CacheAnim();
  void PlayLoop(const std::string& state, float speed);
  const std::string& ResolveAttackState();
  bool AttackLocked() const;
  void EndAttack();
  void Walk();
  void SeatFeet();
  void ForgetDeath();
  void PlayDeath();
  void WatchDeathClip(double sinceDeath);
  void FreezeDeathAt(float normalizedTime);
  void Decay();
  void PlaySound(int32_t soundId) const;

  Vec3 _moveTarget{0};
  float _moveSpeed = 0;
  bool _moving = false;
  double _groundFixAt = 0;
  std::optional<float> _pivotAboveFeet;
  double _pivotSampleAt = 0;

  Ref<Animator> _anim;
  float _ownAnimSpeed = 1;  // as the look has it
  States _states;
  std::vector<Ref<Renderer>> _screenRends;
  double _attackLockUntil = 0;  // 0 once the attack is over
  unsigned _attackFlip = 0;

  std::optional<double> _deadAt;
  bool _dying = false;  // the death clip still plays

  std::shared_ptr<QelNpcLookSounds> _lookSounds;
  unsigned _attackSndFlip = 0;
  unsigned _struckSndFlip = 0;
  double _lastAttackSndAt = -1;
};

// Moves a walker one frame's way toward a point on the ground plane and turns it there. Returns its new x and z; the
// caller finds the height.
Vec2 StepToward(Node& walker, Vec3 target, float speed, float turnDegreesPerSecond);
inline float GroundDistance(Vec3 a, Vec3 b) { return glm::length(Vec2(a.x - b.x, a.z - b.z)); }
