/*
 * Feeds small JSON tables to the cape lookups and checks which rows they give for an id, a grade
 * or an animation, then tries the grade rule and the file name rule alone. The GameTables object
 * has to stand before the first lookup and live as long as the case, since the lookups answer from
 * its rows.
 */
#include "data/tovriks_cape_table.h"

#include <doctest/doctest.h>

#include "data/zarn_extra_columns.h"
#include "support/game_tables.h"

TEST_CASE("Capes by id, with their names") {
  GameTables tables(
      {
          {"TOVRIKS_CAPE",
           R"([{"CapeID":120,"CapeType":1,"ClanGrade":2},{"CapeID":110,"CapeName":"Red","CapeType":1,"ClanGrade":2},{"CapeID":40000}])"},
          {"PERSONAL_CAPE", R"([{"CapeID":30},{"CapeID":10},{"CapeID":20}])"},
          {"TOVRIKS_CAPE_ANIMATION", R"([{"ID":0},{"ID":1,"ClanGrade":1}])"},
      },
      {QelTovriksCapeTable::Invalidate, QelZarnExtraColumns::Invalidate});

  REQUIRE(QelTovriksCapeTable::TryGet(110, false));
  CHECK(QelTovriksCapeTable::TryGet(110, false)->Name == "Red");
  CHECK(!QelTovriksCapeTable::TryGet(110, true));
  // 40000 doesn't fit 16 bits and wraps to -25536; the row must not turn up under that id.
  CHECK(!QelTovriksCapeTable::TryGet(static_cast<int16_t>(40000), false));
  // Capes 120 and 110 share type and grade; 110 is the default although its row comes second.
  CHECK(QelTovriksCapeTable::GradeDefault(2)->Id == 110);
  CHECK(QelTovriksCapeTable::TryActive(110, 2));
  CHECK(!QelTovriksCapeTable::TryActive(110, 3));
  // The animation table does have a row 0, but id 0 counts as no animation.
  CHECK(!QelTovriksCapeTable::TryAnim(0, false));
  CHECK(QelTovriksCapeTable::TryAnim(1, false)->ClanGrade == 1);

  std::string personal;
  for (const auto* cape : QelTovriksCapeTable::CopyPersonal())
    personal += fmt::format("{}{} ", cape->Id, cape->HasAnimation ? "a" : "");
  CHECK(personal == "10a 20a 30a ");
}

TEST_CASE("What a clan's grade allows") {
  // A lower number is the higher grade: 2 passes where 3 is required, 3 fails where 2 is. Required
  // 0 lets grade 2 in, and grade 0 passes at 5 but not at 4.
  struct {
    uint8_t grade;
    int32_t required;
    bool allowed;
  } cases[] = {{0, 4, false}, {0, 5, true}, {2, 0, true}, {3, 2, false}, {2, 3, true}};
  for (const auto& each : cases) CHECK(QelTovriksCapeTable::GradeAllows(each.grade, each.required) == each.allowed);
}

TEST_CASE("File names of capes") {
  CHECK(QelTovriksCapeTable::NameStem("  --BLUE!!") == "blue");
  // Blank and hyphen become underscores; the é goes, along with the blank before it.
  CHECK(QelTovriksCapeTable::NameStem("Cape 2-Gold é") == "cape_2_gold");
  CHECK(QelTovriksCapeTable::NameStem("  ") == "");
}
