/*
 * Replaces the current map with one made from another template, then fits it out with terrain
 * material, colliders, NPCs and effect materials.
 */
#include "world/map_runtime_loader.h"

#include "boot/pack.h"
#include "engine/assets/field_types.h"
#include "engine/assets/template.h"
#include "engine/base/log.h"
#include "model/zones/zone_catalog.h"
#include "world/map_collision.h"
#include "world/map_data_files.h"
#include "world/map_visual_polish.h"
#include "world/npc/npc_spawner.h"
#include "world/terrain_material_binder.h"

void QelMapRuntimeLoader::LoadMap(const std::string& id) {
  // The old map goes before the new template is looked up, so an id without a template leaves no
  // map.
  if (_loaded) Destroy(*_loaded);
  const auto source = QelPack::Load<Template>(fmt::format("Maps/{}/MapRoot", QelZoneCatalog::ResourceMapId(id)));
  if (!source) return LogWarning("[QelMap] MapRoot not found for '{}'. Run Qel/Import Map first.", id);
  Node& map = source->Make(mapRoot ? mapRoot.get() : &node());
  map.SetName("Map_" + id);
  _loaded = map;
  if (const auto meta = QelTerrainMeta::Load(id); meta && QelTerrainMaterialBinder::IsColormapMode(&*meta))
    map.Each<Terrain>([&](Terrain& terrain) { QelTerrainMaterialBinder::ApplyToTerrain(terrain, id, *meta); });
  // Comes before the spawner, so that the pass over the map's meshes and colliders doesn't meet
  // what the spawner adds.
  QelMapCollision::AttachFromResources(map, id);
  QelNpcSpawner::Attach(map, id);
  QelMapFxMaterials::Apply(map);
}

void QelMapRuntimeLoader::Fields(FieldList& f) {
  f("mapId", &QelMapRuntimeLoader::mapId);
  f("mapRoot", &QelMapRuntimeLoader::mapRoot);
}
