// Lists, made with the application package, of what it holds under project paths ("Assets/..."). A listed path without
// assets of its own says that there is such a file in a pack.
#pragma once
#include "engine/assets/assets.h"
#include "engine/assets/data_asset.h"
#include "engine/base/text.h"

template <class T>
class QelCatalog : public engine::DataAsset<T> {
 public:
  struct Group {
    std::string path;
    std::vector<std::string> assets;  // paths in the application package
    static void Fields(engine::FieldList& f) { f("path", &Group::path)("assets", &Group::assets); }
  };
  std::vector<Group> groups;
  static void Fields(engine::FieldList& f) { f("groups", &T::groups); }

  static std::shared_ptr<T> Inst() { return engine::BuiltIn().Find<T>(T::kFile); }

  void SetGroups(std::vector<Group> next) {
    groups = std::move(next);
    _byPath.clear();
  }
  const Group* Find(std::string_view assetPath) const {
    if (_byPath.empty())
      for (const Group& group : groups)
        if (!group.path.empty()) _byPath[Norm(group.path)] = &group;
    auto found = _byPath.find(Norm(assetPath));
    return found == _byPath.end() ? nullptr : found->second;
  }
  template <class F>
  std::vector<std::string> Paths(F fits) const {
    std::vector<std::string> paths;
    for (const Group& group : groups)
      if (Find(group.path) == &group && fits(Norm(group.path))) paths.push_back(Norm(group.path));
    return paths;
  }
  static std::string Norm(std::string_view assetPath) { return engine::Replace(assetPath, "\\", "/"); }

 private:
  mutable engine::FoldMap<const Group*> _byPath;  // the last one of a path
};

struct QelContentCatalog : QelCatalog<QelContentCatalog> {
  static constexpr std::string_view kFile = "QelContentCatalog";
};

struct QelRuntimeCatalog : QelCatalog<QelRuntimeCatalog> {
  static constexpr std::string_view kFile = "QelRuntimeCatalog";
  static std::vector<std::string> PathsEndingWith(std::string_view suffix);
};
