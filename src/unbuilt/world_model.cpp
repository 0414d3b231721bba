// Stands in for src/world/model until it is built.
#include "kit/unbuilt.h"
#include "world/model/warp_table.h"

const QelWarpTable::Entry* QelWarpTable::TryResolve(uint32_t, int, int) {
  return Unbuilt("QelWarpTable::TryResolve", static_cast<const Entry*>(nullptr));
}
void QelWarpTable::LogMiss(uint32_t, int, int) { Unbuilt("QelWarpTable::LogMiss"); }
