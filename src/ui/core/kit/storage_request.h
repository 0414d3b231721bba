// StorageRequest: the one move of a warehouse that waits for its answer.
//
//   if (!_move.Busy()) _move.Begin({.from = 3, .to = 7});
//   if (_move.DueForCheck()) AskForContents();      // every frame
//   _move.OnContents();                             // when these come
//   if (auto move = _move.Take()) Apply(*move);     // when the answer does
//
// Answers don't tell which move they mean, so after a plain time-out a late one would be taken for the next move's.
// But the server answers in order: once it has answered a later request, the move's own answer won't come.
#pragma once
#include "kit/timing.h"
#include "net/records/in_flight.h"

template <class Move>
class StorageRequest {
 public:
  static constexpr double kPatienceSeconds = 5;

  bool Busy() const { return _move.Peek() && !_givenUp; }
  const Move* Waiting() const { return Busy() ? _move.Peek() : nullptr; }
  std::optional<Move> Take() { return _move.Take(); }  // also one that was given up, until the next begins

  void Begin(Move move) {
    _move.Forget();
    _move.Begin(std::move(move));
    _givenUp = false;
    _patience.Start(kPatienceSeconds);
    _checks.Reset();
  }
  bool DueForCheck() { return Overdue() && _checks.Due(engine::Clock::Real()); }
  void OnContents() {
    if (Overdue()) _givenUp = true;
  }

 private:
  bool Overdue() const { return Busy() && !_patience.Running(); }

  InFlight<Move> _move;
  bool _givenUp = false;
  Countdown _patience;
  Every _checks{kPatienceSeconds};
};
