// What taps, clicks and drags on the inventory's cells mean. They all come as pointer events, so a gesture is seen
// once.
#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "items/tooltip/item_tooltip_ui.h"
#include "kit/amount_text.h"
#include "model/chat/msg_bus.h"
#include "model/items/item_label.h"
#include "model/items/stack_rules.h"
#include "ui/core/kit/optional_element.h"
#include "ui/screens/autohunt/genie_hud.h"
#include "ui/screens/craft/item_combination_hud.h"
#include "ui/screens/craft/item_crash_hud.h"
#include "ui/screens/hotkeys/hotkey_hud.h"
#include "ui/screens/inventory/inventory_screen.h"
#include "ui/screens/inventory/inventory_slots.h"
#include "ui/screens/own_stall/merchant_screen.h"
#include "ui/screens/shop/npc_inventory_bridge.h"
#include "ui/screens/shop/repair_menu_screen.h"
#include "ui/screens/shop/transaction_screen.h"
#include "ui/screens/status/change_screen.h"
#include "ui/screens/store/package_exchange_screen.h"

using enum SlotRef::Container;

namespace {

// Measured from the press point, and it must be exceeded: 18 pixels are still a tap, 19 lift the
// item. The cells switch off the engine's own threshold, so this one alone decides.
constexpr float kDragSlop = 18;  // pixels
// Between the presses of two taps, not their releases.
constexpr double kDoubleClickSeconds = 0.75;
constexpr float kGhostSize = 56;
constexpr Color kLiftedIcon = kWhite.WithAlpha(0.35f);
// Shown and hidden together. The second one also gets the question as its text.
constexpr std::string_view kDestroyPrompt[] = {"img_Destroy", "string_Destroy", "btn_Destroy_ok", "btn_Destroy_cancel"};

struct Move {
  SlotRef::Container from;
  SlotRef::Container to;
  bool (*request)(int from, int to);
};
// A pair without a row is refused: Costume to MagicBag has none, so such an item has to go through
// the bag first.
constexpr Move kMoves[] = {
    {MagicBag, MagicBag, QelItemService::TryMoveMbagToMbag}, {MagicBag, Bag, QelItemService::TryMoveMbagToBag},
    {Costume, Bag, QelItemService::TryMoveCospToBag},        {Bag, MagicBag, QelItemService::TryMoveBagToMbag},
    {Bag, Costume, QelItemService::TryMoveBagToCosp},        {Bag, Bag, QelItemService::TryMoveBag},
    {Bag, Equipped, QelItemService::TryMoveBagToEquip},  // which knows the place of the familiar's loot item
    {Equipped, Bag, QelItemService::TryMoveEquipToBag},      {Equipped, Equipped, QelItemService::TryMoveEquipToEquip},
};

// False means either that no row fits, which the player is told here, or that the request itself
// was turned down.
bool TryMove(SlotRef from, SlotRef to) {
  for (const Move& move : kMoves)
    if (move.from == from.container && move.to == to.container) return move.request(from.index, to.index);
  QelMsgBus::System("That item doesn't belong there.");
  return false;
}

// The right button's shortcut. Whatever is worn goes back to the bag; only an item in the bag, the
// default case, is used.
void UseOrTakeOff(SlotRef slot) {
  switch (slot.container) {
    case MagicBag: QelItemService::TryUnequipMbagToBag(slot.index); break;
    case Costume: QelItemService::TryUnequipCospToBag(slot.index); break;
    case Equipped: QelItemService::TryUnequipToBag(slot.index); break;
    default: QelItemService::TryUseBag(slot.index);
  }
}

// ---- Other windows

bool TryRepair(SlotRef slot, const QelItemData& item) {
  // Each false here lets the caller go on to its next choice, such as selling or using the item.
  if (slot.container != Equipped && slot.container != Bag) return false;
  auto* shop = QelTransactionScreen::Instance();
  if (!shop || !shop->IsRepairMode()) return false;
  if (slot.container == Equipped)
    shop->TryRepairFromEquip(slot.index, item);
  else
    shop->TryRepairFromBag(slot.index, item);
  // True even if the smith turns the item down: in repair mode the click belongs to the smith, and
  // must not go on to use or sell the item.
  return true;
}

// An open stall is asked before the NPC's window. If it doesn't take the item, the bridge still
// gets its chance.
bool TryOffer(int bagIndex, const QelItemData& item) {
  if (auto* stall = QelMerchantScreen::Instance(); stall && stall->IsSeen() && stall->TryAddFromBag(bagIndex))
    return true;
  return QelNpcInventoryBridge::TryHandleBagClick(bagIndex, item);
}

// The windows are asked in turn and the first that accepts ends the search. Worn items skip the
// hotkeys and the genie, and only bag items can go to the two crafting windows. A drop that nobody
// takes changes nothing.
void DropOnOtherWindow(SlotRef from, const QelItemData& item, Vec2 point) {
  if (from.container != Equipped) {
    if (auto* bar = QelHotkeyHud::Instance(); bar && bar->TryDropItemAt(point, item)) return;
    if (auto* genie = QelGenieHud::Instance(); genie && genie->TryDropItemAt(point, item.ItemId)) return;
  }
  if (from.container == Bag) {
    if (auto* mix = QelItemCombinationHud::Instance(); mix && mix->TryDropFromInventory(point, from.index)) return;
    if (auto* crash = QelItemCrashHud::Instance(); crash && crash->TryDropFromInventory(point, from.index)) return;
  }
  auto* shop = QelTransactionScreen::Instance();
  // Repair comes before the sale, so that in repair mode a bag item dropped on the shop is mended
  // instead of sold.
  if (!shop || !shop->ContainsScreenPoint(point) || TryRepair(from, item)) return;
  if (from.container == Bag) shop->TrySellFromBag(from.index, item);
}

bool OpensWindow(uint32_t itemId) {
  return QelChangeScreen::IsNationTransferItem(itemId) || QelChangeScreen::IsGenderChangeItem(itemId) ||
         QelPackageExchangeScreen::IsStorePackageItem(itemId);
}

}  // namespace

// ---- Taps and clicks

// Any press closes the tooltip, long before the tap is known.
void QelInventoryScreen::OnSlotPress(const InventorySlotView& view) {
  // Noted at the press, because by the click the tooltip is gone and ShowSlotTooltip couldn't tell
  // that this tap was meant to close it.
  const auto* tooltip = QelItemTooltipUi::Instance();
  _pressedTipSlot = tooltip && tooltip->IsOpen() && _tipSlot == view.slot;
}

void QelInventoryScreen::OnSlotClick(const InventorySlotView& view, const PointerEvent& event) {
  // A press that has become a drag isn't a tap as well.
  if (_drag.source) return;
  if (event.button == PointerButton::Right) return UseOrTakeOff(view.slot);
  if (event.button != PointerButton::Left) return;
  if (view.Item.IsEmpty()) {
    // The choice is cleared before the move is tried, so a refused move also ends it. With bag
    // slot 5 chosen, a tap on an empty cell asks for 5 to go there, and the next tap on an empty
    // cell does nothing.
    if (_selectedBag >= 0) TryMove({Bag, std::exchange(_selectedBag, -1)}, view.slot);
    return;
  }
  const auto* prompt = QelRepairMenuScreen::Instance();
  // A tap on the repair question mustn't reach the cell beneath it.
  if (prompt && prompt->BlocksScreen(event.pos)) return;
  // The order matters: an open shop or stall gets the item before a second tap can use it, and the
  // tooltip is what remains for a first tap.
  if (!HandOver(view) && !UseOnSecondTap(view, event.pressedAt)) ShowSlotTooltip(view);
}

// To the smith, or to a window that trades or stores.
bool QelInventoryScreen::HandOver(const InventorySlotView& view) {
  const QelItemData item = view.Item;
  if (!TryRepair(view.slot, item) && !(view.slot.container == Bag && TryOffer(view.slot.index, item))) return false;
  _selectedBag = -1;
  Repaint();
  return true;
}

// What can be worn is put on, the rest is used. An item that opens a window stays chosen by the first tap, so the
// second may take its time, or may show an empty slot where the item shall go.
bool QelInventoryScreen::UseOnSecondTap(const InventorySlotView& view, double at) {
  // Items in other containers aren't used by tapping; they go on to the tooltip.
  if (view.slot.container != Bag) return false;
  const auto [index, itemId] = std::pair(view.slot.index, view.Item.ItemId);
  const bool opens = itemId == QelItemService::PersonalCapeVoucherId || OpensWindow(itemId);
  // This tap replaces the remembered one whatever follows, so each tap is compared with the one
  // just before it.
  const auto [lastIndex, lastItem, lastTime] = std::exchange(_lastTap, {index, itemId, at});
  // Presses at 10.0 and 10.5 on the same item make a pair. With the second at 10.9 they don't, but
  // that one can begin a new pair. The item's id is compared too, as the slot may have been
  // refilled between the taps.
  const bool soon = lastIndex == index && lastItem == itemId && at - lastTime < kDoubleClickSeconds;
  // For an item that opens a window, being chosen is enough, however long ago the first tap was.
  // Tapping any other bag item once drops the choice.
  if (!soon && !(opens && _selectedBag == index)) {
    _selectedBag = opens ? index : -1;
    return false;
  }
  // Forgotten, so that a third quick tap starts a new pair instead of using the item again.
  _lastTap = {};
  // After a refusal the item stays chosen, and the caller shows its tooltip instead.
  if (!QelItemService::TryUseBag(index)) return false;
  _selectedBag = -1;
  QelItemTooltipUi::HideAny();
  return true;
}

void QelInventoryScreen::ShowSlotTooltip(const InventorySlotView& view) {
  auto& tooltip = QelItemTooltipUi::Ensure(ActiveRoot());
  // A pinned tooltip stays as it is, whatever is tapped.
  if (view.Item.IsEmpty() || tooltip.IsPinned()) return;
  // The note from OnSlotPress is used up here. A second tap on the cell whose tooltip was open
  // thus leaves it closed, and a later one opens it again.
  if (std::exchange(_pressedTipSlot, false)) {
    _tipSlot.reset();
    return tooltip.Hide();
  }
  const bool showSet = view.slot.container == Equipped || view.slot.container == Bag;
  tooltip.SetDockAnchor(TooltipDock());
  tooltip.Show(TooltipItem::Of(view.Item, showSet), view.node().rect->WorldPos(), true);
  _tipSlot = view.slot;
}

// ---- Dragging

void QelInventoryScreen::OnDrag(InventorySlotView& view, const PointerEvent& event) {
  // StartDrag may decline, so the source is looked at again before the ghost moves. A second
  // finger has another id and can't pull the ghost away.
  if (!_drag.source && glm::distance(event.pos, event.pressPos) > kDragSlop) StartDrag(view, event.id);
  if (_drag.source && _drag.pointer == event.id) _dragGhost.MoveTo(event.pos);
}

void QelInventoryScreen::StartDrag(InventorySlotView& view, int pointer) {
  // Returning before _drag is set leaves the gesture without a source, and OnEndDrag then ignores
  // it.
  if (view.Item.IsEmpty() || QelItemService::BlocksMadClassChange()) return;
  _drag = {.source = view, .itemId = view.Item.ItemId, .pointer = pointer};
  _selectedBag = -1;
  QelItemTooltipUi::HideAny();
  _dragGhost.Show(view.node(), QelItemService::Icon(view.Item.ItemId), kGhostSize);
  if (view.Icon) view.Icon->color = kLiftedIcon;
}

// The server may have put something else into the slot meanwhile; that isn't what the player has picked up.
void QelInventoryScreen::OnEndDrag(const PointerEvent& event) {
  // Another finger that is lifted doesn't end this drag.
  if (!_drag.source || _drag.pointer != event.id) return;
  // Slot and id are taken out first, since CancelDrag empties _drag.
  const SlotRef from = _drag.source->slot;
  const uint32_t itemId = _drag.itemId;
  CancelDrag();
  if (from.Item() && from.Item()->ItemId == itemId) Drop(from, QelItemData(*from.Item()), event.pos);
}

// A cell comes first, then the portrait, the trash and the other windows. Dropping an item on its
// own cell does nothing.
void QelInventoryScreen::Drop(SlotRef from, const QelItemData& item, Vec2 point) {
  if (const InventorySlotView* target = _slots->At(point)) {
    if (target->slot != from && !TryMove(from, target->slot)) LogInfo("[Inv] Drop rejected — slot mismatch or full");
  } else if (from.container == Bag && _labels.portrait && _labels.portrait->node().rect->Contains(point)) {
    QelItemService::TryEquipFromBag(from.index);
  } else if (IsOverTrash(point)) {
    // Other containers' items dropped here are simply left where they were, and no other window is
    // asked.
    if (from.container == Bag) PromptDestroyFromBag(from.index);
  } else {
    DropOnOtherWindow(from, item, point);
  }
}

void QelInventoryScreen::CancelDrag() {
  _dragGhost.Hide();
  // Paint skips a cell whose item hasn't changed, so without Invalidate the icon would stay pale.
  if (const auto source = std::exchange(_drag, {}).source) {
    source->Invalidate();
    Repaint();
  }
}

// A cell that is hidden under the finger hears no more of it.
void QelInventoryScreen::Update() {
  // The id shows that a drag is on even when the cell itself is gone and the source is null.
  if (_drag.itemId && !(_drag.source && _drag.source->node().Active())) CancelDrag();
}

// ---- Destroying

bool QelInventoryScreen::IsOverTrash(Vec2 point) const {
  Node* root = ActiveRoot();
  if (!root) return false;
  // The first that exists decides, even if it is hidden; the other names aren't tried then.
  auto trash = FindElement(*root, "area_samma");
  for (std::string_view name : {"Trash", "TrashSlot"})
    if (!trash) trash = root->Find(name, Case::Ignore);
  return trash && trash->Active() && trash->rect && trash->rect->Contains(point);
}

void QelInventoryScreen::PromptDestroyFromBag(int bagIndex) {
  const QelItemData* item = SlotRef{Bag, bagIndex}.Item();
  if (!item) return;
  // Slot, id and serial together are what ConfirmDestroy checks again before anything is
  // destroyed.
  _pendingDestroy = {.bagIndex = bagIndex, .itemId = item->ItemId, .serial = item->Serial};
  for (std::string_view id : kDestroyPrompt) {
    EachElement(*ActiveRoot(), id, [](Node& element) {
      element.SetActive(true);
      element.SetIndex(-1);
    });
  }
  const std::string name = Counted(StackRules::VisibleStack(*item, ""), ItemLabel(item->ItemId).name);
  EachElement(*ActiveRoot(), "string_Destroy",
              [&](Node& element) { SetText(PartBelow<Text>(element), fmt::format("Destroy {}?", name)); });
}

void QelInventoryScreen::HideDestroyDialog(Node& root) {
  for (std::string_view id : kDestroyPrompt) EachElement(root, id, [](Node& element) { element.SetActive(false); });
}

// Only the item that was asked about: the bag may have been sorted while the question was open.
void QelInventoryScreen::ConfirmDestroy() {
  // Copied, because CancelDestroy clears it. The question closes in any case, also when the item
  // has changed.
  const auto asked = _pendingDestroy;
  CancelDestroy();
  const QelItemData* item = asked ? SlotRef{Bag, asked->bagIndex}.Item() : nullptr;
  if (!item || item->ItemId != asked->itemId || item->Serial != asked->serial) return;
  // A refused request brings no message from here.
  if (QelItemService::TryDestroyBag(asked->bagIndex)) QelMsgBus::System("Item destroyed");
}

// Also works without a pending question or an active root.
void QelInventoryScreen::CancelDestroy() {
  _pendingDestroy.reset();
  if (Node* root = ActiveRoot()) HideDestroyDialog(*root);
}
