// RegionSync: reads the three messages by which the server lists everybody of one kind around the player, and asks for
// those who are new.
//
//   RegionSync _region{&QelGameClient::SendReqNpcIn};
//   if (auto listed = _region.Read(body)) KeepOnly(*listed);
//   _region.Ask(unknown);
#pragma once
#include "net/game_client/game_client.h"
#include "net/records/in_flight.h"
#include "net/session/net_session.h"

class RegionSync {
 public:
  using Ids = std::set<int16_t>;
  using Request = void (QelGameClient::*)(std::span<const int16_t>);
  explicit RegionSync(Request request) : _request(request) {}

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

  // Again when no answer comes, for who stands still is told of them only once.
  void Ask(const Ids& units) {
    QelGameClient* client = GameClient(Gate::Connected);
    if (!client || units.empty()) return;
    (client->*_request)(std::vector(units.begin(), units.end()));
    _asked.Begin(units);
  }

  // The server's answer: a count, then as many of the records as the message holds. Returns the count. A record that is
  // cut short throws, after those before it were taken.
  template <class Record>
  uint32_t ReadBatch(QelByteBuffer& body, auto take) {
    _asked.Take();
    const auto count = body.Get<uint32_t>();
    body.Rows(count, 1, [&] { take(body.Get<Record>()); });
    return count;
  }

 private:
  enum : uint8_t { kStart, kIds, kCommit };
  const Request _request;
  Ids _ids;
  InFlight<Ids> _asked{10, [this] { Ask(Ids(*_asked.Peek())); }};
  EndsWith _zone{GameScope::Zone, [this] { _asked.Drop(); }};
};
