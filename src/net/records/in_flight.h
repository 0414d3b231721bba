// One request that waits for its answer, with what is needed to apply that.
//
//   if (_purchase.Busy()) return;                            // a second tap sends nothing
//   _purchase.Begin({.from = 3, .to = 7});
//   if (auto purchase = _purchase.Take()) Apply(*purchase);  // in the answer's handler
//   _purchase.Drop();                                        // the window is closed: the answer means nothing to it
//
// After ten seconds without an answer the player is told so and may ask again. The line may only have stalled, and the
// server has done both then: the first answer still finds the first request.
//
// The server answers in order, so the answer to a dropped request, or to one that another has replaced, isn't taken for
// the next one's. For that each answer has to come here: a window hears of its answers also while it is closed. Some
// requests are never answered. One that was dropped or given up makes room for the next when a later ping has been
// answered, after a second at least. All requests end with the connection.
#pragma once
#include "engine/base/clock.h"
#include "net/records/game_scope.h"

// Raised once a frame, when all messages have been handled, with the seconds that requests have waited meanwhile.
inline Event<double> OnRequestsWait;
// When the last ping that the server has answered was sent, by Clock::Real().
inline double LastAnsweredPing = 0;
// Whether the answer to a request that was sent then may still come. Once that is given up, its seconds are below 0.
bool AnswerMayCome(double sentAt, double secondsLeft);
void TellUnanswered(std::string_view line = "The server has not answered. Please try again.");

template <class Request = std::monostate>
class InFlight {
 public:
  InFlight() = default;
  InFlight(double patienceSeconds, std::string_view unanswered)
      : InFlight(patienceSeconds, [unanswered] { TellUnanswered(unanswered); }) {}
  // Where the game itself has to go on, this is called then. It may ask again.
  InFlight(double patienceSeconds, std::function<void()> unanswered)
      : _patienceSeconds(patienceSeconds), _unanswered(std::move(unanswered)) {}
  InFlight(const InFlight&) = delete;
  InFlight& operator=(const InFlight&) = delete;

  const Request* Peek() const { return _sent.empty() || _sent.back().dropped ? nullptr : &_sent.back().request; }
  bool Busy() const { return Peek() && _sent.back().secondsLeft > 0; }
  // The player has been told to try again, but the server may have done already what he asked for.
  bool InDoubt() const {
    return std::ranges::any_of(
        _sent, [](const Sent& sent) { return !sent.dropped && sent.secondsLeft <= 0 && sent.MayBeAnswered(); });
  }
  bool Awaited() const { return Busy() || InDoubt(); }

  void Begin(Request request = {}) {
    if (Busy()) _sent.back().dropped = true;
    BeginAnother(std::move(request));
  }
  // For requests that are all wanted, however many wait.
  void BeginAnother(Request request) {
    _sent.push_back({.request = std::move(request), .secondsLeft = _patienceSeconds});
    _clock = OnRequestsWait.Listen([this](double seconds) { Wait(seconds); });
  }
  std::optional<Request> Take() {
    ForgetUnanswered();
    return TakeUpTo(_sent.begin());
  }
  // For an answer that tells what it answers.
  std::optional<Request> Take(const Request& answered) {
    ForgetUnanswered();
    return TakeUpTo(std::ranges::find(_sent, answered, &Sent::request));
  }
  // For a window that the server also opens unasked: false when this answers a request that was dropped.
  bool TakeUnlessDropped() {
    ForgetUnanswered();
    return _sent.empty() || Take();
  }

  void Drop() {
    for (Sent& sent : _sent) sent.dropped = true;
  }
  void Forget() { _sent.clear(); }  // no answer will come

 private:
  struct Sent {
    Request request;
    double secondsLeft = 0;
    double at = Clock::Real();
    bool dropped = false;

    bool MayBeAnswered() const { return (!dropped && secondsLeft > 0) || AnswerMayCome(at, secondsLeft); }
  };

  std::optional<Request> TakeUpTo(std::deque<Sent>::iterator answered) {
    if (answered == _sent.end()) return std::nullopt;
    Sent sent = std::move(*answered);
    _sent.erase(_sent.begin(), answered + 1);
    return sent.dropped ? std::nullopt : std::optional(std::move(sent.request));
  }

  // But a late answer may still find the last one.
  void ForgetUnanswered() {
    while (!_sent.empty() && !_sent.front().MayBeAnswered() && (_sent.size() > 1 || _sent.front().dropped))
      _sent.pop_front();
  }

  void Wait(double seconds) {
    const bool waited = Busy();
    for (Sent& sent : _sent) sent.secondsLeft -= seconds;
    ForgetUnanswered();
    if (_sent.empty()) _clock.Reset();
    if (waited && !Busy()) _unanswered();  // which may ask again
  }

  const double _patienceSeconds = 10;
  const std::function<void()> _unanswered = [] { TellUnanswered(); };
  std::deque<Sent> _sent;  // the oldest first
  engine::Token _clock;
  EndsWith _connection{GameScope::Connection, [this] { Forget(); }};
};
