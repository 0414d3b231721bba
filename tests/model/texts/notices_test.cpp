/*
 * Checks how a notice's number turns into text, colour and place on screen. GameTables puts a few
 * NOTICE rows in place of the real table while it lives, and static functions then read them. One
 * test fills placeholders, the other resolves colours from the server's value, the row or built-in
 * choices.
 */
#include <doctest/doctest.h>

#include "model/items/item_database.h"
#include "model/texts/notice_colors.h"
#include "model/texts/notice_table.h"
#include "support/game_tables.h"

TEST_CASE("notices in the words of the tables") {
  const GameTables tables(
      {{"NOTICE", R"([{"NoticeID":5,"Text":"{} killed {}"},{"NoticeID":6,"Text":""},{"NoticeID":7,"Text":"{ {}"}])"}},
      {});
  // Surplus arguments are dropped, and a missing one shows as its index: "{} killed {}" with just
  // "Ada" gives "Ada killed {1}". An empty row (6) and an absent one (8) both fall back to
  // "[Notice #id]" plus the arguments.
  struct {
    int32_t id;
    std::vector<std::string> args;
    std::string text;
  } cases[] = {
      {5, {"Ada", "Bo", "more"}, "Ada killed Bo"}, {5, {"Ada"}, "Ada killed {1}"}, {7, {"Ada"}, "{ Ada"},
      {6, {"Ada", "Bo"}, "[Notice #6] Ada Bo"},    {8, {}, "[Notice #8]"},
  };
  for (const auto& each : cases) CHECK(QelNoticeTable::Format(each.id, each.args) == each.text);
  CHECK(QelNoticeTable::IsChatSuppressed("+5% Rank BONUS"));
  CHECK_FALSE(QelNoticeTable::IsAreaBonus("+5% Rank BONUS"));
}

TEST_CASE("colours and ways of notices") {
  // Row 30558 sets blue alone and must give 0x0000FF, so absent channels count as 0. Row 9 sets no
  // channel and gets yellow.
  const GameTables tables({{"NOTICE", R"([{"NoticeID":30558,"Text":"x","ColorB":255},{"NoticeID":9,"Text":"x"}])"}},
                          {QelItemDatabase::Invalidate});
  // A serverColor of 0 means that none was sent: 30555 is then white, but takes 0x00FF00 when
  // given. 44051 and 44052 mark the edge of the rich notices.
  struct {
    int32_t id;
    uint32_t serverColor, color;
    uint8_t chatType;
    bool top = false, rich = false;
  } cases[] = {
      {6523, 0, 0xFF0000, 0},
      {15703, 0, 0x9B9BFF, 0},
      {5030, 0, 0xFFFF00, 0},
      {30558, 0, 0x0000FF, 0},
      {9, 0, 0xFFFF00, 0},
      {30555, 0x00FF00, 0x00FF00, 7},
      {30555, 0, 0xFFFFFF, 7},
      {19312, 0, 0xFF69B4, 1, true},
      {2734, 0, 0x00FF00, 6},
      {44042, 0, 0x00FF00, 7, false, true},
      {44051, 0, 0x00FF00, 7, false, true},
      {44052, 0, 0xFFFF00, 0},
  };
  for (const auto& each : cases) {
    CAPTURE(each.id);
    const auto paint = QelNoticeColors::Resolve(each.id, each.serverColor);
    CHECK(paint.Tint == Rgb(each.color));
    CHECK(paint.ChatType == each.chatType);
    CHECK(paint.Top == each.top);
    CHECK(paint.Rich == each.rich);
  }
  CHECK_FALSE(QelNoticeColors::ItemTypeColor(5, 100) == QelNoticeColors::ItemTypeColor(5, 101));
  // No item rows are loaded, so the number itself serves as the name.
  CHECK(QelNoticeColors::ItemName(77) == "77");
  // The mark \x01 counts at the start, where it is cut off and the tags after it stay. At the end
  // of a text it doesn't make it rich.
  CHECK(QelNoticeColors::Unwrap("\x01<b>x").Text == "<b>x");
  CHECK_FALSE(QelNoticeColors::Unwrap("x\x01").Rich);
}
