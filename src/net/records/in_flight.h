// One request that waits for its answer, with what is needed to apply that.
//
//   if (_purchase.Busy()) return;                            // a second tap sends nothing
//   _purchase.Begin({.from = 3, .to = 7});
//   if (auto purchase = _purchase.Take()) Apply(*purchase);  // in the answer's handler
//   _purchase.Drop();                                        // the window is closed: the answer means nothing to it
//
// The server answers in order, so the answer to a dropped request, or to one that another has replaced, isn't taken for
// the next one's. For that each answer has to come here: a window hears of its answers also while it is closed. Some
// requests are never answered. A dropped one is forgotten when a later ping has been answered, after a second at least.
// All requests end with the connection. After ten seconds without an answer the player is told so and may ask again;
// the answer still finds the request until then.
#pragma once
#include "engine/base/clock.h"
#include "net/records/game_scope.h"

// Raised once a frame, when all messages have been handled, with the seconds that requests have waited meanwhile.
inline Event<double> OnRequestsWait;
// When the last ping that the server has answered was sent, by Clock::Real().
inline double LastAnsweredPing = 0;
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

  void Begin(Request request = {}) {
    Drop();
    _sent.push_back({.request = std::move(request), .secondsLeft = _patienceSeconds});
    _clock = OnRequestsWait.Listen([this](double seconds) { Wait(seconds); });
  }
  std::optional<Request> Take() {
    if (_sent.empty()) return std::nullopt;
    Sent oldest = std::move(_sent.front());
    _sent.pop_front();
    return oldest.dropped ? std::nullopt : std::optional(std::move(oldest.request));
  }
  // For an answer that tells what it answers.
  std::optional<Request> Take(const Request& answered) {
    const auto sent = std::ranges::find(_sent, answered, &Sent::request);
    if (sent == _sent.end()) return std::nullopt;
    _sent.erase(_sent.begin(), sent);
    return Take();
  }
  // For a window that the server also opens unasked: false when this answers a request that was dropped.
  bool TakeUnlessDropped() { return _sent.empty() || Take(); }

  void Drop() {
    if (Busy())
      _sent.back().dropped = true;
    else if (Peek())
      _sent.pop_back();
  }
  void Forget() { _sent.clear(); }  // no answer will come

 private:
  struct Sent {
    Request request;
    double secondsLeft = 0;
    double at = Clock::Real();
    bool dropped = false;

    // A server may answer pings at once, and need a moment for its other work.
    bool MayBeAnswered() const {
      constexpr double kLeastSeconds = 1;
      return secondsLeft > 0 && (LastAnsweredPing <= at || Clock::Real() - at < kLeastSeconds);
    }
  };

  void Wait(double seconds) {
    const bool waited = Busy();
    for (Sent& sent : _sent) sent.secondsLeft -= seconds;
    std::erase_if(_sent, [](const Sent& sent) { return sent.dropped && !sent.MayBeAnswered(); });
    if (std::ranges::none_of(_sent, [](const Sent& sent) { return sent.secondsLeft > 0; })) _clock.Reset();
    if (waited && !Busy()) _unanswered();  // which may ask again
  }

  const double _patienceSeconds = 10;
  const std::function<void()> _unanswered = [] { TellUnanswered(); };
  std::deque<Sent> _sent;  // the oldest first; only the last may still be wanted
  engine::Token _clock;
  EndsWith _connection{GameScope::Connection, [this] { Forget(); }};
};
