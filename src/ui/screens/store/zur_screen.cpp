/*
 * Builds the shop's window with its five pages and keeps them in step with QelZurStore. Opening it
 * requests the catalogue, the balance and the refunds, and the store's change events then lead to
 * Rebuild, which redraws a list only if its page is in view. Buttons send their requests through
 * the game client, and purchases, refunds, exchanges and vouchers share one ZurOrder.
 * OnStoreResult hands the server's answer back to that order, so until then MayOrder refuses
 * another.
 */
#include "ui/screens/store/zur_screen.h"

#include "boot/settings.h"
#include "engine/base/text.h"
#include "kit/amount_text.h"
#include "model/chat/msg_bus.h"
#include "model/items/item_label.h"
#include "model/units/player_state.h"
#include "net/game_client/game_client.h"
#include "net/session/net_session.h"
#include "net/wire/sub_opcodes.h"
#include "ui/core/question.h"
#include "ui/screens/store/zur_buy_panel.h"
#include "ui/screens/store/zur_hud.h"
#include "ui/screens/store/zur_look.h"

using namespace zur_look;
using ZurWares::Money;

namespace {

// Counted from the arrival of an answer, not from the tap: see OnStoreResult and MayOrder.
constexpr double kDoubleTapSeconds = 0.5;

constexpr float kWidth = 1120, kHeight = 700, kCategoryWidth = 220, kStoreLeft = 228, kBottomBar = 52;
constexpr Vec2 kCardSize{200, 168};
constexpr Color kChosenCategory{0.35f, 0.28f, 0.12f, 0.95f}, kFeatured{0.28f, 0.22f, 0.10f, 0.95f};
constexpr Color kBadgeRed{0.78f, 0.12f, 0.10f};

struct PageNames {
  const char* page;
  const char* tab;
  const char* caption;
};
// Indexed by QelZurScreen::Page, so the rows must stand in the order of that enum, one for each
// page before PageCount.
constexpr PageNames kPages[] = {{"Store", "TabStore", "Store"},
                                {"Refund", "TabRefund", "Refund"},
                                {"Esn", "TabEsn", "ESN"},
                                {"Exchange", "TabEx", "Exchange"},
                                {"Basket", "TabBasket", "Basket"}};

constexpr Look kPageTab{.sprite = "tab_normal", .pressed = "tab_on", .size = 16, .style = FontStyle::Bold};

constexpr Place AtRight(float width, float height) { return Pinned({1, 0.5f}, {-12, 0}, width, height); }

Panel AddScroll(const Panel& page, std::string_view name, const Place& place, float spacing, float margin) {
  const Panel content = page.AddList(name, place, spacing, margin);
  // AddList returns the content, and the ScrollView sits on a node above it.
  content.node().Above<ScrollView>()->wheel = 28;
  return content;
}

void AddRemark(const Panel& list, std::string_view name, std::string_view text) {
  list.AddParagraph(name, Tall(60), text, Words(kCream, 18, Align::Center));
}

Panel AddRow(const Panel& list, std::string_view name, std::string_view text, float indent) {
  const Panel row = list.AddBox(name, Tall(40), look::Framed(kCard));
  // The 170 units kept free on the right hold a button of AtRight(150, 34), which with its margin
  // of 12 takes 162.
  AddRichText(row, "Label", Stretched(indent, 0, 170, 0), text, Words(kCream, 17));
  return row;
}

}  // namespace

QelZurScreen::QelZurScreen()
    : CodeWindow({.name = "Zur",
                  .place = Centred(kWidth, kHeight),
                  .layer = {.order = 8600, .match = 0.5f},
                  .frame = look::kFrame,
                  .behind = Behind::Dimmed}) {}

void QelZurScreen::Hide() {
  // A shop that does not exist is not created just to be closed.
  if (auto* shop = Instance()) shop->Close();
}

void QelZurScreen::ApplyVisualScale() {
  // This reaches a shop that already exists, while a later one takes the setting in Build.
  if (auto* shop = Instance()) shop->SetScale(QelSettings::ZurPanelScale);
}

// ---- Building

void QelZurScreen::Build(Panel window) {
  SetScale(QelSettings::ZurPanelScale);
  window.AddLabel("Title", At(64, 12, 400, 32), "Vaviv-Ov Orevo", Price(22));
  const Panel purse = window.AddBox("Purse", At(700, 26, 290, 46), look::kList);
  _cash =
      purse.AddLabel("Cash", Stretched(12, 0, 14, 0), "TC 0    TL 0", Words(kCream, 16, Align::Right, FontStyle::Bold));
  window.AddButton("Close", At(998, 26, 98, 46), "Close", kButton, [this] { Close(); });
  BuildTabs(window);
  window.AddLabel("Notice", At(40, kHeight - 35, kWidth - 80, 22),
                  "Wheel, cross exchange and item exchange stay closed.",
                  Words(kCream.WithAlpha(0.65f), 13, Align::Center));

  // The tabs end at 46 + 44 = 90, so the body starts at 92. Its lower inset of 36 ends it at 664,
  // just above the notice at 665.
  const Panel body = window.AddGroup("Body", Stretched(12, 92, 12, 36));
  for (size_t page = 0; page < PageCount; ++page) _pages[page] = body.AddGroup(kPages[page].page, Stretched());
  BuildStorePage(_pages[Store]);
  _refunds = AddScroll(_pages[Refund], "List", Stretched(), 6, 8);
  BuildEsnPage(_pages[Esn]);
  BuildExchangePage(_pages[Exchange]);
  BuildBasketPage(_pages[Basket]);
  // The panel keeps a pointer to _order, so a purchase begun there also holds back the basket,
  // refunds and exchanges here until it is answered.
  _buy = ZurBuyPanel::Build(window, _order);
  // This comes after all the parts are built, because some handlers, such as the one for the
  // basket's badge, touch them without asking whether the window is open.
  Listen();
}

void QelZurScreen::BuildTabs(const Panel& window) {
  // The page is captured by value, as the loop's variable is gone by the time a tab is pressed.
  // Tabs are 128 wide and 132 apart, so the fifth ends at 16 + 528 + 128 = 672, short of the purse
  // at 700.
  for (uint8_t page = 0; page < PageCount; ++page)
    _tabs[page] = window.AddButton(kPages[page].tab, At(16 + 132.f * page, 46, 128, 44), kPages[page].caption, kPageTab,
                                   [this, page] { ShowPage(Page(page)); });
  const Place corner{.min = {1, 1}, .max = {1, 1}, .pivot = Vec2(0.5f), .pos = {4, 4}, .size = {22, 22}};
  _badge = Panel(_tabs[Basket]->node(), *this).AddBox("Badge", corner, look::Framed(kBadgeRed));
  _basketBadge = _badge.AddLabel("Count", Stretched(), "0", Words(kWhite, 12, Align::Center, FontStyle::Bold));
}

void QelZurScreen::BuildStorePage(const Panel& page) {
  _cats = AddScroll(page, "Cats", {.min = {0, 0}, .max = {0, 1}, .size = {kCategoryWidth, 0}}, 4, 4);
  _search =
      page.AddInput("Search", {.max = {1, 1}, .pos = {kStoreLeft, -2}, .size = {-kStoreLeft, 32}}, "Search", kInput);
  // A change of the text renews the cards alone, since the categories do not depend on it.
  _search->onChange.Add(*this, [this](const std::string&) { RebuildStore(); });

  _grid = AddScroll(page, "Grid", Stretched(kStoreLeft, 40, 0, 0), 0, 8);
  // The list comes with a Stack, which would arrange the same children as the Grid, so it has to
  // go first.
  Destroy(*_grid.node().Get<Stack>());
  auto& cells = _grid.node().Add<Grid>();
  cells.columns = 4;
  cells.cell = kCardSize;
  cells.spacing = Vec2(8);
  cells.padding.left = 14;  // which puts the four columns into the middle
}

void QelZurScreen::BuildEsnPage(const Panel& page) {
  const Panel card =
      page.AddBox("Ground", Stretched(), look::kList).AddBox("Voucher", Centred(560, 250), look::kWindow);
  card.AddLabel("Hint", At(30, 38, 500, 30), "Enter the 20 character ESN code.", Words(kCream, 18, Align::Center));
  _esn = card.AddInput("Code", At(70, 88, 420, 48), "ESN", kInput);
  // The code is read at the press, not when the page is built.
  card.AddButton("Redeem", At(180, 160, 200, 50), "Redeem", kMainButton,
                 [this] { ZurWares::RedeemVoucher(_esn->Value(), _order); });
}

void QelZurScreen::BuildExchangePage(const Panel& page) {
  page.AddParagraph("Hint", At(12, 4, 1060, 40),
                    "Balance list from the server. One row updates your cash. Several rows are exchange offers.",
                    Words(kCream, 16));
  _offers = AddScroll(page, "List", Stretched(0, 48, 0, 0), 6, 8);
}

void QelZurScreen::BuildBasketPage(const Panel& page) {
  _basket = AddScroll(page, "List", Stretched(0, 0, 0, kBottomBar), 6, 8);
  const Panel bar = page.AddGroup("Bar", {.min = {0, 0}, .max = {1, 0}, .pivot = {0, 0}, .size = {0, kBottomBar}});
  _promo = bar.AddInput("Promo", At(4, 5, 360, 46), "Promotion key", kInput);
  bar.AddButton("Check", At(370, 5, 90, 46), "Check", kButton, [this] { CheckPromo(); });
  bar.AddButton("BuyBasket", At(474, 5, 140, 46), "Buy basket", kMainButton, [this] { BuyBasket(); });
  bar.AddButton("ClearBasket", At(620, 5, 84, 46), "Clear", kButton, QelZurStore::ClearBasket);
  _basketTotal = bar.AddParagraph("Total", At(710, 5, 350, 46), "Total  0", Price(16, Align::Right));
}

void QelZurScreen::Listen() {
  QelZurStore::CatalogChanged.Set(*this, &QelZurScreen::OnCatalog);
  QelZurStore::RefundChanged.Set(*this, [this] { Rebuild(Refund); });
  QelZurStore::OffersChanged.Set(*this, [this] {
    Rebuild(Exchange);
    RefreshCash();
  });
  QelZurStore::BasketChanged.Set(*this, [this] {
    // The badge sits on a tab that is seen from every page, so it is refreshed even when the
    // basket's own list is not.
    RefreshBasketBadge();
    Rebuild(Basket);
  });
  QelPlayerState::Current().Changed.Set(*this, [this] {
    // A closed window may skip this, because Opened reads the cash anew.
    if (IsOpen()) RefreshCash();
  });
  GameEvents().OnStoreResult.Set(*this, &QelZurScreen::OnStoreResult);
  GameEvents().OnCashChange.Set(*this, &QelZurScreen::ShowCash);
}

// ---- Opening and closing

void QelZurScreen::Opened() {
  // The two shops are not to stand open together, so opening this one dismisses the older.
  QelZurHud::Hide();
  _buy->Hide();
  // Without a connection the window still opens and shows what the store already holds.
  if (auto* game = GameClient(Gate::Connected)) {
    game->SendZurCatalogRequest();
    game->SendStoreBalanceRequest();
    game->SendZurRefundList();
  }
  RefreshCash();
  RefreshBasketBadge();
  ShowPage(_page);
}

void QelZurScreen::ShowPage(Page page) {
  // The page is remembered before the window is checked, so a page chosen before there is a window
  // is the one that Opened shows.
  _page = page;
  if (!Window()) return;
  for (size_t each = 0; each < PageCount; ++each) {
    _pages[each].node().SetActive(each == page);
    ShowChosen(*_tabs[each], each == page);
  }
  Rebuild(page);
}

void QelZurScreen::OpenBuy(uint32_t storeId) {
  // The panel exists only once Build has run.
  if (!_buy) return;
  _buy->Open(storeId);
}

// ---- The lists

void QelZurScreen::Rebuild(Page page) {
  // Skipping the unseen pages loses nothing, since ShowPage rebuilds a page when it comes into
  // view. The ESN page has no list and falls to the default.
  if (!IsOpen() || page != _page) return;
  switch (page) {
    case Store: RebuildCategories(); return RebuildStore();
    case Refund: return RebuildRefunds();
    case Exchange: return RebuildOffers();
    case Basket: return RebuildBasket();
    default: return;
  }
}

void QelZurScreen::RebuildCategories() {
  _cats.Clear();
  for (const ZurCategory& category : ZurWares::Categories()) {
    const bool chosen = category.id == _filter;
    const auto choose = [this, id = category.id] {
      _filter = id;
      // The whole page is rebuilt and not just the cards, so that the highlight moves to the
      // chosen category as well.
      Rebuild(Store);
    };
    Button& button = _cats.AddButton(fmt::format("Cat{}", category.id), Tall(34), "",
                                     look::Framed(chosen ? kChosenCategory : kCard), choose);
    // The button's own caption stays empty, and the name goes into a rich text, where its colour
    // marks show as colours.
    AddRichText({button.node(), *this}, "Label", Stretched(8, 0, 6, 0), category.name,
                Words(kCream, 17, Align::Left, chosen ? FontStyle::Bold : FontStyle::Plain));
  }
}

void QelZurScreen::RebuildStore() {
  _grid.Clear();
  // Category and search text apply together.
  const std::vector<ZurWare> wares = ZurWares::Matching(_filter, _search->Value());
  for (const ZurWare& ware : wares) AddCard(ware);
  if (wares.empty())
    _grid.AddLabel("Empty", {}, "The store list has not arrived.", Words(kCream, 15, Align::UpperLeft));
}

void QelZurScreen::AddCard(const ZurWare& ware) {
  // With a rim of 4 the frame is 64 + 8 = 72 wide, and (200 - 72) / 2 = 64 centres it on the card.
  // The glow below adds 4 on each side.
  constexpr float kFrame = 64 + 2 * kIconRim, kFrameLeft = (kCardSize.x - kFrame) / 2;
  const QelZurItemInfo& offer = ware.offer;
  // The card keeps the id alone, and the buy panel looks the offer up when it is pressed, so no
  // reference into the list of wares outlives this rebuild.
  Button& button =
      _grid.AddButton(fmt::format("Item{}", offer.Id), {}, "", look::Framed(offer.Featured ? kFeatured : kCard),
                      [this, id = offer.Id] { OpenBuy(id); });
  const Panel card(button.node(), *this);
  AddIcon(card, At(kFrameLeft, 10, kFrame, kFrame), offer.ItemId);
  if (offer.Featured) card.AddBox("Glow", At(kFrameLeft - 4, 6, kFrame + 8, kFrame + 8), look::kChosen);
  AddRichText(card, "Name", At(8, 85, kCardSize.x - 16, 40), (offer.Featured ? "★ " : "") + ware.name,
              Words(kCream, 16, Align::Center));
  const Panel tag = card.AddBox("Tag", At(8, 127, kCardSize.x - 16, 33), look::kList);
  tag.AddParagraph("Price", Stretched(), ZurWares::PriceLine(offer), Price(15, Align::Center));
}

void QelZurScreen::RebuildRefunds() {
  _refunds.Clear();
  if (QelZurStore::Refunds.empty()) AddRemark(_refunds, "Empty", "No refundable items.");
  for (const QelZurRefundItem& item : QelZurStore::Refunds) {
    const std::string text = fmt::format("{}    {}", ItemLabel(item.ItemId).name, Money(item.Price, item.BuyType));
    // The indent of 58 clears the icon, which ends at 14 + 34 = 48.
    const Panel row = AddRow(_refunds, fmt::format("Refund{}", item.Serial), text, 58);
    AddIcon(row, At(14, 3, 34, 34), item.ItemId);
    row.AddButton("Return", AtRight(150, 34), "Return", kButton, [this, serial = item.Serial] { ReturnItem(serial); });
  }
}

void QelZurScreen::RebuildOffers() {
  _offers.Clear();
  const auto& offers = QelZurStore::Offers;
  if (offers.empty()) return AddRemark(_offers, "Empty", "No balance list yet.");
  // The number of entries decides the meaning: a single one is the player's balance and gets no
  // button, while several are offers to choose from.
  if (offers.size() == 1)
    return AddRemark(
        _offers, "Wallet",
        fmt::format("Cash updated. TL {}    TC {}", Grouped(offers[0].Balance), Grouped(offers[0].GameCash)));
  for (const QelZurBalanceOffer& offer : offers) {
    const std::string text =
        fmt::format("{}    {} TL    {} TC", offer.Index, Grouped(offer.Balance), Grouped(offer.GameCash));
    // The offer is copied into the button, so what is asked and sent matches the row even if the
    // list has been replaced meanwhile.
    AddRow(_offers, fmt::format("Offer{}", offer.Index), text, 16)
        .AddButton("Do", AtRight(150, 34), "Exchange", kButton, [this, offer] { AskToExchange(offer); });
  }
}

void QelZurScreen::RebuildBasket() {
  _basket.Clear();
  if (QelZurStore::Basket.empty()) AddRemark(_basket, "Empty", "Basket is empty.");
  for (const QelZurBasketLine& line : QelZurStore::Basket) AddBasketRow(line);
  _basketTotal->Set("Total  " + ZurWares::FormatTotals(QelZurStore::Basket));
}

void QelZurScreen::AddBasketRow(const QelZurBasketLine& line) {
  // A line whose offer is not in the catalogue shows only its count, such as x3. Otherwise the
  // unit price comes before the count and the line's total after it.
  std::string price = "x" + Grouped(line.Count);
  if (const QelZurItemInfo* offer = ZurWares::TryItem(line.StoreItemId))
    price = fmt::format("{}   {}   {}", Money(offer->Price, offer->WirePriceType), price,
                        Money(ZurWares::Total(offer->Price, line.Count), offer->WirePriceType));
  const Panel row = _basket.AddBox(fmt::format("Line{}", line.StoreItemId), Tall(56), look::Framed(kCard));
  AddIcon(row, At(14, 2, 44 + 2 * kIconRim, 44 + 2 * kIconRim), line.ItemId);
  AddRichText(row, "Name", At(78, 5, 800, 24), ItemLabel(line.ItemId).name, Words(kCream, 17));
  row.AddLabel("Price", At(78, 28, 800, 22), price, Price(16));
  row.AddButton("Remove", AtRight(150, 46), "Remove", kButton,
                [id = line.StoreItemId] { QelZurStore::RemoveBasket(id); });
}

void QelZurScreen::RefreshBasketBadge() {
  int64_t pieces = 0;
  // The sum is 64 bits wide, so large counts cannot overflow it, and a negative count adds
  // nothing. Counts of 3, -1 and 2 give 5, while 250 pieces show as 99. At 0 the badge is hidden.
  for (const QelZurBasketLine& line : QelZurStore::Basket) pieces += std::max(line.Count, 0);
  _badge.node().SetActive(pieces > 0);
  _basketBadge->Set(std::to_string(std::min<int64_t>(pieces, 99)));
}

void QelZurScreen::RefreshCash() {
  ShowCash(QelPlayerState::Current().TovrikCash, QelPlayerState::Current().TlBalance);
}

void QelZurScreen::ShowCash(uint32_t cash, uint32_t balance) {
  _cash->Set(fmt::format("TC {}    TL {}", Grouped(cash), Grouped(balance)));
}

// ---- Requests and answers

void QelZurScreen::CheckPromo() {
  // The check needs a key, whereas BuyBasket sends the field as it is, even when empty.
  if (Blank(_promo->Value())) return QelMsgBus::System("Enter a promotion key.");
  if (auto* game = GameClient(Gate::Connected)) game->SendPromotionCheck(Trim(_promo->Value()));
}

void QelZurScreen::BuyBasket() {
  if (!MayOrder(QelStoreOpcode::BuyBasket)) return;
  auto* game = GameClient(Gate::Connected);
  if (!game) return QelMsgBus::System("Not connected.");
  if (QelZurStore::Basket.empty()) return QelMsgBus::System("Basket is empty.");
  // Begin follows every refusal above it, so the order never waits for a request that was not
  // sent. It precedes the send, so a second press finds the order busy.
  _order.Begin(QelStoreOpcode::BuyBasket);
  game->SendZurBasket(Trim(_promo->Value()), QelZurStore::Basket);
}

void QelZurScreen::AskToExchange(const QelZurBalanceOffer& offer) {
  QelQuestion::Ask(fmt::format("Pay {} TL for {} TC?", Grouped(offer.Balance), Grouped(offer.GameCash)),
                   [self = Ref(*this), offer] {
                     // The question may still stand when the window is gone, so the callback holds
                     // a Ref and tests it.
                     if (self) self->ExchangeBalance(offer);
                   });
}

void QelZurScreen::ExchangeBalance(const QelZurBalanceOffer& offer) {
  auto* game = GameClient(Gate::Connected);
  // Tested here and not when the question is put, because the connection or the order can change
  // before the player agrees.
  if (!game || !MayOrder(QelStoreOpcode::BalanceExchange)) return;
  _order.Begin(QelStoreOpcode::BalanceExchange);
  game->SendBalanceExchange(int32_t(offer.Index), offer.Balance, offer.GameCash);
}

void QelZurScreen::ReturnItem(uint64_t serial) {
  auto* game = GameClient(Gate::Connected);
  // A press during another order is dropped without a message.
  if (!game || !MayOrder(QelStoreOpcode::Refund)) return;
  _order.Begin(QelStoreOpcode::Refund);
  game->SendZurRefundReturn(serial);
}

// The basket shows the catalogue's prices too.
void QelZurScreen::OnCatalog() {
  // A closed window needs none of this: Opened hides the buy panel and rebuilds the page.
  if (!IsOpen()) return;
  RefreshCash();
  Rebuild(Store);
  // Of these two rebuilds at most one does any work, since only one page is in view.
  Rebuild(Basket);
  _buy->FollowCatalog();
}

void QelZurScreen::OnStoreResult(uint8_t sub, uint8_t) {
  // Only an answer that the order takes starts the pause. If a basket purchase is answered,
  // another one 0.3 seconds later is refused by MayOrder, while a refund at that moment passes
  // because its sub differs.
  if (_order.Take(sub)) {
    _answered = sub;
    _justAnswered.Start(kDoubleTapSeconds);
  }
  // The cash is shown anew after any store result, whether or not it was the awaited one.
  RefreshCash();
}
