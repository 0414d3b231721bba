/*
 * Checks helpers that lists and windows share: reading and shortening amounts, paging, picking the
 * nearest place, stacking items and opening windows built in code. The first four cases work on
 * plain values and need no screen. The last one opens Tabbed, which keeps the tapped tab, and
 * InHud, which depends on the global hudCanvas.
 */
#include <doctest/doctest.h>

#include "kit/amount_text.h"
#include "kit/paged.h"
#include "kit/pick.h"
#include "model/items/bag_ops.h"
#include "support/ui_screen.h"
#include "ui/core/kit/code_window.h"
#include "ui/core/kit/find_element.h"
#include "ui/core/kit/marquee.h"
#include "ui/core/kit/tab_strip.h"

TEST_CASE("typed amounts stay within their bounds") {
  // Spaces around a number are dropped, and one above 9999 becomes 9999, even with twenty digits
  // that no 64-bit integer holds. Empty, negative and fractional input give no amount.
  const std::pair<const char*, std::optional<uint32_t>> rows[] = {
      {" 12 ", 12}, {"0", 0}, {"70000", 9999}, {"99999999999999999999", 9999}, {"", {}}, {"-3", {}}, {"1.5", {}}};
  for (const auto& [typed, amount] : rows) CHECK_MESSAGE(BoundedAmount(typed, 9999) == amount, typed);
  CHECK(Grouped(-1234567) == "-1,234,567");
  // Digits are cut off, not rounded: 12345678 gives 12.34M, and 999999999 stays 999M instead of
  // becoming 1B.
  const std::pair<int64_t, const char*> shortened[] = {
      {999, "999"}, {1250000, "1.25M"}, {12345678, "12.34M"}, {999999999, "999M"}, {2100000000, "2.1B"}};
  for (const auto& [amount, text] : shortened) CHECK(ShortAmount(amount) == text);
}

TEST_CASE("pages end with their list, also when it shrinks") {
  std::vector<int> rows(25);
  Paged pages{.size = 10};
  CHECK(!pages.Turn(-1, rows.size()));
  // 25 rows make pages 0 to 2, so the turn by five stops at page 2 with rows 20 to 24. Slice
  // itself sets the page back to 0 once the list is empty.
  CHECK(pages.Turn(5, rows.size()));
  CHECK(pages.Slice(rows).size() == 5);
  rows.clear();
  CHECK(pages.Slice(rows).empty());
  CHECK(pages.page == 0);
}

TEST_CASE("the nearest within reach is picked, and never one without a place") {
  const std::vector<Vec3> places = {Vec3(NAN), {0, 9, 1}, {0, 0, 2}, {0, 0, -2}};
  const auto itself = [](Vec3 place) { return place; };
  // The places at 2 and -2 are equally far, and the earlier one wins. Flat leaves out y, which
  // puts {0, 9, 1} at a distance of 1.
  CHECK(Nearest(places, Vec3(0), {}, itself) == &places[2]);
  CHECK(Nearest(places, Vec3(0), {.flat = true}, itself) == &places[1]);
  CHECK(!Nearest(places, Vec3(0), {.limit = 1.9f}, itself));
}

TEST_CASE("stacks are filled before empty slots") {
  std::array<QelItemData, 2> bag = {QelItemData(), {.ItemId = 7, .Count = 5}};
  CHECK(BagOps::FirstSlotFor(bag, 7, true) == 1);
  CHECK(BagOps::FirstSlotFor(bag, 7, false) == 0);
  // The count ends at 9999 although 5 + INT32_MAX does not fit into an int32_t.
  BagOps::AddTo(bag[1], {.ItemId = 7}, INT32_MAX, 9999);
  CHECK(bag[1].Count == 9999);
  BagOps::TakeFrom(bag[1], 9999);
  CHECK(bag[1].IsEmpty());
}

namespace {

struct Tabbed : CodeWindow {
  using Base = CodeWindow;
  Tabbed() : CodeWindow({.name = "Tabbed", .place = Centred(400, 200), .behind = Behind::Dimmed}) {}
  void Build(Panel window) override {
    tabs.Build(window, At(0, 0, 400, 40), {"One", "Two"}, [this](int tab) { shown = tab; });
    marquee.Start(window.AddGroup("Strip", At(0, 60, 100, 30)).AddLabel("Line", Stretched()), "News");
  }
  TabStrip tabs;
  Marquee marquee;
  int shown = -1;
};

struct InHud : CodeWindow {
  using Base = CodeWindow;
  InHud() : CodeWindow({.name = "InHud", .inHud = true}) {}
  void Build(Panel) override {}
  void Opened() override { FAIL("it has nothing to show itself on"); }
};

}  // namespace

TEST_CASE("a window stays open on a tap beside it unless it says otherwise, and one that can't be built stays closed") {
  Screen screen;
  auto& window = screen.scene.Add<Tabbed>();
  window.Open();
  FindElement<Button>(screen.scene, "Dim", {.by = By::Name})->Click();
  FindElement<Button>(screen.scene, "TabTwo", {.by = By::Name})->Click();
  CHECK(window.IsOpen());
  CHECK(window.shown == 1);
  CHECK(window.marquee.Advance(110));
  CHECK(!window.marquee.Advance(60));

  // InHud belongs on the HUD, so without a hudCanvas Open returns false and Opened, which would
  // fail the case, is not called.
  hudCanvas = nullptr;
  CHECK(!screen.scene.Add<InHud>().Open());
}
