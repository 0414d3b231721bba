// Trade between two heroes. What is offered leaves the bag at once, and comes back when nothing is exchanged.
// Osk and Kesh, one of each nation, trade with anybody: they offer one potion and decide when their partner does. Other
// bots decline.
#include "model/items/bag_ops.h"
#include "model/items/item_database.h"
#include "net/wire/opcodes.h"
#include "standin/server/feature.h"
#include "standin/world/bag.h"

namespace {

namespace Sub = QelExchangeOpcode;

// Two heroes ask, agree, offer and decide, and then either swap what they offered or get it back.
// Each has a Trade that names the other by socket id, and the two count as partners only while the
// hero's trade is on and the other names it in return. Take moves gold into the Trade and items
// into the hero's offers, so from then on they are in neither bag. End empties both and hands the
// content over, either to Undo, which returns it, or to Complete, which gives it to the partner.
// OnDecide tries the exchange on copies before it ends anything.
constexpr size_t kMostItems = 9;
// Counted from askedAt; the answer comes with the first tick after it has passed.
constexpr double kBotThinks = 1;  // seconds
constexpr uint32_t kPotion = 140010000;

struct Trade {
  // Asking is the side that sent the request, Asked the side that has to answer it. Both go to
  // Running together.
  enum Phase { None, Asking, Asked, Running };
  Phase phase = None;
  int16_t partner = 0;
  // Set only on the side that was asked.
  double askedAt = 0;
  int32_t gold = 0;  // what it offers besides its items
  // Once set, Take refuses, so a hero can't change its offer after deciding.
  bool decided = false;
};

struct Offered {
  int32_t gold = 0;
  std::vector<Hero::Offer> items;
};

Trade& TradeOf(Hero& hero) { return hero.State<Trade>(); }
// A copy for the trial in OnDecide; the trade goes on unchanged. End below takes the same things
// out.
Offered OfferedBy(Hero& hero) { return {TradeOf(hero).gold, hero.offers}; }

// Resetting the Trade also sets the phase to None, so a second call has no gold left to hand out.
Offered End(Hero& hero) { return {std::exchange(TradeOf(hero), {}).gold, std::exchange(hero.offers, {})}; }

Hero* PartnerOf(World& world, Hero& hero) {
  Hero* other = TradeOf(hero).phase == Trade::None ? nullptr : world.FindHero(TradeOf(hero).partner);
  // The other must point back. If it has ended this trade or begun one with somebody else, there
  // is no partner any more.
  return other && TradeOf(*other).partner == hero.SocketId ? other : nullptr;
}

// The order of the fields is the layout of the message. Shown offers and the final exchange both
// use it.
void PutItem(QelPacket& message, const QelItemData& item) {
  message.Body.Put(item.ItemId, item.Count, item.Durability, item.Flag, uint32_t{0});
  for (const uint16_t soul : item.Soul) message.Body.Put(soul);
  message.Body.Put(item.ObtainType, item.Serial);
}

// ---- Ending without an exchange

// The client puts its offers back itself, by the same rule.
void Undo(World& world, Hero& hero, const QelPacket& why) {
  const Offered offered = End(hero);
  world.Tell(hero, why);
  if (!hero.connection && world.FindBot(hero.Name)) return;  // it offers what it never had
  // Added in 64 bits: the hero may have gained gold while its offer was out, and the total could
  // pass what 32 bits hold.
  hero.Gold = wire::Nearest<int32_t>(int64_t{hero.Gold} + offered.gold);
  // Each piece goes back by the place it came from. If that fails, the hero is awarded the same
  // item and count instead.
  for (const auto& [place, item] : offered.items)
    if (!BagOps::PutBack(hero.Inventory, place, item, QelItemDatabase::Resolve(item.ItemId).IsStackable()))
      Award(world, hero, {item.ItemId, item.Count});
  TellWeight(world, hero);
}

void UndoBoth(World& world, Hero& hero, const QelPacket& why) {
  // The partner goes first, because undoing the hero clears the id by which the partner is found.
  if (Hero* partner = PartnerOf(world, hero)) Undo(world, *partner, why);
  Undo(world, hero, why);
}

void Cancel(World& world, Hero& hero) {
  // Without a trade nothing happens or is sent, so it can be called for any hero, as when one
  // leaves.
  if (TradeOf(hero).phase != Trade::None) UndoBoth(world, hero, QelPacket(Opcode::PerTrade, Sub::Cancel));
}

// ---- Asking

void Ask(World& world, Hero& hero, Hero* other) {
  // Either side being in a trade in any phase is enough, even a request that has not been
  // answered.
  const bool busy = TradeOf(hero).phase != Trade::None || (other && TradeOf(*other).phase != Trade::None);
  if (!other || busy || other->Dead() || hero.Dead() || other->stall)
    return world.Tell(hero, QelPacket(Opcode::PerTrade, Sub::Agree, false));
  TradeOf(hero) = {.phase = Trade::Asking, .partner = other->SocketId};
  TradeOf(*other) = {.phase = Trade::Asked, .partner = hero.SocketId, .askedAt = world.Now()};
  world.Tell(*other, QelPacket(Opcode::PerTrade, Sub::Req, hero.SocketId));
}

void ShowOffer(World& world, const Hero& partner, const QelItemData& item) {
  QelPacket message(Opcode::PerTrade, Sub::OtherAdd);
  PutItem(message, item);
  world.Tell(partner, message);
}

void Start(World& world, Hero& hero, const Hero& partner) {
  TradeOf(hero).phase = Trade::Running;
  // A hero with a connection starts with an empty offer and fills it through OnAdd.
  if (hero.connection) return;
  // The potion is newly made and not taken from the bag. To match that, Complete gives nothing to
  // a hero without a connection, and Undo returns nothing to a bot.
  hero.offers.push_back({.item = NewItem(kPotion)});
  ShowOffer(world, partner, NewItem(kPotion));
}

void Answer(World& world, Hero& hero, bool accepts) {
  // Only the side that was asked may answer, so the asker can't accept its own request.
  Hero* asker = TradeOf(hero).phase == Trade::Asked ? PartnerOf(world, hero) : nullptr;
  if (!asker) return world.Tell(hero, QelPacket(Opcode::PerTrade, Sub::Cancel));
  world.Tell(*asker, QelPacket(Opcode::PerTrade, Sub::Agree, accepts));
  if (accepts) {
    Start(world, hero, *asker);
    Start(world, *asker, hero);
  } else {
    // A plain reset is enough: nothing is offered before Running, so there is nothing to give
    // back.
    TradeOf(hero) = TradeOf(*asker) = {};
  }
}

// ---- Offering

// What has been taken from the hero; none when it can't offer that.
std::optional<QelItemData> Take(Hero& hero, uint8_t place, uint32_t itemId, int32_t count) {
  Trade& trade = TradeOf(hero);
  // A count of 0 or less is refused here, before it can turn the subtraction below into a gain.
  if (trade.phase != Trade::Running || trade.decided || count < 1) return {};
  if (itemId == kCoins) {
    // Gold may be added several times and is summed up, so the total is checked in 64 bits as well
    // as what the hero has left.
    if (count > hero.Gold || int64_t{trade.gold} + count > INT32_MAX) return {};
    hero.Gold -= count;
    trade.gold += count;
    // Holds the amount just added, not the total.
    return QelItemData{.ItemId = kCoins, .Count = count};
  }
  if (place >= hero.Inventory.size() || hero.offers.size() >= kMostItems) return {};
  QelItemData offered = hero.Inventory[place];
  // The item named must be the one that lies there now, in case the bag has changed since the
  // client looked.
  if (offered.IsEmpty() || offered.ItemId != itemId || offered.Count < count) return {};
  // Part of a stack can be offered: for 3 out of 10, the offer is a copy with count 3.
  offered.Count = count;
  BagOps::TakeFrom(hero.Inventory[place], count);
  hero.offers.push_back({place, offered});
  return offered;
}

void OnAdd(World& world, Hero& hero, QelByteBuffer& in) {
  const auto place = in.Get<uint8_t>();
  const auto itemId = in.Get<uint32_t>();
  const auto count = in.Get<int32_t>();
  const Hero* partner = PartnerOf(world, hero);
  const auto offered = partner ? Take(hero, place, itemId, count) : std::nullopt;
  // Answered in either case, with false when there is no partner or Take refused.
  world.Tell(hero, QelPacket(Opcode::PerTrade, Sub::Add, offered.has_value()));
  if (offered) ShowOffer(world, *partner, *offered);
}

// ---- Deciding

// Gives a hero what the other has offered, and answers the message that tells of it; none when it has no room.
std::optional<QelPacket> Receive(Hero& hero, const Offered& from) {
  // The hero is changed step by step, and a failure further down leaves it half changed. Run it on
  // a copy first, as HasRoom does.
  if (int64_t{hero.Gold} + from.gold > INT32_MAX) return {};
  hero.Gold += from.gold;
  QelPacket done(Opcode::PerTrade, Sub::Done, true, hero.Gold, uint8_t(from.items.size()));
  for (const Hero::Offer& offer : from.items) {
    // Looked up after the earlier items have been put in, so each place already taken is counted.
    const auto place = hero.BagPlaceFor(offer.item.ItemId, offer.item.Count);
    if (!place) return {};
    BagOps::AddTo(hero.Inventory[*place], offer.item, offer.item.Count);
    done.Body.Put(*place);
    PutItem(done, offer.item);
  }
  return done;
}

bool HasRoom(Hero hero, const Offered& from) {
  // The hero comes in as a copy, so the trial leaves no trace. Its offers are dropped because End
  // will have emptied them when the real exchange runs.
  hero.offers.clear();
  return !hero.connection || Receive(hero, from);
}

void Complete(World& world, Hero& hero, const Offered& from) {
  if (!hero.connection) return;
  // Read without a check: OnDecide gets here only after HasRoom succeeded with the same offer.
  world.Tell(hero, *Receive(hero, from));
  TellWeight(world, hero);
}

void OnDecide(World& world, Hero& hero, QelByteBuffer&) {
  Hero* partner = PartnerOf(world, hero);
  if (!partner || TradeOf(hero).phase != Trade::Running) return;
  TradeOf(hero).decided = true;
  world.Tell(*partner, QelPacket(Opcode::PerTrade, Sub::OtherDecide));
  // A partner without a connection decides as soon as the hero does. Otherwise the first to decide
  // stops here and the second carries out the exchange.
  if (!partner->connection)
    world.Tell(hero, QelPacket(Opcode::PerTrade, Sub::OtherDecide));
  else if (!TradeOf(*partner).decided)
    return;
  // Both sides are tried before either is changed, so an exchange happens whole or not at all.
  const Hero* full = !HasRoom(hero, OfferedBy(*partner))   ? &hero
                     : !HasRoom(*partner, OfferedBy(hero)) ? partner
                                                           : nullptr;
  if (full) {
    for (const Hero* each : {&hero, partner})
      TellNotice(world, *each, full->Name + " has no room for what is offered.");
    return UndoBoth(world, hero, QelPacket(Opcode::PerTrade, Sub::Done, false));
  }
  // Both trades are ended before anything is given, so that neither side's offers are still in
  // place when Receive looks for room.
  const Offered mine = End(hero);
  Complete(world, hero, End(*partner));
  Complete(world, *partner, mine);
}

void OnRequest(World& world, Hero& hero, QelByteBuffer& in) {
  Ask(world, hero, world.FindAround(hero, in.Get<int16_t>()));
}
void OnAgree(World& world, Hero& hero, QelByteBuffer& in) { Answer(world, hero, in.Get<bool>()); }

// It is answered also when the server knows of no trade, or the client's window would never close.
void OnCancel(World& world, Hero& hero, QelByteBuffer&) {
  UndoBoth(world, hero, QelPacket(Opcode::PerTrade, Sub::Cancel));
}

void Tick(World& world) {
  for (Hero* hero : world.Heroes()) {
    const Trade& trade = TradeOf(*hero);
    if (trade.phase == Trade::None) continue;
    const Hero* partner = PartnerOf(world, *hero);
    // Only the hero's own death is checked; a dead partner is caught when the loop comes to it.
    if (!partner || partner->zone != hero->zone || hero->Dead())
      Cancel(world, *hero);
    else if (!hero->connection && trade.phase == Trade::Asked && world.Now() >= trade.askedAt + kBotThinks)
      Answer(world, *hero, hero->Name == "Osk" || hero->Name == "Kesh");
  }
}

void BotAsks(World& world, Hero& hero, Words words) {
  Hero* bot = world.FindBot(words[1]);
  if (!bot) throw Wrong(words[1]);
  // The bot is the asker here, so the hero has to answer, and on acceptance Start puts up the
  // bot's potion.
  Ask(world, *bot, &hero);
}

void CallOff(World& world, Hero& hero, Words) { Cancel(world, hero); }

const FeatureRegistration kPlayerTrade({
    .routes =
        {
            {Opcode::PerTrade, Sub::Req, OnRequest},
            {Opcode::PerTrade, Sub::Agree, OnAgree},
            {Opcode::PerTrade, Sub::Add, OnAdd},
            {Opcode::PerTrade, Sub::Decide, OnDecide},
            {Opcode::PerTrade, Sub::Cancel, OnCancel},
        },
    .commands =
        {
            {"trade-request", "BOT", "asks it to trade", BotAsks},
            {"trade-cancel", "", "its trade ends without an exchange", CallOff},
        },
    .tick = Tick,
    .left = Cancel,
});

}  // namespace
