#include "net/records/zone_records.h"

#include "data/model/zarn_tables.h"
#include "world/model/warp_table.h"

bool (*ZoneLookHasMap)(int32_t lookId) = [](int32_t lookId) { return QelZarnTables::TryGetZoneLookMap(lookId).has_value(); };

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
  const auto* entry = QelWarpTable::TryResolve(warpId, zone, gateObject);
  if (!entry) QelWarpTable::LogMiss(warpId, zone, gateObject);
  return From(warpId, entry);
}

QelWarpInfo QelWarpInfo::From(uint32_t warpId, const QelWarpTable::Entry* entry) {
  QelWarpInfo info{.WarpId = warpId, .Name = fmt::format("Warp #{}", warpId)};
  if (!entry) return info;
  if (!entry->name.empty()) info.Name = entry->name;
  info.Agreement = entry->description;
  info.Zone = static_cast<int16_t>(entry->zone);
  info.MaxUser = static_cast<int16_t>(entry->maxUser);
  info.Pay = entry->pay;
  info.NeedLevel = entry->level;
  info.MaxLevel = entry->maxLevel;
  info.ReqLoyalty = entry->reqLoyalty;
  info.Hidden = entry->hidden;
  info.Found = true;
  return info;
}
