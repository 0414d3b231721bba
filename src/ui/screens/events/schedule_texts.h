// What both windows of the week's events write, and how an event that is about to start draws the eye.
#pragma once
#include "engine/base/clock.h"
#include "engine/base/math.h"
#include "model/events/event_schedule_catalog.h"
#include "ui/core/kit/look.h"

namespace ScheduleTexts {

using Row = QelEventScheduleCatalog::ScheduleEntry;

inline constexpr int kSoonMinutes = 15;
inline constexpr int kWeek = 7;

inline constexpr Look kDayBefore{.sprite = "left56_normal", .pressed = "left56_down"};
inline constexpr Look kDayAfter{.sprite = "right56_normal", .pressed = "right56_down"};

// Days count from 0 for Sunday to 6 for Saturday. Any other number gives Sunday instead of reading
// outside the array.
inline std::string_view DayName(int weekday) {
  constexpr std::string_view kNames[kWeek] = {"Sunday",   "Monday", "Tuesday", "Wednesday",
                                              "Thursday", "Friday", "Saturday"};
  return kNames[weekday >= 0 && weekday < kWeek ? weekday : 0];
}

inline std::string StartTime(const Row& row) { return fmt::format("{:02}:{:02}", row.Hour, row.Minute); }

// Tells a day without events from a schedule that hasn't come from the server yet.
inline std::string_view EmptyDay() {
  return QelEventScheduleCatalog::HasPacket ? "No events this day" : "Schedule has not arrived";
}

// Swings between 0.45 and 1. The absolute value makes it repeat every pi / 4 seconds, about 0.79.
inline float Pulse() { return 0.45f + 0.55f * float(std::abs(std::sin(4 * Clock::Real()))); }

// The colour never gets all the way back to base, as the part of target is at least 0.45. The
// alpha stays that of base.
inline Color Pulsed(Color base, Color target) {
  const float part = Pulse();
  return {std::lerp(base.r, target.r, part), std::lerp(base.g, target.g, part), std::lerp(base.b, target.b, part),
          base.a};
}

}  // namespace ScheduleTexts
