/*
 * Builds the costume window of the inventory, and opens, closes and updates it. Ensure makes it
 * once: a frame, the costume slots, then two bags, each a button with a grid of twelve slots.
 * AddCostumes and AddBag keep the marks and bags in members, which SetChecks and ShowBag change
 * later; one bag shows at a time. A new window is closed and on its first bag until Toggle opens
 * it.
 */
#include "ui/screens/inventory/cosplay_hud.h"

#include "ui/core/safe_area.h"
#include "ui/mobile/mobile_panel_layout.h"
#include "ui/screens/inventory/desktop_frame.h"
#include "ui/screens/inventory/desktop_inventory.h"

using namespace QelDesktopInventory;

namespace {

constexpr std::string_view kName = "CosplayInventory";
constexpr int kOrder = 290;
constexpr float kWidth = 216;
constexpr float kCell = 44;
constexpr float kStride = 48;
constexpr int kBagColumns = 4;
constexpr int kBagRows = 3;
constexpr Color kOtherBag{0.55f, 0.55f, 0.55f};
constexpr Look kTitle{.text = look::kGold, .size = 15, .style = FontStyle::Bold};

// Rows and columns as on the screen. A blank name makes no slot but leaves its place free, as
// places come from the indices.
constexpr std::string_view kCostumes[4][3] = {
    {"Cosp_Tattoo", "Cosp_Helmet", "Cosp_Fairy"},
    {"Cosp_Gloves", "Cosp_Wings", "Cosp_Gloves2"},
    {"", "Cosp_Breast", "Cosp_Extra"},
    {"Cosp_Talisman", "Cosp_Bag1", "Cosp_Bag2"},
};

Art BagFace(int index) { return SkinArt(fmt::format("btn_bag{}", index + 1)); }

Vec2 BagButtonSize() {
  const Art face = BagFace(0);
  if (!face || face->Height() < 1) return {86, 32};
  const float aspect = float(face->Width()) / float(face->Height());
  // Buttons are 32 high unless that makes them too wide: a face of 120 x 40 would be 96 wide, so
  // it becomes 90.24 x 30.08.
  const float width = std::min(aspect * 32, 90.24f);
  return {width, width / aspect};
}

// It only tells; a touch goes to the slot below. Gives its tick.
Node& AddCheck(const Panel& slot, std::string_view name) {
  const Panel box = slot.AddBox(name, Pinned({1, 1}, {-1, -1}, 14, 14), look::kCheck);
  Node& mark = box.AddBox("Mark", Stretched(), look::kTick).node();
  box.node().Each<Image>([](Image& image) { image.hit = false; });
  return mark;
}

}  // namespace

QelCosplayHud& QelCosplayHud::Ensure(Node& inventory) {
  constexpr float kGap = 6;
  if (auto* there = Instance()) return *there;
  if (const auto left = QelSafeArea::Find(*inventory.Parent(), kName)) Destroy(*left);  // by an older layout
  const Vec2 button = BagButtonSize();
  // 398 is all but the height of the buttons: 236 above them, 8 below them, three rows of 48 and
  // 10 at the bottom.
  const Panel panel = AddFramed(inventory, kName, {kWidth, button.y + 398});
  panel.node().rect->SetAnchors({0, 1}, {0, 1}).SetPos({-kGap, 0});
  auto& made = Singleton::Ensure(&panel.node());
  panel.AddLabel("Title", At(12, 12, 192, 22), "COSPLAY", kTitle);
  made.AddCostumes(panel);
  for (int index : {0, 1}) made.AddBag(panel, index, button);
  // Comes after both bags are added, since it goes through all of _bags.
  made.ShowBag(0);
  made.Hide();
  return made;
}

void QelCosplayHud::AddCostumes(const Panel& panel) {
  const Art art = SlotBagArt();
  for (size_t row = 0; row < std::size(kCostumes); ++row) {
    for (size_t column = 0; column < std::size(kCostumes[row]); ++column) {
      const std::string_view name = kCostumes[row][column];
      if (name.empty()) continue;
      // Cosp_Gloves2, in row 1 and column 2, comes to 38 + 96 = 134 across and 40 + 48 = 88 down.
      const Panel slot = AddSlot(panel, name, Vec2(38, 40) + kStride * Vec2(column, row), kCell, art);
      if (name == "Cosp_Helmet") _helmMark = AddCheck(slot, "CheckHelmet");
      if (name == "Cosp_Breast") _minervaMark = AddCheck(slot, "CheckMinerva");
    }
  }
}

void QelCosplayHud::AddBag(const Panel& panel, int index, Vec2 size) {
  constexpr float kGap = 8;
  const int number = index + 1;
  const std::string name = fmt::format("Bag{}", number);
  // The pair is centred: with buttons 86 wide the first starts at 18, and the second runs from 112
  // to 198, which is 18 from the right edge.
  const ::Place place = At((kWidth - kGap) / 2 - size.x + float(index) * (size.x + kGap), 236, size.x, size.y);
  const Art face = BagFace(index);
  Button& button =
      face ? SkinButton(panel, name, place, face) : panel.AddButton(name, place, fmt::format("Bag {}", number), [] {});
  // Added here for both kinds of button, which is why AddButton gets an empty action.
  button.onClick.Add(*this, [this, index] { ShowBag(index); });

  const Panel grid = panel.AddGroup(fmt::format("MagicInventory{}", number),
                                    At(14, size.y + 244, kBagColumns * kStride, kBagRows * kStride));
  const Art art = SlotBagArt();
  for (int i = 0; i < kBagColumns * kBagRows; ++i)
    AddSlot(grid, std::to_string(i), kStride * Vec2(i % kBagColumns, i / kBagColumns), kCell, art);
  // The grid counts a gap after its last column and row; less that gap, the block ends with the
  // last slots, 188 wide instead of 192.
  const float spare = kStride - kCell;
  const Panel block = grid.AddBox(fmt::format("Block{}", number), Stretched(0, 0, spare, spare),
                                  {.color = {0.02f, 0.02f, 0.02f, 0.82f}});
  block.AddImage("Hint", Centred(96, 96), SkinArt("hint_locked"));
  _bags[size_t(index)] = {.face = button.node().Get<Graphic>(), .grid = grid.node()};
}

void QelCosplayHud::Toggle() {
  node().SetActive(!IsOpen());
  if (IsOpen()) QelMobilePanelLayout::RaiseOverlay(*node().rect, kOrder);
}

void QelCosplayHud::SetChecks(bool helmetShown, bool cospreShown) {
  if (_helmMark) _helmMark->SetActive(helmetShown);
  if (_minervaMark) _minervaMark->SetActive(cospreShown);
}

void QelCosplayHud::ShowBag(int index) {
  for (int each = 0; const Bag& bag : _bags) {
    const bool shown = each++ == index;
    bag.grid->SetActive(shown);
    bag.face->color = shown ? kWhite : kOtherBag;
  }
}
