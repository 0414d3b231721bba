// Columns of the game's tables that have no field in the typed rows.
#pragma once

/// One column of a table by another, which holds whole numbers. Stays in memory until the tables change; a table that
/// doesn't exist gives an empty map. Throws JSONFormatError.
class QelZarnExtraColumns {
 public:
  using Strings = std::unordered_map<int32_t, std::string>;
  using Numbers = std::unordered_map<int32_t, double>;

  static const Strings& ReadStrings(const std::string& table, const std::string& keyColumn,
                                    const std::string& valueColumn);
  static const Numbers& ReadNumbers(const std::string& table, const std::string& keyColumn,
                                    const std::string& valueColumn);
  static void Invalidate();
};
