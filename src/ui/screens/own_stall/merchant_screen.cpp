/*
 * Lets the player fill a stall from the bag and open it. A tap on a bag cell goes through
 * PromptAddFromBag, an optional question for the amount and one for the price, and ends in
 * SendAdd, which passes a Placing to the SellingStall base. The base keeps the slots and the
 * phase, talks to the server and calls back through ShowSetUp, SlotsChanged, Added, WentLive and
 * the like. Refresh repaints from the slots and the player state, so no cell holds state of its
 * own. The currency boxes are shared with the price dialog, and their choice is read only when an
 * offer is sent.
 */
#include "ui/screens/own_stall/merchant_screen.h"

#include "engine/base/log.h"
#include "engine/ui/input_field.h"
#include "items/service/item_service.h"
#include "kit/amount_text.h"
#include "model/chat/msg_bus.h"
#include "model/items/item_database.h"
#include "model/units/player_state.h"
#include "net/records/ingress_state.h"
#include "ui/core/kit/text_look.h"
#include "ui/core/ui_slot_icon.h"
#include "ui/core/uif/ui_element.h"
#include "ui/screens/inventory/countable_qty_popup.h"
#include "ui/screens/inventory/inventory_screen.h"
#include "ui/screens/market/pazar_util.h"
#include "ui/screens/own_stall/merchant_price_dialog.h"

namespace {

enum Cell { kStallCell, kBagCell };
constexpr float kSlot = 42;
// Four columns at a pitch of 46 start at x = 16, 62, 108 and 154, and the last ends at 196, just
// short of the bag's grid at 208.
constexpr SlotGrid kStallGrid{
    .prefix = "at", .count = SellingStall::MerchSlots, .columns = 4, .at = {16, 50}, .pitch = {46, 46}, .size = kSlot};
// The last of the seven columns ends at 208 + 6 * 46 + 42 = 526 in a window 548 wide. The 28 cells
// make four rows, which end at y = 230, above the controls at 246.
constexpr SlotGrid kBagGrid{.prefix = "a",
                            .count = QelMerchantScreen::BagSlots,
                            .columns = 7,
                            .at = {208, 50},
                            .pitch = {46, 46},
                            .size = kSlot};

// Gives the element's node a QelUiElement under the node's own name. It returns the same element,
// so it can be wrapped around the call that makes a control.
template <class T>
T& Tagged(T& element, std::string_view type) {
  element.node().template Add<QelUiElement>().Set(element.node().Name(), type);
  return element;
}

// No time left wins over the online flag, which is looked at only when some duration remains.
std::string_view SlaveHint() {
  const QelIngressState& state = QelIngressState::Current();
  if (state.SlaveDuration == 0) return "Slave süresi yok";
  return state.SlaveOnline ? "Slave açık" : "Slave hazır";
}

// A price that would need tiny letters is shortened. The currency goes below it.
void PaintOffer(Node& cell, const SellingStall::MerchSlot& slot) {
  constexpr float kSize = 10;
  QelUiSlotIcon::Set(cell, slot.ItemId);
  Text& label = *QelUiSlotIcon::EnsureCount(cell);
  label.wrap = true;
  label.cut = label.managed = false;
  label.size = kSize;
  label.align = Align::Lower;
  // The label must have its rect before the price is measured below, as the text is compared with
  // that width.
  Stretched(-1, 1, -1, 1).Put(*label.node().rect);
  std::string price = Grouped(slot.Price);
  if (label.Measure(price).x > label.node().rect->Local().size.x) price = ShortAmount(slot.Price);
  // A price of 0 clears the label, so a slot that has been emptied doesn't keep its old price and
  // currency.
  WriteSlotLabel(&label, slot.Price ? fmt::format("{}\n{}", price, StallCurrencyName(slot.PriceType)) : "");
}

}  // namespace

QelMerchantScreen::QelMerchantScreen()
    : OwnStallWindow("MerchantSetup", Centred(548, 360, {-20, 10})), SellingStall(false) {}

void QelMerchantScreen::ApplyVisualScale() {
  if (auto* screen = Instance()) screen->ApplyScale();
}

void QelMerchantScreen::Destroyed() {
  // The dialog refers to _currencies, a member of this screen, and so must go before it.
  if (_priceDialog) Destroy(*_priceDialog);
  CodeWindow::Destroyed();
}

// ---- The window

void QelMerchantScreen::Build(Panel window) {
  window.AddLabel("Title", At(30, 8, 206, 22), "Pazar Kur", look::kTitle);
  _gold = Tagged(window.AddLabel("text_money", At(268, 8, 250, 22), "0", look::kValue), "text");
  window.AddLabel("StallCaption", At(16, 32, 160, 16), "Tezgah", look::Sized(look::kLabel, 12));
  window.AddLabel("BagCaption", At(208, 32, 160, 16), "Çanta", look::Sized(look::kLabel, 12));
  AddSlots(window, kStallGrid, *this, kStallCell);
  AddSlots(window, kBagGrid, *this, kBagCell);
  // CellsOf looks the cells up by name, so AddSlots has to have made them.
  _stallCells = CellsOf(window, kStallGrid);
  _bagCells = CellsOf(window, kBagGrid);
  BuildControls(window);
  QelPlayerState::Current().Changed.Set(*this, &QelMerchantScreen::Refresh);
}

void QelMerchantScreen::BuildControls(const Panel& window) {
  window.AddLabel("AdvertCaption", At(16, 248, 40, 22), "İlan", look::Sized(look::kLabel, 13));
  _advert = Tagged(window.AddInput("edit_message", At(58, 246, 220, 24), "", look::Sized(look::kField, 13)), "edit");
  _advert->limit = 40;
  // The boxes stand at x = 290, 360 and 430. Each takes 22 + 3 + 44 = 69 with its caption, which
  // the step of 70 just clears.
  for (float x = 290; const uint8_t type : {PriceType::Balance, PriceType::Cash, PriceType::Coins}) {
    _currencies.Add(window, {x, 246}, StallCurrencyName(type), type);
    x += 70;
  }
  // The dialog is made at the first question for a price, so a currency may be chosen before there
  // is one.
  _currencies.onChosen = [this] {
    if (_priceDialog) _priceDialog->PaintTitle();
  };
  _slave = AddCaptionedCheckbox(window, "SlaveToggle", {16, 278}, "Slave", 52);
  _slaveHint = window.AddLabel("SlaveHint", At(100, 278, 180, 22), "", look::Sized(look::kLabel, 12));
  _slaveHint->color = look::kMutedText;
  Tagged(window.AddButton("btn_ok", At(360, 308, 80, 26), "Kur", look::kMainButton, [this] { OnClickInsert(); }),
         "button");
  Tagged(window.AddButton("btn_cancel", At(448, 308, 80, 26), "Kapat", [this] { RequestClose(); }), "button");
}

// Without its window the player could neither go on nor walk away.
void QelMerchantScreen::ShowSetUp() {
  CloseQuestions();
  // The server has already opened the stall when this runs, so a window that fails to open must
  // end it through RequestClose, which tells the server and resets the phase.
  if (!Open()) {
    QelMsgBus::System("Merchant window missing.");
    return RequestClose();
  }
  _slaveHint->Set(SlaveHint());
  // Must follow Open, because Refresh does nothing while the window is closed.
  Refresh();
  QelMsgBus::System("Merchant: tap bag items, then OK.");
}

void QelMerchantScreen::HideSetUp() {
  CloseQuestions();
  Close();
}

void QelMerchantScreen::Refresh() {
  // Changes of the player state and of the slots also arrive while the window is closed. They can
  // be skipped, since ShowSetUp paints everything anew.
  if (!IsOpen()) return;
  const QelPlayerState& player = QelPlayerState::Current();
  _gold->Set(Grouped(player.Gold));
  for (size_t i = 0; i < _stallCells.size(); ++i) PaintOffer(*_stallCells[i], Slots()[i]);
  // The index of a cell is also the position in the bag, so the inventory must have a place for
  // each cell.
  for (size_t i = 0; i < _bagCells.size(); ++i) {
    const QelItemData& item = player.Inventory[i];
    QelUiSlotIcon::Set(*_bagCells[i], item.ItemId);
    QelUiSlotIcon::WriteMarks(*_bagCells[i], item.ItemId, item.Count);
  }
}

// The index means a bag position or a stall slot, depending on the kind of cell. Nothing reacts
// while an offer awaits its answer, and a stall slot can be taken back only once it is confirmed.
void QelMerchantScreen::OnTap(SlotCell& cell, PointerEvent&) {
  if (!IsPreparing() || IsAdding()) return;
  if (cell.kind == kBagCell) return PromptAddFromBag(cell.index);
  if (Slots()[cell.index].Confirmed) RequestCancel(uint8_t(cell.index));
}

// ---- Adding an item

bool QelMerchantScreen::TryAddFromBag(int bagIndex) {
  // True means that the tap was taken up, not that an item was placed: an empty bag slot or a full
  // stall still gives true.
  if (QelItemService::BlocksMadClassChange() || bagIndex < 0 || !IsPreparing() || IsAdding()) return false;
  PromptAddFromBag(bagIndex);
  return true;
}

void QelMerchantScreen::PromptAddFromBag(int bagIndex) {
  const auto& bag = QelPlayerState::Current().Inventory;
  // As a size_t a negative index becomes huge, so one comparison covers both ends.
  if (size_t(bagIndex) >= bag.size() || bag[bagIndex].IsEmpty()) return;
  const int slot = FindFreeSlot();
  if (slot < 0) return QelMsgBus::System("Merchant slots full.");
  // Comes after the checks, so a tap on an empty place leaves a question about another item up.
  CloseQuestions();
  const QelItemData& item = bag[bagIndex];
  Placing placing{
      .item = item, .offer = {.ItemId = item.ItemId, .Count = 1, .BagPos = uint8_t(bagIndex)}, .slot = uint8_t(slot)};
  if (item.Count > 1 && QelItemDatabase::Resolve(item.ItemId).IsStackable()) {
    // The whole stack is both the preset and the fallback when the popup can't be shown. The offer
    // counts in 16 bits, so a stack of 70000 is offered as 65535.
    placing.offer.Count = uint16_t(std::min<int32_t>(item.Count, UINT16_MAX));
    if (AskCount(placing)) return;
  }
  AskPrice(placing);
}

// Returns whether the popup is really up; if not, the caller goes on to the price at once. The
// popup is not this window's own, so _asksCount records that its present question is.
bool QelMerchantScreen::AskCount(const Placing& wholeStack) {
  auto* popup = QelCountableQtyPopup::Instance();
  if (!popup) return false;
  // The callbacks hold a Ref and test it, as the screen may be gone when the popup answers. The
  // lambda is mutable because it writes the chosen amount into its own copy of the placing.
  const auto onOk = [self = Ref(*this), placing = wholeStack](int amount) mutable {
    if (!self) return;
    self->_asksCount = false;
    placing.offer.Count = uint16_t(amount);
    self->AskPrice(placing);
  };
  popup->Show("Adet: " + QelmPazarUtil::ItemName(wholeStack.item.ItemId), wholeStack.offer.Count, onOk,
              [self = Ref(*this)] {
                if (self) self->_asksCount = false;
              });
  _asksCount = popup->IsOpen();
  return _asksCount;
}

void QelMerchantScreen::AskPrice(const Placing& placing) {
  if (!_priceDialog) _priceDialog = node().Add<MerchantPriceDialog>();
  const auto send = [this, placing](uint32_t price) { SendAdd(placing, price); };
  // Without a dialog the item is offered for 1. RequestInsert asks about such prices before the
  // stall opens, so the player still gets to see it.
  if (!_priceDialog->Ask(QelmPazarUtil::ItemName(placing.item.ItemId), _currencies, send)) send(1);
}

// A late answer may have taken the slot that was free when the questions began.
void QelMerchantScreen::SendAdd(Placing placing, uint32_t price) {
  // The slot was picked before the questions, and nothing reserved it meanwhile. If it is taken,
  // the offer moves to the first free one.
  if (Slots()[placing.slot].Confirmed) {
    if (FindFreeSlot() < 0) return QelMsgBus::System("Merchant slots full.");
    placing.slot = uint8_t(FindFreeSlot());
  }
  placing.offer.Price = price;
  // Read only now, so that a currency chosen while the dialog was up counts.
  placing.offer.PriceType = _currencies.Chosen();
  if (RequestAdd(placing)) QelMsgBus::System("Adding to merchant…");
}

// A question about one item must not stay up when another is meant, or none.
void QelMerchantScreen::CloseQuestions() {
  if (_priceDialog) _priceDialog->Close();
  // The exchange clears the flag even when the popup no longer exists. A popup that some other
  // window has opened stays up, since the flag is false then.
  if (auto* popup = QelCountableQtyPopup::Instance(); std::exchange(_asksCount, false) && popup) popup->Hide();
}

void QelMerchantScreen::AddRefused() { QelMsgBus::System("Could not add item to merchant (server rejected)."); }

void QelMerchantScreen::Added(int slot) {
  // Slots count from 0 in the code and from 1 for the player, so slot 0 is reported as 1.
  QelMsgBus::System(fmt::format("Merchant slot {} ready.", slot + 1));
  // Finishes a tap on the button that came too early, if its countdown still runs.
  if (_opensSoon.Running()) OnClickInsert();
}

// ---- The open stall

void QelMerchantScreen::OnClickInsert() {
  constexpr double kPatience = 1;  // an item that takes longer opens no stall unasked
  if (IsAdding()) {
    _opensSoon.Start(kPatience);
    return QelMsgBus::System("Wait — item still being added.");
  }
  // Without this an item added soon after would open the stall by itself, though this tap has
  // already been dealt with.
  _opensSoon.Stop();
  RequestInsert(_advert->Value(), _slave->IsOn());
}

void QelMerchantScreen::WentLive() {
  if (auto* inventory = QelInventoryScreen::Instance(); inventory && inventory->IsVisible()) inventory->Hide();
}

void QelMerchantScreen::Sold(uint32_t, const std::string&) {
  if (auto* inventory = QelInventoryScreen::Instance()) inventory->Refresh(QelPlayerState::Current());
  // Selling the last item doesn't end the stall here; it stays live until it is closed by the
  // server or the player.
  if (ConfirmedCount() == 0) LogInfo("[Merchant] All slots sold — waiting for CLOSE");
}

void QelMerchantScreen::RequestCloseLive() {
  // Does nothing for a stall that is still being filled, so a draft can't be lost this way.
  if (IsLive()) RequestClose();
}
