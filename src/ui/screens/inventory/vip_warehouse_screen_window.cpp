// The premium warehouse's window, and its prompts for the key and the password.
#include "items/tooltip/item_tooltip_ui.h"
#include "model/units/player_state.h"
#include "net/game_client/game_client.h"
#include "net/session/net_session.h"
#include "ui/core/kit/window_frame.h"
#include "ui/screens/inventory/countable_qty_popup.h"
#include "ui/screens/inventory/desktop_frame.h"
#include "ui/screens/inventory/inv_slot_view.h"
#include "ui/screens/inventory/vip_warehouse_screen.h"

namespace {

constexpr Vec2 kSize{830, 470}, kButtonSize{150, 38};
constexpr float kCell = 48, kPitch = 52;
// The bag starts at 830 - 380 = 450. Eight storage columns end at 16 + 7 * 52 + 48 = 428, leaving
// 22 between the grids, and seven bag columns end at 810, inside the frame.
constexpr float kWareLeft = 16, kBagLeft = kSize.x - 380, kContentTop = 88;
constexpr float kLiftedAlpha = 0.35f;

constexpr Color kGoldText{1, 0.92f, 0.7f};
constexpr Look kTitle{.text = look::kGold, .size = 16, .style = FontStyle::Bold};
constexpr Look kStatus{.text = look::kGold, .size = 14, .align = Align::Left};
constexpr Look kGridLabel{.text = kGoldText, .size = 16, .align = Align::Left};
constexpr Look kQuestion{.text = kGoldText, .size = 17};
constexpr Look kPin{.sprite = look::kField.sprite, .text = kWhite, .size = 22};
constexpr Look kButton{.sprite = look::kButton.sprite,
                       .pressed = look::kButton.pressed,
                       .text = kGoldText,
                       .size = 15,
                       .style = FontStyle::Bold};

constexpr Place InButtonRow(int column) {
  // Columns are 170 apart for buttons 150 wide, so 20 stays free between them. Column 3 starts at
  // 526 and ends at 676.
  return Pinned({0, 0}, {kWareLeft + 170 * column, 12}, kButtonSize.x, kButtonSize.y);
}
constexpr Place FromCentre(float x, float y) { return Centred(kButtonSize.x, kButtonSize.y, {x, y}); }

void MakeButton(const Panel& parent, const std::string& caption, const Place& place, std::function<void()> action) {
  parent.AddButton("Btn_" + caption, place, caption, kButton, std::move(action));
}

void ShowOnTop(const Panel& prompt) {
  prompt.node().SetActive(true);
  prompt.node().SetIndex(-1);
}

// Only asks. The password flag and the header change when the server's CancelPassword answer
// reaches HandlePacket.
void RemovePassword() {
  if (auto* game = GameClient(Gate::Gameplay)) game->SendVipCancelPassword();
}

}  // namespace

// Builds the window once, with _panel as the mark that it exists. The two prompts are built later,
// on first use, and hang on _canvas rather than _panel, so a key used from the bag can show its
// prompt while the window stays hidden.
void QelVipWarehouseScreen::EnsureUi() {
  if (_panel) return;
  _canvas = {AddLayer(node(), "VipWarehouse", {.order = kOrder, .reference = {1280, 800}, .match = 0.5f}), *this};
  _panel = _canvas.AddBox("VipPanel", Centred(kSize.x, kSize.y), look::kFrame);
  _panel.node().Need<WindowFrame>();
  // Starts hidden, so IsVisible stays false until Present.
  _panel.node().SetActive(false);
  _panel.AddLabel("Title", At(36, 10, kSize.x - 72, 24), "VIP WAREHOUSE", kTitle);
  _status = _panel.AddLabel("Status", At(kWareLeft, 42, kSize.x - 2 * kWareLeft, 22), "", kStatus);
  _panel.AddButton("Close", Pinned({1, 1}, {-10, -8}, 36, 36), "", look::kClose, [this] { Hide(); });
  _panel.AddLabel("WareLabel", At(kWareLeft, 64, 300, 22), "VIP Storage", kGridLabel);
  _panel.AddLabel("BagLabel", At(kBagLeft, 64, 300, 22), "Inventory", kGridLabel);
  // Makes 48 storage cells and 28 bag cells. ItemIn indexes without a check, so neither grid may
  // have more cells than its side has items.
  BuildGrid(kWare, 8, 6, {kWareLeft, kContentTop});
  BuildGrid(kBag, 7, 4, {kBagLeft, kContentTop});
  MakeButton(_panel, "Set Password", InButtonRow(0), [this] { ShowPasswordPrompt(Sub::SetPassword); });
  MakeButton(_panel, "Change", InButtonRow(1), [this] { ShowPasswordPrompt(Sub::ChangePassword); });
  MakeButton(_panel, "Remove Pass", InButtonRow(2), RemovePassword);
  MakeButton(_panel, "Break Key", InButtonRow(3), [this] { BreakKeyFromWindow(); });

  // Each change to the player's state repaints the cells; Refresh returns at once while the window
  // is hidden.
  QelPlayerState::Current().Changed.Set(*this, &QelVipWarehouseScreen::Refresh);
}

void QelVipWarehouseScreen::BuildGrid(SlotKind kind, int columns, int rows, Vec2 origin) {
  for (int index = 0; index < columns * rows; ++index) {
    // Fills row by row: with 8 columns, index 10 is column 2 of row 1, so it lies 104 across and
    // 52 down from the origin.
    const Vec2 at = origin + kPitch * Vec2(index % columns, index / columns);
    Node& slot = QelInvSlotView::Create(_panel, at, kCell, QelDesktopInventory::SlotBagArt());
    slot.SetName(fmt::format("{}{}", kind == kWare ? "Ware" : "Bag", index));
    // Kind and index are what ItemIn later uses to find the cell's item.
    _slots.emplace_back(MakeSlot(slot, *this, kind, index));
  }
}

void QelVipWarehouseScreen::BuildKeyPrompt() {
  _keyPanel = _canvas.AddBox("KeyPanel", Centred(480, 240), look::kWindow);
  // Dismissing the question takes the same path as its Cancel button, so the pending key is
  // cleared either way.
  MarkQuestion(_keyPanel.node(), [this] { CancelBreakKey(); });
  _keyPanel.AddLabel("Label", Centred(420, 80, {0, 36}),
                     "Break the VIP key? Adds 30 days.\nYou must be at a warehouse NPC.", kQuestion);
  MakeButton(_keyPanel, "Break", FromCentre(-88, -28), [this] { ConfirmBreakKey(); });
  MakeButton(_keyPanel, "Cancel", FromCentre(88, -28), [this] { CancelBreakKey(); });
}

void QelVipWarehouseScreen::BuildPasswordPrompt() {
  _pwPanel = _canvas.AddBox("PwPanel", Centred(460, 260), look::kWindow);
  MarkQuestion(_pwPanel.node(), [this] { CancelPasswordPrompt(); });
  _pwPanel.AddLabel("Label", Centred(420, 40, {0, 64}), "VIP Warehouse Password (4 digits)", kQuestion);
  _pwInput = _pwPanel.AddInput("Input", Centred(200, 46, {0, 8}), "", kPin);
  _pwInput->content = InputField::Content::MaskedDigits;
  // Matches kPasswordLength in vip_warehouse_screen.cpp; SubmitPassword still refuses fewer
  // digits.
  _pwInput->limit = 4;
  MakeButton(_pwPanel, "OK", FromCentre(-88, -64), [this] { SubmitPassword(); });
  MakeButton(_pwPanel, "Cancel", FromCentre(88, -64), [this] { CancelPasswordPrompt(); });
}

void QelVipWarehouseScreen::Present() {
  EnsureUi();
  // Must come before Refresh, which paints nothing while the panel is inactive.
  _panel.node().SetActive(true);
  HidePasswordPrompt();
  Refresh();
}

void QelVipWarehouseScreen::Hide() {
  // The popup and the tooltip are shared with other screens, so they are closed only if this
  // window was up. An opening asked for while it was hidden is likewise not dropped.
  if (IsVisible()) {
    _opening.Drop();
    if (auto* popup = QelCountableQtyPopup::Instance()) popup->Hide();
    QelItemTooltipUi::HideAny();
  }
  // ResetSession can call this before EnsureUi has run, so each panel is checked first.
  if (_panel) _panel.node().SetActive(false);
  HidePasswordPrompt();
  HideKeyPrompt();
}

void QelVipWarehouseScreen::Refresh() {
  if (!IsVisible()) return;
  RefreshHeader();
  // Paints every cell of both grids, with the lifted one faded to 0.35 until OnDragOver clears
  // _dragSlot.
  for (const auto& slot : _slots)
    if (slot) QelInvSlotView::Paint(slot->node(), ItemIn(*slot), slot == _dragSlot ? kLiftedAlpha : 1);
}

void QelVipWarehouseScreen::RefreshHeader() {
  // Server answers can arrive before the window is built, and then there is no label to write to.
  if (!_status) return;
  // An expiry of 0, as after OnExpired or ResetSession, reads as expired.
  const std::string key = Clock::Unix() < _expiration ? "key active until " + ExpiryText() : "key expired";
  _status->Set(fmt::format("{}  •  {}", key, _passwordSet ? "password set" : "no password"));
}

std::string QelVipWarehouseScreen::ExpiryText() const {
  const DateTime end = Clock::Local(_expiration);
  // Pads with zeros, so 5 March at 7:04 ends in 03-05 07:04.
  return fmt::format("{:04}-{:02}-{:02} {:02}:{:02}", end.year, end.month, end.day, end.hour, end.minute);
}

void QelVipWarehouseScreen::PromptBreakKey(int bagIndex, uint32_t itemId) {
  EnsureUi();
  // Replaces any key still pending, so there is only one at a time.
  _pendingKey = Key{.bagIndex = bagIndex, .itemId = itemId};
  if (!_keyPanel) BuildKeyPrompt();
  ShowOnTop(_keyPanel);
}

void QelVipWarehouseScreen::ShowPasswordPrompt(Sub opcode) {
  EnsureUi();
  // Decides what OK and Cancel do later: SubmitPassword sends this opcode, and cancelling drops a
  // pending key only for CheckPassword.
  _pwOpcode = opcode;
  if (!_pwPanel) BuildPasswordPrompt();
  ShowOnTop(_pwPanel);
  // _pwInput exists only once BuildPasswordPrompt has run. Clearing it keeps digits typed for one
  // request out of the next.
  _pwInput->Set("");
  _pwInput->Focus();
}

void QelVipWarehouseScreen::HidePasswordPrompt() {
  if (!_pwPanel) return;
  _pwInput->Set("");
  _pwPanel.node().SetActive(false);
}

// Leaves _pendingKey alone, because ConfirmBreakKey hides the prompt first and then uses the key.
void QelVipWarehouseScreen::HideKeyPrompt() {
  if (_keyPanel) _keyPanel.node().SetActive(false);
}
