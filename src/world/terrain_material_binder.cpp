/*
 * Chooses between two terrain materials and fills in their shader properties. ApplyToTerrain takes
 * the tile mix when HasQelMix finds its textures; otherwise it binds the colour map and detail
 * texture and passes the figures to a QelTerrainDebug beside the terrain. Textures and materials
 * are loaded from the map's folder in the pack, and sizes that the metadata lacks come from the
 * terrain constants.
 */
#include "world/terrain_material_binder.h"

#include "boot/pack.h"
#include "engine/base/text.h"
#include "engine/gpu/texture.h"
#include "engine/scene/node.h"
#include "model/zones/zone_catalog.h"
#include "world/map_data_files.h"
#include "world/terrain_constants.h"
#include "world/terrain_debug.h"

namespace {

using namespace QelTerrainConstants;

constexpr float kBaseMapDistance = 20'000;
constexpr float kLeastValue = 0.01f;  // of a size in the metadata; below it, the size counts as not given

template <class T>
std::shared_ptr<T> LoadOfMap(std::string_view mapId, std::string_view name) {
  return QelPack::Load<T>(fmt::format("Maps/{}/{}", QelZoneCatalog::ResourceMapId(mapId), name));
}

std::shared_ptr<Texture> LoadMixTexture(std::string_view mapId, std::string_view name) {
  return LoadOfMap<Texture>(mapId, fmt::format("{}/{}", MixFolder, name));
}

// The map's own material of that name, else a new one; either way with the shader.
std::shared_ptr<Material> LoadMaterial(std::string_view mapId, std::string_view name, std::string_view shader) {
  auto material = LoadOfMap<Material>(mapId, name);
  if (!material) {
    material = Material::Make(shader);
    material->name = fmt::format("Runtime_{}_{}", mapId, name);
  }
  // Only a material from the pack can differ here, since a new one was made with this shader.
  if (material->Shader() != shader) material->SetShader(shader);
  return material;
}

}  // namespace

namespace QelTerrainMaterialBinder {

// Accepts null, so callers can ask before they know that there is metadata.
bool IsColormapMode(const QelTerrainMeta* meta) { return meta && EqualFold(meta->terrainMode, "tct_colormap"); }

// Checks just the two textures for which BindMixProperties has no substitute.
bool HasQelMix(std::string_view mapId) {
  return !mapId.empty() && LoadMixTexture(mapId, "atlas1") && LoadMixTexture(mapId, "tilemap");
}

void ApplyToTerrain(Terrain& terrain, std::string_view mapId, const QelTerrainMeta& meta) {
  terrain.baseMapDistance = kBaseMapDistance;
  if (HasQelMix(mapId)) {
    terrain.material = LoadRuntimeMixMaterial(mapId);
    BindMixProperties(*terrain.material, mapId, &meta, &terrain);
    return;
  }
  terrain.material = LoadRuntimeColormapMaterial(mapId);
  BindShaderProperties(*terrain.material, LoadRuntimeTexture(mapId, meta.colorTexture),
                       LoadRuntimeTexture(mapId, meta.detailTexture), &meta);
  if (auto debug = terrain.node().Get<QelTerrainDebug>()) {
    debug->showWorldCoordinates = false;
    debug->showQelCoordinates = false;
    debug->Configure(mapId, meta);
  }
}

// The metadata may give a path, but only its last part counts, as the texture is sought in the
// map's folder. An empty name gives null.
std::shared_ptr<Texture> LoadRuntimeTexture(std::string_view mapId, std::string_view fileName) {
  if (mapId.empty() || fileName.empty()) return nullptr;
  return LoadOfMap<Texture>(mapId, QelPack::LeafName(fileName));
}

std::shared_ptr<Material> LoadRuntimeColormapMaterial(std::string_view mapId) {
  return LoadMaterial(mapId, ColormapMaterialName, ColormapShaderName);
}

std::shared_ptr<Material> LoadRuntimeMixMaterial(std::string_view mapId) {
  return LoadMaterial(mapId, MixMaterialName, MixShaderName);
}

void BindShaderProperties(Material& material, std::shared_ptr<Texture> color, std::shared_ptr<Texture> detail,
                          const QelTerrainMeta* meta) {
  // A texture that is missing leaves the one the material already has.
  if (color) material.Set("_ColorMap", std::move(color));
  if (detail) material.Set("_DetailTex", std::move(detail));
  material.Set("_DetailTiling", DetailTiling(meta));
  material.Set("_DetailContrast", 1.f);
  material.Set("_ColorBoost", 1.f);
  // 0 is ViewMode::QelAuthentic, so a view stored in the pack's material doesn't carry over.
  material.Set("_DebugMode", 0.f);
}

void BindMixProperties(Material& material, std::string_view mapId, const QelTerrainMeta* meta, const Terrain* terrain) {
  auto atlas1 = LoadMixTexture(mapId, "atlas1");
  auto atlas2 = LoadMixTexture(mapId, "atlas2");
  auto tileMap1 = LoadMixTexture(mapId, "tilemap");
  auto tileMap2 = LoadMixTexture(mapId, "tilemap2");
  material.Set("_Texture1", atlas1);
  // The second atlas and tile map are optional; the first ones stand in, so neither slot is left
  // without a texture.
  material.Set("_Texture2", atlas2 ? atlas2 : atlas1);
  material.Set("_TileMap", tileMap1);
  material.Set("_TileMap2", tileMap2 ? tileMap2 : tileMap1);
  auto color = meta ? LoadRuntimeTexture(mapId, meta->colorTexture) : nullptr;
  // The metadata's texture goes first, then the fixed name. If neither loads, the material keeps
  // its own.
  if (!color) color = LoadOfMap<Texture>(mapId, "terrain_color_lit");
  if (color) material.Set("_ColorMap", color);
  // A unit distance of 0 gives the standard tile of 4.
  material.Set("_TileWorldSize", meta && meta->unitDistance > kLeastValue ? meta->unitDistance : TileSizeMeters);
  material.Set("_TileUVSize", MixTileUvSize);
  material.Set("_UseTileBlend", 1.f);
  material.Set("_GroundMode", 0.f);
  material.Set("_UseXYGround", 0.f);
  material.Set("_BlendSharpness", 0.35f);
  material.Set("_Shrink", 0.001f);
  material.Set("_MipBias", -0.75f);
  Vec3 origin = terrain ? terrain->Origin() : Vec3(0);
  // World x and z fill the first two places, since tiles are laid out on the ground plane.
  material.Set("_TileOrigin", Vec4(origin.x, origin.z, 0, 0));
}

// Without metadata it gives 1, which can still serve as a divisor.
float ColormapTileSizeMeters(const QelTerrainMeta* meta) {
  return meta ? ColormapAtlasTileSizeMeters(meta->mapSize, meta->terrainSizeMeters) : 1;
}

// With detailTiling 0 and mapSize 129 the result is 128, one repeat per tile; a given 0.5 stays
// 0.5.
float DetailTiling(const QelTerrainMeta* meta) {
  if (!meta) return 1;
  return meta->detailTiling > kLeastValue ? meta->detailTiling : DetailTilingAcrossMap(meta->mapSize);
}

}  // namespace QelTerrainMaterialBinder
