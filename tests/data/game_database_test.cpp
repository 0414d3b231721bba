/*
 * Checks the database's containers and its loading order without the loader or a package.
 * ReadTable feeds a single table from a text, while Load asks a callback for the tables one by
 * one, and the callback decides which of them is missing or broken.
 */
#include "data/game_database.h"

#include <doctest/doctest.h>

#include "data/rows/character_rows.h"

TEST_CASE("A key that comes again keeps its row and place and takes the last values") {
  CGameDatabase db;
  db.ReadTable(
      "SOUND",
      R"([{"SoundID":7,"FileName":"a","SoundType":1},{"SoundID":3},{"SoundID":7,"FileName":"b","SoundState":258}])");
  const TABLE_SOUND* row = db.m_SoundArray.Find(7);
  REQUIRE(row);
  CHECK(row->strFileName == "b");
  // The second row 7 has no SoundType, so the 1 of the first is gone. SoundState 258 is cut to a
  // byte: 258 - 256 = 2.
  CHECK(row->bSoundType == 0);
  CHECK(row->bSoundState == 2);
  CHECK(&*db.m_SoundArray.begin() == row);
  CHECK(db.m_SoundArray.size() == 2);
  CHECK(!db.m_SoundArray.Find(8));
}

TEST_CASE("Rows stay where they are while a table grows") {
  OrderedTable<uint32_t, int> table;
  int* first = &table.Put(0, 0);
  for (int i = 1; i < 5000; ++i) table.Put(static_cast<uint32_t>(i) * 1000, int(i));
  CHECK(table.Find(0) == first);
  int next = 0;
  for (int row : table) CHECK(row == next++);
  CHECK(next == 5000);
  CHECK(*table.Find(4999000) == 4999);
}

TEST_CASE("Loading all tables stops at the first that is missing or broken") {
  auto load = [](const std::string& failing, std::optional<std::string> text) {
    CGameDatabase db;
    int read = 0;
    bool loaded = db.Load([&](const std::string& table) {
      ++read;
      return table == failing ? text : "[]";
    });
    return fmt::format("{} {} {}", loaded, db.m_strLastFailedTable, read);
  };
  // An empty table name prints as nothing, hence the two spaces.
  CHECK(load("none", {}) == "true  77");
  CHECK(load("MARKET_PLACE_RESELLERS", {}) == "true  77");
  // The last number counts the tables asked for: ZONES is the fourth, and nothing is read after
  // it.
  CHECK(load("ZONES", {}) == "false ZONES 4");
  CHECK(load("ZONES", "[{x}]") == "false ZONES 4");
}
