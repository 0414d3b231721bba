#pragma once
#include "net/records/special_block.h"

inline constexpr uint32_t kCoinsItemId = 900000000;  // coins, where they share a record with items

// What lies in one item slot, worn, carried, traded or stored. The empty slot is all zeros.
struct QelItemData {
  static constexpr size_t SoulCount = 5;
  static constexpr size_t FixedSize = 41;  // bytes on the wire, without the special block

  uint32_t ItemId = 0;
  int32_t Durability = 0;
  int32_t Count = 0;
  uint16_t Flag = 0;
  uint32_t SpecialId = 0;                             // not 0: a special block follows
  std::shared_ptr<const QelItemSpecialInfo> Special;  // shared by copies of the record, never changed
  uint32_t Expiration = 0;
  std::array<uint16_t, SoulCount> Soul{};
  uint8_t ObtainType = 0;
  uint64_t Serial = 0;

  bool IsEmpty() const { return ItemId == 0; }
  void Fields(QelRecordIo& io);
};
