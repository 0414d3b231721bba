/*
 * Takes the server's answer into the context piece by piece, so that whatever it leaves at 0 keeps
 * its earlier value.
 */
#include "model/zones/enter_game_context.h"

#include "model/zones/zone_catalog.h"
#include "net/records/ingress_state.h"

void QelEnterGameContext::Place(const QelSelCharResult& result) {
  if (result.Zone != 0) {
    ZoneId = result.Zone;
    ZoneLookId = result.ZoneLookId;
    MapId = QelZoneCatalog::MapIdForZone(result.Zone, result.ZoneLookId);
  }
  // Y alone doesn't count as a place.
  if (result.X > 0.01f || result.Z > 0.01f) std::tie(SpawnX, SpawnY, SpawnZ) = std::tie(result.X, result.Y, result.Z);
  if (result.VictoryNation == 1 || result.VictoryNation == 2)
    NationId = QelIngressState::Current().ServerNation = result.VictoryNation;
}
