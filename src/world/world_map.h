// WorldMap: the map that the world stands on. It is a scene of the zones pack, loaded beside the application's own, or
// else a copy of the map's template.
//
//   co_await map.CoLoadMap("rezaded");
//   co_await Until([&] { return map.CollisionReady(); });      // a scene's colliders come over the next frames
#pragma once
#include "engine/render/camera.h"
#include "engine/scene/scenes.h"
#include "engine/scene/step.h"
#include "kit/engine.h"

class WorldMap : public Component {
 public:
  Step CoLoadMap(std::string mapId);  // takes the place of the current one
  void Teardown();
  void RefreshWarpGates(int zoneId);
  Light& SetUpSun();

  const std::string& CurrentId() const { return _currentMapId; }  // empty until a map stands
  bool SceneWired() const { return _mapRoot && _scene.Valid(); }
  bool CollisionReady() const { return _collisionReady; }

 private:
  using Roots = std::vector<Ref<Node>>;

  Step CoReleaseZoneScenes();
  Step CoLoadScene(std::string mapId, std::string scene);
  void WireSceneMap(Scene, const std::string& mapId);
  void LoadMapFromPrefab(const std::string& mapId, int zoneScenes, std::string_view resolvedScene);
  void Populate(const Roots& sceneRoots);
  Step CoDropLateScene();
  Step CoPromoteCollision();
  Step CoPolishMap(Roots roots);

  Ref<Node> _mapRoot;
  Ref<Light> _sun;
  Scene _scene;       // not valid for a template map
  SceneJob _loading;  // of the scene that was last asked for
  bool _sceneAsked = false;
  std::string _currentMapId;
  bool _collisionReady = true;
};
