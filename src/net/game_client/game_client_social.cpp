/*
 * Handles chat, whisper targets, friends, letters and player trades, in both directions.
 * SocialRoutes sends each opcode to its reader, which updates the shared QelFriendState or
 * QelExchangeState where there is one and then raises an event. Trading depends most on order: the
 * phase in QelExchangeState decides what an answer means, since replies to an abandoned request
 * can arrive after a new one has begun. Items the player has offered go back through
 * RestoreMineToPlayer before the trade is cleared, except when it completes.
 */
#include "engine/base/log.h"
#include "engine/base/text.h"
#include "kit/engine.h"
#include "model/chat/msg_bus.h"
#include "model/social/friend_state.h"
#include "model/trade/exchange_state.h"
#include "model/units/player_state.h"
#include "net/game_client/message_family.h"
#include "net/records/chat_packet.h"
#include "net/records/letter_message.h"
#include "net/records/special_block.h"
#include "net/wire/request_codes.h"

namespace {

constexpr int kMostChatBytes = 128;

namespace Letter = QelLetterOpcode;

// Traded items travel in an order of their own, without an expiration.
constexpr size_t kTradeItemSize = 37;
QelItemData ReadTradeItem(QelByteBuffer& body) {
  QelItemData item;
  body.Fields(item.ItemId, item.Count, item.Durability, item.Flag, item.SpecialId);
  QelRecordIo io(body, QelRecordIo::kRead);
  // The special block sits between SpecialId and Soul and is present only for a nonzero SpecialId.
  // Reading it unconditionally would shift Soul, ObtainType and Serial.
  if (item.SpecialId != 0) SpecialBlock(io, item.ItemId, item.Special);
  body.Fields(item.Soul, item.ObtainType, item.Serial);
  return item;
}

}  // namespace

struct QelGameClient::Social {
  static void ChatTarget(QelGameClient& game, QelByteBuffer& body) {
    // Replies for targets other than a whisper are ignored without an event.
    if (!body.Has(2) || body.Get<uint8_t>() != QelChatTargetOpcode::Whisper) return;
    const bool found = body.Get<uint8_t>() == 1;
    // A name is read only when the target was found; otherwise the event carries an empty one.
    const auto name = found ? Trim(body.Opt<std::string>()) : "";
    if (found && body.Has(8)) body.Skip(8);
    game.Events.OnChatTargetResult(found, name);
  }

  static void Friends(QelGameClient& game, QelByteBuffer& body) {
    auto& friends = QelFriendState::Current();
    switch (const auto sub = body.Opt<uint8_t>()) {
      case QelFriendOpcode::Request:
      case QelFriendOpcode::Report:
        // Both lists are applied by the same code; the flag tells it whether this is the answer to
        // a Request or to a Report.
        friends.ApplyReport(body, sub == QelFriendOpcode::Request);
        return game.Events.OnFriendListChanged();
      case QelFriendOpcode::Add:
      case QelFriendOpcode::Remove: return FriendModified(game, sub, body);
      case QelFriendOpcode::LoginNotice:
        if (const auto name = body.Opt<std::string>(); !name.empty()) {
          QelMsgBus::System(name + " has logged in.");
          // The notice holds only a name, so the list is asked for again; the answer comes back
          // through the Request case, which raises OnFriendListChanged.
          game.SendFriendRequest();
        }
        return;
      case QelFriendOpcode::AddRequest:
        // Only a zero status announces an incoming request.
        if (body.Get<uint8_t>() != 0) return;
        if (const auto name = body.Opt<std::string>(); !name.empty()) game.Events.OnFriendAddRequest(name);
        return;
    }
  }
  static void FriendModified(QelGameClient& game, uint8_t sub, QelByteBuffer& body) {
    const auto result = body.Get<uint8_t>();
    QelFriendEntry entry;
    const bool added = sub == QelFriendOpcode::Add;
    // Zero means success. An addition must also bring an entry, so one without room for it changes
    // no list but still reports its result below.
    if (result == 0 && (!added || body.Has(2))) {
      if (added)
        QelFriendState::Current().Upsert(entry = body.Get<QelFriendEntry>());
      else
        QelFriendState::Current().Remove(entry.Name = body.Opt<std::string>());
      game.Events.OnFriendListChanged();
    }
    // Raised for failures too, then with the name of an untouched entry, and after the list event
    // on success.
    game.Events.OnFriendModifyResult(sub, result, entry.Name);
  }

  static void Letter(QelGameClient& game, QelByteBuffer& body) {
    const auto letter = body.Get<QelLetterMessage>();
    // A letter of kind Fail is logged and raises no event.
    if (letter.Kind == QelLetterKind::Fail) return LogWarning("[Letter] unknown sub-opcode");
    game.Events.OnLetter(letter);
  }

  static void Exchange(QelGameClient& game, QelByteBuffer& body) {
    auto& trade = QelExchangeState::Current();
    // Cases that break end in OnExchangeChanged; those that return have left the trade as it was,
    // so listeners are not woken.
    switch (body.Opt<uint8_t>()) {
      case QelExchangeOpcode::Req:
        if (!body.Has(2)) return;
        trade.BeginIncoming(body.Get<int16_t>());
        game.Events.OnExchangeInvite();
        break;
      case QelExchangeOpcode::Agree: Answered(game, trade, body.Opt<uint8_t>() == 1); break;
      case QelExchangeOpcode::Add:
        if (body.Opt<uint8_t>() != 0)
          trade.AcceptPending();
        else if (trade.PendingAdd.TakeUnlessDropped())
          QelMsgBus::System("Could not add item to trade.");
        break;
      case QelExchangeOpcode::OtherAdd: {
        if (!body.Has(kTradeItemSize)) return;
        trade.AddTheirs(ReadTradeItem(body));
        break;
      }
      case QelExchangeOpcode::OtherDecide: trade.MarkTheyDecided(); break;
      case QelExchangeOpcode::Done: TradeDone(trade, body); break;
      case QelExchangeOpcode::Cancel:
        if (!Cancelled(trade)) return;
        break;
      default: return;
    }
    game.Events.OnExchangeChanged();
  }
  // The request may have been withdrawn, and another trade may be under way or about to begin.
  static void Answered(QelGameClient& game, QelExchangeState& trade, bool accepts) {
    using enum QelExchangePhase;
    if (!accepts) return Declined(trade);
    // An acceptance opens the trade from either side of an invitation. One that arrives while
    // already Trading is ignored, and in the remaining phases it is answered with a cancel.
    if (trade.Phase == IncomingInvite || trade.Phase == WaitingReply)
      trade.EnterTrading();
    else if (trade.Phase != Trading)
      game.SendExchangeCancel();  // the partner must not wait in a trade with nobody
  }
  static void Declined(QelExchangeState& trade) {
    // A refusal while still Asking, or one owed to a request that was since replaced, does not
    // concern the current trade. Take uses up the awaited answer, so the next refusal counts
    // again.
    if (trade.Phase == QelExchangePhase::Asking || (trade.Replaced.Awaited() && trade.Replaced.Take())) return;
    // The offered items go back first, because End clears the trade that holds them.
    trade.RestoreMineToPlayer();
    End(trade, "Trade was declined.");
  }
  static bool Cancelled(QelExchangeState& trade) {
    using enum QelExchangePhase;
    // Taken before any early return, so that a cancel sent from here is matched with one answer
    // even when the trade is already gone.
    const bool asked = trade.Ending.Take().has_value();
    if (trade.Phase == None || trade.Phase == Asking) return false;
    // This absorbs the second Cancel of a trade that both sides ended. Without it, that late
    // message would end the new request now waiting for its reply.
    if (trade.Phase == WaitingReply && trade.EndedByBoth.Busy() && trade.EndedByBoth.Take()) return false;
    // A cancel was sent and the trade was still open, so this message may be the partner's own and
    // another may follow. EndedByBoth remembers that for the check above.
    if (asked && trade.Phase == Trading) trade.EndedByBoth.Begin();
    trade.RestoreMineToPlayer();
    End(trade, "Trade cancelled.");
    return true;
  }
  static void End(QelExchangeState& trade, std::string_view why) {
    trade.Clear();
    QelMsgBus::System(why);
  }
  static void TradeDone(QelExchangeState& trade, QelByteBuffer& body) {
    // An answer without a result byte clears the trade without a message and without returning
    // items.
    if (!body.Has(1)) return trade.Clear();
    if (body.Get<uint8_t>() != 1) {
      trade.RestoreMineToPlayer();
      return End(trade, "Trade failed.");
    }
    const auto gold = wire::Nearest<uint32_t>(body.Opt<int32_t>());
    const auto count = body.Opt<uint8_t>();
    std::vector<std::pair<uint8_t, QelItemData>> received;  // read to the end before any of it counts
    // A row is one byte of bag position plus the item, 1 + 37 = 38 bytes at least.
    body.Rows(count, 1 + kTradeItemSize, [&] {
      const auto bagPos = body.Get<uint8_t>();
      received.emplace_back(bagPos, ReadTradeItem(body));
    });
    QelPlayerState::Current().ApplyGold(gold);
    for (const auto& [bagPos, item] : received) QelExchangeState::Receive(bagPos, item);
    // The player's own offer is not restored here, since it now belongs to the partner.
    trade.Clear();
    // Called once gold and items are in place, so listeners see the finished inventory.
    QelPlayerState::Current().Changed();
    QelMsgBus::System("Trade complete.");
  }
};

QelGameClient::Routes QelGameClient::SocialRoutes() {
  static constexpr Route kRoutes[] = {
      {Opcode::Chat, Raise<&QelGameEvents::OnChat>, "[QelGame] Chat parse failed: "},
      {Opcode::ChatSelectTarget, Social::ChatTarget, "[QelGame] ChatTarget parse failed: "},
      {Opcode::FriendInfo, Social::Friends, "[QelGame] FriendProcess parse failed: "},
      {Opcode::Letter, Social::Letter, "[Letter] parse failed: "},
      {Opcode::PerTrade, Social::Exchange, "[QelGame] Exchange parse failed: "},
  };
  return kRoutes;
}

void QelGameClient::SendChat(uint8_t chatType, std::string_view message) {
  // Only the first line is sent: "hi\nthere" becomes "hi", and a message that starts with a line
  // break sends nothing.
  std::string_view line = message.substr(0, message.find_first_of("\n\r")), rest = line;
  for (int bytes = 0; bytes < kMostChatBytes && !rest.empty(); ++bytes) TakeChar(rest);  // each is one byte on the wire
  // What the loop left in rest is cut from the end. With 130 plain letters it takes 128, rest
  // keeps 2, and the line shrinks to 128 without splitting a character.
  line.remove_suffix(rest.size());
  if (!line.empty()) Send(Opcode::Chat, chatType, line);
}

void QelGameClient::SendChatTarget(std::string_view characterName) {
  if (!Blank(characterName)) Send(Opcode::ChatSelectTarget, QelChatTargetOpcode::Whisper, Trim(characterName));
}

// This server keeps no recommendations.
void QelGameClient::SendRecommendUser(std::string_view characterName) {
  if (!Blank(characterName)) LogInfo("[QelGame] SendRecommendUser {} (ZARN: no-op)", Trim(characterName));
}

void QelGameClient::SendFriendRequest() { Send(Opcode::FriendInfo, QelFriendOpcode::Request); }

void QelGameClient::SendFriendReport(std::span<const std::string> names) {
  if (!names.empty()) Send(Opcode::FriendInfo, QelFriendOpcode::Report, ListOf<uint16_t>(names));
}

void QelGameClient::SendFriendRemove(std::string_view name) {
  if (!Blank(name)) Send(Opcode::FriendInfo, QelFriendOpcode::Remove, Trim(name));
}

void QelGameClient::SendFriendAdd(std::string_view name) {
  // Sends AddRequest, not Add: the other player has to agree first. An Add answer from the server
  // is what puts the friend into the list.
  if (!Blank(name)) Send(Opcode::FriendInfo, QelFriendOpcode::AddRequest, Trim(name));
}

void QelGameClient::SendFriendAddAnswer(bool accept) {
  Send(Opcode::FriendInfo, QelFriendOpcode::AddRequestAnswer, accept);
}

void QelGameClient::SendLetterNotification() { Send(Opcode::Letter, Letter::Notification); }
void QelGameClient::SendLetterList(bool account) { Send(Opcode::Letter, Letter::List, account); }
void QelGameClient::SendLetterHistory(bool account) { Send(Opcode::Letter, Letter::History, account); }
void QelGameClient::SendLetterGetItem(uint32_t letterId) { Send(Opcode::Letter, Letter::GetItem, letterId); }
void QelGameClient::SendLetterRead(uint32_t letterId) { Send(Opcode::Letter, Letter::Read, letterId); }

void QelGameClient::SendLetterSend(const std::string& to, const std::string& subject, const std::string& message) {
  Send(Opcode::Letter, Letter::SendNew, to, subject, QelLetterMailType::Normal, message);
}

void QelGameClient::SendLetterDelete(std::span<const uint32_t> ids) {
  // An empty selection sends no packet.
  if (!ids.empty()) Send(Opcode::Letter, Letter::Delete, ListOf<uint8_t>(ids));
}

void QelGameClient::SendExchangeReq(int16_t targetSid) { Send(Opcode::PerTrade, QelExchangeOpcode::Req, targetSid); }
void QelGameClient::SendExchangeAgree(bool accept) { Send(Opcode::PerTrade, QelExchangeOpcode::Agree, accept); }

void QelGameClient::SendExchangeAdd(uint8_t bagPos, uint32_t itemId, uint32_t count) {
  // The wire field is signed. A plain cast would turn 3,000,000,000 into -1,294,967,296.
  const auto wide = wire::Nearest<int32_t>(count);
  Send(Opcode::PerTrade, QelExchangeOpcode::Add, bagPos, itemId, wide);
}

void QelGameClient::SendExchangeDecide() { Send(Opcode::PerTrade, QelExchangeOpcode::Decide); }
void QelGameClient::SendExchangeCancel() {
  // Begun before sending, so that Cancelled can tell an answer to this request from a cancel of
  // the partner's.
  QelExchangeState::Current().Ending.Begin();
  Send(Opcode::PerTrade, QelExchangeOpcode::Cancel);
}
