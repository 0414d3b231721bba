#pragma once
#include "engine/scene/node.h"
#include "kit/singleton.h"

struct QelEnterGameContext;
struct QelZoneChangeTeleportPacket;

// Brings the character into the world.
class QelWorldBootstrap : public engine::Component, public Singleton<QelWorldBootstrap> {
 public:
  engine::Ref<engine::Node> LocalPlayer;  // the own character's body; none outside the world
  void EnterWorld(const QelEnterGameContext& context);
  void RefreshLocalAppearance();  // after the own character's looks have changed
  void RefreshWornCape();

  // The server moves the character.
  void ApplySameZoneWarp(float x, float z);
  void ApplyZoneChangeTeleport(const QelZoneChangeTeleportPacket& target);
  void FinishZoneChangeLoaded();
};
