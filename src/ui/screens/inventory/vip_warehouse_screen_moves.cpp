// Items between the bag and the premium warehouse, and within each of them.
#include "items/tooltip/item_tooltip_ui.h"
#include "kit/amount_text.h"
#include "model/chat/msg_bus.h"
#include "model/items/bag_ops.h"
#include "model/items/stack_rules.h"
#include "model/trade/exchange_state.h"
#include "model/units/player_state.h"
#include "net/game_client/game_client.h"
#include "net/session/net_session.h"
#include "ui/core/ui_icons.h"
#include "ui/screens/inventory/countable_qty_popup.h"
#include "ui/screens/inventory/inv_slot_view.h"
#include "ui/screens/inventory/stored_stacks.h"
#include "ui/screens/inventory/vip_warehouse_screen.h"

namespace {

// Bounds both the amount asked for and the stack left after a move. It fits the 16-bit count that
// Send puts in the packet.
constexpr int kLargestStack = 9999;
constexpr int kTipOrder = 8500, kGhostOrder = 8550, kPopupOrder = 8600;  // all above the window
constexpr double kAfterLiftSeconds = 0.35, kAfterDragSeconds = 0.25;

}  // namespace

// A view of the live cells, not a copy: what ApplyMoveAck writes through it lands in _items or in
// the player's bag.
std::span<QelItemData> QelVipWarehouseScreen::Side(int kind) {
  if (kind == kWare) return _items;
  return QelPlayerState::Current().Inventory;
}

// ---- Gestures

void QelVipWarehouseScreen::OnTap(SlotCell& slot, PointerEvent&) {
  // The timer started by OnLift and OnDragOver keeps the end of a drag from counting as a tap.
  if (_ignoreClicks.Running() || !GameClient(Gate::Gameplay) || ItemIn(slot).IsEmpty()) return;
  ShowTip(ItemIn(slot));
  MoveAcross(slot, slot.kind == kBag ? BagOps::FirstSlotFor(_items, 0, false)
                                     : BagOps::FirstSlotFor(QelExchangeState::Current().BagWithOffers(), 0, false));
}

void QelVipWarehouseScreen::ShowTip(const QelItemData& item) {
  QelInvSlotView::ShowTip(item, _panel.node().rect);
  if (auto* tooltip = QelItemTooltipUi::Instance()) tooltip->node().Need<Canvas>().order = kTipOrder;
}

std::shared_ptr<Texture> QelVipWarehouseScreen::IconOf(const SlotCell& slot) {
  // No icon while a move awaits its answer, while another slot is lifted, or for an empty cell.
  if (_move.Busy() || _dragSlot || ItemIn(slot).IsEmpty()) return nullptr;
  return QelUiIcons::OfItem(ItemIn(slot).ItemId);
}

SlotHost::GhostLook QelVipWarehouseScreen::Ghost() const { return {.size = 48, .order = kGhostOrder}; }

void QelVipWarehouseScreen::OnLift(SlotCell& slot) {
  _dragSlot = slot;
  // Remembered so that OnPut can tell whether the cell still holds what was lifted.
  _dragItemId = ItemIn(slot).ItemId;
  _ignoreClicks.Start(kAfterLiftSeconds);
  QelItemTooltipUi::HideAny();
  Refresh();
}

// The request goes to the slot under the finger, free or taken: the server decides.
void QelVipWarehouseScreen::OnPut(SlotCell& from, SlotCell* to) {
  const uint32_t itemId = ItemIn(from).ItemId;
  // The bag or the storage can change during the drag. If the cell is now empty or holds another
  // item, the drop is ignored.
  if (!to || itemId == 0 || itemId != _dragItemId) return;
  if (to->kind != from.kind) return MoveAcross(from, to->index);
  const Sub op = from.kind == kBag ? Sub::InvenToInven : Sub::StorageToStorage;
  // Within one side the count stays 0 and no amount is asked, since ApplyMoveAck swaps whole
  // cells.
  Send({.op = op, .from = from.index, .to = to->index, .itemId = itemId});
}

void QelVipWarehouseScreen::OnDragOver() {
  _dragSlot = nullptr;
  _ignoreClicks.Start(kAfterDragSeconds);
  Refresh();
}

// ---- The request and its answer

// There is no destination when the other side is full.
void QelVipWarehouseScreen::MoveAcross(const SlotCell& from, std::optional<int> to) {
  const QelItemData& item = ItemIn(from);
  const bool storing = from.kind == kBag;
  // Storing this key offers to break it instead. The check comes before the one for a free slot,
  // so a full warehouse does not block it.
  if (storing && item.ItemId == QelVipKeys::Vault30Day) return PromptBreakKey(from.index, item.ItemId);
  if (!to) return QelMsgBus::System(storing ? "VIP warehouse is full." : "Inventory full.");
  const Sub op = storing ? Sub::InvenToStorage : Sub::StorageToInven;
  AskMoveCount(storing ? "Store" : "Take", item, {.op = op, .from = from.index, .to = *to, .itemId = item.ItemId});
}

void QelVipWarehouseScreen::AskMoveCount(std::string_view title, const QelItemData& item, Move move) {
  // A quantity of 0 becomes 1, and 20000 becomes 9999.
  move.count = std::clamp(StackRules::StackQty(item), 1, kLargestStack);
  auto* popup = QelCountableQtyPopup::Instance();
  // A single item needs no question, and without a usable popup the whole clamped stack goes at
  // once.
  if (move.count == 1 || !popup || !popup->node().Active()) return Send(move);
  popup->Show(fmt::format("{} x{}", title, Grouped(move.count)), move.count,
              [self = Ref(*this), move](int amount) mutable {
                move.count = amount;
                if (self) self->Send(move);
              });
  popup->SetSortOrder(kPopupOrder);
}

void QelVipWarehouseScreen::Send(const Move& move) {
  constexpr uint8_t kOnlyPage = 0;
  auto* game = GameClient(Gate::Gameplay);
  // One move at a time: a second one is dropped, not queued, because the answer is matched against
  // the single remembered move.
  if (!game || _move.Busy()) return;
  _move.Begin(move);
  game->SendVipMove(move.op, _npcSid, move.itemId, kOnlyPage, uint8_t(move.from), uint8_t(move.to),
                    uint16_t(move.count));
}

void QelVipWarehouseScreen::ApplyMoveAck(const QelVipWarehousePacket& packet) {
  // The cells to change come from the remembered move; the packet supplies only the opcode and the
  // result. Take comes first, so a refusal or a different opcode also ends the wait.
  const auto move = _move.Take();
  if (!move || move->op != packet.Opcode) return;
  if (!packet.Ok()) return QelMsgBus::System("VIP warehouse move failed.");
  // Storing gives fromBag true and toBag false. When both are equal, the move stayed within one
  // side.
  const bool fromBag = move->op == Sub::InvenToStorage || move->op == Sub::InvenToInven;
  const bool toBag = move->op == Sub::StorageToInven || move->op == Sub::InvenToInven;
  QelItemData& from = Side(fromBag ? kBag : kWare)[move->from];
  QelItemData& to = Side(toBag ? kBag : kWare)[move->to];
  // If the source no longer holds the item, neither branch runs and the cells stay as they are.
  if (from.ItemId == move->itemId && fromBag == toBag) {
    std::swap(from, to);
  } else if (from.ItemId == move->itemId) {
    const int there = StackRules::StackQty(from);
    // With 12 left of the 20 asked for, 12 move. A quantity below 1 is not used as a limit, so the
    // full count applies.
    StoredStacks::Move(from, to, move->itemId, there < 1 ? move->count : std::min(move->count, there), kLargestStack);
  }
  // A move within the storage touches no player state, so it has to repaint the window itself.
  if (fromBag || toBag)
    QelPlayerState::Current().Changed();  // which repaints the window
  else
    Refresh();
}
