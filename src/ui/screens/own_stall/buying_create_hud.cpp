/*
 * Lets the player fill a grid with wanted items and open a buying stall with them. OnConfirm asks
 * the server to open, HandleOpen answers a success by sending the list, and HandleInsert sets the
 * stall up on this side and closes the window. _awaited holds the step whose reply is due, so a
 * reply out of turn doesn't move the sequence on. _live is true from then until the stall ends
 * through HandleClosed, RequestCloseLive or Abandon.
 */
#include "ui/screens/own_stall/buying_create_hud.h"

#include "model/chat/msg_bus.h"
#include "model/trade/own_stall.h"
#include "net/game_client/game_client.h"
#include "net/session/net_session.h"
#include "ui/core/kit/text_look.h"
#include "ui/core/question.h"
#include "ui/core/ui_slot_icon.h"
#include "ui/screens/own_stall/buying_item_search_hud.h"
#include "ui/screens/own_stall/pazar_block_hud.h"
#include "ui/screens/own_stall/slave_detail_hud.h"
#include "ui/screens/own_stall/stall_keeper.h"

namespace {

constexpr int kDone = 1;
constexpr SlotGrid kGrid{
    .prefix = "b", .count = QelBuyingCreateHud::Slots, .columns = 6, .at = {28, 40}, .pitch = {54, 54}, .size = 48};

void SendClose() {
  if (auto* game = GameClient(Gate::Gameplay)) game->SendBuyingMerchantClose();
}

}  // namespace

QelBuyingCreateHud::QelBuyingCreateHud() : OwnStallWindow("BuyingCreate", Centred(400, 292), 5010) {}

void QelBuyingCreateHud::ApplyVisualScale() {
  if (auto* window = Instance()) window->ApplyScale();
}

// ---- The list

void QelBuyingCreateHud::Build(Panel window) {
  window.AddLabel("Title", At(16, 8, 368, 22), "Buying Create Merchant Inventory", look::Sized(look::kCaption, 14));
  AddSlots(window, kGrid, *this, 0);
  _cells = CellsOf(window, kGrid);
  _slave = AddCaptionedCheckbox(window, "Slave", {28, 206}, "Slave Merchant", 120);
  window.AddButton("Confirm", At(78, 246, 110, 30), "Confirm", look::kMainButton, [this] { OnConfirm(); });
  window.AddButton("Cancel", At(212, 246, 110, 30), "Cancel", [this] { Hide(); });
}

// A request that is on its way is taken back: else a stall would open that nothing here knows of.
void QelBuyingCreateHud::Present() {
  Hide();
  // If the window doesn't open, the offers and WantedRows stay as they were.
  if (!Open()) return;
  _offers = {};
  QelOwnStall::WantedRows = {};
  PaintSlots();
}

void QelBuyingCreateHud::Hide() {
  // The pending step has to be looked at before Drop clears it. With nothing awaited, HandleOpen
  // takes a late success for unwanted and closes that stall.
  if (_awaited.Peek()) SendClose();
  _awaited.Drop();
  Close();
}

void QelBuyingCreateHud::Dismiss() {
  if (Entries().empty()) return Hide();
  // The answer may come when this window is gone, so the callback holds a Ref and tests it.
  QelQuestion::Ask(kDropPrices, [self = Ref(*this)] {
    if (self) self->Hide();
  });
}

void QelBuyingCreateHud::Closed() {
  // The search fills a slot of this window, so it goes when the window closes.
  if (auto* search = QelBuyingItemSearchHud::Instance()) search->Hide();
}

void QelBuyingCreateHud::OnTap(SlotCell& cell, PointerEvent&) { QelBuyingItemSearchHud::Ensure().Present(cell.index); }

void QelBuyingCreateHud::Place(int slot, const QelBuyingMerchantEntry& offer) {
  // An offer without an item changes nothing, so Place can't be used to empty a slot.
  if (slot < 0 || slot >= Slots || offer.ItemId == 0) return;
  _offers[slot] = offer;
  PaintSlots();
}

void QelBuyingCreateHud::PaintSlots() {
  for (size_t i = 0; i < _cells.size(); ++i) {
    QelUiSlotIcon::Set(*_cells[i], _offers[i].ItemId);
    QelUiSlotIcon::WriteMarks(*_cells[i], _offers[i].ItemId, _offers[i].Count);
  }
}

std::vector<QelBuyingMerchantEntry> QelBuyingCreateHud::Entries() const {
  std::vector<QelBuyingMerchantEntry> entries(_offers.begin(), _offers.end());
  // Drops the gaps: offers in slots 0, 3 and 5 come back as entries 0, 1 and 2.
  std::erase_if(entries, [](const auto& entry) { return entry.ItemId == 0; });
  return entries;
}

// ---- Opening

void QelBuyingCreateHud::OnConfirm() {
  // A second tap while a reply is due sends nothing.
  if (_awaited.Busy()) return;
  auto* game = GameClient(Gate::Gameplay);
  if (!game) return QelMsgBus::System("Not connected.");
  const size_t count = Entries().size();
  if (count == 0) return QelMsgBus::System("Add an item first.");
  if (count > MaxSend) return QelMsgBus::System("The buying list takes at most 11 items.");
  // The handlers and the awaited step are set before the request goes out, so that the reply finds
  // them ready.
  GameEvents().OnBuyingMerchantOpenResult.Set(*this, &QelBuyingCreateHud::HandleOpen);
  GameEvents().OnBuyingMerchantInsertResult.Set(*this, &QelBuyingCreateHud::HandleInsert);
  GameEvents().OnMerchantClosed.Set(*this, &QelBuyingCreateHud::HandleClosed);
  // For a live stall _pendingSlave tells RequestCloseLive which close to send, so the checkbox
  // must not change it then.
  if (!_live) _pendingSlave = _slave->IsOn();
  _awaited.Begin(Awaited::Open);
  StallKeeper::Halt();
  game->SendBuyingMerchantOpen();
}

void QelBuyingCreateHud::HandleOpen(int16_t result) {
  if (!_awaited.Take(Awaited::Open)) {
    if (result == kDone && !_awaited.Peek()) SendClose();  // nobody wants it any more
    return;
  }
  if (result != kDone) return QelMsgBus::System(StallKeeper::BuyingRefusal(result));
  _awaited.Begin(Awaited::Insert);
  // Kept as sent, because the player can still change the slots before HandleInsert turns these
  // rows into WantedRows.
  _sent = Entries();
  if (auto* game = GameClient(Gate::Connected)) game->SendBuyingMerchantInsert(_sent, _pendingSlave);
}

// The request tells no slots, so the server numbers the rows as they came, without the gaps between them.
void QelBuyingCreateHud::HandleInsert(int8_t result) {
  if (!_awaited.Take(Awaited::Insert)) return;
  if (result != kDone) return QelMsgBus::System(fmt::format("Buying stall rejected ({}).", int{result}));
  std::vector<uint32_t> displayIds;
  QelOwnStall::WantedRows = {};
  for (size_t row = 0; row < _sent.size(); ++row) {
    QelOwnStall::WantedRows[row] = {_sent[row].ItemId, _sent[row].Count};
    // WantedRows gets each row that was sent; the counter shows no more than the first
    // kMostDisplayed.
    if (row < StallKeeper::kMostDisplayed) displayIds.push_back(_sent[row].ItemId);
  }
  StallKeeper::SitDown(displayIds, {.offline = _pendingSlave, .buying = true});
  _live = true;
  QelPazarBlockHud::Show();
  QelMsgBus::System(_pendingSlave ? "Slave buying stall opened." : "Buying stall opened.");
  Close();
}

// ---- Closing

void QelBuyingCreateHud::EndLocalStall() {
  StallKeeper::RemoveCounter();
  StallKeeper::StandUp();
}

void QelBuyingCreateHud::EndLive() {
  _live = _pendingSlave = false;
  QelPazarBlockHud::Hide();
  EndLocalStall();
}

void QelBuyingCreateHud::HandleClosed() {
  // RequestCloseLive has cleared _live by the time a notice of its own close arrives, so the end
  // isn't handled or announced twice.
  if (!_live) return;
  EndLive();
  QelMsgBus::System("Buying stall closed.");
}

void QelBuyingCreateHud::RequestCloseLive() {
  // Held in a local, since EndLive clears _pendingSlave before the last message is chosen.
  // RunningOfflineStall also covers a slave stall for which the flags here aren't set.
  const bool offline = _pendingSlave || RunningOfflineStall() == OfflineStall::Buying;
  if (!offline && !_live) return;
  auto* game = GameClient(Gate::Gameplay);
  // An offline stall can't be told to close without the game connection, so its local state is
  // left alone. An ordinary one is ended on this side even then.
  if (offline && !game) {
    QelPazarBlockHud::Show();  // the stall goes on spending
    return QelMsgBus::System("Slave kapatılamadı.");
  }
  if (offline)
    game->SendSlaveClose();
  else
    SendClose();
  EndLive();
  QelMsgBus::System(offline ? "Buying slave closed." : "Buying stall closed.");
}

void QelBuyingCreateHud::Abandon() {
  // Unlike Hide, this sends the server no close for a pending request; it only clears what is held
  // on this side.
  _awaited.Drop();
  _pendingSlave = false;
  if (_live) EndLive();
  Close();
}
