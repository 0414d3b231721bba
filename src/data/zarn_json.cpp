#include "data/zarn_json.h"

#include "data/json_value.h"
#include "engine/assets/asset.h"
#include "engine/base/log.h"

namespace {

/// Takes values off the front of a text. Every step moves on or ends, whatever the text holds.
class Parser {
 public:
  explicit Parser(std::string_view text) : _rest(text) {}

  // A first byte that begins no value is left in place and gives none, so the caller has to get
  // past it.
  ZarnValue Value() {
    SkipSpace();
    if (_rest.empty()) return {};
    char first = _rest[0];
    if (first == '"') return Text();
    if (first == '[' || first == '{') return Nested(first);
    if (first == '-' || first == 'f' || first == 'n' || first == 't' || (first >= '0' && first <= '9')) return Word();
    return {};
  }

 private:
  void SkipSpace() {
    while (!_rest.empty()) {
      // Tried on a copy, so that a character that is no blank stays in _rest.
      std::string_view next = _rest;
      if (!IsSpace(TakeChar(next))) return;
      _rest = next;
    }
  }

  bool Take(char c) {
    SkipSpace();
    if (!_rest.starts_with(c)) return false;
    _rest.remove_prefix(1);
    return true;
  }

  // What lies deeper than any data of ours is passed over like other bytes that mean nothing.
  ZarnValue Nested(char open) {
    // Bounds the recursion and so the call stack. The 101st open bracket isn't taken, and the list
    // or row around it moves on by itself.
    static constexpr int kDeepest = 100;
    if (_depth == kDeepest) return {};
    ++_depth;
    _rest.remove_prefix(1);
    ZarnValue value = open == '[' ? ZarnValue(List()) : ZarnValue(Row());
    --_depth;
    return value;
  }

  ZarnList List() {
    ZarnList list;
    while (!Take(']') && !_rest.empty()) {
      // Measured after Take has skipped the blanks, so a smaller rest means that Value really took
      // something. "[1,,2]" gives 1, none, 2, as the comma vouches for the empty place; in "[1 @
      // 2]" the "@" is dropped and 1, 2 remain.
      size_t before = _rest.size();
      ZarnValue value = Value();
      bool moved = _rest.size() < before;
      if (Take(',') || moved)
        list.push_back(std::move(value));
      else
        _rest.remove_prefix(1);
    }
    return list;
  }

  ZarnRow Row() {
    ZarnRow row;
    while (!Take('}') && !_rest.empty()) {
      // Takes at least one byte, which ends the loop even when Value takes nothing. The loop's
      // condition makes sure that there is one.
      std::string key = Text();
      Take(':');
      // A key that comes twice keeps its last value.
      row.insert_or_assign(std::move(key), Value());
      Take(',');
    }
    return row;
  }

  // The character at the front counts as the opening quote.
  std::string Text() {
    _rest.remove_prefix(1);
    size_t end = _rest.find_first_of("\"\\");
    while (end < _rest.size() && _rest[end] == '\\') end = _rest.find_first_of("\"\\", end + 2);
    end = std::min(end, _rest.size());
    std::string text = DecodeJsonText(_rest.substr(0, end));
    _rest.remove_prefix(std::min(end + 1, _rest.size()));
    return text;
  }

  ZarnValue Word() {
    std::string_view word = _rest.substr(0, _rest.find_first_of(",]} \t\r\n"));
    _rest.remove_prefix(word.size());
    if (word == "null") return {};
    if (word == "true" || word == "false") return word == "true";
    // The "." alone decides the type: 12 becomes a whole number, 12.0 a double.
    if (word.find('.') == word.npos) {
      if (auto whole = Parse<int64_t>(word)) return *whole;
    } else if (auto number = Parse<double>(word)) {
      return *number;
    }
    return std::string(word);
  }

  std::string_view _rest;
  int _depth = 0;
};

TextMap<QelZarnJson::RowList> rowCache;

const ZarnValue* Find(const ZarnRow& row, std::string_view key) {
  auto found = row.find(key);
  return found == row.end() ? nullptr : &found->second;
}

template <class Number>
Number NumberOf(const ZarnRow& row, std::string_view key, Number otherwise) {
  const ZarnValue* value = Find(row, key);
  if (!value) return otherwise;
  if (auto text = value->As<std::string>()) return Parse<Number>(*text).value_or(otherwise);
  if (auto truth = value->As<bool>()) return *truth;
  if (auto whole = value->As<int64_t>()) return std::in_range<Number>(*whole) ? static_cast<Number>(*whole) : otherwise;
  auto number = value->As<double>();
  if (!number) return otherwise;
  double whole = RoundEven(*number);
  // Checked before the cast, which is undefined for a double out of range. NaN fails both
  // comparisons.
  bool fits = whole >= std::numeric_limits<Number>::min() && whole <= std::numeric_limits<Number>::max();
  return fits ? static_cast<Number>(whole) : otherwise;
}

}  // namespace

ZarnValue QelZarnJson::Deserialize(std::string_view text) {
  // A UTF-8 byte order mark begins no value, so with it Value would give none.
  if (text.starts_with("\xEF\xBB\xBF")) text.remove_prefix(3);
  return Parser(text).Value();
}

std::optional<QelZarnJson::RowList> QelZarnJson::RowsFromText(std::string_view text) {
  ZarnValue value = Deserialize(text);
  auto list = std::get_if<ZarnList>(&value);
  if (!list) return {};
  RowList rows;
  for (ZarnValue& each : *list)
    if (auto row = std::get_if<ZarnRow>(&each)) rows.push_back(std::move(*row));
  return rows;
}

const QelZarnJson::RowList& QelZarnJson::Rows(const std::string& table) {
  static const RowList kNone;
  // Only successes are kept. A failed table is loaded again at the next call, while an empty list
  // that was read counts as a success.
  if (auto cached = rowCache.find(table); cached != rowCache.end()) return cached->second;
  auto asset = LoadAsset<TextAsset>("Data/Zarn/" + table);
  if (!asset || asset->text.empty()) {
    LogWarning("[Zarn] Missing Data/Zarn/{}.json", table);
  } else if (auto rows = RowsFromText(asset->text)) {
    return rowCache[table] = std::move(*rows);
  } else {
    LogWarning("[Zarn] {} is not a row array", table);
  }
  return kNone;
}

// Looks in memory only and loads nothing.
bool QelZarnJson::HasRows(std::string_view table) { return rowCache.contains(table); }

void QelZarnJson::Remember(const std::string& table, RowList rows) {
  // Rows looks here before it loads, so remembered rows take the place of the asset's.
  if (!table.empty()) rowCache[table] = std::move(rows);
}

// A missing value, none, a list and a row all give an empty text.
std::string QelZarnJson::S(const ZarnRow& row, std::string_view key) {
  const ZarnValue* value = Find(row, key);
  if (!value) return {};
  if (auto text = value->As<std::string>()) return *text;
  if (auto truth = value->As<bool>()) return *truth ? "True" : "False";
  if (auto whole = value->As<int64_t>()) return std::to_string(*whole);
  if (auto number = value->As<double>()) return fmt::format("{}", *number);
  return {};
}

int32_t QelZarnJson::I(const ZarnRow& row, std::string_view key, int32_t otherwise) {
  return NumberOf(row, key, otherwise);
}
uint32_t QelZarnJson::U(const ZarnRow& row, std::string_view key, uint32_t otherwise) {
  return NumberOf(row, key, otherwise);
}
