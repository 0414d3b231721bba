#pragma once
#include "net/wire/byte_buffer.h"

struct TABLE_WARP_LIST;

// Whether there is a map for a look of a zone: the zone tables answer, or a test in their place.
extern bool (*ZoneLookHasMap)(int32_t lookId);

// The server moves the character to a place, in this zone or another.
struct QelZoneChangeTeleportPacket {
  uint16_t ZoneId = 0;  // travels as a byte
  uint32_t Channel = 0;
  float X = 0, Y = 0, Z = 0;
  uint8_t OldVictory = 0;
  int32_t ZoneLookId = 0;  // 0: the zone's own

  void Fields(QelRecordIo& io);
  // The look that may end a message, in 2 or 4 bytes; 0 when there is none or it has no map.
  static void OptionalZoneLook(QelRecordIo& io, int32_t& lookId);
};

// A destination of a warp gate. The server sends its id only; the rest is from the table.
struct QelWarpInfo {
  uint32_t WarpId = 0;
  std::string Name, Agreement;  // the agreement describes it
  int16_t Zone = 0;             // of the gate
  uint32_t Pay = 0;
  int32_t NeedLevel = 0, MaxLevel = 0, ReqLoyalty = 0;
  bool Found = false;  // the table knows it

  static QelWarpInfo FromId(uint32_t warpId, int zone, int gateObject);
  static QelWarpInfo From(uint32_t warpId, const TABLE_WARP_LIST* row);
};
