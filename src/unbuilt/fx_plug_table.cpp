// Stands in for src/fx/fx_plug_table.h until it is built.
#include "fx/fx_plug_table.h"

#include "kit/unbuilt.h"

const QelFxPlugTable* QelFxPlugTable::Instance() { return Unbuilt("QelFxPlugTable::Instance", nullptr); }
const QelFxPlugTable::Entry* QelFxPlugTable::Find(std::string_view) const {
  return Unbuilt("QelFxPlugTable::Find", nullptr);
}
