/*
 * Holds the records for a zone's rank list and for four ranking boards. The rank list uses one row
 * type for players and clans alike, so which row fields are filled depends on RankType. The board
 * rows are separate types, each with a Fields method that fixes the order on the wire.
 */
#pragma once
#include "net/wire/byte_buffer.h"

// Lists of types 1 and 2 fill the symbol rank and score; types 3 to 5 fill kills and deaths and
// copy the kills into Score.
struct QelRankRow {
  std::string Name;
  uint8_t Nation = 0;
  uint16_t ClanId = 0, MarkVersion = 0;
  std::string ClanName;
  uint32_t Score = 0, PremiumBonus = 0;
  // Kept in 8 bits but carried in 16.
  int8_t SymbolRank = 0;
  uint16_t Kills = 0, Deaths = 0;
};

struct QelRankReward {
  uint32_t ItemId = 0;
  int32_t Count = 0;
  void Fields(QelRecordIo& io);
};

// The list of a zone's best. Its type decides what travels.
struct QelRankList {
  uint8_t RankType = 0;
  // Type 3 fills only Varevad, types 4 and 5 only Rizad.
  std::vector<QelRankRow> Rizad, Varevad;  // the two nations; some types fill only one of the lists
  uint16_t MyRank = 0;
  // Type 1 alone carries the own rank, score and premium.
  uint32_t MyScore = 0, MyPremium = 0;
  // Carried by types 2 and 3.
  int64_t GainedExp = 0, PremiumExp = 0;
  // Carried by types 1, 4 and 5.
  int32_t RemainingSeconds = 0;
  std::vector<QelRankReward> Rewards;

  // An unknown type carries nothing after the type itself.
  bool Known() const { return RankType >= 1 && RankType <= 5; }
  void Fields(QelRecordIo& io);

 private:
  void Nations(QelRecordIo& io);
  void Players(QelRecordIo& io);
  void Clans(QelRecordIo& io);
  void Fighters(QelRecordIo& io);
};

struct QelBulletinRow {
  uint16_t Rank = 0;
  std::string Name;
  uint16_t ClanId = 0, MarkVersion = 0;
  std::string ClanName;
  uint16_t Kills = 0;
  void Fields(QelRecordIo& io) { io(Rank, Name, ClanId, MarkVersion, ClanName, Kills); }
};

// The member order inside Fields is the wire order; changing it also changes the 25 bytes
// ClanRanking passes for a row.
struct QelClanRankRow {
  uint16_t ClanId = 0;
  std::string ClanName, Leader;
  uint8_t Flag = 0, Grade = 0, Rank = 0;
  uint16_t MarkVersion = 0, Members = 0;
  int32_t Donated = 0, RacePoint = 0, Total = 0;
  void Fields(QelRecordIo& io) {
    io(ClanId, ClanName, Leader, Flag, Grade, Rank, MarkVersion, Members, Donated, RacePoint, Total);
  }
};

struct QelClanRaceRow {
  uint16_t ClanId = 0, MarkVersion = 0;
  std::string ClanName, Leader;
  uint32_t Point = 0;
  bool Reward = false;
  void Fields(QelRecordIo& io) { io(ClanId, MarkVersion, ClanName, Leader, Point, Reward); }
};

struct QelUserRankRow {
  std::string Name;
  uint16_t Class = 0;
  int16_t Rank = 0;
  int32_t Loyalty = 0, Monthly = 0;
  uint16_t ClanId = 0;
  std::string ClanName;
  uint16_t MarkVersion = 0;
  void Fields(QelRecordIo& io);
};

// The four boards, after the code that tells which it is.
namespace QelRankBoardPackets {

struct Bulletin {
  std::vector<QelBulletinRow> Rows;
  void Fields(QelRecordIo& io);
};
struct ClanRanking {
  uint8_t Op = 0, Result = 0;
  std::vector<QelClanRankRow> Rows;
  void Fields(QelRecordIo& io);
};
struct ClanRace {
  uint8_t Op = 0, Result = 0;
  uint32_t ResetTime = 0;
  std::vector<QelClanRaceRow> Rows;
  void Fields(QelRecordIo& io);
};
struct UserRanking {
  uint8_t Op = 0, Result = 0;
  std::vector<QelUserRankRow> Rows;
  void Fields(QelRecordIo& io);
};

}  // namespace QelRankBoardPackets

namespace QelRankZones {
// Gives 1, 2 or 3 only; types 4 and 5 don't come from a zone.
uint8_t TypeFor(int zone);  // of the rank list; 0: the zone has none
inline bool ShowsShortcut(int zone) { return TypeFor(zone) != 0; }
}  // namespace QelRankZones
