/*
 * Looks up assets by project path, in two different orders. QelContent asks the content catalog
 * first and goes to the packs only when that gives no asset. QelAssets first asks by the path
 * below the resources root, then the runtime catalog. Both share two helpers that take the
 * catalog's type as a parameter, and a missing catalog counts as an empty one.
 */
#include "boot/content.h"

#include "boot/content_catalog.h"
#include "boot/pack.h"
#include "kit/engine.h"

namespace {

template <class Catalog>
Assets InCatalog(const AssetKind& kind, std::string_view assetPath) {
  Assets found;
  // Held until the end, because group points into the catalog.
  auto catalog = Catalog::Inst();
  auto* group = catalog && !assetPath.empty() ? catalog->Find(assetPath) : nullptr;
  // No catalog, an unlisted path and a listed path without assets all end in an empty result. The
  // last case is what sends QelContent on to the packs.
  if (!group) return found;
  for (const std::string& path : group->assets)
    for (auto& asset : BuiltIn().All(kind, path)) found.push_back(std::move(asset));
  return found;
}

template <class Catalog>
std::vector<std::string> Under(std::string_view folder, bool itself) {
  auto catalog = Catalog::Inst();
  if (!catalog || folder.empty()) return {};
  // The slash is trimmed here and added again below, so "Assets/Nodes" and "Assets/Nodes/" give
  // the same, and neither takes in "Assets/Nodes2/a.glb".
  std::string start = TrimEnd(Catalog::Norm(folder), "/");
  return catalog->Paths(
      [&](std::string_view path) { return BeginsFold(path, start + "/") || (itself && EqualFold(path, start)); });
}

}  // namespace

std::shared_ptr<Asset> QelContent::Find(const AssetKind& kind, std::string_view assetPath) {
  auto listed = InCatalog<QelContentCatalog>(kind, assetPath);
  return listed.empty() ? QelPack::FindAssetPath(kind, assetPath) : listed.front();
}

Assets QelContent::FindAll(const AssetKind& kind, std::string_view assetPath) {
  auto listed = InCatalog<QelContentCatalog>(kind, assetPath);
  return listed.empty() ? QelPack::FindAllAtAssetPath(kind, assetPath) : listed;
}

bool QelContent::Contains(std::string_view assetPath) {
  auto catalog = QelContentCatalog::Inst();
  // A path that is listed without assets counts too.
  return catalog && catalog->Find(assetPath);
}

std::vector<std::string> QelContent::PathsUnder(std::string_view folder) {
  return Under<QelContentCatalog>(folder, false);
}

std::string QelAssets::ResourcePath(std::string_view assetPath) {
  constexpr std::string_view kRoot = "Assets/Resources/";
  // Must come before the test of the root, which is spelled with forward slashes.
  std::string path = Replace(assetPath, "\\", "/");
  if (!BeginsFold(path, kRoot)) return "";
  path.erase(0, kRoot.size());
  if (auto dot = path.rfind('.'); dot != path.npos && dot > 0) path.resize(dot);
  return path;
}

std::shared_ptr<Asset> QelAssets::Find(const AssetKind& kind, std::string_view assetPath) {
  // A path outside the root becomes empty here, for which QelPack::Find gives none, so the catalog
  // decides.
  if (auto found = QelPack::Find(kind, ResourcePath(assetPath))) return found;
  auto listed = InCatalog<QelRuntimeCatalog>(kind, assetPath);
  return listed.empty() ? nullptr : listed.front();
}

Assets QelAssets::FindAllAtPath(const AssetKind& kind, std::string_view assetPath) {
  auto found = BuiltIn().All(kind, ResourcePath(assetPath));
  return found.empty() ? InCatalog<QelRuntimeCatalog>(kind, assetPath) : found;
}

std::vector<std::string> QelAssets::FindPaths(std::string_view folder) {
  // With true, a folder argument that is itself a listed path is part of the result.
  return Under<QelRuntimeCatalog>(folder, true);
}
