// An account's characters before the game starts, and the answers about them.
#pragma once
#include "net/wire/byte_buffer.h"

struct QelEquipSlot {
  uint32_t ItemId = 0;
  int32_t Durability = 0;
  void Fields(QelRecordIo& io) { io(ItemId, Durability); }
};

// One place of the character list.
struct QelCharSelectInfo {
  std::string Name;  // empty: no character here
  uint8_t Race = 0;
  uint16_t ClassId = 0;
  uint8_t Level = 0, Face = 0, HairR = 0, HairG = 0, HairB = 0, Hair = 0;
  uint8_t Zone = 0;
  uint8_t CapeType = 0;
  int16_t CapeId = 0;
  uint32_t CapeColor = 0;
  uint8_t CapeAnim = 0;
  std::array<QelEquipSlot, 10> Equips;  // in the order of QelInventoryLayout::AllCharEquipToSlot

  bool IsEmpty() const { return Name.empty(); }
  uint32_t HairPacked() const { return HairR << 16 | HairG << 8 | HairB; }
  uint8_t NationFromRace() const { return Race < 11 ? 1 : 2; }
  void Fields(QelRecordIo& io);
};

// A character to be made.
struct QelNewCharRequest {
  uint8_t SlotIndex = 0;
  std::string Name;
  uint8_t Race = 0;
  uint16_t ClassId = 0;
  uint8_t Face = 0, HairR = 0, HairG = 0, HairB = 0, Hair = 0;
  uint8_t Str = 0, Sta = 0, Dex = 0, Int = 0, Cha = 0;
  void Fields(QelRecordIo& io);
};

// The answer to selecting a character, and where it stands.
struct QelSelCharResult {
  uint8_t Result = 0;
  uint8_t Zone = 0;
  uint32_t Channel = 0;
  float X = 0, Y = 0, Z = 0;
  uint8_t VictoryNation = 0;  // of the last war
  int32_t ZoneLookId = 0;     // 0: the zone's own

  bool Ok() const { return Result == 1; }
  bool NeedsNameChange() const { return Result == 3; }
  std::string_view FailText() const;
  void Fields(QelRecordIo& io);
};

// The answer to changing a character's gender, and how it looks now.
struct QelGenderResult {
  uint8_t Result = 0;
  int16_t SocketId = 0;
  uint8_t Race = 0, Face = 0, HairR = 0, HairG = 0, HairB = 0, Hair = 0;
  void Fields(QelRecordIo& io);
};
