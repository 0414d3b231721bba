// Slots in layouts that the sample world doesn't have, and the rules of their looks.
#include <doctest/doctest.h>

#include "support/ui_screen.h"
#include "ui/core/item_cover.h"
#include "ui/core/ui_gold_labels.h"
#include "ui/core/ui_slot_icon.h"
#include "ui/core/uif/ui_element.h"
#include "ui/screens/inventory/desktop_frame.h"
#include "ui/screens/inventory/desktop_inventory.h"
#include "ui/screens/inventory/inventory_slots.h"

namespace {

// The position matters to the searches by band and side; elements made without one all lie at (0,
// 0).
Node& AddElement(Node& parent, const std::string& id, std::string_view type, Vec2 pos = {0, 0}) {
  Node& element = Node::Create(id, &parent);
  element.Add<UiRect>().SetPos(pos);
  element.Add<QelUiElement>().Set(id, type);
  return element;
}

// Null when the slot isn't bound, so that a missing slot fails a comparison instead of crashing
// the test.
Node* NodeOf(const InventorySlots& slots, SlotRef slot) {
  const InventorySlotView* view = slots.Find(slot);
  return view ? &view->node() : nullptr;
}

}  // namespace

TEST_CASE("a slot's band and side tell which of several areas is meant") {
  using namespace QelUiSlotIcon;
  Screen screen;
  // It has the right id and lies highest and furthest left, but it is an image, so no search may
  // return it.
  AddElement(screen.scene, "a3", "image", {-900, 900});
  const Node& upperLeft = AddElement(screen.scene, "a3", "area", {10, -150});
  // Id and type are written in capitals here, and still have to match.
  const Node& top = AddElement(screen.scene, "A3", "Area", {200, -100});
  const Node& bottom = AddElement(screen.scene, "a3", "area", {0, -400});
  // Without a band or a side the first one in the tree wins, although another lies higher.
  CHECK(FindArea(screen.scene, "a3", Band::Any).get() == &upperLeft);
  CHECK(FindArea(screen.scene, "a3", Band::Upper).get() == &top);
  // The band is applied before the side: the bottom area lies further left, at 0 against 10, but
  // isn't in the upper band.
  CHECK(FindArea(screen.scene, "a3", Band::Upper, Side::Left).get() == &upperLeft);
  // The bottom area is alone in the lower band, so it is the answer for the right side as well.
  CHECK(FindArea(screen.scene, "a3", Band::Lower, Side::Right).get() == &bottom);
  CHECK(FindArea(screen.scene, "a3", Band::Any, Side::Left).get() == &bottom);
  CHECK(!FindArea(screen.scene, "a4", Band::Any));
}

TEST_CASE("a cover lies right over the icon or the frame, below the labels") {
  Screen screen;
  Node& area = AddElement(screen.scene, "0", "area");
  Node::Create("Count", &area).Add<Text>();
  Node::Create("Art", &area).Add<TexImage>();
  // Applied twice, because a slot is drawn again and again: the second time must find the first
  // cover and not add another.
  for (int again = 0; again < 2; ++again) QelItemCover::Apply(area, 0);
  std::string order;
  for (const Node* child : area.Children()) order += child->Name() + " ";
  // Count was made before Art and would be drawn beneath it. Apply has to reorder the children as
  // well as insert the cover, since later children are drawn on top.
  CHECK(order == "Art ItemCover Count ");

  // The second number chooses the picture, 100 or 101. Where either number is 0 there is no cover.
  CHECK(QelItemCover::FileFor(5, 100) == "upgrade.png");
  CHECK(QelItemCover::FileFor(5, 101) == "upgradeset.png");
  CHECK(QelItemCover::FileFor(0, 101) == "");
  CHECK(QelItemCover::FileFor(15, 0) == "");
}

TEST_CASE("only the first gold label is styled, and a low one grows") {
  Screen screen;
  auto& first = AddElement(screen.scene, "text_gold", "string").Add<Text>();
  auto& second = AddElement(screen.scene, "text_gold", "string").Add<Text>();
  first.node().rect->SetSize({60, 16});
  QelUiGoldLabels::Apply(screen.scene);
  // Both sides of the small 60 × 16 label are raised.
  CHECK(first.node().rect->Size() == Vec2(90, 22));
  CHECK(first.align == Align::Right);
  CHECK(second.align != Align::Right);
}

TEST_CASE("a nation's page is bound by the order of its areas") {
  Screen screen;
  Node& page = AddElement(screen.scene, "page", "base");
  // Stands first on the page but has no number, so it must not take the place of the first bag
  // slot.
  AddElement(page, "area_samma", "area");
  std::vector<Node*> areas;
  // Numbered backwards from 30 to 1, so that binding by number and binding by order give different
  // answers: areas[0] has the id "30".
  for (int number = 30; number > 0; --number) areas.push_back(&AddElement(page, std::to_string(number), "area"));
  const auto& count = AddElement(page, "30", "string").Add<Text>();
  const Node& pathos = AddElement(page, "Cosp_Pathos", "image");

  InventorySlots slots;
  slots.BindPage(page, {.canvas = screen.scene});
  CHECK(NodeOf(slots, {SlotRef::Bag, 0}) == areas[0]);
  // The bag takes the first 28 areas, so areas[28] and areas[29] are left for the equipped slots 0
  // and 1, and slot 2 has none.
  CHECK(NodeOf(slots, {SlotRef::Equipped, 1}) == areas[29]);
  CHECK(!slots.Find({SlotRef::Equipped, 2}));
  // The layout's own text with the id of an area is switched off.
  CHECK(!count.IsEnabled());
  CHECK(NodeOf(slots, {SlotRef::Costume, 0}) == &pathos);
  // All the page's elements were made at (0, 0), so this place comes from the binding and not from
  // the layout.
  CHECK(NodeOf(slots, {SlotRef::Costume, 4})->rect->Pos() == Vec2(0, -16));
}

TEST_CASE("an exported panel without numbers is bound by the order of its cells") {
  Screen screen;
  Node& content = AddElement(screen.scene, "Content", "base");
  AddElement(content, "20", "base");  // no image, no cell
  std::vector<Node*> cells;
  // All the cells have the same id, so it can't tell them apart and their order has to.
  for (int i = 0; i < 29; ++i) cells.push_back(&AddElement(content, "0", "base").Add<Image>().node());
  InventorySlots slots;
  slots.BindExport(screen.scene, {});
  CHECK(NodeOf(slots, {SlotRef::Bag, 6}) == cells[6]);
  CHECK(NodeOf(slots, {SlotRef::Bag, 27}) == cells[27]);
  // The bag has 28 slots, and the 29th cell stays an ordinary image without a view.
  CHECK(!cells[28]->Get<InventorySlotView>());
}

TEST_CASE("the inventory's window shrinks with the view") {
  struct Case {
    float view, stride, width, height;
  };
  // In these rows the width is seven strides and 24 more: 7 × 52 + 24 = 388. The height is the
  // view less 16, as in 560 − 16 = 544, but at most 545 and at least 460. The stride doesn't fall
  // below 42, so the smallest window is taller than a view of 300.
  for (const Case& wanted : {Case{1080, 52, 388, 545}, {560, 43, 325, 544}, {500, 42, 318, 484}, {300, 42, 318, 460}}) {
    const auto size = QelDesktopInventory::LayoutTall(wanted.view);
    CHECK(Vec3(size.Stride, size.Width, size.Height) == Vec3(wanted.stride, wanted.width, wanted.height));
  }
}

TEST_CASE("the painted band has a stud in every eight pixels") {
  const auto edge = QelDesktopInventory::EdgeH();
  // The pixels lie row after row, so y counts whole widths.
  const auto at = [&](int x, int y) { return edge->Pixels()[size_t(y * edge->Width() + x)]; };
  constexpr Pixel kGold{0xC2, 0x99, 0x47};
  // The stud covers pixels 3 and 4 of its eight, so x = 12 is the second stud's pixel 4. The gold
  // at (0, 0) belongs to the outer line.
  CHECK((at(0, 0) == kGold && at(3, 3) == kGold && at(12, 4) == kGold));
  CHECK(at(2, 3) == Pixel{0x1A, 0x12, 0x0D});
  CHECK(at(3, 2) == Pixel{0x47, 0x33, 0x1A});
}
