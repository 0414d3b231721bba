/*
 * Shows the offers of the cash shop as cards, filtered by category and search text, and sends
 * purchases and voucher codes to the server. RebuildList copies a template card for each matching
 * offer; a press on a card fills the buy panel through ItemSatinAlShow, and TryPurchase checks the
 * offer again before sending it. Enabled must run Wire first, which finds the parts of the layout
 * by name, once, and copes with many of them being absent. Answers come back as events: a new
 * catalogue rebuilds the lists, and a store result ends the pending order.
 */
#include "ui/screens/store/zur.h"

#include "engine/assets/fields.h"
#include "kit/amount_text.h"
#include "model/chat/msg_bus.h"
#include "model/items/item_label.h"
#include "model/texts/zarn_tables.h"
#include "model/trade/exchange_state.h"
#include "model/units/player_state.h"
#include "net/game_client/game_client.h"
#include "net/session/net_session.h"
#include "net/wire/sub_opcodes.h"
#include "ui/core/kit/find_element.h"
#include "ui/core/kit/optional_element.h"
#include "ui/core/kit/panel.h"
#include "ui/core/kit/window_frame.h"
#include "ui/core/ui_icons.h"
#include "ui/screens/store/zur_hud.h"

namespace {

using Names = std::initializer_list<std::string_view>;

constexpr int32_t kMostPieces = 28;
constexpr double kBusySeconds = 1.5;
constexpr std::string_view kEpinPanel = "EnterEPin";
constexpr Color kChosenCategory{0.35f, 0.28f, 0.12f, 0.95f}, kCategory{0.12f, 0.12f, 0.12f, 0.85f};

// This shop knows two currencies only.
std::string PriceLabel(uint64_t amount, uint8_t priceType) {
  // Any type but 0 is treated as balance. WhyNotToBuy and ApplyVisuals split the types the same
  // way, so the price shown and the purse checked agree.
  return ZurWares::Money(amount, priceType != 0 ? ZurWares::kBalance : ZurWares::kCash);
}

void PutIcon(const Ref<Image>& image, std::shared_ptr<Sprite> icon) {
  if (!image) return;
  // Must come before the move, which leaves icon empty and would switch the image off.
  image->SetEnabled(bool(icon));
  image->sprite = std::move(icon);
  image->keepAspect = true;
}

// What the layout has stored on the button is dropped too.
void WireButton(const Ref<Button>& button, ZUR& shop, std::function<void()> action) {
  if (!button) return;
  // Fields offers methods such as TryPurchase to the layout by name; a stored call left in place
  // could run beside the new action on the same press.
  button->storedClick.clear();
  OnClick(button->node(), shop, std::move(action));
}

void WireNamedUnder(Node& root, Names names, ZUR& shop, const std::function<void()>& action) {
  // The names are alternative spellings. Those the layout lacks are skipped, and if several exist
  // they all get the same action.
  for (std::string_view name : names) WireButton(PartOf<Button>(root.Find(name)), shop, action);
}

void HideNamedUnder(Node& root, Names names) {
  for (std::string_view name : names) SetActive(root.Find(name), false);
}

bool IsBuyButton(Node& element) {
  if (!ContainsFold(element.Name(), "HonorCash") && !EqualFold(element.Name(), "Buy")) return false;
  // The walk starts at the element itself and goes up to the root. A "Buy" inside EnterEPin is
  // turned down here, because WireEpinPanel makes that one redeem a code.
  for (const Node* above = &element; above; above = above->Parent())
    if (above->Name() == kEpinPanel || above->Name() == "Cikan") return false;
  return true;
}

// Goes through the whole subtree, so buy buttons are found at any depth and also when several
// share a name.
void WireBuyButtons(Node& element, ZUR& shop) {
  if (IsBuyButton(element)) WireButton(element.Get<Button>(), shop, [&shop] { shop.TryPurchase(); });
  for (Node* child : element.Children()) WireBuyButtons(*child, shop);
}

void RequestCatalogIfNeeded() {
  auto* game = GameClient(Gate::Connected);
  if (!game) return;
  // The catalogue is fetched until it is ready, but the balance is asked for each time, as it can
  // change between two visits.
  if (!QelZurStore::CatalogReady) game->SendZurCatalogRequest();
  game->SendStoreBalanceRequest();
}

// Cards carry the store id as text. Text that is no number gives null, just like an id the
// catalogue does not know.
const QelZurItemInfo* OfferOf(std::string_view storeId) {
  const auto id = Parse<uint32_t>(storeId);
  return id ? ZurWares::TryItem(*id) : nullptr;
}

// Empty when the player may buy so many.
std::string WhyNotToBuy(const QelZurItemInfo& offer, int32_t quantity) {
  const QelPlayerState& player = QelPlayerState::Current();
  const uint64_t total = ZurWares::Total(offer.Price, quantity);
  // The checks run in order and the first that fails supplies the message, so a dead player hears
  // of that before any lack of money.
  if (player.IsDead) return "Cannot use Power Up Store while dead.";
  if (offer.PriceType != 0 && player.TlBalance < total)
    return fmt::format("Insufficient TL Balance. Need {} TL, you have {}.", Grouped(total), Grouped(player.TlBalance));
  if (offer.PriceType == 0 && player.TovrikCash < total)
    return fmt::format("Insufficient Tovrik Cash. Need {} TC, you have {}.", Grouped(total),
                       Grouped(player.TovrikCash));
  const auto bag = QelExchangeState::Current().BagWithOffers();
  if (std::ranges::count_if(bag, &QelItemData::IsEmpty) <= quantity) return "Not enough inventory space.";
  // TryPurchase uses the game client without testing it, relying on this check having passed just
  // before.
  return GameClient(Gate::Connected) ? "" : "Not connected.";
}

}  // namespace

void ZurIcons::Fields(FieldList& f) { f("name", &ZurIcons::name)("esyaIcon", &ZurIcons::esyaIcon); }

// The strings are the names by which layout data reaches these members and methods, so a member
// can be renamed here but its string has to stay.
void ZUR::Fields(FieldList& f) {
  f("TCText", &ZUR::TCText)("NoItemIcon", &ZUR::NoItemIcon)("zurIcons", &ZUR::zurIcons);
  f("ItemsParent", &ZUR::ItemsParent)("itemOrginal", &ZUR::itemOrginal);
  f("satinAlPanel", &ZUR::satinAlPanel)("satinAlIcon", &ZUR::satinAlIcon);
  f("satinAlIsim", &ZUR::satinAlIsim)("satinAlAciklama", &ZUR::satinAlAciklama);
  f("satinAlFiyat", &ZUR::satinAlFiyat)("satinAlMiktar", &ZUR::satinAlMiktar)("satinAlToplam", &ZUR::satinAlToplam);
  f("ePinButton", &ZUR::ePinButton)("searchBar", &ZUR::searchBar);
  f.Call<&ZUR::ShowMall>("ShowMall").Call<&ZUR::ZurYukle>("ZurYukle").Call<&ZUR::SearchItem>("SearchItem");
  f.Call<&ZUR::Close>("Close").Call<&ZUR::TryPurchase>("TryPurchase");
}

// ---- Showing and hiding

void ZUR::Enabled() {
  // Comes first because the lines below need its work: the hidden template card, the category row
  // and the buy panel's component.
  Wire();
  QelZurStore::CatalogChanged.Set(*this, &ZUR::OnCatalogChanged);
  QelPlayerState::Current().Changed.Set(*this, &ZUR::RefreshCash);
  GameEvents().OnPpCardResult.Set(*this, &ZUR::OnPpCardResult);
  ZurYukle();
  RebuildCategories();
  HideBuy();
}

// The store result bound in Wire is not dropped, so the answer to a purchase still ends the order
// while the shop is hidden.
void ZUR::Disabled() {
  QelZurStore::CatalogChanged.Drop(*this);
  QelPlayerState::Current().Changed.Drop(*this);
  GameEvents().OnPpCardResult.Drop(*this);
}

void ZUR::ShowMall() {
  node().SetActive(true);
  ZurYukle();
}

void ZUR::ZurYukle() {
  // The answers arrive later, so the calls below show what is known now; OnCatalogChanged rebuilds
  // the lists when the catalogue comes in.
  RequestCatalogIfNeeded();
  RefreshCash();
  RebuildList();
}

void ZUR::Close() {
  HideBuy();
  node().SetActive(false);
  QelZurHud::Hide();
}

// ---- Binding the layout

void ZUR::Wire() {
  // Enabled runs every time the shop is shown, but the layout has to be bound just once.
  if (std::exchange(_wired, true)) return;
  // Ends the pending order of that kind whatever the result was. Update then notices and unblocks
  // the buy panel.
  GameEvents().OnStoreResult.Set(*this, [this](uint8_t sub, uint8_t) { _order.Take(sub); });
  // The template stays hidden in the layout; RebuildList switches on the copies it makes.
  SetActive(itemOrginal, false);
  if (satinAlPanel) _satinAl = satinAlPanel->Below<ZurSatinAl>();
  HideBuy();
  if (searchBar) {
    // The list follows each keystroke as well as the end of editing. Clearing first drops what the
    // layout had attached.
    for (auto* event : {&searchBar->onChange, &searchBar->onEndEdit}) {
      event->Clear();
      event->Add(*this, [this](const std::string&) { RebuildList(); });
    }
  }
  WireNamedUnder(node(), {"X", "x", "Close", "Kapat", "btn_close", "BtnClose", "kapat", "Exit", "Cikis"}, *this,
                 [this] { Close(); });
  WireNamedUnder(node(), {"Search", "Ara", "btn_search"}, *this, [this] { SearchItem(); });
  if (ePinButton) OnClick(*ePinButton, *this, &ZUR::ToggleEpin);
  WireBuyPanel();
  WireEpinPanel();
  EnsureCategoryRow();
  HideNamedUnder(node(), {"Refund", "Gift", "GiftRow", "RefundPanel"});
}

void ZUR::WireBuyPanel() {
  if (!satinAlPanel) return;
  MarkQuestion(*satinAlPanel, [this] { HideBuy(); });
  WireNamedUnder(*satinAlPanel, {"Buy HonorCash"}, *this, [this] { TryPurchase(); });
  WireNamedUnder(*satinAlPanel, {"Kapat", "Close", "X", "Cancel", "Iptal"}, *this, [this] { HideBuy(); });
  WireNamedUnder(*satinAlPanel, {"+"}, *this, [this] { ChangeQty(+1); });
  WireNamedUnder(*satinAlPanel, {"-"}, *this, [this] { ChangeQty(-1); });
  WireBuyButtons(*satinAlPanel, *this);
  if (_satinAl) WireButton(_satinAl->buton, *this, [this] { TryPurchase(); });
  HideNamedUnder(*satinAlPanel, {"Gift", "GiftRow", "Hediye"});
}

void ZUR::WireEpinPanel() {
  const Ref<Node> panel = node().Find(kEpinPanel);
  if (!panel) return;
  const auto cancel = [panel] { SetActive(panel, false); };
  MarkQuestion(*panel, cancel);
  WireNamedUnder(*panel, {"Cancel"}, *this, cancel);
  WireNamedUnder(*panel, {"Buy", "Onayla", "Confirm"}, *this, [this] { RedeemEpin(); });
}

void ZUR::EnsureCategoryRow() {
  // The first name found wins. If the layout has none of them, a row of its own is built under
  // "Sag", or under the window itself when that is missing too.
  for (std::string_view name : {"Categories", "Kategori", "Kategoriler", "Tabs", "CatRow"})
    if (!_catRow) _catRow = node().Find(name);
  if (_catRow) return;
  const Ref<Node> side = node().Find("Sag");
  const Place place{.min = {0.08f, 0.04f}, .max = {0.92f, 0.28f}, .pivot = Vec2(0.5f)};
  _catRow = Panel(side ? *side : node(), *this).AddGroup("Categories", place).node();
  auto& stack = _catRow->Add<Stack>();
  stack.spacing = 4;
  stack.padding = {4, 4, 4, 4};
  stack.align = {0.5f, 1};
  stack.controlWidth = stack.expandWidth = true;
}

// ---- The lists

void ZUR::OnCatalogChanged() {
  // An offer that has left the catalogue does not close the buy panel below; TryPurchase looks the
  // id up again and refuses it.
  RebuildList();
  RebuildCategories();
  RefreshCash();
  // What is paid must be what the buy panel shows.
  if (const auto* offer = ZurWares::TryItem(_selected.Id); offer && !ZurWares::SameDeal(*offer, _selected)) HideBuy();
}

void ZUR::RebuildCategories() {
  DestroyAll(_catButtons);
  if (!_catRow) return;
  for (const ZurCategory& category : ZurWares::Categories()) AddCategoryButton(category);
}

void ZUR::AddCategoryButton(const ZurCategory& category) {
  constexpr float kWidth = 110, kSmallestText = 10;
  // Rebuilding the categories moves the highlight, but it destroys the very button that was
  // pressed, so it comes last and nothing may follow it. The id is captured by value, since the
  // category list does not outlast the building of the row.
  const auto choose = [this, id = category.id] {
    _filterCat = id;
    RebuildList();
    RebuildCategories();
  };
  const Look face = look::Framed(category.id == _filterCat ? kChosenCategory : kCategory);
  Node& button = Panel(*_catRow, *this)
                     .AddButton(fmt::format("Cat_{}", category.id), At(0, 0, kWidth, 32), "", face, choose)
                     .node();
  Panel(button, *this).AddLabel("Label", Stretched(), category.name, {.text = kWhite}).smallest = kSmallestText;
  _catButtons.push_back(button);
}

void ZUR::RebuildList() {
  DestroyAll(_spawned);
  // Cleared together with the cards, and before the early return, so that no entry is left for a
  // destroyed card.
  ItemList.clear();
  if (!ItemsParent || !itemOrginal) return;
  for (const ZurWare& ware : ZurWares::Matching(_filterCat, searchBar ? searchBar->Value() : "")) {
    Node& card = Copy(*itemOrginal, ItemsParent.get());
    card.SetName(fmt::format("ZurItem_{}", ware.offer.Id));
    card.SetActive(true);
    ZurItem& item = card.Need<ZurItem>();
    // Bind sets the id under which the card is entered into ItemList below, so the two cannot
    // change places.
    item.Bind(*this, ware.offer, IconOf(ware.offer.ItemId, ware.name));
    _spawned.push_back(card);
    ItemList[item.id] = item;
  }
}

std::shared_ptr<Sprite> ZUR::IconOf(uint32_t itemId, std::string_view name) {
  // An icon set in the layout for the item's name, compared without regard to case, goes before
  // the item's own icon. After that comes the icon id of the label, or the item id if that is 0.
  for (const ZurIcons& other : zurIcons)
    if (other.esyaIcon && !other.name.empty() && EqualFold(other.name, name)) return other.esyaIcon;
  const uint32_t iconId = ItemLabel(itemId).iconId;
  return SpriteFromItem(iconId != 0 ? iconId : itemId);
}

std::shared_ptr<Sprite> ZUR::SpriteFromItem(uint32_t iconId) {
  if (const auto known = _iconCache.find(iconId); known != _iconCache.end()) return known->second;
  const auto texture = QelUiIcons::GetItemIcon(iconId);
  if (!texture) return NoItemIcon;
  return _iconCache[iconId] = Sprite::Make(texture);
}

void ZUR::RefreshCash() {
  const QelPlayerState& player = QelPlayerState::Current();
  SetText(TCText, Grouped(player.TovrikCash));
  const Ref<Node> purse = node().Find("DinarCash");
  if (!purse) return;
  purse->SetActive(true);
  // The amount sits in a child called "Cash" in some layouts and "Text (1)" in others.
  const Ref<Node> amount = purse->Child("Cash");
  SetText(PartOf<Text>(amount ? amount : purse->Child("Text (1)")), Grouped(player.TlBalance));
}

// ---- Buying

void ZUR::ItemSatinAlShow(const std::string& name, const std::string& description, const std::string& id,
                          const std::string& price, const std::string&, std::shared_ptr<Sprite> icon) {
  SetActive(satinAlPanel, true);
  // Wire may have found no component under the panel, so it is looked for once more before the
  // panel is filled.
  if (!_satinAl && satinAlPanel) _satinAl = satinAlPanel->Below<ZurSatinAl>();
  if (_satinAl) {
    _satinAl->id = id;
    _satinAl->amount = 1;
    _satinAl->AktifEtButonu();
  }
  const QelZurItemInfo* offer = OfferOf(id);
  // For an id the catalogue lacks, the panel still shows the card's price, or 0 if that is no
  // number. The purchase itself goes by the id and is refused.
  _selected = offer ? *offer : QelZurItemInfo{.Price = Parse<uint32_t>(price).value_or(0)};
  PutIcon(satinAlIcon, icon ? std::move(icon) : NoItemIcon);
  SetText(satinAlIsim, name);
  // Switched on before the text is set, because ToRichText turns the description into markup.
  if (satinAlAciklama) satinAlAciklama->rich = true;
  SetText(satinAlAciklama, QelZarnTables::ToRichText(description));
  RefreshBuyTotals();
}

void ZUR::HideBuy() { SetActive(satinAlPanel, false); }

void ZUR::ChangeQty(int step) {
  if (!_satinAl) return;
  // Added in 64 bits, since amount can also be set by the layout and the largest 32-bit value plus
  // 1 would overflow. At 28 a step up stays at 28, and at 1 a step down stays at 1.
  _satinAl->amount = int32_t(std::clamp<int64_t>(int64_t{_satinAl->amount} + step, 1, kMostPieces));
  RefreshBuyTotals();
}

void ZUR::RefreshBuyTotals() {
  const int32_t quantity = _satinAl ? std::max(_satinAl->amount, 1) : 1;
  SetText(satinAlFiyat, PriceLabel(_selected.Price, _selected.PriceType));
  SetText(satinAlMiktar, Grouped(quantity));
  SetText(satinAlToplam, PriceLabel(ZurWares::Total(_selected.Price, quantity), _selected.PriceType));
}

void ZUR::TryPurchase() {
  if (Buying()) return;
  // Looks the offer up afresh instead of using _selected, so the checks below use the price and
  // currency of the current catalogue.
  const QelZurItemInfo* offer = _satinAl ? OfferOf(_satinAl->id) : nullptr;
  if (!offer || offer->Id == 0) return ShowBuyError("Purchase invalid. Item not found.");
  const int32_t quantity = std::clamp(_satinAl->amount, 1, kMostPieces);
  if (const std::string why = WhyNotToBuy(*offer, quantity); !why.empty()) return ShowBuyError(why);
  // The block stays up until Update finds that Buying has ended. The order is begun before the
  // request goes out, so that the answer finds it.
  SetActive(_satinAl->loadingBlock, true);
  _satinAl->amount = quantity;
  _order.Begin(QelStoreOpcode::Buy);
  _justBought.Start(kBusySeconds);
  GameClient(Gate::Connected)->SendZurPurchase(offer->Id, quantity);
  QelMsgBus::System("Purchase request sent.");
}

void ZUR::Update() {
  if (_satinAl && _satinAl->loadingBlock && _satinAl->loadingBlock->ActiveSelf() && !Buying())
    _satinAl->AktifEtButonu();
}

void ZUR::ShowBuyError(std::string_view message) {
  if (_satinAl)
    _satinAl->ShowError(message);
  else
    QelMsgBus::System(message);
}

// ---- Vouchers

void ZUR::ToggleEpin() {
  if (const auto panel = node().Find(kEpinPanel)) panel->SetActive(!panel->ActiveSelf());
}

void ZUR::RedeemEpin() {
  Ref<InputField> input;
  if (const auto panel = node().Find(kEpinPanel)) {
    // Tries both spellings of the name, then takes any input field in the panel. Without one, an
    // empty code is handed on.
    input = PartOf<InputField>(panel->Find("EPin"));
    if (!input) input = PartOf<InputField>(panel->Find("Epin"));
    if (!input) input = panel->Below<InputField>();
  }
  if (ZurWares::RedeemVoucher(input ? input->Value() : "", _order)) QelMsgBus::System("Redeeming TC code…");
}

void ZUR::OnPpCardResult(uint8_t result) {
  constexpr uint8_t kAccepted = 1;
  if (result != kAccepted)
    return QelMsgBus::System("The serial does not exist or is wrong. Try again after 5 minutes.");
  QelMsgBus::System("TC code accepted. Balance updated.");
  SetActive(node().Find(kEpinPanel), false);
  if (auto* game = GameClient(Gate::Connected)) game->SendStoreBalanceRequest();
}

// ---- The buy panel

void ZurSatinAl::Fields(FieldList& f) {
  f("id", &ZurSatinAl::id)("amount", &ZurSatinAl::amount)("hata", &ZurSatinAl::hata)("cikti", &ZurSatinAl::cikti);
  f("loadingBlock", &ZurSatinAl::loadingBlock)("buton", &ZurSatinAl::buton);
  f.Call<&ZurSatinAl::satinAl>("satinAl").Call<&ZurSatinAl::AktifEtButonu>("AktifEtButonu");
}

void ZurSatinAl::satinAl() {
  if (const auto shop = node().Above<ZUR>())
    shop->TryPurchase();
  else
    ShowError("Purchase invalid.");
}

// Returns the panel to its ready state: block gone, button usable, error hidden. It runs when an
// offer is shown, when a purchase has ended and before an error appears.
void ZurSatinAl::AktifEtButonu() {
  SetActive(loadingBlock, false);
  if (buton) buton->interactable = true;
  SetActive(hata, false);
}

void ZurSatinAl::ShowError(std::string_view message) {
  // Has to come first, because it also hides the error element that the next line shows.
  AktifEtButonu();
  SetActive(hata, true);
  SetText(cikti, message);
  if (!message.empty()) QelMsgBus::System(message);
}

// ---- A card

void ZurItem::Fields(FieldList& f) {
  f("ZUR", &ZurItem::owner)("id", &ZurItem::id)("Icon", &ZurItem::Icon);
  f("ItemId", &ZurItem::ItemId)("Price", &ZurItem::Price)("PriceType", &ZurItem::PriceType);
  f("BuyCount", &ZurItem::BuyCount)("Category", &ZurItem::Category);
  f("isim", &ZurItem::isim)("aciklama", &ZurItem::aciklama)("miktar", &ZurItem::miktar)("fiyat", &ZurItem::fiyat);
  f.Call<&ZurItem::ButtonBas>("ButtonBas");
}

// Copies the values out of the offer, so the card does not depend on the catalogue entry after a
// new catalogue arrives.
void ZurItem::Bind(ZUR& shop, const QelZurItemInfo& offer, std::shared_ptr<Sprite> icon) {
  const ItemLabel label(offer.ItemId);
  owner = shop;
  id = std::to_string(offer.Id);
  ItemId = offer.ItemId;
  Price = offer.Price;
  PriceType = offer.PriceType;
  BuyCount = offer.BuyCount;
  Category = offer.Category;
  isim = label.name;
  aciklama = label.remark;
  miktar = Grouped(BuyCount);
  // Plain digits, unlike the grouped miktar, because ItemSatinAlShow may parse this text back:
  // 1500 has to stay "1500" and not gain separators.
  fiyat = std::to_string(Price);
  Icon = std::move(icon);
  ApplyVisuals();
}

void ZurItem::ApplyVisuals() {
  PutIcon(PartOf<Image>(node().Child("Icon")), Icon);
  SetText(PartOf<Text>(node().Child("baslik")), isim);
  SetText(PartOf<Text>(node().Child("fiyat")), PriceLabel(Price, PriceType));
  SetText(PartOf<Text>(node().Child("adet")), miktar);
  SetText(PartOf<Text>(node().Child("adet (1)")), PriceType != 0 ? "TL" : "TC");
  if (const auto buy = node().Child("Buy")) OnClick(*buy, *this, &ZurItem::ButtonBas);
}

void ZurItem::ButtonBas() {
  // Does nothing until Bind has given the card its shop, as for the template itself.
  if (owner) owner->ItemSatinAlShow(isim, aciklama, id, fiyat, miktar, Icon);
}
