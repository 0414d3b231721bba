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
  const Case cases[] = {
      {.added = Trina, .placed = {kLowScroll}},
      {.added = kLowScroll, .placed = {ClassScroll}, .error = "Only one upgrade scroll can be placed."},
      {.added = Trina, .placed = {BlessingLogos}, .error = "Cannot use Blessing Logos with Trina."},
      {.added = Karivdis, .placed = {Trina}, .error = "Cannot use Trina and Karivdis together."},
      {.added = LowTrina, .placed = {Trina}, .error = "Only one Trina / Karivdis / Logos can be placed."},
      {.added = RingTrina, .error = "Only upgrade scrolls, Trina, Karivdis, or Blessing Logos go here."},
      {.added = kLowScroll + 1, .error = "Only upgrade scrolls, Trina, Karivdis, or Blessing Logos go here."},
      {.added = kItem, .placed = {kItem}, .accessory = true},
      {.added = RingTrina, .placed = {RingTrina}, .accessory = true, .error = "Only one Ring Trina can be placed."},
      {.added = BlessingLogos, .accessory = true, .error = "Blessing Logos cannot be used on accessories."},
  };
  for (const Case& c : cases) {
    CAPTURE(c.added);
    CHECK(PlaceRequirementError(c.added, c.placed, kItem, c.accessory).value_or("") == c.error);
  }
}

TEST_CASE("an accessory is upgraded with two more of its kind and a scroll") {
  const GameTables noTables;
  const auto error = [](std::vector<uint32_t> materials) {
    return DescribeSendError(kItem, materials, QelItemUpgradePacket::UpgradeAccessory).value_or("");
  };
  CHECK(error({kItem, kItem}) == "Add an accessory scroll.");
  CHECK(error({kItem, AccessoryScrollMin}) == "Accessory upgrade needs 3 copies of the same item.");
  CHECK(error({kItem, AccessoryScrollMin, kItem}) == "");
}
