/*
 * Finds templates and meshes by stem, first in the listed catalog and, for templates, then among
 * the files of the node folder. The catalog is indexed once on first use, while results from the
 * node folder gather in a second cache. Reload empties both, so a pointer from TryGetEntry must
 * not be kept beyond it.
 */
#include "model/items/plug_catalog.h"

#include "boot/content.h"
#include "engine/assets/assets.h"
#include "engine/base/text.h"

namespace {

// Unknown items can name any number of stems.
constexpr size_t kMaxRememberedStems = 8192;

std::optional<FoldMap<QelPlugCatalog::Entry>> byStem;
FoldMap<std::shared_ptr<Template>> nodePrefabs;

const FoldMap<QelPlugCatalog::Entry>& EnsureLoaded() {
  if (byStem) return *byStem;
  // Set before the search, so a missing catalog leaves an empty map and isn't searched for on each
  // call.
  byStem.emplace();
  // Entries without a stem or a prefab path are left out; of two with the same stem the later one
  // wins.
  if (const auto catalog = BuiltIn().Find<QelPlugCatalog>(QelPlugCatalog::ResourcePath))
    for (const auto& entry : catalog->entries)
      if (!entry.stem.empty() && !entry.prefab.path.empty()) (*byStem)[entry.stem] = entry;
  return *byStem;
}

}  // namespace

void QelPlugCatalog::Entry::Fields(FieldList& f) {
  f("stem", &Entry::stem)("prefab", &Entry::prefab)("fxMesh", &Entry::fxMesh);
}

void QelPlugCatalog::Fields(FieldList& f) { f("entries", &QelPlugCatalog::entries); }

// Templates load on first use, so only now does it show whether the entry has one.
const QelPlugCatalog::Entry* QelPlugCatalog::TryGetEntry(std::string_view stem) {
  const auto& listed = EnsureLoaded();
  const auto found = listed.find(stem);
  // An entry whose template doesn't load counts as absent, which sends TryLoadPrefab on to the
  // node folder.
  return found != listed.end() && found->second.prefab.Load() ? &found->second : nullptr;
}

std::shared_ptr<Template> QelPlugCatalog::TryLoadPrefab(std::string_view stem) {
  const Entry* entry = TryGetEntry(stem);
  return entry ? entry->prefab.Load() : TryLoadNodePrefab(stem);
}

std::shared_ptr<Template> QelPlugCatalog::TryLoadNodePrefab(std::string_view stem) {
  if (stem.empty()) return nullptr;
  // The remembered value may be null, which spares both load attempts below.
  if (const auto known = nodePrefabs.find(stem); known != nodePrefabs.end()) return known->second;
  auto model = QelContent::Load<Template>(fmt::format("{}{}.prefab", NodeFolder, stem));
  if (!model) model = QelContent::Load<Template>(fmt::format("{}{}.glb", NodeFolder, stem));
  // The cache is dropped whole at the limit; templates already handed out live on through their
  // shared_ptr.
  if (nodePrefabs.size() >= kMaxRememberedStems) nodePrefabs.clear();
  nodePrefabs.emplace(stem, model);
  return model;
}

std::shared_ptr<Mesh> QelPlugCatalog::TryGetFxMesh(std::string_view stem) {
  const Entry* entry = TryGetEntry(stem);
  return entry && !entry->fxMesh.path.empty() ? entry->fxMesh.Load() : nullptr;
}

void QelPlugCatalog::Reload() {
  byStem.reset();
  nodePrefabs.clear();
}
