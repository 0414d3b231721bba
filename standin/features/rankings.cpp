// The standings of the war zones and the four boards. The rows are made up; whoever asks stands among them.
#include "engine/base/clock.h"
#include "net/records/rank_records.h"
#include "net/wire/opcodes.h"
#include "standin/server/feature.h"

namespace {

enum Board : uint8_t { Bulletin = 100, Clans, ClanRace, Users };
constexpr uint8_t kChaos = 3, kLastType = 5, kListed = 1;
constexpr size_t kPlayers = 18, kClans = 6, kOwnPlace = 5;

constexpr std::string_view kNames[2][kPlayers] = {
    {"Hrolf", "Ashka", "Durgan", "Maelis", "Korrin", "Ylva", "Brask", "Tessaly", "Ormund", "Sigrun", "Garrow", "Ketta",
     "Ulfar", "Rhona", "Stennick", "Wulfa", "Joren", "Edda"},
    {"Aurelin", "Isaude", "Corvane", "Lysenne", "Thalor", "Mirelle", "Evander", "Sorrel", "Caelum", "Ondine",
     "Peregrin", "Alys", "Fenwick", "Liora", "Darian", "Nimue", "Osric", "Wren"}};
constexpr std::string_view kClanNames[2][kClans] = {
    {"Ember Oath", "Iron Tusk", "Red Harbour", "Ashborn", "Old Wolves", "Cinderfall"},
    {"Silver Keel", "Dawn Watch", "Blue Herons", "Tidecallers", "Pale Tower", "Starwake"}};

size_t Side(uint8_t nation) { return nation == 2; }

// Falls steeply at the top and gently further down, without looking computed.
uint32_t Points(uint32_t best, size_t place) { return uint32_t(best * 3 / (place + 3) + place * 37 % 23); }

std::vector<QelRankRow> Standings(const Hero& asker, uint8_t nation) {
  std::vector<QelRankRow> rows(kPlayers);
  for (size_t place = 0; place < kPlayers; ++place) {
    QelRankRow& row = rows[place];
    row.Name = kNames[Side(nation)][place];
    row.Score = Points(nation == 1 ? 8640 : 9120, place);
    row.PremiumBonus = place % 3 == 0 ? row.Score / 20 : 0;
    row.Kills = uint16_t(row.Score / 64);
    row.Deaths = uint16_t(9 + place * 7 % 16);
    if (place == kOwnPlace && asker.Nation == nation) {
      row.Name = asker.Name;
    } else if (place % 5 != 4) {
      row.ClanId = uint16_t(1 + place % kClans);
      row.ClanName = kClanNames[Side(nation)][place % kClans];
    }
  }
  return rows;
}

QelRankList ListFor(const Hero& hero, uint8_t type) {
  QelRankList list;
  list.RankType = type;
  list.Rizad = Standings(hero, 1);
  list.Varevad = Standings(hero, type == kChaos ? hero.Nation : 2);
  list.MyRank = kOwnPlace + 1;
  list.MyScore = (hero.Nation == 1 ? list.Rizad : list.Varevad)[kOwnPlace].Score;
  list.GainedExp = 1250000;
  list.PremiumExp = 250000;
  list.RemainingSeconds = 3725;
  list.Rewards = {{140100001, 1}, {140080000, 5}};
  return list;
}

QelRankBoardPackets::Bulletin BestKillers(const Hero& hero, uint8_t nation) {
  QelRankBoardPackets::Bulletin board;
  for (const QelRankRow& row : Standings(hero, nation))
    board.Rows.push_back({.Rank = uint16_t(board.Rows.size() + 1),
                          .Name = row.Name,
                          .ClanId = row.ClanId,
                          .ClanName = row.ClanName,
                          .Kills = row.Kills});
  return board;
}

QelRankBoardPackets::ClanRanking BestClans(uint8_t nation) {
  QelRankBoardPackets::ClanRanking board{.Op = 1, .Result = kListed};
  for (size_t place = 0; place < kClans; ++place)
    board.Rows.push_back({.ClanId = uint16_t(place + 1),
                          .ClanName = std::string(kClanNames[Side(nation)][place]),
                          .Leader = std::string(kNames[Side(nation)][place]),
                          .Grade = uint8_t(1 + place / 2),
                          .Rank = uint8_t(place + 1),
                          .Members = uint16_t(48 - place * 5),
                          .Total = int32_t(Points(2480000, place))});
  return board;
}

QelRankBoardPackets::ClanRace Race(uint8_t nation) {
  constexpr int64_t kWeek = 7 * 24 * 3600;
  constexpr size_t kRewarded = 3;
  QelRankBoardPackets::ClanRace race{
      .Op = 1, .Result = kListed, .ResetTime = uint32_t((Clock::Unix() / kWeek + 1) * kWeek)};
  for (const QelClanRankRow& clan : BestClans(nation).Rows)
    race.Rows.push_back({.ClanId = clan.ClanId,
                         .ClanName = clan.ClanName,
                         .Leader = clan.Leader,
                         .Point = uint32_t(clan.Total / 70),
                         .Reward = race.Rows.size() < kRewarded});
  return race;
}

QelRankBoardPackets::UserRanking BestPlayers(const Hero& hero, uint8_t nation) {
  QelRankBoardPackets::UserRanking board{.Op = 1, .Result = kListed};
  for (const QelRankRow& row : Standings(hero, nation))
    board.Rows.push_back({.Name = row.Name,
                          .Rank = int16_t(board.Rows.size() + 1),
                          .Loyalty = int32_t(row.Score * 43),
                          .Monthly = int32_t(row.Score * 4),
                          .ClanId = row.ClanId,
                          .ClanName = row.ClanName});
  return board;
}

void OnRank(World& world, Hero& hero, QelByteBuffer& in) {
  const auto what = in.Get<uint8_t>();
  const auto answer = [&](const auto& board) { world.Tell(hero, QelPacket(Opcode::Rank, what, board)); };
  if (what > Bulletin) in.Skip(1);
  switch (what) {
    case Bulletin: return answer(BestKillers(hero, in.Get<uint8_t>()));
    case Clans: return answer(BestClans(in.Get<uint8_t>()));
    case ClanRace: return answer(Race(hero.Nation));
    case Users: return answer(BestPlayers(hero, in.Get<uint8_t>()));
  }
  if (what >= 1 && what <= kLastType) world.Tell(hero, QelPacket(Opcode::Rank, ListFor(hero, what)));
}

const FeatureRegistration kRankings({.routes = {{Opcode::Rank, OnRank}}});

}  // namespace
