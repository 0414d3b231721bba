// Finds any asset by its path: in the content packs, then in the application package.
//
//   auto sword = QelPack::Load<Sprite>("Icons/sword");      // none when it is nowhere; ask again as often as you like
//   for (auto& wing : QelPack::LoadAll<Sprite>("UI/Wings"))  // all in a file, or in a folder and below
//
// Packs open by themselves on the first look-up. While there is a patch server, only those open that were checked in
// this run.
#pragma once
#include "boot/pack_manifest.h"
#include "engine/assets/assets.h"

namespace engine {
class Step;
class Template;
}  // namespace engine

namespace QelPack {

inline constexpr const char *kChrBundleName = "gamedata_chr", *kMapsBundleName = "gamedata_maps",
                            *kFxBundleName = "gamedata_fx", *kUiBundleName = "gamedata_ui",
                            *kMiscBundleName = "gamedata_misc", *kSoundBundleName = "gamedata_sound",
                            *kNodesBundleName = "gamedata_nodes", *kZonesBundleName = "gamedata_zones";
inline constexpr std::array kAllBundleNames = {kChrBundleName,  kMapsBundleName,  kFxBundleName,    kUiBundleName,
                                               kMiscBundleName, kSoundBundleName, kNodesBundleName, kZonesBundleName};
inline constexpr std::array kLoginBundleNames = {kMiscBundleName, kUiBundleName, kChrBundleName, kNodesBundleName};

// ---- Assets
std::shared_ptr<engine::Asset> Find(const engine::AssetKind&, std::string_view path);
engine::Assets FindAll(const engine::AssetKind&, std::string_view path);
std::shared_ptr<engine::Asset> FindAssetPath(const engine::AssetKind&, std::string_view assetPath);
engine::Assets FindAllAtAssetPath(const engine::AssetKind&, std::string_view assetPath);

template <class T>
std::shared_ptr<T> Load(std::string_view path) {
  return std::static_pointer_cast<T>(Find(engine::KindOf<T>(), path));
}
template <class T>
std::vector<std::shared_ptr<T>> LoadAll(std::string_view path) {
  return engine::AllAs<T>(FindAll(engine::KindOf<T>(), path));
}
// By a path like "Assets/Nodes/Chr/4001.glb", in the packs alone. QelContent looks in the application package too.
template <class T>
std::shared_ptr<T> LoadAssetPath(std::string_view assetPath) {
  return std::static_pointer_cast<T>(FindAssetPath(engine::KindOf<T>(), assetPath));
}
template <class T>
std::vector<std::shared_ptr<T>> LoadAllAtAssetPath(std::string_view assetPath) {
  return engine::AllAs<T>(FindAllAtAssetPath(engine::KindOf<T>(), assetPath));
}
void ClearLoadCache();  // lets go of assets that nobody uses

// ---- Packs
std::string_view BundleForPath(std::string_view path);          // the pack where an asset of that path belongs
std::string_view AlternateBundle(std::string_view bundleName);  // where else to look; empty for most
engine::PackFile* OpenBundle(std::string_view bundleName);      // none when it is missing or not checked
bool IsBundleOpen(std::string_view bundleName);
inline void EnsureLoaded(std::string_view bundleName) { OpenBundle(bundleName); }
engine::Step CoEnsureLoaded(std::string bundleName);
engine::Step CoPreloadCharacterHall();

// ---- Maps
std::optional<std::string> TryResolveZoneScene(std::string_view mapOrScene);  // the scene to load for a map
int ZoneSceneCount();                                                         // -1 without the pack
std::shared_ptr<engine::Template> LoadMapRoot(std::string_view mapId);
std::string LeafName(std::string_view value);  // "Maps/harbor.scene" -> "harbor"

// ---- What the patch server has published, and whether our files are the same
bool PatchEnabled();
std::string ManifestPath();
std::string BundleDownloadPath(std::string_view bundleName);
std::string BundlePath(std::string_view bundleName);  // where one that came with the application would lie
inline std::string ChrBundleDownloadPath() { return BundleDownloadPath(kChrBundleName); }
inline std::string ChrBundlePath() { return BundlePath(kChrBundleName); }
void SaveManifest(std::string_view json);
std::optional<QelPackManifest> LoadLocalManifest();
const QelPackEntry* FindEntry(const std::optional<QelPackManifest>&, std::string_view id);

std::string Sha256Of(const std::string& file);  // remembered until the file changes
engine::Step CoHash(std::string bundleName);    // in the background, so that the next question is answered at once
bool LocalPackMatches(std::string_view bundleName);
void Forget(std::string_view bundleName);  // its file is another one now

bool PackFileReady(std::string_view bundleName);
inline bool ChrPackReady() { return PackFileReady(kChrBundleName); }
bool LoginPacksReady();  // all that is needed before the character hall
void MarkLoginPacksVerified();
inline bool CanEnterCharacterSelect() { return LoginPacksReady(); }

}  // namespace QelPack
