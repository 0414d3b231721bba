// Stands in for src/items/model until it is built.
#include "items/model/item_database.h"
#include "kit/unbuilt.h"

// Item lookups go to Unbuilt with a fallback for each return type; Resolve builds its fallback
// from itemId, so asking for 7 offers a QelItemResolved initialised with 7.
QelItemResolved QelItemDatabase::Resolve(uint32_t itemId) { return Unbuilt("QelItemDatabase::Resolve", QelItemResolved{itemId}); }
// The cast gives the null argument the type const QelItemBasic* instead of std::nullptr_t.
const QelItemBasic* QelItemDatabase::FindBasic(uint32_t) {
  return Unbuilt("QelItemDatabase::FindBasic", static_cast<const QelItemBasic*>(nullptr));
}
uint8_t QelItemDatabase::ClassOf(uint32_t) { return Unbuilt("QelItemDatabase::ClassOf", uint8_t{0}); }
