// The reader of the game tables: JSON texts that hold an array of rows.
#pragma once
#include "data/json_value.h"
#include "engine/base/text.h"

/// A text the reader can't understand. The message names the table, the byte and what is wrong there.
struct JSONFormatError : std::runtime_error {
  using std::runtime_error::runtime_error;
};

/// Walks the rows of one table text, one at a time. It forgives a byte order mark, comments, missing and extra commas
/// and missing closing brackets; a value it can't understand throws JSONFormatError. Text and name must outlive it.
class CustomJSONFile {
 public:
  CustomJSONFile(const std::string& text, std::string_view name) : _text(text), _name(name) {}

  bool NextRow();  // false after the last row
  /// What the current row has in this column, and each later row in its turn: ask once for a whole table.
  const JSONValue& operator[](std::string_view column) { return ColumnNamed(column).value; }

 private:
  // What stood between two values, such as `,"Name":`.
  class Gap {
   public:
    static constexpr size_t kLongest = 48;
    Gap() = default;
    explicit Gap(std::string_view text);
    bool StandsAt(const char* at) const;  // kLongest bytes must be readable
    size_t size() const { return _size; }

   private:
    size_t _size = 0;
    std::array<uint64_t, kLongest / 8> _bytes{}, _counts{};  // and which of their bits count
  };

  // A row is mostly written like the one before, so the way from one value to the next is one comparison.
  struct Column {
    JSONValue value;
    size_t row = 0;          // the last that had it
    Column* next = nullptr;  // followed last time,
    Gap gap;                 // behind this
  };

  Column& ColumnNamed(std::string_view name);
  const char* ReadRow(const char* at);
  std::pair<const char*, Column*> ReadKey(const char* at, Column& last);
  void EmptyLeftOut();

  const std::string& _text;
  std::string_view _name;
  const char* _at = nullptr;  // none before the first row
  size_t _row = 0;
  engine::TextMap<Column> _columns;
  Column _before;                // stands before the first column of each row
  std::vector<Column*> _filled;  // those that hold a value
  size_t _inRow = 0;             // how many of them have it from the current row
};
