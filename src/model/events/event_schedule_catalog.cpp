/*
 * Keeps the week's events with the server's day numbers turned into weekdays from 0 for Sunday, on
 * which the soon checks rely, and raises Changed last so that its listeners find the new rows in
 * place.
 */
#include "model/events/event_schedule_catalog.h"

#include "engine/base/clock.h"
#include "kit/code_text.h"

void QelEventScheduleCatalog::Replace(std::vector<ScheduleEntry> rows) {
  for (ScheduleEntry& row : rows) {
    row.EveryDay = row.Day == 0;
    // Days 1 to 7 become 0 to 6. A row for every day keeps 0, which is also Sunday's number, so
    // EveryDay has to be looked at before Day.
    if (!row.EveryDay) row.Day = static_cast<uint8_t>(row.Day <= 7 ? row.Day - 1 : row.Day % 7);
  }
  _rows = std::move(rows);
  HasPacket = true;
  Changed();
}

bool QelEventScheduleCatalog::IsRowSoon(const ScheduleEntry& row, int weekday, int leadMinutes) {
  constexpr int kJustBegunSec = 30;
  const DateTime now = Clock::Local();
  if (weekday != now.weekday || !OnDay(row, weekday)) return false;
  const int start = std::min<int>(row.Hour, 23) * 60 + std::min<int>(row.Minute, 59);
  // With a start at 21:00 and the clock at 20:55:30 this is 5 * 60 - 30 = 270, inside a lead of 5
  // minutes.
  const int seconds = (start - now.hour * 60 - now.minute) * 60 - now.second;
  return seconds >= -kJustBegunSec && seconds <= leadMinutes * 60;
}

bool QelEventScheduleCatalog::IsStartingSoon(int leadMinutes) {
  const int today = Clock::Local().weekday;
  return std::ranges::any_of(_rows, [=](const ScheduleEntry& row) { return IsRowSoon(row, today, leadMinutes); });
}

std::string QelEventScheduleCatalog::TitleOf(const ScheduleEntry& row) {
  static constexpr CodeText kTitles[] = {
      {1, "Event War"},        {2, "Forgotten Temple"},   {3, "Radozoz"},
      {4, "Castle Siege"},     {5, "Border Defense War"}, {6, "Chaos"},
      {7, "Jorvald Mountain"}, {8, "Under the Castle"},   {9, "Death Match"},
      {10, "Radiva Dominion"}, {14, "Stronghold Siege"},  {17, "Dynamic Zone"},
      {19, "Mad Class"},
  };
  return row.Name.empty() ? std::string(TextFor(kTitles, row.Type, "Event")) : row.Name;
}
