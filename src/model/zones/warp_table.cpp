/*
 * Looks up warp destinations by id in a cached table. TryResolve reads the id as a full one first,
 * then as a place within the gate or zone, and returns the first row it finds. Invalidate also
 * forgets the logged misses, so they can be logged again.
 */
#include "model/zones/warp_table.h"

#include "data/game_database.h"
#include "data/rows/zone_rows.h"
#include "data/table_cache.h"
#include "engine/base/log.h"
#include "kit/engine.h"

namespace {

std::set<uint32_t> missLogged;
TableCache cache([](const CGameDatabase& db) { LogInfo("[WarpTable] entries={}", db.m_WarpListArray.size()); });

const TABLE_WARP_LIST* Find(uint32_t warpId) {
  const CGameDatabase* db = cache.Tables();
  return db ? db->m_WarpListArray.Find(warpId) : nullptr;
}

const TABLE_WARP_LIST* FindPlace(int32_t zone, int32_t gateObject, uint32_t place) {
  // The limits keep digits from spilling over: place 100 of gate 2 would read as gate 3.
  if (zone < 1 || gateObject < 1 || gateObject > 9 || place > 99) return nullptr;
  return Find(zone * 1000u + gateObject * 100u + place);
}

}  // namespace

const TABLE_WARP_LIST* QelWarpTable::TryResolve(uint32_t warpId, int32_t zone, int32_t gateObject) {
  if (const auto* row = Find(warpId)) return row;
  if (warpId < 1 || warpId > 99999) return nullptr;
  if (const auto* row = FindPlace(zone, gateObject, warpId)) return row;
  if (warpId < 100 || warpId % 100 == 0) return nullptr;
  const auto ownGate = static_cast<int32_t>(warpId / 100 % 10);
  // Id 203 in zone 21 without a known gate splits into gate 2 and place 3, giving 21203. A known
  // gate goes before the one in the id.
  return FindPlace(zone, gateObject > 0 ? gateObject : ownGate, warpId % 100);
}

void QelWarpTable::LogMiss(uint32_t warpId, int32_t zone, int32_t gateObject) {
  constexpr size_t kMostLogged = 1024;  // the server may name any number of places
  if (missLogged.size() < kMostLogged && missLogged.insert(warpId).second)
    LogInfo("[WarpTable] no WARP_LIST row for warpId={} zone={} gate={}", warpId, zone, gateObject);
}

void QelWarpTable::EnsureLoaded() { cache.Ready(); }

void QelWarpTable::Invalidate() {
  cache.Invalidate();
  missLogged.clear();
}
