/*
 * Runs the NPC shop window: it shows wares and bag, asks the player to confirm a purchase or sale,
 * sends it and applies the answer. A tap leads to BeginBuy or BeginSell, which store the pending
 * action in _onOk; Answer runs it, and SendBuy or SendSell records the trade in _trade before
 * sending. While _trade is busy no further purchase or sale is begun. OnTradeResult takes the
 * trade out again and on success books its lines. Sale prices come from the server and are kept in
 * _quotes by bag slot together with the item they were named for.
 */
#include "ui/screens/shop/npc_trading_screen.h"

#include "items/tooltip/item_tooltip_ui.h"
#include "kit/amount_text.h"
#include "kit/pick.h"
#include "model/chat/msg_bus.h"
#include "model/items/item_database.h"
#include "model/items/item_label.h"
#include "model/texts/notice_colors.h"
#include "model/units/targetable.h"
#include "net/game_client/game_client.h"
#include "net/records/npc_trade_records.h"
#include "net/session/net_session.h"
#include "ui/core/kit/find_element.h"
#include "ui/core/kit/window_frame.h"
#include "ui/core/ui_groups.h"
#include "ui/mobile/mobile_panel_layout.h"
#include "world/npc/npc_unit.h"
#include "world/npc/npc_world.h"
#include "world/units/local_player.h"

namespace Apply = QelTransactionScreenApply;

namespace {

constexpr float kScale = 1.05f;
constexpr float kNpcReach = 13;
constexpr double kDoubleTap = 0.3;  // seconds

bool IsStackable(uint32_t itemId) {
  const QelItemResolved item = QelItemDatabase::Resolve(itemId);
  return item.Ok() && item.Basic->ByContable != 0;
}

// False means that no question was put; the callers then go ahead at once.
bool AskAbout(const NpcTradingView::Question& question, uint32_t itemId, int64_t gold) {
  const QelItemResolved item = QelItemDatabase::Resolve(itemId);
  return question.Ask(item.DisplayName(), QelNoticeColors::ItemNameColor(item), gold);
}

// Group 0 on either side matches everything: a request for group 5 accepts merchants of group 5 or
// 0, but not of group 7.
bool Serves(const QelNpcUnit* npc, uint32_t group) {
  if (!npc || npc->ServerId < 1 || npc->IsDead) return false;
  return group == 0 || npc->SellingGroup == 0 || npc->SellingGroup == group;
}

bool IsNear(int16_t npcSid, uint32_t group) {
  const QelNpcUnit* npc = QelNpcWorld::Ensure().TryGet(npcSid);
  const QelLocalPlayer* player = QelLocalPlayer::Find();
  if (!Serves(npc, group)) return false;
  // Without a local player there is no distance to measure, and the merchant counts as near.
  return !player || glm::distance(npc->node().WorldPos(), player->node().WorldPos()) <= kNpcReach;
}

std::optional<int16_t> NearestMerchant(uint32_t group) {
  const QelLocalPlayer* player = QelLocalPlayer::Find();
  if (!player) return std::nullopt;
  const auto npcs = QelNpcWorld::Ensure().Units();
  const auto placeOf = [=](const Ref<QelNpcUnit>& npc) {
    return Serves(npc.get(), group) && !npc->IsHostile() ? std::optional(npc->node().WorldPos()) : std::nullopt;
  };
  const auto* nearest = Nearest(npcs, player->node().WorldPos(), {.limit = kNpcReach}, placeOf);
  return nearest ? std::optional((*nearest)->ServerId) : std::nullopt;
}

}  // namespace

void QelNpcTradingScreen::Created() {
  QelPlayerState::Current().Changed.Set(*this, [this] {
    if (IsVisible()) RefreshBag();
  });
}

// ---- The window

void QelNpcTradingScreen::Bind(const QelUifBuilder::BuildResult& index, Node& canvas) {
  _root = index.Element(QelUiGroups::NpcTrading);
  // The name is the fallback when the layout index has no such element. With neither, nothing is
  // wired.
  if (!_root) _root = canvas.Find("NpcTrading");
  if (!_root) return;
  _view.Bind(*_root, *this);
  WireSlots();
  WireControls();
  Hide();
}

void QelNpcTradingScreen::WireSlots() {
  for (int i = 0; i < std::ssize(_view.wares); ++i) AddPointer(*_view.wares[i].node, {ShopSlot::Ware, i});
  for (int i = 0; i < std::ssize(_view.bag); ++i) AddPointer(*_view.bag[i].node, {ShopSlot::Bag, i});
  for (const auto& container : {_view.wareContainer, _view.bagContainer})
    if (container) AddPointer(*container, {ShopSlot::Background});
}

void QelNpcTradingScreen::WireControls() {
  const auto toggle = _root->Find("MultiSell");
  _multiSell = toggle ? toggle->Below<Toggle>() : nullptr;
  if (_multiSell)
    _multiSell->onChange.Set(*this, [this](bool on) {
      // Marks belong to multi-sell mode. They go before RefreshBag, which repaints the slots and
      // the total without them.
      if (!on) _multiSelected.clear();
      RefreshBag();
    });
  for (std::string_view name : {"sellButton", "Sell Selected"}) Wire(_root, name, [this] { SellMarked(); });
  for (const auto& [name, by] : {std::pair("Left", -1), std::pair("Right", 1)})
    Wire(_root, name, [this, step = by] {
      TurnPage(step);
      RefreshWares();
    });
  for (const auto& close : FindElements(*_root, "Close", {.by = By::Name, .fold = Case::Exact}))
    OnClick(*close, *this, &QelNpcTradingScreen::Hide, Tap::Make);
  // The three dialogs share one pending action, so their buttons need not know what is being
  // confirmed.
  for (const auto& dialog : {_view.amountPanel, _view.sellQuestion.panel, _view.buyQuestion.panel}) {
    Wire(dialog, "OK", [this] { Answer(); });
    Wire(dialog, "Cancel", [this] { HideDialogs(); });
    if (dialog) MarkQuestion(*dialog, [this] { HideDialogs(); });
  }
}

// A missing parent or button is skipped, which lets WireControls try names that a layout may lack.
void QelNpcTradingScreen::Wire(Ref<Node> within, std::string_view name, std::function<void()> action) {
  if (auto button = within ? within->Find(name) : nullptr) OnClick(*button, *this, std::move(action), Tap::Make);
}

void QelNpcTradingScreen::Open(uint32_t sellingGroup, int16_t npcSid) {
  OpenCatalog();
  _sellingGroup = sellingGroup;
  // Needs _sellingGroup, so it has to follow the line above.
  ResolveNpc(npcSid);
  _multiSelected.clear();
  // Set silently to keep the change handler from running in the middle of the reset; RefreshBag
  // comes at the end anyway.
  if (_multiSell) _multiSell->SetSilently(false);
  HideDialogs();
  CancelDrag();
  if (!_root) return;
  constexpr Vec2 kRightEdge{1, 0.5f};
  UiRect& rect = *_root->rect;
  rect.PinTo(kRightEdge).SetScale(Vec2(kScale));
  rect.SetPos({-QelMobilePanelLayout::SidePad, 0});
  _root->SetActive(true);
  QelMobilePanelLayout::RaisePanel(rect);
  QelItemTooltipUi::Ensure(_root->Parent()).Hide();  // it may offer a ware of the shop before
  RefreshWares();
  RefreshBag();
}

void QelNpcTradingScreen::Hide() {
  HideDialogs();
  CancelDrag();
  _multiSelected.clear();
  // The state above is dropped even when the window is not visible. The tooltip is left alone in
  // that case, as another window may be showing it.
  if (!IsVisible()) return;
  HideTooltip();
  _root->SetActive(false);
}

void QelNpcTradingScreen::RefreshWares() {
  _view.ShowWares([this](int index) { return WareAt(index); });
  _view.ShowPage(Page(), PageCount());
}

void QelNpcTradingScreen::RefreshBag() {
  // Vanished marks must go before the rest are read anew. The other way round, a mark would
  // silently take over whatever lies in its slot now. The second step brings the counts up to date
  // for the total.
  std::erase_if(_multiSelected, [](const BagPick& mark) { return !mark.IsThere(); });
  for (BagPick& mark : _multiSelected) mark = BagPick::Of(mark.slot);
  _view.ShowBag([this](int bag) { return std::ranges::count(_multiSelected, bag, &BagPick::slot) > 0; });
  _view.ShowTotal(ValueOf(_multiSelected));
}

// ---- What the merchant pays

void QelNpcTradingScreen::SetSlotSellPrices(std::span<const uint32_t> prices) {
  // The list starts with the SlotMax places ahead of the bag, which are skipped. The minimum keeps
  // the offset inside a shorter list; the bag part is then empty and its prices become 0.
  KeepQuotes(prices.subspan(std::min<size_t>(prices.size(), QelInventoryLayout::SlotMax)));
  _view.ShowTotal(ValueOf(_multiSelected));
}

// Pairs each price with the item lying in that slot at this moment, so the bag must already match
// the state the prices were made for.
void QelNpcTradingScreen::KeepQuotes(std::span<const uint32_t> bagPrices) {
  for (int bag = 0; bag < BagSlots; ++bag)
    _quotes[bag] = {.itemId = BagPick::Of(bag).itemId, .price = bag < std::ssize(bagPrices) ? bagPrices[bag] : 0};
}

// A price belongs to the item that it was named for, also when that has moved since.
int32_t QelNpcTradingScreen::QuoteSell(int bag, int count) const {
  const uint32_t itemId = BagPick::Of(bag).itemId;
  // Without this an empty slot would match the quote of another empty slot.
  if (!itemId) return 0;
  // The slot's own quote comes first, then the first one for the same item elsewhere. An item
  // quoted in slot 3 and moved to slot 9 keeps its price this way.
  const auto quote =
      _quotes[bag].itemId == itemId ? _quotes.begin() + bag : std::ranges::find(_quotes, itemId, &Quote::itemId);
  if (quote == _quotes.end()) return 0;
  // Multiplied in 64 bits and then capped: 300,000,000 * 10 would be 3,000,000,000 and becomes
  // 2,147,483,647. A count below 1 is priced as one.
  return int32_t(std::min<int64_t>(int64_t(quote->price) * std::max(count, 1), INT32_MAX));
}

int64_t QelNpcTradingScreen::ValueOf(std::span<const BagPick> picks) const {
  int64_t sum = 0;
  for (const BagPick& pick : picks) sum += QuoteSell(pick.slot, std::min(pick.count, Apply::kFullStack));
  return sum;
}

// ---- Asking the player

bool QelNpcTradingScreen::MayDrag(ShopSlot slot) const {
  // In multi-sell mode a bag slot is there to be marked, so it cannot be dragged; wares still can.
  return !_trade.Busy() && !(slot.kind == ShopSlot::Bag && MarksBagSlots());
}

void QelNpcTradingScreen::BeginBuy(Ware ware, int preferredBag) {
  if (_trade.Busy()) return;
  // Has to come before _onOk is set, because HideDialogs clears it.
  HideDialogs();
  const bool stackable = IsStackable(ware.itemId);
  // The amount is read when OK runs, not now, so it is the one the player has typed by then.
  _onOk = [=, this] { SendBuy(ware.itemId, stackable ? _view.Amount(MaxBuyStack) : 1, preferredBag); };
  if (stackable)
    _view.AskAmount(1, [](int) { return "How many?"; });
  else if (!AskAbout(_view.buyQuestion, ware.itemId, QelItemDatabase::GetBuyPrice(ware.itemId)))
    Answer();
}

// True means the tap is used up, even if BeginSell then does nothing because a trade is under way
// or the merchant does not take the item.
bool QelNpcTradingScreen::TrySellFromBag(int bag, const QelItemData& item) {
  if (!IsVisible() || item.IsEmpty()) return false;
  BeginSell(bag);
  return true;
}

void QelNpcTradingScreen::BeginSell(int bag) {
  const BagPick pick = BagPick::Of(bag);
  if (_trade.Busy() || !pick || !MerchantTakes(pick.itemId)) return;
  if (MarksBagSlots()) return ToggleMark(pick);
  if (pick.count < 2) return ConfirmSale({pick});
  HideDialogs();
  _onOk = [this, pick] {
    BagPick part = pick;
    part.count = _view.Amount(Apply::kFullStack);
    SendSell({&part, 1});
  };
  _view.AskAmount(pick.count, [this, pick, name = ItemLabel(pick.itemId).name](int amount) {
    // The question names no more than the stack held when it was opened: 20 typed for a stack of 5
    // asks about 5.
    const int count = std::min(amount, pick.count);
    return fmt::format("Sell {} for {} coins?", Counted(count, name), Grouped(QuoteSell(pick.slot, count)));
  });
}

void QelNpcTradingScreen::ToggleMark(const BagPick& pick) {
  // Erasing doubles as the test: if nothing was removed, the slot was not marked yet and is added.
  if (!std::erase_if(_multiSelected, [&](const BagPick& mark) { return mark.slot == pick.slot; }))
    _multiSelected.push_back(pick);
  RefreshBag();
}

void QelNpcTradingScreen::SellMarked() {
  if (!MarksBagSlots() || _multiSelected.empty()) return QelMsgBus::System("Select items to sell.");
  if (!_trade.Busy()) ConfirmSale(_multiSelected);
}

// Its OK sells what it has named, whatever is marked by then.
void QelNpcTradingScreen::ConfirmSale(const std::vector<BagPick>& picks) {
  HideDialogs();
  _onOk = [this, picks] { SendSell(picks); };
  const bool asked = picks.size() == 1
                         ? AskAbout(_view.sellQuestion, picks[0].itemId, ValueOf(picks))
                         : _view.sellQuestion.Ask(fmt::format("{} items", picks.size()), kWhite, ValueOf(picks));
  if (!asked) Answer();
}

void QelNpcTradingScreen::Answer() {
  // Taken out first, since HideDialogs would clear it. The action runs after the dialogs are
  // hidden and may still read the amount, so hiding them must not reset that field.
  const auto onOk = std::exchange(_onOk, nullptr);
  HideDialogs();
  IgnoreTapsFor(kDoubleTap);  // its second half would hit the slot under the button
  if (onOk) onOk();
}

void QelNpcTradingScreen::HideDialogs() {
  _onOk = nullptr;
  _view.HideDialogs();
}

// ---- Asking the server

int16_t QelNpcTradingScreen::ResolveNpc(int16_t given) {
  const auto target = QelTargetable::Current;
  if (IsNear(given, _sellingGroup))
    _npcSid = given;
  else if (const auto nearest = NearestMerchant(_sellingGroup))
    _npcSid = *nearest;
  else if (target && target->IsNeutralNpc() && IsNear(target->ServerId, _sellingGroup))
    _npcSid = target->ServerId;
  else if (given >= 1)
    _npcSid = given;
  return _npcSid;
}

void QelNpcTradingScreen::SendBuy(uint32_t itemId, int count, int preferredBag) {
  auto* game = GameClient(Gate::Gameplay);
  if (!game) return;
  const auto bag = ChooseBagSlot(itemId, IsStackable(itemId), preferredBag);
  if (!bag) return QelMsgBus::System("Inventory is full.");
  // Recorded before sending, so that the answer finds the lines it belongs to.
  _trade.Begin({.buys = true, .lines = {{.itemId = itemId, .bag = *bag, .count = count}}});
  game->SendItemTradeBuy(ResolveNpc(_npcSid), itemId, uint8_t(*bag), int16_t(count));
}

void QelNpcTradingScreen::SendSell(std::span<const BagPick> picks) {
  auto* game = GameClient(Gate::Gameplay);
  if (!game) return;
  ShopTrade sale;
  std::vector<QelItemPick> lines;
  for (const BagPick& pick : picks) {
    // The bag may have changed while the question was open, so the count is checked again and a
    // line with nothing left is skipped. The packet and the record get the same lines, which keeps
    // the later booking equal to what was sent.
    const int count = pick.Available(std::min(pick.count, Apply::kFullStack));
    if (count == 0) continue;
    lines.push_back({.ItemId = pick.itemId, .BagPos = int8_t(pick.slot), .Count = count});
    sale.lines.push_back({.itemId = pick.itemId, .bag = pick.slot, .count = count});
  }
  if (lines.empty()) return QelMsgBus::System("Select items to sell.");
  _trade.Begin(std::move(sale));
  game->SendItemTradeSellMany(ResolveNpc(_npcSid), lines);
}

void QelNpcTradingScreen::OnTradeResult(const QelItemTradeResultPacket& result) {
  if (result.Success)
    ApplySuccess(result);
  else if (_trade.Take())
    QelMsgBus::System("Trade failed.");
}

void QelNpcTradingScreen::ApplySuccess(const QelItemTradeResultPacket& result) {
  const Apply::Gold gold = Apply::GoldOf(result);
  // A success without a pending trade has no lines to book, but its gold and prices are still
  // applied.
  const ShopTrade trade = _trade.Take().value_or(ShopTrade());
  if (!trade.buys) _multiSelected.clear();
  for (const ShopLine& line : trade.lines) {
    if (trade.buys)
      Apply::Buy(line, gold);
    else
      Apply::Sell(line, gold, QuoteSell(line.bag, line.count));
  }
  Apply::SetGold(gold);
  // Follows the booking, because KeepQuotes ties prices to what lies in the bag now. A result with
  // all prices 0 carries none, and the earlier quotes stay.
  if (std::ranges::max(result.BagPrices) > 0) KeepQuotes(result.BagPrices);
  QelMsgBus::System("Trade success");
  RefreshWares();
  RefreshBag();
}
