/*
 * Handles server messages about timed events: temple sign-up and counts, the monster stone, the
 * event schedule, war scores and the collection race. Event, Battle and Race read a sub-opcode and
 * pass the rest to a second function inside Guarded. What later code needs is kept on the client
 * before listeners are told: the sign-up stores the event id that SendTempleJoin and
 * SendTempleDisband send back, and the race data stays until its end message. WarScore shares the
 * LastTemple counts with the temple messages.
 */
#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "kit/engine.h"
#include "kit/guarded.h"
#include "model/events/event_schedule_catalog.h"
#include "net/game_client/message_family.h"
#include "net/records/ingress_state.h"
#include "net/wire/zarn_codec.h"

namespace {

constexpr uint8_t kMonsterStone = 6, kTemple = 7;
// These are for sending only. In a received temple message the same numbers mean something else: 2
// is joined and 4 is refused.
constexpr uint8_t kTempleJoin = 2, kTempleDisband = 4;

std::string Dump(Opcode opcode, const QelByteBuffer& body) {
  return QelZarnCodec::ToHex(static_cast<uint8_t>(opcode), body.Bytes(), 96);
}

}  // namespace

struct QelGameClient::WorldEvents {
  // The sub-opcode is read outside Guarded so that the text for a failed parse can name it.
  static void Event(QelGameClient& game, QelByteBuffer& body) {
    if (!body.Has(1)) return;
    const auto sub = body.Get<uint8_t>();
    Guarded(fmt::format("[QelGame] EVENT parse failed sub={}", sub), [&] { Take(game, sub, body); });
  }
  // Subs 1 and 3 both report counts as kind 4, and sub 4 reports them as kind 100. A sub without a
  // case is dropped without a log line.
  static void Take(QelGameClient& game, uint8_t sub, QelByteBuffer& body) {
    constexpr uint16_t kMonument = 4, kScore = 100;
    switch (sub) {
      case 1: {
        body.Skip(1);
        const auto by = body.Get<std::string>();
        const auto [rizad, varevad] = body.Get<std::array<uint32_t, 2>>();
        body.Skip(1);
        LogInfo("[Event] BDW monument by '{}' rizad={} vuzi={} remain={}", by, rizad, varevad, body.Get<uint32_t>());
        return Counts(game, kMonument, rizad, varevad);
      }
      case 2: return LogInfo("[Event] Radozoz sub={}", body.Opt<uint8_t>());
      case 3:
      case 4: {
        const auto [rizad, varevad] = body.Get<std::array<uint32_t, 2>>();
        return Counts(game, sub == 3 ? kMonument : kScore, rizad, varevad);
      }
      case 5:
        if (body.Has(8)) body.Skip(8);
        return;
      case kMonsterStone: {
        const auto result = body.Get<uint8_t>();
        LogInfo("[Temple] MonsterStone result={}", result);
        if (result != 1) game.Events.OnMonsterStoneFail(result);
        return;
      }
      case kTemple: return Temple(game, body);
      case 10:
        // The timer is optional: one skipped byte and a uint32_t, 1 + 4 = 5. With or without it
        // OnTempleFinish is raised, after the timer if there is one.
        if (body.Has(5)) {
          body.Skip(1);
          game.Events.OnMonsterStoneTimer(wire::Nearest<uint16_t>(body.Get<uint32_t>()));
        }
        return game.Events.OnTempleFinish();
      case 34:
      case 35:
      case 49:
      case 50: return LogInfo("[Event] sub={} undocumented body {}", sub, Dump(Opcode::Event, body));
      case 59: return Schedule(game, body);
    }
  }
  static void Counts(QelGameClient& game, uint16_t kind, uint32_t rizad, uint32_t varevad) {
    game.LastTempleRizad = wire::Nearest<uint16_t>(rizad);
    game.LastTempleVarevad = wire::Nearest<uint16_t>(varevad);
    game.Events.OnTempleCounter(kind, game.LastTempleRizad, game.LastTempleVarevad);
  }
  // Kinds 2 and 3 store the counts, then raise the join result and the counter; kind 5 raises the
  // counter alone. The result code is 1 for joined and refused alike, so a listener must go by the
  // bool.
  static void Temple(QelGameClient& game, QelByteBuffer& body) {
    enum : uint8_t { kOpen = 1, kJoined = 2, kJoinedToo = 3, kRefused = 4, kCounts = 5, kOver = 6 };
    const auto event = body.Get<uint8_t>(), kind = body.Get<uint8_t>();
    switch (kind) {
      case kOpen: return SignupOpen(game, event, body);
      case kJoined:
      case kJoinedToo:
      case kCounts:
        game.LastTempleRizad = body.Opt<uint16_t>();
        game.LastTempleVarevad = body.Opt<uint16_t>();
        if (kind != kCounts) game.Events.OnTempleJoinResult(true, 1, event);
        return game.Events.OnTempleCounter(event, game.LastTempleRizad, game.LastTempleVarevad);
      case kRefused: return game.Events.OnTempleJoinResult(false, 1, event);
      // Only the remaining time is cleared; the stored event id stays, so SendTempleDisband still
      // names this event.
      case kOver: game.LastTempleRemain = 0; return game.Events.OnTempleEvent(event, 0);
    }
  }
  static void SignupOpen(QelGameClient& game, uint8_t event, QelByteBuffer& body) {
    constexpr size_t kSkipped = 2 * 10, kSkippedSize = 16;
    const auto seconds = body.Get<uint16_t>();
    // The name is taken off the body inside this log call. Without it the skip of 20 * 16 = 320
    // bytes below would start at the name.
    LogInfo("[Temple] Event={} '{}' signupRemain={}s", event, body.Get<std::string>(), seconds);
    body.Rows(kSkipped, kSkippedSize, [&] { body.Skip(kSkippedSize); });
    game.LastTempleEventId = event;
    game.LastTempleRemain = seconds;
    // The seconds count from this moment, so the time is stored with them. The counts of an
    // earlier event are reset.
    game.LastTempleAtTime = Clock::Real();
    game.LastTempleRizad = game.LastTempleVarevad = 0;
    game.Events.OnTempleEvent(event, seconds);
  }
  static void Schedule(QelGameClient& game, QelByteBuffer& body) {
    std::vector<QelEventScheduleCatalog::ScheduleEntry> rows;
    std::vector<std::string> lines;
    const auto count = body.Get<uint8_t>();
    body.Rows(count, 6, [&] {
      auto& row = rows.emplace_back();
      body.Fields(row.Type, row.Day, row.Hour, row.Minute, row.Name, row.Desc);
      lines.push_back(
          fmt::format("{} (type {}) day {} {:02}:{:02}", row.Name, row.Type, row.Day, row.Hour, row.Minute));
    });
    // The size is logged before the move empties the vector. The catalog is replaced before the
    // event, so a listener already finds the new schedule there; a count of 0 replaces it with an
    // empty one.
    LogInfo("[Event] Schedule rows={}", rows.size());
    QelEventScheduleCatalog::Replace(std::move(rows));
    game.Events.OnEventSchedule(lines);
  }

  static void Battle(QelGameClient& game, QelByteBuffer& body) {
    if (!body.Has(1)) return;
    const auto op = body.Get<uint8_t>();
    Guarded(fmt::format("[QelGame] BATTLE_EVENT parse failed op={}", op), [&] { TakeBattle(game, op, body); });
  }
  static void TakeBattle(QelGameClient& game, uint8_t op, QelByteBuffer& body) {
    constexpr uint8_t kFlag = 13, kScore = 18;
    if (op == kScore) return WarScore(game, body);
    if (op == kFlag) return game.Events.OnBattleEventFlag(body.Opt<bool>());
    LogInfo("[BattleEvent] op={} undocumented body {}", op, Dump(Opcode::BattleEvent, body));
  }
  static void WarScore(QelGameClient& game, QelByteBuffer& body) {
    // 1 + 2 + 2 + 4 + 1 = 10 bytes. Kinds other than 2 are read but change nothing.
    if (!body.Has(10)) return;
    const auto kind = body.Get<uint8_t>();
    const auto rizad = body.Get<uint16_t>(), varevad = body.Get<uint16_t>();
    const auto seconds = body.Get<uint32_t>();
    const auto last = body.Get<uint8_t>();
    if (kind != 2) return;
    auto& state = QelIngressState::Current();
    state.WarRizadScore = game.LastTempleRizad = rizad;
    state.WarVarevadScore = game.LastTempleVarevad = varevad;
    state.WarScoreRemain = seconds;
    state.WarScoreTime.Start(seconds);
    state.WarScoreOpen = true;
    game.Events.OnBattleEventScore(rizad, varevad, seconds, last);
  }
  static void Radozoz(QelGameClient& game, QelByteBuffer& body) {
    constexpr uint8_t kStone = 5;
    if (!body.Has(3)) return;
    const auto type = body.Get<uint8_t>();
    const auto seconds = body.Get<uint16_t>();
    QelIngressState::Current().ApplyRadozoz(type, seconds);
    if (type == kStone) game.Events.OnMonsterStoneTimer(seconds);
    LogInfo("[Radozoz] type={} time={}s", type, seconds);
  }

  static void Race(QelGameClient& game, QelByteBuffer& body) {
    if (!body.Has(1)) return;
    const auto sub = body.Get<uint8_t>();
    Guarded(fmt::format("[QelGame] CollectionRace parse failed sub={}", sub), [&] { TakeRace(game, sub, body); });
  }
  static void TakeRace(QelGameClient& game, uint8_t sub, QelByteBuffer& body) {
    enum : uint8_t { kData = 1, kKills, kCompleted, kEnd };
    auto& race = game.LastCrEvent;
    switch (sub) {
      case kData:
        race = body.Get<QelCrEventData>();
        game.LastCrTime.Start(race->RemainSeconds);
        return game.Events.OnCrEvent(*race);
      // The counts are read and raised even if no race is known, but stored only if there is one.
      // kCompleted differs: it needs the race for its limit and raises nothing without it.
      case kKills: {
        std::array<uint16_t, QelCrEventData::Most> kills{};
        for (uint16_t& count : kills) count = wire::Nearest<uint16_t>(body.Opt<uint32_t>());
        if (race) race->MyKills = kills;
        if (body.Has(2)) {
          const auto completed = body.Get<uint16_t>();
          if (race) race->Completed = completed;
        }
        return game.Events.OnCrKill(0, kills);
      }
      case kCompleted: {
        const auto completed = body.Get<uint16_t>();
        if (!race) return;
        race->Completed = completed;
        return game.Events.OnCrCounter(completed, race->Limit);
      }
      // The event comes before the reset, so listeners can still read the race that ends.
      case kEnd: game.Events.OnCrEnd(false); return race.reset();
    }
  }
};

QelGameClient::Routes QelGameClient::WorldEventRoutes() {
  static constexpr Route kRoutes[] = {
      {Opcode::Event, WorldEvents::Event},
      {Opcode::BattleEvent, WorldEvents::Battle},
      {Opcode::Radozoz, WorldEvents::Radozoz},
      {Opcode::CollectionRace, WorldEvents::Race},
  };
  return kRoutes;
}

// The id comes from the last sign-up message, so one must have arrived for the request to name a
// real event. It is narrowed to one byte, the width in which Temple reads it.
void QelGameClient::SendTempleJoin() {
  Send(Opcode::Event, kTemple, kTempleJoin, wire::Nearest<uint8_t>(LastTempleEventId));
}
void QelGameClient::SendTempleDisband() {
  Send(Opcode::Event, kTemple, kTempleDisband, wire::Nearest<uint8_t>(LastTempleEventId));
}

void QelGameClient::SendMonsterStone(uint32_t itemId) {
  Send(Opcode::Event, kMonsterStone, itemId, true);
  LogInfo("[QelGame] SendMonsterStone item={}", itemId);
}
