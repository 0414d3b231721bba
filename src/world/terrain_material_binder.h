// Gives the terrain of a colour-map map its material: the tile mix when the map's folder has the textures for it,
// otherwise the colour map with a detail texture.
//
//   if (QelTerrainMaterialBinder::IsColormapMode(meta)) QelTerrainMaterialBinder::ApplyToTerrain(terrain, id, *meta);
#pragma once
#include "engine/render/terrain.h"
#include "kit/engine.h"

struct QelTerrainMeta;

namespace QelTerrainMaterialBinder {

bool IsColormapMode(const QelTerrainMeta* meta);
void ApplyToTerrain(Terrain& terrain, std::string_view mapId, const QelTerrainMeta& meta);
bool HasQelMix(std::string_view mapId);

std::shared_ptr<Texture> LoadRuntimeTexture(std::string_view mapId, std::string_view fileName);
std::shared_ptr<Material> LoadRuntimeColormapMaterial(std::string_view mapId);
std::shared_ptr<Material> LoadRuntimeMixMaterial(std::string_view mapId);
void BindShaderProperties(Material&, std::shared_ptr<Texture> color, std::shared_ptr<Texture> detail,
                          const QelTerrainMeta* meta);
void BindMixProperties(Material&, std::string_view mapId, const QelTerrainMeta* meta, const Terrain* terrain);

float ColormapTileSizeMeters(const QelTerrainMeta* meta);
float DetailTiling(const QelTerrainMeta* meta);

}  // namespace QelTerrainMaterialBinder
