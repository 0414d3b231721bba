/*
 * Shows what another player's stall wants to buy and sells to it from the bag. RequestOpen opens
 * the window at once and asks for the list; HandleList accepts it for the stall in _sid and lets
 * drops count. A drop on a wanted slot goes through OnPut to a confirmation box and on to Sell.
 * HandleSell ends the sale that _sale keeps in flight and, after a success, asks for the list
 * again.
 */
#include "ui/screens/market/buying_view_hud.h"

#include "kit/amount_text.h"
#include "model/chat/msg_bus.h"
#include "model/trade/merchant_registry.h"
#include "model/units/player_state.h"
#include "net/game_client/game_client.h"
#include "net/records/merchant_records.h"
#include "net/session/net_session.h"
#include "ui/core/ui_icons.h"
#include "ui/screens/market/stall_visit.h"
#include "world/avatar/remote/other_player.h"
#include "world/units/user_world.h"

namespace {

constexpr const char* kNotWanted = "That slot is not buying this item.";

// Either sign is enough: a Premium entry in the registry, or a body in the world with the merchant
// user type. It only decides the window title.
bool IsOffline(int16_t sid) {
  constexpr uint8_t kMerchantUserType = 1;
  if (const auto* stall = QelMerchantRegistry::TryGet(sid); stall && stall->Premium) return true;
  const QelOtherPlayer* body = QelUserWorld::Instance() ? QelUserWorld::Instance()->TryGet(sid) : nullptr;
  return body && body->UserType == kMerchantUserType;
}

const QelItemData& InBag(int slot) { return QelPlayerState::Current().Inventory[slot]; }

}  // namespace

void QelBuyingViewHud::ApplyVisualScale() {
  if (auto* window = Instance()) window->ApplyScale();
}

void QelBuyingViewHud::Created() {
  GameEvents().OnBuyingMerchantList.Set(*this, &QelBuyingViewHud::HandleList);
  GameEvents().OnBuyingMerchantSellResult.Set(*this, &QelBuyingViewHud::HandleSell);
}

void QelBuyingViewHud::Build(Panel window) {
  constexpr float kReachBelow = 16;  // a drop this far below a slot still counts
  BuildStall(window, {.slotPrefix = "w", .title = At(36, 10, 300, 22), .verb = "Sell"});
  for (int i = 0; i < int(StallVisit::kSlots); ++i) {
    // Finds the nodes w0, w1 and so on by the prefix given to BuildStall, which must therefore run
    // first.
    const UiRect& slot = *window.node().Child(fmt::format("w{}", i))->rect;
    AddDropArea("Below", {.pos = slot.Pos(), .size = slot.Size() + Vec2(0, kReachBelow)}, i);
  }
}

// ---- Opening and closing

void QelBuyingViewHud::RequestOpen(int16_t sid) {
  QelGameClient* game = StallVisit::Begin(sid);
  if (!game || !Open()) return;
  _sid = sid;
  // Drops are refused until the new list arrives, and a sale still open at the stall before is
  // given up.
  _listed = false;
  _sale.Drop();
  HideConfirm();
  SetTitle(IsOffline(sid) ? "Buying Slave Merchant" : "Buying Merchant");
  Paint();
  game->SendBuyingMerchantItemList(sid);
}

void QelBuyingViewHud::HandleList(int16_t sid, const std::vector<QelMerchantListItem>& wanted) {
  // A negative sid passes the stall check and ends the visit like an empty list does. A list from
  // another stall is ignored, such as 12 while _sid is 15.
  if (!IsOpen() || (sid >= 0 && sid != _sid)) return;
  if (sid < 0 || wanted.empty()) {
    QelMsgBus::System(StallVisit::kEmpty);
    return Close(false);
  }
  _listed = true;
  Remember(wanted);
  Paint();
}

void QelBuyingViewHud::HandleMerchantGone(int16_t sid) {
  if (!IsOpen() || sid != _sid) return;
  QelMsgBus::System(StallVisit::kGone);
  Close(false);
}

void QelBuyingViewHud::Close(bool tellServer) {
  _sid = 0;
  _sale.Drop();
  if (tellServer) StallVisit::SendCancel();
  if (IsOpen()) CodeWindow::Close();
}

// ---- Fingers

void QelBuyingViewHud::OnTap(SlotCell& cell, PointerEvent& event) {
  if (cell.kind == kBag) return ShowBagTip(cell.index, event.pos);
  const QelMerchantListItem* wanted = cell.kind == kWare ? Filled(cell.index) : nullptr;
  if (!wanted) return HideTip();
  ShowWareTip(*wanted, "Buying Price", event.pos);
}

std::shared_ptr<Texture> QelBuyingViewHud::IconOf(const SlotCell& cell) {
  // Only filled bag cells get an icon here; OnPut reads from.index as a bag slot.
  return cell.kind == kBag && !InBag(cell.index).IsEmpty() ? QelUiIcons::OfItem(InBag(cell.index).ItemId) : nullptr;
}

void QelBuyingViewHud::OnPut(SlotCell& from, SlotCell* to) {
  const QelMerchantListItem* wanted = to && to->kind != kBag ? Filled(to->index) : nullptr;
  const QelItemData& item = InBag(from.index);
  if (_sale.Busy() || !_listed || !wanted || item.IsEmpty()) return;
  if (item.ItemId != wanted->ItemId) return QelMsgBus::System(kNotWanted);
  // Offers at most what the stall wants: 30 in the bag against 12 wanted gives 12, and 5 gives 5.
  // The offer is captured by value, since a new list may replace the one behind wanted while the
  // box is open.
  OpenConfirm(to->index, std::clamp<int>(item.Count, 1, wanted->Count),
              [this, bagSlot = from.index, slot = to->index, shown = *wanted](int count) {
                Sell(bagSlot, slot, shown, count);
              });
}

// ---- Selling

// The request names only slots, so both must still hold what the box has shown.
void QelBuyingViewHud::Sell(int bagSlot, int wantedSlot, const QelMerchantListItem& shown, int count) {
  if (_sale.Busy()) return;
  auto* game = GameClient(Gate::Gameplay);
  if (!game) return QelMsgBus::System("Not connected.");
  const QelMerchantListItem* wanted = Filled(wantedSlot);
  if (!wanted || !SameOffer(*wanted, shown) || InBag(bagSlot).ItemId != shown.ItemId) {
    HideConfirm();
    PaintBag();
    return QelMsgBus::System(kNotWanted);
  }
  _sale.Begin();
  game->SendBuyingMerchantSell(int8_t(bagSlot), int8_t(wantedSlot), count);
}

void QelBuyingViewHud::HandleSell(uint8_t result) {
  constexpr uint8_t kSold = 1;
  // An answer that no sale awaits is ignored. Close and RequestOpen drop the sale, so one taken
  // here still belongs to the stall in _sid.
  if (!_sale.Take()) return;
  HideConfirm();
  if (result != kSold) return QelMsgBus::System(fmt::format("Sale failed ({}).", result));
  QelMsgBus::System("Item sold.");
  PaintBag();
  if (auto* game = GameClient(Gate::Gameplay)) game->SendBuyingMerchantItemList(_sid);
}
