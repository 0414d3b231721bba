/*
 * Brings the player into the world, moves him within and between zones when the server says so,
 * and takes him out again. Entry and zone change run over many frames and share the current
 * enter-game context, which says where he is to be; they read it again after waiting, because a
 * message may have changed it. A zone change waits for a running entry. It ends in two parts:
 * ArriveInZone places everybody and reports the arrival, and FinishZoneChangeLoaded reports that
 * he is ready and lifts the overlay.
 */
#include "world/world_bootstrap.h"

#include "boot/mobile_perf.h"
#include "boot/pack.h"
#include "boot/patcher_overlay.h"
#include "boot/tuning/mobile_visuals.h"
#include "data/game_database_loader.h"
#include "engine/base/log.h"
#include "engine/media/audio.h"
#include "engine/render/shaders.h"
#include "fx/audio_mgr.h"
#include "fx/fx_mgr.h"
#include "fx/npc_look_sound_db.h"
#include "fx/sound_db.h"
#include "fx/sound_ids.h"
#include "kit/wait.h"
#include "model/items/item_database.h"
#include "model/quests/quest_catalog.h"
#include "model/quests/quest_database.h"
#include "model/skills/skill_database.h"
#include "model/texts/ui_text.h"
#include "model/units/player_state.h"
#include "model/zones/enter_game_context.h"
#include "model/zones/warp_table.h"
#include "model/zones/zone_catalog.h"
#include "net/game_client/game_client.h"
#include "net/records/game_scope.h"
#include "net/records/zone_records.h"
#include "net/session/net_session.h"
#include "ui/core/loading_overlay.h"
#include "ui/core/screen_fade.h"
#include "world/avatar/body/chr_body.h"
#include "world/npc/npc_world.h"
#include "world/ports.h"
#include "world/quest_goto.h"
#include "world/units/local_player.h"
#include "world/units/user_world.h"
#include "world/world_map.h"
#include "world/world_moved.h"

namespace {

constexpr int32_t kTownZone = 21;
constexpr double kCollisionWaitSeconds = 12;
constexpr uint8_t kZoneArrived = 1, kZoneReady = 2;  // the client's two words in a zone change

void Progress(float share, QelText::Words text) { QelLoadingOverlay::SetProgress(share, text()); }

// The entry goes on with its context even if somebody has cleared it meanwhile.
QelEnterGameContext& Context() {
  auto& current = QelEnterGameContext::Current;
  return current ? *current : current.emplace();
}

void ResolveMapAndSpawn(QelEnterGameContext& context) {
  // The zone is settled first, because the map and the default spawn are both looked up by it.
  if (context.ZoneId < 1) context.ZoneId = kTownZone;
  // A look of its own overrides a map that the context already names.
  if (context.MapId.empty() || context.ZoneLookId > 0)
    context.MapId = QelZoneCatalog::MapIdForZone(context.ZoneId, context.ZoneLookId);
  const bool usable = std::isfinite(context.SpawnX) && std::isfinite(context.SpawnZ);
  // A spawn near the origin counts as not given. One positive coordinate is enough to keep it: (0,
  // 120) stays, (0.005, 0) gives way to the zone's default.
  if (usable && (context.SpawnX > 0.01f || context.SpawnZ > 0.01f)) return;
  const QelZoneSpawn spawn = QelZoneCatalog::DefaultSpawnForZone(context.ZoneId, context.NationId);
  context.SpawnX = spawn.X;
  context.SpawnY = spawn.Y;
  context.SpawnZ = spawn.Z;
  if (context.MapId.empty()) context.MapId = spawn.MapId;
}

void LogEntry(const QelEnterGameContext& context) {
  LogInfo("[World] Enter zone={} packetLook={} tableLook={} map='{}' avatar='{}' name='{}' spawn=({:.1f},{:.1f})",
          context.ZoneId, context.ZoneLookId, QelZarnTables::GetZoneLookId(context.ZoneId), context.MapId,
          context.AvatarId, context.CharacterName, context.SpawnX, context.SpawnZ);
}

Step CoWarmTables() {
  if (QelGameDatabaseLoader::IsLoaded()) co_return;
  // The tables fill the bar from 0.2 to 0.55; half loaded, they show 0.375.
  const std::function<void(float)> report = [](float share) { Progress(0.2f + 0.35f * share, QelText::LoadingData); };
  co_await QelGameDatabaseLoader::CoLoad(report);
  QelPack::ClearLoadCache();
}

// One in each frame, so that the bar keeps moving.
Step CoWarmCatalogs() {
  static constexpr void (*kFirst[])() = {QelZarnTables::EnsureLoaded, QelItemDatabase::EnsureLoaded};
  static constexpr void (*kLater[])() = {QelQuestDatabase::EnsureLoaded, QelQuestCatalog::EnsureLoaded,
                                         QelSoundDb::EnsureLoaded, QelNpcLookSoundDb::EnsureLoaded,
                                         QelWarpTable::EnsureLoaded};
  for (auto load : kFirst) {
    load();
    co_await NextFrame();
  }
  // The skill database loads in portions, one a frame, until TickLoad returns true. The loads in
  // the two lists run whole.
  QelMobilePerf::Section("skill-db");
  while (!QelSkillDatabase::TickLoad()) co_await NextFrame();
  QelMobilePerf::Section("quest-shop");
  for (auto load : kLater) {
    load();
    co_await NextFrame();
  }
}

// What other players would else hold up frames with when they first come near.
Step CoWarmCrowd() {
  while (CompileNextProgram()) co_await NextFrame();
  co_await QelPack::CoEnsureLoaded(QelPack::kNodesBundleName);
  co_await QelChrBody::PreloadGameplayBodies();
}

bool MapPacksBusy() {
  return QelPatcherOverlay::IsPackBusy(QelPack::kMapsBundleName) ||
         QelPatcherOverlay::IsPackBusy(QelPack::kZonesBundleName);
}

QelCharSelectInfo SelectRecordOf(const QelEnterGameContext& context) {
  const auto* session = QelNetSession::Instance();
  if (!session) return {};
  const auto& characters = session->Account.Characters;
  // The name decides, and the slot is only the second choice.
  for (const QelCharSelectInfo& character : characters)
    if (!character.IsEmpty() && EqualFold(character.Name, context.CharacterName)) return character;
  // A negative slot becomes a huge number here and fails the range check, so the result is an
  // empty record.
  const auto slot = size_t(context.SlotIndex);
  return slot < characters.size() ? characters[slot] : QelCharSelectInfo();
}

void ResnapOtherPlayers() {
  if (auto* players = QelUserWorld::Instance()) players->ResnapAllGround();
}

void LetPlayerAct(bool may) {
  // Before the body exists this does nothing, which is why a zone change calls it again after
  // waiting for the entry.
  if (auto* player = QelLocalPlayer::Find()) player->SetEnabled(may);
}

void PublishZone(const QelZoneChangeTeleportPacket& target) {
  QelEnterGameContext& context = Context();
  context.ZoneId = target.ZoneId;
  context.ZoneLookId = target.ZoneLookId;
  context.MapId = QelZoneCatalog::MapIdForZone(target.ZoneId, target.ZoneLookId);
  context.SpawnX = target.X;
  context.SpawnY = target.Y;
  context.SpawnZ = target.Z;

  QelPlayerState& player = QelPlayerState::Current();
  player.Channel = target.Channel;
  // The player's state holds the zone in one byte. Zone 300 is kept there as 255, while the
  // context has the full number.
  player.Zone = uint8_t(std::min<int>(target.ZoneId, UINT8_MAX));
  player.PosX = target.X;
  player.PosY = target.Y;
  player.PosZ = target.Z;
  // Told last, so that listeners see the new zone and place together.
  player.Changed();
}

}  // namespace

Node* QelWorldBootstrap::OwnBody() {
  const auto* world = Instance();
  return world ? world->LocalPlayer.get() : nullptr;
}

void QelWorldBootstrap::Created() {
  QelFxMgr::Ensure();
  QelQuestGoto::Ensure();
  QelPlayerState& player = QelPlayerState::Current();
  player.Changed.Set(*this, &QelWorldBootstrap::OnLocalPlayerStateChanged);
  player.OnFullRecord.Set(*this, &QelWorldBootstrap::RefreshLocalBody);
  player.OnLevelUp.Set(*this, &QelWorldBootstrap::OnLevelUp);
}

WorldMap& QelWorldBootstrap::Map() const { return node().Need<WorldMap>(); }
const std::string& QelWorldBootstrap::CurrentMapId() const { return Map().CurrentId(); }
bool QelWorldBootstrap::MapSceneWired() const { return Map().SceneWired(); }

// ---- Entering

bool QelWorldBootstrap::Entered() { return QelEnterGameContext::Current.has_value(); }

void QelWorldBootstrap::StopLoading() {
  // Stops a running entry and a running zone change alike. The map's own steps were started on the
  // map and need a stop of their own. A stopped zone change can't close its overlay any more, so
  // that is done here.
  StopAll(*this);
  StopAll(Map());
  CloseZoneChangeOverlay();
}

void QelWorldBootstrap::EnterWorld(const QelEnterGameContext& context) {
  // The copy is complete before the old value is replaced, so a caller may pass the current
  // context itself.
  QelEnterGameContext::Current = QelEnterGameContext(context);
  StopLoading();
  _entryCo = Start(*this, CoEnterWorld());
}

Step QelWorldBootstrap::CoEnterWorld() {
  ResolveMapAndSpawn(Context());
  QelMobilePerf::EnsureWatch();
  QelMobilePerf::Section("enter");
  LogEntry(Context());
  // An overlay that is already up, from an earlier entry or from another screen, is kept.
  if (!QelLoadingOverlay::IsVisible()) QelLoadingOverlay::Show(QelText::LoadingCharacter(), 0.35f);
  Progress(0.12f, QelText::LoadingCharacter);
  // Gives the overlay a frame to appear before the heavier work begins.
  co_await NextFrame();

  // Tables and crowd load beside the map and the body, and are awaited near the end. Both belong
  // to this component, so StopLoading ends them too.
  const StepHandle warmUp = Start(*this, CoWarmTables());
  const StepHandle warmCrowd = Start(*this, CoWarmCrowd());
  SetUpCamera();
  QelMobileVisuals::Ensure().Apply(*WorldCamera, Map().SetUpSun());
  Progress(0.28f, QelText::LoadingTerrain);
  co_await NextFrame();

  // The map isn't loaded while the patcher is still busy with the packs it comes from.
  while (MapPacksBusy()) {
    Progress(0.32f, QelText::LoadingTerrain);
    co_await NextFrame();
  }
  QelMobilePerf::Section("load-map");
  // The context is read only now: if the server has sent him to another zone during the wait, that
  // zone's map is loaded.
  co_await Map().CoLoadMap(Context().MapId);

  QelMobilePerf::Section("spawn-player");
  QelAudioMgr::Ensure().PlayTownBgm();
  Progress(0.48f, QelText::LoadingCharacter);
  co_await QelPack::CoEnsureLoaded(QelPack::kNodesBundleName);
  Progress(0.55f, QelText::LoadingTile);
  co_await NextFrame();

  try {
    SpawnPlayer(Context());
  } catch (const std::exception& error) {
    LogError("[World] SpawnPlayer failed: {}", error.what());
  }
  QelMobilePerf::Section("wait-collision");
  Progress(0.72f, QelText::LoadingLightmap);
  co_await NextFrame();

  co_await CoWaitForCollision();
  // The body was made before there was ground to stand on, so it is set down now. Other players
  // may have come early too and are put on the ground again.
  PlaceOnTerrain(Context());
  ResnapOtherPlayers();
  Progress(0.88f, QelText::LoadingRiver);
  QelScreenFade::Ensure().Clear();
  // The catalogs start after the tables are in, and the interface opens after both.
  co_await warmUp;
  co_await CoWarmCatalogs();
  co_await warmCrowd;

  ShowInterface();
  Progress(1, QelText::LoadingData);
  co_await NextFrame();
  QelLoadingOverlay::Hide();
}

Step QelWorldBootstrap::CoWaitForCollision() {
  const auto ready = [this] { return Map().CollisionReady(); };
  // After 12 seconds the callers go on without collision and aren't told, so that a map that never
  // gets ready can't hold the player at the loading screen.
  co_await UntilFor(ready, kCollisionWaitSeconds);
}

void QelWorldBootstrap::SetUpCamera() {
  // A camera already known is used again, then the scene's main camera, and only then a new one.
  if (!WorldCamera) WorldCamera = Camera::Main();
  if (!WorldCamera) WorldCamera = Node::Create("WorldCamera").Add<Camera>();
  Camera& camera = *WorldCamera;
  camera.node().SetActive(true);
  camera.node().mainCamera = true;
  camera.clear = Camera::Clear::Color;
  camera.background = QelMobilePerf::Horizon;
  camera.fov = 70;
  QelMobilePerf::ApplyCameraLens(camera);
  // LeaveWorld switches the camera off but keeps it, so each entry has to switch it on again.
  camera.SetEnabled(true);
  camera.node().Need<AudioListener>();
  QelAudioMgr::Ensure().EnsureSceneListener();
}

void QelWorldBootstrap::ShowInterface() {
  try {
    ShowGameUi(Context(), SelectRecordOf(Context()));
  } catch (const std::exception& error) {
    LogError("[World] ShowForEnterGame failed: {}", error.what());
  }
  QelMobilePerf::Section("equip");
  RefreshPlayerEquipment();
  QelMobilePerf::Section("world");
  QelAudioMgr::Ensure().PlayTownBgm();
}

void QelWorldBootstrap::LeaveWorld() {
  // Stopped first, or a running entry could put a map or a body back into the world that is being
  // cleared.
  StopLoading();
  OnScopeEnded(GameScope::Map);
  if (auto* npcs = QelNpcWorld::Instance()) npcs->Clear();
  if (auto* players = QelUserWorld::Instance()) players->Clear();
  if (LocalPlayer) Destroy(*LocalPlayer);
  Map().Teardown();
  if (WorldCamera) WorldCamera->SetEnabled(false);
  // Entered() answers from the context, so it says yes until everything else is gone.
  QelEnterGameContext::Current.reset();
}

// ---- Being moved by the server

void QelWorldBootstrap::ApplySameZoneWarp(float x, float z) {
  // Told before the place is checked, so a warp that is then ignored counts as a move as well.
  OnWorldMoved(WorldMove::Warped);
  if (!std::isfinite(x) || !std::isfinite(z)) return LogWarning("[World] Warp to no place ignored.");
  if (auto* player = QelLocalPlayer::Find()) player->ApplyWarpTeleport({x, 0, z});
  QelPlayerState::Current().PosX = x;
  QelPlayerState::Current().PosZ = z;
  // An entry or zone change still under way places him by the context, and would otherwise put him
  // back at the old spot.
  if (auto& context = QelEnterGameContext::Current) {
    context->SpawnX = x;
    context->SpawnZ = z;
  }
  QelAudioMgr::Play(QelSoundIds::WarpZone);
}

void QelWorldBootstrap::ApplyZoneChangeTeleport(const QelZoneChangeTeleportPacket& target) {
  QelZoneChangeTeleportPacket sound = target;
  // One bad coordinate is enough to replace all three, for a mix of two places would be neither.
  if (!std::isfinite(target.X) || !std::isfinite(target.Y) || !std::isfinite(target.Z)) {
    LogWarning("[World] Zone change to no place: taking the zone's spawn.");
    const QelZoneSpawn spawn = QelZoneCatalog::DefaultSpawnForZone(target.ZoneId, QelPlayerState::Current().Nation);
    sound.X = spawn.X;
    sound.Y = spawn.Y;
    sound.Z = spawn.Z;
  }
  // A newer target replaces a change still under way. The overlay stays up for the new one, and a
  // finish meant for the old change no longer lifts it.
  _zoneChangeCo.Stop();
  _zoneChangePending = false;
  // Two zones can share a map. Then only what belongs to the zone ends, and what belongs to the
  // map stays.
  const bool staysOnMap = EqualFold(CurrentMapId(), QelZoneCatalog::MapIdForZone(target.ZoneId, target.ZoneLookId));
  OnScopeEnded(staysOnMap ? GameScope::Zone : GameScope::Map);
  LetPlayerAct(false);  // the new zone would take its steps for places there
  PublishZone(sound);   // at once, for the next message may tell another place there
  _zoneChangeCo = Start(*this, CoZoneChangeTeleport());
}

Step QelWorldBootstrap::CoZoneChangeTeleport() {
  // If the change before this one has already put up the overlay, it isn't shown a second time.
  if (!std::exchange(_zoneChangeOverlay, true)) QelLoadingOverlay::Show(QelText::LoadingTerrain(), 0.85f);
  Progress(0.12f, QelText::LoadingTerrain);
  co_await NextFrame();
  co_await NextFrame();

  Progress(0.35f, QelText::LoadingTile);
  co_await NextFrame();

  // The server may move a character that is still entering. Two map loads must not run at once.
  co_await _entryCo;
  LetPlayerAct(false);  // the entry may have made the body only now
  // Read after the entry has ended, and copied, because the context can change while the map
  // loads.
  const std::string mapId = Context().MapId;
  // The entry may have loaded this map already, since it reads the same context. Then only the
  // gates have to follow the zone.
  if (EqualFold(CurrentMapId(), mapId)) {
    Map().RefreshWarpGates(Context().ZoneId);
  } else {
    co_await Map().CoLoadMap(mapId);
    // A map that fails to load is only logged; the arrival still follows, so the server hears from
    // the client.
    if (CurrentMapId().empty()) LogWarning("[World] Map '{}' did not load.", mapId);
  }
  Progress(0.72f, QelText::LoadingLightmap);
  co_await NextFrame();

  co_await CoWaitForCollision();
  ArriveInZone();
}

void QelWorldBootstrap::ArriveInZone() {
  // Nothing from here to the end of the arrival waits for a frame, so every step sees the same
  // place in the context.
  PlaceOnTerrain(Context());
  ResnapOtherPlayers();
  QelNpcWorld::Ensure().ResnapAll();
  OnWorldMoved(WorldMove::ArrivedInZone);
  Progress(0.92f, QelText::LoadingRiver);
  // He may act again only now that he stands in the new zone, and before the arrival is reported.
  LetPlayerAct(true);
  if (auto* player = QelLocalPlayer::Find())
    player->ApplyWarpTeleport({Context().SpawnX, Context().SpawnY, Context().SpawnZ});
  RefreshPlayerEquipment();
  QelFxMgr::Ensure().ReplayStickParticles();
  QelAudioMgr::Ensure().PlayTownBgm();
  QelAudioMgr::Play(QelSoundIds::WarpZone);
  // Set before the arrival is sent, so that a finish that follows finds the change pending and
  // lifts the overlay.
  _zoneChangePending = true;
  if (auto* game = GameClient(Gate::Gameplay)) {
    game->SendTovriksTop10();
    game->SendZoneChange(kZoneArrived);
  }
}

void QelWorldBootstrap::FinishZoneChangeLoaded() {
  // Sent even when no change is pending. The fade and the overlay below are only for a change that
  // has arrived.
  if (auto* game = GameClient(Gate::Gameplay)) game->SendZoneChange(kZoneReady);
  if (!_zoneChangePending) return;
  if (QelScreenFade::Ensure().IsBlack()) QelScreenFade::Ensure().FadeFromBlack(0.35f);
  CloseZoneChangeOverlay();
}

void QelWorldBootstrap::CloseZoneChangeOverlay() {
  _zoneChangePending = false;
  // Only an overlay that a zone change has put up is hidden; one shown by the entry stays.
  if (std::exchange(_zoneChangeOverlay, false)) QelLoadingOverlay::Hide();
}
