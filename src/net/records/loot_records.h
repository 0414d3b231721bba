// Chests that fallen units leave, what is in them, and what came of taking something.
#pragma once
#include "net/wire/byte_buffer.h"

struct QelItemDropPacket {
  int16_t NpcServerId = 0;  // who dropped it
  uint32_t BundleId = 0;
  uint8_t Flag = 0;
  float Scale = 1;
  void Fields(QelRecordIo& io);
};

struct QelBundleItem {
  uint16_t SlotId = 0;  // of the chest's eight
  uint32_t ItemId = 0;
  int32_t Durability = 0, CountInt = 0;
  uint16_t Flag = 0;
  uint32_t Expiration = 0, Price = 0;

  bool IsEmpty() const { return ItemId == 0 || CountInt < 0; }
  int32_t ShownCount() const { return std::max(CountInt, 1); }
  void Fields(QelRecordIo& io);
};

struct QelBundleOpenPacket {
  static constexpr int MaxSlots = 8;

  uint8_t Ok = 0;
  uint32_t BundleId = 0;
  uint8_t BundleType = 0;
  std::array<QelBundleItem, MaxSlots> Items;  // each in its slot

  int VisibleCount() const;
  // Servers send three layouts, and only trying tells which. The body stays unread.
  static QelBundleOpenPacket Read(const QelByteBuffer& body);
  void Fields(QelRecordIo& io) { Current(io, true); }  // the newest layout

 private:
  void Current(QelRecordIo& io, bool withType);
  void Older(QelRecordIo& io);
};

struct QelItemGetPacket {
  uint8_t Result = 0;
  uint32_t BundleId = 0;
  int8_t BagPos = 0;
  uint32_t ItemId = 0;
  int32_t Durability = 0, CountInt = 0;
  uint16_t Flag = 0;
  uint32_t Expiration = 0;
  uint8_t ObtainType = 0;
  uint64_t Serial = 0;
  int32_t GoldInt = 0;
  int16_t DropPos = -1;
  std::string PartyName;  // the member who got it

  int16_t Count() const { return wire::Nearest<int16_t>(CountInt); }
  uint32_t Gold() const { return std::max(GoldInt, 0); }
  uint16_t SlotId() const { return std::max<int16_t>(DropPos, 0); }
  // To the player or to a member of his party. Otherwise it still lies in the chest.
  bool WasHandedOut() const { return (Result >= 1 && Result <= 3) || Result == 5; }
  bool BagWasFull() const { return Result == 7; }
  void Fields(QelRecordIo& io);
};
