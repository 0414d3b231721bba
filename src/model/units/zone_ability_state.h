#pragma once
#include "net/wire/byte_buffer.h"

// What the zone allows, as the server says on entering it.
struct QelZoneAbilityState {
  static QelZoneAbilityState Current;
  static bool IsEnemyNation(uint8_t nation);  // not the own character's

  bool TradeOtherNation = true, TalkOtherNation = true;
  uint8_t ZoneType = 0;
  uint16_t Tariff = 10;

  void Fields(QelRecordIo& io);
};

inline QelZoneAbilityState QelZoneAbilityState::Current;
