#include "net/records/zone_records.h"

#include "data/rows/zone_rows.h"
#include "model/texts/zarn_tables.h"
#include "model/zones/warp_table.h"

bool (*ZoneLookHasMap)(int32_t lookId) = [](int32_t lookId) {
  return QelZarnTables::TryGetZoneLookMap(lookId).has_value();
};

void QelZoneChangeTeleportPacket::Fields(QelRecordIo& io) {
  io.As<uint8_t>(ZoneId);
  io(Channel, X, Y, Z);
  io.Opt(OldVictory);
  OptionalZoneLook(io, ZoneLookId);
}

void QelZoneChangeTeleportPacket::OptionalZoneLook(QelRecordIo& io, int32_t& lookId) {
  if (!io.Reading()) {
    if (lookId != 0) io(lookId);
    return;
  }
  if (io.Has(4) && !io.Has(5)) io(lookId);
  if (io.Has(2) && !io.Has(3)) io.As<uint16_t>(lookId);
  if (!ZoneLookHasMap(lookId)) lookId = 0;
}

QelWarpInfo QelWarpInfo::FromId(uint32_t warpId, int zone, int gateObject) {
  const TABLE_WARP_LIST* row = QelWarpTable::TryResolve(warpId, zone, gateObject);
  if (!row) QelWarpTable::LogMiss(warpId, zone, gateObject);
  return From(warpId, row);
}

QelWarpInfo QelWarpInfo::From(uint32_t warpId, const TABLE_WARP_LIST* row) {
  QelWarpInfo info{.WarpId = warpId, .Name = fmt::format("Warp #{}", warpId)};
  if (!row) return info;
  if (!row->strWarpName.empty()) info.Name = row->strWarpName;
  info.Agreement = row->strWarpDescription;
  info.Zone = static_cast<int16_t>(QelWarpTable::ZoneOf(row->sWarpID));
  info.Pay = static_cast<uint32_t>(row->iReqCoins);
  info.NeedLevel = row->bMinLevel;
  info.MaxLevel = row->bMaxLevel;
  info.ReqLoyalty = row->iReqLoyalty;
  info.Found = true;
  return info;
}
