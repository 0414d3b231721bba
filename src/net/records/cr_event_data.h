#pragma once
#include "net/wire/byte_buffer.h"

// A collection race: what to hunt, and what it earns.
struct QelCrEventData {
  static constexpr size_t Most = 5;  // monsters and rewards that are kept

  std::array<uint16_t, Most> Protos{}, Needs{};  // what, and how many
  std::array<uint16_t, Most> MyKills{};          // don't travel
  std::array<uint32_t, Most> RewardIds{}, RewardCounts{}, RewardExp{};
  std::array<uint8_t, Most> RewardRates{};
  uint32_t RemainSeconds = 0;
  uint16_t Completed = 0, Limit = 0;
  uint8_t Nation = 0, ZoneId = 0;
  std::string Name;
  bool LoginSync = false;

  void Fields(QelRecordIo& io);
};
