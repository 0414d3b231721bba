/*
 * Lays out the frame, the gold and the bag grid for the craft windows, and repaints them on each
 * change of the player state while one is open. Repaint asks the derived window to paint its own
 * slots and to say which bag cells are placed and so look faded. A drag begins in OnLift, which
 * stores a BagRef for the derived window to collect with TakeDragged.
 */
#include "ui/screens/craft/craft_window.h"

#include "kit/amount_text.h"
#include "model/units/player_state.h"
#include "ui/core/ui_icons.h"
#include "ui/mobile/mobile_panel_layout.h"
#include "ui/screens/craft/layout_slot.h"
#include "ui/screens/inventory/desktop_frame.h"
#include "ui/screens/inventory/inv_slot_view.h"

namespace {

constexpr float kWidth = 430;
constexpr float kBagCell = 46, kBagPitch = 50;
constexpr double kSecondsAfterDrag = 0.2;

constexpr Look kTitle{.text = look::kGold, .size = 16, .style = FontStyle::Bold};
constexpr Look kGold{.text = {0.45f, 1, 0.45f}, .size = 15, .style = FontStyle::Bold, .align = Align::Right};

}  // namespace

CraftWindow::CraftWindow(const char* name, float height)
    : CodeWindow({.name = name,
                  .place = Centred(kWidth, height),
                  .layer = {.order = QelMobilePanelLayout::PanelSortAboveHud},
                  .frame = look::kWindow,
                  .inHud = true}) {}

void CraftWindow::Open(int16_t npcSid) {
  _npc = npcSid;
  // The window isn't open yet, so Reset should set state only and leave the painting to the
  // Repaint below.
  Reset();
  if (!CodeWindow::Open()) return;
  Repaint();
  QelPlayerState::Current().Changed.Set(*this, [this] { Repaint(); });
}

// An override has to call this too, or the subscription would outlast the closed window.
void CraftWindow::Closed() {
  _dragged = {};
  QelPlayerState::Current().Changed.Drop(*this);
}

void CraftWindow::AddHeader(std::string_view title) {
  Window().AddLabel("Title", At(36, 8, 340, 28), title, kTitle);
  Window().AddButton("Close", At(394, 6, 28, 28), "", look::kClose, [this] { Close(); });
}

void CraftWindow::AddTextButton(std::string_view caption, const Place& place, std::function<void()> action) {
  Look look = look::kButton;
  look.text = look::kCaptionColor;
  Window().AddButton(caption, place, caption, look, std::move(action));
}

Node& CraftWindow::AddSlot(std::string_view name, Vec2 at, float size, int kind, int index) {
  Node& slot = QelInvSlotView::Create(Window(), at, size, QelDesktopInventory::SlotBagArt());
  slot.SetName(name);
  MakeSlot(slot, *this, kind, index);
  return slot;
}

void CraftWindow::AddBag(float goldTop) {
  _gold = Window().AddLabel("Gold", At(156, goldTop, 208, 22), "0", kGold);
  Window().AddImage("Coin", At(370, goldTop + 1, 20, 20), QelUiIcons::OfItem(kCoinsItemId));
  const Vec2 corner{42, goldTop + 26};
  for (int i = 0; i < kBagSlots; ++i) {
    // Rows hold seven cells: cell 9 is in column 2 of row 1, at x = 42 + 100 and y = goldTop + 26
    // + 50.
    const Vec2 at = corner + kBagPitch * Vec2(i % kBagColumns, i / kBagColumns);
    _bag[size_t(i)] = AddSlot(fmt::format("Bag{}", i), at, kBagCell, KindBag, i);
  }
}

void CraftWindow::Repaint() {
  // Answers can come after closing; QelItemCombinationHud::OnMixResult, for one, repaints without
  // asking whether the window is open.
  if (!IsOpen()) return;
  PaintOwnSlots();
  _gold->Set(Grouped(QelPlayerState::Current().Gold));
  for (int i = 0; i < kBagSlots; ++i) QelInvSlotView::Paint(*_bag[size_t(i)], ItemAtBag(i), IsPlaced(i) ? kFaded : 1);
}

void CraftWindow::ShowTip(const QelItemData& item) const { QelInvSlotView::ShowTip(item, Window().node().rect); }

// Derived windows call this when a drag ends and return early from OnTap for the next 0.2 s, so
// the release doesn't count as a tap.
void CraftWindow::IgnoreTapsBriefly() { _ignoreTaps.Start(kSecondsAfterDrag); }

std::shared_ptr<Texture> CraftWindow::IconOf(const SlotCell& cell) {
  // A BagOf of -1 leads to the empty record, and so to no icon.
  const uint32_t itemId = ItemAtBag(BagOf(cell)).ItemId;
  return itemId ? QelUiIcons::OfItem(itemId) : nullptr;
}

void CraftWindow::OnLift(SlotCell& cell) {
  _dragged = BagRef(BagOf(cell));
  HideItemTip();
}
