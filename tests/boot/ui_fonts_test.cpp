/*
 * Checks which font and size labels get from QelUiFonts, one by one with Apply or for a whole tree
 * with EnsureScope and PolishRoot. The built-in package is replaced by one with three cuts of the
 * family and removed at the end.
 */
#include "boot/ui_fonts.h"

#include <doctest/doctest.h>

#include "engine/platform/files.h"
#include "engine/scene/node.h"
#include "engine/ui/text.h"
#include "kit/engine.h"
#include "support/pack_maker.h"

namespace {

Node& Labels(std::initializer_list<int> sizes) {
  Node& root = Node::Create("labels");
  for (int size : sizes) Node::Create("label", &root).Add<Text>().size = float(size);
  return root;
}

std::vector<int> Sizes(Node& root) {
  std::vector<int> sizes;
  root.Each<Text>([&](Text& text) { sizes.push_back(int(text.size)); });
  return sizes;
}

}  // namespace

TEST_CASE("texts get the family's cut and a size that can be read") {
  auto bytes = *Files::Read("/usr/share/fonts/truetype/dejavu/DejaVuSans.ttf");
  SetBuiltIn(OpenPack({{"Fonts/VERDANA.ttf", bytes}, {"Fonts/VERDANAB.ttf", bytes}, {"Fonts/VERDANAI.ttf", bytes}}));

  Node& plain = Labels({0, 13, 14, 40, 41});
  plain.Each<Text>([](Text& text) { QelUiFonts::Apply(text); });
  // Sizes below 14 are raised. 41 isn't lowered to 40 but counts as no real size and gets 14 too.
  CHECK(Sizes(plain) == std::vector{14, 14, 14, 40, 14});

  Node& marked = Labels({0, 12, 18, 30});
  QelUiFonts::EnsureScope(&marked, 16, 20);
  // The scope has its own limits: 12 rises to 16, 30 falls to 20, and 18 stays.
  CHECK(Sizes(marked) == std::vector{16, 16, 18, 20});
  QelUiFonts::PolishRoot(&plain, -1, -1);
  // -1 stands for the usual limits. They are narrower than Apply's: the 40 it left alone becomes
  // 22.
  CHECK(Sizes(plain) == std::vector{14, 14, 14, 22, 14});

  Text& text = *plain.Below<Text>();
  CHECK(text.font == QelUiFonts::Default());
  text.style = FontStyle::BoldItalic;
  QelUiFonts::Apply(text);
  CHECK(text.font == QelUiFonts::Default());  // one of the family stays
  text.font = nullptr;
  QelUiFonts::Apply(text);
  // Without a font of the family the style decides, and bold wins over italic.
  CHECK(text.font == QelUiFonts::Bold());
  Destroy(plain);
  Destroy(marked);
  SetBuiltIn(nullptr);
}
