/*
 * Pins down three rules of the shops through plain calls, without a scene: how a typed voucher is
 * split, how a basket is summed by currency, and how cape ids become models and patterns. The
 * basket sums read the prices from the static QelZurStore::Items, so that list has to be filled
 * before FormatTotals is called.
 */
#include <doctest/doctest.h>

#include "ui/screens/store/cape_catalog.h"
#include "ui/screens/store/zur_wares.h"

TEST_CASE("a voucher is twenty characters that begin with a number, however they are grouped") {
  // Separators are dropped before counting. The first four characters are sent as a number, so
  // 0042 becomes 42, and the ğ counts as one character although UTF-8 stores it in two bytes.
  const std::pair<std::string_view, std::string_view> cases[] = {
      {"1234-abcd EFGH_ijkl-mnop", "1234 abcdEFGHijklmnop"},
      {"0042abcdEFGHijklmnop", "42 abcdEFGHijklmnop"},
      {"1234ğbcdEFGHijklmnop", "1234 ğbcdEFGHijklmnop"},
      {"12a4abcdEFGHijklmnop", ""},
      {"1234abcdEFGHijklmno", ""},
      {"1234abcdEFGHijklmnopq", ""},
      {"", ""},
  };
  for (const auto& [typed, sent] : cases) {
    const auto voucher = ZurWares::ReadVoucher(typed);
    CHECK((voucher ? fmt::format("{} {}", voucher->firstFour, voucher->restSixteen) : "") == sent);
  }
}

TEST_CASE("the basket adds up each currency by itself, without what the shop no longer sells") {
  QelZurStore::Items = {{.Id = 1, .Price = 100, .WirePriceType = 1},
                        {.Id = 2, .Price = 4'000'000'000, .WirePriceType = 2},
                        {.Id = 3, .Price = 7, .WirePriceType = 3},
                        {.Id = 4, .Price = 5, .WirePriceType = 9}};
  // The sums stand in a fixed order, not the basket's. Price type 9 is counted as TC: 3 ×
  // 4,000,000,000 + 5, which also needs more than 32 bits. Item 5 isn't in Items and adds nothing.
  const QelZurBasketLine basket[] = {{3, 0, 1}, {1, 0, 2}, {2, 0, 3}, {4, 0, 1}, {5, 0, 9}};
  CHECK(ZurWares::FormatTotals(basket) == "12,000,000,005 TC    200 TL    7 Coins");
  QelZurStore::Items.clear();
  CHECK(ZurWares::FormatTotals(basket) == "0");
}

TEST_CASE("a model without the chosen pattern is bought with its own, and model 99 is not offered") {
  // The last two digits of an id are the model and the rest is the pattern: 302 is model 2 in
  // pattern 3. IdOf takes indices, so (1, 1) asks for model 2 in pattern 2, which has no row, and
  // falls back to 302.
  const QelTovriksCapeTable::Cape rows[] = {{.Id = 101}, {.Id = 199}, {.Id = 201}, {.Id = 302}};
  const CapeCatalog catalog(std::array{&rows[0], &rows[1], &rows[2], &rows[3]});
  CHECK(catalog.Models().size() == 2);
  CHECK(catalog.Patterns() == std::vector{1, 2, 3});
  CHECK(catalog.PatternOf(1) == 2);
  CHECK(catalog.IdOf(0, 1) == 201);
  CHECK(catalog.IdOf(1, 1) == 302);
  CHECK(CapeCatalog().IdOf(0, 0) == 0);
}
