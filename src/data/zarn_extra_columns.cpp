/*
 * Reads two columns of a table into a map from key to value and keeps that map under the three
 * names that were asked for. Both public readers share ReadColumn; the map's type picks the
 * conversion and the cache.
 */
#include "data/zarn_extra_columns.h"

#include "data/game_database_loader.h"
#include "data/json_table_file.h"

namespace {

template <class Map>
std::map<std::string, Map> cache;

template <class Map>
const Map& ReadColumn(const std::string& table, const std::string& keyColumn, const std::string& valueColumn) {
  std::string name = table + "|" + keyColumn + "|" + valueColumn;
  // Nodes of a std::map don't move, so references handed out earlier survive new entries and end
  // only with Invalidate.
  if (auto cached = cache<Map>.find(name); cached != cache<Map>.end()) return cached->second;
  Map values;
  if (auto text = QelGameDatabaseLoader::ReadTableBytes(table)) {
    CustomJSONFile file(*text, table);
    // Looked up once; NextRow changes the row that both references show.
    const JSONValue &key = file[keyColumn], &value = file[valueColumn];
    while (file.NextRow()) {
      if constexpr (std::is_same_v<Map, QelZarnExtraColumns::Strings>)
        values[key.GetInt()] = value.GetString();
      else
        values[key.GetInt()] = value.GetDouble();
    }
  }
  // An empty map for a missing table is kept too. An exception above leaves the cache as it was.
  return cache<Map>[name] = std::move(values);
}

}  // namespace

const QelZarnExtraColumns::Strings& QelZarnExtraColumns::ReadStrings(const std::string& table,
                                                                     const std::string& keyColumn,
                                                                     const std::string& valueColumn) {
  return ReadColumn<Strings>(table, keyColumn, valueColumn);
}

const QelZarnExtraColumns::Numbers& QelZarnExtraColumns::ReadNumbers(const std::string& table,
                                                                     const std::string& keyColumn,
                                                                     const std::string& valueColumn) {
  return ReadColumn<Numbers>(table, keyColumn, valueColumn);
}

void QelZarnExtraColumns::Invalidate() {
  cache<Strings>.clear();
  cache<Numbers>.clear();
}
