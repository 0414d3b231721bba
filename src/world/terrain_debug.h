// For map makers, beside a terrain: switches its shader's debug views and shows where the camera stands.
//
//   {"type": "QelTerrainDebug", "debugMode": "TileGrid", "showWorldCoordinates": true}
#pragma once
#include "engine/base/math.h"
#include "engine/scene/component.h"
#include "kit/engine.h"

namespace engine {
class Text;
}
struct QelTerrainMeta;

class QelTerrainDebug : public Component {
 public:
  enum class ViewMode { QelAuthentic, ColormapOnly, DetailOnly, TileUv, MapUv, TileGrid, WorldXz };

  ViewMode debugMode = ViewMode::QelAuthentic;
  bool showHeight = false;
  bool showWorldCoordinates = false;
  bool showQelCoordinates = false;
  bool showUvOverlay = false;  // instead of the authentic view
  std::string mapId;
  int mapSize = 0;
  float terrainSizeMeters = 0;
  float minHeight = 0;
  float detailTiling = 0;

  void Configure(std::string_view id, const QelTerrainMeta& meta);

  void Enabled();
  void Disabled();
  void Update();
  static void Fields(FieldList&);

 private:
  void WriteView();
  void ShowOverlay(Vec3 eye);
  std::string Describe(Vec3 eye) const;

  std::optional<ViewMode> _appliedMode;
  Ref<Node> _overlay;
  Ref<Text> _text;
};
