#pragma once
#include "engine/scene/node.h"
#include "fx/fx_bundle.h"
#include "kit/engine.h"
#include "kit/singleton.h"

struct QelMagicPacket;

// Starts the effects of the world and keeps them going.
class QelFxMgr : public Component, public Singleton<QelFxMgr> {
 public:
  static Ref<Node> FindActor(int16_t serverId);  // a unit, a player or the own character

  void Trigger(int fxId, Node& source, Node& target);
  QelFxBundle* Trigger(const QelFxBundle::Spawn&);
  QelFxBundle* TriggerFile(std::string_view bundleFile, const QelFxBundle::Spawn&);
  void Stop(int fxId, Node* source);
  void TriggerHit(Node* attacker, Node& target);
  void TriggerWarp(Node& body, uint8_t nation);
  void TriggerLevelUp(Node& body, uint8_t nation);
  void ReplayStickParticles();
  void HandleMagic(const QelMagicPacket& magic);  // shows what others cast
};
