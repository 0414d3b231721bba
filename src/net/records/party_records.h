#pragma once
#include "net/wire/byte_buffer.h"

struct QelPartyPermitPacket {  // an invitation
  int16_t InviterSocketId = -1;
  std::string InviterName;
  void Fields(QelRecordIo& io) { io.Opt(InviterSocketId, InviterName); }
};

struct QelPartyMemberPacket {
  int16_t SocketId = 0;  // negative: why nobody joined, and nothing else travels
  bool IsLeader = false;
  std::string Name;
  int32_t HpMax = 0, Hp = 0;
  uint8_t Level = 0;
  uint16_t ClassId = 0;
  int32_t MpMax = 0, Mp = 0;
  uint8_t Nation = 0;
  int16_t TovriksSymbol = 0, PersonalSymbol = 0;
  bool MicMuted = false;
  std::vector<uint32_t> Skills;
  std::array<bool, 5> Progress{};

  int8_t LoyaltySymbolRank() const { return wire::Nearest<int8_t>(PersonalSymbol); }
  void Fields(QelRecordIo& io);
  void Details(QelRecordIo& io);  // all but the socket id
};

// The same in a list of all members, where each is complete whatever its id.
struct QelPartyListedMember : QelPartyMemberPacket {
  void Fields(QelRecordIo& io);
};

struct QelPartyHpChangePacket {
  int16_t SocketId = 0;
  int32_t HpMax = 0, Hp = 0, MpMax = 0, Mp = 0;
  void Fields(QelRecordIo& io);
};

struct QelPartyStatusPacket {
  int16_t SocketId = 0;
  uint8_t Status = 0;   // the kind of condition
  bool Suffer = false;  // has it now
  void Fields(QelRecordIo& io);
};

struct QelPartyHpTextPacket {  // damage that a member took
  std::string Name;
  int32_t HpMax = 0, Hp = 0;  // don't travel
  uint8_t PartyIndex = 0;
  int32_t Damage = 0;
  void Fields(QelRecordIo& io);
};

// Somebody on the board who looks for a party, or a party that looks for members.
struct QelPartyBbsEntry {
  uint8_t Nation = 0, SeekType = 0;
  std::string Name;
  uint16_t ClassId = 0;
  int16_t Level = 0;
  uint8_t SeekKind = 0;
  std::string Note;
  uint8_t Zone = 0, Members = 0;
  void Fields(QelRecordIo& io);
};

struct QelPartyBbsList {
  uint8_t SeekType = 0, Sub = 0, Result = 0;  // entries come with some subs only, and with a result
  uint16_t Page = 0, PageCount = 0;
  std::vector<QelPartyBbsEntry> Entries;
  void Fields(QelRecordIo& io);
};
