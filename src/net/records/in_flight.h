// One request that waits for its answer, with what is needed to apply that. It ends with the connection, so that an
// answer that was lost doesn't block its window for the rest of the run.
//
//   if (_move.Busy()) return;
//   _move.Begin({.from = 3, .to = 7});
//   if (auto move = _move.Take()) Apply(*move);      // in the answer's handler
#pragma once
#include "net/records/game_scope.h"

template <class Request>
class InFlight {
 public:
  InFlight() = default;
  InFlight(const InFlight&) = delete;
  InFlight& operator=(const InFlight&) = delete;

  bool Busy() const { return _request.has_value(); }
  const std::optional<Request>& Peek() const { return _request; }
  void Begin(Request request) { _request = std::move(request); }
  std::optional<Request> Take() { return std::exchange(_request, std::nullopt); }

 private:
  std::optional<Request> _request;
  EndsWith _connection{GameScope::Connection, [this] { _request.reset(); }};
};
