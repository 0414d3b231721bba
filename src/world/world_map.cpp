/*
 * Swaps the map under the world: the old one is released, a zone scene is loaded beside the
 * resident scenes and wired, and if that yields no wired scene, the map's template is copied
 * instead. A scene's colliders and polish are spread over later frames by coroutines started on
 * this component, and _collisionReady tells when the colliders are done. Teardown stops those
 * coroutines, so CoLoadMap, which passes through it, has to run on another owner. _sceneAsked
 * marks a load in flight, so that a scene arriving after its load was stopped can still be
 * dropped.
 */
#include "world/world_map.h"

#include "boot/device_log.h"
#include "boot/mobile_perf.h"
#include "boot/pack.h"
#include "boot/tuning/crowd_collision.h"
#include "boot/tuning/mobile_visuals.h"
#include "engine/assets/template.h"
#include "engine/base/log.h"
#include "engine/platform/device.h"
#include "kit/wait.h"
#include "model/zones/enter_game_context.h"
#include "model/zones/zone_catalog.h"
#include "world/map_collision.h"
#include "world/map_repairs.h"
#include "world/map_visual_polish.h"
#include "world/npc/npc_spawner.h"
#include "world/npc/npc_world.h"
#include "world/shader_bind.h"
#include "world/units/user_world.h"
#include "world/units/vovir_safety_gates.h"
#include "world/warp_gate_spawner.h"
#include "world/world_bootstrap.h"

namespace {

constexpr double kSceneWaitSeconds = 45;
// Shares of work for one frame: larger numbers finish a map sooner but make the frames longer.
constexpr int kCollidersPerFrame = 400, kPolishedPerFrame = 280;

// A scene with any other name is taken for a zone's and unloaded with the map, so a new scene of
// the application that should stay has to be named here.
bool IsResidentScene(std::string_view name) {
  return name == "Game" || name == "Login" || name == "Boot" || name == "Splash";
}

// "Zones/Rezaded.scene" becomes "Rezaded". Without a slash, find_last_of gives npos, and adding 1
// wraps it to 0, so nothing is cut off the front.
std::string SceneShortName(std::string_view scene) {
  constexpr std::string_view kEnding = ".scene";
  scene.remove_prefix(scene.find_last_of("/\\") + 1);
  if (EndsFold(scene, kEnding)) scene.remove_suffix(kEnding.size());
  return std::string(scene);
}

// Its path in the zones pack, or its name among the application's scenes. Empty when there is none.
std::string ResolveMapScene(const std::string& mapId) {
  // The catalog's resource name is tried before the id itself, and for each of them the pack
  // before the application's scenes.
  for (const std::string& name : {QelZoneCatalog::ResourceMapId(mapId), mapId}) {
    if (name.empty()) continue;
    if (auto path = QelPack::TryResolveZoneScene(name)) return *path;
    if (Scenes::CanLoad(SceneShortName(name))) return SceneShortName(name);
  }
  return "";
}

Scene FindLoadedScene(const std::string& scene) {
  const Scene byPath = Scenes::Find(scene);
  return byPath.Valid() ? byPath : Scenes::Find(SceneShortName(scene));
}

SceneJob Unload(Scene scene) {
  // Unloading takes a while, so the roots are hidden at once. The loop runs over a copy, which
  // stays whole even if the scene's own list changes meanwhile.
  for (const Ref<Node>& root : std::vector<Ref<Node>>(scene.Roots().begin(), scene.Roots().end()))
    if (root) root->SetActive(false);
  return Scenes::Unload(scene);
}

std::shared_ptr<Template> LoadMapTemplate(const std::string& mapId) {
  const std::string folder = QelZoneCatalog::ResourceMapId(mapId);
  auto source = QelPack::LoadMapRoot(folder);
  if (!source) source = QelPack::LoadMapRoot(mapId);
  return source ? source : QelPack::Load<Template>(fmt::format("Maps/{}/MapRoot", folder));
}

int CurrentZone() { return QelEnterGameContext::Current ? QelEnterGameContext::Current->ZoneId : 0; }

}  // namespace

Light& WorldMap::SetUpSun() {
  // A sun that is already known comes back as it is; the values below are set only when one is
  // first found or made here.
  if (_sun) return *_sun;
  All<Light>([this](Light& light) {
    if (!_sun && light.node().Active()) _sun = light;
  });
  if (!_sun) {
    _sun = Node::Create("Sun").Add<Light>();
    _sun->node().SetEuler({50, -30, 0});
  }
  _sun->intensity = 1.15f;
  _sun->color = {1, 0.96f, 0.88f};
  _sun->shadows = QelMobilePerf::SunShadowMode();
  _sun->shadowStrength = 0.72f;
  return *_sun;
}

// The id is taken by value, because the coroutine may outlive the caller's string. The last map's
// scenes are gone before the cache is cleared and the next scene is asked for.
Step WorldMap::CoLoadMap(std::string mapId) {
  co_await CoReleaseZoneScenes();
  QelPack::ClearLoadCache();  // the last map's assets
  QelPack::EnsureLoaded(QelPack::kZonesBundleName);
  const int zoneScenes = QelPack::ZoneSceneCount();
  LogInfo("[World] gamedata_zones scenes={} map='{}'", zoneScenes, mapId);
  QelDeviceLog::Line(fmt::format("map '{}' zoneScenes={}", mapId, zoneScenes));

  const std::string scene = ResolveMapScene(mapId);
  if (!scene.empty()) co_await CoLoadScene(mapId, scene);
  // Covers each way in which the scene can fail: not found, not loaded, not there in time, or torn
  // down after an error in the wiring.
  if (SceneWired()) {
    QelDeviceLog::Line("map scene ok " + scene);
  } else {
    // Whoever waits for the map goes on without one, or the loading overlay would never close.
    try {
      LoadMapFromPrefab(mapId, zoneScenes, scene);
    } catch (const std::exception& error) {
      LogError("[World] Map template load error: {}", error.what());
      Teardown();
    }
  }
  Device::ReturnFreeMemory();  // what the last map has left
}

// A load that was stopped may still bring its scene. That is awaited, so that it goes with the others.
Step WorldMap::CoReleaseZoneScenes() {
  if (std::exchange(_sceneAsked, false)) co_await Until([this] { return _loading.Done(); });
  // The active scene should not be one of those about to go.
  if (const Scene game = Scenes::Find("Game"); game.Valid()) Scenes::SetActive(game);
  // Teardown clears _scene and keeps no job for its unloading. This copy lets the last line wait
  // until the scene is no longer valid, and keeps the loop from unloading it twice.
  const Scene leaving = _scene;
  Teardown();
  std::vector<SceneJob> jobs;
  for (const Scene& scene : Scenes::All())
    if (scene != leaving && !IsResidentScene(scene.Name())) jobs.push_back(Unload(scene));
  while (leaving.Valid() || !std::ranges::all_of(jobs, &SceneJob::Done)) co_await NextFrame();
}

Step WorldMap::CoLoadScene(std::string mapId, std::string scene) {
  const std::string shortName = SceneShortName(scene);
  try {
    _loading = Scenes::LoadBeside(scene);
  } catch (const std::exception& error) {
    LogError("[World] Map scene '{}' load failed: {}", scene, error.what());
    co_return;
  }
  // Stays set if this coroutine is stopped during the wait; that is how Teardown and
  // CoReleaseZoneScenes learn that a scene is still on its way.
  _sceneAsked = true;
  // Whoever waits for collision is held from here until CoPromoteCollision ends. If no scene gets
  // wired, Teardown lets them go.
  _collisionReady = false;
  LogInfo("[World] Loading map scene '{}' for '{}' (async) via '{}'.", shortName, mapId, scene);
  const auto loaded = [this] { return _loading.Done(); };
  co_await UntilFor(loaded, kSceneWaitSeconds);
  _sceneAsked = false;

  const Scene there = FindLoadedScene(scene);
  try {
    if (there.Valid())
      WireSceneMap(there, mapId);
    else
      LogError("[World] Map scene '{}' timed out before WireSceneMap.", scene);
  } catch (const std::exception& error) {
    LogError("[World] Map scene load error: {}", error.what());
    // A half-wired map would count as wired; after this, CoLoadMap turns to the template.
    Teardown();
  }
}

void WorldMap::WireSceneMap(Scene scene, const std::string& mapId) {
  // Listed before the map's own root joins the scene, so the steps below see only what the scene
  // brought.
  Roots roots(scene.Roots().begin(), scene.Roots().end());
  _mapRoot = Node::Create("Map_" + mapId);
  // Inside the scene, the root goes with it when the scene is unloaded; Teardown doesn't destroy
  // it separately.
  Scenes::Move(*_mapRoot, scene);
  _scene = scene;
  _currentMapId = mapId;

  MapRepairs::StripEditorRigs(roots, QelWorldBootstrap::Ensure().WorldCamera);
  MapRepairs::HideSurfaceWater(roots);
  for (const Ref<Node>& root : roots) {
    root->Each<Light>([this](Light& light) {
      light.SetEnabled(true);
      if (!_sun) _sun = light;
    });
  }
  // Has to come before CoPromoteCollision, which works off what is begun here.
  QelMapCollision::BeginSceneCollision(roots, *_mapRoot, mapId);
  Start(*this, CoPromoteCollision());
  Start(*this, CoPolishMap(roots));
  Populate(roots);
  for (const Ref<Node>& root : roots) {
    if (!root) continue;
    QelShaderBind::Apply(*root);
    MapRepairs::RepairTerrain(*root);
  }
  LogInfo("[World] Map scene wired: '{}' → {} (Zones hierarchy kept)", scene.Name(), _mapRoot->Name());
}

void WorldMap::LoadMapFromPrefab(const std::string& mapId, int zoneScenes, std::string_view resolvedScene) {
  QelDeviceLog::Line(fmt::format("map scene missing '{}' resolved='{}'", mapId, resolvedScene));
  // Below zero, the pack itself is absent; from zero up, it is there but lacks this map.
  if (zoneScenes < 0)
    LogWarning("[World] gamedata_zones is not on the device. Publish Qel/Packs/Build Zone Scenes to R2.");
  else
    LogWarning("[World] Map scene for '{}' is not in gamedata_zones; using the map's template instead.", mapId);
  // Also sets _collisionReady again after a failed scene load. If there is no template either,
  // CurrentId stays empty, yet nobody is left waiting for colliders.
  Teardown();
  const auto source = LoadMapTemplate(mapId);
  if (!source) return LogError("[World] Map scene and MapRoot missing for '{}'.", mapId);

  _mapRoot = source->Make();
  _mapRoot->SetName("Map_" + mapId);
  Scenes::Keep(*_mapRoot);
  _currentMapId = mapId;
  MapRepairs::FixTerrainMaterials(*_mapRoot, mapId);
  QelMapCollision::AttachFromResources(*_mapRoot, mapId);
  Populate({});
  QelMapFxMaterials::Apply(*_mapRoot);
  QelMobileVisuals::Ensure().PolishMap(*_mapRoot);
}

// The units of the last map go, and this one's own NPCs, flags and gates come.
void WorldMap::Populate(const Roots& sceneRoots) {
  if (QelWorldBootstrap::Ensure().Entering()) {
    // The game starts while the map loads, so a quick server has already told who is here.
    QelNpcWorld::Ensure().ClearAndAskAgain();
    QelUserWorld::Ensure().ClearAndAskAgain();
  } else {
    QelNpcWorld::Ensure().Clear();
    QelUserWorld::Ensure().Clear();
  }
  // Uses _mapRoot and _currentMapId, which both callers set beforehand.
  QelNpcSpawner::Attach(*_mapRoot, _currentMapId);
  // A template map has no scene roots, so its own root is searched instead.
  MapRepairs::RepairMissingMoraFlags(sceneRoots.empty() ? Roots{_mapRoot} : sceneRoots);
  QelWarpGateSpawner::Attach(*_mapRoot, _currentMapId, CurrentZone(), sceneRoots);
}

void WorldMap::RefreshWarpGates(int zoneId) {
  if (!_mapRoot) return;
  if (auto spawner = _mapRoot->Below<QelWarpGateSpawner>())
    spawner->SpawnAll(_currentMapId, zoneId);
  else
    QelWarpGateSpawner::Attach(*_mapRoot, _currentMapId, zoneId, {});
}

Step WorldMap::CoPromoteCollision() {
  while (!QelMapCollision::PromoteSceneCollision(kCollidersPerFrame)) co_await NextFrame();
  // Set only after the last share of colliders. The other players are then snapped again, as they
  // may have been placed before there was ground under them.
  _collisionReady = true;
  QelVovirSafetyGates::Open(_currentMapId);
  if (auto* players = QelUserWorld::Instance()) players->ResnapAllGround();
}

// Holds its own copy of the roots, and checks each one when its turn comes, since a root may have
// gone in the frames between.
Step WorldMap::CoPolishMap(Roots roots) {
  for (const Ref<Node>& root : roots) {
    if (root) {
      auto job = QelMapVisualPolish::BeginSpread(*root, _sun, QelMobilePerf::UseMobileBudget);
      while (!QelMapVisualPolish::StepSpread(job, kPolishedPerFrame)) co_await NextFrame();
    }
    co_await NextFrame();
  }
  co_await Seconds(2);
  // The bare pointers are gathered after the last wait, so no frame passes between the check and
  // their use.
  std::vector<Node*> alive;
  for (const Ref<Node>& root : roots)
    if (root) alive.push_back(root.get());
  QelMobilePerf::LogVisible(alive);
}

void WorldMap::Teardown() {
  // First of all, so that no coroutine goes on working on nodes that are about to go.
  // CoDropLateScene is started below for the same reason: here it would be stopped too.
  StopAll(*this);
  QelCrowdCollision::Clear();
  if (_scene.Valid())
    Unload(_scene);
  else if (_mapRoot)
    Destroy(*_mapRoot);
  _scene = {};
  _mapRoot = nullptr;
  _currentMapId.clear();
  // With no map there is nothing to wait for.
  _collisionReady = true;

  // A scene that is still on its way would stand in the hall.
  if (!std::exchange(_sceneAsked, false)) return;
  Start(*this, CoDropLateScene());
}

Step WorldMap::CoDropLateScene() {
  co_await Until([this] { return _loading.Done(); });
  // Takes whatever isn't resident, without looking for the scene that was asked for. A new
  // CoLoadMap ends this coroutine through Teardown before it loads its own scene.
  for (const Scene& scene : Scenes::All())
    if (!IsResidentScene(scene.Name())) Unload(scene);
}
