// QelCombatController: turns keys and taps into targets, and attacks the target again and again until it is stopped.
// The server decides every hit; this sends the requests and shows the own swing.
//
//   if (combat.SelectNearestEnemy()) combat.BeginContinuousAttack(true);
#pragma once
#include "engine/base/math.h"
#include "engine/scene/component.h"
#include "kit/engine.h"

namespace engine {
class Camera;
}
class QelLocalPlayer;
class QelPlayerAnimDriver;
class QelTargetable;

class QelCombatController : public Component {
 public:
  static constexpr float MinRHitInterval = 0.9f;

  float maxEngageRange = 48;  // beyond it the attack stays on, and doesn't chase
  float zSelectRange = 40;

  void Bind(QelLocalPlayer& player, QelPlayerAnimDriver* anim, Camera* camera);

  bool ContinuousAttack() const { return _continuous; }
  bool ToggleContinuousAttack();  // whether it is on afterwards
  void BeginContinuousAttack(bool announce);
  void EndContinuousAttack(bool announce) { StopAttack(announce); }
  void StopAttack(bool announce = true);

  bool SelectNearestEnemy() { return SelectNearestEnemyInRange(zSelectRange, nullptr); }
  bool TrySelectNearestEnemy(float range) {
    return SelectNearestEnemyInRange(range > 0.5f ? range : zSelectRange, nullptr);
  }
  bool SelectNextEnemy();
  bool SelectNearestPlayer();

  void Update();

 private:
  void ReadKeys();
  bool SelectNearestEnemyInRange(float range, const QelTargetable* skip);
  void Confront(const QelTargetable&);
  void Face(Vec3 point);
  void OnTargetChanged(QelTargetable*);
  void Tap(Vec2 screen);

  void StartAttack(QelTargetable&, bool announce);
  QelTargetable* AttackTarget();
  void TickAutoAttack(bool force);
  bool ReadyToStrike(bool force);
  bool TryFireRangedBasic();
  void Swing(QelTargetable&, float speedMul);
  void OnSwingStrike(int serial, int index);
  void ShowHit(Node& target);
  bool Casting() const;

  Ref<QelLocalPlayer> _player;
  Ref<QelPlayerAnimDriver> _anim;
  Ref<Camera> _camera;
  bool _continuous = false;
  int16_t _attackTargetSid = -1;
  double _nextAttackAt = 0;

  // The swing whose hit shows at its clip's strike.
  struct PendingSwing {
    int serial = 0;
    Ref<Node> target;
    bool strikesTwice = false;
  };
  std::optional<PendingSwing> _swing;
};
