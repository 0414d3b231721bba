/*
 * Derives the clocks from one replaceable source of seconds, plus an amount that Skip adds.
 * NextFrame reads the running time once and stores what Game, Delta, RealDelta and Frame return
 * until its next call. Real, TickMs and Unix ask the source at each call instead.
 */
#include "engine/base/clock.h"

#include <ctime>

namespace engine {
namespace {

constexpr double kLongestFrame = 1.0 / 3;

double Seconds(auto time) { return std::chrono::duration<double>(time.time_since_epoch()).count(); }
double DeviceSeconds() { return Seconds(std::chrono::steady_clock::now()); }
double DeviceUnix() { return Seconds(std::chrono::system_clock::now()); }

Clock::Source source{DeviceSeconds, DeviceUnix};
double start = DeviceSeconds();
// Atomic, because other threads read it in Real and TickMs.
std::atomic<double> skipped = 0;

double game, delta, realDelta, frameStart, skippedBefore;
int frame;

DateTime ToDateTime(const std::tm& t) {
  return {t.tm_year + 1900, t.tm_mon + 1, t.tm_mday, t.tm_hour, t.tm_min, t.tm_sec, t.tm_wday};
}

}  // namespace

double Clock::Game() { return game; }
double Clock::Delta() { return delta; }
double Clock::Real() { return source.seconds() - start + skipped; }
double Clock::RealDelta() { return realDelta; }
int Clock::Frame() { return frame; }

// Through 64 bits first: a double too large for 32 bits has no defined direct conversion, while
// the second cast wraps.
std::uint32_t Clock::TickMs() { return std::uint32_t(std::uint64_t((source.seconds() + skipped) * 1000)); }
std::int64_t Clock::Unix() { return std::int64_t(std::floor(source.unix() + skipped)); }

DateTime Clock::Local(std::int64_t unix) {
  const std::time_t time = unix;
  std::tm fields{};
  localtime_r(&time, &fields);
  return ToDateTime(fields);
}

DateTime Clock::Utc(std::int64_t unix) {
  const std::time_t time = unix;
  std::tm fields{};
  gmtime_r(&time, &fields);
  return ToDateTime(fields);
}

// Only the time that wasn't skipped is capped or replaced by the fixed step. After Skip(10) and a
// stall of 2 s, realDelta is 12 and delta 1/3 + 10.
void Clock::NextFrame(double fixedStep) {
  const double jumped = skipped - skippedBefore;
  const double now = Real();
  realDelta = std::max(0.0, now - frameStart);
  delta = (fixedStep > 0 ? fixedStep : std::min(realDelta - jumped, kLongestFrame)) + jumped;
  game += delta;
  frameStart = now;
  skippedBefore += jumped;
  ++frame;
}

void Clock::Skip(double seconds) { skipped += seconds; }

void Clock::SetSource(Source newSource) {
  source.seconds = newSource.seconds ? std::move(newSource.seconds) : DeviceSeconds;
  source.unix = newSource.unix ? std::move(newSource.unix) : DeviceUnix;
  // With frameStart 5, skipped 2 and a new source at 100, start becomes 97, so Real() gives 5
  // again.
  start = source.seconds() - frameStart + skipped;  // the program's own time goes on from this frame
}

}  // namespace engine
