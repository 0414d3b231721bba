/*
 * Reads the answers to ranking requests and raises one event per kind of board; the Send methods
 * write the requests with the same board codes. Rank::Take decides by the first byte, which is
 * either a board code of its own or already part of a plain rank list.
 */
#include "net/game_client/message_family.h"
#include "net/records/rank_records.h"

namespace {

constexpr uint8_t kBulletin = 100, kClans = 101, kClanRace = 102, kUsers = 103;  // lower codes are types of a rank list

}  // namespace

struct QelGameClient::Rank {
  static void Take(QelGameClient& game, QelByteBuffer& body) {
    using namespace QelRankBoardPackets;
    if (!body.Has(1)) return;
    const auto board = body.PeekByte();
    // Only the four board codes are consumed. For 101 the byte is skipped and ClanRanking follows;
    // for 2 it stays, since QelRankList reads it as its own first field. A new code needs both
    // this range and a case below.
    if (board >= kBulletin && board <= kUsers) body.Skip(1);
    switch (board) {
      case kBulletin: return game.Events.OnRankBulletin(body.Get<Bulletin>().Rows);
      case kClans: {
        const auto clans = body.Get<ClanRanking>();
        return game.Events.OnRankClan(clans.Op, clans.Result, clans.Rows);
      }
      case kClanRace: {
        const auto race = body.Get<ClanRace>();
        return game.Events.OnRankClanRace(race.Op, race.Result, race.ResetTime, race.Rows);
      }
      case kUsers: {
        const auto users = body.Get<UserRanking>();
        return game.Events.OnRankUser(users.Op, users.Result, users.Rows);
      }
    }
    // A list that is not Known is dropped without an event.
    if (const auto list = body.Get<QelRankList>(); list.Known()) game.Events.OnRankList(list);
  }
};

QelGameClient::Routes QelGameClient::RankRoutes() {
  static constexpr Route kRoutes[] = {{Opcode::Rank, Rank::Take, "[Rank] parse failed: "}};
  return kRoutes;
}

void QelGameClient::SendRank(int8_t rankType) { Send(Opcode::Rank, rankType); }
void QelGameClient::SendRankBulletin(uint8_t nation) { Send(Opcode::Rank, kBulletin, nation); }
void QelGameClient::SendRankClan(uint8_t nation) { Send(Opcode::Rank, kClans, uint8_t{1}, nation); }
void QelGameClient::SendRankClanRace(uint8_t sub) { Send(Opcode::Rank, kClanRace, sub); }

void QelGameClient::SendRankUser(uint8_t sub, uint8_t nation, uint8_t classType) {
  Send(Opcode::Rank, kUsers, sub, nation, classType);
}
