/*
 * Carries out the player's side of a trade: asking a partner, answering an invitation, offering
 * items or gold, and closing up. The actions look at the connection and at the phase of the shared
 * QelExchangeState, then send a packet and move that state on. A request goes out at once or,
 * while the end of an earlier trade is still awaited, from GoOn in a later frame. Offers from the
 * bag and of gold go one at a time, held back by PendingAdd.
 */
#include "ui/screens/trade/exchange_actions.h"

#include "items/service/item_service.h"
#include "kit/amount_text.h"
#include "model/chat/msg_bus.h"
#include "model/trade/exchange_state.h"
#include "model/units/targetable.h"
#include "net/game_client/game_client.h"
#include "net/session/net_session.h"
#include "ui/core/root/game_ui.h"
#include "ui/screens/inventory/countable_qty_popup.h"
#include "ui/screens/trade/bag_pick.h"
#include "world/npc/npc_world.h"

namespace QelExchangeActions {
namespace {

QelExchangeState& Trade() { return QelExchangeState::Current(); }

bool MayOffer() { return IsOfferOpen() && !Trade().PendingAdd.Busy(); }

void Offer(const BagPick& pick, int wanted) {
  // The popup may be answered long after the pick, so both the slot and the trade are checked
  // again. If 5 are wanted and the same item now counts 3, then 3 are offered.
  const int count = pick.Available(wanted);
  if (count > 0 && MayOffer()) SendOffer(uint8_t(pick.slot), pick.itemId, count);
}

void AskPartner() {
  auto* game = GameClient(Gate::Gameplay);
  if (!game || Trade().Ending.Awaited()) return;
  game->SendExchangeReq(Trade().PartnerSid);
  Trade().MarkAsked();
}

}  // namespace

void RequestTargetOrSelected() {
  if (!GameClient(Gate::Gameplay)) return;
  const auto target = QelTargetable::Current;
  if (!target || !target->IsPlayer || target->IsDead || target->ServerId < 1)
    return QelMsgBus::System("Target a player to trade.");
  if (target->ServerId == QelPlayerState::Current().SocketId) return;
  if (QelNpcWorld::Ensure().TryGet(target->ServerId))
    return QelMsgBus::System("Cannot trade with NPCs here — use Trade on a player.");
  if (Trade().IsActive()) return QelMsgBus::System("Already in a trade.");
  Trade().BeginOutgoing(target->ServerId, target->DisplayName);
  AskPartner();
  QelMsgBus::System("Trade request sent to " + target->DisplayName + ".");
  if (auto* ui = QelGameUi::Instance()) ui->ShowExchangeWaiting();
}

void Withdraw() {
  auto* game = GameClient(Gate::Gameplay);
  // In Asking no request has gone out yet, so there is nothing to cancel at the server and
  // clearing is enough.
  if (game && Trade().Phase == QelExchangePhase::WaitingReply) game->SendExchangeCancel();
  Trade().Clear();
}

void GoOn() {
  if (Trade().Phase == QelExchangePhase::IncomingInvite) Trade().NamePartner();
  if (Trade().Phase == QelExchangePhase::Asking) return AskPartner();
  const bool unanswered = Trade().Ending.Peek() && !Trade().Ending.Awaited();
  if (Trade().Phase != QelExchangePhase::Trading || !unanswered) return;
  // The offered goods go back to the player first, while the trade still lists them; Clear comes
  // after.
  Trade().RestoreMineToPlayer();
  Trade().Clear();
  if (auto* ui = QelGameUi::Instance()) ui->OnExchangeStateChanged();
  QelMsgBus::System("Trade cancelled.");
}

// A request may have been withdrawn while it was shown.
void AnswerInvite(bool accept) {
  auto* game = GameClient(Gate::Gameplay);
  if (!game || Trade().Phase != QelExchangePhase::IncomingInvite) return;
  game->SendExchangeAgree(accept);
  accept ? Trade().EnterTrading() : Trade().Clear();
  if (auto* ui = QelGameUi::Instance()) accept ? ui->ShowExchangePanel() : ui->HideExchange();
}

bool IsOfferOpen() { return Trade().Phase == QelExchangePhase::Trading && !Trade().IDecided; }

bool TryOfferFromBag(int bagIndex, const QelItemData& item) {
  if (QelItemService::BlocksMadClassChange() || !GameClient(Gate::Gameplay) || item.IsEmpty()) return false;
  if (!IsOfferOpen()) return false;
  // The click counts as handled, though nothing new is offered until the last offer is answered.
  if (Trade().PendingAdd.Busy()) return true;
  const BagPick pick = BagPick::Of(bagIndex);
  if (auto* popup = QelCountableQtyPopup::Instance(); popup && pick.count >= 2)
    popup->Show(fmt::format("Trade x{}", Grouped(pick.count)), pick.count, [pick](int count) { Offer(pick, count); });
  else
    Offer(pick, pick.count);
  return true;
}

void OfferGold(uint32_t amount) {
  if (amount == 0 || !GameClient(Gate::Gameplay)) return;
  if (QelPlayerState::Current().Gold < amount) return QelMsgBus::System("Not enough coins.");
  if (MayOffer()) SendOffer(QelExchangeOffer::GoldPos, QelExchangeOffer::GoldItemId, amount);
}

// Looks at the connection alone; the callers here have asked MayOffer first. The offer is noted as
// pending before it is sent, which makes MayOffer refuse the next one.
void SendOffer(uint8_t bagPos, uint32_t itemId, uint32_t count) {
  auto* game = GameClient(Gate::Gameplay);
  if (!game) return;
  Trade().PendingAdd.Begin({.BagPos = bagPos, .ItemId = itemId, .Count = count, .Item = {.ItemId = itemId}});
  game->SendExchangeAdd(bagPos, itemId, count);
}

}  // namespace QelExchangeActions
