// Gold and items between the player and the inn's warehouse.
#include "items/service/item_service.h"
#include "kit/amount_text.h"
#include "model/chat/msg_bus.h"
#include "model/items/item_database.h"
#include "model/items/stack_rules.h"
#include "model/trade/exchange_state.h"
#include "model/units/player_state.h"
#include "net/game_client/game_client.h"
#include "net/session/net_session.h"
#include "ui/screens/inventory/countable_qty_popup.h"
#include "ui/screens/inventory/stored_stacks.h"
#include "ui/screens/inventory/warehouse_screen.h"

namespace {

constexpr uint8_t kGoldSlot = 255;  // the page and both positions of a transfer of gold
// OnMoveResult treats other values as a failure, and kStoredElsewhere too unless the transfer was
// a deposit.
constexpr uint8_t kAccepted = 1, kStoredElsewhere = 2;

QelPlayerState& Player() { return QelPlayerState::Current(); }
// At least 1, so an item whose quantity reads 0 still moves as a single piece and without the
// dialog.
int StackOf(const QelItemData& item) { return std::max(StackRules::StackQty(item), 1); }

bool IsCountable(uint32_t itemId) { return QelItemDatabase::Resolve(itemId).IsStackable(); }

// The item id 0 finds the first empty slot.
std::optional<int> FirstWith(std::span<const QelItemData> slots, uint32_t itemId) {
  const auto found = std::ranges::find(slots, itemId, &QelItemData::ItemId);
  return found == slots.end() ? std::nullopt : std::optional(int(found - slots.begin()));
}

// Both resolvers pass an empty answer through here, so the player has been told why and their
// callers can simply return.
std::optional<int> OrTell(std::optional<int> place, std::string_view refusal) {
  if (!place) QelMsgBus::System(refusal);
  return place;
}

std::optional<int> ResolveBagSlot(uint32_t itemId, int wanted) {
  const auto bag = QelExchangeState::Current().BagWithOffers();
  // An existing stack wins over the slot the player chose: with arrows in slot 3, more arrows
  // dropped on slot 10 go to 3. Anything else takes the wanted slot if it fits, or the first empty
  // one when no slot was named.
  if (const auto stack = FirstWith(bag, itemId); stack && IsCountable(itemId)) return stack;
  if (wanted < 0) return OrTell(FirstWith(bag, 0), "Inventory full");
  const bool fits = wanted < std::ssize(bag) && (bag[wanted].IsEmpty() || bag[wanted].ItemId == itemId);
  return OrTell(fits ? std::optional(wanted) : std::nullopt, "That slot is full");
}

}  // namespace

bool QelWarehouseScreen::TransferBusy() const {
  if (_pending.Busy()) QelMsgBus::System("Please wait.");
  return _pending.Busy();
}

// Without the dialog all of it goes.
void QelWarehouseScreen::AskAmount(std::string_view title, int most, std::function<void(int)> send) {
  auto* popup = EnsureQtyPopup();
  if (!popup) return send(most);
  // The answer may come when this screen is gone. The send functions hold a bare this, so they may
  // run only behind this check.
  popup->Show(title, most, [self = Ref(*this), send = std::move(send)](int amount) {
    if (self) send(amount);
  });
}

// ---- Gold

void QelWarehouseScreen::PromptDepositGold() {
  if (!IsVisible() || !GameClient(Gate::Gameplay)) return;
  const auto gold = int32_t(Player().Gold);
  if (gold < 1) return QelMsgBus::System("No gold to deposit");
  AskAmount("Deposit gold", gold, [this](int amount) { SendGold(PendingOp::DepositGold, amount); });
}

void QelWarehouseScreen::PromptWithdrawGold() {
  if (!IsVisible() || !GameClient(Gate::Gameplay)) return;
  const auto gold = int32_t(_innCoins);
  if (gold < 1) return QelMsgBus::System("No warehouse gold");
  AskAmount("Withdraw gold", gold, [this](int amount) { SendGold(PendingOp::WithdrawGold, amount); });
}

void QelWarehouseScreen::SendGold(PendingOp op, int amount) {
  const int64_t there = op == PendingOp::DepositGold ? Player().Gold : _innCoins;
  // The balance may have shrunk while the dialog was open. If 500 were asked for and 300 are left,
  // 300 go; with nothing left, nothing is sent.
  const int count = int(std::min<int64_t>(amount, there));
  if (count > 0) Send({.op = op, .item = {.ItemId = kCoinsItemId}, .count = count});
}

// ---- Items

void QelWarehouseScreen::DepositBagSlot(int bagIndex, int cell) {
  if (const QelItemData* item = SlotRef{SlotRef::Bag, bagIndex}.Item()) TryDepositFromBag(bagIndex, *item, cell);
}

bool QelWarehouseScreen::TryDepositFromBag(int bagIndex, const QelItemData& item, int wanted) {
  if (QelItemService::BlocksMadClassChange() || !IsVisible() || item.IsEmpty() || !GameClient(Gate::Gameplay))
    return false;
  // The cell is looked for before the dialog, so that a full warehouse is reported before the
  // player types an amount.
  const auto cell = TransferBusy() ? std::nullopt : ResolveDepositCell(item.ItemId, wanted);
  // Still true, because the player has already been told that a transfer is waiting or that there
  // is no room. Only the first test gives false.
  if (!cell) return true;
  // The cell found here is no more than a wish by the time the amount is known, since
  // SendDepositItem resolves it again. The item is copied because the dialog may outlast the
  // reference.
  const auto send = [this, bagIndex, item, cell = *cell](int count) { SendDepositItem(bagIndex, item, cell, count); };
  if (const int stack = StackOf(item); stack > 1)
    AskAmount(fmt::format("Store x{}", Grouped(stack)), stack, send);
  else
    send(1);
  return true;
}

// What stacks has one cell in the whole warehouse, and the player doesn't choose it.
std::optional<int> QelWarehouseScreen::ResolveDepositCell(uint32_t itemId, int wanted) const {
  // An occupied cell, one out of range and kAnywhere all fall through to the first empty cell.
  // With cells 0 to 2 and 5 taken, a sword dropped on 5 goes to 3.
  if (IsCountable(itemId)) {
    if (const auto stack = FirstWith(_items, itemId)) return stack;
  } else if (wanted >= 0 && wanted < std::ssize(_items) && _items[wanted].IsEmpty()) {
    return wanted;
  }
  return OrTell(FirstWith(_items, 0), "Warehouse full");
}

// The cells may have changed while the player was typing.
void QelWarehouseScreen::SendDepositItem(int bagIndex, const QelItemData& item, int wanted, int count) {
  // Another transfer may have begun since the dialog opened.
  if (TransferBusy()) return;
  if (const auto cell = ResolveDepositCell(item.ItemId, wanted))
    Send({.op = PendingOp::Deposit, .item = item, .bagIndex = bagIndex, .cell = *cell, .count = count});
}

void QelWarehouseScreen::WithdrawSlot(int cell, int wanted) {
  if (!IsVisible() || !GameClient(Gate::Gameplay) || TransferBusy()) return;
  if (cell < 0 || cell >= std::ssize(_items) || _items[cell].IsEmpty()) return;
  // A copy, because new contents can overwrite the cell while the dialog is open. The request then
  // still names the item the player saw.
  const QelItemData item = _items[cell];
  // Settled before the dialog, so a bag without room is reported before an amount is typed.
  const auto bagIndex = ResolveBagSlot(item.ItemId, wanted);
  if (!bagIndex) return;
  const auto send = [this, item, cell, bagIndex = *bagIndex](int count) {
    if (!QelItemService::BlocksMadClassChange())
      Send({.op = PendingOp::Withdraw, .item = item, .bagIndex = bagIndex, .cell = cell, .count = count});
  };
  if (const int stack = StackOf(item); stack > 1)
    AskAmount(fmt::format("Take x{}", Grouped(stack)), stack, send);
  else
    send(1);
}

// ---- The request and its result

void QelWarehouseScreen::Send(const Transfer& transfer) {
  auto* game = GameClient(Gate::Gameplay);
  // Every transfer passes here, and some come from a dialog that stood open for a while. The
  // connection and the waiting transfer are therefore checked once more.
  if (!game || TransferBusy()) return;
  if (_npcSid > 0) game->SendTargetHp(_npcSid, true);
  // Begins before the request goes out, so that its result finds a transfer to take.
  _pending.Begin(transfer);
  const bool gold = transfer.op == PendingOp::DepositGold || transfer.op == PendingOp::WithdrawGold;
  // Cell 53 travels as page 2 and position 5. Gold has no place, so all three bytes carry
  // kGoldSlot.
  const uint8_t page = gold ? kGoldSlot : transfer.cell / SlotsPerPage;
  const uint8_t onPage = gold ? kGoldSlot : transfer.cell % SlotsPerPage;
  const uint8_t inBag = gold ? kGoldSlot : transfer.bagIndex;
  // The source stands before the target: a deposit names the bag slot first, a withdrawal the
  // cell.
  if (transfer.op == PendingOp::Deposit || transfer.op == PendingOp::DepositGold)
    game->SendWarehouseInput(_npcSid, transfer.item.ItemId, page, inBag, onPage, transfer.count);
  else
    game->SendWarehouseOutput(_npcSid, transfer.item.ItemId, page, onPage, inBag, transfer.count);
  // Makes a waiting deposit appear in its cell at once.
  Refresh();
}

void QelWarehouseScreen::OnMoveResult(uint8_t result) {
  // Taken before the result is judged, so a refusal ends the wait as well. A result that nothing
  // waits for is ignored.
  const auto transfer = _pending.Take();
  if (!transfer) return;
  if (result == kAccepted)
    Apply(*transfer);
  else if (result == kStoredElsewhere && transfer->op == PendingOp::Deposit)
    QelMsgBus::System("That item is already stored in another warehouse slot.");
  else
    QelMsgBus::System("Warehouse move failed");
  // After a refusal this removes the deposit that was shown in advance.
  Refresh();
}

void QelWarehouseScreen::Apply(const Transfer& transfer) {
  QelPlayerState& player = Player();
  const auto amount = uint32_t(transfer.count);
  if (transfer.op == PendingOp::DepositGold) {
    _innCoins += amount;
    if (player.Gold >= amount) player.ApplyGold(player.Gold - amount);
  } else if (transfer.op == PendingOp::WithdrawGold) {
    // The balance is unsigned: 30 less 50 would wrap to 4294967276. One that is too small stays as
    // it is.
    if (_innCoins >= amount) _innCoins -= amount;
    player.ApplyGold(player.Gold + amount);
  } else if (QelItemData* inBag = SlotRef{SlotRef::Bag, transfer.bagIndex}.Slot()) {
    QelItemData& stored = _items[transfer.cell];
    if (transfer.op == PendingOp::Deposit)
      StoredStacks::Move(*inBag, stored, transfer.item.ItemId, transfer.count);
    else
      StoredStacks::Move(stored, *inBag, transfer.item.ItemId, transfer.count);
    // The bag slot was written through a plain pointer, so its listeners, this window among them,
    // have to be told here.
    player.Changed();
  }
}
