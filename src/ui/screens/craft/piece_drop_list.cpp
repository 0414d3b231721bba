/*
 * Shows the possible drops as a grid of buttons and keeps which of them are marked for sale. Marks
 * are held in _sell by item id, not by cell, so they outlast a closing of the panel and a
 * rebuilding of the grid. Set() replaces the list and clears the marks, and PaintMarks() brings
 * colours and total up to date after each change.
 */
#include "ui/screens/craft/piece_drop_list.h"

#include "kit/amount_text.h"
#include "ui/core/kit/window_frame.h"
#include "ui/core/ui_icons.h"

namespace {

constexpr float kCell = 52, kPitch = 58, kMargin = 4, kIconInset = 6;
constexpr Color kMarked{0.72f, 0.58f, 0.18f}, kUnmarked{0.18f, 0.16f, 0.14f};
constexpr Look kHintLook{.text = {1, 0.92f, 0.25f}, .size = 14, .style = FontStyle::Bold};
constexpr Look kTotalLook{.text = kWhite, .size = 16, .style = FontStyle::Bold, .align = Align::Right};

}  // namespace

void PieceDropList::Open(const Panel& window) {
  if (!_panel) Build(window);
  _panel.node().SetActive(true);
  _panel.node().SetIndex(-1);
  // Set() leaves the grid alone while the panel is hidden, so it is rebuilt at each opening.
  BuildGrid();
}

void PieceDropList::Close() {
  if (_panel) _panel.node().SetActive(false);
}

void PieceDropList::Build(const Panel& window) {
  _panel = window.AddBox("DropList", Centred(420, 440), look::Framed(look::kInnerColor));
  MarkQuestion(_panel.node(), [this] { Close(); });
  const Panel title = _panel.AddGroup("ListTitle", Centred(420, 32, {0, 202}));
  title.AddButton("X", Centred(28, 28, {186, -2}), "", look::kClose, [this] { Close(); });
  _panel.AddLabel("Hint", Centred(330, 24, {0, 168}), kHint, kHintLook);
  _grid = _panel.AddList("View", Stretched(12, 84, 22, 52)).AddGroup("Grid", Tall(0));
  _panel.AddButton("Select All", Centred(108, 30, {-148, -190}), "Select All", [this] { SelectAll(); });
  _panel.AddButton("Unselect All", Centred(136, 30, {-16, -190}), "Unselect All", [this] { UnselectAll(); });
  _total = _panel.AddLabel("Total", Centred(130, 28, {133, -190}), "0", kTotalLook);
}

void PieceDropList::BuildGrid() {
  _grid.Clear();
  _cells.clear();
  for (int i = 0; i < std::ssize(_drops); ++i) {
    const uint32_t itemId = _drops[size_t(i)].ItemId;
    // Drop 7 lies in column 2 of row 1, at 4 + 58 * 2 = 120 across and 4 + 58 = 62 down.
    const Vec2 at = kMargin + kPitch * Vec2(i % ListColumns, i / ListColumns);
    Button& cell = _grid.AddButton(fmt::format("Drop{}", i), At(at.x, at.y, kCell, kCell), "", look::Framed(kUnmarked),
                                   [this, itemId] { ToggleSell(itemId); });
    Panel(cell.node(), cell)
        .AddImage("Icon", Stretched(kIconInset, kIconInset, kIconInset, kIconInset), QelUiIcons::OfItem(itemId));
    _cells.push_back(cell.node().Get<Image>());
  }
  // Rounds up: 11 drops need (11 + 4) / 5 = 3 rows, so the grid is 8 + 174 = 182 high.
  const size_t rows = (_drops.size() + ListColumns - 1) / ListColumns;
  _grid.node().rect->SetLength(Axis::Y, 2 * kMargin + kPitch * float(rows));
  PaintMarks();
}

void PieceDropList::Set(std::span<const QelPieceChangeItem> drops) {
  _drops.assign(drops.begin(), drops.end());
  _sell.clear();
  // PaintMarks() uses a cell's index to read _drops, so cells of the old list must not outlive it.
  _cells.clear();
  if (_panel && _panel.node().ActiveSelf()) BuildGrid();
}

bool PieceDropList::Contains(uint32_t itemId) const {
  return std::ranges::count(_drops, itemId, &QelPieceChangeItem::ItemId);
}

std::vector<uint32_t> PieceDropList::Selected() const {
  std::vector<uint32_t> selected;
  // Ids are struck from a copy as they are found. Drops 5, 8, 5 with 5 marked give just one 5.
  std::set<uint32_t> left = _sell;
  for (const QelPieceChangeItem& drop : _drops)
    if (left.erase(drop.ItemId)) selected.push_back(drop.ItemId);
  return selected;
}

void PieceDropList::ToggleSell(uint32_t itemId) {
  if (!_sell.erase(itemId)) _sell.insert(itemId);
  PaintMarks();
}

// When all are marked already, none is.
void PieceDropList::SelectAll() {
  bool added = false;
  // The |= has no short circuit, so the insert runs for each drop; it reports true only for a new
  // mark.
  for (const QelPieceChangeItem& drop : _drops) added |= _sell.insert(drop.ItemId).second;
  if (!added) _sell.clear();
  PaintMarks();
}

void PieceDropList::UnselectAll() {
  _sell.clear();
  PaintMarks();
}

void PieceDropList::PaintMarks() {
  // Summed in 64 bits, since prices together can exceed what 32 bits hold.
  int64_t total = 0;
  for (size_t i = 0; i < _cells.size(); ++i) {
    const bool marked = _sell.contains(_drops[i].ItemId);
    _cells[i]->color = marked ? kMarked : kUnmarked;
    if (marked) total += _drops[i].Price;
  }
  _total->Set(Grouped(total));
}
