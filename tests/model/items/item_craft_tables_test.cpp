/*
 * Checks lookups that join several item tables: package contents, mixing effects, results of
 * crushing, merchant offers, souls and model parts. Each test loads small tables whose rows
 * include gaps, duplicates and near misses, and the expected values show which row wins. The
 * tables object has to outlive the checks that read from it.
 */
#include "model/items/item_craft_tables.h"

#include <doctest/doctest.h>

#include "support/game_tables.h"

using namespace QelItemCraftTables;

// Puts rewards in one string, so that a single comparison covers ids, counts and order.
static std::string Text(const std::vector<QelStorePackageReward>& rewards) {
  std::string text;
  for (const auto& reward : rewards) text += fmt::format("{}x{} ", reward.ItemId, reward.Count);
  return text;
}

TEST_CASE("Packages, mixes and crushed items") {
  GameTables tables({
      {"ITEM_EXCHANGE",
       R"([{"nIndex":7,"nOriginItemNum1":800005000,"nExchangeItemNum1":11,"nExchangeItemCount1":0,"nExchangeItemNum3":12,"nExchangeItemCount3":3},
                            {"nIndex":800005,"nExchangeItemNum1":12,"nExchangeItemCount1":9},
                            {"nIndex":80001,"nExchangeItemNum1":13,"nExchangeItemCount1":1}])"},
      {"ITEM_EXCHANGE_EXP", R"([{"nIndex":800005,"nExchangeItemNum2":14,"nExchangeItemCount2":2}])"},
      {"ITEM_MIX", R"([{"nIndex":3,"bType":1,"nOriginItemNum2":5,"sSuccessEffect":40,"nExchangeGroupID":7},
                       {"nIndex":2,"bType":1,"sSuccessEffect":41,"nExchangeGroupID":800005}])"},
      {"ITEM_CRASH_METHODS",
       R"([{"ItemRate":1,"Index":3,"IndexCount":20,"CrashItemCount":2},{"ItemRate":2,"Index":3000005,"IndexCount":20},
                                 {"ItemRate":7,"Index":9}])"},
      {"ITEM_CRASH",
       R"([{"nIndex":3000021,"ItemID":4},{"nIndex":3000020,"ItemID":3},{"nIndex":3000000,"ItemID":1},{"nIndex":3000001},
                         {"nIndex":7999999,"ItemID":5}])"},
  });
  // Row 7 matches by origin item and gives 11 and 12, its count of 0 read as 1. Row 800005 is the
  // id divided by 1000; its 12x9 is dropped because 12 is already listed, and the second table
  // adds 14x2.
  CHECK(Text(TryGetPackagePreviewByItem(800005000)) == "11x1 12x3 14x2 ");  // by its exchange, each item once
  // Here the matching row is 80001, the id divided by 10000.
  CHECK(Text(TryGetPackagePreviewByItem(800010000)) == "13x1 ");            // by a part of its id
  CHECK(TryGetPackagePreviewByItem(5).empty());

  CHECK(TryMixEffect(11) == 40);
  CHECK(!TryMixEffect(12));  // two mixes give it, each with its own effect
  // The recipe with nIndex 3 comes second although its row is first. Its one ingredient stands in
  // the second origin column, and the empty first column takes no place in Origins.
  CHECK(Recipes(1).at(1).Origins.at(0).ItemId == 5);

  // Index 3 with a count of 20 covers rows 3000000 to 3000020, both ends included. Row 3000001 has
  // no item and is skipped, 3000021 lies outside, and the result follows row order, not table
  // order.
  CHECK(CrashItemsForRate(1).ItemIds == std::vector<uint32_t>{1, 3});
  CHECK(CrashItemsForRate(1).CrashItemCount == 2);
  // A large Index is itself the first row: 3000005 plus 20 reaches 3000025, which takes in items 3
  // and 4.
  CHECK(CrashItemsForRate(2).ItemIds == std::vector<uint32_t>{3, 4});
  // No row fits Index 9, yet the rate still finds row 7999999 in its own millions.
  CHECK(CrashItemsForRate(7).ItemIds == std::vector<uint32_t>{5});
  CHECK(CrashItemsForRate(3).ItemIds.empty());
  CHECK(!AllowsCrash(3));
}

TEST_CASE("Merchants, souls and models of items") {
  GameTables tables({
      {"ITEM_ORG", R"([{"ItemID":1000},{"ItemID":2000},{"ItemID":9000,"Kind":199,"Ext":3,"strName":"Soul"}])"},
      {"ITEM_EXTENSION", R"([{"ItemIndex":3000001,"ItemType":10,"EffectID1":8,"strName":"Soul of fire"}])"},
      {"ITEM_BUY_MERCHANT", R"([{"ItemBaseID":1000,"ItemID":1007}])"},
      {"ITEM_SOUL", R"([{"SoulIndex":8,"StrengthBonus":5,"PoisonResistance":2,"CurseResistance":1}])"},
      {"ITEM_CHRPARTS", R"([{"ItemID":5,"NewFileName":"Chr\\Part/wing_1.R5CHR","JointIndex":-1}])"},
  });
  CHECK(CanOfferToBuyMerchant(1007));
  CHECK(!CanOfferToBuyMerchant(1008));  // they buy only some of its kind
  // Base 2000 has no merchant rows at all, so its variants are not restricted.
  CHECK(CanOfferToBuyMerchant(2008));
  CHECK(!CanOfferToBuyMerchant(0));
  // The name comes from the extension row whose EffectID1 is 8, not from the item called Soul.
  // Bonuses that are zero get no line.
  CHECK(TrySoul(8)->Name == "Soul of fire");
  CHECK(TrySoul(8)->Bonus == "Strength +5\nPoison resist +2\nCurse resist +1");
  CHECK(!TrySoul(9));
  // The path mixes both kinds of slash and has an upper-case extension; the stem must drop all of
  // it.
  CHECK(TryChrPart(5)->Stem() == "wing_1");
  CHECK(TryChrPart(5)->JointIndex == -1);
}
