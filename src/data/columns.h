// Reads the columns of a table into the fields of its rows.
#pragma once
#include "data/json_table_file.h"

/// The name of a column, written in the code. It is told apart by its address, which makes finding a column cheap.
struct ColumnName {
  consteval ColumnName(const char* text) : text(text) {}
  const char* text;
};

/// Fills the fields of one row after another:
///
///   void Read(Columns& c, TABLE_SOUND& r) {
///     c.U("SoundID", r.nSoundID);
///     c.S("FileName", r.strFileName);
///     c.I({"StrB", "StaB", "DexB"}, r.sBonus);   // one name for each element
///     c.Series("Menu", r.strMenu);               // "Menu1", "Menu2" and so on
///   }
///
/// A column that is missing or of another kind gives 0, false or the empty text. A narrow field keeps the low bits of a
/// number.
class Columns {
 public:
  explicit Columns(CustomJSONFile& file) : _file(file) {}
  bool NextRow();  // false after the last one

  template <class T>
  [[gnu::always_inline]] void U(ColumnName name, T& field) {
    field = static_cast<T>(Get(name).GetUInt());
  }
  template <class T>
  [[gnu::always_inline]] void I(ColumnName name, T& field) {
    field = static_cast<T>(Get(name).GetInt());
  }
  template <class T>
  void F(ColumnName name, T& field) {
    field = Get(name).GetFloat();
  }
  void D(ColumnName name, double& field) { field = Get(name).GetDouble(); }
  void D(ColumnName name, uint64_t& field) {
    field = static_cast<uint64_t>(JSONValue::DoubleToLong(Get(name).GetDouble()));
  }
  void S(ColumnName name, std::string& field) { Take(Get(name), field); }
  void Flag(ColumnName name, bool& field) {
    field = Get(name).GetUInt() != 0;
  }  // a number; true and false count as missing
  void ByteFlag(ColumnName name, bool& field) { field = Get(name).GetInt() & 0xFF; }  // only the low byte counts
  void Bool(ColumnName name, bool& field) { field = Get(name).GetBool(); }  // true or false; a number counts as missing

  template <class T, size_t N>
  void U(const ColumnName (&names)[N], std::array<T, N>& fields) {
    for (size_t i = 0; i < N; ++i) U(names[i], fields[i]);
  }
  template <class T, size_t N>
  void I(const ColumnName (&names)[N], std::array<T, N>& fields) {
    for (size_t i = 0; i < N; ++i) I(names[i], fields[i]);
  }
  template <size_t N>
  void Flag(const ColumnName (&names)[N], std::array<bool, N>& fields) {
    for (size_t i = 0; i < N; ++i) Flag(names[i], fields[i]);
  }

  /// Texts, or signed numbers.
  template <class T, size_t N>
  void Series(ColumnName prefix, std::array<T, N>& fields) {
    for (size_t i = 0; i < N; ++i) {
      const JSONValue& value = Get(prefix, static_cast<int>(i) + 1);
      if constexpr (std::is_same_v<T, std::string>)
        Take(value, fields[i]);
      else
        fields[i] = static_cast<T>(value.GetInt());
    }
  }

  bool Has(ColumnName name) { return Get(name).present; }
  /// A column whose name the code puts together.
  const JSONValue& operator[](std::string_view name) { return _file[name]; }

 private:
  struct Read {
    const char* name = nullptr;
    int number = 0;  // within a series, from 1
    const JSONValue* value = nullptr;
  };

  // Every row is read by the same calls in the same order, so the next call is mostly the one that came next last time.
  const JSONValue& Get(ColumnName name, int number = 0) {
    const Read* read = &_reads[_next];
    if (read->name != name.text || read->number != number) read = &Find(name, number);
    ++_next;
    return *read->value;
  }
  const Read& Find(ColumnName name, int number);
  static void Take(const JSONValue& value, std::string& field) {
    if (value.plain)
      field.assign(value.text, value.size);
    else
      field = value.GetString();
  }

  CustomJSONFile& _file;
  std::vector<Read> _reads = {{}};  // and an empty one at the end
  size_t _next = 0;
};
