/*
 * Checks that the server's flat list of wares becomes pages of slots with a price per item.
 */
#include "model/trade/shop_catalog.h"

#include <doctest/doctest.h>

TEST_CASE("the shop's list in pages, and its prices") {
  // Slot 25 of page 0 lands on page 1, slot 1, so a page holds 24. For item 11 the later price,
  // 150, counts, and item 0 is skipped.
  const std::vector<QelTradeNpcPacket::Entry> list = {{2, 5, 11, 100}, {0, 25, 12, 200}, {2, 6, 11, 150}, {0, 1, 0, 7}};
  QelShopCatalog::SetServerPages(list);
  const auto& pages = QelShopCatalog::GetPages();
  REQUIRE(pages.size() == 3);
  CHECK(pages[2][5] == 11);
  CHECK(pages[2][6] == 11);
  CHECK(pages[1][1] == 12);
  CHECK(QelShopCatalog::TryGetServerBuyPrice(11) == 150);
  CHECK_FALSE(QelShopCatalog::TryGetServerBuyPrice(0));
  QelShopCatalog::SetServerPages({});
  // The reference taken earlier must see the emptied list.
  CHECK(pages.empty());
}
