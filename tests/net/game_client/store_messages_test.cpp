// What the client makes of the messages about the cash shop, capes and the daily reward.
#include "model/items/item_database.h"
#include "net/records/daily_reward_packet.h"
#include "net/records/store_package_rewards.h"
#include "net/records/worn_cape.h"
#include "net/records/zur_store.h"
#include "net/wire/opcodes.h"
#include "support/game_fixture.h"

namespace {

// Player state plus a note for each store signal the cases watch. A note puts its label and
// arguments into the text compared with "heard", so the order of the signals is checked along with
// their values.
struct Shopping : Playing {
  Shopping() {
    player.HasMyInfo = false;  // else it tells of each gain and loss
    Note("result", events.OnStoreResult);
    Note("cash", events.OnCashChange);
    Note("voucher", events.OnPpCardResult);
    Note("capeShop", events.OnCapeShop);
    Note("catalog", QelZurStore::CatalogChanged);
    Note("refunds", QelZurStore::RefundChanged);
    Note("offers", QelZurStore::OffersChanged);
    Note("basket", QelZurStore::BasketChanged);
  }
  // The store's lists are static and would carry over into the next test.
  ~Shopping() { QelZurStore::Clear(); }
};

// A string on the wire: length 2 in two bytes, then "B" and "o".
const std::string kBo = "0200 426f";
// The balance comes first here, but the cash event names the cash first, so these bytes are heard
// as cash(300 5).
const std::string kBalances = "05000000 2c010000";  // a balance of 5, and 300 in cash

}  // namespace

TEST_CASE_FIXTURE(Shopping, "the lists of the cash shop") {
  // Builds one catalog entry. The price type is one byte in hex, the discount price four bytes,
  // lowest first.
  const auto offer = [](const char* priceType, const char* discount) {  // at a list price of 100
    // In order: id 7, category 2, item 11, durability 1000 (e8030000), then the flag and an
    // expiration of 30 (1e000000). 64000000 is the list price, 100.
    return std::string("07000000 02 0b000000 e8030000 0100 1e000000") + priceType + "64000000" + discount + kBo;
  };
  // Puts the catalog into one line, as price/type, with "!" for a featured entry. Discount 80
  // gives "80/1!". A discount of 0 leaves the price at 100, and so does 200 (c8), which is above
  // the list price. Price type 02 comes out as 0.
  const auto catalog = [] {
    std::string all;
    for (const QelZurItemInfo& i : QelZurStore::Items)
      all += fmt::format("{}/{}{} ", i.Price, i.PriceType, i.Featured ? "!" : "");
    return all;
  };
  const auto opened = [&] {
    // at() throws on an empty list, so a catalog that wasn't read fails the test instead of
    // reading past the end.
    const QelZurCategoryInfo& category = QelZurStore::Categories.at(0);
    const QelZurItemInfo& i = QelZurStore::Items.at(0);
    return player.TovrikCash == 300 && player.TlBalance == 5 &&
           std::tuple(category.Id, category.Name, category.Status) == std::tuple(2u, "Bo", 1) &&
           std::tuple(i.Id, i.Category, i.ItemId, i.Durability, i.Flag, i.Expiration, i.BuyCount, i.Description) ==
               std::tuple(7u, 2, 11u, 1000, 1, 30u, 1u, "Bo");
  };
  // The duration is sent as 70000 (70110100) and expected as 65535, so it is capped. The price is
  // the 80 that was paid, not the 100 before it.
  const auto refundable = [] {
    const QelZurRefundItem& r = QelZurStore::Refunds.at(0);
    return std::tuple(r.Serial, r.Category, r.ItemId, r.Duration, r.ExpiredTime, r.BuyType, r.Price, r.Count,
                      r.Description) == std::tuple(9u, 2, 11u, 65535, 30u, 1, 80u, 1, "Bo");
  };
  // The two bytes after 02 count the featured and the other entries: 02 03 announces five, three
  // arrive, and the first two of them are featured. In the last row the balance is -5 (fbffffff),
  // which is reported as 0.
  CheckAll({
      {.opcode = Opcode::Store,
       .body = "01" + kBalances + "01 02" + kBo + "00 01" + offer("01", "00000000"),
       .heard = "changed cash(300 5) catalog() catalog() ",
       .then = opened,
       .inParts = true},
      {Opcode::Store, "02 02 03" + offer("01", "50000000") + offer("02", "00000000") + offer("00", "c8000000"),
       "catalog() ", [&] { return catalog() == "80/1! 100/0! 100/0 "; }},  // five are announced
      {Opcode::Store, "02 00 00", "catalog() ", [] { return QelZurStore::Items.empty(); }},
      {Opcode::Store, "04 01 09000000 02 01 0b000000 70110100 0000 1e000000 01 64000000 50000000" + kBo, "refunds() ",
       refundable},
      {Opcode::Store, "06 02 01000000" + kBalances + "02000000" + kBalances, "offers() ",
       [] { return QelZurStore::Offers.at(1).Index == 2; }},
      {Opcode::Store, "06 01 01000000 fbffffff 2c010000", "offers() changed cash(300 0) "},
  });
}

TEST_CASE_FIXTURE(Shopping, "what comes of purchases, refunds and codes") {
  // The list is noted by its number of rewards, so package(0) means that it came out empty.
  Note("package", events.OnStorePackageExchangeList,
       [](const QelStorePackageExchangeList& list) { return list.Rewards.size(); });
  // The table holds item 100000, while the reward in the 0d row is a1860100, or 100001, and is
  // still expected to be accepted.
  const GameTables tables({{"ITEM_ORG", R"([{"ItemID":100000}])"}}, {QelItemDatabase::Invalidate});
  // Makes a check that the newest log line is exactly this one.
  const auto logged = [this](const char* line) { return [=, this] { return Last() == line; }; };
  // Gives the basket an entry. The failed purchase 0b 03 raises no basket signal; the successful
  // 0b 01 does.
  QelZurStore::AddBasket(7, 11, 1);
  // The first byte is the operation, the second its result: 03 17 is heard as result(3 23). A
  // refund that worked asks for the refund list again (a204), and an accepted voucher asks for the
  // balance (a206). The number ending some rows agrees with the bytes left over: 03 01 uses both
  // balances and leaves 1, 0a 01 uses neither and leaves 8 + 1 = 9.
  CheckAll({
      {Opcode::Store, "03 01" + kBalances + "00", "changed cash(300 5) 'Purchase complete.' result(3 1) ",
       [] { return true; }, 1},
      {Opcode::Store, "03 01", "'Purchase complete.' result(3 1) "},
      {Opcode::Store, "03 05", "'Please wait 1 second and try again.' result(3 5) "},
      {Opcode::Store, "03 17", "'Store operation failed!' result(3 23) "},
      {Opcode::Store, "03 1a", "capeShop() result(3 26) "},
      {Opcode::Store, "05 01" + kBalances, "changed cash(300 5) 'Item refunded.' result(5 1) sent(a204) "},
      {Opcode::Store, "05 07", "'Item refund failed!' result(5 7) "},
      {Opcode::Store, "07 01" + kBalances, "changed cash(300 5) 'Balance exchanged.' result(7 1) "},
      {Opcode::Store, "0a 01" + kBalances + "00", "'Promotion accepted.' result(10 1) ", [] { return true; }, 9},
      {Opcode::Store, "0b 03", "'Insufficient balance!' result(11 3) "},
      {Opcode::Store, "0b 01" + kBalances, "changed cash(300 5) 'Purchase complete.' basket() result(11 1) "},
      {Opcode::Store, "0c 01", "'ESN Code has used successfully.' voucher(1) result(12 1) sent(a206) "},
      {Opcode::Store, "0c 05", "'Please wait 10 seconds and try again!' voucher(5) result(12 5) "},
      {Opcode::Store, "0c", "warning ", logged("[QelGame] Store parse failed sub=12: Buffer underrun need=1 remain=0")},

      {Opcode::Store, "0d 01 01 a1860100 0500", "package(1) ", [] { return true; },
       8},  // tried in many ways, each from the start
      {Opcode::Store, "0d 02", "result(13 2) package(0) ",
       logged("[QelGame] Store ItemExchangeList error=2 (Item not found!)")},
      {Opcode::Store, "0d 1a", "capeShop() result(13 26) package(0) "},
      {Opcode::Store, "0d 01", "package(0) ",
       logged("[QelGame] Store ItemExchangeList empty or unknown layout  A20D01")},
      {Opcode::Store, "0e 01", "'Package exchanged.' result(14 1) "},

      {Opcode::Store, "08", "result(8 0) "},
      {Opcode::Store, "09 01", "result(9 0) ", logged("[QelGame] Store op 9 undocumented body A20901"), 1},
      {Opcode::Store, "0f 01", "", logged("[QelGame] Store op 15 left unread (1 bytes)."), 1},
  });
}

TEST_CASE_FIXTURE(Playing, "capes and the daily reward") {
  Note("cape", events.OnPersonalCapeResult);
  Note("worn", events.OnUserCape, [](const QelWornCape& worn) { return worn.SocketId; });
  // Shrinks the view to one number: the claimed day plus the current day, or -1 if the message
  // wasn't understood.
  Note("reward", events.OnDailyReward,
       [](const QelDailyRewardView& view) { return view.Unknown ? -1 : view.ClaimDayIndex + view.CurrentDay; });
  // Holds for the cape sent to id 5: type 1, symbol 2, cape 9, red 10, blue 12, animation 3. The
  // later rows use it to show that a cape for id 7, or a message one byte short (10 zeros instead
  // of 11), leaves the player's own cape alone.
  const auto wears = [&] {
    return std::tuple(player.CapeType, player.CapeSymbolType, player.CapeId, player.CapeR(), player.CapeB(),
                      player.CapeAnim) == std::tuple(1, 2, 9, 10, 12, 3);
  };
  // Fills the place of the check in rows that have to give the number behind it.
  const auto anyhow = [] { return true; };
  // What follows the result depends on its code: 0c brings a two-byte number (1800 is 24), 0d two
  // numbers of four bytes, 11 and 2. After the failure 00 08, the 100 that follows isn't passed
  // on.
  CheckAll({
      {Opcode::Cape, "01 01 01", "cape(1 1 0 0 0) "},
      {Opcode::Cape, "01 01 0c 1800", "cape(1 12 0 0 24) "},
      {Opcode::Cape, "01 01 0d 0b000000 02000000", "cape(1 13 11 2 0) "},
      {Opcode::Cape, "01 00 08 64000000", "cape(0 8 0 0 0) "},
      {Opcode::Cape, "03 00 0500 01 02 0900 0a0b0c00 03 0000", "worn(5) ", wears},
      {Opcode::Cape, "03 00 0700" + Zeros(11), "worn(7) ", wears},
      {Opcode::Cape, "03 00 0500" + Zeros(10), "", wears, 12},
      {Opcode::Cape, "03 02 01", "", [&] { return Last() == "[Cape] settings op=2 result=1"; }},
      {Opcode::Cape, "03 03 0100" + Zeros(9), ""},

      // Tried in two layouts, each from the start.
      {Opcode::DailyReward, "01 0100 03 02" + Zeros(46), "reward(3) ", anyhow, 51},
      {Opcode::DailyReward, "01 02 01" + Zeros(100), "reward(2) ", anyhow, 103},
      {Opcode::DailyReward, "02 01 05", "reward(5) ", anyhow, 3},
      {Opcode::DailyReward, "03 04 07", "reward(7) ", anyhow, 3},
      {Opcode::DailyReward, "09", "reward(-1) ", anyhow, 1},
  });
  // Stays behind the table, whose rows still look at the player's cape.
  player.ApplyClanLeft();
}
