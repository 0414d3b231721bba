/*
 * Carries an event between the wire, where monsters and rewards are counted lists of rows, and the
 * record, which keeps a fixed array of Most places for each column.
 */
#include "net/records/cr_event_data.h"

namespace {

struct Monster {
  uint16_t proto = 0, need = 0;
  // Stored in two bytes but sent in four, so a row takes 8.
  void Fields(QelRecordIo& io) { io.As<uint32_t>(proto, need); }
};

struct Reward {
  uint32_t item = 0, count = 0, exp = 0;
  uint8_t rate = 0;
  void Fields(QelRecordIo& io) {
    io(item);
    io.As<int32_t>(count);
    // With these two bytes a row is 4 + 4 + 2 + 4 + 2 = 16.
    io.Skip(2);
    io(exp);
    io.As<uint16_t>(rate);
  }
};

}  // namespace

void QelCrEventData::Fields(QelRecordIo& io) {
  io(Name, ZoneId, Nation);
  io.Skip(2);
  io.As<uint16_t>(RemainSeconds);
  io(Completed, Limit);
  io.Skip(1);

  std::vector<Monster> monsters(Most);
  std::vector<Reward> rewards(Most);
  // Fills the rows first, so that writing sends the arrays' values.
  for (size_t i = 0; i < Most; ++i) {
    monsters[i] = {Protos[i], Needs[i]};
    rewards[i] = {RewardIds[i], RewardCounts[i], RewardExp[i], RewardRates[i]};
  }
  io.List<uint8_t>(monsters, 8);
  io.List<uint8_t>(rewards, 16);
  // A list read may be shorter or longer; the loop below needs exactly Most rows, and missing ones
  // become zeros.
  monsters.resize(Most);
  rewards.resize(Most);
  for (size_t i = 0; i < Most; ++i) {
    Protos[i] = monsters[i].proto;
    Needs[i] = monsters[i].need;
    RewardIds[i] = rewards[i].item;
    RewardCounts[i] = rewards[i].count;
    RewardExp[i] = rewards[i].exp;
    RewardRates[i] = rewards[i].rate;
  }
}
