/*
 * Takes a selling stall from Idle through Preparing and Registering to Live and back. Requests go
 * to the server, and the Handle methods act on its answers, change the slots and call hooks
 * through which the derived windows show the result. One stall at a time listens to the server,
 * the one in _listening, and BeginOpen makes it so. Enter copies the phase to QelOwnStall for the
 * rest of the game. Each way of closing a running stall ends in End, which also clears the waits
 * and what the player shows to others.
 */
#include "ui/screens/own_stall/selling_stall.h"

#include "engine/base/log.h"
#include "items/service/item_service.h"
#include "kit/code_text.h"
#include "model/chat/msg_bus.h"
#include "model/items/item_label.h"
#include "model/trade/exchange_state.h"
#include "model/trade/merchant_registry.h"
#include "model/trade/own_stall.h"
#include "model/units/player_state.h"
#include "net/game_client/game_client.h"
#include "net/records/game_scope.h"
#include "net/session/net_session.h"
#include "ui/core/question.h"
#include "ui/core/root/game_ui.h"
#include "ui/screens/own_stall/merchant_price_dialog.h"
#include "ui/screens/own_stall/own_stall_window.h"
#include "ui/screens/own_stall/pazar_block_hud.h"
#include "ui/screens/own_stall/stall_keeper.h"

namespace {

constexpr int16_t kDone = 1;
constexpr int16_t kAlreadyOpen = -4;
// How long a repeated cancel for the same slot is held back if the server doesn't answer.
constexpr double kCancelSeconds = 5;

// One that was accepted while the stall was being filled has had to wait with its window.
void ShowTrade() {
  auto* ui = QelGameUi::Instance();
  if (ui && QelExchangeState::Current().IsActive()) ui->OnExchangeStateChanged();
}

std::string OpenRefusal(int16_t code) {
  static constexpr CodeText kRefusals[] = {
      {30, "Level too low for merchant."},         {-6, "Close the shop first."},
      {-5, "Cannot open merchant in this zone."},  {kAlreadyOpen, "Already merchanting."},
      {-3, "Cannot open merchant while trading."}, {-2, "Cannot open merchant while dead."}};
  const std::string_view known = TextFor(kRefusals, code);
  // A code without a text is shown as a number, so the player can at least report it.
  return known.empty() ? fmt::format("Merchant open failed ({}).", code) : std::string(known);
}

// Two items with one id may differ in all else, and the server takes the one that lies in the slot now.
bool StillInBag(const SellingStall::Placing& placing) {
  const QelItemData& now = QelPlayerState::Current().Inventory.at(placing.offer.BagPos);
  const QelItemData& then = placing.item;
  // A count of 0 stands for one item. An offer of 5 fails when only 3 are left in the place but
  // still holds when the stack has grown to 8.
  return now.ItemId == then.ItemId && now.Serial == then.Serial && now.Durability == then.Durability &&
         std::max(now.Count, 1) >= placing.offer.Count;
}

// Some servers take what is offered out of the bag.
bool IsLost(const SellingStall::MerchSlot& offer) {
  const QelItemData& now = QelPlayerState::Current().Inventory.at(offer.BagPos);
  // An empty place alone proves nothing, so it counts as lost only if HandleBagSlotCleared has
  // marked it. Another item in the place always does.
  return now.IsEmpty() ? offer.Moved : now.ItemId != offer.ItemId;
}

}  // namespace

SellingStall::~SellingStall() {
  // A stall that doesn't listen must leave the shared flags alone, as they describe another one.
  // End is not used, since it calls HideSetUp, whose override is gone by now.
  if (_listening != this) return;
  _listening = nullptr;
  Enter(Phase::Idle);
}

// The phase is changed only here, so that the flags in QelOwnStall can't disagree with it.
void SellingStall::Enter(Phase phase) {
  _phase = phase;
  QelOwnStall::Preparing = IsPreparing();
  QelOwnStall::InsertPending = IsInsertPending();
  QelOwnStall::Live = IsLive();
}

int SellingStall::FindFreeSlot() const {
  // A slot whose offer is still on its way is not confirmed and looks free. That is why RequestAdd
  // allows only one offer at a time.
  const auto free = std::ranges::find(_slots, false, &MerchSlot::Confirmed);
  return free == _slots.end() ? -1 : int(free - _slots.begin());
}

int SellingStall::ConfirmedCount() const { return int(std::ranges::count_if(_slots, &MerchSlot::Offered)); }

std::vector<uint32_t> SellingStall::DisplayIds() const {
  std::vector<uint32_t> ids;
  for (const MerchSlot& slot : _slots)
    if (slot.Offered() && ids.size() < StallKeeper::kMostDisplayed) ids.push_back(slot.ItemId);
  return ids;
}

// ---- Opening

void SellingStall::BeginOpen() {
  auto* game = GameClient(Gate::Gameplay);
  if (!game) return QelMsgBus::System("Not connected.");
  if (_listening && _listening->_phase != Phase::Idle) return QelMsgBus::System("Merchant already open.");
  if (_opening.Busy()) return;
  // Has to come before the request, so that its answer reaches this stall.
  Listen();
  _openRetry = false;
  _opening.Begin();
  game->SendMerchantOpen();
  QelMsgBus::System("Opening merchant…");
}

void SellingStall::Listen() {
  // The former listener is cut off first, or two stalls would act on the same answer.
  if (_listening) _listening->_subscriptions.clear();
  _listening = this;
  // Takes the argument types from the handler, so one helper serves events with different
  // arguments.
  const auto on = [this]<class... A>(auto& event, void (SellingStall::*handle)(A...)) {
    _subscriptions.push_back(event.Listen([this, handle](A... arguments) { (this->*handle)(arguments...); }));
  };
  QelGameEvents& events = GameEvents();
  on(events.OnMerchantOpenResult, &SellingStall::HandleOpenResult);
  on(events.OnMerchantItemAddResult, &SellingStall::HandleItemAdd);
  on(events.OnMerchantItemCancel, &SellingStall::HandleItemCancel);
  on(events.OnMerchantInserted, &SellingStall::HandleInserted);
  on(events.OnMerchantItemPurchased, &SellingStall::HandleItemPurchased);
  on(events.OnMerchantClosed, &SellingStall::HandleClosed);
  on(QelItemService::OnBagSlotCleared, &SellingStall::HandleBagSlotCleared);
}

void SellingStall::HandleOpenResult(int16_t code) {
  _opening.Take();
  const bool retried = std::exchange(_openRetry, false);
  // The first kAlreadyOpen is answered with one more request. If that brings the same code,
  // retried is true and the player is told "Already merchanting."
  if (auto* game = GameClient(Gate::Gameplay); game && code == kAlreadyOpen && !retried) {
    _openRetry = true;
    LogInfo("[Merchant] Already merchanting — server closed; retrying OPEN");
    _opening.Begin();
    return game->SendMerchantOpen();
  }
  if (code != kDone) return QelMsgBus::System(OpenRefusal(code));
  _slots = {};
  _adding.Forget();  // to the last stall, which the server would have answered before
  if (auto* ui = QelGameUi::Instance()) ui->HideExchange();
  // The phase comes first, because a ShowSetUp that can't open its window closes the stall again
  // through RequestClose.
  Enter(Phase::Preparing);
  ShowSetUp();
}

// ---- Filling

bool SellingStall::RequestAdd(const Placing& placing) {
  auto* game = GameClient(Gate::Gameplay);
  if (!game || !IsPreparing() || IsAdding()) return false;
  // The player may have moved or used the item while the questions were up.
  if (!StillInBag(placing)) {
    QelMsgBus::System("Could not add item to merchant.");
    return false;
  }
  _adding.Begin(placing);
  const MerchSlot& offer = placing.offer;
  game->SendMerchantItemAdd(offer.ItemId, offer.Count, offer.Price, int8_t(offer.BagPos), int8_t(placing.slot),
                            offer.PriceType, false);
  return true;
}

// An answer that nobody awaits takes the server's slot as it is, with its price.
void SellingStall::HandleItemAdd(bool accepted, uint8_t serverSlot) {
  // Taken in every phase, even when the answer is of no more use, so that the wait ends.
  const auto sent = _adding.Take();
  if (IsLive()) return StallKeeper::Display(DisplayIds());
  if (!IsPreparing()) return;
  if (!accepted) return AddRefused();
  // The slot that was asked for wins over the one in the answer; the latter is used only when
  // nothing was awaited.
  const uint8_t slot = sent ? sent->slot : serverSlot;
  if (slot >= MerchSlots) return;
  // The answer brings no item or price, so the slot is filled from the offer as it was sent.
  if (sent) _slots[slot] = sent->offer;
  _slots[slot].Confirmed = true;
  // The slots are painted before Added, which may go straight on to open the stall.
  SlotsChanged();
  Added(slot);
}

void SellingStall::RequestCancel(uint8_t slot) {
  auto* game = GameClient(Gate::Gameplay);
  // Only the last slot asked about is remembered. A second tap on it is swallowed while the wait
  // runs, but a cancel for another slot goes out at once.
  if (!game || (_cancelling.Running() && _cancelled == slot)) return;
  _cancelled = slot;
  _cancelling.Start(kCancelSeconds);
  game->SendMerchantItemCancel(int8_t(slot));
}

void SellingStall::HandleItemCancel(int16_t result, uint8_t slot) {
  _cancelling.Stop();
  if (result != kDone) return CancelRefused(result);
  if (slot >= MerchSlots) return;
  _slots[slot] = {};
  SlotsChanged();
  if (!IsLive()) return;
  StallKeeper::Display(DisplayIds());
  QelMsgBus::System("What has left the bag is no longer for sale.");
}

void SellingStall::HandleBagSlotCleared(int bagPos) {
  // A mark stays even if something is put back into that place, until the slot is written anew.
  for (MerchSlot& slot : _slots) slot.Moved |= slot.BagPos == bagPos;
}

bool SellingStall::CancelLostItems() {
  bool any = false;
  for (uint8_t slot = 0; slot < MerchSlots; ++slot) {
    if (!_slots[slot].Offered() || !IsLost(_slots[slot])) continue;
    any = true;
    // The loop doesn't stop at the first lost item, so one try at opening requests the removal of
    // all of them.
    RequestCancel(slot);
  }
  return any;
}

// ---- Selling

// When not, the player is told why.
bool SellingStall::MayInsert() {
  if (!IsPreparing() || _registering.Busy()) return false;
  std::string_view why;
  if (ConfirmedCount() == 0)
    why = "Add at least one item before opening.";
  else if (CancelLostItems())
    why = "What has left its place in the bag is taken off the stall.";
  if (!why.empty()) QelMsgBus::System(why);
  return why.empty();
}

// A price of 1 is what the dialog for prices suggests, so it may have been forgotten.
void SellingStall::RequestInsert(const std::string& advert, bool offline) {
  if (!MayInsert()) return;
  const auto costsOne = [](const MerchSlot& slot) { return slot.Offered() && slot.Price == 1; };
  const auto first = std::ranges::find_if(_slots, costsOne);
  if (first == _slots.end()) return Insert(advert, offline);
  // The first one is named in the question, so it is taken off: three items at 1 give "and 2
  // more".
  const auto others = std::ranges::count_if(_slots, costsOne) - 1;
  const std::string more = others > 0 ? fmt::format(" and {} more", others) : "";
  QelQuestion::Ask(
      fmt::format("Sell {}{} for 1 {}?", ItemLabel(first->ItemId).name, more, StallCurrencyName(first->PriceType)),
      [this, advert, offline, asked = _slots] {
        // The answer comes later, when much may have changed. It counts only if this stall still
        // listens, the slots are just as they were asked about and the checks pass again. The
        // listener is tested first, since the destructor clears it and the rest reads members.
        if (_listening == this && _slots == asked && MayInsert()) Insert(advert, offline);
      });
}

void SellingStall::Insert(std::string_view advert, bool offline) {
  auto* game = GameClient(Gate::Gameplay);
  // Without a connection the phase stays at Preparing, so the player can try again.
  if (!game) return;
  StallKeeper::Halt();
  Enter(Phase::Registering);
  _registering.Begin();
  game->SendMerchantInsert(advert, offline);
  QelMsgBus::System("Opening stall…");
}

void SellingStall::HandleInserted() {
  _registering.Take();
  // Must precede the rest, as WentLive and later answers expect a live stall.
  Enter(Phase::Live);
  HideSetUp();
  QelPazarBlockHud::Show();
  StallKeeper::SitDown(DisplayIds(), {.offline = _offlineLook});
  WentLive();
  ShowTrade();
  QelMsgBus::System("Merchant opened.");
}

void SellingStall::HandleItemPurchased(uint32_t itemId, const std::string& buyer) {
  if (!IsLive()) return;
  // A purchase is known only by its item id, so the first confirmed slot with that id is charged.
  // Each message takes one unit: a count of 3 becomes 2, and the last unit empties the slot.
  const auto sold = std::ranges::find_if(_slots, [&](auto& slot) { return slot.Confirmed && slot.ItemId == itemId; });
  if (sold != _slots.end() && sold->Count > 1)
    --sold->Count;
  else if (sold != _slots.end())
    *sold = {};
  SlotsChanged();
  StallKeeper::Display(DisplayIds());
  Sold(itemId, buyer);
}

// ---- Closing

void SellingStall::RequestClose() {
  if (auto* game = GameClient(Gate::Gameplay)) game->SendMerchantClose();
  // Doesn't wait for the server, so the player is free even without a connection. If its own
  // message follows, the phase is Idle by then and nothing is announced twice.
  HandleClosed();
}

void SellingStall::CloseDraft() {
  // Goes through _listening rather than a captured stall, so a late answer to the question finds
  // the stall that listens then, or none.
  if (_listening && _listening->IsPreparing()) _listening->RequestClose();
}

void SellingStall::AskToCloseDraft() {
  // With nothing offered and nothing on its way there are no prices to lose, so no question is
  // needed.
  if (ConfirmedCount() == 0 && !IsAdding()) return CloseDraft();
  QelQuestion::Ask(kDropPrices, CloseDraft);
}

void SellingStall::HandleClosed() {
  // Read before End, which sets the phase to Idle.
  const bool wasOpen = _phase != Phase::Idle;
  End();
  if (wasOpen) QelMsgBus::System("Merchant closed.");
}

void SellingStall::Abandon() {
  // Ends a stall without telling the server or the player. When idle there is only the window to
  // hide.
  if (_phase != Phase::Idle) return End();
  HideSetUp();
}

void SellingStall::End() {
  Enter(Phase::Idle);
  _openRetry = false;
  // Pending waits are dropped, so that an answer meant for this stall is not taken for one to the
  // next.
  _adding.Drop();
  _registering.Drop();
  _cancelling.Stop();
  HideSetUp();
  QelPazarBlockHud::Hide();
  QelMerchantRegistry::ClearLocal();
  StallKeeper::StandUp();
  // Comes last, when the phase is Idle and the window gone, so a trade that had to wait can
  // appear.
  ShowTrade();
}
