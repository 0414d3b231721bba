#include "engine/ui/canvas.h"

#include <doctest/doctest.h>

#include "engine/ui/pointer.h"
#include "support/ui_stage.h"

using namespace engine;

namespace {

// Boxes that all lie on one point, each in its colour.
struct Pile : Stage {
  Pile() : Stage({64, 64}) { Destroy(canvas); }

  std::vector<Image*> boxes;
  Node& Box(const char* name, Node* parent) {
    auto& box = Node::Create(name, parent).Add<Image>();
    boxes.push_back(&box);
    box.color = Rgb(0x200000u * unsigned(boxes.size()));
    box.node().rect->SetSize({20, 20});
    return box.node();
  }
  Canvas& Layer(const char* name, Node* parent, int order) {
    auto& layer = Node::Create(name, parent).Add<Canvas>();
    layer.order = order;
    layer.ownOrder = true;
    return layer;
  }
  // What the player sees in the middle, and what a finger meets there.
  std::string Seen() {
    auto pixel = Screenshot()[32 * 64 + 32];
    for (Image* box : boxes)
      if (std::lround(box->color.r * 255) == pixel.r) return box->node().Name();
    return "";
  }
  std::string Hit() {
    auto hits = ui::HitAll({32, 32});
    return hits.empty() ? "" : hits[0]->Name();
  }
};

}  // namespace

TEST_CASE("what lies on top is what a finger meets") {
  Pile p;
  Canvas &hud = p.Layer("hud", &p.root, 100), &shop = p.Layer("shop", &p.root, 8410);
  Node &a = p.Box("a", &hud.node()), &b = p.Box("b", &hud.node());
  auto top = [&](const std::string& expected) {
    CHECK(p.Seen() == expected);
    CHECK(p.Hit() == expected);
  };
  top("b");
  a.SetIndex(-1);
  top("a");
  p.Box("c", &shop.node());
  top("c");

  Canvas& popup = p.Layer("popup", &a, 8600);  // inside the HUD, above the shop
  Node& d = p.Box("d", &popup.node());
  top("d");
  popup.order = 8410;  // equal: the one shown last
  top("d");
  shop.SetEnabled(false);
  shop.SetEnabled(true);
  top("c");
  popup.node().SetParent(&b);
  top("d");

  shop.SetEnabled(false);   // a root vanishes,
  popup.SetEnabled(false);  // an inner canvas becomes part of the one around it
  top("a");
  b.SetIndex(-1);
  top("d");
  popup.SetEnabled(true);
  hud.SetEnabled(false);
  top("");
  hud.SetEnabled(true);

  b.Add<ClipRect>();
  b.rect->SetPos({-30, 0});
  d.rect->SetPos({30, 0});
  top("d");  // a canvas with its own order is not cut by what it hangs in
  popup.ownOrder = false;
  top("a");

  p.Box("nothing", &hud.node()).rect->SetSize({0, 0});
  p.Box("shrunk", &hud.node()).rect->SetScale({0, 0});
  top("a");

  // Seen, but not met by fingers.
  popup.ownOrder = true;
  shop.SetEnabled(true);
  shop.takesHits = false;
  CHECK(p.Seen() == "c");
  CHECK(p.Hit() == "d");
  d.Add<CanvasGroup>().blocksHits = false;
  CHECK(p.Seen() == "c");
  CHECK(p.Hit() == "a");
}
