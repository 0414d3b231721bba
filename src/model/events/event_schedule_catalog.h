// The week's events, as the game server last listed them. All times are those of the device's clock.
#pragma once
#include "engine/scene/event.h"
#include "kit/engine.h"

class QelEventScheduleCatalog {
 public:
  struct ScheduleEntry {
    uint8_t Type = 0;
    uint8_t Day = 0;  // the server's: 0 for every day, 1 for Sunday. In the catalog 0 is Sunday
    uint8_t Hour = 0, Minute = 0;
    std::string Name, Desc;
    bool EveryDay = false;
  };

  static const std::vector<ScheduleEntry>& Live() { return _rows; }
  static inline bool HasPacket = false;  // the server has sent a list, maybe an empty one
  static inline Event<> Changed;

  static void Replace(std::vector<ScheduleEntry> rows);  // as the server counts the days

  static bool OnDay(const ScheduleEntry& row, int weekday) { return row.EveryDay || row.Day == weekday; }
  static bool IsRowSoon(const ScheduleEntry& row, int weekday, int leadMinutes);  // only today's can be
  static bool IsStartingSoon(int leadMinutes);
  static std::string TitleOf(const ScheduleEntry& row);

 private:
  static inline std::vector<ScheduleEntry> _rows;
};
