/*
 * Lists the wares of another player's stall as numbered rows and buys a row's whole stock at a
 * tap. RequestOpen only sends the request; the window opens in HandleList once a filled list
 * comes. A tap leads through OnClickBuy and a question to Buy, and HandleBuy updates the row.
 * _merchantSid is the stall being visited and _listedSid the one whose wares were last listed;
 * buying needs them to be equal.
 */
#include "ui/screens/market/merchant_browse_screen.h"

#include "kit/amount_text.h"
#include "model/chat/msg_bus.h"
#include "model/items/bag_ops.h"
#include "model/trade/exchange_state.h"
#include "model/units/targetable.h"
#include "net/game_client/game_client.h"
#include "net/session/net_session.h"
#include "ui/core/question.h"
#include "ui/core/root/game_ui.h"
#include "ui/screens/market/pazar_goster_hud.h"
#include "ui/screens/market/pazar_util.h"

namespace {

constexpr float kScale = 1.28f;
constexpr Look kTitle{.color = kClear, .text = {0.55f, 0.9f, 1}, .size = 14};
constexpr Look kStatus{.color = kClear, .text = kWhite, .size = 11};
constexpr Look kLine{.color = kClear, .text = kWhite, .size = 11, .align = Align::Left};
constexpr Look kRow = look::Framed({0.15f, 0.18f, 0.22f, 0.85f});
constexpr Look kClose = look::Framed({0.25f, 0.32f, 0.4f}, {.text = kWhite, .size = 12});

// Falls back from the player's name to the unit's display name and last to the number, as in #12.
std::string ResolveMerchantName(int16_t sid) {
  if (std::string name = QelPazarGosterHud::ResolvePlayerName(sid); !name.empty()) return name;
  const QelTargetable* unit = QelTargetable::FindByServerId(sid);
  return unit ? unit->DisplayName : fmt::format("#{}", sid);
}

}  // namespace

QelMerchantBrowseScreen::QelMerchantBrowseScreen()
    : CodeWindow({.name = "MerchantBrowsePanel",
                  .place = Centred(380, 440, {-160, 20}),
                  .layer = {.order = 5000},
                  .frame = look::Framed({0.07f, 0.1f, 0.12f, 0.94f}),
                  .inHud = true}) {}

void QelMerchantBrowseScreen::Created() {
  GameEvents().OnMerchantList.Set(*this, &QelMerchantBrowseScreen::HandleList);
  GameEvents().OnMerchantBuy.Set(*this, &QelMerchantBrowseScreen::HandleBuy);
  GameEvents().OnMerchantTradeCancel.Set(*this, [this] {
    if (IsOpen()) Hide();  // else it is about the visit before
  });
}

void QelMerchantBrowseScreen::Build(Panel window) {
  SetScale(kScale);
  _title = window.AddLabel("Title", Centred(360, 24, {0, 200}), "Stall", kTitle);
  _title->rich = false;
  _status = window.AddLabel("Status", Centred(360, 20, {0, 175}), "", kStatus);
  for (size_t i = 0; i < _slots.size(); ++i) {
    // Rows are 22 high and 24 apart, going down: slot 0 lies at 145, slot 1 at 121. The index is
    // also the stall slot that Buy sends.
    const Place place = Centred(350, 22, {0, 145 - 24.f * i});
    Button& row = window.AddButton(fmt::format("Slot{}", i), place, "", kRow, [this, i] { OnClickBuy(i); });
    _slots[i].label = Panel(row.node(), *this).AddLabel("T", Centred(340, 20), "", kLine);
  }
  window.AddButton("Close", Centred(100, 32, {0, -195}), "Close", kClose, [this] { Dismiss(); });
}

void QelMerchantBrowseScreen::RequestOpen(int16_t merchantSid) {
  QelGameClient* game = StallVisit::Begin(merchantSid);
  if (!game) return;
  _merchantSid = merchantSid;
  _list.Begin(merchantSid);
  game->SendMerchantItemList(merchantSid);
  QelMsgBus::System(StallVisit::kOpening);
}

void QelMerchantBrowseScreen::HandleList(int16_t result, int16_t owner, const std::vector<QelMerchantListItem>& wares,
                                         const std::string& busyName) {
  // A list must come from the stall that was asked; a refusal is taken without comparing the
  // owner. An answer that no request awaits ends here.
  if (!(result == StallVisit::kListed ? _list.Take(owner) : _list.Take())) return;
  if (result != StallVisit::kListed || wares.empty())
    return QelMsgBus::System(StallVisit::RefusalText(result, busyName));
  if (!Open()) return;
  _listedSid = _merchantSid;
  for (size_t i = 0; i < std::min(_slots.size(), wares.size()); ++i) _slots[i].ware = wares[i];
  RefreshLabels();
  const std::string name = ResolveMerchantName(_merchantSid);
  _title->Set(name.empty() ? "Stall" : name + "'s Stall");
  _status->Set("Tap an item to buy.");
  if (auto* ui = QelGameUi::Instance()) ui->OpenInventoryForTrade();
}

void QelMerchantBrowseScreen::RefreshLabels() {
  // Rows count from 1 for the player, though slots count from 0. An empty one keeps its number, as
  // in "3. —".
  for (int number = 1; const BrowseSlot& slot : _slots) {
    const QelMerchantListItem& ware = slot.ware;
    slot.label->Set(slot.Filled() ? fmt::format("{}. {} x{} @ {}{}", number, QelmPazarUtil::ItemName(ware.ItemId),
                                                Grouped(ware.Count), Grouped(ware.Price), ware.IsTc ? "TC" : "g")
                                  : fmt::format("{}. —", number));
    ++number;
  }
}

// While another stall's list is awaited, the server would charge that stall's price.
bool QelMerchantBrowseScreen::Sells(size_t slot) const { return _listedSid == _merchantSid && _slots[slot].Filled(); }

void QelMerchantBrowseScreen::OnClickBuy(size_t slot) {
  if (!Sells(slot)) return;
  const QelMerchantListItem& ware = _slots[slot].ware;
  if (ware.IsTc) return QelMsgBus::System("Tovrik Cash items are not supported yet.");
  const std::string what = Counted(ware.Count, QelmPazarUtil::ItemName(ware.ItemId));
  // Widened before multiplying: 50 pieces at 100,000,000 make 5,000,000,000, more than 32 bits
  // hold.
  const std::string price = QelmPazarUtil::PriceText(int64_t{ware.Price} * ware.Count, ware.PriceType);
  // By the time of the answer the screen may be gone, another stall visited or the slot changed,
  // so these are checked again against the ware that the question named.
  QelQuestion::Ask(fmt::format("Buy {} for {}?", what, price), [self = Ref(*this), slot, ware] {
    if (self && self->Sells(slot) && self->_slots[slot].ware == ware) self->Buy(slot);
  });
}

void QelMerchantBrowseScreen::Buy(size_t slot) {
  const QelMerchantListItem& ware = _slots[slot].ware;
  // The request has to name a bag slot, so one is sought first, and without it no purchase is
  // sent.
  const auto bagSlot = BagOps::FirstSlotFor(QelExchangeState::Current().BagWithOffers(), ware.ItemId, true);
  if (!bagSlot) return QelMsgBus::System("Inventory full.");
  auto* game = GameClient(Gate::Gameplay);
  if (!game || _purchase.Busy()) return;
  _purchase.Begin();
  game->SendMerchantItemBuy(ware.ItemId, ware.Count, int8_t(slot), int8_t(*bagSlot));
  _status->Set("Buying…");
}

void QelMerchantBrowseScreen::HandleBuy(const QelMerchantBuyResult& result) {
  // Ends the wait even when there is no window, or Busy would block the next purchase in Buy.
  _purchase.Take();
  if (!Window()) return;
  _status->Set(result.Ok() ? "Purchased." : "Buy failed.");
  QelMsgBus::System(result.Ok() ? "Item purchased." : "Purchase failed.");
  if (!result.Ok()) return;
  // MerchSlot comes with the reply, so it is checked before it serves as an index. ItemId 0 sets
  // the count to 0, whatever MerchLeft says.
  if (result.MerchSlot < _slots.size())
    _slots[result.MerchSlot].ware.Count = result.ItemId == 0 ? 0 : wire::Nearest<uint16_t>(result.MerchLeft);
  RefreshLabels();
  StallVisit::RefreshInventory();
}

void QelMerchantBrowseScreen::HandleMerchantGone(int16_t sid) {
  if (sid != _merchantSid) return;
  // The sid may match while the list is still awaited; then the visit ends without a message.
  if (IsOpen()) QelMsgBus::System(StallVisit::kGone);
  CloseLocal(false);
}

void QelMerchantBrowseScreen::CloseLocal(bool sendCancel) {
  _list.Drop();
  _purchase.Drop();
  // Tests the sid, so clearing it has to wait until the next line. At 0 it also makes Sells fail
  // for a question left open about this stall.
  if (sendCancel && _merchantSid > 0) StallVisit::SendCancel();
  _merchantSid = 0;
  Close();
}
