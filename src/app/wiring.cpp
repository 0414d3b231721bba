/*
 * Connects the parts of the program that don't know each other, by filling in function pointers,
 * lists and registries that they expose. Wire first stores the settings and the folders, because
 * later steps and callbacks read them. It then sets the installer, the built-in pack, the asset
 * lookup and the hooks for tables and windows, and registers the component types last. The helpers
 * above it are the callbacks it hands out; they run later, whenever an asset is looked up, a clip
 * is judged, tables change or an update is checked.
 */
#include "app/wiring.h"

#include "boot/content.h"
#include "boot/pack.h"
#include "boot/startup.h"
#include "boot/tuning/mobile_visuals.h"
#include "data/game_database_loader.h"
#include "data/tovriks_cape_table.h"
#include "data/zarn_extra_columns.h"
#include "engine/assets/assets.h"
#include "engine/base/log.h"
#include "engine/base/text.h"
#include "engine/media/audio.h"
#include "engine/physics/collider.h"
#include "engine/platform/device.h"
#include "engine/platform/files.h"
#include "engine/platform/http.h"
#include "engine/render/gltf_model.h"
#include "engine/render/render.h"
#include "engine/ui/ui.h"
#include "fx/fx_mgr.h"
#include "fx/fx_table.h"
#include "fx/npc_look_sound_db.h"
#include "fx/sound_db.h"
#include "kit/engine.h"
#include "kit/pick.h"
#include "model/items/item_craft_tables.h"
#include "model/items/item_database.h"
#include "model/quests/quest_catalog.h"
#include "model/quests/quest_database.h"
#include "model/skills/skill_database.h"
#include "model/texts/zarn_tables.h"
#include "model/zones/warp_table.h"
#include "ui/core/root/exit_game_hud.h"
#include "ui/core/root/gui_map.h"
#include "ui/core/root/zone_map_view.h"
#include "ui/core/ui_core.h"
#include "ui/mobile/ui_window.h"
#include "ui/screens/events/bdw_screen.h"
#include "ui/screens/events/collection_race_ui.h"
#include "ui/screens/events/events_manager_ui.h"
#include "ui/screens/events/live_ranking.h"
#include "ui/screens/login/auth_flow.h"
#include "ui/screens/login/login_intro_anim.h"
#include "ui/screens/login/login_screen.h"
#include "ui/screens/market/pazar_goster_ui.h"
#include "ui/screens/market/pazar_satin_al.h"
#include "ui/screens/market/satis_item.h"
#include "ui/screens/own_stall/pazar_item.h"
#include "ui/screens/own_stall/pazar_kur_ui.h"
#include "ui/screens/skills/ui_skills.h"
#include "ui/screens/status/state_bar_hud.h"
#include "ui/screens/store/zur.h"
#include "world/avatar/body/chr_select_avatar.h"
#include "world/avatar/body/older_avatar.h"
#include "world/avatar/dress/pathos_glow.h"
#include "world/avatar/dress/player_equip_applier.h"
#include "world/camera_controls.h"
#include "world/hud/name_slot.h"
#include "world/map_fly_camera.h"
#include "world/map_object_marker.h"
#include "world/map_runtime_loader.h"
#include "world/mesh_builder.h"
#include "world/npc/npc_catalog.h"
#include "world/npc/npc_wander.h"
#include "world/orbit_camera.h"
#include "world/terrain_debug.h"
#include "world/vertex_manager.h"

namespace {

// Where there is no phone's installer, a new version waits in the data folder.
struct FolderInstaller : AppInstaller {
  // Reads the settings at the time of the call, so it follows Config() and not a copy made in
  // Wire.
  int InstalledCode() override { return int(Config().installedCode); }
  // The update downloads to this path and later passes the same path to BeginInstall.
  std::string ApkPath() override { return Files::Join(Files::DataFolder(), "update/QelMobile.apk"); }
  // Installs nothing: the file stays where the download put it. Any answer but "permission" makes
  // QelAndroidUpdate go on as if an installer had opened.
  std::string BeginInstall(std::string path) override {
    LogInfo("[Apk] The new version is in {}", path);
    return "opened";
  }
};

// In this order they drop what they have made from the tables, when those change.
constexpr void (*kMadeFromTables[])() = {
    // clang-format off
    QelTovriksCapeTable::Invalidate,
    QelZarnTables::Invalidate,
    QelZarnExtraColumns::Invalidate,
    QelItemDatabase::Invalidate,
    QelItemCraftTables::Invalidate,
    QelSkillDatabase::Invalidate,
    QelNpcCatalog::Invalidate,
    QelQuestDatabase::Invalidate,
    QelQuestCatalog::Invalidate,
    QelWarpTable::Invalidate,
    QelPlayerEquipApplier::Invalidate,
    QelFxTable::Invalidate,
    QelSoundDb::Invalidate,
    QelNpcLookSoundDb::Invalidate,
    // clang-format on
};

// The prefix alone picks the source, and there is no second try: a path under "Assets/" that the
// content lacks isn't looked for in the pack, nor the other way round.
std::shared_ptr<Asset> FindAsset(const AssetKind& kind, std::string_view path) {
  return BeginsFold(path, "Assets/") ? QelContent::Find(kind, path) : QelPack::Find(kind, path);
}

// Idle, walk and run. Their names begin with their number, or say it; a model's only clip may have just a number.
bool LoopsByName(std::string_view clip) {
  // The underscore keeps longer numbers out: "1_move" loops, "10_move" doesn't by this rule.
  // "clip_0" must match as a whole, so "clip_01" isn't taken for it.
  if (clip.starts_with("0_") || clip.starts_with("1_") || clip.starts_with("2_") || clip == "clip_0") return true;
  // Walk and run count only at the end of a name, so "run_attack" plays once, while "idle" may
  // stand anywhere in it.
  return ContainsAny(clip, {"idle", "breath", "basic"}) || EndsFold(clip, "walk") || EndsFold(clip, "run");
}

}  // namespace

void Wire(const ClientConfig& config) {
  // Comes first because Config() is what the callbacks set below read, such as FolderInstaller.
  Config() = config;
  Files::SetFolders({config.dataFolder, config.applicationFolder, config.applicationFolder});
  // An empty name is skipped, which leaves the certificates as they are by default.
  if (!config.trustFile.empty()) Http::SetTrustFile(config.trustFile);
  // A code of 0 means unknown. No FolderInstaller is set then, and the update check gets its
  // answers from whatever installer is already in place.
  if (config.installedCode) AppInstaller::Set(std::make_unique<FolderInstaller>());
  // With the default application folder "." the pack is looked for in the working directory.
  SetBuiltIn(PackFile::Open(Files::Join(config.applicationFolder, "application.pack")));
  findAsset = FindAsset;
  GltfModel::loopsByName = LoopsByName;
  // Replaces the list instead of adding to it, so calling Wire again doesn't make each table drop
  // its data twice. The order of the array is kept.
  QelGameDatabaseLoader::tablesChanged.assign(std::begin(kMadeFromTables), std::end(kMadeFromTables));
  WireWindowHooks();

  // Subsystems register their types through one function each. A type that none of these functions
  // covers needs an entry of its own further down.
  RegisterUi();
  RegisterScene3d();
  RegisterPhysics();
  RegisterMedia();
  RegisterBoot();
  RegisterUiCore();
  RegisterFx();
  Register<QelMobileVisuals>();
  Register<PazarGosterUI, SatisItem, PAZARSATINAL, PazardakiItemTooltip>();
  Register<PazarKurUI, PazarItem, PazardakiItem, PazarItems>();
  Register<QelTerrainDebug>();
  Register<CameraMMO>();
  Register<CameraManager>();
  Register<UICameraControls>();
  Register<UICameraControlButton>();
  Register<QelStateBarHud>();
  Register<UIWindow, NameSlot, NameSlot_Npc>();
  Register<ExitGame, GUIMap, MapLabelGO, HeathmapForPvP, ZoneMapView>();
  Register<EventsManagerUI, EventsListButtonUI, LiveRanking>();
  Register<ZUR, ZurSatinAl, ZurItem>();
  Register<UISkills, UISkillSlot, UIDragAndDropable, GiveStatsDuringTouch>();
  Register<UIKeepInScreen, SkillsTemplates, TranslateMyText>();
  Register<BDWScreen, CollectionRaceUI, CollectionRaceItemSlot>();
  Register<QelNpcWander>();
  Register<QelChrSelectAvatar>();
  Register<QelMapRuntimeLoader, VertexManager, ParticleTextureArray, QelObjectYawSpin, MeshBuilder>();
  Register<QelMapObjectMarker>();
  Register<ArmorController, FaceHairController, Cloak>();
  Register<QelPathosBillboard>();
  Register<QelLoginScreen>();
  Register<QelAuthFlow>();
  Register<QelLoginIntroAnim>();
}
