// The program's clocks. Seconds are doubles that count from the program's start.
#pragma once

namespace engine {

struct DateTime {
  int year = 1970, month = 1, day = 1;  // month and day from 1
  int hour = 0, minute = 0, second = 0;
  int weekday = 4;  // 0 = Sunday
};

namespace Clock {

// Stands still within a frame. No frame adds more than 1/3 s, so a long stall throws nobody across the map.
double Game();
double Delta();      // what this frame added to Game()
double Real();       // measured at the call, from any thread
double RealDelta();  // from the last frame to this one, however long it took
int Frame();         // the number of this frame

std::uint32_t TickMs();  // milliseconds since the system started, from any thread; starts again at 0 after 49 days
std::int64_t Unix();     // seconds since 1970
DateTime Local(std::int64_t unix = Unix());
DateTime Utc(std::int64_t unix = Unix());

// The loop calls it once, first thing in a frame. Above 0, Game() moves by exactly this step.
void NextFrame(double fixedStep = 0);

/// For scripts and tests: all clocks jump ahead, Game() with the next frame and by the whole amount.
void Skip(double seconds);

/// For tests: takes the place of the device's clocks, before other threads ask for the time. An empty source brings
/// them back.
struct Source {
  std::function<double()> seconds;  // any start
  std::function<double()> unix;     // seconds since 1970
};
void SetSource(Source source);

}  // namespace Clock
}  // namespace engine
