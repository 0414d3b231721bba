// The cash shop: its catalogue, purchases and gifts, the basket, refunds, balances, codes and packages.
#include "model/items/item_craft_tables.h"
#include "model/items/item_database.h"
#include "net/records/store_package_rewards.h"
#include "net/records/zur_store.h"
#include "net/wire/opcodes.h"
#include "standin/server/feature.h"
#include "standin/world/bag.h"
#include "standin/world/changes.h"
#include "standin/world/fellows.h"

namespace {

// Sells the listings below for cash, balance or gold, and keeps for each hero the receipts that
// allow a refund. The offers the client sees and the prices it pays both come from OfferOf, so a
// changed price counts for both. A single purchase and a basket both go through Sell, which checks
// everything before it takes any money; Pay books every change of a purse, apart from the wallet
// command. Packages are read from the bag again on every request, so nothing is remembered between
// showing and opening one.
enum Result : uint8_t {
  Done = 1,
  NoSuchItem,
  TooPoor,
  NoRoom,
  NoReceiver = 6,
  NoRefund,
  NoSuchExchange = 9,
  WrongCode = 11,
  CodeUsed = 15,
  NoSuchPackage = 19,
};

enum Category : uint8_t { Costumes = 1, Packages, Upgrades, Supplies, Services };
// In the order of Category, because OnOpen numbers them from Costumes on. A new category needs its
// name in the same place.
constexpr const char* kCategoryNames[] = {"Costumes", "Packages", "Upgrades", "Supplies", "Services"};

// A sale of 0 means that there is none. Otherwise it is the price to pay, not the amount taken
// off.
struct Listing {
  uint32_t id, item;
  Category category;
  uint32_t price, sale = 0;
  PriceType currency = kInCash;
  const char* description = "";
};
// The catalogue tells the client two counts, here 4 and 20, and then sends all rows in one go. The
// order of the rows alone decides which are featured.
constexpr uint8_t kFeatured = 4;  // the first ones
constexpr Listing kListings[] = {
    {.id = 1, .item = 130010000, .category = Costumes, .price = 1000, .sale = 800},
    {.id = 2, .item = 141010000, .category = Packages, .price = 600, .sale = 450},
    {.id = 3, .item = 800550000, .category = Costumes, .price = 350, .description = "Choose cloth, sign and colour."},
    {.id = 4, .item = 135010000, .category = Services, .price = 25, .currency = kInBalance},
    {.id = 5, .item = 130040000, .category = Costumes, .price = 700},
    {.id = 6, .item = 130030000, .category = Costumes, .price = 550},
    {.id = 7, .item = 130020000, .category = Costumes, .price = 400},
    {.id = 8, .item = 140100001, .category = Packages, .price = 200, .description = "Take two of five supplies."},
    {.id = 9, .item = 700002000, .category = Upgrades, .price = 150},
    {.id = 10, .item = 354000000, .category = Upgrades, .price = 120},
    {.id = 11, .item = 379258000, .category = Upgrades, .price = 300, .sale = 240},
    {.id = 12, .item = 379016000, .category = Upgrades, .price = 90},
    {.id = 13, .item = 140070000, .category = Supplies, .price = 2500, .currency = kInGold},
    {.id = 14, .item = 140040000, .category = Supplies, .price = 5},
    {.id = 15, .item = 140080000, .category = Supplies, .price = 20},
    {.id = 16, .item = 810305000, .category = Supplies, .price = 60},
    {.id = 17, .item = 135020000, .category = Services, .price = 480},
    {.id = 18, .item = 700012000, .category = Services, .price = 320},
    {.id = 19, .item = 800442000, .category = Services, .price = 15, .currency = kInBalance},
    {.id = 20, .item = 800032000, .category = Services, .price = 900},
    {.id = 21, .item = 810340000, .category = Services, .price = 180},
    {.id = 22, .item = 810594000, .category = Services, .price = 750},
    {.id = 23, .item = 800016000, .category = Services, .price = 60, .currency = kInBalance},
    {.id = 24, .item = 800560000, .category = Services, .price = 1500},
};

// The client sends a whole row back, and Exchange compares all three numbers with this table.
constexpr QelZurBalanceOffer kExchanges[] = {{.Index = 1, .Balance = 10, .GameCash = 200},
                                             {.Index = 2, .Balance = 25, .GameCash = 550},
                                             {.Index = 3, .Balance = 50, .GameCash = 1200},
                                             {.Index = 4, .Balance = 100, .GameCash = 2600}};

constexpr std::string_view kPromotion = "HARBOUR10";  // a tenth off the basket
constexpr std::string_view kVoucher = "2024TIDEGULLROPESAIL";
constexpr int32_t kVoucherCash = 500;
constexpr uint32_t kCrate = 140100001;  // the one package that gives only a part of what it shows
constexpr uint8_t kCrateChoices = 2;

// By the id of the listing, and the same for all customers.
std::map<uint32_t, uint32_t> changedPrices;

// lastSerial only ever grows, so a serial isn't used again after its receipt is gone.
struct Customer {
  std::vector<QelZurRefundItem> receipts;
  uint32_t lastSerial = 0;
  bool usedVoucher = false;
};

struct Order {
  uint32_t id = 0, item = 0;
  int32_t count = 0;

  // The order in which the client sends them.
  void Fields(QelRecordIo& io) { io(id, item, count); }
};

// Takes a copy, so the changes below don't touch the table. Listing 1 costs 800 with a list price
// of 1000; once its price is set to 900, both are 900 and the sale is gone.
QelZurItemInfo OfferOf(Listing listing) {
  if (changedPrices.contains(listing.id)) {
    listing.price = changedPrices[listing.id];
    listing.sale = 0;
  }
  return {.Id = listing.id,
          .ItemId = listing.item,
          .Price = listing.sale != 0 ? listing.sale : listing.price,
          .Category = listing.category,
          .WirePriceType = listing.currency,
          .ListPrice = listing.price,
          .Discount = listing.sale,
          .Description = listing.description};
}

std::optional<QelZurItemInfo> OfferFor(const Order& order) {
  const auto listing = std::ranges::find(kListings, order.id, &Listing::id);
  // The id and the item must belong together, so a client with another catalogue doesn't buy
  // something it hasn't seen. A count below 1 is refused, because a negative one would turn the
  // bill into a payout.
  if (listing == std::end(kListings) || listing->item != order.item || order.count < 1) return {};
  return OfferOf(*listing);
}

// A negative amount pays in, which is how refunds, exchanges and the voucher work. Whether there
// is enough must be checked before, as Sell and Exchange do.
void Pay(World& world, Hero& hero, uint8_t currency, int64_t amount) {
  const auto rest = wire::Nearest<int32_t>(Purse(hero, currency) - amount);
  // Gold isn't written to the purse here but goes through SetGold.
  if (currency == kInGold)
    SetGold(world, hero, rest);
  else
    Purse(hero, currency) = rest;
}

void Answer(World& world, const Hero& hero, uint8_t sub, Result result) {
  // Only a success carries the two balances; a refusal is the bare result.
  world.Tell(hero, result == Done ? QelPacket(Opcode::Store, sub, result, hero.ZarnBalance, hero.GameCash)
                                  : QelPacket(Opcode::Store, sub, result));
}

// ---- The lists

void TellCatalog(World& world, Hero& hero) {
  QelPacket answer(Opcode::Store, QelStoreOpcode::List, kFeatured, uint8_t(std::size(kListings) - kFeatured));
  for (const Listing& listing : kListings) answer.Body.Put(OfferOf(listing));
  world.Tell(hero, answer);
}

void OnList(World& world, Hero& hero, QelByteBuffer&) { TellCatalog(world, hero); }

void OnOpen(World& world, Hero& hero, QelByteBuffer&) {
  QelPacket answer(Opcode::Store, QelStoreOpcode::Open, hero.ZarnBalance, hero.GameCash,
                   uint8_t(std::size(kCategoryNames)));
  for (uint32_t id = Costumes; const char* name : kCategoryNames) answer.Body.Put(QelZurCategoryInfo{id++, name});
  world.Tell(hero, answer);
}

void TellReceipts(World& world, Hero& hero) {
  world.Tell(hero,
             QelPacket(Opcode::Store, QelStoreOpcode::RefundList, ListOf<uint8_t>(hero.State<Customer>().receipts)));
}

void OnRefundList(World& world, Hero& hero, QelByteBuffer&) { TellReceipts(world, hero); }

// First the single row that tells what the player has, then the offers.
void TellBalance(World& world, Hero& hero) {
  const std::vector<QelZurBalanceOffer> wallet{{.Balance = hero.ZarnBalance, .GameCash = hero.GameCash}};
  const std::vector offers(std::begin(kExchanges), std::end(kExchanges));
  world.Tell(hero, QelPacket(Opcode::Store, QelStoreOpcode::BalanceList, ListOf<uint8_t>(wallet)));
  world.Tell(hero, QelPacket(Opcode::Store, QelStoreOpcode::BalanceList, ListOf<uint8_t>(offers)));
}

void OnBalanceList(World& world, Hero& hero, QelByteBuffer&) { TellBalance(world, hero); }

// ---- Buying and giving back

// Only what doesn't stack can be given back.
void KeepReceipts(Hero& hero, const QelZurItemInfo& offer, int32_t count) {
  // The list goes out with a one-byte count, so it must stay below 256. Whatever is bought while
  // 50 receipts are held gets none and can't be given back.
  constexpr size_t kMostReceipts = 50;
  if (QelItemDatabase::Resolve(offer.ItemId).IsStackable()) return;
  Customer& customer = hero.State<Customer>();
  // One receipt for each piece, since a refund takes back a single one: buying 3 makes three
  // serials. The price noted is the one in the offer, after sale and promotion, so nobody gets
  // back more than was paid.
  for (; count > 0 && customer.receipts.size() < kMostReceipts; --count)
    customer.receipts.push_back({.Serial = ++customer.lastSerial,
                                 .ItemId = offer.ItemId,
                                 .BuyType = offer.WirePriceType,
                                 .ListPrice = offer.Price});
}

// All or nothing.
Result Sell(World& world, Hero& buyer, Hero& receiver, std::span<const Order> orders, bool promoted) {
  std::vector<QelZurItemInfo> offers;
  std::vector<Pieces> items;
  // One sum for each currency, as a basket may mix them.
  std::map<uint8_t, int64_t> bill;
  for (const Order& order : orders) {
    auto offer = OfferFor(order);
    if (!offer) return NoSuchItem;
    // Taken off each piece, with the tenth rounded down: 700 becomes 630, but 25 becomes 23.
    if (promoted) offer->Price -= offer->Price / 10;
    int64_t& sum = bill[offer->WirePriceType];
    sum += int64_t{offer->Price} * order.count;
    // Compares the sum so far, not the single line. With 1000 in the purse, a first line of 800
    // passes and a second one brings 1600 and fails.
    if (sum > Purse(buyer, offer->WirePriceType)) return TooPoor;
    offers.push_back(*offer);
    items.push_back({order.item, order.count});
  }
  // The last check, for all items together and in the receiver's bag. Nothing has been changed up
  // to here, so every return above leaves both heroes as they were.
  if (!HasRoomFor(receiver, items)) return NoRoom;
  for (const auto& [currency, sum] : bill) Pay(world, buyer, currency, sum);
  for (size_t line = 0; line < orders.size(); ++line) {
    Give(world, receiver, orders[line].item, orders[line].count);
    // A gift leaves no receipt: the item lies in another bag, and a refund takes it from one's
    // own.
    if (&buyer == &receiver) KeepReceipts(buyer, offers[line], orders[line].count);
  }
  return Done;
}

void OnBuy(World& world, Hero& hero, QelByteBuffer& in) {
  const bool gift = in.Get<bool>();
  const Order orders[] = {in.Get<Order>()};
  // The name follows the order and is read only for a gift, so these reads have to stay in this
  // sequence.
  Hero* receiver = gift ? FindOnline(world, in.Get<std::string>()) : &hero;
  // Without a receiver Sell isn't called at all.
  Answer(world, hero, QelStoreOpcode::Buy, receiver ? Sell(world, hero, *receiver, orders, false) : NoReceiver);
  TellReceipts(world, hero);
}

void OnBuyBasket(World& world, Hero& hero, QelByteBuffer& in) {
  const auto key = in.Get<std::string>();
  std::vector<Order> orders(in.Get<uint8_t>());
  for (Order& order : orders) order = in.Get<Order>();
  const bool promoted = key == kPromotion;
  // No code means the full price. A wrong one refuses the whole basket instead of quietly selling
  // it without the discount.
  Answer(world, hero, QelStoreOpcode::BuyBasket,
         key.empty() || promoted ? Sell(world, hero, hero, orders, promoted) : WrongCode);
  TellReceipts(world, hero);
}

void OnRefund(World& world, Hero& hero, QelByteBuffer& in) {
  const auto [serial, item] = in.Get<std::array<uint32_t, 2>>();
  auto& receipts = hero.State<Customer>().receipts;
  const auto receipt = std::ranges::find(receipts, serial, &QelZurRefundItem::Serial);
  if (receipt == receipts.end() || receipt->ItemId != item)
    return Answer(world, hero, QelStoreOpcode::Refund, NoRefund);
  // The item goes before the money comes. If it is no longer in the bag, the receipt stays and
  // nothing is paid.
  if (!TakeFromBag(world, hero, item, 1)) return Answer(world, hero, QelStoreOpcode::Refund, NoSuchItem);
  // Back in the currency it was bought with. The price is widened before the minus, so that the
  // sign can't be lost in a narrower type.
  Pay(world, hero, receipt->BuyType, -int64_t{receipt->ListPrice});
  // Only now, as the line above still reads from it.
  receipts.erase(receipt);
  Answer(world, hero, QelStoreOpcode::Refund, Done);
}

// ---- Money and codes

Result Exchange(World& world, Hero& hero, const QelZurBalanceOffer& wanted) {
  const auto offer = std::ranges::find(kExchanges, wanted.Index, &QelZurBalanceOffer::Index);
  // All three must match, so the player gets exactly the rate that was shown or nothing.
  if (offer == std::end(kExchanges) || offer->Balance != wanted.Balance || offer->GameCash != wanted.GameCash)
    return NoSuchExchange;
  if (hero.ZarnBalance < offer->Balance) return TooPoor;
  Pay(world, hero, kInBalance, offer->Balance);
  // The minus makes it a gain: offer 2 takes 25 of the balance and adds 550 cash.
  Pay(world, hero, kInCash, -offer->GameCash);
  return Done;
}

void OnExchange(World& world, Hero& hero, QelByteBuffer& in) {
  Answer(world, hero, QelStoreOpcode::BalanceExchange, Exchange(world, hero, in.Get<QelZurBalanceOffer>()));
}

// Only tells whether the code is right. Nothing is noted, and the basket has to bring the code
// again.
void OnPromotionCheck(World& world, Hero& hero, QelByteBuffer& in) {
  Answer(world, hero, QelStoreOpcode::PromotionCheck, in.Get<std::string>() == kPromotion ? Done : WrongCode);
}

void OnVoucher(World& world, Hero& hero, QelByteBuffer& in) {
  Result result = WrongCode;
  if (in.Get<std::string>() == kVoucher)
    result = std::exchange(hero.State<Customer>().usedVoucher, true) ? CodeUsed : Done;
  if (result == Done) Pay(world, hero, kInCash, -kVoucherCash);
  world.Tell(hero, QelPacket(Opcode::Store, QelStoreOpcode::UseEsn, result));
}

// ---- Packages

struct Package {
  QelStorePackageRewards::List contents;  // none: there is no such package in that place
  uint8_t choices = 0;
  uint32_t item = 0;
};

Package ReadPackage(const Hero& hero, QelByteBuffer& in) {
  const auto place = in.Get<uint8_t>();
  const auto item = in.Get<uint32_t>();
  // The place is checked before it is used as an index. The item must be the one the client named,
  // in case the bag has changed since.
  if (place >= hero.Inventory.size() || hero.Inventory[place].ItemId != item) return {};
  auto contents = QelItemCraftTables::TryGetPackagePreviewByItem(item);
  // Any other package gives all it shows, so its choices are the full number. The size has to be
  // read here, before the contents are moved away below.
  const uint8_t choices = item == kCrate ? kCrateChoices : uint8_t(contents.size());
  return {std::move(contents), choices, item};
}

void OnPackageList(World& world, Hero& hero, QelByteBuffer& in) {
  const Package package = ReadPackage(hero, in);
  // OfferChange comes first; if it takes the item on, no list of contents is sent.
  if (OfferChange(world, hero, package.item)) return;
  if (package.contents.empty()) return Answer(world, hero, QelStoreOpcode::ItemExchangeList, NoSuchPackage);
  QelPacket answer(Opcode::Store, QelStoreOpcode::ItemExchangeList, Done, std::array<uint8_t, 11>{}, package.choices,
                   uint8_t(package.contents.size()));
  for (const QelStorePackageReward& reward : package.contents)
    answer.Body.Put(reward.ItemId, reward.Count, std::array<uint8_t, 10>{});
  world.Tell(hero, answer);
}

// Goes through the contents and not through the choice, so an id that isn't in the package brings
// nothing.
Result OpenPackage(World& world, Hero& hero, const Package& package, const std::set<uint32_t>& chosen) {
  std::vector<Pieces> taken;
  for (const QelStorePackageReward& reward : package.contents)
    if (chosen.contains(reward.ItemId)) taken.push_back({reward.ItemId, reward.Count});
  // The test for empty is needed for a package that doesn't exist: its 0 choices would match the 0
  // items taken. For the crate exactly two must be found; one is refused just like three.
  if (taken.empty() || taken.size() != package.choices) return NoSuchPackage;
  // Checked before the package is taken, so a refusal leaves it unopened in the bag.
  if (!HasRoomFor(hero, taken)) return NoRoom;
  TakeFromBag(world, hero, package.item, 1);
  for (const Pieces& reward : taken) Give(world, hero, reward.itemId, reward.count);
  return Done;
}

void OnOpenPackage(World& world, Hero& hero, QelByteBuffer& in) {
  const Package package = ReadPackage(hero, in);
  std::set<uint32_t> chosen;
  // A set, so naming the same item twice counts once and leaves the crate one short.
  for (int left = in.Get<uint8_t>(); left > 0; --left) chosen.insert(in.Get<uint32_t>());
  world.Tell(hero, QelPacket(Opcode::Store, QelStoreOpcode::ItemExchange, OpenPackage(world, hero, package, chosen)));
}

// ---- Commands

void SetWallet(World& world, Hero& hero, Words words) {
  hero.GameCash = Number<int32_t>(words[1]);
  hero.ZarnBalance = Number<int32_t>(words[2]);
  TellBalance(world, hero);
}

void SetPrice(World& world, Hero& hero, Words words) {
  // An id without a listing is stored but never asked for. Only this hero gets the new catalogue
  // at once; the others pay the new price too, and see it when they next ask for the list.
  changedPrices[Number<uint32_t>(words[1])] = Number<uint32_t>(words[2]);
  TellCatalog(world, hero);
}

const FeatureRegistration kCashShop({
    .routes =
        {
            {Opcode::Store, QelStoreOpcode::Open, OnOpen},
            {Opcode::Store, QelStoreOpcode::List, OnList},
            {Opcode::Store, QelStoreOpcode::Buy, OnBuy},
            {Opcode::Store, QelStoreOpcode::RefundList, OnRefundList},
            {Opcode::Store, QelStoreOpcode::Refund, OnRefund},
            {Opcode::Store, QelStoreOpcode::BalanceList, OnBalanceList},
            {Opcode::Store, QelStoreOpcode::BalanceExchange, OnExchange},
            {Opcode::Store, QelStoreOpcode::PromotionCheck, OnPromotionCheck},
            {Opcode::Store, QelStoreOpcode::BuyBasket, OnBuyBasket},
            {Opcode::Store, QelStoreOpcode::UseEsn, OnVoucher},
            {Opcode::Store, QelStoreOpcode::ItemExchangeList, OnPackageList},
            {Opcode::Store, QelStoreOpcode::ItemExchange, OnOpenPackage},
        },
    .commands =
        {
            {"wallet", "TC TL", "what it has to spend in the cash shop", SetWallet},
            {"shop-price", "OFFER PRICE", "what the cash shop asks for it from now on", SetPrice},
        },
});

}  // namespace
