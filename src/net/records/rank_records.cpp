/*
 * Moves rank lists and ranking boards between records and message bytes, with the same field code
 * serving both directions. A rank list carries its type first, and the type picks the routine that
 * carries the rest. Many parts are carried only after a check that enough bytes remain, so a short
 * message leaves the later fields as they were.
 */
#include "net/records/rank_records.h"

#include "model/units/player_state.h"

namespace {

constexpr uint8_t kShortZone = 30;  // where premium points travel in 16 bits

struct Premium {
  size_t bytes = 0;  // 0: not in this list
  // Any width but 2 goes out as the full 32 bits, so this must not be called while bytes is 0.
  void operator()(QelRecordIo& io, uint32_t& points) const { bytes == 2 ? io.As<uint16_t>(points) : io(points); }
};

// One nation's rows. Wherever the message ends within a row, that row is dropped.
void NationBlock(QelRecordIo& io, std::vector<QelRankRow>& rows, uint8_t nation, Premium premium) {
  if (!io.Has(2)) return;
  // Starts from the list's size for writing; reading replaces it.
  auto count = wire::Nearest<uint16_t>(rows.size());
  io(count);
  io.Rows(rows, count, 2, [&](QelRankRow& row) {
    // The nation isn't in the row: it follows from the block the row came in.
    row.Nation = nation;
    io(row.Name);
    // Two skipped bytes, the symbol rank and the clan id.
    if (!io.Has(6)) return false;
    io.Skip(2);
    io.As<int16_t>(row.SymbolRank);
    io(row.ClanId);
    if (row.ClanId != 0) {
      if (!io.Has(2)) return false;
      io(row.MarkVersion);
      io.Opt(row.ClanName);
    }
    if (!io.Has(4)) return false;
    io(row.Score);
    if (!io.Has(premium.bytes)) return false;
    if (premium.bytes) premium(io, row.PremiumBonus);
    return true;
  });
}

bool KillsAndDeaths(QelRecordIo& io, QelRankRow& row) {
  if (!io.Has(4)) return false;
  io(row.Kills, row.Deaths);
  // The score doesn't travel in these rows, so the kills stand in for it.
  row.Score = row.Kills;
  return true;
}

template <class Count>
Count Counted(QelRecordIo& io, const std::vector<QelRankRow>& rows) {
  auto count = wire::Nearest<Count>(rows.size());
  io.Opt(count);
  return count;
}

}  // namespace

void QelRankReward::Fields(QelRecordIo& io) {
  io(ItemId);
  // With the skipped 4 and 6 bytes a reward takes 18, the row size Nations passes.
  io.Skip(4);
  io(Count);
  io.Skip(6);
}

void QelRankList::Fields(QelRecordIo& io) {
  // Both amounts or neither; each travels in 32 bits though its field holds 64.
  const auto experience = [&] {
    if (io.Has(8)) io.As<uint32_t>(GainedExp, PremiumExp);
  };
  io(RankType);
  switch (RankType) {
    case 1: Nations(io); break;
    case 2:
      NationBlock(io, Rizad, 1, {});
      NationBlock(io, Varevad, 2, {});
      experience();
      break;
    case 3:
      Players(io);
      experience();
      break;
    case 4: Clans(io); break;
    case 5: Fighters(io); break;
  }
}

void QelRankList::Nations(QelRecordIo& io) {
  // The width comes from the current zone, not from the message, so the player state must already
  // hold the list's zone.
  const Premium premium{QelPlayerState::Current().Zone == kShortZone ? size_t{2} : size_t{4}};
  NationBlock(io, Rizad, 1, premium);
  NationBlock(io, Varevad, 2, premium);
  // Rank and score take 6 bytes, so this needs 8 in the short zone and 10 elsewhere.
  if (io.Has(6 + premium.bytes)) {
    io(MyRank, MyScore);
    premium(io, MyPremium);
  }
  io.Opt(RemainingSeconds);
  if (!io.Has(4)) return;
  auto count = wire::Nearest<uint32_t>(Rewards.size());
  io(count);
  io.Rows(Rewards, std::min(count, 5u), 18);
}

void QelRankList::Players(QelRecordIo& io) {
  io.Rows(Varevad, Counted<uint8_t>(io, Varevad), 2, [&](QelRankRow& row) {
    io(row.Name);
    io.Opt(row.Kills, row.Deaths);
    row.Score = row.Kills;
    // A row without kills and deaths is still kept.
    return true;
  });
}

void QelRankList::Clans(QelRecordIo& io) {
  io.Rows(Rizad, Counted<uint8_t>(io, Rizad), 2, [&](QelRankRow& row) {
    io(row.ClanId);
    if (!io.Has(2)) return false;
    io(row.MarkVersion);
    io.Opt(row.ClanName);
    row.Name = row.ClanName;
    return KillsAndDeaths(io, row);
  });
  io.Opt(RemainingSeconds);
}

void QelRankList::Fighters(QelRecordIo& io) {
  io.Rows(Rizad, Counted<uint8_t>(io, Rizad), 4, [&](QelRankRow& row) {
    io.Skip(4);
    io.Opt(row.Name);
    return KillsAndDeaths(io, row);
  });
  io.Opt(RemainingSeconds);
}

void QelUserRankRow::Fields(QelRecordIo& io) {
  io(Name, Class, Rank, Loyalty, Monthly, ClanId);
  // A clanless row ends at its clan id.
  if (ClanId != 0 && io.Has(4)) io(ClanName, MarkVersion);
}

namespace QelRankBoardPackets {

void Bulletin::Fields(QelRecordIo& io) {
  // 12 is a row with both names empty, at two bytes for each name's length.
  if (io.Has(1)) io.List<uint8_t>(Rows, 12);
}

void ClanRanking::Fields(QelRecordIo& io) {
  if (!io.Has(2)) return;
  io(Op, Result);
  if (io.Has(2)) io.List<uint16_t>(Rows, 25);
}

void ClanRace::Fields(QelRecordIo& io) {
  if (!io.Has(2)) return;
  io(Op, Result);
  // Another result carries no time and no rows.
  if (Result != 1 || !io.Has(6)) return;
  io(ResetTime);
  io.List<uint16_t>(Rows, 13);
}

void UserRanking::Fields(QelRecordIo& io) {
  if (!io.Has(4)) return;
  io(Op, Result);
  io.List<uint16_t>(Rows, 16);
}

}  // namespace QelRankBoardPackets

uint8_t QelRankZones::TypeFor(int zone) {
  // Both ends belong to the range: 78 gives 1, 79 gives 0.
  const auto within = [zone](int first, int last) { return zone >= first && zone <= last; };
  if (within(61, 66) || within(71, 73) || within(77, 78) || within(105, 115)) return 1;
  return zone == 84 ? 2 : zone == 85 ? 3 : 0;
}
