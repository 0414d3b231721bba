/*
 * Finds a map's data files in the packs by map id, and reads the terrain's description from one of
 * them.
 */
#include "world/map_data_files.h"

#include "boot/pack.h"
#include "engine/base/json.h"
#include "model/zones/zone_catalog.h"

std::shared_ptr<TextAsset> LoadMapText(std::string_view mapId, std::string_view file) {
  return QelPack::Load<TextAsset>(fmt::format("Maps/{}/{}", QelZoneCatalog::ResourceMapId(mapId), file));
}

std::optional<QelTerrainMeta> QelTerrainMeta::Load(std::string_view mapId) {
  const auto file = LoadMapText(mapId, "terrain");
  // A missing file and one that can't be parsed look the same to callers, who have to cope with
  // none.
  return file ? ParseMapJson<QelTerrainMeta>(file->text) : std::nullopt;
}

void QelTerrainMeta::Fields(FieldList& f) {
  f("mapSize", &QelTerrainMeta::mapSize);
  f("unitDistance", &QelTerrainMeta::unitDistance);
  f("terrainSizeMeters", &QelTerrainMeta::terrainSizeMeters);
  f("minHeight", &QelTerrainMeta::minHeight);
  f("colorTexture", &QelTerrainMeta::colorTexture);
  f("terrainMode", &QelTerrainMeta::terrainMode);
  f("detailTexture", &QelTerrainMeta::detailTexture);
  f("detailTiling", &QelTerrainMeta::detailTiling);
}
