// QelCombatSync: shows what the server has decided in a fight: swings, hits, misses and deaths, and the own
// character's death and return. It sits on the own character's object, and the game's routes call it.
#pragma once
#include "engine/scene/component.h"
#include "kit/engine.h"

class QelPlayerAnimDriver;
struct QelAttackPacket;
struct QelRegenePacket;

class QelCombatSync : public Component {
 public:
  void Bind(QelPlayerAnimDriver* anim);

  void HandleAttack(const QelAttackPacket& attack);
  void HandleDead(int16_t serverId);  // anybody
  void HandleRegene(const QelRegenePacket& point);

  void Update();

 private:
  Node* BodyOf(int16_t serverId) const;
  void PlayRemoteAttackerAnim(const QelAttackPacket&);
  void ShowHit(const QelAttackPacket&);
  void StopOwnAttack();
  void HandleLocalDeath();
  void PresentLocalDeath();
  void OnStateRevived();

  Ref<QelPlayerAnimDriver> _anim;
  bool _deathPresented = false;
  double _deathUiRetry = 0;  // real time
};
