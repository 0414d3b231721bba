// The data files in a map's folder.
#pragma once
#include "engine/assets/assets.h"
#include "engine/assets/fields.h"
#include "engine/base/json.h"
#include "kit/engine.h"

// "Maps/rezaded/collision" for ("Rezaded", "collision"); none when the packs lack it.
std::shared_ptr<TextAsset> LoadMapText(std::string_view mapId, std::string_view file);

// None for a file that is empty, cut short or no JSON: a map has a fallback for each of its files.
template <class T>
std::optional<T> ParseMapJson(std::string_view text) {
  try {
    return Json::Read<T>(text);
  } catch (const JsonError&) {
    return std::nullopt;
  }
}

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
