// Things that happen by the clock.
//
//   Every _rescan{0.5};
//   if (_rescan.Due(Clock::Game())) Rescan();
//
//   _end.Start(seconds);
//   _label->Set(MinutesSeconds(_end.SecondsLeft()));
#pragma once
#include "engine/base/clock.h"

// True when it is first asked, and then whenever the interval has passed since it was last true.
class Every {
 public:
  constexpr explicit Every(double interval) : _interval(interval) {}
  bool Due(double now) {
    if (now < _next) return false;
    _next = now + _interval;
    return true;
  }
  void Reset() { _next = 0; }  // due at once

 private:
  double _interval;
  double _next = 0;
};

// Whether something that blinks is lit now. It changes once in each period of real seconds.
inline bool Blink(double period = 0.28) { return std::fmod(engine::Clock::Real(), 2 * period) < period; }

// A deadline in real time.
class Countdown {
 public:
  void Start(double seconds) { _end = engine::Clock::Real() + seconds; }
  void Stop() { _end = 0; }
  double Left() const { return std::max(_end - engine::Clock::Real(), 0.0); }
  int64_t SecondsLeft() const { return int64_t(std::ceil(Left())); }
  bool Running() const { return Left() > 0; }

 private:
  double _end = 0;
};

inline std::string MinutesSeconds(int64_t seconds) { return fmt::format("{:02}:{:02}", seconds / 60, seconds % 60); }
inline std::string HoursMinutesSeconds(int64_t seconds) {
  return fmt::format("{:02}:{}", seconds / 3600, MinutesSeconds(seconds % 3600));
}
