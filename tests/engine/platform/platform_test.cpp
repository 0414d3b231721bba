/*
 * Tests the log, worker threads, clocks, random numbers and files, each on its own. Time comes
 * from a variable and files live in a temporary folder, so no case depends on the machine's clock
 * or leaves anything behind. Main::Drain takes the place of the main loop and runs the jobs that
 * were posted.
 */
#include <doctest/doctest.h>

#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "engine/base/random.h"
#include "engine/base/threads.h"
#include "engine/platform/files.h"
#include "support/temp_folder.h"

using namespace engine;

TEST_CASE("The log is heard from every thread, and a listener may log") {
  std::vector<std::string> lines;
  {
    LogListener listener([&](LogLevel level, std::string_view text) {
      lines.push_back(std::string(text) + (level == LogLevel::Warning ? "!" : ""));
      // Logged from inside the listener, this must not call it again, or it would never end. The
      // exception below must not reach the code that logs.
      LogInfo("unheard");
      throw std::runtime_error("a listener's fault is its own");
    });
    // Without arguments the text is no format, so its braces stay.
    LogWarning("as it stands: {}");
    // Joined at once, so `lines` is never used by two threads together.
    std::thread([] { LogInfo("{}+{}", 1, 2); }).join();
  }
  LogInfo("after");
  CHECK(lines == std::vector<std::string>{"as it stands: {}!", "1+2"});
}

TEST_CASE("Workers stop with their owner, posted jobs run on the main thread") {
  std::atomic<bool> ended = false;
  bool onMain = false, later = false;
  {
    Worker worker("QelSocketRecv", [&](std::stop_token stop) {
      Main::Post([] { throw std::runtime_error("logged, the next job still runs"); });
      Main::Post([&] {
        onMain = Main::IsThread();
        // Posted while the jobs are being run, so it waits for the next Drain; a job that posts
        // itself can't keep the main thread busy for ever.
        Main::Post([&] { later = true; });
      });
      std::mutex mutex;
      std::unique_lock lock(mutex);
      // The condition is never true, so only the stop request ends the wait. It comes when the
      // worker goes out of scope, which also waits for the thread, so `ended` is set by the check
      // below.
      std::condition_variable_any().wait(lock, stop, [] { return false; });
      ended = !Main::IsThread();
    });
  }
  CHECK(ended);
  Main::Drain();
  CHECK(onMain);
  CHECK(!later);
  Main::Drain();
  CHECK(later);
}

TEST_CASE("Clocks: a stall is cut for the game, a skip is not") {
  double now = 100;
  Clock::SetSource({[&] { return now; }, [&] { return 1'000'000'000 + now; }});
  Clock::NextFrame();
  const double game = Clock::Game(), real = Clock::Real();
  now += 15;
  Clock::NextFrame();
  // 15 seconds without a frame count as a third of a second for the game, and in full for the real
  // clock.
  CHECK(Clock::Delta() == doctest::Approx(1.0 / 3));
  CHECK(Clock::RealDelta() == doctest::Approx(15));
  Clock::Skip(60);
  // The start plus now = 115, plus the 60 skipped.
  CHECK(Clock::Unix() == 1'000'000'175);
  Clock::NextFrame();
  CHECK(Clock::Game() - game == doctest::Approx(60 + 1.0 / 3));
  CHECK(Clock::Real() - real == doctest::Approx(75));
  // A leap day in a year that 400 divides; weekdays count from Sunday as 0.
  const DateTime date = Clock::Utc(951'827'696);
  CHECK(std::tuple(date.year, date.month, date.day, date.hour, date.weekday) == std::tuple(2000, 2, 29, 12, 2));
  Clock::SetSource({});
}

TEST_CASE("Random numbers keep to their ranges and repeat with their seed") {
  Random random(7), again(7);
  std::array<int, 3> seen{};
  for (int i = 0; i < 3000; ++i) {
    const int value = random.Between(-1, 1);
    REQUIRE(value == again.Between(-1, 1));
    ++seen.at(std::size_t(value + 1));
  }
  // About 1000 of each are expected, so 800 leaves ample room.
  CHECK(std::ranges::min(seen) > 800);
  CHECK(random.Below(0) == 0);
  // The range has 2^32 values, a count that would wrap to 0 in 32 bits.
  CHECK(random.Between(std::numeric_limits<int>::min(), std::numeric_limits<int>::max()) != 0);
}

TEST_CASE("Files") {
  TempFolder folder;
  const std::string file = folder / "a/b.TXT";
  CHECK(!Files::Read(file));
  CHECK_THROWS_WITH_AS(Files::Append(file, "x"), (file + ": No such file or directory").c_str(), FileError);
  Files::MakeFolderFor(file);
  Files::Write(file, "abc");
  CHECK(Files::Sha256(file) == "ba7816bf8f01cfea414140de5dae2223b00361a396177a9cb410ff61f20015ad");
  Files::Append(file, "\nd");
  CHECK(Files::Read(file) == "abc\nd");
  CHECK(Files::Size(file) == 5);
  Files::Write(folder / "new.txt", "new");
  // Replaces the file that is already there.
  Files::Move(folder / "new.txt", file);
  CHECK(Files::Read(file) == "new");
  // Finds "b.TXT" in the folder below, so the search goes down and ignores the case of the ending.
  CHECK(Files::List(folder / "", ".txt") == std::vector{file});
  Files::Delete(file);
  // Deleting what is already gone is no error.
  Files::Delete(file);
  CHECK(!Files::Exists(file));
  CHECK(Files::Size(file) == 0);
  CHECK(!Files::Read(folder / "a"));
  CHECK(Files::Inside("packs", "gamedata_ui") == "packs/gamedata_ui");
  // Backslashes count as separators too, and "a/.." is refused though it only leads back to the
  // folder itself.
  for (std::string_view bad : {"../x", "a\\..\\..\\x", "/etc/passwd", "", "a/.."}) CHECK(!Files::Inside("packs", bad));
}
