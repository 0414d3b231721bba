/*
 * Checks lookups against small tables written in place: a map and spawn point for a zone and
 * nation, an animation set for an avatar, and a warp row for an id. The expected values cover both
 * a match and the fallback. Where rows matter, a GameTables object is made before the lookups.
 */
#include "model/zones/zone_catalog.h"

#include <doctest/doctest.h>

#include "data/rows/zone_rows.h"
#include "model/zones/warp_table.h"
#include "support/game_tables.h"

TEST_CASE("maps and spawns, by the tables and without") {
  const auto spawn = [](int zone, int nation) {
    const QelZoneSpawn s = QelZoneCatalog::DefaultSpawnForZone(zone, nation);
    return fmt::format("{} {} {} {} {}", s.ZoneId, s.MapId, s.X, s.Y, s.Z);
  };
  {
    const GameTables noTables;
    struct {
      int zone, nation;
      std::string spawn;
    } cases[] = {
        {0, 1, "21 rezaded 352 0 400"},       {0, 2, "21 rezaded 356 0 400"},     {22, 1, "22 rezaded 352 0 400"},
        {13, 2, "13 voridizone 150 150 150"}, {82, 1, "82 in_dungeon02 10 0 10"}, {8, 1, "8 vuzi2004 1630 150 394"},
        {500, 2, "500 rezaded 356 0 400"},
    };
    for (const auto& c : cases) CHECK(spawn(c.zone, c.nation) == c.spawn);
  }
  const std::map<std::string, std::string> zones = {
      {"ZONES", R"([{"ZoneID":21,"LookID":3},{"ZoneID":22,"LookID":4}])"},
      {"ZONE_LOOKS",
       R"([{"LookID":3,"TerrainFileName":"zones\\New_Town.gtd"},{"LookID":5,"TerrainFileName":"war_a.gtd"}])"}};
  const GameTables tables(zones);
  // Folder, extension and capitals are dropped: zones\New_Town.gtd becomes new_town.
  CHECK(spawn(21, 2) == "21 new_town 352 0 400");
  CHECK(spawn(22, 1) == "22 rezaded 352 0 400");  // its look is missing
  // Look 5, given as the second argument, decides here, though zone 22 itself names look 4.
  CHECK(QelZoneCatalog::MapIdForZone(22, 5) == "war_a");
}

TEST_CASE("animation sets by the body") {
  const std::pair<std::string_view, std::string_view> cases[] = {
      {"", "upc_ka_at"}, {"KA_PT_02", "upc_el_rf"}, {"upc_el_rm_wa", "upc_el_rm"}, {"dragon", "upc_ka_at"}};
  for (const auto& [avatar, set] : cases) CHECK(QelZoneCatalog::AnimSetForAvatar(avatar) == set);
}

TEST_CASE("warp ids, full or counted from their gate") {
  std::string rows;
  for (const auto& [zone, gate, place] : {std::tuple(21, 2, 3), {21, 1, 3}, {21, 2, 0}, {100, 2, 3}})
    rows += fmt::format(R"({{"SourceZoneID":{},"SourceObjectID":{},"SourceIndex":{}}},)", zone, gate, place);
  // The rows carry no id of their own; 21, 2 and 3 make 21 * 1000 + 2 * 100 + 3 = 21203.
  const GameTables tables({{"WARP_LIST", "[" + rows + "]"}});
  struct {
    uint32_t id;
    int zone, gate;
    uint32_t found;
  } cases[] = {
      {21203, 1, 1, 21203}, {3, 21, 2, 21203},       {3, 21, 0, 0},      {203, 21, 0, 21203},
      {1203, 21, 0, 21203}, {1203, 21, 1, 21103},    {200, 21, 0, 0},    {21200, 0, 0, 21200},
      {203, 0, 2, 0},       {100203, 21, 2, 100203}, {100204, 21, 2, 0}, {0, 21, 2, 0},
  };
  for (const auto& c : cases) {
    CAPTURE(c.id);
    // A short id is completed from zone and gate: 1203 with zone 21 gives 21203, but gate 1
    // overrules its hundreds and gives 21103.
    const TABLE_WARP_LIST* row = QelWarpTable::TryResolve(c.id, c.zone, c.gate);
    CHECK((row ? row->sWarpID : 0) == c.found);
  }
}
