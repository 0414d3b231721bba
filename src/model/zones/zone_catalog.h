#pragma once

struct QelZoneSpawn {
  int32_t ZoneId = 0;
  std::string MapId;
  float X = 0, Y = 0, Z = 0;  // Y is the height
};

// Which map a zone plays on, and where a character appears there when the server doesn't say.
namespace QelZoneCatalog {

std::string MapIdForZone(int32_t zoneId, int32_t zoneLookId = 0);  // look 0: the zone's own
std::string ResourceMapId(std::string_view mapId);                 // as scenes and paths below "Maps/" spell it
QelZoneSpawn DefaultSpawnForZone(int32_t zoneId, int32_t nationId);
bool IsRezadedMap(std::string_view mapId);  // the town, old or new
constexpr bool IsMonsterStoneZone(int32_t zoneId) { return zoneId >= 81 && zoneId <= 83; }

std::string_view AnimSetForAvatar(std::string_view avatarId);  // the set of animations for a body

}  // namespace QelZoneCatalog
