/*
 * Handles what the server says about clans, their alliances and marks, and sends the clan
 * requests. Process reads the sub code and Take picks a handler, with News for those that mostly
 * fill the clan's windows. A handler changes the player's or the clan's state or raises an event
 * of its own, and what it returns goes on to OnTovriksResult, unless it returns none. The Send
 * functions wait for nothing: answers come in through the same route.
 */
#include "engine/base/format.h"
#include "kit/amount_text.h"
#include "kit/engine.h"
#include "kit/guarded.h"
#include "model/chat/msg_bus.h"
#include "model/social/tovriks_state.h"
#include "model/units/player_state.h"
#include "net/game_client/clan_mark_cache.h"
#include "net/game_client/message_family.h"
#include "net/records/king_packet.h"

namespace {

namespace Packets = QelTovriksPackets;

// Tells the two kinds of mark apart in a request, where it decides the id that follows: uint16_t
// for a clan, uint32_t for a player.
constexpr uint8_t kClanMark = 0, kPersonalMark = 1;
constexpr uint8_t kWriteMemo = 2, kReadMemo = 3;
constexpr uint8_t kDone = 1;

// Sets Fame and tells the listeners, so a handler that changes more of the player does that first
// and calls this last.
void TakeDuty(uint8_t duty) {
  QelPlayerState::Current().Fame = duty;
  QelPlayerState::Current().Changed();
}

}  // namespace

struct QelGameClient::Clan {
  using Result = std::optional<uint8_t>;  // what the screens are told of an answer; none: it isn't one

  static void Process(QelGameClient& game, QelByteBuffer& body) {
    if (!body.Has(1)) return;
    const auto sub = body.Get<uint8_t>();
    Guarded(fmt::format("[QelGame] Tovriks parse failed sub={}", sub), [&] {
      // Tests whether there is a result, not its value: 0 is reported as well.
      if (const Result result = Take(game, sub, body)) game.Events.OnTovriksResult(sub, *result);
    });
  }

  // Answers with a handler of their own are picked here; a sub code that isn't listed goes to
  // News, whose default reports the next byte as the result.
  static Result Take(QelGameClient& game, uint8_t sub, QelByteBuffer& body) {
    using namespace QelTovriksOpcode;
    switch (sub) {
      case Create: return Created(game, body);
      case Join: return Joined(game, body);
      case Withdraw:
      case Remove:
      case QelTovriksOpcode::Destroy: return Left(game, sub, body);
      case ViceChief: return Appointed(body);
      case DutyChange: return DutyChanged(game, body);
      case Online: return Costs("You need {0} Coins for this clan operation.", body);
      case Stash: return Costs("You need {0} National Points for this clan operation.", body);
      case JoinReq: return Invited(game, body);
      case MarkVersionReq:
      case MarkRegister: return Mark(game, sub, body);
      // The bool becomes 1 or 0, and both are reported.
      case AllianceCreate: return body.Opt<bool>();
      case AllianceReq: return AllianceInvited(game, body);
      case AllianceInsert:
      case AllianceRemove:
      case AlliancePunish: return AllianceChanged(game, sub, body);
      case NationChange: return NationChanged(game, body);
      case Admit:
      case Reject:
      case MemberPunish:
      case Chief:
      case Officer:
      case MarkRegionReq:
      case UpdateClanNotice:
      // These are listed so that they don't reach News, which would report their next byte as a
      // result.
      case BankOpenReq: return std::nullopt;
    }
    return News(game, sub, body);
  }

  // ---- Who belongs to which clan.

  static Result Created(QelGameClient& game, QelByteBuffer& body) {
    constexpr uint8_t kTooPoor = 4;
    const auto result = body.Get<uint8_t>();
    if (result == kTooPoor && body.Has(4))
      QelMsgBus::System(fmt::format("You need {} Coins in order to create a clan.", Grouped(body.Get<uint32_t>())));
    // A failure goes back as the result for the screens; so does a success too short to hold the
    // two ids.
    if (result != kDone || !body.Has(4)) return result;
    const auto who = body.Get<int16_t>();
    const auto clanId = body.Get<uint16_t>();
    const auto name = body.Get<std::string>();
    body.Skip(1);
    const auto grade = body.Opt<uint8_t>(1);
    body.Opt<uint8_t>();
    const auto gold = body.Opt<uint32_t>();
    // A clan founded by someone else only changes what is known of that character, with 1 as its
    // duty.
    if (QelPlayerState::Current().MayBe(who))
      game.Events.OnTovriksCreateSuccess(static_cast<int16_t>(clanId), name, grade, gold);
    else
      game.Events.OnUserClan(who, clanId, name, grade, 1);
    // The events above have told it, so no result is reported on top.
    return std::nullopt;
  }
  static Result Joined(QelGameClient& game, QelByteBuffer& body) {
    const auto result = body.Get<uint8_t>();
    if (result != kDone || !body.Has(2)) return result;
    const auto who = body.Get<int16_t>();
    const auto clanId = body.Get<uint16_t>();
    const auto duty = body.Get<uint8_t>();
    body.Skip(5);
    const auto name = body.Get<std::string>();
    const auto grade = body.Opt<uint8_t>(1);
    auto& player = QelPlayerState::Current();
    if (!QelPlayerState::Current().MayBe(who)) {
      game.Events.OnUserClan(who, clanId, name, grade, duty);
      return result;
    }
    // The present gold is passed back in, so joining leaves it as it was. TakeDuty comes after, so
    // that Changed is raised with clan and duty both set.
    player.ApplyClanCreated(static_cast<int16_t>(clanId), name, grade, player.Gold);
    TakeDuty(duty);
    return result;
  }
  static Result Left(QelGameClient& game, uint8_t sub, QelByteBuffer& body) {
    const auto result = body.Get<uint8_t>();
    if (result != kDone) return result;
    const auto who = body.Opt<int16_t>();
    const bool ends = sub == QelTovriksOpcode::Destroy;
    // When the clan itself ends, it concerns the own character whoever is named, so the id isn't
    // compared.
    if (!ends && !QelPlayerState::Current().MayBe(who)) {
      game.Events.OnUserClan(who, 0, "", 0, 0);
      return result;
    }
    const auto clanId = QelPlayerState::Current().TovriksId;  // the event clears it
    game.Events.OnTovriksLeft();
    if (ends) game.Events.OnTovriksDestroyed(clanId);
    return result;
  }
  // No id is compared: two bytes are skipped and the duty is taken for the own character.
  static Result Appointed(QelByteBuffer& body) {
    const auto result = body.Opt<uint8_t>();
    if (result != kDone || !body.Has(3)) return result;
    body.Skip(2);
    TakeDuty(body.Get<uint8_t>());
    return result;
  }
  static Result DutyChanged(QelGameClient& game, QelByteBuffer& body) {
    const auto result = body.Opt<uint8_t>();
    if (result != kDone || !body.Has(5)) return result;
    const auto who = body.Get<int16_t>();
    body.Skip(2);
    const auto duty = body.Get<uint8_t>();
    if (who == QelPlayerState::Current().SocketId)
      TakeDuty(duty);
    else
      game.Events.OnUserDuty(who, duty);
    return result;
  }
  static Result Invited(QelGameClient& game, QelByteBuffer& body) {
    // One byte and two ids of two bytes each; an invitation whose first byte isn't 1 is dropped
    // without a word.
    if (!body.Has(5) || body.Get<uint8_t>() != 1) return std::nullopt;
    // The inviter is read first, as declarators are evaluated from left to right.
    const auto inviter = body.Get<uint16_t>(), clanId = body.Get<uint16_t>();
    game.Events.OnTovriksInviteReq(inviter, clanId, body.Opt<std::string>());
    return std::nullopt;
  }
  static Result NationChanged(QelGameClient& game, QelByteBuffer& body) {
    const auto result = body.Opt<uint8_t>();
    // Only the results 7 to 10 bring a name: with 8 it is read and shown, with 6 the rest of the
    // body is left alone.
    const bool blocked = result >= 7 && result <= 10;
    const auto name = blocked ? body.Opt<std::string>() : "";
    // Raised here so that the screens hear the result before the line about the member; none is
    // returned, or they would hear it twice.
    game.Events.OnTovriksResult(QelTovriksOpcode::NationChange, result);
    if (!name.empty()) QelMsgBus::System("Nation transfer blocked by clan member " + name + ".");
    return std::nullopt;
  }
  static Result Costs(std::string_view line, QelByteBuffer& body) {
    QelMsgBus::System(Fill(line, Grouped(body.Opt<int32_t>())));
    return uint8_t{0};
  }

  // ---- Alliances and marks.

  static Result AllianceInvited(QelGameClient& game, QelByteBuffer& body) {
    const auto invited = body.Opt<bool>();
    // The name is read only if the flag is set; the flag itself is reported either way.
    if (invited) game.Events.OnTovriksAllianceInvite(body.Opt<std::string>());
    return invited;
  }
  static Result AllianceChanged(QelGameClient& game, uint8_t sub, QelByteBuffer& body) {
    const auto done = body.Opt<bool>();
    // A refusal is taken to bring no ids, so both are 0 in the event and the rest of the body
    // stays unread.
    const auto [main, clan] = done ? body.Opt<std::array<uint16_t, 2>>() : std::array<uint16_t, 2>{};
    game.Events.OnTovriksAllianceChange(sub, done, main, clan);
    return done;
  }
  static Result Mark(QelGameClient& game, uint8_t sub, QelByteBuffer& body) {
    Packets::MarkResult mark{.Register = sub == QelTovriksOpcode::MarkRegister};
    body.Fields(mark);
    // Only a clan mark that was registered makes the kept one old. It goes before OnTovriksMark is
    // raised, so a listener that asks for the mark there isn't stopped by the old one.
    if (mark.Register && mark.Ok() && mark.Type == kClanMark && QelSocketId::IsValid(mark.SocketId))
      QelClanMarkCache::Current().Invalidate(mark.ClanId);
    game.Events.OnTovriksMark(sub, mark);
    return mark.Ok();
  }

  // ---- What the clan's windows show.

  static Result News(QelGameClient& game, uint8_t sub, QelByteBuffer& body) {
    using namespace QelTovriksOpcode;
    auto& clan = QelTovriksState::Current();
    auto& player = QelPlayerState::Current();
    // A case that breaks has changed the clan state and comes to clan.Changed() at the end. One
    // that returns skips it, so a new case that sets clan fields must break or raise Changed
    // itself.
    switch (sub) {
      case GradeChangeAll: return Grades(body.Get<Packets::GradeChangeAll>().Clans);
      case MemberReq: RaiseParsed(game.Events.OnTovriksMemberList, body); return std::nullopt;
      case CapeNpc: {
        const auto price = body.Get<Packets::CapeNpc>();
        game.Events.OnTovriksCapeNpc(price.Gold, price.Loyalty);
        return std::nullopt;
      }
      case AlliancePunish2:
        // This one has no flag to read: it counts as done and names only one clan.
        game.Events.OnTovriksAllianceChange(sub, true, 0, body.Opt<uint16_t>());
        return std::nullopt;
      case AllianceList: clan.Alliance = body.Get<Packets::AllianceList>(); break;
      case MarkReq: {
        const auto blob = body.Get<Packets::MarkBlob>();
        // Stored first, so that a listener of the event already finds the mark in the cache. The
        // event comes for a blob that isn't Ok as well.
        if (blob.Ok()) QelClanMarkCache::Current().Store(blob);
        game.Events.OnTovriksMarkBlob(blob);
        return std::nullopt;
      }
      case QelTovriksOpcode::Update:
        if (!body.Has(5)) return std::nullopt;
        player.TovriksId = static_cast<int16_t>(body.Get<uint16_t>());
        body.Fields(player.TovriksFlag, player.TovriksGrade, player.TovriksRank);
        player.Changed();
        return std::nullopt;
      case OnLogin:
      case OnLogout:
        if (const auto name = body.Opt<std::string>(); !name.empty())
          QelMsgBus::System(fmt::format("Clan member {} has logged {}.", name, sub == OnLogin ? "in" : "out"));
        return std::nullopt;
      case PointsRequest: {
        const auto points = body.Get<Packets::Points>();
        if (points.Ok) clan.ApplyPoints(points.Loyalty, points.ClanPoint);
        return std::nullopt;
      }
      case PointMethod: {
        const auto result = body.Opt<uint8_t>();
        if (result != kDone || !body.Has(2)) return result;
        body.Skip(1);
        clan.PointMethod = body.Get<uint8_t>();
        clan.Changed();
        // Changed has run by now, so whoever hears the result reads the new method.
        return result;
      }
      case PointDonate: return Donated(body);
      case HandoverAssistantList: {
        auto list = body.Get<Packets::HandoverList>();
        clan.HandoverCandidates = std::move(list.Names);
        clan.Changed();
        // Only Names was moved out of the list, so Result can still be read.
        return list.Result;
      }
      case PointsList: clan.PointsList = body.Get<Packets::PointsList>().Members; break;
      case Top10: clan.ApplyTop10(body.Get<Packets::Top10>().Clans); return std::nullopt;
      case Handover: {
        const auto leaders = body.Get<Packets::Handover>();
        if (!leaders.Ok) return std::nullopt;
        QelMsgBus::System(
            fmt::format("Clan leadership has been handed over from {} to {}.", leaders.OldLeader, leaders.NewLeader));
        // The duties have changed with the leader, so the member list is fetched anew.
        game.SendTovriksMemberReq();
        return std::nullopt;
      }
      case UpdateMessage: {
        const auto memo = body.Get<Packets::Memo>();
        // Only a successful read brings a text to keep: with Sub 2, the answer to a write, MyMemo
        // stays and just the result is reported.
        if (memo.Sub != kReadMemo || memo.Result != kDone) return memo.Result;
        clan.MyMemo = memo.A;
        clan.Changed();
        return memo.Result;
      }
      case WarBoardRequest: {
        const auto board = body.Get<Packets::WarBoard>();
        game.Events.OnTovriksWarBoard(board.Kind, board.Clans);
        return std::nullopt;
      }
      case RacePointChange:
        if (!body.Has(4)) return std::nullopt;
        clan.ClanRacePoint = body.Get<uint32_t>();
        break;
      default: return body.Opt<uint8_t>();
    }
    clan.Changed();
    return std::nullopt;
  }
  static Result Grades(const std::vector<Packets::GradeEntry>& grades) {
    auto& player = QelPlayerState::Current();
    // The state gets the grades of all the clans listed, even when the own one isn't among them.
    QelTovriksState::Current().ApplyGrades(grades);
    const auto own = std::ranges::find(grades, player.TovriksId,
                                       [](const auto& entry) { return static_cast<int16_t>(entry.ClanId); });
    // This has to come before own is used: when the clan isn't in the list, own is the end and may
    // not be read.
    if (player.TovriksId <= 0 || own == grades.end()) return std::nullopt;
    player.TovriksGrade = own->Grade;
    player.TovriksRank = own->Rank;
    player.Changed();
    return std::nullopt;
  }
  static Result Donated(QelByteBuffer& body) {
    constexpr size_t kWholeSize = 14;
    // Measured before the record is taken, as reading uses up the body. A shorter success reports
    // its result but changes no points.
    const bool whole = body.Has(kWholeSize);
    const auto gift = body.Get<Packets::Donate>();
    if (!gift.Ok() || !whole) return gift.Result;
    auto& player = QelPlayerState::Current();
    QelTovriksState::Current().ApplyPoints(gift.Loyalty, gift.ClanLoyalty);
    player.Loyalty = wire::Nearest<uint32_t>(gift.Loyalty);
    player.Changed();
    QelMsgBus::System(fmt::format("You donated {} National Points to your clan.", Grouped(gift.Donated)));
    return gift.Result;
  }

  // A message that TryRead turns down is logged like one without a route.
  static void King(QelGameClient& game, QelByteBuffer& body) {
    if (!QelKingPacket::TryRead(body)) game.LogUnhandled(static_cast<uint8_t>(Opcode::King), body);
  }
};

QelGameClient::Routes QelGameClient::ClanRoutes() {
  static constexpr Route kRoutes[] = {
      {Opcode::Tovriks, Clan::Process},
      {Opcode::King, Clan::King},
  };
  return kRoutes;
}

void QelGameClient::SendTovriksCreate(const std::string& clanName) {
  Send(Opcode::Tovriks, QelTovriksOpcode::Create, clanName);
}
void QelGameClient::SendTovriksJoin(int16_t targetSid) { Send(Opcode::Tovriks, QelTovriksOpcode::Join, targetSid); }
void QelGameClient::SendTovriksWithdraw() { Send(Opcode::Tovriks, QelTovriksOpcode::Withdraw); }
void QelGameClient::SendTovriksRemove(const std::string& name) {
  Send(Opcode::Tovriks, QelTovriksOpcode::Remove, name);
}
void QelGameClient::SendTovriksAppointViceChief(const std::string& name) {
  Send(Opcode::Tovriks, QelTovriksOpcode::ViceChief, name);
}
void QelGameClient::SendTovriksMemberReq() { Send(Opcode::Tovriks, QelTovriksOpcode::MemberReq); }

// Accept, inviter and clan id go out in this order, under the same sub code as the invitation that
// Invited reads.
void QelGameClient::SendTovriksJoinResponse(uint8_t accept, uint16_t inviterSid, uint16_t clanId) {
  Send(Opcode::Tovriks, QelTovriksOpcode::JoinReq, accept, inviterSid, clanId);
}

void QelGameClient::SendTovriksMarkVersion(uint8_t type) {
  Send(Opcode::Tovriks, QelTovriksOpcode::MarkVersionReq, type);
}
void QelGameClient::SendTovriksMarkReq(uint16_t clanId) {
  Send(Opcode::Tovriks, QelTovriksOpcode::MarkReq, kClanMark, clanId);
}

void QelGameClient::SendTovriksPersonalMarkReq(uint32_t playerId) {
  Send(Opcode::Tovriks, QelTovriksOpcode::MarkReq, kPersonalMark, playerId);
}

void QelGameClient::SendTovriksAllianceAnswer(uint8_t join) {
  Send(Opcode::Tovriks, QelTovriksOpcode::AllianceReq, join);
}
void QelGameClient::SendTovriksAllianceInsert(int16_t targetSid) {
  Send(Opcode::Tovriks, QelTovriksOpcode::AllianceInsert, targetSid);
}
void QelGameClient::SendTovriksAllianceLeave() { Send(Opcode::Tovriks, QelTovriksOpcode::AllianceRemove); }
void QelGameClient::SendTovriksAlliancePunish(uint16_t clanId) {
  Send(Opcode::Tovriks, QelTovriksOpcode::AlliancePunish, clanId);
}
void QelGameClient::SendTovriksAllianceList() { Send(Opcode::Tovriks, QelTovriksOpcode::AllianceList); }

void QelGameClient::SendTovriksPointsReq() { Send(Opcode::Tovriks, QelTovriksOpcode::PointsRequest); }
void QelGameClient::SendTovriksPointMethod(uint8_t method) {
  Send(Opcode::Tovriks, QelTovriksOpcode::PointMethod, method);
}
void QelGameClient::SendTovriksDonate(int32_t amount) { Send(Opcode::Tovriks, QelTovriksOpcode::PointDonate, amount); }
void QelGameClient::SendTovriksPointsList() { Send(Opcode::Tovriks, QelTovriksOpcode::PointsList); }
void QelGameClient::SendTovriksHandoverList() { Send(Opcode::Tovriks, QelTovriksOpcode::HandoverAssistantList); }
void QelGameClient::SendTovriksHandover(const std::string& name) {
  // Asked under HandoverRequest but announced under Handover, which News handles; a message that
  // comes under HandoverRequest itself only has its next byte reported.
  Send(Opcode::Tovriks, QelTovriksOpcode::HandoverRequest, name);
}

void QelGameClient::SendTovriksNotice(const std::string& notice) {
  // An incoming UpdateClanNotice is dropped in Take, so OnTovriksResult isn't raised for it.
  Send(Opcode::Tovriks, QelTovriksOpcode::UpdateClanNotice, notice);
}

void QelGameClient::SendTovriksMemo(bool write, const std::string& memo) {
  // The memo is sent along when reading too; only the byte before it tells the two apart.
  Send(Opcode::Tovriks, QelTovriksOpcode::UpdateMessage, write ? kWriteMemo : kReadMemo, memo);
}

void QelGameClient::SendTovriksWarBoard() { Send(Opcode::Tovriks, QelTovriksOpcode::WarBoardRequest); }
void QelGameClient::SendTovriksBankOpen() { Send(Opcode::Tovriks, QelTovriksOpcode::BankOpenReq); }
void QelGameClient::SendTovriksTop10() { Send(Opcode::Tovriks, QelTovriksOpcode::Top10); }
