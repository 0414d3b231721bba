// QelPlugCatalog: the templates of what hangs from a body's joints, by stem. Case is ignored.
//
//   if (auto staff = QelPlugCatalog::TryLoadPrefab("1_1004_00_0")) staff->Make(&hand);
//
// As a file: {"type": "QelPlugCatalog", "entries": [{"stem": "1_1004_00_0", "prefab": "Items/staff", "fxMesh": ""}]}
#pragma once
#include "engine/assets/data_asset.h"
#include "engine/assets/template.h"
#include "engine/render/mesh.h"
#include "kit/engine.h"

struct QelPlugCatalog : DataAsset<QelPlugCatalog> {
  static constexpr std::string_view ResourcePath = "Data/Items/QelPlugCatalog";
  static constexpr std::string_view NodeFolder = "Assets/Nodes/Item/";

  struct Entry {
    std::string stem;
    AssetRef<Template> prefab;
    AssetRef<Mesh> fxMesh;
    static void Fields(FieldList&);
  };
  std::vector<Entry> entries;
  static void Fields(FieldList&);

  static const Entry* TryGetEntry(std::string_view stem);
  static std::shared_ptr<Template> TryLoadPrefab(std::string_view stem);      // the entry's, else the node folder's
  static std::shared_ptr<Template> TryLoadNodePrefab(std::string_view stem);  // misses are remembered too
  static bool HasPlug(std::string_view stem) { return TryLoadPrefab(stem) != nullptr; }
  static std::shared_ptr<Mesh> TryGetFxMesh(std::string_view stem);
  static void Reload();
};
