/*
 * Looks up the parts of the exported shop by name once, in Bind, and from then on writes what the
 * caller hands over into the references it kept. The Show calls fill wares, page, bag and total,
 * while the dialogs either open or report that they can't, so that the caller can go on without
 * asking. Bind has to run first, as the slot lists are empty until then. The one piece of dialog
 * state is the callback given to AskAmount, which is run again whenever the amount field changes.
 */
#include "ui/screens/shop/npc_trading_view.h"

#include "kit/amount_text.h"
#include "model/units/player_state.h"
#include "ui/core/kit/optional_element.h"
#include "ui/core/kit/slot_cell.h"
#include "ui/core/ui_gold_labels.h"
#include "ui/core/ui_icons.h"
#include "ui/screens/inventory/inv_slot_view.h"
#include "ui/screens/shop/shop_window.h"

namespace {

using Slot = NpcTradingView::Slot;

constexpr Color kPlainFrame{0.12f, 0.10f, 0.08f, 0.85f};
constexpr Color kMarkedFrame{0.85f, 0.7f, 0.15f, 0.95f};
constexpr Color kMoneyColor{1, 0.92f, 0.35f};
constexpr float kMoneySize = 15;
constexpr float kCoinSize = 16;

template <class T>
Ref<T> FirstBelow(const Node& root, std::string_view name) {
  return PartBelow<T>(root.Find(name));
}

// The container may hold plain objects, too.
std::vector<Slot> BindSlots(Node* container, int count, Component& owner) {
  // Uses the container's own children that have a rect, in their order and up to `count`, then
  // adds boxes for the rest. With 20 such children and a count of 24, slot_20 to slot_23 are
  // added. Children beyond `count` stay unbound, and a missing container gives an empty list.
  std::vector<Slot> slots;
  if (!container) return slots;
  const auto add = [&](Node& slot) { slots.push_back({.node = slot, .icon = slot.Below<TexImage>()}); };
  for (Node* child : container->Children())
    if (child->rect && std::ssize(slots) < count) add(*child);
  while (std::ssize(slots) < count) {
    const Panel added =
        Panel(*container, owner).AddBox(fmt::format("slot_{}", slots.size()), {}, {.color = kPlainFrame});
    // The image is made before add() runs, because add() looks for the icon below the slot. It
    // takes no hits, which leaves those to the box around it.
    added.AddImage("Icon", Stretched(2, 2, 2, 2)).hit = false;
    add(added.node());
  }
  return slots;
}

void BindBagParts(Slot& slot) {
  using namespace QelInvSlotView;
  slot.frame = slot.node->Get<Image>();
  slot.count = EnsureLabel(*slot.node, "QelStack", Align::LowerRight, kCountColor);
  slot.plus = EnsureLabel(*slot.node, "QelPlus", Align::UpperRight, kPlusColor);
  // QelStack shows the stack size, so the layout's own number would stand there twice.
  if (auto ownCount = slot.node->Find("Count")) ownCount->SetActive(false);
}

// An id of 0 and an item without an icon both end up fully transparent, so the slot looks empty
// without being deactivated.
void ShowIcon(const Slot& slot, uint32_t itemId) {
  if (!slot.icon) return;
  const auto icon = itemId ? QelUiIcons::OfItem(itemId) : nullptr;
  QelUiIcons::Put(*slot.icon, icon);
  slot.icon->color = icon ? kWhite : kClear;
}

// An absent panel gives an empty Question, whose Ask then returns false.
NpcTradingView::Question BindQuestion(const Node& root, std::string_view name) {
  const auto panel = root.Find(name);
  if (!panel) return {};
  const auto header = FirstBelow<Text>(*panel, "Header (1)");
  if (header) header->color = kWhite;
  return {.panel = panel, .name = header, .price = FirstBelow<Text>(*panel, "Price")};
}

void StyleMoney(Text& text) {
  QelUiGoldLabels::StyleText(text, kMoneySize, Align::Left);
  text.color = kMoneyColor;
}

void PlaceGold(Text& gold, const Node& coins) {
  constexpr float kCoinX = 200;
  constexpr float kGap = 4;
  StyleMoney(gold);
  const auto coin = coins.Child("Image");
  // When the label sits on the coins node itself, the coin is its child, and moving the label
  // would drag the coin along. Otherwise the coin goes to x 200 and the label to 200 + 16 + 4 =
  // 220.
  if (!coin || !coin->rect || &gold.node() == &coins) return;
  Pinned({0, 0.5f}, {kCoinX, 0}, kCoinSize, kCoinSize).Put(*coin->rect);
  Pinned({0, 0.5f}, {kCoinX + kCoinSize + kGap, 0}, 110, 18).Put(*gold.node().rect);
}

// The coin is a child of the total and is pinned 18 to the left of its left edge, so it follows
// when ShowTotal changes the width.
void PlaceTotalCoin(const Text& total) {
  const auto coin = total.node().Child("Image");
  if (!coin || !coin->rect) return;
  Pinned({0, 0.5f}, {-kCoinSize - 2, 0}, kCoinSize, kCoinSize).Put(*coin->rect);
}

void Present(Node& dialog) {
  dialog.SetActive(true);
  dialog.SetIndex(-1);
}

}  // namespace

void NpcTradingView::Bind(Node& root, Component& owner) {
  wareContainer = root.Find("SellerContent");
  bagContainer = root.Find("MyInventory");
  wares = BindSlots(wareContainer.get(), ShopWindow::ShopSlots, owner);
  bag = BindSlots(bagContainer.get(), ShopWindow::BagSlots, owner);
  std::ranges::for_each(bag, BindBagParts);

  _gold = FirstBelow<Text>(root, "Coins");
  _weight = FirstBelow<Text>(root, "Weight");
  _page = FirstBelow<Text>(root, "SayfaDegis");
  _total = FirstBelow<Text>(root, "SelectedPrice");
  // This pass over the whole root comes first, so that the money style set below is what the two
  // labels keep.
  QelUiGoldLabels::Apply(root);
  // The second lookup can be dereferenced, since _gold was itself found through "Coins".
  if (_gold) PlaceGold(*_gold, *root.Find("Coins"));
  if (_total) StyleMoney(*_total);
  if (_total) PlaceTotalCoin(*_total);

  amountPanel = root.Find("AmontPanel");
  _amount = FirstBelow<InputField>(root, "AmontPanel");
  _amountText = amountPanel ? FirstBelow<Text>(*amountPanel, "Question") : nullptr;
  // The handler holds this view's address, so the view must not be moved or copied elsewhere after
  // Bind.
  if (_amount) _amount->onChange.Set(owner, [this](const std::string&) { ShowAmountQuestion(); });
  sellQuestion = BindQuestion(root, "DoYouWantToSell");
  buyQuestion = BindQuestion(root, "DoYouWantToBuy");
}

void NpcTradingView::ShowWares(const std::function<uint32_t(int)>& wareAt) const {
  for (int i = 0; i < std::ssize(wares); ++i) ShowIcon(wares[i], wareAt(i));
}

// Pages count from 0 inside and from 1 on screen: page 0 of 3 reads "1 / 3".
void NpcTradingView::ShowPage(int page, int pages) const { SetText(_page, fmt::format("{} / {}", page + 1, pages)); }

void NpcTradingView::ShowBag(const std::function<bool(int)>& isMarked) const {
  const auto& player = QelPlayerState::Current();
  // BindSlots never returns more than ShopWindow::BagSlots entries, so the index into the
  // inventory stays between 0 and 27.
  for (int i = 0; i < std::ssize(bag); ++i) {
    ShowIcon(bag[i], player.Inventory[i].ItemId);
    WriteStackLabels(bag[i].count.get(), bag[i].plus.get(), player.Inventory[i]);
    if (bag[i].frame) bag[i].frame->color = isMarked(i) ? kMarkedFrame : kPlainFrame;
  }
  SetText(_gold, Grouped(player.Gold));
  SetText(_weight, OutOf(player.Weight, player.WeightMax));
}

void NpcTradingView::ShowTotal(int64_t gold) const {
  if (!_total) return;
  _total->Set(Grouped(gold));
  // The width follows the text, which keeps the coin close to the figures: a text 60 wide gets 62,
  // and one of 140 is held at 100.
  const float width = std::clamp(_total->Preferred().x + 2, 12.f, 100.f);
  Pinned({1, 0.5f}, {-8, 0}, width, 18).Put(*_total->node().rect);
}

// ---- Dialogs

bool NpcTradingView::Question::Ask(std::string_view what, Color color, int64_t gold) const {
  // Nothing is written or shown without a panel, and the caller learns that nobody was asked.
  if (!panel) return false;
  SetText(name, what);
  if (name) name->color = color;
  SetText(price, Grouped(gold));
  Present(*panel);
  return true;
}

bool NpcTradingView::AskAmount(int suggested, std::function<std::string(int)> question) {
  if (!amountPanel) return false;
  // Stored before the field gets its number, so that a change handler running on the way already
  // words the new question.
  _amountQuestion = std::move(question);
  Present(*amountPanel);
  if (_amount) {
    _amount->Set(std::to_string(suggested));
    _amount->Focus();
  }
  // Called directly as well, so that the question also appears in a layout without an amount
  // field.
  ShowAmountQuestion();
  return true;
}

void NpcTradingView::ShowAmountQuestion() const {
  // No limit applies while the player types. The callback sees the amount as typed, and the caller
  // sets the real limit when it reads Amount(max).
  if (_amountQuestion) SetText(_amountText, _amountQuestion(Amount(INT32_MAX)));
}

int NpcTradingView::Amount(int max) const {
  const auto typed = _amount ? BoundedAmount(_amount->Value(), max) : std::nullopt;
  // A missing field, unreadable text and 0 all count as 1. The result is at least 1 even for a
  // `max` below 1, so a caller with nothing to trade has to stop earlier.
  return std::max(int(typed.value_or(1)), 1);
}

void NpcTradingView::HideDialogs() const {
  for (const auto& dialog : {amountPanel, sellQuestion.panel, buyQuestion.panel})
    if (dialog) dialog->SetActive(false);
}
