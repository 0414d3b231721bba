/*
 * Keeps the zone's rules until the connection ends and tells whether a nation is the enemy's.
 */
#include "model/units/zone_ability_state.h"

#include "model/units/player_state.h"
#include "net/records/game_scope.h"

static const EndsWith connection{GameScope::Connection, [] { QelZoneAbilityState::Current = {}; }};

bool QelZoneAbilityState::IsEnemyNation(uint8_t nation) {
  const uint8_t own = QelPlayerState::Current().Nation;
  // 0 stands for no known nation, which makes nobody an enemy.
  return nation != 0 && own != 0 && own != nation;
}

void QelZoneAbilityState::Fields(QelRecordIo& io) {
  io(TradeOtherNation, ZoneType);
  io.Skip(1);
  io(TalkOtherNation);
  io.Opt(Tariff);
}
