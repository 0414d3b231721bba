/*
 * Checks the rules behind the texts at the top of the screen by calling static functions with
 * plain values. Only the notices have state: the remembered needles are shared, so that case
 * clears what is shown first and forgets needles at its end.
 */
#include <doctest/doctest.h>

#include "model/chat/top_notices.h"
#include "ui/core/notice_bar.h"
#include "ui/core/root/gui_map.h"
#include "ui/screens/status/buff_hud.h"
#include "ui/screens/status/drop_list_hud.h"

TEST_CASE("chat that repeats a notice is recognised") {
  QelTopNotices::SetShown({});
  for (const char* notice : {"Harvest fair: ", "Duel", "Hi!"}) QelTopNotices::RememberNeedle(notice);
  // Case, colour tags, control characters and closing colons don't count. A longer notice also
  // fits as the beginning of a line, but Duel must be the whole line, and Hi! is never recognised.
  const std::pair<const char*, bool> lines[] = {
      {"harvest fair at noon", true},
      {"\x01 <color=#FF0000>Harvest fair</color>", true},
      {"DUEL ：: ", true},
      {"Duel me", false},
      {"Hi!", false},
      {"The harvest fair", false},
  };
  for (const auto& [line, repeats] : lines) CHECK_MESSAGE(QelTopNotices::IsRightTopLine(line) == repeats, line);
  for (const char* notice : {"HARVEST FAIR", "Duel"}) QelTopNotices::ForgetNeedle(notice);
  CHECK_FALSE(QelTopNotices::IsRightTopLine("Harvest fair"));
}

TEST_CASE("the first fitting word colours a notice") {
  CHECK(NoticeBar::StripFor("Open PREMIUM", "gm") == NoticeBar::Strip::Cyan);
  CHECK(NoticeBar::StripFor("Open", "a|b") == NoticeBar::Strip::Maroon);
  CHECK(NoticeBar::StripFor("", "Beta") == NoticeBar::Strip::Green);
  CHECK(NoticeBar::StripFor("War", "") == NoticeBar::Strip::Blue);
}

TEST_CASE("times of buffs and chances of drops are rounded for reading") {
  // Times round up, and the unit is chosen before rounding: 59.2 stays in seconds as 60s, while 61
  // becomes 2m. There is no unit above minutes.
  const std::pair<float, const char*> times[] = {{0, "0s"}, {59.2f, "60s"}, {60, "1m"}, {61, "2m"}, {3600, "60m"}};
  for (const auto& [seconds, text] : times) CHECK(QelBuffHud::FormatRemain(seconds) == text);
  // Closing zeros are dropped, so 9.999 reads 10%, and a small chance keeps more decimals than a
  // large one.
  const std::pair<float, const char*> chances[] = {
      {12.345f, "12.3%"}, {9.999f, "10%"}, {5.5f, "5.5%"}, {0.125f, "0.125%"}, {0.005f, "<0.01%"}};
  for (const auto& [percent, text] : chances) CHECK(QelDropListHud::FormatPercent(percent) == text);
}

TEST_CASE("a zone's extent comes from its summary, else from the head of its collision file") {
  // 1.2.3 is not a number, so the length falls back to 512 while the width of 300 still counts.
  const std::string collision = R"({"mapWidth" : 300, "mapLength": 1.2.3})";
  CHECK(GUIMap::ReadWorldSize(R"({"terrainSizeMeters":1024})", collision) == Vec2(1024));
  // A summary size of 8 is refused, and the collision file is asked instead.
  CHECK(GUIMap::ReadWorldSize(R"({"terrainSizeMeters":8})", collision) == Vec2(300, 512));
  // The 500 spaces push both keys out of the part that is read, so both sides fall back to 512.
  CHECK(GUIMap::ReadWorldSize("", std::string(500, ' ') + collision) == Vec2(512));
}
