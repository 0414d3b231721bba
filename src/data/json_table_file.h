// The reader of the game tables: JSON texts that hold an array of rows.
#pragma once
#include "data/json_value.h"

/// A text the reader can't understand. The message names the table, the byte and what is wrong there.
struct JSONFormatError : std::runtime_error {
  using std::runtime_error::runtime_error;
};

/// Walks the rows of one table text, one at a time. It forgives a byte order mark, comments, missing and extra commas and missing
/// closing brackets; a value it can't understand throws JSONFormatError. Text and name must outlive it.
class CustomJSONFile {
 public:
  CustomJSONFile(const std::string& text, std::string_view name) : _text(text), _name(name) {}

  bool NextRow();  // false after the last row
  /// What the current row has in this column, and each later row in its turn: ask once for a whole table.
  const JSONValue& operator[](std::string_view column) { return ColumnNamed(column).value; }

 private:
  // The columns of a row mostly follow one another as in the row before, so each is recognised by one comparison.
  struct Column {
    JSONValue value;
    std::string name;                       // with the quote that ends it
    std::array<uint64_t, 2> start, counts;  // its first 16 bytes, and which of their bits count
    Column* next = nullptr;                 // followed last time
    bool Begins(std::string_view text) const;
  };

  Column& ColumnNamed(std::string_view name);
  const char* ReadRow(const char* at);
  const char* ReadNewKey(const char* at, Column*& last);

  const std::string& _text;
  std::string_view _name;
  const char* _at = nullptr;  // none before the first row
  std::unordered_map<std::string, Column> _columns;
  Column _before;                // stands before the first column of each row
  std::vector<Column*> _filled;  // by the current row
};
