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
#include "engine/node.h"
#include "engine/scene3d/scene3d.h"
#include "engine/script_view.h"
#include "engine/text.h"
#include "engine/ui/ui.h"
#include "kit/engine.h"
#include "ui/core/ui_core.h"
#include "ui/core/ui_element.h"
#include "ui/screens/login/auth_flow.h"
#include "ui/screens/login/login_intro_anim.h"
#include "ui/screens/login/login_screen.h"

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

std::string_view IdOf(const Node& node) {
  auto element = node.Get<QelUiElement>();
  return element ? std::string_view(element->id) : "";
}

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
  elementId = IdOf;
  QelGameDatabaseLoader::tablesChanged = {QelTovriksCapeTable::Invalidate, QelZarnTables::Invalidate, QelZarnExtraColumns::Invalidate};

  RegisterUi();
  RegisterScene3d();
  RegisterMedia();
  RegisterBoot();
  RegisterUiCore();
  Register<QelLoginScreen, QelAuthFlow, QelLoginIntroAnim>();
}
