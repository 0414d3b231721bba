/*
 * Checks how built-in lines give way to the TEXTS table. Some lines look for a row with their own
 * words, others go by a fixed id, and both keep the built-in wording when the table has nothing
 * fitting. Login result codes are turned into fixed sentences.
 */
#include "model/texts/ui_text.h"

#include <doctest/doctest.h>

#include "support/game_tables.h"

TEST_CASE("the table's wording counts when it has these very words, or the line's number") {
  const GameTables tables(
      {{"TEXTS", R"([{"TextID":1,"TextString":"Skill missed"},{"TextID":2,"TextString":"skill failed"},)"
                 R"({"TextID":3015,"TextString":"%s missed!"},{"TextID":3009,"TextString":""}])"}},
      {QelZarnTables::Invalidate});
  CHECK(QelText::SkillFailMiss() == "Skill missed");
  // Row 2 differs in its first letter's case, so it doesn't match and the built-in wording stays.
  CHECK(QelText::SkillFailNoEffect() == "Skill failed");
  // Row 3015 replaces the wording, and its %s takes the argument meant for {0}.
  CHECK(QelText::Line(QelText::IdMissed, "{0} Missed.", "Ada") == "Ada missed!");
  const std::string ofForger = QelText::Line(QelText::IdMissed, "{0} Missed.", "<b>Ada</b>");
  CHECK_FALSE(QelZarnTables::UsesEngineRichText(ofForger));  // only the table marks up
  // The row for this id is empty, which counts as no wording.
  CHECK(QelText::Line(QelText::IdHpDamage, "{0} HP Damage", 25) == "25 HP Damage");
  // Without an argument the placeholder stays visible.
  CHECK(QelText::Line(QelText::IdHpDamage, "{0} HP Damage") == "{0} HP Damage");

  const std::pair<int, std::string_view> answers[] = {{0, "There is an error in the selected server."},
                                                      {2, "No such registered ID"},
                                                      {17, "Error! OTP"},
                                                      {18, "Error! OTP"},
                                                      {20, "There is an error in the selected server."},
                                                      {255, "Log in failed.  Please contact customer service."}};
  for (auto& [code, text] : answers) CHECK(QelText::ForAuthCode(uint8_t(code)) == text);
}
