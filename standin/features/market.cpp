// Visiting the stalls of others: browsing, buying, selling and the search. Three bots keep stalls.
#include "model/items/item_database.h"
#include "net/wire/opcodes.h"
#include "standin/server/feature.h"
#include "standin/world/bag.h"

namespace {

// Lets a player look into stalls, trade there and search for them. OnList and OnWantedList note
// the keeper in the hero's Visit, and OnBuy and OnSell deal with that noted keeper, so a list has
// to be opened before a deal, unless the browse command has set the visit. OnSearch collects the
// selling stalls around the hero and the distant ones and sends them in pages. PutWares writes the
// wares for all of these lists. At the start the bots are given their stalls.
constexpr int8_t kDone = 1;
constexpr uint32_t kSearchScroll = 810166000;
constexpr int32_t kBotMoney = 1'000'000;
// Only its size is used, to skip 19 bytes in rows that leave these fields out.
constexpr std::array<uint8_t, 19> kItemTail{};  // souls, origin and serial number

struct Visit {
  std::optional<int16_t> keeper;
};

// Stalls that only the search knows of: nobody stands behind them.
std::vector<std::pair<int16_t, Stall>> distantStalls;

// The noted keeper is looked up anew each time, so one who is no longer around gives null. Whether
// a stall still stands there is not checked here.
Hero* Visited(World& world, Hero& hero) {
  const auto keeper = hero.State<Visit>().keeper;
  return keeper ? world.FindAround(hero, *keeper) : nullptr;
}

// Gives null unless the keeper is near and its stall trades in the wanted direction: buys is false
// for a stall that sells and true for one that buys.
Hero* KeeperOf(World& world, const Hero& hero, int16_t id, bool buys) {
  Hero* keeper = world.FindAround(hero, id);
  return keeper && keeper->stall && keeper->stall->buys == buys ? keeper : nullptr;
}

// A selling stall serves one customer at a time.
const Hero* OtherCustomer(World& world, const Hero& hero, const Hero& keeper) {
  // Visits are noted with the customers and not with the stall, so the heroes around are asked one
  // by one. An empty visit matches no keeper.
  for (Hero* other : world.Around(hero))
    if (other->State<Visit>().keeper == keeper.SocketId) return other;
  return nullptr;
}

// The count of the wares, and a row for each.
void PutWares(QelPacket& message, const Stall& stall, auto putRow) {
  QelRecordIo io(message.Body, QelRecordIo::kWrite);
  // This count has to agree with the rows below, or a reader that goes by it would stop at the
  // wrong place.
  message.Body.Put(uint8_t(stall.Display().size()));
  for (uint8_t slot = 0; slot < Stall::kSlots; ++slot)
    if (Ware ware = stall.wares[slot]; !ware.item.IsEmpty()) putRow(io, slot, ware);
}

void OnList(World& world, Hero& hero, QelByteBuffer& in) {
  constexpr int8_t kClosed = 0;
  constexpr int8_t kBusy = -7;
  const Hero* keeper = KeeperOf(world, hero, in.Get<int16_t>(), false);
  if (!keeper) return world.Tell(hero, QelPacket(Opcode::Merchant, QelMerchantOpcode::ItemList, kClosed));
  // Asked before the visit is noted, so a refused customer does not occupy the stall, and an
  // earlier visit of its own stays as it was.
  if (const Hero* other = OtherCustomer(world, hero, *keeper))
    return world.Tell(hero, QelPacket(Opcode::Merchant, QelMerchantOpcode::ItemList, kBusy, other->Name));
  hero.State<Visit>().keeper = keeper->SocketId;
  QelPacket answer(Opcode::Merchant, QelMerchantOpcode::ItemList, kDone, keeper->SocketId);
  PutWares(answer, *keeper->stall, [](QelRecordIo& io, uint8_t slot, Ware& ware) {
    QelItemData& item = ware.item;
    io(slot, item.ItemId, item.Count, item.Durability, item.Flag, ware.priceType, ware.price, item.SpecialId);
    if (item.SpecialId != 0) SpecialBlock(io, item.ItemId, item.Special);
    io(item.Soul, item.ObtainType, item.Serial);
  });
  world.Tell(hero, answer);
}

void OnBuy(World& world, Hero& hero, QelByteBuffer& in) {
  const auto itemId = in.Get<uint32_t>();
  const auto count = in.Get<uint32_t>();
  // Braces keep the order of reading: after item and count come the slot and then the bag
  // position.
  const Order order{.slot = in.Get<uint8_t>(), .count = count, .bagPos = in.Get<uint8_t>()};
  Hero* keeper = Visited(world, hero);
  Deal deal = Deal::NoStall;
  if (keeper && keeper->stall) {
    // The slot is checked before it is used as an index. The item must still be the one the client
    // asked for, or a stall changed in the meantime would sell it something else.
    const bool listed = order.slot < Stall::kSlots && keeper->stall->wares[order.slot].item.ItemId == itemId;
    deal = listed ? BuyFromStall(world, hero, *keeper, order) : Deal::NoSuchWare;
  }
  if (deal != Deal::Done) world.Tell(hero, QelPacket(Opcode::Merchant, QelMerchantOpcode::ItemBuy, int16_t(deal)));
}

void OnWantedList(World& world, Hero& hero, QelByteBuffer& in) {
  // Unlike a selling stall, this one is not checked for another customer, so several can visit it
  // at once.
  const Hero* keeper = KeeperOf(world, hero, in.Get<int16_t>(), true);
  if (!keeper) return world.Tell(hero, QelPacket(Opcode::Merchant, QelMerchantOpcode::BuyList, false));
  hero.State<Visit>().keeper = keeper->SocketId;
  QelPacket answer(Opcode::Merchant, QelMerchantOpcode::BuyList, kDone, keeper->SocketId);
  PutWares(answer, *keeper->stall, [](QelRecordIo& io, uint8_t slot, Ware& ware) {
    io(slot, ware.item.ItemId, ware.item.Count, ware.item.Durability, ware.priceType, ware.price);
    io.Skip(kItemTail.size());
  });
  world.Tell(hero, answer);
}

void OnSell(World& world, Hero& hero, QelByteBuffer& in) {
  // Read ahead of the others because it comes first in the message, while Order names it last.
  const auto bagPos = in.Get<uint8_t>();
  const Order order{.slot = in.Get<uint8_t>(), .count = in.Get<int32_t>(), .bagPos = bagPos};
  Hero* keeper = Visited(world, hero);
  const Deal deal = keeper ? SellToStall(world, hero, *keeper, order) : Deal::NoStall;
  if (deal != Deal::Done) world.Tell(hero, QelPacket(Opcode::Merchant, QelMerchantOpcode::BuyBuy, uint8_t(deal)));
}

// Runs on the client's cancel and also when the hero leaves, so that a stall does not stay
// occupied by someone who has gone.
void EndVisit(World&, Hero& hero) { hero.State<Visit>() = {}; }
void OnLeaveStall(World& world, Hero& hero, QelByteBuffer&) { EndVisit(world, hero); }

// ---- The search

using Found = std::pair<int16_t, const Stall*>;

// There may be no stalls at all: the page then holds a zero count and the flag, which OnSearch
// uses to clear an old list.
void TellPage(World& world, const Hero& hero, std::span<const Found> stalls, bool last) {
  QelPacket page(Opcode::Merchant, QelMerchantOpcode::SearchStore, QelMerchantSearchOpcode::List,
                 uint16_t(stalls.size()));
  for (const auto& [keeper, stall] : stalls) {
    page.Body.Put(keeper);
    page.Body.Put(stall->buys);
    PutWares(page, *stall, [](QelRecordIo& io, uint8_t, Ware& ware) {
      io(ware.item.ItemId, ware.item.Count, ware.item.Durability, ware.item.Flag, ware.priceType, ware.price);
      io.Skip(kItemTail.size());
    });
  }
  page.Body.Put(last);
  world.Tell(hero, page);
}

void OnSearch(World& world, Hero& hero, QelByteBuffer& in) {
  enum : uint8_t { Searched = 1, WrongZone, NoScroll };
  constexpr size_t kPerPage = 25;
  in.Get<uint32_t>();
  const bool hasScroll = CountInBag(hero, kSearchScroll) > 0;
  // The zone counts before the scroll: outside the town the answer is WrongZone, with a scroll or
  // without. The scroll is only counted, not taken.
  const uint8_t result = hero.zone != kTown ? WrongZone : hasScroll ? Searched : NoScroll;
  world.Tell(hero, QelPacket(Opcode::Merchant, QelMerchantOpcode::SearchStore, QelMerchantSearchOpcode::Open, result));
  if (result == WrongZone) TellPage(world, hero, {}, true);  // the client keeps the last list until the next one
  if (result != Searched) return;

  std::vector<Found> found;
  for (const Hero* other : world.Around(hero))
    if (other->stall && !other->stall->buys) found.emplace_back(other->SocketId, &*other->stall);
  // The loop goes by reference because found keeps the address of each stall. distantStalls must
  // therefore not change before the last page is sent.
  for (const auto& [keeper, stall] : distantStalls) found.emplace_back(keeper, &stall);
  std::span<const Found> rest = found;
  // With 60 stalls this sends 25 and 25, and the 10 left go out below as the last page. Exactly 25
  // skip the loop and make one last page, and none at all still give an empty last page.
  for (; rest.size() > kPerPage; rest = rest.subspan(kPerPage)) TellPage(world, hero, rest.first(kPerPage), false);
  TellPage(world, hero, rest, true);
}

void OnMoveToStall(World& world, Hero& hero, QelByteBuffer& in) {
  // Measured along the way the keeper faces: a yaw of 0 puts the visitor 2.5 further on in z, and
  // the bots' 180 degrees 2.5 back.
  constexpr float kBeforeCounter = 2.5f;
  if (const Hero* keeper = KeeperOf(world, hero, in.Get<int16_t>(), false))
    world.Travel(hero, hero.zone,
                 keeper->At() + Vec3(std::sin(keeper->yaw), 0, std::cos(keeper->yaw)) * kBeforeCounter);
}

// ---- The bots' stalls

Ware Offer(uint32_t itemId, int32_t count, uint32_t price, uint8_t priceType = kInGold) {
  return {.item = NewItem(itemId, count), .price = price, .priceType = priceType};
}

void Keep(World& world, std::string_view name, Stall stall) {
  Hero* bot = world.FindBot(name);
  if (!bot) return;
  bot->Gold = bot->GameCash = bot->ZarnBalance = kBotMoney;
  bot->yaw = glm::radians(180.0f);  // their rows are on the south side of the square
  bot->stall = std::move(stall);
}

void Start(World& world) {
  Keep(world, "Ilse",
       {.advert = "Blades, caps and rings",
        .wares = {Offer(110010003, 1, 4500), Offer(120030000, 1, 1200), Offer(125030001, 1, 2600),
                  Offer(140010000, 50, 45), Offer(379221000, 5, 4200), Offer(130010000, 1, 120, kInCash),
                  Offer(135020000, 1, 15, kInBalance), Offer(700002000, 9, 2'000'000'000)}});
  Keep(world, "Jorn",
       {.buys = true, .wares = {Offer(140080000, 20, 180), Offer(140090000, 40, 260), Offer(110050000, 1, 700)}});
  Keep(world, "Petra",
       {.offline = true, .advert = "Back at dusk", .wares = {Offer(110040000, 1, 1100), Offer(140020000, 30, 65)}});
  Keep(world, "Mirel",
       {.advert = "From across the border", .wares = {Offer(110050000, 1, 900), Offer(140010000, 80, 50)}});
}

// ---- Commands

void SetWare(World& world, Hero& hero, Words words) {
  const auto slot = Number<uint8_t>(words[1]);
  if (slot >= Stall::kSlots) throw Wrong(words[1]);
  const auto itemId = Number<uint32_t>(words[2]);
  // Works on a copy, or on an empty stall for a hero that has none, so a throw while the words are
  // read leaves the real stall as it was.
  Stall stall = hero.stall.value_or(Stall());
  // Item 0 gives an empty ware, and count and price are then not read.
  stall.wares[slot] = itemId ? Offer(itemId, Number<int32_t>(words[3]), Number<uint32_t>(words[4])) : Ware();
  // The first ware raises the stall; later ones replace it and tell the others what it shows now.
  if (!hero.stall) return RaiseStall(world, hero, stall);
  hero.stall = stall;
  const auto sub = stall.buys ? QelMerchantOpcode::BuyingRegionItemUpdate : QelMerchantOpcode::RegionItemUpdate;
  const auto display = stall.Display();
  world.TellOthers(hero, QelPacket(Opcode::Merchant, sub, hero.SocketId, ListOf<uint8_t>(display)));
}

void PackUp(World& world, Hero& hero, Words) { CloseStall(world, hero); }

// Sets the visit without the checks of OnList: neither distance nor another customer matters.
void Browse(World& world, Hero& hero, Words words) {
  const Hero* keeper = world.FindBot(words[1]);
  hero.State<Visit>().keeper = keeper ? std::optional(keeper->SocketId) : std::nullopt;
}

void FillMarket(World& world, Hero&, Words words) {
  constexpr int16_t kFirstKeeper = 20000;
  constexpr uint32_t kGoods[] = {110010000, 110010003, 110020000, 110030000, 110040000, 110050000, 120010000,
                                 120020000, 120030000, 120040000, 120050000, 125010000, 125020000, 125030000,
                                 125040000, 140010000, 140020000, 140040000, 140080000, 379221000, 700002000};
  // Replaces the earlier stalls, so a count of 3 leaves three, with the ids 20000 to 20002.
  distantStalls.assign(Number<uint16_t>(words[1]), {});
  for (int16_t id = kFirstKeeper; auto& [keeper, stall] : distantStalls) {
    keeper = id++;
    for (Ware& ware : stall.wares)
      ware = Offer(kGoods[world.random.Below(std::size(kGoods))], 1, world.random.Between(100, 90000));
  }
}

const FeatureRegistration kMarket({
    .routes =
        {
            {Opcode::Merchant, QelMerchantOpcode::ItemList, OnList},
            {Opcode::Merchant, QelMerchantOpcode::ItemBuy, OnBuy},
            {Opcode::Merchant, QelMerchantOpcode::TradeCancel, OnLeaveStall},
            {Opcode::Merchant, QelMerchantOpcode::BuyList, OnWantedList},
            {Opcode::Merchant, QelMerchantOpcode::BuyBuy, OnSell},
            {Opcode::Merchant, QelMerchantOpcode::SearchStore, QelMerchantSearchOpcode::Open, OnSearch},
            {Opcode::Merchant, QelMerchantOpcode::SearchStore, QelMerchantSearchOpcode::Move, OnMoveToStall},
        },
    .commands =
        {
            {"ware", "SLOT ITEM COUNT PRICE", "its stall, or a new one, has this; item 0 takes it away", SetWare},
            {"pack-up", "", "its stall closes", PackUp},
            {"browse", "BOT", "it occupies that bot's stall; any other name ends the visit", Browse},
            {"market", "COUNT", "the search finds so many more stalls, each full", FillMarket},
        },
    .start = Start,
    .left = EndVisit,
});

}  // namespace
