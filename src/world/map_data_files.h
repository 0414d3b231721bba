// The data files in a map's folder.
#pragma once

struct QelTerrainMeta {
  int32_t mapSize = 0;  // points along a side
  float unitDistance = 0;
  float terrainSizeMeters = 0;
  float minHeight = 0;
  std::string colorTexture;
  std::string terrainMode;
  std::string detailTexture;
  float detailTiling = 0;
};
