/*
 * Checks how a content path finds its data: the path names a pack, which is looked for in the data
 * folder and then in the application's own package, and with a patch server only if the manifest's
 * hash fits. The tests put packs into a Device, publish hashes for them and read back texts
 * through TextAt. Open packs, the built-in package and the settings are shared by the whole
 * process, so Device resets them before and after each test.
 */
#include "boot/pack.h"

#include <doctest/doctest.h>

#include "boot/client_config.h"
#include "boot/content.h"
#include "boot/content_catalog.h"
#include "boot/ui_fonts.h"
#include "engine/platform/files.h"
#include "engine/ui/font.h"
#include "kit/engine.h"
#include "support/pack_maker.h"
#include "support/temp_folder.h"

namespace {

// A data folder with packs, and an application package.
struct Device {
  // The folder is set first and the packs are forgotten last, so nothing opened under an earlier
  // folder goes on answering.
  Device() {
    Files::SetFolders({.data = folder.Path()});
    Config() = {};
    ForgetAll();
  }
  // The folder is a member and goes only after this body, so the packs are let go while their
  // files are still in place.
  ~Device() {
    ForgetAll();
    SetBuiltIn(nullptr);
    Config() = {};
  }
  static void ForgetAll() {
    for (auto name : QelPack::kAllBundleNames) QelPack::Forget(name);
  }
  // Writes the pack where a download would leave it, but doesn't call Forget. Tests can thus see
  // whether a pack that arrives or changes later is noticed.
  void Put(std::string_view bundle, const std::vector<std::pair<std::string, std::string>>& files) {
    Files::MakeFolderFor(QelPack::BundleDownloadPath(bundle));
    Files::Write(QelPack::BundleDownloadPath(bundle), MakePack(files));
  }
  // A manifest that lists just this one pack. The doubled braces are fmt's way of writing single
  // ones.
  void Publish(std::string_view bundle, std::string_view sha256) {
    QelPack::SaveManifest(fmt::format(R"({{"packs":[{{"id":"{}","sha256":"{}"}}]}})", bundle, sha256));
  }
  TempFolder folder;
};

// A missing asset becomes "none", so found and missing ones compare alike.
std::string TextAt(std::string_view path) {
  auto found = QelPack::Load<TextAsset>(path);
  return found ? found->text : "none";
}

}  // namespace

TEST_CASE("a path's first folder names its pack") {
  struct Row {
    const char *path, *bundle;
  };
  // A leading Assets/Resources/ is skipped, backslashes separate like slashes, and a folder
  // without a pack of its own, or no folder at all, falls to gamedata_misc.
  constexpr Row kRows[] = {{"UI/Icons/sword", "gamedata_ui"},
                           {"Assets/Resources/Maps/x/spawns", "gamedata_maps"},
                           {"ChrSelect/Avatars/a", "gamedata_misc"},
                           {"sound\\bgm", "gamedata_sound"},
                           {"Assets/Nodes/Chr/1.glb", "gamedata_nodes"},
                           {"Assets/Zones/harbor/a.scene", "gamedata_zones"},
                           {"effects/hit", "gamedata_fx"},
                           {"", "gamedata_misc"}};
  for (auto& row : kRows) CHECK_MESSAGE(QelPack::BundleForPath(row.path) == row.bundle, row.path);
}

TEST_CASE("assets come from their pack, its stand-in, then the application") {
  Device device;
  // Data/a is in the application too, so the checks below show that the pack comes first.
  SetBuiltIn(OpenPack({{"Data/a.txt", "built in"}, {"UI/b.txt", "built in"}}));
  device.Put("gamedata_misc",
             {{"Assets/Resources/Data/a.txt", "pack"}, {"Assets/Resources/Sound/list.txt", "kept with the rest"}});
  CHECK(TextAt("/Data/a") == "pack");
  CHECK(TextAt("data/A.TXT") == "pack");
  // An extension that is given must fit: a.txt doesn't answer for a.json.
  CHECK(TextAt("Data/a.json") == "none");
  // This path belongs to gamedata_sound, which isn't there, so gamedata_misc stands in for it.
  CHECK(TextAt("Sound/list") == "kept with the rest");
  CHECK(TextAt("UI/b") == "built in");
  CHECK(TextAt("UI/c") == "none");
  // UI/c was asked for in vain just before. That failure must not be remembered once the pack is
  // there.
  device.Put("gamedata_ui", {{"Assets/Resources/UI/c.txt", "came later"}});
  CHECK(TextAt("UI/c") == "came later");
}

TEST_CASE("with a patch server only what it has published opens") {
  Device device;
  device.Put("gamedata_ui", {{"Assets/Resources/UI/a.txt", "new"}});
  Config().patchUrl = "https://patch.example";
  // The file is in place, but without a manifest nothing vouches for it, so it stays closed.
  CHECK(TextAt("UI/a") == "none");
  CHECK_FALSE(QelPack::LocalPackMatches("gamedata_ui"));
  device.Publish("gamedata_ui", std::string(64, 'a'));
  CHECK_FALSE(QelPack::LocalPackMatches("gamedata_ui"));
  CHECK(TextAt("UI/a") == "none");

  std::string hash = Files::Sha256(QelPack::BundleDownloadPath("gamedata_ui"));
  // The manifest may write its hash in capitals; the comparison must not depend on case.
  std::ranges::transform(hash, hash.begin(), [](char c) { return char(std::toupper(c)); });
  device.Publish("gamedata_ui", hash);
  CHECK(QelPack::LocalPackMatches("gamedata_ui"));
  CHECK(TextAt("UI/a") == "new");

  // The manifest still has the old hash, so an earlier match must not be kept for the changed
  // file.
  device.Put("gamedata_ui", {{"Assets/Resources/UI/a.txt", "changed"}});
  CHECK_FALSE(QelPack::LocalPackMatches("gamedata_ui"));
  // An error page in place of JSON must lead to no match, not to an exception.
  QelPack::SaveManifest("<html>");
  CHECK_FALSE(QelPack::LocalPackMatches("gamedata_ui"));
}

TEST_CASE("maps are found by the last part of their path") {
  Device device;
  // -1 says that there is no pack of zones, which differs from a pack with 0 scenes.
  CHECK(QelPack::ZoneSceneCount() == -1);
  device.Put("gamedata_zones", {{"Assets/Zones/Arena/ring.scene", "{}"}, {"Assets/Zones/Harbor.scene", "{}"}});
  CHECK(QelPack::ZoneSceneCount() == 2);
  // Folder, extension and case don't count: "Maps/harbor.old" is reduced to harbor and finds
  // Harbor.scene.
  CHECK(QelPack::TryResolveZoneScene("Maps/harbor.old") == "Assets/Zones/Harbor.scene");
  // No scene is called arena, but a folder is, and the scene inside it is taken.
  CHECK(QelPack::TryResolveZoneScene("arena") == "Assets/Zones/Arena/ring.scene");
  CHECK_FALSE(QelPack::TryResolveZoneScene("Maps/"));
  CHECK(QelPack::LeafName(" a\\.scene") == "");
  CHECK(QelPack::LeafName("a/.hidden") == ".hidden");
}

TEST_CASE("project paths: the application's catalog, then the packs") {
  Device device;
  // The first group sends its project path to an asset of the application. The second lists a path
  // without assets, so its content has to come from a pack.
  SetBuiltIn(OpenPack({{"QelContentCatalog.asset", R"({"type":"QelContentCatalog","groups":[
      {"path":"Assets/Art/a.txt","assets":["Texts/a"]},{"path":"Assets\\Nodes\\b.txt"}]})"},
                       {"Texts/a.txt", "built in"}}));
  device.Put("gamedata_nodes", {{"Assets/Nodes/b.txt", "pack"}, {"Assets/Nodes/c.txt", "unlisted"}});
  CHECK(QelContent::Load<TextAsset>("assets/art/A.txt")->text == "built in");
  CHECK(QelContent::Load<TextAsset>("Assets/Nodes/b.txt")->text == "pack");
  CHECK(QelContent::Load<TextAsset>("Assets/Nodes/c.txt")->text == "unlisted");
  CHECK(QelContent::Contains("Assets/Nodes/b.txt"));
  // An unlisted file can be loaded from its pack, as above, but Contains and PathsUnder answer
  // from the catalog alone.
  CHECK_FALSE(QelContent::Contains("Assets/Nodes/c.txt"));
  CHECK(QelContent::PathsUnder("Assets/Nodes/") == std::vector<std::string>{"Assets/Nodes/b.txt"});
}

TEST_CASE_FIXTURE(Device, "a font of a pack takes over from the application's once the packs are there") {
  // The test needs this font installed. Both packages get the same bytes, so the last check
  // compares font objects, not how they look.
  const auto bytes = *Files::Read("/usr/share/fonts/truetype/dejavu/DejaVuSans.ttf");
  SetBuiltIn(OpenPack({{"Fonts/VERDANAI.ttf", bytes}}));
  const auto first = QelUiFonts::Italic();
  REQUIRE(first);
  Put("gamedata_misc", {{"Assets/Art/Fonts/VERDANAI.TTF", bytes}});
  ForgetAll();
  QelUiFonts::LookInPacks();
  CHECK(QelUiFonts::Italic() != first);
}
