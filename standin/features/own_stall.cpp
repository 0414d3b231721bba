// The player's own market stall: filling, opening and closing it, and the offline one that outlasts the connection.
#include "net/records/ingress_state.h"
#include "net/records/merchant_records.h"
#include "net/wire/opcodes.h"
#include "standin/server/feature.h"
#include "standin/world/stall.h"

namespace {

namespace Sub = QelMerchantOpcode;

// Leads a stall from a draft to trade and back. BeginDraft makes the draft for either direction; a
// selling one is filled ware by ware and opened by OnInsert, while a buying one gets its whole
// list at once in OnBuyInsert. Both end in Raise, which drops the draft, raises the stall and
// decides whether it runs offline. Drafts and offline settings live in the hero's Keeping. PackUp
// runs when the hero leaves or arrives and closes a stall unless it is offline; Tick removes an
// absent hero once its stall is gone.
enum Result : int8_t { kRefused = 0, kDone = 1, kTooLow = 30, kDead = -2, kAlreadyOpen = -4, kWrongZone = -5 };
enum Rejection : int8_t { kBadList = 2, kTooPoor };
enum OfflineSub : uint8_t { kTime = 1, kWares, kOnOff = 4, kFlag };

constexpr uint8_t kLowestLevel = 10;
// Stays below 2,147,483,647, so a price still fits where it is cast to int32_t.
constexpr uint32_t kHighestPrice = 2'100'000'000;
constexpr int32_t kMostWanted = 9999;
using RestOfItem = std::array<uint8_t, 19>;

struct Keeping {
  std::optional<Stall> draft;  // between the server's consent and the opening
  bool wantsOffline = false;
  uint32_t offlineHours = 48;
  std::array<int32_t, 3> earned{};  // offline, by price type
};

template <class... A>
void Answer(World& world, const Hero& hero, uint8_t sub, const A&... fields) {
  world.Tell(hero, QelPacket(Opcode::Merchant, sub, fields...));
}

// BookOffline counts on this range of types when it takes the type less kInBalance as an index.
bool IsPrice(uint32_t price, uint8_t type) {
  return price >= 1 && price <= kHighestPrice && type >= kInBalance && type <= kInGold;
}

bool RunsOffline(const Hero& hero) { return hero.stall && hero.stall->offline; }

// Gives null also when the draft is for the other direction. The pointer leads into the hero's own
// state, so changes take effect at once, and it must not be used after the draft is reset.
Stall* DraftOf(Hero& hero, bool buys) {
  auto& draft = hero.State<Keeping>().draft;
  return draft && draft->buys == buys ? &*draft : nullptr;
}

// ---- Offline

void TellOffline(World& world, Hero& hero) {
  const Keeping& keeping = hero.State<Keeping>();
  // The hours and the state go out in any case, the wares only for a stall that stands offline.
  Answer(world, hero, Sub::List, kTime, keeping.offlineHours, RunsOffline(hero));
  if (!RunsOffline(hero)) return;
  const Stall& stall = *hero.stall;
  QelPacket wares(Opcode::Merchant, Sub::List, kWares, stall.buys, uint8_t(stall.Display().size()));
  QelRecordIo io(wares.Body, QelRecordIo::kWrite);
  for (uint8_t slot = 0; slot < Stall::kSlots; ++slot) {
    const Ware& ware = stall.wares[slot];
    // Rows carry their slot, so empty ones can be left out; the count above has to match what
    // remains.
    if (ware.item.IsEmpty()) continue;
    QelSlaveSlot row{.Slot = slot,
                     .ItemId = ware.item.ItemId,
                     .Duration = ware.item.Durability,
                     .Count = ware.item.Count,
                     .PriceType = ware.priceType,
                     .Price = int32_t(ware.price)};
    uint32_t specialId = 0;
    RestOfItem rest{};
    io(row);
    if (!stall.buys) io(specialId);
    io(rest);
  }
  // A copy, because io wants something it may change and keeping is const.
  auto earned = keeping.earned;
  io(earned);
  world.Tell(hero, wares);
}

void BookOffline(World& world, Hero& keeper, const Ware& traded) {
  int32_t& earned = keeper.State<Keeping>().earned[traded.priceType - kInBalance];
  // Worked out in 64 bits: two at 2,000,000,000 make 4,000,000,000, more than an int32_t holds. A
  // buying stall pays, so it books nothing.
  if (!keeper.stall->buys) earned = wire::Nearest<int32_t>(earned + int64_t{traded.price} * traded.item.Count);
  if (keeper.stall->IsEmpty()) Answer(world, keeper, Sub::List, kOnOff, false);
}

// Only a wish: it has its effect when Raise next opens a stall, and not on one that stands
// already.
void OnOfflineFlag(World&, Hero& hero, QelByteBuffer& in) { hero.State<Keeping>().wantsOffline = in.Get<bool>(); }

void OnOfflineClose(World& world, Hero& hero, QelByteBuffer&) {
  CloseStall(world, hero);
  Answer(world, hero, Sub::List, kOnOff, false);
}

// ---- Opening and closing

// A selling draft is given up even when it is the reason to refuse, so that a second request gets through. A buying one
// holds nothing: a client begins anew after its list was rejected.
Result BeginDraft(Hero& hero, bool buys) {
  auto& draft = hero.State<Keeping>().draft;
  // These three refusals come before the exchange, so they leave an earlier draft alone.
  if (hero.Dead()) return kDead;
  if (hero.zone != kTown) return kWrongZone;
  if (hero.Level < kLowestLevel) return kTooLow;
  const auto earlier = std::exchange(draft, std::nullopt);
  if (hero.stall || (earlier && !earlier->buys)) return kAlreadyOpen;
  draft = Stall{.buys = buys};
  return kDone;
}

// The stall is passed by value because OnInsert hands over the draft itself, which the reset
// destroys before the stall is raised. TellOffline comes last, since it reads hero.stall.
void Raise(World& world, Hero& hero, Stall stall) {
  Keeping& keeping = hero.State<Keeping>();
  keeping.draft.reset();
  keeping.earned = {};
  stall.offline = keeping.wantsOffline && keeping.offlineHours > 0;
  if (stall.offline) stall.afterDeal = BookOffline;
  RaiseStall(world, hero, std::move(stall));
  if (RunsOffline(hero)) TellOffline(world, hero);
}

void OnClose(World& world, Hero& hero, QelByteBuffer&) {
  // Has to come before CloseStall, as it looks at the stall.
  if (RunsOffline(hero)) Answer(world, hero, Sub::List, kOnOff, false);
  if (std::exchange(hero.State<Keeping>().draft, std::nullopt)) Answer(world, hero, Sub::Close, hero.SocketId);
  CloseStall(world, hero);
}

// An offline stall outlasts this, but a draft does not.
void PackUp(World& world, Hero& hero) {
  hero.State<Keeping>().draft.reset();
  if (!RunsOffline(hero)) CloseStall(world, hero);
}

void Arrived(World& world, Hero& hero) {
  PackUp(world, hero);
  TellOffline(world, hero);
}

void Tick(World& world) {
  // Goes over a copy, since Leave may change the list of heroes during the loop.
  for (Hero* hero : std::vector(world.Heroes())) {
    if (hero->stall)
      FollowBag(world, *hero);
    else if (hero->away)
      world.Leave(*hero);  // it was there for its stall only
  }
}

// ---- Selling

void OnOpen(World& world, Hero& hero, QelByteBuffer&) { Answer(world, hero, Sub::Open, BeginDraft(hero, false)); }

void OnItemAdd(World& world, Hero& hero, QelByteBuffer& in) {
  uint32_t itemId = 0, price = 0;
  int32_t count = 0;
  uint8_t bagPos = 0, slot = 0, priceType = 0;
  in.Fields(itemId, count, price, bagPos, slot, priceType);
  Stall* draft = DraftOf(hero, false);
  const auto refuse = [&] { Answer(world, hero, Sub::ItemAdd, kRefused); };
  // The limits of slot and bag position are tested here, before either is used as an index below.
  if (!draft || slot >= Stall::kSlots || bagPos >= hero.Inventory.size() || !IsPrice(price, priceType)) return refuse();
  // A copy: the bag keeps its item, and only the draft gets the chosen count.
  QelItemData item = hero.Inventory[bagPos];
  if (item.IsEmpty() || item.ItemId != itemId || count < 1 || count > item.Count) return refuse();
  // One place in the bag can back only one ware, or the same items could be offered twice.
  const bool offered = std::ranges::any_of(draft->wares, [&](const Ware& ware) { return ware.bagPos == bagPos; });
  if (offered || !draft->wares[slot].item.IsEmpty()) return refuse();
  item.Count = count;
  draft->wares[slot] = {.item = item, .price = price, .priceType = priceType, .bagPos = bagPos};
  Answer(world, hero, Sub::ItemAdd, kDone, itemId, count, item.Durability, item.Flag, price, bagPos, slot);
}

void OnItemCancel(World& world, Hero& hero, QelByteBuffer& in) {
  const auto slot = in.Get<uint8_t>();
  Stall* draft = DraftOf(hero, false);
  if (!draft || slot >= Stall::kSlots || draft->wares[slot].item.IsEmpty())
    return Answer(world, hero, Sub::ItemCancel, kRefused);
  draft->wares[slot] = {};
  Answer(world, hero, Sub::ItemCancel, kDone, slot);
}

void OnInsert(World& world, Hero& hero, QelByteBuffer& in) {
  const auto advert = in.Get<std::string>();
  Stall* draft = DraftOf(hero, false);
  // Without a draft that holds something, the request counts as closing.
  if (!draft || draft->IsEmpty()) return OnClose(world, hero, in);
  draft->advert = advert;
  Raise(world, hero, *draft);
}

// ---- Buying

void OnBuyOpen(World& world, Hero& hero, QelByteBuffer&) {
  // The Result goes out as int16_t here, but as its own one-byte type in OnOpen.
  Answer(world, hero, Sub::BuyOpen, int16_t{BeginDraft(hero, true)});
}

int8_t CheckList(Hero& hero, std::span<const QelBuyingMerchantEntry> entries) {
  // The upper limit also keeps OnBuyInsert within the slots of the stall.
  if (entries.empty() || entries.size() > Stall::kSlots) return kBadList;
  std::map<uint8_t, int64_t> costs;
  for (const QelBuyingMerchantEntry& entry : entries) {
    if (!entry.ItemId || entry.Count < 1 || entry.Count > kMostWanted || !IsPrice(entry.Price, entry.PriceType))
      return kBadList;
    // Costs add up per price type: with 1000 gold, the first of two entries at 600 passes and the
    // second fails, since 1200 is too much. The sum needs 64 bits, as 9999 at the highest price
    // come to about 21 trillion.
    if ((costs[entry.PriceType] += int64_t{entry.Price} * entry.Count) > Purse(hero, entry.PriceType)) return kTooPoor;
  }
  return kDone;
}

void OnBuyInsert(World& world, Hero& hero, QelByteBuffer& in) {
  std::vector<QelBuyingMerchantEntry> entries(in.Get<uint8_t>());
  for (auto& entry : entries) entry = in.Get<QelBuyingMerchantEntry>();
  // A rejected list leaves the draft in place, since Raise is not reached.
  const int8_t result = DraftOf(hero, true) ? CheckList(hero, entries) : int8_t{kRefused};
  Answer(world, hero, Sub::BuyInsert, result);
  if (result != kDone) return;
  Stall stall{.buys = true};
  for (size_t slot = 0; const QelBuyingMerchantEntry& entry : entries)
    stall.wares[slot++] = {
        .item = NewItem(entry.ItemId, entry.Count), .price = entry.Price, .priceType = entry.PriceType};
  Raise(world, hero, std::move(stall));
}

// ---- Commands

// The bot is lent what the deal takes, and keeps nothing of it.
template <bool kBuys>
void Visit(World& world, Hero& keeper, Words words) {
  Hero* bot = world.FindBot(words[1]);
  if (!bot) throw Wrong(words[1]);
  const Order order{.slot = Number<uint8_t>(words[2]), .count = Number(words[3])};
  if (!keeper.stall || order.slot >= Stall::kSlots) throw Wrong(words[2]);
  // Copied because the deal may empty the slot, while the price type is needed afterwards to
  // restore the purse.
  const Ware ware = keeper.stall->wares[order.slot];
  // A buying bot gets as much money as the highest price and an empty place, a selling one an
  // empty purse and the ware.
  const int32_t purse = std::exchange(Purse(*bot, ware.priceType), kBuys ? kHighestPrice : 0);
  const QelItemData place = std::exchange(bot->Inventory[order.bagPos], kBuys ? QelItemData() : ware.item);
  const Deal deal = (kBuys ? BuyFromStall : SellToStall)(world, *bot, keeper, order);
  // Restored before the throw below, so that a refused deal gives the bot its own money and item
  // back too.
  Purse(*bot, ware.priceType) = purse;
  bot->Inventory[order.bagPos] = place;
  if (deal != Deal::Done) throw std::runtime_error(fmt::format("refused with code {}", int(deal)));
}

void SetOfflineHours(World& world, Hero& hero, Words words) {
  // Raise reads this as well: after 0 the next stall does not run offline, whatever the player
  // wished.
  hero.State<Keeping>().offlineHours = Number<uint32_t>(words[1]);
  TellOffline(world, hero);
}

std::string Describe(Server& server, Words) {
  Hero& hero = server.Subject();
  if (!hero.stall) return hero.State<Keeping>().draft ? "draft" : "none";
  return fmt::format("{}{}", hero.stall->buys ? "buying" : "selling", hero.stall->offline ? " offline" : "");
}

const FeatureRegistration kOwnStall({
    .routes =
        {
            {Opcode::Merchant, Sub::Open, OnOpen},
            {Opcode::Merchant, Sub::Close, OnClose},
            {Opcode::Merchant, Sub::ItemAdd, OnItemAdd},
            {Opcode::Merchant, Sub::ItemCancel, OnItemCancel},
            {Opcode::Merchant, Sub::Insert, OnInsert},
            {Opcode::Merchant, Sub::BuyOpen, OnBuyOpen},
            {Opcode::Merchant, Sub::BuyInsert, OnBuyInsert},
            {Opcode::Merchant, Sub::BuyClose, OnClose},
            {Opcode::Merchant, Sub::List, kOnOff, OnOfflineClose},
            {Opcode::Merchant, Sub::List, kFlag, OnOfflineFlag},
        },
    .commands =
        {
            {"stall-buy", "BOT SLOT COUNT", "the bot buys from its selling stall", Visit<true>},
            {"stall-sell", "BOT SLOT COUNT", "the bot sells to its buying stall", Visit<false>},
            {"stall-time", "HOURS", "how long its stall may stand offline; above 120 in seconds", SetOfflineHours},
            {"stall", "", "none, draft, selling or buying, and whether offline", Describe},
        },
    .tick = Tick,
    .arrived = Arrived,
    .left = PackUp,
});

}  // namespace
