/*
 * Holds the clan's messages as plain records, each with a Fields method that names its members in
 * wire order. The small entries define theirs here, while those with conditions or lists do so in
 * the source file. Fields that a message leaves out keep the value they had, so a fresh record
 * shows the defaults below.
 */
#pragma once
#include "net/wire/byte_buffer.h"

// Online and OfflineHours aren't sent: Fields derives them from SocketId and AccessTime, so
// changing those two by hand leaves them stale.
struct QelTovriksMemberInfo {
  int16_t SocketId = -1;  // negative: offline
  uint32_t PlayerId = 0;
  std::string Name;
  uint8_t Duty = 0, Level = 0;
  uint16_t ClassId = 0;
  bool Online = false;
  std::string Memo;
  // 0 while online, else taken from AccessTime.
  int32_t OfflineHours = 0;
  uint32_t AccessTime = 0;
  void Fields(QelRecordIo& io);
};

// Unless Result is 1, nothing after it is read. OnlineCount is counted from Members and not taken
// from the server.
struct QelTovriksMemberListPacket {
  uint8_t Result = 0;  // 1: the rest follows
  uint16_t OnlineCount = 0, Capacity = 0;
  std::string Notice;
  uint32_t ClanRacePoint = 0;
  int32_t RemainingPremium = 0;
  bool ClanBankVisible = false;
  std::vector<QelTovriksMemberInfo> Members;
  void Fields(QelRecordIo& io);
};

// What the clan's messages carry after their sub-opcode.
namespace QelTovriksPackets {

// Four bytes on the wire: 2 + 1 + 1.
struct GradeEntry {
  uint16_t ClanId = 0;
  uint8_t Grade = 0, Rank = 0;
  void Fields(QelRecordIo& io) { io(ClanId, Grade, Rank); }
};
struct GradeChangeAll {
  std::vector<GradeEntry> Clans;
  void Fields(QelRecordIo& io);
};

// MarkVersion comes only with success. SocketId and ClanId need Type 0 and Register as well, so
// without the flag they stay 0 even if the server sent them.
struct MarkResult {
  bool Register = false;  // set first: the answer to a registration also says who and which clan
  uint8_t Type = 0;
  uint16_t Result = 0, MarkVersion = 0;
  int16_t SocketId = 0;
  uint16_t ClanId = 0;
  bool Ok() const { return Result == 1; }
  void Fields(QelRecordIo& io);
};

struct MarkBlob {    // the image of a mark
  uint8_t Type = 0;  // 0: a clan's, else a player's own
  // Type decides which id is filled: TovrikId for 0, PlayerId otherwise. The other keeps its
  // default.
  uint16_t Result = 0, TovrikId = 0;
  uint32_t PlayerId = 0;
  uint16_t MarkVersion = 0;
  std::vector<uint8_t> Raw;
  bool Ok() const { return Result == 1; }
  void Fields(QelRecordIo& io);
};

struct CapeNpc {
  int32_t Gold = 0, Loyalty = 0;
  void Fields(QelRecordIo& io);
};

struct AllianceMember {
  uint8_t Duty = 0;
  std::string Name;
  void Fields(QelRecordIo& io) { io(Duty, Name); }
};
struct AllianceClan {
  uint16_t ClanId = 0;
  std::string Name;
  std::vector<AllianceMember> Members;
  void Fields(QelRecordIo& io);
};
// With no clans the message ends at the count, and Notice isn't read either.
struct AllianceList {
  std::string Notice;
  std::vector<AllianceClan> Clans;
  void Fields(QelRecordIo& io);
};

// Check Ok before the numbers: it is also false when the body was too short to hold them.
struct Points {
  bool Ok = false;
  int32_t Loyalty = 0, ClanPoint = 0;
  void Fields(QelRecordIo& io);
};
struct Donate {
  uint8_t Result = 0;
  int32_t Loyalty = 0, ClanLoyalty = 0;
  uint8_t Type = 0;
  int32_t Donated = 0;
  bool Ok() const { return Result == 1; }
  void Fields(QelRecordIo& io);
};
struct PointsEntry {
  std::string Name;
  int32_t Points = 0;
  void Fields(QelRecordIo& io) { io(Name, Points); }
};
struct PointsList {
  std::vector<PointsEntry> Members;
  void Fields(QelRecordIo& io);
};

struct HandoverList {  // who could lead the clan
  uint8_t Result = 0;
  std::vector<std::string> Names;
  void Fields(QelRecordIo& io);
};
struct Handover {
  bool Ok = false;
  std::string OldLeader, NewLeader;
  void Fields(QelRecordIo& io);
};

// Nation is missing from Fields on purpose of the layout: Top10 fills it from the entry's place,
// so an entry read alone keeps 0.
struct Top10Entry {
  uint8_t Nation = 0;
  uint16_t RankIndex = 0, TovrikId = 0;
  std::string Name;
  uint16_t MarkVersion = 0;
  void Fields(QelRecordIo& io) { io(RankIndex, TovrikId, Name, MarkVersion); }
};
struct Top10 {
  std::vector<Top10Entry> Clans;  // the first five are those of nation 1
  void Fields(QelRecordIo& io);
};

// Sub says which request is answered and thereby how many strings follow the result.
struct Memo {
  uint8_t Sub = 0, Result = 0;
  std::string A, B;
  void Fields(QelRecordIo& io);
};

// Unk and Unk2 have to stay in Fields: their two bytes and one byte hold a place, and without them
// Name and the next clan would be read from the wrong spot.
struct WarBoardClan {
  uint16_t ClanId = 0, MarkVersion = 0, Unk = 0;
  std::string Name;
  int8_t Unk2 = 0;
  void Fields(QelRecordIo& io) { io(ClanId, MarkVersion, Unk, Name, Unk2); }
};
struct WarBoard {
  uint8_t Kind = 0;
  std::vector<WarBoardClan> Clans = std::vector<WarBoardClan>(2);  // always two
  void Fields(QelRecordIo& io);
};

}  // namespace QelTovriksPackets
