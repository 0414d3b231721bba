// Readings of JSON texts whose content the code only knows at run time.
#pragma once
#include "engine/base/text.h"
#include "kit/engine.h"

struct ZarnValue;
using ZarnList = std::vector<ZarnValue>;
using ZarnRow = std::map<std::string, ZarnValue, std::less<>>;

/// None, a truth, a whole number, a number with a ".", a text, a list or a row. What can't be read as a number stays a
/// text.
struct ZarnValue : std::variant<std::monostate, bool, int64_t, double, std::string, ZarnList, ZarnRow> {
  using variant::variant;
  template <class T>
  const T* As() const {
    return std::get_if<T>(this);
  }
};

/// A reader that takes any text: it reads what it can and goes on behind the rest. Rows of a table stay in memory once
/// read.
class QelZarnJson {
 public:
  using RowList = std::vector<ZarnRow>;

  static ZarnValue Deserialize(std::string_view text);  // its first value
  static std::optional<RowList> RowsFromText(
      std::string_view text);  // none when it's no list; what isn't a row is left out

  /// The rows of the asset "Data/Zarn/" + table. Empty, with a warning at each call, when there are none.
  static const RowList& Rows(const std::string& table);
  static bool HasRows(std::string_view table);
  static void Remember(const std::string& table, RowList rows);

  // The value of a column as a text or number. A missing value and one that doesn't convert give the default.
  static std::string S(const ZarnRow& row, std::string_view key);
  static int32_t I(const ZarnRow& row, std::string_view key, int32_t otherwise = 0);
  static uint32_t U(const ZarnRow& row, std::string_view key, uint32_t otherwise = 0);
};
