/*
 * Checks whether a scheduled event counts as starting soon, using a replaced clock so that the
 * result does not depend on when the test runs. Each case moves the clock, replaces the schedule
 * with one row and asks about the next 15 minutes. Titles and the change signal are checked on the
 * same static catalog.
 */
#include "model/events/event_schedule_catalog.h"

#include <doctest/doctest.h>

#include "engine/base/clock.h"

TEST_CASE("when the week's events begin") {
  const int64_t start = Clock::Unix();
  const DateTime noon = Clock::Local(start);
  // Case times are counted from local midnight, found by taking the elapsed seconds of the day
  // from the current Unix time.
  const int64_t midnight = start - (noon.hour * 60 + noon.minute) * 60 - noon.second;
  double now = 0;
  Clock::SetSource({{}, [&] { return now; }});
  const auto today = static_cast<uint8_t>(noon.weekday + 1);
  // Row days run from 1 to 7, with 0 for daily. Larger numbers wrap: on weekday 3 the row says 10
  // and still means today. Weekday 0 needs 14, since 7 already means weekday 6. The window
  // includes both ends, 15 minutes before and 30 seconds after the start.
  struct {
    std::string what;
    QelEventScheduleCatalog::ScheduleEntry row;
    int hour, minute, second;
    bool soon;
  } cases[] = {
      {"in 15 minutes", {1, today, 20, 0}, 19, 45, 0, true},
      {"a second earlier", {1, today, 20, 0}, 19, 44, 59, false},
      {"just begun", {1, today, 20, 0}, 20, 0, 30, true},
      {"half a minute ago", {1, today, 20, 0}, 20, 0, 31, false},
      {"every day", {1, 0, 20, 0}, 19, 50, 0, true},
      {"counted on from 7", {1, static_cast<uint8_t>(noon.weekday + (noon.weekday ? 7 : 14)), 20, 0}, 19, 50, 0, true},
      {"tomorrow", {1, static_cast<uint8_t>(today % 7 + 1), 20, 0}, 19, 50, 0, false},
      {"no such time", {1, today, 24, 75}, 23, 50, 0, true},
  };
  int changes = 0;
  const Token token = QelEventScheduleCatalog::Changed.Listen([&] { ++changes; });
  for (const auto& each : cases) {
    CAPTURE(each.what);
    now = static_cast<double>(midnight + (each.hour * 60 + each.minute) * 60 + each.second);
    QelEventScheduleCatalog::Replace({each.row});
    CHECK(QelEventScheduleCatalog::IsStartingSoon(15) == each.soon);
  }
  CHECK(changes == std::ssize(cases));
  CHECK_FALSE(
      QelEventScheduleCatalog::IsRowSoon({.Type = 1, .Hour = 20, .EveryDay = true}, (noon.weekday + 1) % 7, 9999));
  // A row's own name wins over the title of its type; type 12 falls back to a general word.
  CHECK(QelEventScheduleCatalog::TitleOf({.Type = 19}) == "Mad Class");
  CHECK(QelEventScheduleCatalog::TitleOf({.Type = 12}) == "Event");
  CHECK(QelEventScheduleCatalog::TitleOf({.Type = 19, .Name = "Fair"}) == "Fair");
  QelEventScheduleCatalog::Replace({});
  CHECK(QelEventScheduleCatalog::HasPacket);
  // The source refers to the local variable now, so it must be removed before the test returns.
  Clock::SetSource({});
}
