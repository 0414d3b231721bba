// RegionSync: reads the three messages by which the server lists everybody of one kind around the player.
//
//   if (auto listed = _region.Read(body)) KeepOnly(*listed);
#pragma once
#include "net/wire/byte_buffer.h"

class RegionSync {
 public:
  using Ids = std::set<int16_t>;

  // The whole list once the server commits it.
  std::optional<Ids> Read(QelByteBuffer& body) {
    if (!body.Has(1)) return std::nullopt;
    const auto step = body.Get<uint8_t>();
    if (step == kCommit) return std::exchange(_ids, {});
    if (step == kStart) _ids.clear();
    if (step == kIds && body.Has(sizeof(uint32_t)))
      body.Rows(body.Get<uint32_t>(), sizeof(int16_t), [&] { _ids.insert(body.Get<int16_t>()); });
    return std::nullopt;
  }

  // The server's answer to a request for units: a count, then as many of the records as the message holds. Returns the
  // count. A record that is cut short throws, after those before it were taken.
  template <class Record>
  static uint32_t ReadBatch(QelByteBuffer& body, auto take) {
    const auto count = body.Get<uint32_t>();
    body.Rows(count, 1, [&] { take(body.Get<Record>()); });
    return count;
  }

 private:
  enum : uint8_t { kStart, kIds, kCommit };
  Ids _ids;
};
