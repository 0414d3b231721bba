/*
 * Packs a small image together with a list of named parts, and checks that the sprites found again
 * have the right rects, border and scale.
 */
#include <doctest/doctest.h>

#include "engine/gpu/texture.h"
#include "engine/platform/files.h"
#include "engine/ui/graphic.h"
#include "support/pack_maker.h"
#include "support/temp_folder.h"

using namespace engine;

TEST_CASE("an image and its named parts") {
  TempFolder folder;
  std::string file = folder / "kit.png";
  REQUIRE(WritePng(file, 8, 4, std::vector<Pixel>(32)));
  auto pack = OpenPack({{"UI/kit.png", *Files::Read(file)},
                        {"UI/kit.sprites.json",
                         R"({"pixelsPerUnit":2,"sprites":[{"name":"wing","rect":[1,2,6,1],"border":[1,0,2,0]}]})"},
                        {"UI/bad.png", *Files::Read(file)},
                        {"UI/bad.sprites.json", R"({"sprites":[{)"}});
  // The bare path means the whole image; what follows the # picks a part from the .sprites.json
  // beside it.
  auto whole = pack->Find<Sprite>("UI/kit"), wing = pack->Find<Sprite>("UI/kit#wing");
  REQUIRE(whole);
  REQUIRE(wing);
  CHECK(whole->rect == Rect{{0, 0}, {8, 4}});
  CHECK(wing->rect == Rect{{1, 2}, {6, 1}});
  CHECK(wing->border == Vec4(1, 0, 2, 0));
  CHECK(wing->pixelsPerUnit == 2);
  CHECK(wing->texture == pack->Find<Texture>("UI/kit"));  // one copy for all
  // This list breaks off inside an object, and then even the whole image isn't found.
  CHECK_FALSE(pack->Find<Sprite>("UI/bad"));
}
