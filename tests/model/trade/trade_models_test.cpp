// Trades with players and their market stalls.
#include <doctest/doctest.h>

#include "model/items/item_database.h"
#include "model/trade/exchange_state.h"
#include "model/trade/merchant_registry.h"
#include "model/units/player_state.h"
#include "net/records/game_scope.h"
#include "support/game_tables.h"

namespace {

// Gold is offered like an item, under an id of its own.
constexpr uint32_t kGold = QelExchangeOffer::GoldItemId, kPotion = 1000, kSword = 2000;

// A bag with 70,000 potions in its first slot.
struct Trader : QelExchangeState {
  // Potions stack and swords don't, which decides how an offer finds its way back. The rows must
  // stay loaded as long as the trade uses them.
  GameTables tables{{{"ITEM_ORG", R"([{"ItemID":1000,"Countable":1},{"ItemID":2000,"Kind":21}])"}},
                    {QelItemDatabase::Invalidate}};
  QelPlayerState& player = QelPlayerState::Current();
  QelItemData& slot = player.Inventory[0];
  int changes = 0;
  Token token = Changed.Listen([this] { ++changes; });
  Trader() {
    // The count is beyond 16 bits, and Flag and Serial are set so that a restored slot can be told
    // from a newly made one.
    slot = {.ItemId = kPotion, .Count = 70000, .Flag = 3, .Serial = 99};
    player.Gold = 5000;
    player.SocketId = 5;
  }
  ~Trader() {
    // The player is shared with other tests, so what the constructor set has to be undone.
    player.Inventory = {};
    player.Gold = 0;
    player.SocketId = QelSocketId::None;
  }
  // Plays both halves of an offer: the request that waits, and the server's consent, which moves
  // the goods.
  void Offer(uint8_t bagPos, uint32_t itemId, uint32_t count) {
    PendingAdd.Begin({.BagPos = bagPos, .ItemId = itemId, .Count = count});
    AcceptPending();
  }
};

}  // namespace

TEST_CASE("what is offered leaves the bag, and comes back when nothing comes of it") {
  // Each case offers, lets something happen to the slot, and takes the offer back. Returned goods
  // join what lies there: 5,000 new potions and 30,000 returned make 35,000. A different item in
  // the slot isn't overwritten. Offers that don't match the bag, by item or by slot, take nothing
  // from it.
  struct {
    std::string what;
    std::function<void(Trader&)> trade;
    int32_t left;  // after the offers
    std::function<void(Trader&)> meanwhile;
    int32_t count;
  } cases[] = {
      {"a part", [](Trader& t) { t.Offer(0, kPotion, 1000); }, 69000, [](Trader&) {}, 70000},
      {"all, in two parts",
       [](Trader& t) {
         t.Offer(0, kPotion, 1000);
         t.Offer(0, kPotion, 69000);
       },
       0, [](Trader&) {}, 70000},
      {"others came to the slot",
       [](Trader& t) {
         t.slot.Count = 30000;
         t.Offer(0, kPotion, 30000);
       },
       0, [](Trader& t) { t.slot = {.ItemId = kPotion, .Count = 5000}; }, 35000},
      {"something else lies there", [](Trader& t) { t.Offer(0, kPotion, 70000); }, 0,
       [](Trader& t) { t.slot = {.ItemId = 12, .Count = 1}; }, 1},
      {"what isn't there",
       [](Trader& t) {
         t.Offer(0, 12, 5);
         t.Offer(40, kPotion, 5);
       },
       70000, [](Trader&) {}, 70000},
  };
  for (const auto& each : cases) {
    CAPTURE(each.what);
    // A new trader for each case; the last one's destructor has emptied the shared bag by then.
    Trader trader;
    each.trade(trader);
    CHECK(trader.slot.Count == each.left);
    each.meanwhile(trader);
    trader.RestoreMineToPlayer();
    CHECK(trader.slot.Count == each.count);
  }
  Trader trader;
  trader.Offer(0, kPotion, 70000);
  trader.RestoreMineToPlayer();
  // The slot was emptied completely, so these values must have been kept with the offer.
  CHECK(trader.slot.Flag == 3);
  CHECK(trader.slot.Serial == 99);

  // The server has forgotten a trade, and somebody else asks.
  trader.EnterTrading();
  trader.Offer(0, kPotion, 70000);
  // A new request first returns what was still offered in the old trade; otherwise the potions
  // would be lost to the bag.
  trader.BeginIncoming(7);
  CHECK(trader.slot.Count == 70000);
}

TEST_CASE("what doesn't stack comes back to a slot of its own, also when the bag has been arranged") {
  Trader trader;
  auto& bag = trader.player.Inventory;
  bag[0] = bag[1] = {.ItemId = kSword, .Count = 1};
  trader.Offer(0, kSword, 1);
  // The real slot is empty now, but this view still shows the offered sword in it.
  CHECK_FALSE(trader.BagWithOffers()[0].IsEmpty());
  // After the swap slot 0 holds the other sword and slot 1 is free. The trade remembers slot 0, so
  // BagArranged has to tell it that remembered places no longer hold. The sword then goes to slot
  // 1 instead of piling onto the first.
  std::swap(bag[0], bag[1]);
  trader.BagArranged();
  trader.RestoreMineToPlayer();
  CHECK(bag[0].Count == 1);
  CHECK(bag[1].ItemId == kSword);
}

TEST_CASE("the course of a trade") {
  Trader trader;
  trader.BeginIncoming(7);
  // No name is known for the partner, so his number stands in.
  CHECK(trader.PartnerName == "#7");
  trader.EnterTrading();
  trader.Offer(QelExchangeOffer::GoldPos, kGold, 1000);
  // Gold adds up in one entry: 1000 + 500 = 1500, which leaves 3500 of 5000.
  trader.Offer(QelExchangeOffer::GoldPos, kGold, 500);
  trader.AcceptPending();  // nothing waits
  trader.AddTheirs({.ItemId = kGold, .Count = 1});
  trader.AddTheirs({.ItemId = kGold, .Count = 2});
  trader.MarkTheyDecided();
  CHECK(trader.Mine.size() == 1);
  CHECK(trader.Mine[0].Count == 1500);
  CHECK(trader.Theirs[0].Count == 3);
  CHECK(trader.player.Gold == 3500);
  // One for each call that had an effect: the request, the start, two offers of gold, two
  // additions by the partner and his decision. The empty AcceptPending adds none.
  CHECK(trader.changes == 7);
  OnScopeEnded(GameScope::Connection);
  CHECK_FALSE(trader.IsActive());
  CHECK(trader.Mine.empty());
  CHECK(trader.player.Gold == 3500);  // the server tells what there is
}

TEST_CASE("market stalls") {
  using R = QelMerchantRegistry;
  std::string heard;
  const Token token = R::OnChanged.Listen(
      [&](int16_t who, const R::Info* stall) { heard += fmt::format("{}{} ", stall ? "+" : "-", who); });
  const Token own = R::OnOwnCleared.Listen([&] { heard += "own "; });
  // A negative id is ignored, as the missing "+-1" in the heard text shows.
  R::Set(-1, R::Selling, false);
  R::Set(7, R::Selling, true, "Swords", std::vector<uint32_t>{1, 0, 2});
  // Setting a stall again without wares keeps its advert and its three items, the empty place
  // included.
  R::Set(7, R::Buying, false);
  CHECK(R::IsBuying(7));
  CHECK(R::TryGet(7)->Advert == "Swords");
  CHECK(R::TryGet(7)->ItemIds.size() == 3);
  // Kind 2 is neither selling nor buying, yet the stall stays registered.
  R::Set(7, 2, false);
  CHECK_FALSE(R::IsSelling(7));
  CHECK_FALSE(R::IsBuying(7));
  CHECK(R::TryGet(7));
  // Attaching announces a known stall once more, the fourth "+7"; for the unknown 8 nothing is
  // heard.
  R::TryAttach(7);
  R::TryAttach(8);
  R::Clear(7);
  CHECK_FALSE(R::TryGet(7));
  R::ClearLocal();
  CHECK(heard == "+7 +7 +7 +7 -7 own ");
}

TEST_CASE("what the last partner still offers isn't part of the next trade") {
  Trader trader;
  trader.BeginOutgoing(7, "Osk");
  // Comes before the trade has started, so EnterTrading must throw it away.
  trader.AddTheirs({.ItemId = kPotion, .Count = 1});
  trader.EnterTrading();
  CHECK(trader.Theirs.empty());
}

TEST_CASE("a partner can't make his offers grow without end") {
  Trader trader;
  trader.EnterTrading();
  // The ids differ so that no two offers merge into one entry; the list stops at 256.
  for (uint32_t item = 1; item <= 300; ++item) trader.AddTheirs({.ItemId = item, .Count = 1});
  CHECK(trader.Theirs.size() == 256);
}
