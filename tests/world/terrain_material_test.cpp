/*
 * Applies a map's files to a terrain and checks which material comes out: the colour map's, or the
 * tile mix once an index map is added. Both subcases share the same pack and terrain, and the
 * debug component is checked along with them.
 */
#include <doctest/doctest.h>

#include "engine/gpu/texture.h"
#include "support/frame.h"
#include "support/pack_maker.h"
#include "world/map_data_files.h"
#include "world/terrain_debug.h"
#include "world/terrain_material_binder.h"

TEST_CASE("a map gets the tile mix when it has atlas and index map, else the colour map") {
  // The length is given because the data holds zero bytes, at the first of which a plain C string
  // would end.
  const std::string pixel("\0\0\2\0\0\0\0\0\0\0\0\0\1\0\1\0\x18\0\0\0\0", 21);  // a TGA file
  std::vector<std::pair<std::string, std::string>> files{
      {"Maps/isle/QelMix/atlas1.tga", pixel},
      {"Maps/isle/terrain_color_lit.tga", pixel},
      {"Maps/isle/grain.tga", pixel},
      {"Maps/isle/TerrainColormapDetail.mat", R"({"shader":"Standard"})"}};
  auto& terrain = Node::Create("Ground").Add<Terrain>();
  terrain.node().SetPos({3, 4, 5});
  auto& debug = terrain.node().Add<QelTerrainDebug>();
  QelTerrainMeta meta;
  meta.mapSize = 513;
  meta.detailTexture = "grain.png";
  // The pack is opened at the time of the call, so a subcase must add its files before it calls
  // this.
  auto apply = [&]() -> Material& {
    SetBuiltIn(OpenPack(files));
    QelTerrainMaterialBinder::ApplyToTerrain(terrain, "isle", meta);
    return *terrain.material;
  };

  SUBCASE("the colour map, in the map's own material") {
    Material& material = apply();
    CHECK(material.name == "TerrainColormapDetail");
    CHECK(material.Shader() == "Qel/TerrainColormapDetail");
    CHECK(material.GetTexture("_DetailTex"));
    // A map size of 513 points makes 512 tiles, and at 4 metres each they give the 2048 below.
    CHECK(material.Number("_DetailTiling") == 512);
    CHECK(debug.terrainSizeMeters == 2048);
    debug.showUvOverlay = true;
    Frame();
    CHECK(material.Number("_DebugMode") == 3);
    debug.debugMode = QelTerrainDebug::ViewMode::TileGrid;
    Frame();
    CHECK(material.Number("_DebugMode") == 5);
  }
  SUBCASE("the mix, with the first atlas and the lit colour map standing in") {
    files.emplace_back("Maps/isle/QelMix/tilemap.tga", pixel);
    Material& material = apply();
    CHECK(material.name == "Runtime_isle_QelMix");
    CHECK(material.GetTexture("_Texture2")->name == "atlas1");
    CHECK(material.GetTexture("_ColorMap")->name == "terrain_color_lit");
    CHECK(material.Number("_TileWorldSize") == 4);
    // The origin takes x and z of the position (3, 4, 5) and leaves out the height.
    CHECK(material.Vector("_TileOrigin") == Vec4(3, 5, 0, 0));
    CHECK(debug.mapId.empty());
  }
  Lifecycle::DestroyEverything();
  SetBuiltIn(OpenPack({}));
}
