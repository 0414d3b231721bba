// Stands in for src/data/model until it is built.
#include "data/model/zarn_tables.h"
#include "kit/unbuilt.h"

std::optional<std::string> QelZarnTables::TryGetZoneLookMap(int32_t) {
  return Unbuilt("QelZarnTables::TryGetZoneLookMap", std::optional<std::string>());
}
