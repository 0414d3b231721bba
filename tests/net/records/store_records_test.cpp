/*
 * Checks the cash shop's shared lists and their change notices, the contents of packages, the
 * calendar of daily rewards and the rows of a stall. The shop's lists are static, so their test
 * counts notices through listeners and clears up at the end. A package's preview is merged with
 * the server's list. The server's bytes don't name their layout, so the reader tries several and
 * keeps one whose items exist and whose counts make sense; GameTables provides an item table with
 * a single coin for that.
 */
#include "kit/engine.h"
#include "model/items/item_database.h"
#include "net/records/daily_reward_packet.h"
#include "net/records/item_data.h"
#include "net/records/merchant_records.h"
#include "net/records/store_package_layouts.h"
#include "net/records/zur_store.h"
#include "support/game_tables.h"
#include "support/record_bytes.h"

TEST_CASE("the cash shop's lists say when they change") {
  int catalog = 0, refunds = 0, basket = 0;
  const Token tokens[] = {QelZurStore::CatalogChanged.Listen([&] { ++catalog; }),
                          QelZurStore::RefundChanged.Listen([&] { ++refunds; }),
                          QelZurStore::BasketChanged.Listen([&] { ++basket; })};
  // Setting the same catalog twice counts as one change, so a second opening gives no notice.
  for (int opening = 0; opening < 2; ++opening) QelZurStore::SetCatalog({QelZurItemInfo{1}});
  CHECK(catalog == 1);
  CHECK(QelZurStore::CatalogReady);

  // The first argument is the key: 2 and 3 add up to 5, and the item stays 100 whatever the second
  // call names. A count of 0 changes nothing and gives no notice.
  QelZurStore::AddBasket(5, 100, 2);
  QelZurStore::AddBasket(5, 200, 3);
  QelZurStore::AddBasket(5, 100, 0);
  CHECK(basket == 2);
  REQUIRE(QelZurStore::Basket.size() == 1);
  CHECK(QelZurStore::Basket[0].ItemId == 100);
  CHECK(QelZurStore::Basket[0].Count == 5);
  // Nothing was put in under 6, yet the removal is announced.
  QelZurStore::RemoveBasket(6);
  CHECK(basket == 3);

  // A serial is listed once: the second refund takes the place of the first, price 2 for price 1.
  // Serial 0 isn't listed.
  for (const uint32_t price : {1, 2}) QelZurStore::AddRefund({.Serial = 9, .ItemId = 7, .Price = price});
  QelZurStore::AddRefund({.Serial = 0});
  REQUIRE(QelZurStore::Refunds.size() == 1);
  CHECK(QelZurStore::Refunds[0].Price == 2);
  // An item id given along has to match too. The refund is for item 7, so asking for 8 leaves it
  // there.
  QelZurStore::RemoveRefund(9, 8);
  CHECK(QelZurStore::Refunds.size() == 1);
  QelZurStore::RemoveRefund(9);
  QelZurStore::ClearRefunds();
  CHECK(refunds == 4);

  QelZurStore::Clear();
  QelZurStore::ClearBasket();
  CHECK(basket == 4);
  CHECK(catalog == 2);
  CHECK(!QelZurStore::CatalogReady);
}

TEST_CASE("what a package holds: the shop's list brought up to date") {
  using namespace QelStorePackageRewards;
  auto text = [](const List& list) {
    std::string all;
    for (const auto& row : list) all += fmt::format("{}x{} ", row.ItemId - 900'000'000, row.Count);
    return all;
  };
  const QelStorePackageReward a{900'000'001, 1}, b{900'000'002, 1}, c{900'000'003, 1}, sevenB{900'000'002, 7};
  // The preview gives the order, the server the counts: item 2 gets its 7 in place, and a row that
  // the server alone has goes to the end. Rows the server leaves out stay.
  CHECK(text(MergePreviewAndServer({a, b}, {sevenB, c})) == "1x1 2x7 3x1 ");
  CHECK(text(MergePreviewAndServer({a, b, c}, {sevenB})) == "1x1 2x7 3x1 ");
  CHECK(text(MergePreviewAndServer({}, {b})) == "2x1 ");

  CHECK(IsPlausible(900'000'000, 1));
  CHECK(!IsPlausible(150'000'000, 100'000'000));
  CHECK(!IsPlausible(900'000'000, 0));
  CHECK(text(NormalizeList({a, {5, 1}, b})) == "1x1 2x1 ");

  const GameTables tables({{"ITEM_ORG", R"([{"ItemID":100000,"strName":"Coin"}])"}}, {QelItemDatabase::Invalidate});
  CHECK(TryAcceptPackageRow(100'000, 100'000));
  CHECK(!TryAcceptPackageRow(100'000, 100'001));
  CHECK(!TryAcceptPackageRow(200'000, 1));  // no such item
  // Equal items stay two rows. One bad row empties the whole package list, unlike NormalizeList
  // above, which drops item 5 and keeps the others.
  CHECK(NormalizePackageList({{100'000, 1}, {100'000, 2}}).size() == 2);
  CHECK(NormalizePackageList({{100'000, 1}, {99'999, 1}}).empty());

  struct Row {
    int32_t count;
    const char* text;
  };
  // From 10,000 on the number is shortened to at most one decimal. The unit is chosen before
  // rounding, so 999,999 is 999.999K and comes out as 1000K, not 1M. A single piece shows no
  // number.
  for (const Row& row :
       {Row{1, ""}, {9'999, "9,999"}, {10'000, "10K"}, {15'500, "15.5K"}, {999'999, "1000K"}, {1'500'000, "1.5M"}})
    CHECK(FormatCount(row.count) == row.text);
}

TEST_CASE("what a package holds: the layout is found by trying") {
  const GameTables tables({{"ITEM_ORG", R"([{"ItemID":100000,"strName":"Coin"}])"}}, {QelItemDatabase::Invalidate});
  // coin is 100001, accepted although the table's row says 100000; unknown is 200000, which is no
  // item.
  const std::string coin = "a1860100", unknown = "400d0300";
  const auto of18 = [](const std::string& item, const char* counts) { return item + counts + Zeros(6); };
  const std::string head18 = "01" + Zeros(11) + "02 04", five = of18(coin, "05000000 06000000"),
                    bad = of18(unknown, "05000000 00000000");
  // Only the first twelve bytes matter here: the item, four bytes of zero and the count. Zeros
  // fill the rest up to FixedSize.
  const auto slot = [&](const char* count) { return coin + "00000000" + count + Zeros(QelItemData::FixedSize - 12); };
  // read is the layout's name, then the count of each reward. In rew18 the first number counts,
  // and the second if the first is 0 or -1. Two bad rows of four are borne, three are not, and
  // ItemIds keeps the bad ids as well. In dur16 the second number comes first, then the first,
  // then 1: 0/0, 5/0 and 5/6 give 1 5 6.
  const struct {
    std::string body, read;
  } rows[] = {
      {head18 + five + bad + of18(coin, "00000000 06000000") + of18(coin, "ffffffff 00000000"),
       "rew18 5 6 max=2 ids=4"},
      {head18 + five + bad + bad + bad, " max=0 ids=0"},  // more than half make no sense
      {"01 03" + coin + "0000 0000" + coin + "0500 0000" + coin + "0500 0600", "dur16-u8 1 5 6 max=0 ids=0"},
      {"01 0100" + coin + "0500 0600", "dur16-u16 6 max=0 ids=0"},
      {"01 01" + coin + "409c", "cnt16-u8 40000 max=0 ids=0"},
      {"01 0100" + coin + "0500 00", "cnt16-u16 5 max=0 ids=0"},
      {"01 01" + coin + "0500 0600" + Zeros(4), "dur16-u8 6 max=0 ids=0"},
      {"01 01" + coin + "0500 0600" + Zeros(5), " max=0 ids=0"},
      {"01 01" + coin + "0500 0600" + Zeros(8), "item16-u8 6 max=0 ids=0"},
      {"01 0100" + coin + "0500 0600" + Zeros(8), "item16-u16 6 max=0 ids=0"},
      {"01 02" + slot("70110100") + slot("e803 0700"), "inv41-u8 70000 7 max=0 ids=0"},
      {"01 0100" + slot("05000000"), "inv41-u16 5 max=0 ids=0"},
      {"01 02" + coin + "0500" + unknown + "0500", " max=0 ids=0"},
      {"02 01" + coin + "0500", " max=0 ids=0"},
  };
  // What is left over tells similar layouts apart: four bytes behind a dur16 row are borne, five
  // are not, and eight make it an item16 row. In inv41 e803 0700 would be 459752 as one number;
  // the upper half, 7, is taken instead, while 70000 stands as it is.
  for (const auto& row : rows) {
    const auto [list, layout, trace] = ReadStorePackageExchangeList(Body(row.body));
    std::string read(layout);
    for (const auto& reward : list.Rewards) read += fmt::format(" {}", reward.Count);
    CAPTURE(row.body);
    CAPTURE(trace);
    CHECK(read + fmt::format(" max={} ids={}", list.MaxSelected, list.ItemIds.size()) == row.read);
  }
}

TEST_CASE("the calendar of daily rewards, in two layouts") {
  const std::string reward = "a1000000 00000000 05000000 0000 00000000 02 0a000000";
  // a0f8a435 is item 900004000, whose reward goes on for eighteen more bytes. Unless they are
  // stepped over, the day's second reward starts in the wrong place and ItemB isn't 0xA1.
  const std::string random = "a0f8a435" + reward.substr(8) + "0100" + Zeros(16);
  auto read = [](std::string_view hex) { return QelDailyRewardPacket::TryRead(Body(hex)); };

  const auto calendar = read("01 0200 01 01" + random + reward + "02 02" + reward + reward);
  REQUIRE(calendar);
  REQUIRE(calendar->Days.size() == 2);
  CHECK(calendar->Days[0].ItemB == 0xA1);
  CHECK(calendar->Days[1].MissedPrice == 10);
  CHECK(calendar->CurrentDay == 2);
  // Two days are announced, but the first breaks off in its second reward. It is kept all the same
  // and gives the current day.
  const auto cut = read("01 0200 03 02" + reward + "0000");
  CHECK(cut->Days.size() == 1);
  CHECK(cut->CurrentDay == 3);
  CHECK(read("01 0000")->Days.empty());

  // The other layout. The first day is received and the third still to come, so the current one is
  // the second.
  const auto old = read("01 03 01" + Zeros(150));
  REQUIRE(old);
  CHECK(old->CurrentDay == 2);
  CHECK(old->Days[0].DayState == QelDailyRewardDay::Received);
  CHECK(old->Days[2].DayState == QelDailyRewardDay::Upcoming);

  CHECK(read("02 01 05")->ClaimDayIndex == 5);
  CHECK(read("02 06 01 0a000000")->ClaimDetailU32 == 10);
  CHECK(read("03 02 01 04 07")->CurrentDay == 7);
  CHECK(!read("05"));
  CHECK(!read(""));
}

TEST_CASE("rows of a stall that the client sends") {
  CHECK(ThereAndBack<QelBuyingMerchantEntry>("a1000000 02000000 01 0a000000").Price == 10);
  // The slot is a signed byte, so ff is -1.
  CHECK(ThereAndBack<QelMerchantRestoreEntry>("ff a1000000 02000000 03000000 01 0a000000").Slot == -1);
  CHECK(QelMerchantCurrency::Label(3) == "Vuvi");
}
