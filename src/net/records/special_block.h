#pragma once
#include "net/wire/byte_buffer.h"

// What a familiar or a cypher ring carries besides its item record.
struct QelItemSpecialInfo {
  bool IsCypherRing = false;
  std::string Name;
  uint8_t TypeOrClass = 0;
  uint8_t Level = 0;
  uint16_t ExpPercent = 0;
  uint16_t Satisfaction = 0;  // familiars only
  uint8_t Race = 0;           // rings only, as is the nation
  uint8_t Nation = 0;

  void Fields(QelRecordIo& io);  // set IsCypherRing first
};

constexpr uint8_t kFamiliarClass = 151;
constexpr uint8_t kCypherRingClass = 160;

// The class of an item, 0 for an unknown one. The wire itself doesn't tell: the item tables answer, or a test in their
// place.
extern uint8_t (*ItemClassOf)(uint32_t itemId);

// Carries the special block of an item. False, and nothing carried, when the item's class has none.
bool SpecialBlock(QelRecordIo& io, uint32_t itemId, std::shared_ptr<const QelItemSpecialInfo>& special);
