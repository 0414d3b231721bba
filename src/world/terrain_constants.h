// The grid of a map's terrain, and the names of its shaders and materials.
#pragma once

namespace QelTerrainConstants {

// Holds the fixed sizes and names of the terrain code and derives a map's extent and tiling from
// its grid size.
inline constexpr float TileSizeMeters = 4;
inline constexpr int PatchTileSize = 8;
inline constexpr int PatchPixelSize = 32;
inline constexpr int TilePixelSize = 128;
inline constexpr int ColormapTilesPerTexture = 32;
inline constexpr int ColormapTexSize = 128;
inline constexpr int InvalidTileIndex = 1023;
inline constexpr std::string_view ColormapShaderName = "Qel/TerrainColormapDetail";
inline constexpr std::string_view ColormapMaterialName = "TerrainColormapDetail";
inline constexpr std::string_view MixShaderName = "Custom/QEL_Mix";
inline constexpr std::string_view MixMaterialName = "QelMix";
inline constexpr std::string_view MixFolder = "QelMix";
inline constexpr float MixTileUvSize = 0.0625f;

// The size counts grid points, one more than tiles: 129 gives 128 * 4 = 512.
constexpr float WorldSizeMeters(int mapSize) { return (float(mapSize) - 1) * TileSizeMeters; }
// One repeat per tile; below 2 points there is no tile, and 1 avoids a tiling of 0 or less.
constexpr float DetailTilingAcrossMap(int mapSize) { return mapSize < 2 ? 1 : float(mapSize - 1); }
// A given size of 1 or less counts as missing.
constexpr float ColormapAtlasTileSizeMeters(int mapSize, float terrainSizeMeters) {
  return terrainSizeMeters > 1 ? terrainSizeMeters : WorldSizeMeters(mapSize);
}

}  // namespace QelTerrainConstants
