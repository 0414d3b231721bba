// The game's static tables in memory.
#pragma once
#include "data/ordered_table.h"

class Columns;
struct TABLE_COMMAND_LIST;
struct TABLE_LEVEL_UP;
struct TABLE_SOUND;
struct TABLE_TEXTS;

/// All tables as typed rows, found by their keys: `db->m_SoundArray.Find(id)` gives the row or none. Get the database from
/// QelGameDatabaseLoader::Db(), and the row classes from data/rows/.
///
/// A new table takes a row class with its `Read` in data/rows/, a container here, and its line in the list of game_database.cpp.
class CGameDatabase {
 public:
  /// The text of a table, none when it doesn't exist.
  using TextSource = std::function<std::optional<std::string>(const std::string& table)>;

  CGameDatabase();
  ~CGameDatabase();
  static const std::vector<std::string>& LoadOrder();

  /// Reads all tables in their order, then links their rows. False at the first table that fails, named in m_strLastFailedTable, and
  /// after a stop.
  bool Load(const TextSource& source, std::stop_token stop = {});
  /// Reads the rows of one table and adds them to those already here. Throws JSONFormatError.
  void ReadTable(const std::string& table, const std::string& text);

  std::string m_strLastFailedTable;

  OrderedTable<uint32_t, TABLE_TEXTS> m_TextsArray;
  OrderedTable<uint32_t, TABLE_SOUND> m_SoundArray;
  OrderedTable<int32_t, TABLE_COMMAND_LIST> m_CommandListArray;
  OrderedTable<uint8_t, TABLE_LEVEL_UP> m_arLevelUpArray;

 private:
  bool Step(const std::string& table, const TextSource& source);
  void Init();  // game_database_links.cpp
};
