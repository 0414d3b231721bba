// QelWorldBootstrap: brings the character into the world, from zone to zone, and out again. It owns the own character's
// body, the world's camera and the sun, and lives for the rest of the run.
//
//   QelWorldBootstrap::Ensure().EnterWorld(context);      // returns at once; the loading overlay shows the progress
//   if (const Node* body = QelWorldBootstrap::OwnBody()) Show(body->WorldPos());
#pragma once
#include "engine/scene/step.h"
#include "kit/engine.h"
#include "kit/singleton.h"

class WorldMap;
struct QelEnterGameContext;
struct QelZoneChangeTeleportPacket;
namespace engine {
class Camera;
}

class QelWorldBootstrap : public Component, public Singleton<QelWorldBootstrap> {
 public:
  Ref<Node> LocalPlayer;   // the own character's body; none outside the world
  static Node* OwnBody();  // the same, also when no world was ever entered
  Ref<Camera> WorldCamera;
  const std::string& CurrentMapId() const;  // empty while no map is loaded
  bool MapSceneWired() const;

  void EnterWorld(const QelEnterGameContext& context);  // also on a live world, after a reconnect
  bool Entering() const { return _entryCo.Running(); }
  static bool Entered();  // and hasn't left since, with or without a body
  void LeaveWorld();

  // ---- The server moves the character
  void ApplySameZoneWarp(float x, float z);
  void ApplyZoneChangeTeleport(const QelZoneChangeTeleportPacket& target);
  void FinishZoneChangeLoaded();

  // ---- The own character's looks have changed
  void RefreshPlayerEquipment();
  void RefreshLocalAppearance();
  void RefreshWornCape();
  void RefreshLocalBody();  // another race or class may need another body

  void Created();

 private:
  WorldMap& Map() const;
  void StopLoading();
  Step CoEnterWorld();
  Step CoWaitForCollision();
  void SetUpCamera();
  void ShowInterface();

  Step CoZoneChangeTeleport();
  void ArriveInZone();
  void CloseZoneChangeOverlay();

  void SpawnPlayer(const QelEnterGameContext& context);
  void PlaceOnTerrain(const QelEnterGameContext& context);
  void OnLocalPlayerStateChanged();
  void OnLevelUp();

  std::string _avatarId, _clanVisualSig;
  StepHandle _entryCo, _zoneChangeCo;
  bool _zoneChangeOverlay = false;  // a zone change holds one level of the loading overlay
  bool _zoneChangePending = false;  // our part is done, and the server's acknowledgement is awaited
};
