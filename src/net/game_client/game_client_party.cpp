/*
 * Turns incoming party and party-board messages into events on game.Events and writes the matching
 * requests. PartyRoutes ties the two opcodes to their readers: Process takes the sub-opcode byte
 * and passes the rest of the body to Take, which chooses how to read it, while Board reads the
 * board's answer as a single record. No party state is kept here; what was read goes straight to
 * the event handlers, and the Send methods only write a packet.
 */
#include "kit/guarded.h"
#include "net/game_client/message_family.h"
#include "net/records/party_records.h"

struct QelGameClient::Party {
  static void Process(QelGameClient& game, QelByteBuffer& body) {
    if (!body.Has(1)) return;
    const auto sub = body.Get<uint8_t>();
    // Damage carries text rather than a binary record, so it bypasses Take and fails under its own
    // message; other failures are reported with their sub-opcode.
    if (sub == QelPartyOpcode::Damage)
      Guarded("[QelGame] PartyHp text parse failed", [&] { RaiseParsed(game.Events.OnPartyHpText, body); });
    else
      Guarded(fmt::format("[QelGame] Party parse failed sub={}", sub), [&] { Take(game.Events, sub, body); });
  }
  static void Take(const QelGameEvents& events, uint8_t sub, QelByteBuffer& body) {
    // A sub-opcode without a case raises no event and leaves the rest of the body unread.
    switch (sub) {
      case QelPartyOpcode::Permit: return RaiseParsed(events.OnPartyPermit, body);
      case QelPartyOpcode::Insert: return Inserted(events, body);
      case QelPartyOpcode::Remove: return events.OnPartyRemove(body.Get<int16_t>());
      case QelPartyOpcode::Delete: return events.OnPartyDelete();
      case QelPartyOpcode::HpChange: return RaiseParsed(events.OnPartyHpChange, body);
      case QelPartyOpcode::LevelChange: return Changed(events.OnPartyLevelChange, body);
      case QelPartyOpcode::ClassChange: return Changed(events.OnPartyClassChange, body);
      case QelPartyOpcode::StatusChange: return RaiseParsed(events.OnPartyStatusChange, body);
      case QelPartyOpcode::List: {
        const auto count = body.Get<uint8_t>();
        // A row needs at least 3 bytes, so Rows is told that size along with the announced count.
        return body.Rows(count, 3, [&] { events.OnPartyInsert(body.Get<QelPartyListedMember>()); });
      }
      case QelPartyOpcode::SymbolChange:
        if (body.Has(6)) {
          const auto [who, clanSymbol, ownSymbol] = body.Get<std::array<int16_t, 3>>();
          events.OnUserSymbols(who, clanSymbol, ownSymbol);
        }
        return;
      case QelPartyOpcode::Promote:
        if (body.Has(2)) events.OnPartyPromote(body.Get<int16_t>());
        return;
      case QelPartyOpcode::AllStatusChange: {
        const auto count = body.Get<uint8_t>();
        // A row is a two-byte id and a one-byte status, which gives the 3.
        return body.Rows(count, 3, [&] {
          const auto who = body.Get<int16_t>();
          events.OnPartyStatusChange({who, body.Get<uint8_t>(), true});
        });
      }
    }
  }
  // A member, or an error code in the place of its id.
  static void Inserted(const QelGameEvents& events, QelByteBuffer& body) {
    // The peek works on a clone, so the body still starts at the id. With -2 there, Get reads the
    // same -2 again as the error code; otherwise QelPartyMemberPacket reads its own id from the
    // start.
    if (body.CloneForPeek().Opt<int16_t>() < 0) return events.OnPartyInsertError(body.Get<int16_t>());
    if (body.Has(3)) events.OnPartyInsert(body.Get<QelPartyMemberPacket>());
  }
  template <class Value>
  static void Changed(const engine::Event<int16_t, Value>& event, QelByteBuffer& body) {
    if (!body.Has(sizeof(int16_t) + sizeof(Value))) return;
    // The id is read into a local first because C++ leaves the evaluation order of call arguments
    // open, and two Gets in one call could swap the fields.
    const auto who = body.Get<int16_t>();
    event(who, body.Get<Value>());
  }

  static void Board(QelGameClient& game, QelByteBuffer& body) {
    if (!body.Has(2)) return;
    const auto board = body.Get<QelPartyBbsList>();
    game.Events.OnPartyBbs(board.Sub, board.Result, board);
  }
};

QelGameClient::Routes QelGameClient::PartyRoutes() {
  // Process has no failure text here because it guards its own parsing and can name the
  // sub-opcode.
  static constexpr Route kRoutes[] = {
      {Opcode::PartyOrForce, Party::Process},
      {Opcode::PartyBbs, Party::Board, "[QelGame] PartyBbs parse failed: "},
  };
  return kRoutes;
}

void QelGameClient::SendPartyInvite(const std::string& name, bool create) {
  // Both requests have the same body; only the sub-opcode tells founding a party from inviting
  // into one.
  Send(Opcode::PartyOrForce, create ? QelPartyOpcode::Create : QelPartyOpcode::Insert, name);
}

void QelGameClient::SendPartyPermit(bool accept) { Send(Opcode::PartyOrForce, QelPartyOpcode::Permit, accept); }
void QelGameClient::SendPartyRemove(int16_t socketId) { Send(Opcode::PartyOrForce, QelPartyOpcode::Remove, socketId); }
void QelGameClient::SendPartyDelete() { Send(Opcode::PartyOrForce, QelPartyOpcode::Delete); }
void QelGameClient::SendPartyPromote(int16_t socketId) {
  Send(Opcode::PartyOrForce, QelPartyOpcode::Promote, socketId);
}

void QelGameClient::SendPartyBbsRegister(const std::string& note) {
  // Board requests put the type before the operation, unlike party requests, where the sub-opcode
  // comes first.
  Send(Opcode::PartyBbs, QelPartyBbsOpcode::TypeSeeking, QelPartyBbsOpcode::Register, note);
}

void QelGameClient::SendPartyBbsDelete() {
  Send(Opcode::PartyBbs, QelPartyBbsOpcode::TypeSeeking, QelPartyBbsOpcode::Delete);
}

void QelGameClient::SendPartyBbsList(uint16_t page, uint8_t typeFilter, uint8_t locationFilter, uint8_t levelFilter) {
  Send(Opcode::PartyBbs, QelPartyBbsOpcode::TypeSeeking, QelPartyBbsOpcode::List, page, typeFilter, locationFilter,
       levelFilter);
}
