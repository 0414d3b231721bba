/*
 * Draws a stall's wares above the player's bag and wallet, and asks before a deal. BuildStall has
 * to run first, since it creates the parts that the other methods paint. Lists go in through
 * Remember and reach the screen with Paint. OpenConfirm keeps a slot, a limit and a callback; the
 * question follows what is typed, and Confirm checks the amount before it runs the callback.
 * HideConfirm ends that state, also when the window closes or the offer changes.
 */
#include "ui/screens/market/stall_window.h"

#include "boot/settings.h"
#include "engine/base/text.h"
#include "items/tooltip/item_tooltip_ui.h"
#include "kit/amount_text.h"
#include "model/chat/msg_bus.h"
#include "model/items/item_database.h"
#include "model/items/item_label.h"
#include "model/units/player_state.h"
#include "net/records/merchant_records.h"
#include "ui/core/kit/window_frame.h"
#include "ui/core/ui_slot_icon.h"
#include "ui/screens/market/stall_visit.h"
#include "ui/screens/own_stall/merchant_price_dialog.h"
#include "ui/screens/own_stall/own_stall_window.h"

namespace {

constexpr float kCell = 46;
constexpr int kMostInTip = 32767;
// The last cell starts at x 14 + 6 * 50 = 314 and y 176 + 3 * 50 = 326 and so ends at y 372, just
// above the wallet boxes at 386.
constexpr SlotGrid kBagGrid{
    .prefix = "g", .count = 28, .columns = 7, .at = {14, 176}, .pitch = {50, 50}, .size = kCell};

constexpr Look kTitle{.color = kClear, .text = look::kGold, .size = 15, .style = FontStyle::Bold};
constexpr Look kCurrency{.color = kClear, .text = {0.95f, 0.78f, 0.35f}, .size = 12};
constexpr Look kAmount{.color = kClear, .text = {0.95f, 0.9f, 0.55f}, .size = 13};
constexpr Look kQuestion{.color = kClear, .size = 13};
constexpr Look kCountField{.sprite = "field", .size = 13};
constexpr Look kAnswer = look::Framed({0.22f, 0.16f, 0.10f}, {.size = 13});

void PaintSlot(Node& slot, uint32_t itemId, int count, int durability) {
  QelUiSlotIcon::Set(slot, itemId);
  QelUiSlotIcon::WriteMarks(slot, itemId, QelUiSlotIcon::MarkCount(itemId, count, durability));
}

}  // namespace

StallWindow::StallWindow(const char* name, int order)
    : CodeWindow({.name = name, .place = Centred(384, 448), .layer = {order}, .frame = look::kFrame, .inHud = true}),
      _wares(StallVisit::kSlots) {}

// Defined here because the header only declares QelMerchantListItem, and destroying the vector of
// wares needs the full type.
StallWindow::~StallWindow() = default;

std::string StallWindow::PriceText(const QelMerchantListItem& ware, int pieces) {
  // Widened before the multiplication: 3 pieces at 2,000,000,000 make 6,000,000,000, which 32 bits
  // can't hold.
  return fmt::format("{} {}", Grouped(int64_t{ware.Price} * pieces), StallCurrencyName(ware.PriceType));
}

// An item that doesn't resolve counts as a single piece.
bool StallWindow::IsStack(uint32_t itemId) {
  const QelItemResolved item = QelItemDatabase::Resolve(itemId);
  return item.Ok() && item.Basic->ByContable != 0;
}

// ---- Building

void StallWindow::BuildStall(Panel window, const Captions& captions) {
  _title = window.AddLabel("Title", captions.title, "", kTitle);
  // Markup is off, so tags within a title appear as plain characters.
  _title->rich = false;
  _title->smallest = 8;
  window.AddButton("X", At(346, 6, 28, 28), "", look::kClose, [this] { Dismiss(); });
  const SlotGrid wares{.prefix = captions.slotPrefix,
                       .count = int(StallVisit::kSlots),
                       .columns = 6,
                       .at = {22, 40},
                       .pitch = {54, 64},
                       .size = kCell};
  AddSlots(window, wares, *this, kWare, look::kWornSlot);
  AddSlots(window, kBagGrid, *this, kBag);
  _wareSlots = CellsOf(window, wares);
  _bagSlots = CellsOf(window, kBagGrid);
  const Panel rule = window.AddBox("Rule", At(14, 162, 346, 1), {.color = look::kRimColor.WithAlpha(0.6f)});
  // The line is there for looks only and must not catch touches.
  rule.node().Get<Image>()->hit = false;
  BuildWallet(window);
  BuildConfirm(window, captions.verb);
  ApplyScale();
}

void StallWindow::BuildWallet(Panel window) {
  // The order has to match the amounts in PaintWallet, which are written by index. The boxes start
  // at x 16, 138 and 260.
  for (size_t i = 0; const char* currency : {"ZB", "GC", "VUVI"}) {
    const Panel box = window.AddBox(currency, At(16 + 122 * i, 386, 108, 46), look::kList);
    box.AddLabel("Caption", At(4, 2, 100, 16), currency, kCurrency);
    _walletTexts[i++] = box.AddLabel("Amount", At(4, 20, 100, 22), "0", kAmount);
  }
}

void StallWindow::BuildConfirm(Panel window, const char* verb) {
  const Panel box = window.AddBox("Confirm", Centred(280, 150), look::kPlate);
  _verb = verb;
  _confirm = box.node();
  MarkQuestion(*_confirm, [this] { HideConfirm(); });
  _confirmText = box.AddParagraph("Question", At(12, 8, 256, 54), "", kQuestion);
  _confirmCount = box.AddInput("count", At(80, 64, 120, 24), "", kCountField);
  _confirmCount->content = InputField::Content::Whole;
  // Each edit rewrites the question, so the sum in it matches the amount in the field.
  _confirmCount->onChange.Add(*this, [this](const std::string&) { PaintQuestion(); });
  box.AddButton(verb, At(24, 104, 110, 30), verb, kAnswer, [this] { Confirm(); });
  box.AddButton("Cancel", At(146, 104, 110, 30), "Cancel", kAnswer, [this] { HideConfirm(); });
  HideConfirm();
}

void StallWindow::AddDropArea(std::string_view name, const Place& place, int index) {
  Node& area = Window().AddBox(name, place, {.color = kClear}).node();
  // Index 0 puts the area behind the slots, so a drop on a slot still reaches that slot and only
  // one beside it lands here.
  area.SetIndex(0);
  MakeSlot(area, *this, kDropArea, index);
}

void StallWindow::ApplyScale() { SetScale(QelSettings::MerchantUiScale); }

void StallWindow::SetTitle(std::string_view title) const { _title->Set(title); }

void StallWindow::Closed() {
  HideConfirm();
  // HideTip takes down the shared tooltip whoever opened it, so it is left alone while this window
  // doesn't exist yet.
  if (Window()) HideTip();
}

// ---- Wares, bag and wallet

const QelMerchantListItem* StallWindow::Filled(int slot) const {
  // Indexes outside the list give null, so _askedSlot can be passed on even when it is -1.
  if (slot < 0 || slot >= std::ssize(_wares)) return nullptr;
  const QelMerchantListItem& ware = _wares[slot];
  // Both fields count: once SetWareCount has brought a ware down to 0 pieces, its slot reads as
  // empty although the item id is still there.
  return ware.ItemId != 0 && ware.Count != 0 ? &ware : nullptr;
}

// The ware asked about is copied first, because assign overwrites the element that the pointer
// refers to. The question stays only if the same slot still holds the same offer afterwards.
void StallWindow::Remember(std::span<const QelMerchantListItem> wares) {
  const QelMerchantListItem* shown = Filled(_askedSlot);
  const auto asked = shown ? std::optional(*shown) : std::nullopt;
  _wares.assign(wares.begin(), wares.end());
  // Pads a short list with empty wares and cuts a long one, so there is one entry for each slot.
  _wares.resize(StallVisit::kSlots);
  const QelMerchantListItem* now = Filled(_askedSlot);
  if (!asked || !now || !SameOffer(*asked, *now)) HideConfirm();
}

// The count is not compared: 5 pieces left of 10 at the same price are still the same offer.
bool StallWindow::SameOffer(const QelMerchantListItem& one, const QelMerchantListItem& other) {
  return one.ItemId == other.ItemId && one.Price == other.Price && one.PriceType == other.PriceType;
}

// Unlike Filled, this throws for a slot outside the list. Painting is left to the caller.
void StallWindow::SetWareCount(int slot, int32_t count) { _wares.at(slot).Count = wire::Nearest<uint16_t>(count); }

void StallWindow::Paint() {
  for (int i = 0; i < std::ssize(_wareSlots); ++i) {
    const QelMerchantListItem* ware = Filled(i);
    PaintSlot(*_wareSlots[i], ware ? ware->ItemId : 0, ware ? ware->Count : 0, 0);
  }
  PaintBag();
  PaintWallet();
}

void StallWindow::PaintBag() {
  for (size_t i = 0; i < _bagSlots.size(); ++i) {
    // Cell i stands for inventory slot i, so the inventory must have at least as many slots as the
    // grid has cells.
    const QelItemData& item = QelPlayerState::Current().Inventory[i];
    PaintSlot(*_bagSlots[i], item.ItemId, item.Count, item.Durability);
  }
}

void StallWindow::PaintWallet() {
  const auto& player = QelPlayerState::Current();
  const std::array amounts{player.TlBalance, player.TovrikCash, player.Gold};
  // exchange stores the new amounts and returns the old ones, so the texts are rewritten only
  // after a change. At the first call the optional is empty and equals no amounts, not even three
  // zeros, so that call does write.
  if (std::exchange(_walletShown, amounts) == amounts) return;
  for (size_t i = 0; i < kCurrencies; ++i) _walletTexts[i]->Set(Grouped(amounts[i]));
}

void StallWindow::Update() {
  if (IsOpen()) PaintWallet();
}

// ---- Tooltips

void StallWindow::HideTip() { QelItemTooltipUi::HideAny(); }

void StallWindow::ShowBagTip(int bagSlot, Vec2 at) {
  HideTip();
  const QelItemData& item = QelPlayerState::Current().Inventory[bagSlot];
  if (item.IsEmpty()) return;
  const TooltipItem shown{.itemId = item.ItemId,
                          .durability = wire::Nearest<int16_t>(item.Durability),
                          .count = std::clamp(item.Count, 1, kMostInTip)};
  QelItemTooltipUi::Ensure(hudCanvas.get()).Show(shown, at);
}

void StallWindow::ShowWareTip(const QelMerchantListItem& ware, std::string_view priceLabel, Vec2 at,
                              std::function<void()> onBuy) {
  constexpr Color kPrice{1, 0.86f, 0.28f};
  HideTip();
  auto lines = QelItemTooltipBuilder::Build({.itemId = ware.ItemId, .count = std::min<int>(ware.Count, kMostInTip)});
  // PriceText gets no number of pieces here, so the line names the price of one piece even for a
  // stack.
  lines.push_back({.Text = fmt::format("{} : {}", priceLabel, PriceText(ware)), .Color = kPrice, .Center = true});
  QelItemTooltipUi::Ensure(hudCanvas.get()).ShowLines(lines, at, false, std::move(onBuy));
}

// ---- The confirmation

void StallWindow::OpenConfirm(int slot, int most, std::function<void(int)> confirmed) {
  // The slot must hold a ware, since its item id is read below without a test.
  HideTip();
  _askedSlot = slot;
  _most = most;
  _confirmed = std::move(confirmed);
  // The field shows only for a stackable ware with at least 2 pieces to trade. While it is hidden,
  // TypedAmount answers 1.
  _confirmCount->node().SetActive(most >= 2 && IsStack(Filled(slot)->ItemId));
  _confirmCount->Set(std::to_string(most));
  // Reads the slot, the field and whether the field is active, so it has to follow all three.
  PaintQuestion();
  _confirm->SetActive(true);
  _confirm->SetIndex(-1);
  _confirmCount->Focus();
}

// Without the callback a late Confirm does nothing, and with slot -1 PaintQuestion finds no ware.
// Closing may come before the box is built, hence the test.
void StallWindow::HideConfirm() {
  _confirmed = nullptr;
  _askedSlot = -1;
  if (_confirm) _confirm->SetActive(false);
}

int StallWindow::TypedAmount() const {
  // Asks for the field's own state, because OpenConfirm paints the question while the box around
  // it may still be hidden. Text that is no number counts as 0, which Confirm refuses.
  return _confirmCount->node().ActiveSelf() ? Parse<int>(_confirmCount->Value()).value_or(0) : 1;
}

void StallWindow::PaintQuestion() {
  const QelMerchantListItem* ware = Filled(_askedSlot);
  if (!ware) return;
  // An empty field or a 0 is priced as one piece, so the question stays readable while the player
  // types.
  const int pieces = std::max(TypedAmount(), 1);
  const std::string what = Counted(pieces, ItemLabel(ware->ItemId).name);
  _confirmText->Set(fmt::format("{} {}\nfor {}?", _verb, what, PriceText(*ware, pieces)));
}

void StallWindow::Confirm() {
  const auto confirmed = _confirmed;  // a copy, since it may hide the box
  if (!confirmed) return;
  const int amount = TypedAmount();
  if (amount < 1 || amount > _most) return QelMsgBus::System(fmt::format("Amount must be 1-{}.", _most));
  confirmed(amount);
}
