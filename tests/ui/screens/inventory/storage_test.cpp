// The rules of the warehouses that the sample world's items don't reach.
#include <doctest/doctest.h>

#include "model/items/item_database.h"
#include "support/game_tables.h"
#include "ui/screens/inventory/stored_stacks.h"
#include "ui/screens/inventory/vip_warehouse_screen.h"

TEST_CASE("a new password for the premium warehouse is four digits without a pattern") {
  // The digits are checked first, then the patterns. The pair pattern means that the last two
  // digits, read as a number, are one more than the first two: 12 and 13, or 09 and 10. Falling
  // digits and equal pairs are accepted, and 7890 isn't rising because 0 doesn't follow 9.
  const std::pair<std::string_view, std::string_view> cases[] = {
      {"", "Password must be 4 digits."},
      {"73051", "Password must be 4 digits."},
      {"7a05", "Password must be 4 digits."},
      {"0000", "Password cannot be four identical digits."},
      {"6789", "Password cannot be a rising sequence like 1234."},
      {"1213", "Password cannot be a sequence like 1213."},
      {"0910", "Password cannot be a sequence like 1213."},
      {"4321", ""},
      {"1212", ""},
      {"7890", ""},
  };
  for (const auto& [password, wanted] : cases) {
    // Begins with a word that no case expects, so an accepted password has to clear the error and
    // not just leave it alone.
    std::string_view error = "unset";
    CHECK(QelVipWarehouseScreen::AcceptNewPassword(password, error) == wanted.empty());
    CHECK(error == wanted);
  }
}

TEST_CASE("an accepted move takes pieces from wherever a stack keeps their number") {
  // Item 1000 can be stacked and item 2000 can't. The item database is invalidated so that it
  // reads these tables and not the ones loaded before.
  GameTables tables({{"ITEM_ORG", R"([{"ItemID":1000,"Countable":1},{"ItemID":2000,"Kind":21,"Duration":500}])"}},
                    {QelItemDatabase::Invalidate});
  // A stack keeps its pieces either in Durability, with a Count of 1, or in Count, with a
  // Durability of 1. An empty target takes over the source's way, and a filled one keeps its own:
  // 30 pieces from Durability and 5 in Count make a Count of 35.
  const auto inDurability = [](int pieces) { return QelItemData{.ItemId = 1000, .Durability = pieces, .Count = 1}; };
  const auto inCount = [](int pieces) { return QelItemData{.ItemId = 1000, .Durability = 1, .Count = pieces}; };
  const QelItemData sword{.ItemId = 2000, .Durability = 321, .Count = 1};
  const QelItemData none;
  const struct {
    QelItemData from, to;
    int count;
    QelItemData left, arrived;
  } cases[] = {
      {inDurability(50), none, 20, inDurability(30), inDurability(20)},
      {inDurability(30), inCount(5), 30, none, inCount(35)},
      {inCount(30), inDurability(9990), 20, inCount(10), inDurability(9999)},
      {inCount(30), sword, 10, inCount(20), sword},
      {sword, none, 1, none, sword},
  };
  const auto fields = [](const QelItemData& item) { return std::array{int(item.ItemId), item.Durability, item.Count}; };
  // Copied, because Move writes to both stacks and the table is const.
  for (auto each : cases) {
    StoredStacks::Move(each.from, each.to, each.from.ItemId, each.count, 9999);
    CHECK(fields(each.from) == fields(each.left));
    CHECK(fields(each.to) == fields(each.arrived));
  }
}
