#include "app/wiring.h"

#include "boot/content.h"
#include "boot/pack.h"
#include "boot/startup.h"
#include "data/game_database_loader.h"
#include "data/model/zarn_tables.h"
#include "data/tovriks_cape_table.h"
#include "data/zarn_extra_columns.h"
#include "engine/assets.h"
#include "engine/audio.h"
#include "engine/device.h"
#include "engine/files.h"
#include "engine/http.h"
#include "engine/log.h"
#include "engine/physics/collider.h"
#include "engine/scene3d/scene3d.h"
#include "engine/text.h"
#include "engine/ui/ui.h"
#include "fx/npc_look_sound_db.h"
#include "fx/sound_db.h"
#include "items/model/item_craft_tables.h"
#include "items/model/item_database.h"
#include "kit/engine.h"
#include "skills/model/skill_database.h"
#include "ui/core/ui_core.h"
#include "ui/screens/login/auth_flow.h"
#include "ui/screens/login/login_intro_anim.h"
#include "ui/screens/login/login_screen.h"
#include "ui/screens/npc/model/quest_catalog.h"
#include "ui/screens/npc/model/quest_database.h"
#include "world/avatar/body/chr_select_avatar.h"
#include "world/model/warp_table.h"

namespace {

// Where there is no phone's installer, a new version waits in the data folder.
struct FolderInstaller : AppInstaller {
  int InstalledCode() override { return int(Config().installedCode); }
  std::string ApkPath() override { return Files::Join(Files::DataFolder(), "update/QelMobile.apk"); }
  std::string BeginInstall(std::string path) override {
    LogInfo("[Apk] The new version is in {}", path);
    return "opened";
  }
};

// In this order they drop what they have made from the tables, when those change.
constexpr void (*kMadeFromTables[])() = {QelTovriksCapeTable::Invalidate, QelZarnTables::Invalidate,      QelZarnExtraColumns::Invalidate,
                                         QelItemDatabase::Invalidate,     QelItemCraftTables::Invalidate, QelSkillDatabase::Invalidate,
                                         QelQuestDatabase::Invalidate,    QelQuestCatalog::Invalidate,    QelWarpTable::Invalidate,
                                         QelSoundDb::Invalidate,          QelNpcLookSoundDb::Invalidate};

std::shared_ptr<Asset> FindAsset(const AssetKind& kind, std::string_view path) {
  return BeginsFold(path, "Assets/") ? QelContent::Find(kind, path) : QelPack::Find(kind, path);
}

}  // namespace

void Wire(const ClientConfig& config) {
  Config() = config;
  Files::SetFolders({config.dataFolder, config.applicationFolder, config.applicationFolder});
  if (!config.trustFile.empty()) Http::SetTrustFile(config.trustFile);
  if (config.installedCode) AppInstaller::Set(std::make_unique<FolderInstaller>());
  SetBuiltIn(PackFile::Open(Files::Join(config.applicationFolder, "application.pack")));
  findAsset = FindAsset;
  QelGameDatabaseLoader::tablesChanged.assign(std::begin(kMadeFromTables), std::end(kMadeFromTables));

  RegisterUi();
  RegisterScene3d();
  RegisterPhysics();
  RegisterMedia();
  RegisterBoot();
  RegisterUiCore();
  Register<QelChrSelectAvatar, QelLoginScreen, QelAuthFlow, QelLoginIntroAnim>();
}
