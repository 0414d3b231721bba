/*
 * Reads a table's text in place, row by row. NextRow finds the next row and ReadRow puts its
 * values into the columns, using Scanner for the single values. As long as a row is written like
 * the one before, ReadRow only compares the bytes between two values with the remembered Gap;
 * where they differ, ReadKey reads the name and remembers the new way. Texts, arrays and objects
 * are only marked by place and length, so their content is taken apart when GetString, GetArray or
 * GetObject asks for it.
 */
#include "data/json_table_file.h"

#include <charconv>

#include "kit/engine.h"

namespace {

// A character times kEach stands in all eight bytes: kEach * '0' is 0x3030303030303030.
constexpr uint64_t kEach = 0x0101010101010101, kHighBits = kEach * 0x80;  // of eight bytes that are looked at together

// Copies because the place may have any alignment. Eight bytes must be readable there; the first
// character lands in the lowest byte, on which the bit counts below rely.
uint64_t Eight(const char* at) {
  uint64_t bytes;
  std::memcpy(&bytes, at, 8);
  return bytes;
}

/// Reads what stands at a place of the text and gives the place behind it. The text ends with a zero byte that counts
/// as no character, so a look at the next byte needs no test for the end.
struct Scanner {
  std::string_view table;
  const char *text, *end;

  [[noreturn]] void Fail(const char* at, std::string_view what) const {
    throw JSONFormatError(fmt::format("JSON '{}' @{}: {}", table, at - text, what));
  }

  // The zero byte at the end also goes to Spaces, which stops at it.
  const char* Space(const char* at) const { return static_cast<uint8_t>(*at) > ' ' && *at != '/' ? at : Spaces(at); }

  const char* Spaces(const char* at) const {
    while (true) {
      if (*at == ' ' || *at == '\n' || *at == '\r' || *at == '\t') {
        ++at;
      } else if (*at == '/' && (at[1] == '/' || at[1] == '*')) {
        at = Comment(at);
      } else {
        return at;
      }
    }
  }

  const char* Comment(const char* at) const {
    std::string_view rest(at, end), closing = at[1] == '*' ? "*/" : "\n";
    size_t found = rest.find(closing, 2);
    return found == rest.npos ? end : at + found + closing.size();
  }

  const char* Colon(const char* at) const {
    at = Space(at);
    if (*at != ':') Fail(at, "':' bekleniyor");
    return Space(at + 1);
  }

  // Expects the first character of the value, with blanks already passed. A null, or the end of
  // the text, leaves a value that is present but has no kind.
  const char* Value(const char* at, JSONValue& value) const {
    value = {};
    value.present = true;
    if (*at == '-' || (*at >= '0' && *at <= '9')) return Number(at, value);
    if (*at == '"') return Text(at + 1, value);
    if (*at == '[' || *at == '{') {
      value.type = *at == '[' ? JSONValueType::JSON_ARRAY : JSONValueType::JSON_OBJECT;
      value.text = at;
      // Nested checks the content and finds its end in one go; only the length is kept.
      value.size = static_cast<uint32_t>(Nested(at) - at);
      return at + value.size;
    }
    if (*at == 'n') return Literal(at, "null");
    if (*at == 't' || *at == 'f') {
      value.type = JSONValueType::JSON_BOOL;
      value.truth = *at == 't';
      return Literal(at, value.truth ? "true" : "false");
    }
    if (at == end) return at;
    std::string character;
    AppendChar(character, static_cast<uint8_t>(*at));
    Fail(at, "beklenmeyen karakter '" + character + "'");
  }

  // The short way for what most values are: up to eight digits, and a comma behind them.
  const char* MostlySmallNumber(const char* at, JSONValue& value) const {
    uint64_t whole = 0;
    const int count = end - at >= 8 ? FirstDigits(at, whole) : 0;
    // Signs, fractions, longer numbers and other kinds start again from the same place in Value,
    // so nothing read so far may be kept.
    if (count == 0 || at[count] != ',') [[unlikely]]
      return Value(Space(at), value);
    value = {.type = JSONValueType::JSON_NUMBER,
             .present = true,
             .number = static_cast<double>(static_cast<int64_t>(whole))};
    return at + count;
  }

  const char* Literal(const char* at, std::string_view literal) const {
    if (!std::string_view(at, end).starts_with(literal)) Fail(at, fmt::format("'{}' bekleniyor", literal));
    return at + literal.size();
  }

  const char* Number(const char* at, JSONValue& value) const {
    value.type = JSONValueType::JSON_NUMBER;
    bool negative = *at == '-';
    const char* digits = at + negative;
    const char* stop = digits;
    uint64_t whole = 0;
    if (end - digits >= 8) stop += FirstDigits(digits, whole);
    // Goes on behind the first eight digits: of 12345678901 it adds the last three. With fewer
    // than eight bytes left it reads them all.
    for (; *stop >= '0' && *stop <= '9'; ++stop) whole = whole * 10 + static_cast<uint64_t>(*stop - '0');
    if (*stop == '.' || *stop == 'e' || *stop == 'E')
      return Decimal(at, stop + std::strspn(stop, "0123456789+-.eE"), value);
    // Up to 18 digits fit into 64 bits with a sign. With more, whole may have overflowed, so the
    // text is read again; a lone minus also goes there and fails.
    if (stop == digits || stop - digits > 18) return Decimal(at, stop, value);
    auto number = static_cast<double>(static_cast<int64_t>(whole));
    value.number = negative ? -number : number;
    return stop;
  }

  // Up to eight digits in a few steps, whatever their number; gives their count.
  static int FirstDigits(const char* at, uint64_t& number) {
    uint64_t digits = Eight(at) ^ kEach * '0';
    // After the XOR a digit is 0 to 9, and 9 + 0x76 = 0x7F leaves the high bit clear while 10 +
    // 0x76 = 0x80 sets it. A carry can only come out of a byte that is itself no digit, so the
    // first mark is right.
    uint64_t others = (digits | (digits + kEach * 0x76)) & kHighBits;  // right up to the first byte that is no digit
    int count = others ? std::countr_zero(others) / 8 : 8;
    // Without this the shift below would be by 64 bits, which is undefined.
    if (count == 0) return 0;
    // For "12," the count is 2, and the shift by 48 makes it the digits 00000012.
    digits <<= 64 - 8 * count;  // zeros in front
    // Every second byte now holds a pair of digits: "12345678" gives 12, 34, 56 and 78.
    digits = digits * 10 + (digits >> 8);
    constexpr uint64_t kPairs = 0x000000FF000000FF;
    // The upper halves of the products are 12 * 1000000 + 56 * 100 and 34 * 10000 + 78, together
    // 12345678.
    number = ((digits & kPairs) * 0x000F424000000064 + (digits >> 16 & kPairs) * 0x0000271000000001) >> 32;
    return count;
  }

  const char* Decimal(const char* at, const char* stop, JSONValue& value) const {
    std::string_view number(at, stop);
    auto [last, error] = std::from_chars(at, stop, value.number);
    // The number must be used up to its last character, so "1.2.3" fails.
    if (last != stop || error == std::errc::invalid_argument) Fail(stop, fmt::format("geçersiz sayı '{}'", number));
    if (error == std::errc::result_out_of_range)
      value.number = number.find('-', 1) != number.npos ? 0 : *at == '-' ? -HUGE_VAL : HUGE_VAL;
    return stop;
  }

  // Starts behind the opening quote and gives the place behind the closing one. A text without a
  // closing quote takes all that is left.
  const char* Text(const char* at, JSONValue& value) const {
    value.type = JSONValueType::JSON_STRING;
    value.text = at;
    value.plain = true;
    at = QuoteOrEscape(at, value.plain);
    while (*at == '\\') {
      // Steps over the escaped character too, so \" doesn't end the text; std::min keeps a
      // backslash in the last byte from leading past the end.
      at = QuoteOrEscape(std::min(at + 2, end), value.plain);
      value.plain = false;
    }
    value.size = static_cast<uint32_t>(at - value.text);
    return at == end ? at : at + 1;
  }

  const char* QuoteOrEscape(const char* at, bool& ascii) const {
    auto zeros = [](uint64_t bytes) { return (bytes - kEach) & ~bytes & kHighBits; };  // right up to the first zero
    uint64_t seen = 0, found = 0;
    for (; !found && end - at >= 8; at += 8) {
      uint64_t bytes = Eight(at);
      // This may include bytes behind the closing quote. A foreign one there only makes the text
      // count as not plain, which costs the slower decoding.
      seen |= bytes;
      found = zeros(bytes ^ kEach * '"') | zeros(bytes ^ kEach * '\\');
    }
    // The loop has already stepped past the eight bytes with the hit, hence the 8 taken off again.
    if (found)
      at += std::countr_zero(found) / 8 - 8;
    else
      for (; at != end && *at != '"' && *at != '\\'; ++at) seen |= static_cast<uint8_t>(*at);
    ascii = ascii && !(seen & kHighBits);
    return at;
  }

  // What an array or object in a row contains is checked and passed over, until somebody asks for it.
  const char* Nested(const char* at) const {
    JSONValue ignored;
    // Holds the brackets still open, innermost last. Inner ones are added here instead of going
    // through Value, so deep nesting needs no deep calls.
    std::string open(1, *at++);
    while (!open.empty()) {
      while (*(at = Space(at)) == ',') ++at;
      // The end of the text closes whatever is still open.
      if (at == end) return at;
      bool object = open.back() == '{';
      if (*at == (object ? '}' : ']')) {
        open.pop_back();
        ++at;
        continue;
      }
      if (object && *at != '"') Fail(at, "anahtar bekleniyor");
      if (object) at = Colon(Text(at + 1, ignored));
      if (*at == '[' || *at == '{')
        open += *at++;
      else
        at = Value(at, ignored);
    }
    return at;
  }
};

// take(key, value) for all that an array or object holds. It has been checked, so nothing fails.
void EachWithin(const JSONValue& nested, auto take) {
  const Scanner scan{"", nested.text, nested.text + nested.size};
  for (const char* at = scan.text + 1;;) {
    while (*(at = scan.Space(at)) == ',') ++at;
    if (at == scan.end || *at == ']' || *at == '}') return;
    JSONValue key, value;
    if (nested.type == JSONValueType::JSON_OBJECT) at = scan.Colon(scan.Text(at + 1, key));
    // An array or object in here is again only marked, so each call opens one level.
    at = scan.Value(at, value);
    take(key, value);
  }
}

}  // namespace

std::vector<JSONValue> JSONValue::GetArray() const {
  std::vector<JSONValue> elements;
  if (type == JSONValueType::JSON_ARRAY)
    EachWithin(*this, [&](const JSONValue&, const JSONValue& value) { elements.push_back(value); });
  return elements;
}

// A key that comes twice keeps its last value.
std::map<std::string, JSONValue> JSONValue::GetObject() const {
  std::map<std::string, JSONValue> members;
  if (type == JSONValueType::JSON_OBJECT)
    EachWithin(*this, [&](const JSONValue& key, const JSONValue& value) { members[key.GetString()] = value; });
  return members;
}

bool CustomJSONFile::NextRow() {
  const Scanner scan{_name, _text.data(), _text.data() + _text.size()};
  const char* at = _at;
  if (!at) {
    // Only before the first row: passes the byte order mark and the opening bracket. A text that
    // doesn't begin with an array has no rows.
    at = scan.Space(_text.starts_with("\xEF\xBB\xBF") ? scan.text + 3 : scan.text);
    at = *at == '[' ? at + 1 : scan.end;
  }
  at = scan.Space(at);
  if (*at == ',') at = scan.Space(at + 1);
  const bool more = at != scan.end && *at != ']';
  // Rows count from 1, because 0 in a column means that no row has had it yet.
  ++_row;
  _inRow = 0;
  JSONValue ignored;
  // An element that is no object counts as a row without columns.
  _at = !more ? scan.end : *at == '{' ? ReadRow(at + 1) : scan.Value(at, ignored);
  // Equal numbers mean that each filled column got its value from this row, so nothing old is left
  // to clear.
  if (_inRow != _filled.size()) EmptyLeftOut();
  return more;
}

// Everything inside is made one function: a table has millions of values, and the calls would cost as much as the work.
[[gnu::flatten]] const char* CustomJSONFile::ReadRow(const char* at) {
  const Scanner scan{_name, _text.data(), _text.data() + _text.size()};
  const size_t row = _row;
  size_t count = 0;
  // For {"A":1,"B":2} the gap of _before is `"A":` and that of A is `,"B":`.
  for (Column* column = &_before;;) {
    // StandsAt reads kLongest bytes whatever the size of the gap, so that many must be left.
    if (column->next && scan.end - at > ptrdiff_t{Gap::kLongest} && column->gap.StandsAt(at)) {
      at += column->gap.size();
      column = column->next;
    } else {
      std::tie(at, column) = ReadKey(at, *column);
      if (!column) break;
    }
    // A column that comes twice in a row counts once, or the comparison with _filled would go
    // wrong; its later value stays.
    count += std::exchange(column->row, row) != row;
    // Must look before the value is overwritten: present still tells whether the column is in
    // _filled already.
    if (!column->value.present) [[unlikely]]
      _filled.push_back(column);
    at = scan.MostlySmallNumber(at, column->value);
  }
  _inRow = count;
  return at;
}

// Where the next value stands, and its column; none when the row has ended.
[[gnu::noinline]] std::pair<const char*, CustomJSONFile::Column*> CustomJSONFile::ReadKey(const char* at,
                                                                                          Column& last) {
  const Scanner scan{_name, _text.data(), _text.data() + _text.size()};
  const char* const from = at;
  while (*(at = scan.Space(at)) == ',') ++at;
  if (*at == '}') return {at + 1, nullptr};
  if (at == scan.end) return {at, nullptr};
  if (*at != '"') scan.Fail(at, "anahtar bekleniyor");
  JSONValue name;
  at = scan.Colon(scan.Text(at + 1, name));
  // A plain name is looked up where it stands, without a copy; others are decoded first.
  Column& column = name.plain ? ColumnNamed({name.text, name.size}) : ColumnNamed(name.GetString());
  // A longer gap isn't remembered, so the name behind it is read anew each time.
  if (const std::string_view gap(from, at); gap.size() <= Gap::kLongest) {
    last.next = &column;
    last.gap = Gap(gap);
  }
  return {at, &column};
}

void CustomJSONFile::EmptyLeftOut() {
  // Clears what the current row lacks and takes it off the list in the same pass.
  std::erase_if(_filled, [&](Column* column) {
    if (column->row != _row) column->value = {};
    return !column->value.present;
  });
}

CustomJSONFile::Column& CustomJSONFile::ColumnNamed(std::string_view name) {
  const auto found = _columns.find(name);
  // A name that was only asked for gets a column too, whose value is null until a row has it.
  // Others keep the addresses of columns, in next, in _filled and through operator[], so the map
  // must not move them as it grows.
  return found != _columns.end() ? found->second : _columns[std::string(name)];
}

CustomJSONFile::Gap::Gap(std::string_view text) : _size(text.size()) {
  // The text may have at most kLongest bytes, which ReadKey checks before.
  std::memcpy(&_bytes, text.data(), _size);
  // Bytes behind the gap don't count: for `"Id":` the mask covers five bytes of the first eight.
  std::memset(&_counts, 0xFF, _size);
}

bool CustomJSONFile::Gap::StandsAt(const char* at) const {
  const auto differs = [&](size_t n) { return (Eight(at + 8 * n) ^ _bytes[n]) & _counts[n]; };
  // Most of the work is saved for gaps up to 16 bytes, which need only the first two comparisons.
  return !(differs(0) | differs(1)) && (_size <= 16 || !(differs(2) | differs(3) | differs(4) | differs(5)));
}
