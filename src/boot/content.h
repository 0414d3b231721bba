// Finds assets by their project path, such as "Assets/Nodes/Chr/4001.glb": in the application's catalog, then in the
// packs.
#pragma once
#include "engine/assets/asset.h"

namespace QelContent {

std::shared_ptr<engine::Asset> Find(const engine::AssetKind&, std::string_view assetPath);
engine::Assets FindAll(const engine::AssetKind&, std::string_view assetPath);

template <class T>
std::shared_ptr<T> Load(std::string_view assetPath) {
  return std::static_pointer_cast<T>(Find(engine::KindOf<T>(), assetPath));
}
template <class T>
std::vector<std::shared_ptr<T>> LoadAll(std::string_view assetPath) {
  return engine::AllAs<T>(FindAll(engine::KindOf<T>(), assetPath));
}

// These ask the catalog alone: what it doesn't list doesn't exist for them.
bool Contains(std::string_view assetPath);
std::vector<std::string> PathsUnder(std::string_view folder);

}  // namespace QelContent

// The same for assets that may be addressed by their path below "Assets/Resources/" too.
namespace QelAssets {

std::string ResourcePath(std::string_view assetPath);  // "Assets/Resources/UI/x.png" -> "UI/x"; empty for other paths
std::shared_ptr<engine::Asset> Find(const engine::AssetKind&, std::string_view assetPath);
engine::Assets FindAllAtPath(const engine::AssetKind&, std::string_view assetPath);
std::vector<std::string> FindPaths(std::string_view folder);

template <class T>
std::shared_ptr<T> Load(std::string_view assetPath) {
  return std::static_pointer_cast<T>(Find(engine::KindOf<T>(), assetPath));
}
template <class T>
std::vector<std::shared_ptr<T>> LoadAllAtPath(std::string_view assetPath) {
  return engine::AllAs<T>(FindAllAtPath(engine::KindOf<T>(), assetPath));
}

}  // namespace QelAssets
