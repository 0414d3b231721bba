/*
 * Carries the extra block of familiars and cypher rings, with the item class deciding on reading
 * whether there is one.
 */
#include "net/records/special_block.h"

#include "model/items/item_database.h"
#include "net/wire/one_line.h"

uint8_t (*ItemClassOf)(uint32_t itemId) = QelItemDatabase::ClassOf;

void QelItemSpecialInfo::Fields(QelRecordIo& io) {
  OneLine(io, Name);
  io(TypeOrClass, Level, ExpPercent);
  if (IsCypherRing) {
    io(Race, Nation);
  } else {
    io(Satisfaction);
  }
}

bool SpecialBlock(QelRecordIo& io, uint32_t itemId, std::shared_ptr<const QelItemSpecialInfo>& special) {
  QelItemSpecialInfo info;
  if (io.Reading()) {
    const uint8_t itemClass = ItemClassOf(itemId);
    if (itemClass != kFamiliarClass && itemClass != kCypherRingClass) return false;
    // Must precede io(info), since Fields branches on it.
    info.IsCypherRing = itemClass == kCypherRingClass;
  } else if (special) {
    info = *special;
  } else {
    return false;
  }
  io(info);
  // Makes a new object, so other holders of the old one see no change.
  if (io.Reading()) special = std::make_shared<const QelItemSpecialInfo>(std::move(info));
  return true;
}
