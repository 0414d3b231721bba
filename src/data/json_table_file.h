// The reader of the game tables: JSON texts that hold an array of rows.
#pragma once
#include "data/json_value.h"

/// A text the reader can't understand. The message names the table, the byte and what is wrong there.
struct JSONFormatError : std::runtime_error {
  using std::runtime_error::runtime_error;
};

/// Walks the rows of one table text, one at a time. It forgives a byte order mark, comments, missing and extra commas and missing
/// closing brackets; a value it can't understand throws JSONFormatError. Text and name must outlive it.
///
/// Columns have numbers, the same for every row. The columns of a row mostly follow one another as in the row before, so the next
/// one is recognised by one comparison.
class CustomJSONFile {
 public:
  CustomJSONFile(const std::string& text, std::string_view name);

  bool NextRow();                     // false after the last row
  int Column(std::string_view name);  // also of a column that no row has had so far
  const JSONValue& operator[](int column) const { return _row[column]; }

 private:
  struct Name {
    std::string text;                       // with the quote that ends it
    std::array<uint64_t, 2> start, counts;  // its first 16 bytes, and which of their bits count
    int next = -1;                          // the column that followed last time
  };

  const char* Begin(const char* at) const;
  const char* ReadRow(const char* at);
  const char* ReadKey(const char* at, int& column);
  const char* ReadNewKey(const char* at, int& column);
  const char* ReadValue(const char* at, JSONValue& value) const;
  const char* ReadNested(const char* at, JSONValue& value) const;
  const char* ReadNumber(const char* at, JSONValue& value) const;
  const char* ReadDecimal(const char* at, const char* end, JSONValue& value) const;
  const char* ReadText(const char* at, JSONValue& value) const;
  const char* SkipPlain(const char* at, bool& ascii) const;
  const char* ReadLiteral(const char* at, std::string_view literal) const;
  const char* SkipColon(const char* at) const;
  const char* SkipSpace(const char* at) const;
  const char* SkipSpaces(const char* at) const;
  const char* SkipComment(const char* at) const;
  bool Is(const char* at, const Name& name) const;
  [[noreturn]] void Fail(const char* at, std::string_view what) const;

  std::string_view _name;
  const char *_text, *_end, *_at = nullptr;  // _at: none before the first row
  std::vector<Name> _names;
  std::unordered_map<std::string, int> _columns;
  int _first = -1;  // the column that began the row before
  std::vector<JSONValue> _row;
  std::vector<int> _filled;  // columns that the current row has
};
