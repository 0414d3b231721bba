/*
 * Checks the two gates on upgrade materials, both of which answer with an optional error text.
 * PlaceRequirementError judges one new material against those already placed, and
 * DescribeSendError judges the finished set for a given kind of upgrade. The same pair of
 * materials can be refused at either gate, so a changed rule or wording usually concerns both
 * tables of cases.
 */
#include "model/items/upgrade_catalog.h"

#include <doctest/doctest.h>

#include "support/game_tables.h"

using namespace QelUpgradeCatalog;
using namespace QelUpgradeIds;

namespace {
constexpr uint32_t kLowScroll = 379221000;
constexpr uint32_t kItem = 110010001;
}  // namespace

TEST_CASE("what may lie on the anvil together") {
  const GameTables noTables;
  struct Case {
    uint32_t added = 0;
    std::vector<uint32_t> placed;
    bool accessory = false;
    std::string_view error;
  };
  // Rows without an error expect the material to be accepted. The narrower message goes first: Mid
  // Trina over Low Trina names that pair, while Low Trina over plain Trina gets the general "Only
  // one" text. The last rows set accessory, where the item's own id is accepted and the next id,
  // kItem + 1, is not.
  const Case cases[] = {
      {.added = Trina, .placed = {kLowScroll}},
      {.added = kLowScroll, .placed = {ClassScroll}, .error = "Only one upgrade scroll can be placed."},
      {.added = Trina, .placed = {BlessingLogos}, .error = "Cannot use Blessing Logos with Trina."},
      {.added = Karivdis, .placed = {Trina}, .error = "Cannot use Trina and Karivdis together."},
      {.added = MiddleTrina, .placed = {LowTrina}, .error = "Cannot use Low and Mid Trina together."},
      {.added = LowTrina, .placed = {Trina}, .error = "Only one Trina / Karivdis / Logos can be placed."},
      {.added = BlessingLogos, .placed = {Trina}, .error = "Only one Blessing Logos can be placed."},
      {.added = RingTrina, .error = "Only upgrade scrolls, Trina, Karivdis, or Blessing Logos go here."},
      {.added = kLowScroll + 1, .error = "Only upgrade scrolls, Trina, Karivdis, or Blessing Logos go here."},
      {.added = kItem, .placed = {kItem}, .accessory = true},
      {.added = kItem + 1,
       .accessory = true,
       .error = "Only the same accessory, an accessory scroll, or Ring Trina goes here."},
      {.added = RingTrina, .placed = {RingTrina}, .accessory = true, .error = "Only one Ring Trina can be placed."},
      {.added = BlessingLogos, .accessory = true, .error = "Blessing Logos cannot be used on accessories."},
  };
  for (const Case& c : cases) {
    CAPTURE(c.added);
    // No error becomes an empty string, which equals the default of the rows that name none.
    CHECK(PlaceRequirementError(c.added, c.placed, kItem, c.accessory).value_or("") == c.error);
  }
}

TEST_CASE("what the anvil takes for an upgrade of weapons and armour") {
  const GameTables noTables;
  const std::pair<std::vector<uint32_t>, std::string_view> cases[] = {
      {{kLowScroll, Trina}, ""},
      {{Trina}, "Add a scroll / material."},
      {{kLowScroll, Trina, Karivdis}, "Cannot use Trina and Karivdis together."},
      {{kLowScroll, LowTrina, MiddleTrina}, "Cannot use Low and Mid Trina together."},
      {{kLowScroll, BlessingLogos, Karivdis}, "Cannot use Blessing Logos with Trina."},
      {{HighToRebirth, BlessingLogos}, "Blessing Logos cannot be used with this scroll."},
      {{kLowScroll, BlessingLogos}, "Blessing Logos only works on Unique / Upgrade / Reverse items."},
  };
  for (const auto& [materials, error] : cases) {
    // back() needs a row with at least one material.
    CAPTURE(materials.back());
    CHECK(DescribeSendError(kItem, materials, QelItemUpgradePacket::Upgrade).value_or("") == error);
  }
  CHECK(!ScrollMatchesItemClass(QelUpgradeScrollType::LowClass, 2));
}

TEST_CASE("an accessory is upgraded with two more of its kind and a scroll") {
  const GameTables noTables;
  const auto error = [](std::vector<uint32_t> materials) {
    return DescribeSendError(kItem, materials, QelItemUpgradePacket::UpgradeAccessory).value_or("");
  };
  // The item being upgraded counts as the first of the three copies, so two more must be among the
  // materials. The last check puts the scroll between them: its place in the list doesn't matter.
  CHECK(error({kItem, kItem}) == "Add an accessory scroll.");
  CHECK(error({kItem, AccessoryScrollMin}) == "Accessory upgrade needs 3 copies of the same item.");
  CHECK(error({kItem, AccessoryScrollMin, kItem}) == "");
}
