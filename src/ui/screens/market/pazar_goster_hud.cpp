/*
 * Shows the wares of one selling stall and buys from it. RequestOpen asks the server for the list,
 * and HandleList opens the window or repaints it. A tap or a drag leads through AskToBuy and its
 * dialog to RequestBuy, and HandleBuy takes the answer and asks for a fresh list. _merchantSid is
 * the stall being visited and _listedSid the one whose wares were last shown; they differ while
 * another stall's list is on its way. _list and _purchase track what is awaited, and answers that
 * nobody awaits are dropped.
 */
#include "ui/screens/market/pazar_goster_hud.h"

#include "boot/pack.h"
#include "engine/assets/template.h"
#include "engine/base/log.h"
#include "kit/amount_text.h"
#include "model/chat/msg_bus.h"
#include "model/items/bag_ops.h"
#include "model/trade/exchange_state.h"
#include "model/trade/merchant_registry.h"
#include "model/units/player_state.h"
#include "net/game_client/game_client.h"
#include "net/records/merchant_records.h"
#include "net/records/user_info_packet.h"
#include "net/session/net_session.h"
#include "ui/core/ui_icons.h"
#include "ui/screens/chat/chat_hud.h"
#include "ui/screens/chat/new_whisper_hud.h"
#include "ui/screens/market/buying_view_hud.h"
#include "world/avatar/remote/other_player.h"
#include "world/units/user_world.h"

namespace {

constexpr std::string_view kResourcePath = "UI/QelmExport/PazarGoster/PazarGoster";

// When there is too little, the player is told.
bool HasFunds(const QelMerchantListItem& ware, int amount) {
  const auto& player = QelPlayerState::Current();
  // Any price type but 1 and 2 is paid in gold.
  const int64_t held = ware.PriceType == 1 ? player.TlBalance : ware.PriceType == 2 ? player.TovrikCash : player.Gold;
  // Widened before multiplying: 3,000 pieces at 2,000,000 make 6,000,000,000, more than 32 bits
  // hold.
  const int64_t needed = int64_t{ware.Price} * amount;
  if (held < needed)
    QelMsgBus::System(fmt::format("Not enough {} ({} / {}).", ware.CurrencyLabel(), Grouped(held), Grouped(needed)));
  return held >= needed;
}

std::string BuyFailText(int16_t code) {
  return code == 0 ? "Purchase failed." : fmt::format("Purchase failed ({}).", code);
}

}  // namespace

bool QelPazarGosterHud::LayoutAvailable() { return QelPack::Load<Template>(kResourcePath) != nullptr; }

std::string QelPazarGosterHud::ResolvePlayerName(int16_t sid) {
  auto* players = QelUserWorld::Instance();
  if (sid < 1 || !players) return "";
  // The state record is asked first and the visible body second. A record whose name is blank
  // counts as having none, and an empty result means that the name is unknown.
  if (const auto* record = players->TryGetState(sid); record && record->Info)
    if (std::string name = Trim(record->Info->Name); !name.empty()) return name;
  const QelOtherPlayer* body = players->TryGet(sid);
  return body ? Trim(body->DisplayName) : "";
}

void QelPazarGosterHud::WhisperTo(const std::string& owner) {
  if (owner.empty()) return QelMsgBus::System("Merchant owner is not nearby.");
  if (auto* chat = QelChatHud::Instance())
    chat->SelectWhisperTarget(owner);
  else
    QelNewWhisperHud::TryShow(owner);
  if (auto* window = Instance()) window->Close(true);  // it would hide the private chat
}

void QelPazarGosterHud::ApplyVisualScale() {
  if (auto* window = Instance()) window->ApplyScale();
}

void QelPazarGosterHud::Created() {
  QelGameEvents& events = GameEvents();
  events.OnMerchantList.Set(*this, &QelPazarGosterHud::HandleList);
  events.OnMerchantBuy.Set(*this, &QelPazarGosterHud::HandleBuy);
  events.OnMerchantRegionUpdate.Set(*this, &QelPazarGosterHud::HandleRegionUpdate);
  events.OnMerchantTradeCancel.Set(*this, [this] {
    if (IsOpen()) Hide();  // else it is about the visit before
  });
}

void QelPazarGosterHud::Build(Panel window) {
  constexpr Look kWhisper = look::Framed({0.16f, 0.22f, 0.28f}, {.size = 13});
  window.AddButton("PM", At(248, 8, 64, 22), "PM", kWhisper, [this] { WhisperTo(OwnerName()); });
  BuildStall(window, {.slotPrefix = "m", .title = At(16, 10, 210, 22), .verb = "Buy"});
  AddDropArea("BagDrop", At(14, 176, 350, 200), 0);
}

// ---- Opening and closing

void QelPazarGosterHud::RequestOpen(int16_t merchantSid) {
  if (!StallVisit::Begin(merchantSid)) return;
  // Asked here too, for callers that don't come through OpenStall. A visit still open is cancelled
  // before the other window takes over.
  if (QelMerchantRegistry::IsBuying(merchantSid)) {
    if (IsOpen()) Close(true);
    return QelBuyingViewHud::Ensure().RequestOpen(merchantSid);
  }
  // Asking again for the same stall keeps a purchase that is under way, while a change of stall
  // forgets it.
  if (merchantSid != _merchantSid) SetMerchant(merchantSid);
  RequestList(List::Opens);
  if (!IsOpen()) QelMsgBus::System(StallVisit::kOpening);
}

void QelPazarGosterHud::SetMerchant(int16_t sid) {
  QelUserWorld::BrowsedStallOwner = _merchantSid = sid;
  // What was awaited belongs to the stall before, and its late answers mustn't act on the new
  // visit.
  _purchase.Drop();
  _list.Drop();
}

void QelPazarGosterHud::RequestList(List list) {
  auto* game = GameClient(Gate::Gameplay);
  if (!game) return;
  _list.Begin({.owner = _merchantSid, .list = list});
  game->SendMerchantItemList(_merchantSid);
}

void QelPazarGosterHud::HandleList(int16_t result, int16_t owner, const std::vector<QelMerchantListItem>& wares,
                                   const std::string& busyName) {
  // A list has to come from the stall that was asked. A refusal is taken as the answer to whatever
  // request is pending.
  const auto asked = result == StallVisit::kListed ? _list.Take({.owner = owner}) : _list.Take();
  if (!asked) return;
  if (result == StallVisit::kListed && !wares.empty()) return ShowList(wares, asked->list);
  // A stall that is busy during a refresh leaves the window as it is, with the wares known so far.
  if (result == StallVisit::kBusy && asked->list == List::Refreshes) return;
  // Past this line the window is open and there is nothing left to show in it, so it closes
  // without a cancel to the server.
  if (result == StallVisit::kBusy || !IsOpen()) return QelMsgBus::System(StallVisit::RefusalText(result, busyName));
  QelMsgBus::System(StallVisit::kEmpty);
  Close(false);
}

void QelPazarGosterHud::ShowList(std::span<const QelMerchantListItem> wares, List list) {
  if (!Open()) return QelMsgBus::System("Merchant window missing.");
  // A refresh leaves the tip and the amount dialog alone, so that a change in the stall doesn't
  // interrupt the player. RequestBuy checks the ware again for that reason.
  if (list == List::Opens) {
    HideTip();
    HideConfirm();
  }
  // From here on RequestBuy accepts the wares as those of the stall being visited.
  _listedSid = _merchantSid;
  Remember(wares);
  const std::string owner = OwnerName();
  SetTitle(owner.empty() ? "Merchant" : owner);
  Paint();
}

void QelPazarGosterHud::HandleRegionUpdate(int16_t sid) {
  // Nothing is asked while an answer is pending. After a successful purchase HandleBuy asks for
  // the list itself.
  if (IsOpen() && sid == _merchantSid && !_purchase.Busy() && !_list.Busy()) RequestList(List::Refreshes);
}

void QelPazarGosterHud::HandleMerchantGone(int16_t sid) {
  if (sid != _merchantSid) return;
  if (IsOpen()) QelMsgBus::System(StallVisit::kGone);
  Close(false);
}

void QelPazarGosterHud::Close(bool sendCancel) {
  // This has to come before SetMerchant, which sets the id to 0 and would suppress the cancel.
  if (sendCancel && _merchantSid > 0) StallVisit::SendCancel();
  // Done even if the window never opened, so that a list still on its way can't open it
  // afterwards.
  SetMerchant(0);
  if (IsOpen()) CodeWindow::Close();
}

// ---- Fingers

void QelPazarGosterHud::OnTap(SlotCell& cell, PointerEvent& event) {
  if (cell.kind == kBag) return ShowBagTip(cell.index, event.pos);
  const QelMerchantListItem* ware = cell.kind == kWare ? Filled(cell.index) : nullptr;
  if (!ware) return HideTip();
  // The tip may outlast the window, so the window is tested when the action is tapped.
  ShowWareTip(*ware, "Price", event.pos, [window = Ref(*this), slot = cell.index] {
    if (window) window->AskToBuy(slot);
  });
}

std::shared_ptr<Texture> QelPazarGosterHud::IconOf(const SlotCell& cell) {
  const QelMerchantListItem* ware = cell.kind == kWare ? Filled(cell.index) : nullptr;
  return ware ? QelUiIcons::OfItem(ware->ItemId) : nullptr;
}

void QelPazarGosterHud::OnLift(SlotCell&) {
  HideTip();
  HideConfirm();
}

void QelPazarGosterHud::OnPut(SlotCell& from, SlotCell* to) {
  // Dropping a ware on another ware or on nothing at all buys nothing.
  if (to && to->kind != kWare) AskToBuy(from.index);
}

// ---- Buying

void QelPazarGosterHud::AskToBuy(int slot) {
  const QelMerchantListItem* ware = Filled(slot);
  if (!IsOpen() || !ware) return;
  // The item is remembered along with the slot, since a refresh may move the wares while the
  // dialog is open. If slot 3 held item 7 when asked and holds 9 when confirmed, RequestBuy
  // refuses.
  OpenConfirm(slot, ware->Count, [this, slot, itemId = ware->ItemId](int amount) {
    HideConfirm();
    RequestBuy(itemId, uint16_t(amount), uint8_t(slot));
  });
}

void QelPazarGosterHud::RequestBuy(uint32_t itemId, uint16_t count, uint8_t merchSlot) {
  LogInfo("[PazarGoster] RequestBuy item={} count={} slot={} open={} pending={} sid={}", itemId, count, merchSlot,
          IsOpen(), _purchase.Busy(), _merchantSid);
  auto* game = GameClient(Gate::Gameplay);
  if (!IsOpen() || !game) return;
  if (_purchase.Busy()) return QelMsgBus::System("Previous purchase is still pending.");
  // While another stall's list is awaited, the server would charge that stall's price.
  const QelMerchantListItem* ware = _listedSid == _merchantSid ? Filled(merchSlot) : nullptr;
  if (!ware || ware->ItemId != itemId) {
    QelMsgBus::System("That item is no longer listed.");
    // The list is asked for anew, so that the player sees what the stall holds now.
    return RequestOpen(_merchantSid);
  }
  const bool stacks = IsStack(itemId);
  // Items that don't stack are bought singly: a count of 5 becomes 1.
  const uint16_t amount = stacks ? count : 1;
  if (amount < 1 || amount > ware->Count)
    return QelMsgBus::System(fmt::format("Amount must be 1-{}.", Grouped(ware->Count)));
  if (!HasFunds(*ware, amount)) return;
  const auto bagSlot = BagOps::FirstSlotFor(QelExchangeState::Current().BagWithOffers(), itemId, stacks);
  if (!bagSlot) return QelMsgBus::System("Inventory full.");

  // Begun only after all checks have passed, since a purchase marked as pending blocks the next
  // one.
  _purchase.Begin({.itemId = itemId, .slot = merchSlot});
  LogInfo("[PazarGoster] → ItemBuy item={} count={} merchSlot={} invSlot={} price={} {}", itemId, amount, merchSlot,
          *bagSlot, ware->Price, ware->CurrencyLabel());
  game->SendMerchantItemBuy(itemId, amount, int8_t(merchSlot), int8_t(*bagSlot));
}

void QelPazarGosterHud::HandleBuy(const QelMerchantBuyResult& result) {
  // A success must name the item and slot that were asked for, whereas a failure ends whatever
  // purchase is pending.
  if (!(result.Ok() ? _purchase.Take({result.ItemId, result.MerchSlot}) : _purchase.Take())) return;
  if (!result.Ok()) return QelMsgBus::System(BuyFailText(result.Code));
  QelMsgBus::System("Item purchased.");
  // The new count is shown at once, ahead of the fresh list, but only if the slot still holds the
  // item that was bought.
  if (const auto* ware = Filled(result.MerchSlot); ware && ware->ItemId == result.ItemId)
    SetWareCount(result.MerchSlot, result.MerchLeft);
  Paint();
  StallVisit::RefreshInventory();
  RequestList(List::Refreshes);
}
