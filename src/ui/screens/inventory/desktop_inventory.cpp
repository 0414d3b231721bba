/*
 * Lays out the inventory's window in code and leaves it hidden. Build measures the view and
 * returns the existing window if that is still usable; otherwise it destroys it, has LayoutTall
 * turn the view's height into Metrics, and passes these to the functions that place the parts from
 * top to bottom. AddFramed, AddSlot and SkinButton make the common pieces. Node names and element
 * tags are the link to the code that fills the window, so changing one here breaks its lookup
 * there.
 */
#include "ui/screens/inventory/desktop_inventory.h"

#include "ui/core/safe_area.h"
#include "ui/core/uif/ui_element.h"
#include "ui/screens/inventory/desktop_frame.h"
#include "ui/screens/inventory/inv_slot_view.h"

namespace QelDesktopInventory {
namespace {

constexpr std::string_view kName = "DesktopInventory";
constexpr std::string_view kMarkers[] = {"Tall1", "SkinArt"};  // a window without them is of an older layout
constexpr float kMargin = 8;                                   // to the edges of the view
constexpr float kBlockTop = 42;
constexpr float kSignSize = 18;  // of the coin and the weight
constexpr int kBagColumns = 7;
constexpr int kBagSlots = 28;
// The bag's slots are named "14" to "41"; the numbers start after the 14 equipment slots.
constexpr int kFirstBagNumber = 14;
constexpr int kAskOrder = 500;

// Three in a row. The trash takes the place that is left.
constexpr std::string_view kEquip[] = {"earleft", "helmet", "earright", "neackle", "upper",     "shoulder", "sword",
                                       "belt",    "shield", "ringleft", "lower",   "ringRight", "hand",     "feet"};
constexpr int kEquipColumns = 3;

constexpr Look kUnseen{.color = {0, 0, 0, 0.01f}};
constexpr Look kTitle{.text = look::kGold, .size = 16, .style = FontStyle::Bold};
constexpr Look kWeight{.text = kWhite, .size = 14, .style = FontStyle::Bold, .align = Align::Left};
constexpr Look kGold{.text = {1, 0.86f, 0.35f}, .size = 15, .style = FontStyle::Bold, .align = Align::Right};
constexpr Look kQuestion{.text = kWhite, .size = 14, .style = FontStyle::Bold};

void Tag(Node& node, std::string_view id, std::string_view type) { node.Add<QelUiElement>().Set(id, type); }

Node& Decorate(const Panel& parent, std::string_view name, const Place& place, const Look& look) {
  Node& made = parent.AddBox(name, place, look).node();
  made.Get<Image>()->hit = false;
  return made;
}

// Integer division gives the row: index 8 in 7 columns is column 1 of row 1, so (52, 52) at a
// stride of 52.
Vec2 GridPlace(int index, int columns, float stride) { return stride * Vec2(index % columns, index / columns); }

float Centre(const Metrics& size, float width) { return (size.Width - width) / 2; }

void AddPortrait(const Panel& window, const Metrics& size) {
  // Leaves room for the row of buttons. At full size the box ends at 42 + 202 = 244 and
  // AddPortraitButtons starts at 248.
  const Place place = At(Centre(size, size.BlockW), kBlockTop, size.PortraitW, size.BlockH - size.Cell - 6);
  const Panel box = window.AddBox("Portrait", place, {.color = {0.03f, 0.03f, 0.035f}});
  box.AddImage("PReview", Stretched(3, 3, 3, 3));
  box.AddImage("Light", Stretched(3, 3, 3, 3), SkinArt("portrait_light"));
  Decorate(box, "Rim", Stretched(), {.sprite = "rim"});
}

void AddPortraitButtons(const Panel& window, const Metrics& size, const Skin& skin) {
  constexpr float kGap = 4;
  const float narrow = 0.78f * size.Cell;
  // Centres the three buttons under the portrait. With a cell of 48 they take 37.44 + 2 * 52 =
  // 141.44 of its 151.2, which leaves 4.88 on either side.
  const float x = Centre(size, size.BlockW) + (size.PortraitW - (narrow + 2 * (size.Cell + kGap))) / 2;
  const float y = size.BlockH - size.Cell + 40;
  SkinButton(window, "BtnCosp", At(x, y, narrow, size.Cell), skin.Arrow);
  SkinButton(window, "BtnVip", At(x + narrow + kGap, y, size.Cell, size.Cell), skin.Chest);
  SkinButton(window, "BtnArrange", At(x + narrow + size.Cell + 2 * kGap, y, size.Cell, size.Cell), skin.Arrange);
}

void AddEquipment(const Panel& window, const Metrics& size, const Skin& skin) {
  const Vec2 origin(Centre(size, size.BlockW) + size.PortraitW + 8, kBlockTop);
  int index = 0;
  for (std::string_view name : kEquip)
    AddSlot(window, name, origin + GridPlace(index++, kEquipColumns, size.Stride), size.Cell, skin.Equip);
  // The loop leaves index at 14, the last place of the five rows: column 2, row 4. Another name in
  // kEquip would push the trash into a sixth row, for which BlockH has no room.
  const Vec2 at = origin + GridPlace(index, kEquipColumns, size.Stride);
  const Panel trash = window.AddBox("Trash", At(at.x, at.y, size.Cell, size.Cell), kUnseen);
  Tag(trash.node(), "area_samma", "area");
  trash.AddImage("Frame", Stretched(), skin.Trash);
}

void AddPurse(const Panel& window, const Metrics& size) {
  constexpr float kEdge = 16;
  constexpr float kInset = kEdge + kSignSize + 4;
  // At full size the block ends at 298, this line runs from 300 to 326, and the bag begins right
  // there, at BlockH + 70. The three offsets have to change together.
  const float y = size.BlockH + 44;
  const float goldX = 0.42f * size.Width;
  window.AddImage("WeightSign", At(kEdge, y + 3, kSignSize, kSignSize), SkinArt("weight"));
  window.AddLabel("PanelWeight", At(kInset, y, 150, 26), "0.0/0.0", kWeight);
  window.AddLabel("PanelGold", At(goldX, y, size.Width - goldX - kInset, 26), "0", kGold);
  Decorate(window, "Coin", At(size.Width - kEdge - kSignSize, y + 4, kSignSize, kSignSize), {.sprite = "coin"});
}

void AddBag(const Panel& window, const Metrics& size, const Skin& skin) {
  const Panel area = window.AddGroup("InventoryPanel", At(0, size.BlockH + 70, size.Width, size.BagH));
  const Panel content = area.AddGroup("Content", Stretched());
  const Vec2 origin(Centre(size, size.BagW), 0);
  for (int i = 0; i < kBagSlots; ++i)
    AddSlot(content, std::to_string(kFirstBagNumber + i), origin + GridPlace(i, kBagColumns, size.Stride), size.Cell,
            skin.Bag);
}

void DestroyAsk(const Panel& window) {
  const Panel ask = window.AddBox("DestroyAsk", Centred(220, 108), look::Framed({0.2f, 0.07f, 0.06f}));
  Tag(ask.node(), "img_Destroy", "image");
  Tag(ask.AddParagraph("Label", At(8, 8, 204, 40), "Destroy this item?", kQuestion).node(), "string_Destroy", "string");
  // The handlers are empty because the tags are what the buttons are found by to be given their
  // actions.
  Tag(ask.AddButton("DestroyOk", At(16, 58, 88, 32), "OK", look::kMainButton, [] {}).node(), "btn_Destroy_ok",
      "button");
  Tag(ask.AddButton("DestroyCancel", At(116, 58, 88, 32), "Cancel", [] {}).node(), "btn_Destroy_cancel", "button");
  auto& canvas = ask.node().Add<Canvas>();
  canvas.ownOrder = true;
  // An order of its own lifts the question above the window's slots, yet keeps it below the
  // quantity popup, which uses 5000.
  canvas.order = kAskOrder;
  ask.node().SetActive(false);
}

bool IsCurrent(const Node& window, Vec2 view) {
  const auto has = [&](std::string_view marker) { return bool(window.Child(marker)); };
  // A window that has become too large for a smaller view is rejected. One built for a small view
  // is kept when the view grows, as it still fits.
  return window.rect && std::ranges::all_of(kMarkers, has) && Fits(*window.rect, view);
}

}  // namespace

Node& Build(Node& parent) {
  const Vec2 view = ViewSize(parent);
  if (auto there = QelSafeArea::Find(parent, kName)) {
    if (IsCurrent(*there, view)) return *there;
    // All nodes of the old window go with it, so references to its parts must be looked up again
    // after Build.
    Destroy(*there);
  }
  const Metrics size = LayoutTall(view.y);
  const Skin skin = LoadSkin();
  const Panel window = AddFramed(parent, kName, {size.Width, size.Height});
  window.AddLabel("Title", At(44, 12, size.Width - 88, 24), "INVENTORY", kTitle);
  SkinButton(window, "Close", At(size.Width - 42, 8, 28, 28), skin.Close);
  AddPortrait(window, size);
  AddPortraitButtons(window, size, skin);
  AddEquipment(window, size, skin);
  AddPurse(window, size);
  AddBag(window, size, skin);
  DestroyAsk(window);
  // Empty children that IsCurrent looks for. Without them each Build would replace the window.
  for (std::string_view marker : kMarkers) Node::Create(marker, &window.node());
  window.node().SetActive(false);
  return window.node();
}

Vec2 ViewSize(const Node& parent) {
  constexpr float kLeast = 200;
  const Vec2 size = parent.rect ? parent.rect->Local().size : Vec2(0);
  // A side below 200 is taken for one that isn't laid out yet, and each side is replaced
  // separately: (1280, 0) becomes 1280 by 768.
  return {size.x < kLeast ? 1024 : size.x, size.y < kLeast ? 768 : size.y};
}

Metrics LayoutTall(float viewHeight) {
  constexpr float kFullHeight = 545;
  constexpr float kGap = 4;
  const float height = std::clamp(viewHeight - 2 * kMargin, 460.f, kFullHeight);
  // Nine rows share the height, five of equipment and four of the bag, and the rest is fixed. A
  // view of 768 gives the full 545 and a stride of 52, whose parts end at 530. A view of 540 gives
  // 524, where 374 / 9 rounds down to 41 and is raised to 42; the parts then end at 440.
  const float stride = height == kFullHeight ? 52 : std::clamp(std::floor((height - 150) / 9), 42.f, 52.f);
  // At the smallest stride 38 * 3.15 is 119.7, so the minimum of 120 takes over.
  const float portrait = std::max((stride - kGap) * 3.15f, 120.f);
  const float block = kEquipColumns * stride - kGap + portrait + 8;
  const float bag = kBagColumns * stride - kGap;
  return {.Cell = stride - kGap,
          .Stride = stride,
          .TitleH = 28,
          .PortraitW = portrait,
          .BlockH = 5 * stride - kGap,
          .BlockW = block,
          .BagW = bag,
          .BagH = 4 * stride - kGap,
          .Width = std::max(block, bag) + 28,
          .Height = height};
}

// The margin counts on both sides: a window of 388 by 545 needs a view of at least 404 by 561.
bool Fits(const UiRect& window, Vec2 view) { return glm::all(glm::lessThanEqual(window.Size(), view - 2 * kMargin)); }

Panel AddFramed(Node& parent, std::string_view name, Vec2 size) {
  Node& made = Node::Create(name, &parent);
  Pinned({1, 1}, Vec2(-kMargin), size.x, size.y).Put(made.Add<UiRect>());
  made.Add<Image>().color = kClear;
  const Panel panel(made, *made.rect);
  // The ground stays inside the frame's notched corners.
  Node& ground = Decorate(panel, "Ground", Stretched(8, 8, 8, 8), {.color = look::kDarkGround});
  DrawFrame(made, size.x, size.y);
  // The kit's frame has put itself at index 0 and so behind the ground. Moving the ground back to
  // the front of the list lets the frame be drawn over it.
  ground.SetIndex(0);
  return panel;
}

Panel AddSlot(const Panel& parent, std::string_view name, Vec2 at, float cell, std::shared_ptr<Texture> art) {
  const Panel slot = parent.AddBox(name, At(at.x, at.y, cell, cell), kUnseen);
  slot.AddImage("Frame", Stretched(), std::move(art));
  // A hint exists only where the skin has a picture for the slot's name, such as "hint_helmet". It
  // is added before the icon, so an item's icon covers it.
  if (Art hint = SkinArt(fmt::format("hint_{}", name))) slot.AddImage("Hint", Stretched(), std::move(hint));
  // A share of the cell, so the icon keeps its proportions at every stride.
  const float inset = QelInvSlotView::kIconInset * cell;
  slot.AddImage("Icon", Stretched(inset, inset, inset, inset));
  return slot;
}

Button& SkinButton(const Panel& parent, std::string_view name, const Place& place, std::shared_ptr<Texture> texture) {
  TexImage& face = parent.AddImage(name, place, std::move(texture));
  // The picture is the button's only face, so it has to accept the pointer.
  face.hit = true;
  return face.node().Add<Button>();
}

}  // namespace QelDesktopInventory
