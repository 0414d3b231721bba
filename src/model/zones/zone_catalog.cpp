/*
 * Decides the map, the default spawn point and the animation set from ids alone. MapIdForZone asks
 * the tables first and uses the built-in list when they give no map. DefaultSpawnForZone needs
 * that map to choose a point, because a zone without one of its own borrows from another on the
 * same map. Each of these lookups ends in a fallback, so unknown ids get a result too.
 */
#include "model/zones/zone_catalog.h"

#include "engine/base/text.h"
#include "kit/engine.h"
#include "model/texts/zarn_tables.h"

namespace {

constexpr int32_t kTown = 21;
constexpr std::string_view kTownMap = "rezaded";

// For zones that the tables don't know.
std::string_view BuiltInMap(int32_t zoneId) {
  struct Zones {
    int32_t first, last;
    std::string_view map;
  };
  static constexpr Zones kMaps[] = {
      {1, 1, "rizad2004"},         {5, 6, "rizad2004"},      {2, 2, "vuzi2004"},       {7, 8, "vuzi2004"},
      {11, 16, "voridizone"},      {30, 30, "war_a"},        {31, 31, "radozoz"},      {48, 48, "arena"},
      {51, 55, "clanfight_b"},     {71, 71, "freezone_b"},   {72, 72, "freezone_a"},   {77, 77, "freezone_a"},
      {81, 81, "in_dungeon01"},    {82, 82, "in_dungeon02"}, {83, 83, "in_dungeon03"}, {84, 84, "in_dungeon04"},
      {89, 89, "dungeon_defense"}, {113, 114, "freezone_b"}, {115, 115, "freezone_a"},
  };
  for (const Zones& zones : kMaps)
    if (zoneId >= zones.first && zoneId <= zones.last) return zones.map;
  return kTownMap;
}

struct Spawn {
  int32_t zone;
  float x, y, z;
};
constexpr Spawn kSpawns[] = {
    {1, 1630, 150, 394}, {2, 1630, 150, 394}, {kTown, 352, 0, 400}, {30, 10, 0, 10},   {71, 10, 0, 10}, {72, 10, 0, 10},
    {11, 150, 150, 150}, {12, 150, 150, 150}, {48, 128, 0, 123},    {55, 139, 0, 139}, {81, 10, 0, 10}, {82, 10, 0, 10},
    {83, 10, 0, 10},     {84, 10, 0, 10},     {89, 10, 0, 10},      {31, 10, 0, 10},
};

// The zone's own, else that of the first zone on the same map, else the town's.
const Spawn& SpawnFor(int32_t zoneId, std::string_view mapId) {
  const auto has = [](auto test) { return std::ranges::find_if(kSpawns, test); };
  auto found = has([&](const Spawn& s) { return s.zone == zoneId; });
  // Zone 5 has no entry; on "rizad2004" it takes that of zone 1, at 1630, 150, 394. Among several
  // zones on one map the order of kSpawns decides.
  if (found == std::end(kSpawns)) found = has([&](const Spawn& s) { return BuiltInMap(s.zone) == mapId; });
  if (found == std::end(kSpawns)) found = has([&](const Spawn& s) { return s.zone == kTown; });
  // Valid to dereference only because kSpawns has an entry for the town; keep that one.
  return *found;
}

}  // namespace

std::string QelZoneCatalog::MapIdForZone(int32_t zoneId, int32_t zoneLookId) {
  // A look given by the caller goes before the zone's own.
  const int32_t look = zoneLookId > 0 ? zoneLookId : QelZarnTables::GetZoneLookId(zoneId);
  return QelZarnTables::TryGetZoneLookMap(look).value_or(std::string(BuiltInMap(zoneId)));
}

std::string QelZoneCatalog::ResourceMapId(std::string_view mapId) { return Lower(mapId); }

bool QelZoneCatalog::IsRezadedMap(std::string_view mapId) { return ContainsFold(mapId, kTownMap); }

QelZoneSpawn QelZoneCatalog::DefaultSpawnForZone(int32_t zoneId, int32_t nationId) {
  // Ids below 1 count as the town, also in the ZoneId that is returned.
  if (zoneId < 1) zoneId = kTown;
  const std::string map = MapIdForZone(zoneId);
  const Spawn& spawn = SpawnFor(zoneId, map);
  // In the town the nations stand a little apart.
  const float aside = nationId == 2 && IsRezadedMap(map) ? 4 : 0;
  // In zone 21 on the town's map, nation 2 stands at x 356 and others at 352.
  return {zoneId, map, spawn.x + aside, spawn.y, spawn.z};
}

std::string_view QelZoneCatalog::AnimSetForAvatar(std::string_view avatarId) {
  static constexpr std::pair<std::string_view, std::string_view> kSets[] = {
      {"ka_at", "upc_ka_at"}, {"ka_pu", "upc_el_rf"}, {"ka_pt", "upc_el_rf"}, {"ka_tu", "upc_ka_tu"},
      {"ka_wt", "upc_ka_wt"}, {"el_ba", "upc_el_ba"}, {"el_rf", "upc_el_rf"}, {"el_rm", "upc_el_rm"},
  };
  // The stem may stand anywhere in the id, and the first one in the list that fits is taken.
  for (const auto& [stem, set] : kSets)
    if (ContainsFold(avatarId, stem)) return set;
  return "upc_ka_at";
}
