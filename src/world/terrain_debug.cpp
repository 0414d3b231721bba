/*
 * Writes a debug view into the terrain's material and shows figures for the main camera's place in
 * a text overlay. Configure supplies the map's numbers that Describe works with. Update compares
 * debugMode with _appliedMode and writes the material only when they differ. It also builds the
 * overlay on first need and destroys it when it is no longer wanted.
 */
#include "world/terrain_debug.h"

#include "engine/assets/fields.h"
#include "engine/render/camera.h"
#include "ui/core/kit/panel.h"
#include "world/map_data_files.h"
#include "world/terrain_constants.h"
#include "world/terrain_material_binder.h"

namespace {

constexpr Layer kOverlayLayer{.order = 32'000};
constexpr Look kOverlayBox{.color = look::kDim};
constexpr Look kOverlayText{.text = kWhite, .size = 13, .align = Align::UpperLeft};

}  // namespace

void QelTerrainDebug::Configure(std::string_view id, const QelTerrainMeta& meta) {
  mapId = id;
  mapSize = meta.mapSize;
  // Taken through the binder, so that the figures use the same fallbacks as the material.
  terrainSizeMeters = QelTerrainMaterialBinder::ColormapTileSizeMeters(&meta);
  minHeight = meta.minHeight;
  detailTiling = QelTerrainMaterialBinder::DetailTiling(&meta);
}

void QelTerrainDebug::Enabled() { WriteView(); }

void QelTerrainDebug::Disabled() {
  if (_overlay) Destroy(*_overlay);
}

void QelTerrainDebug::Update() {
  if (_appliedMode != debugMode) WriteView();
  // Either coordinate switch raises the overlay; showHeight only adds a line to it.
  if (auto camera = showWorldCoordinates || showQelCoordinates ? Camera::Main() : nullptr)
    ShowOverlay(camera->node().WorldPos());
  else if (_overlay)
    Destroy(*_overlay);
}

void QelTerrainDebug::WriteView() {
  auto terrain = node().Get<Terrain>();
  // Leaves _appliedMode unset, so Update tries again until there is a material.
  if (!terrain || !terrain->material) return;
  ViewMode shown = debugMode == ViewMode::QelAuthentic && showUvOverlay ? ViewMode::TileUv : debugMode;
  terrain->material->Set("_DebugMode", float(shown));
  // Stores the requested mode, not the one shown: with TileUv in its place, Update would see a
  // difference each time.
  _appliedMode = debugMode;
}

void QelTerrainDebug::ShowOverlay(Vec3 eye) {
  if (!_overlay) {
    _overlay = Node::Create("QelTerrainDebugOverlay");
    Panel layer(AddLayer(*_overlay, "Canvas", kOverlayLayer), *this);
    layer.AddBox("Box", At(12, 12, 420, 92), kOverlayBox);
    _text = layer.AddLabel("Text", At(20, 18, 400, 80), "", kOverlayText);
  }
  if (_text) _text->Set(Describe(eye));
}

std::string QelTerrainDebug::Describe(Vec3 eye) const {
  constexpr float kTile = QelTerrainConstants::TileSizeMeters;
  std::string text;
  if (showWorldCoordinates) text += fmt::format("World XYZ   {:.1f}  {:.1f}  {:.1f}\n", eye.x, eye.y, eye.z);
  if (showQelCoordinates) text += fmt::format("QEL XYZ     {:.1f}  {:.1f}  {:.1f}\n", eye.x, eye.y, eye.z);
  // Before Configure the size may be 0, hence the guard.
  Vec2 uv = terrainSizeMeters > 0.01f ? Vec2(eye.x, eye.z) / terrainSizeMeters : Vec2(0);
  // Rounds down rather than toward 0: x = -1 lies in tile -1, not 0.
  text += fmt::format("Tile xz    {:.0f}  {:.0f}   UV {:.3f},{:.3f}\n", std::floor(eye.x / kTile),
                      std::floor(eye.z / kTile), uv.x, uv.y);
  text += fmt::format("Detail tiling {:.0f}  (1 repeat / {:.0f}m)\n", detailTiling, kTile);
  if (auto terrain = node().Get<Terrain>(); terrain && showHeight)
    text += fmt::format("Terrain Y  {:.2f}\n", terrain->SampleHeight(eye.x, eye.z) + terrain->Origin().y);
  return text;
}

void QelTerrainDebug::Fields(FieldList& f) {
  using D = QelTerrainDebug;
  // The names stand in the order of ViewMode's values; keep both in step.
  f.Enum("debugMode", &D::debugMode,
         {"QelAuthentic", "ColormapOnly", "DetailOnly", "TileUv", "MapUv", "TileGrid", "WorldXz"});
  f("showHeight", &D::showHeight)("showWorldCoordinates", &D::showWorldCoordinates);
  f("showQelCoordinates", &D::showQelCoordinates)("showUvOverlay", &D::showUvOverlay);
  f("mapId", &D::mapId)("mapSize", &D::mapSize)("terrainSizeMeters", &D::terrainSizeMeters);
  f("minHeight", &D::minHeight)("detailTiling", &D::detailTiling);
}
