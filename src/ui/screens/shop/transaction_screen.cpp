/*
 * Runs an NPC's shop in one of two modes, which Open chooses: trading, with a window of wares and
 * bag, or repairing, with that window hidden. A trade goes from BeginBuy or TrySellFromBag through
 * the amount popup to a Send method, which records it in _trade before the request leaves.
 * OnTradeResult takes the record out again and applies it, because the answer is matched to what
 * was asked. Repairs follow the same pattern with _repairing, from PromptRepair through the prompt
 * to ConfirmRepair and ApplyRepairResult. The requests use the NPC id that Open stored, so Open
 * has to come first.
 */
#include "ui/screens/shop/transaction_screen.h"

#include "engine/base/log.h"
#include "items/service/item_service.h"
#include "items/tooltip/item_tooltip_ui.h"
#include "kit/amount_text.h"
#include "model/chat/msg_bus.h"
#include "model/items/item_database.h"
#include "model/items/item_label.h"
#include "model/items/item_repair_cost.h"
#include "net/game_client/game_client.h"
#include "net/records/npc_trade_records.h"
#include "net/session/net_session.h"
#include "ui/core/ui_gold_labels.h"
#include "ui/core/ui_groups.h"
#include "ui/core/ui_slot_icon.h"
#include "ui/mobile/mobile_panel_layout.h"
#include "ui/screens/inventory/countable_qty_popup.h"
#include "ui/screens/shop/repair_menu_screen.h"
#include "ui/screens/trade/bag_pick.h"

namespace Apply = QelTransactionScreenApply;
using QelUiSlotIcon::Band;

namespace {

// The texts of the wares are numbered from here, as the plain numbers belong to the bag: ware 5
// has text 105, bag slot 5 has text 5.
constexpr int kFirstWareText = 100;
constexpr int kLastPageLine = 11;

// How many pieces the gold pays for: 1000 gold at a price of 300 gives 3, and 200 gives 0, which
// BeginBuy reports. An item without a price is limited by the stack alone.
int Affordable(uint32_t itemId) {
  const int64_t price = QelItemDatabase::GetBuyPrice(itemId);
  if (price < 1) return ShopWindow::MaxBuyStack;
  return int(std::min<int64_t>(QelPlayerState::Current().Gold / price, ShopWindow::MaxBuyStack));
}

std::string ReasonOf(uint8_t code) {
  switch (code) {
    case 1: return "npc/range/group";
    case 2: return "invalid item / slot";
    case 3: return "not enough gold";
    case 4: return "overweight / stack limit";
    default: return fmt::format("err={}", code);
  }
}

bool IsStillThere(const RepairOrder& order) {
  const SlotRef slot{order.position == RepairOrder::Worn ? SlotRef::Equipped : SlotRef::Bag, order.slot};
  const QelItemData* now = slot.Item();
  // The serial is compared too, so that another piece of the same kind, moved into the slot
  // meanwhile, isn't taken for the chosen one.
  return now && now->ItemId == order.item.ItemId && now->Serial == order.item.Serial;
}

}  // namespace

void QelTransactionScreen::Created() {
  // Listens from creation on, so the quotes are there whether or not the window was ever shown.
  // Each list replaces the one before.
  GameEvents().OnTradeNpc.Set(*this, [this](const QelTradeNpcPacket& shop) { _repairQuotes.Keep(shop); });
}

// ---- The window

void QelTransactionScreen::Bind(const QelUifBuilder::BuildResult& index) {
  _window.Bind(index, QelUiGroups::Transaction.Ka, QelUiGroups::Transaction.El);
  _window.OnClick("btn_close", *this, &QelTransactionScreen::Hide);
  _window.OnClick("btn_page_up", *this, [this] { Turn(-1); });
  _window.OnClick("btn_page_down", *this, [this] { Turn(1); });
  _window.Each([this](Node& root) {
    WireSlots(root);
    QelUiGoldLabels::Apply(root);
  });
  Hide();
}

void QelTransactionScreen::WireSlots(Node& root) {
  const auto wire = [&](ShopSlot slot, Band band) {
    // Wares and bag slots share their numbers, and only the band tells ware 3 from bag slot 3.
    const auto area = QelUiSlotIcon::FindArea(root, std::to_string(slot.index), band);
    // An element without a graphic can't be hit, so a pointer on it would be of no use.
    if (area && area->Get<Graphic>()) AddPointer(*area, slot);
  };
  for (int i = 0; i < ShopSlots; ++i) wire({ShopSlot::Ware, i}, Band::Upper);
  for (int i = 0; i < BagSlots; ++i) wire({ShopSlot::Bag, i}, Band::Lower);
  // The root needs a graphic to be hit at all, and a transparent one will do. SlotUnder climbs up
  // to it from whatever is no slot, so a drop there counts as the background.
  if (!root.Get<Graphic>()) root.Add<Image>().color = kClear;
  AddPointer(root, {ShopSlot::Background});
}

void QelTransactionScreen::Open(uint32_t sellingGroup, int16_t npcSid, bool repair) {
  OpenCatalog();
  _sellingGroup = sellingGroup;
  _npcSid = npcSid;
  _repair = repair;
  // The window stays hidden for repairs, but the mode and the NPC are already stored, which is all
  // that PromptRepair and ConfirmRepair need.
  if (repair) return _window.Hide();
  _window.Show(QelPlayerState::Current().Nation);
  // The window may not have come up, and the lines below use Root without a check.
  if (!IsVisible()) return;
  QelItemTooltipUi::Ensure(Root()->Parent()).SetDockAnchor(*Root()->rect);
  Refresh();
  QelMobilePanelLayout::PinRight(*Root()->rect);
  QelMobilePanelLayout::RaisePanel(*Root()->rect);
}

void QelTransactionScreen::Hide() {
  // The exchange stands first so that it always runs: the repair mode ends here even when the
  // window is visible too.
  const bool wasInUse = std::exchange(_repair, false) || IsVisible();
  CancelDrag();
  if (!wasInUse) return;  // the shared dialog and tooltip are another window's then
  if (auto* prompt = QelRepairMenuScreen::Instance()) prompt->Hide();
  if (auto* popup = QelCountableQtyPopup::Instance()) popup->Hide();
  HideTooltip();
  _window.Hide();
}

void QelTransactionScreen::Turn(int by) {
  TurnPage(by);
  Refresh();
}

void QelTransactionScreen::Refresh() {
  // Results can arrive after the window has closed. There is nothing to draw then, and the next
  // Open refreshes anyway.
  if (!IsVisible()) return;
  _window.SetText("string_page", fmt::format("{}/{}", Page() + 1, PageCount()));
  for (std::string_view id : {"btn_gold", "string_item_name"})
    _window.SetText(id, Grouped(QelPlayerState::Current().Gold));
  RefreshSlots(*Root());
  EachElement(*Root(), "img_store", [this](Node& image) { image.SetActive(!_repair); });
  EachElement(*Root(), "img_blacksmith", [this](Node& image) { image.SetActive(_repair); });
  EachElement(*Root(), "img_inn", [](Node& image) { image.SetActive(false); });
}

void QelTransactionScreen::RefreshSlots(Node& root) {
  for (int i = 0; i < ShopSlots; ++i) {
    _window.SetText(std::to_string(kFirstWareText + i), "");
    QelUiSlotIcon::Set(root, std::to_string(i), WareAt(i), Band::Upper);
  }
  for (int i = 0; i < BagSlots; ++i) {
    const std::string id = std::to_string(i);
    const BagPick item = BagPick::Of(i);
    if (const auto area = QelUiSlotIcon::FindArea(root, id, Band::Lower)) {
      QelUiSlotIcon::Set(*area, item.itemId);
      // The count label has to exist before the stack size is written below.
      QelUiSlotIcon::EnsureCount(*area);
    }
    _window.SetText(id, StackSize(item.count));
  }
}

// ---- Buying and selling

void QelTransactionScreen::BeginBuy(Ware ware, int preferredBag) {
  // Only one trade may be open at a time, as its answer is matched to the single record in _trade.
  if (!IsVisible() || _repair || _trade.Busy() || !GameClient(Gate::Gameplay)) return;
  const bool stackable = QelItemDatabase::Resolve(ware.itemId).IsStackable();
  // Asked early only to spare the player a pointless dialog. SendBuy makes the choice that counts.
  if (!ChooseBagSlot(ware.itemId, stackable, preferredBag)) return QelMsgBus::System("Inventory full");
  const int most = stackable ? Affordable(ware.itemId) : 1;
  if (most < 1) return QelMsgBus::System("Not enough gold");
  auto* popup = QelCountableQtyPopup::Instance();
  // Items that don't stack are bought singly, so there is no amount to ask for. Without a popup a
  // stackable one is also bought as a single piece.
  if (!popup || !stackable) return SendBuy(ware, preferredBag, 1);
  popup->Show("Buy", most, [self = Ref(*this), ware, preferredBag](int count) {
    if (self) self->SendBuy(ware, preferredBag, count);
  });
}

// The slot is chosen again: the bag may have changed while the dialog was open.
void QelTransactionScreen::SendBuy(Ware ware, int preferredBag, int count) {
  auto* game = GameClient(Gate::Gameplay);
  // Checked again, because the connection or another trade may have changed things while the popup
  // was open.
  if (!game || _trade.Busy()) return;
  const auto bag = ChooseBagSlot(ware.itemId, QelItemDatabase::Resolve(ware.itemId).IsStackable(), preferredBag);
  if (!bag) return QelMsgBus::System("Inventory full");
  // Recorded before sending, since ApplySuccess learns the item, slot and count from here.
  _trade.Begin({.buys = true, .lines = {{.itemId = ware.itemId, .bag = *bag, .count = count}}});
  LogInfo("[Shop] Buy item={} bag={} qty={} line={} index={} group={} npc={}", ware.itemId, *bag, count,
          std::clamp(Page() - 1, 0, kLastPageLine), ware.index, _sellingGroup, _npcSid);
  // The casts lose nothing: the amount is at most MaxBuyStack, 9999, and an int16_t holds up to
  // 32767.
  game->SendItemTradeBuy(_npcSid, ware.itemId, uint8_t(*bag), int16_t(count));
}

void QelTransactionScreen::BeginSell(int bag) { TrySellFromBag(bag, QelPlayerState::Current().Inventory[bag]); }

// Returns true when the sale was dealt with here, even if a running trade means that nothing
// happens. False tells the caller that the item isn't for sale here.
bool QelTransactionScreen::TrySellFromBag(int bag, const QelItemData& item) {
  if (!IsVisible() || item.IsEmpty() || !GameClient(Gate::Gameplay) || !MerchantTakes(item.ItemId)) return false;
  if (_trade.Busy()) return true;
  // The pick remembers what lies in the slot now, so that SendSell can check it against the bag
  // later.
  const BagPick pick = BagPick::Of(bag);
  const int most = std::min(pick.count, Apply::kFullStack);
  const int32_t each = QelItemDatabase::GetSellPrice(item.ItemId, 1);
  // The price is left out of the question when none is known.
  const std::string price = each > 0 ? fmt::format(" for {} coins each", Grouped(each)) : "";
  if (auto* popup = QelCountableQtyPopup::Instance())
    popup->Show(fmt::format("Sell {}{}?", ItemLabel(item.ItemId).name, price), most,
                [self = Ref(*this), pick](int count) {
                  if (self) self->SendSell(pick, count);
                });
  else
    SendSell(pick, most);
  return true;
}

void QelTransactionScreen::SendSell(const BagPick& pick, int wanted) {
  auto* game = GameClient(Gate::Gameplay);
  // Counted again at the last moment, as the bag may have changed behind the popup. A result of 0
  // drops the sale silently.
  const int count = pick.Available(wanted);
  if (!game || count == 0 || _trade.Busy()) return;
  // `buys` is left at its default, which marks the trade as a sale.
  _trade.Begin({.lines = {{.itemId = pick.itemId, .bag = pick.slot, .count = count}}});
  LogInfo("[Shop] Sell item={} bag={} qty={} npc={}", pick.itemId, pick.slot, count, _npcSid);
  game->SendItemTradeSell(_npcSid, pick.itemId, int8_t(pick.slot), int16_t(count));
}

void QelTransactionScreen::OnTradeResult(const QelItemTradeResultPacket& result) {
  // Both branches take the record out of _trade, and that is what allows the next trade to begin.
  if (result.Success)
    ApplySuccess(result);
  else
    ReportFailure(result.ErrorCode);
  HideTooltip();
}

void QelTransactionScreen::ApplySuccess(const QelItemTradeResultPacket& result) {
  const Apply::Gold gold = Apply::GoldOf(result);
  // Without a record there is no line to apply to the bag, so only the gold is brought up to date.
  if (const auto trade = _trade.Take()) {
    const ShopLine& line = trade->lines.front();
    // The buy price is widened before it is multiplied: 9999 pieces at 300,000 make 2,999,700,000,
    // more than an int32_t holds.
    if (trade->buys)
      Apply::Buy(line, gold, int64_t(QelItemDatabase::GetBuyPrice(line.itemId)) * line.count);
    else
      Apply::Sell(line, gold, QelItemDatabase::GetSellPrice(line.itemId, int16_t(line.count)));
  } else {
    Apply::SetGold(gold);
  }
  LogInfo("[Shop] Trade success gold={} price={}", result.InventoryGold(), result.Price());
  QelMsgBus::System("Trade success");
  Refresh();
}

void QelTransactionScreen::ReportFailure(uint8_t code) {
  // Sending changed neither the bag nor the gold, so dropping the record is enough and nothing has
  // to be restored.
  const auto trade = _trade.Take();
  LogInfo("[Shop] Trade failed ({}) buy={} sell={} item={}", ReasonOf(code), trade && trade->buys,
          trade && !trade->buys, trade ? trade->lines.front().itemId : 0);
  QelMsgBus::System("Trade failed (" + ReasonOf(code) + ")");
}

// ---- Repairs

bool QelTransactionScreen::PromptRepair(const RepairOrder& order) {
  // False means that no repair is going on or the slot is empty, and the caller may treat the
  // choice differently. After this the choice counts as handled, even if the item can't be
  // repaired or another repair is still awaited.
  if (!_repair || order.item.IsEmpty()) return false;
  const QelItemResolved item = QelItemDatabase::Resolve(order.item.ItemId);
  if (!QelItemRepairCost::CanRepair(item) || _repairing.Busy()) return true;
  if (order.item.Durability >= item.MaxDurability())
    QelMsgBus::System("No repair needed");
  else if (auto* prompt = QelRepairMenuScreen::Instance())
    prompt->Prompt(order, _repairQuotes.CostOf(order.item));
  else
    ConfirmRepair(order);
  return true;
}

void QelTransactionScreen::ConfirmRepair(const RepairOrder& order) {
  auto* game = GameClient(Gate::Gameplay);
  // The prompt may have stood open for a while, so the mode, the connection and the item in its
  // slot are all checked again.
  if (!_repair || !game || _repairing.Busy() || !IsStillThere(order)) return;
  // Recorded first, because the result brings only success or failure, and the slot has to come
  // from the order.
  _repairing.Begin(order);
  game->SendItemRepair(order.position, uint8_t(order.slot), _npcSid, order.item.ItemId);
  QelMsgBus::System("Repairing " + QelItemDatabase::Resolve(order.item.ItemId).DisplayName() + "…");
}

void QelTransactionScreen::ApplyRepairResult(bool done) {
  // Taken on failure as well, or _repairing would stay busy and block every later repair.
  const auto order = _repairing.Take();
  if (order && done) QelItemService::ApplyRepairedDurability(order->position, uint8_t(order->slot), order->item.ItemId);
}
