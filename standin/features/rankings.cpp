// The standings of the war zones and the boards of players: who is in the game and has National Points. Clans have
// boards of their own.
#include "net/records/rank_records.h"
#include "net/wire/opcodes.h"
#include "standin/server/feature.h"

namespace {

// Answers requests for the boards of players. Best picks one nation's heroes who have Loyalty and
// sorts them, and the handlers turn the result into packet rows, so boards are built afresh for a
// request and nothing has to be kept up to date. The list numbers are the sub-opcodes of the
// routes. RememberFights gives the bots their Loyalty at the start, without which Best would pass
// them over.
enum List : uint8_t { NationalPoints = 1, BorderDefense, ChaosDungeon, Bulletin = 100, Users = 103 };

std::vector<const Hero*> Best(const World& world, uint8_t nation) {
  std::vector<const Hero*> best;
  std::ranges::copy_if(world.Heroes(), std::back_inserter(best),
                       [nation](const Hero* hero) { return hero->Nation == nation && hero->Loyalty > 0; });
  // Stable, so heroes with equal Loyalty stay in the order in which the world lists them.
  std::ranges::stable_sort(best, std::greater(), &Hero::Loyalty);
  return best;
}

std::vector<QelRankRow> Standings(const World& world, uint8_t nation) {
  std::vector<QelRankRow> rows;
  for (const Hero* hero : Best(world, nation))
    rows.push_back({.Name = hero->Name,
                    .ClanId = hero->TovriksId,
                    .ClanName = hero->TovriksName,
                    .Score = uint32_t(hero->Loyalty)});
  return rows;
}

template <List type>
void OnStandings(World& world, Hero& hero, QelByteBuffer&) {
  QelRankList list{.RankType = type};
  list.Rizad = Standings(world, 1);
  list.Varevad = Standings(world, 2);
  const auto& own = hero.Nation == 1 ? list.Rizad : list.Varevad;
  const auto place = std::ranges::find(own, hero.Name, &QelRankRow::Name);
  // Ranks count from 1: the first row gives 0 + 1. A hero without Loyalty isn't among the rows, so
  // MyRank keeps its default.
  if (place != own.end()) list.MyRank = uint16_t(place - own.begin() + 1);
  list.MyScore = uint32_t(hero.Loyalty);
  world.Tell(hero, QelPacket(Opcode::Rank, list));
}

// Nobody counts who kills and dies in the Chaos Dungeon.
void OnChaos(World& world, Hero& hero, QelByteBuffer&) {
  world.Tell(hero, QelPacket(Opcode::Rank, QelRankList{.RankType = ChaosDungeon}));
}

void OnBulletin(World& world, Hero& hero, QelByteBuffer& in) {
  QelRankBoardPackets::Bulletin board;
  // The nation is read once, before the first row. Each rank comes from the size before the push,
  // so the first row gets 1.
  for (const Hero* best : Best(world, in.Get<uint8_t>()))
    board.Rows.push_back({.Rank = uint16_t(board.Rows.size() + 1),
                          .Name = best->Name,
                          .ClanId = best->TovriksId,
                          .ClanName = best->TovriksName,
                          .Kills = uint16_t(best->LoyaltyMonthly / kLoyaltyAKill)});
  world.Tell(hero, QelPacket(Opcode::Rank, Bulletin, board));
}

void OnUsers(World& world, Hero& hero, QelByteBuffer& in) {
  // The nation is the second byte here, not the first as in OnBulletin.
  in.Skip(1);
  QelRankBoardPackets::UserRanking board{.Op = 1, .Result = 1};
  for (const Hero* best : Best(world, in.Get<uint8_t>()))
    board.Rows.push_back({.Name = best->Name,
                          .Rank = int16_t(board.Rows.size() + 1),
                          .Loyalty = best->Loyalty,
                          .Monthly = best->LoyaltyMonthly,
                          .ClanId = best->TovriksId,
                          .ClanName = best->TovriksName});
  world.Tell(hero, QelPacket(Opcode::Rank, Users, board));
}

// The bots have won a fight for each of their levels.
void RememberFights(World& world) {
  // OnBulletin divides by the same kLoyaltyAKill, so a bot of level 60 shows 60 kills there.
  for (Hero* bot : world.Heroes()) bot->Loyalty = bot->LoyaltyMonthly = kLoyaltyAKill * bot->Level;
}

const FeatureRegistration kRankings({
    .routes =
        {
            {Opcode::Rank, NationalPoints, OnStandings<NationalPoints>},
            {Opcode::Rank, BorderDefense, OnStandings<BorderDefense>},
            {Opcode::Rank, ChaosDungeon, OnChaos},
            {Opcode::Rank, Bulletin, OnBulletin},
            {Opcode::Rank, Users, OnUsers},
        },
    .start = RememberFights,
});

}  // namespace
