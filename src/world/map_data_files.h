// The data files in a map's folder.
#pragma once
#include "engine/assets/assets.h"
#include "engine/assets/fields.h"
#include "kit/engine.h"

// "Maps/rezaded/collision" for ("Rezaded", "collision"); none when the packs lack it.
std::shared_ptr<TextAsset> LoadMapText(std::string_view mapId, std::string_view file);

struct QelTerrainMeta {
  int32_t mapSize = 0;  // points along a side
  float unitDistance = 0;
  float terrainSizeMeters = 0;
  float minHeight = 0;
  std::string colorTexture;
  std::string terrainMode;
  std::string detailTexture;
  float detailTiling = 0;

  static std::optional<QelTerrainMeta> Load(std::string_view mapId);  // none without a readable file
  static void Fields(FieldList&);
};
