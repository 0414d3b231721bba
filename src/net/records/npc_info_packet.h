#pragma once
#include "net/wire/byte_buffer.h"

// A unit that the server runs, as it comes into view.
struct QelNpcInfoPacket {
  int16_t ServerId = 0;
  bool IsTarget = false;  // may be attacked
  uint16_t ProtoId = 0, PictureId = 0;
  uint8_t PhaseId = 0, NpcType = 0;
  uint16_t ScaleId = 0;
  std::string OwnerName, SpecialName;  // types 15 and 64 only
  uint8_t Nation = 0, Level = 0;
  float X = 0, Y = 0, Z = 0;
  uint8_t Status = 0, ObjectType = 0;
  uint16_t MarkVersion = 0, ClanId = 0;  // type 155 only: the clan that holds it
  float Direction = 0;                   // degrees, in steps of 2
  uint8_t ManualSelect = 0;              // not 0: nothing selects it by itself
  uint8_t ActionType = 0;

  void Fields(QelRecordIo& io);
};

struct QelNpcMovePacket {
  int16_t ServerId = 0;
  float X = 0, Y = 0, Z = 0;
  float Speed = 0;
  uint8_t MoveState = 0;  // 0: stands
  bool HasTargetFlag = false, IsTarget = true;

  void Fields(QelRecordIo& io);
};
