/*
 * Measures how long the client needs to hand a batch of decoded messages to the listeners of its
 * events. Field makes the batch once from a fixed seed, and each pass gives a fresh copy of it to
 * Handle, packet by packet. The listeners hang on the same QelGameEvents that the client was built
 * with, and add a field of each message to one sum, which keeps their work from being optimized
 * away.
 */
#include <benchmark/benchmark.h>

#include "benchmarks/limits.h"
#include "engine/base/random.h"
#include "net/game_client/game_client.h"
#include "net/records/npc_info_packet.h"
#include "net/records/own_character_records.h"
#include "net/records/target_hp_packet.h"
#include "net/wire/opcodes.h"
#include "net/wire/packet.h"

namespace {

// A crowded field: mostly steps of wolves, between them strokes and lost hit points.
std::vector<QelPacket> Field(size_t count) {
  engine::Random random(1);
  std::vector<QelPacket> messages;
  while (messages.size() < count) {
    const auto sid = static_cast<int16_t>(random.Below(500));
    // Draws 0 to 3 pick the four rarer kinds, and the other six of ten fall to the default, so
    // about 60% of the batch are steps.
    switch (random.Below(10)) {
      case 0: messages.emplace_back(Opcode::Attack, QelAttackPacket{1, QelAttackResult::Success, sid, 7}); break;
      case 1: messages.emplace_back(Opcode::HpChange, QelHpMpChangePacket{1000, 900, "Wolf", 100}); break;
      case 2:
        messages.emplace_back(Opcode::TargetHp,
                              QelTargetHpMessage{QelTargetHpOpcode::Damage, {sid, true, 500, 400, -100}});
        break;
      case 3: messages.emplace_back(Opcode::Dead, sid); break;
      default: messages.emplace_back(Opcode::NpcMove, QelNpcMovePacket{sid, 1, 2, 3, 4, 1, true, true});
    }
  }
  return messages;
}

// One frame's messages from the queue to the listeners.
void GameMessages(benchmark::State& state) {
  QelGameEvents events;
  QelGameClient client(events);
  int64_t heard = 0;
  // The listeners hold heard by reference. The tokens are declared after it and so destroyed
  // before it, and they stay in scope past the last Handle.
  const std::vector<engine::Token> tokens = [&] {
    std::vector<engine::Token> all;
    all.push_back(events.OnAttack.Listen([&](const QelAttackPacket& attack) { heard += attack.TargetId; }));
    all.push_back(events.OnHpChange.Listen([&](const QelHpMpChangePacket& hp) { heard += hp.Damage; }));
    all.push_back(events.OnTargetHp.Listen([&](const QelTargetHpPacket& hp) { heard += hp.Damage(); }));
    all.push_back(events.OnDead.Listen([&](int16_t sid) { heard += sid; }));
    all.push_back(events.OnNpcMove.Listen([&](const QelNpcMovePacket& move) { heard += move.ServerId; }));
    return all;
  }();
  const auto messages = Field(state.range(0));
  for (auto _ : state) {
    state.PauseTiming();
    auto frame = messages;  // reading moves a body's position
    state.ResumeTiming();
    for (QelPacket& message : frame) client.Handle(message);
  }
  benchmark::DoNotOptimize(heard);
  // Counts single messages, 10,000 an iteration, so the report gives messages per second beside
  // the time of a whole batch.
  state.SetItemsProcessed(state.iterations() * state.range(0));
}

BENCHMARK(GameMessages)->Arg(10000)->Unit(benchmark::kMicrosecond);
const Limits limits{{"GameMessages/10000", 10ms}};

}  // namespace
