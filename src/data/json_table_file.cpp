#include "data/json_table_file.h"

#include <charconv>

#include "engine/text.h"
#include "kit/engine.h"

CustomJSONFile::CustomJSONFile(const std::string& text, std::string_view name)
    : _name(name), _text(text.data()), _end(text.data() + text.size()) {}

void CustomJSONFile::Fail(const char* at, std::string_view what) const {
  throw JSONFormatError(fmt::format("JSON '{}' @{}: {}", _name, at - _text, what));
}

// The text ends with a zero byte that counts as no character, so a look at the next byte needs no test for the end.

inline const char* CustomJSONFile::SkipSpace(const char* at) const {
  return static_cast<uint8_t>(*at) > ' ' && *at != '/' ? at : SkipSpaces(at);
}

const char* CustomJSONFile::SkipSpaces(const char* at) const {
  while (true) {
    if (*at == ' ' || *at == '\n' || *at == '\r' || *at == '\t') {
      ++at;
    } else if (*at == '/' && (at[1] == '/' || at[1] == '*')) {
      at = SkipComment(at);
    } else {
      return at;
    }
  }
}

// From behind a key to its value.
inline const char* CustomJSONFile::SkipColon(const char* at) const {
  at = SkipSpace(at);
  if (*at != ':') Fail(at, "':' bekleniyor");
  return SkipSpace(at + 1);
}

bool CustomJSONFile::NextRow() {
  for (int column : _filled) _row[column] = {};
  _filled.clear();
  const char* at = _at ? SkipSpace(_at) : Begin(_text);
  if (*at == ',') at = SkipSpace(at + 1);
  if (at == _end || *at == ']') {
    _at = _end;
    return false;
  }
  JSONValue ignored;
  _at = *at == '{' ? ReadRow(at + 1) : ReadValue(at, ignored);
  return true;
}

// Where the first row may begin; the end of the text when the root is no array.
const char* CustomJSONFile::Begin(const char* at) const {
  if (std::string_view(at, _end).starts_with("\xEF\xBB\xBF")) at += 3;
  at = SkipSpace(at);
  return *at == '[' ? SkipSpace(at + 1) : _end;
}

const char* CustomJSONFile::ReadRow(const char* at) {
  int column = -1;
  while (true) {
    at = SkipSpace(at);
    if (*at == ',') {
      ++at;
    } else if (*at == '"') {
      at = SkipColon(ReadKey(at + 1, column));
      if (!_row[column].present) _filled.push_back(column);
      at = ReadValue(at, _row[column]);
    } else if (*at == '}') {
      return at + 1;
    } else if (at == _end) {
      return at;
    } else {
      Fail(at, "anahtar bekleniyor");
    }
  }
}

inline bool CustomJSONFile::Is(const char* at, const Name& name) const {
  std::array<uint64_t, 2> bytes;
  if (_end - at < 16) return false;
  std::memcpy(&bytes, at, 16);
  if (((bytes[0] ^ name.start[0]) & name.counts[0]) | ((bytes[1] ^ name.start[1]) & name.counts[1])) return false;
  return name.text.size() <= 16 || std::string_view(at, _end).starts_with(name.text);
}

inline const char* CustomJSONFile::ReadKey(const char* at, int& column) {
  int next = column < 0 ? _first : _names[column].next;
  if (next < 0 || !Is(at, _names[next])) return ReadNewKey(at, column);
  column = next;
  return at + _names[next].text.size();
}

const char* CustomJSONFile::ReadNewKey(const char* at, int& column) {
  JSONValue key;
  at = ReadText(at, key);
  int found = Column(key.GetString());
  if (key.plain) (column < 0 ? _first : _names[column].next) = found;
  column = found;
  return at;
}

int CustomJSONFile::Column(std::string_view name) {
  auto [found, isNew] = _columns.try_emplace(std::string(name), static_cast<int>(_names.size()));
  if (isNew) {
    Name& added = _names.emplace_back(Name{std::string(name) + '"'});
    std::string counts(added.text.size(), '\xFF');
    std::memcpy(&added.start, added.text.data(), std::min<size_t>(16, added.text.size()));
    std::memcpy(&added.counts, counts.data(), std::min<size_t>(16, counts.size()));
    _row.emplace_back();
  }
  return found->second;
}

const char* CustomJSONFile::ReadValue(const char* at, JSONValue& value) const {
  value = {};
  value.present = true;
  switch (*at) {
    case '"': return ReadText(at + 1, value);
    case '-':
    case '0':
    case '1':
    case '2':
    case '3':
    case '4':
    case '5':
    case '6':
    case '7':
    case '8':
    case '9': return ReadNumber(at, value);
    case '[':
    case '{': return ReadNested(at, value);
    case 't':
    case 'f':
      value.type = JSONValueType::JSON_BOOL;
      value.truth = *at == 't';
      return ReadLiteral(at, value.truth ? "true" : "false");
    case 'n': return ReadLiteral(at, "null");
  }
  if (at == _end) return at;
  std::string character;
  AppendChar(character, static_cast<uint8_t>(*at));
  Fail(at, "beklenmeyen karakter '" + character + "'");
}

// Up to eight digits at once; gives their count.
static inline int ShortNumber(const char* at, uint64_t& number) {
  constexpr uint64_t kEach = 0x0101010101010101;
  uint64_t digits;
  std::memcpy(&digits, at, 8);
  digits ^= kEach * '0';
  uint64_t others = (digits | (digits + kEach * 0x76)) & kEach * 0x80;  // the high bit of the first byte that is no digit, and more
  int count = others ? std::countr_zero(others) / 8 : 8;
  if (count == 0) return 0;
  digits <<= 64 - 8 * count;  // zeros in front
  digits = digits * 10 + (digits >> 8);
  constexpr uint64_t kPairs = 0x000000FF000000FF;
  number = ((digits & kPairs) * 0x000F424000000064 + (digits >> 16 & kPairs) * 0x0000271000000001) >> 32;
  return count;
}

// The content of an array or object within a row is checked and passed over: no column needs it.
const char* CustomJSONFile::ReadNested(const char* at, JSONValue& value) const {
  value.type = *at == '[' ? JSONValueType::JSON_ARRAY : JSONValueType::JSON_OBJECT;
  JSONValue ignored;
  std::string open(1, *at++);
  while (!open.empty()) {
    while (*(at = SkipSpace(at)) == ',') ++at;
    if (at == _end) return at;
    bool object = open.back() == '{';
    if (*at == (object ? '}' : ']')) {
      open.pop_back();
      ++at;
      continue;
    }
    if (object && *at != '"') Fail(at, "anahtar bekleniyor");
    if (object) at = SkipColon(ReadText(at + 1, ignored));
    if (*at == '[' || *at == '{')
      open += *at++;
    else
      at = ReadValue(at, ignored);
  }
  return at;
}

const char* CustomJSONFile::ReadNumber(const char* at, JSONValue& value) const {
  value.type = JSONValueType::JSON_NUMBER;
  bool negative = *at == '-';
  const char* digits = at + negative;
  const char* end = digits;
  uint64_t whole = 0;
  if (_end - digits >= 8) end += ShortNumber(digits, whole);
  for (; *end >= '0' && *end <= '9'; ++end) whole = whole * 10 + static_cast<uint64_t>(*end - '0');
  bool decimal = *end == '.' || *end == 'e' || *end == 'E';
  if (decimal || end == digits || end - digits > 18)
    return ReadDecimal(at, decimal ? end + std::strspn(end, "0123456789+-.eE") : end, value);
  auto number = static_cast<double>(static_cast<int64_t>(whole));
  value.number = negative ? -number : number;
  return end;
}

const char* CustomJSONFile::ReadDecimal(const char* at, const char* end, JSONValue& value) const {
  std::string_view text(at, end);
  auto [stop, error] = std::from_chars(at, end, value.number);
  if (stop != end || error == std::errc::invalid_argument) Fail(end, fmt::format("geçersiz sayı '{}'", text));
  if (error == std::errc::result_out_of_range) value.number = text.find('-', 1) == text.npos ? HUGE_VAL : 0;
  return end;
}

const char* CustomJSONFile::ReadText(const char* at, JSONValue& value) const {
  value.type = JSONValueType::JSON_STRING;
  value.text = at;
  value.plain = true;
  const char* end = at = SkipPlain(at, value.plain);
  while (*at == '\\') {
    value.plain = false;
    at = SkipPlain(std::min(at + 2, _end), value.plain);
    end = at;
  }
  value.size = static_cast<uint32_t>(end - value.text);
  return end == _end ? end : end + 1;
}

// Up to the next quote or backslash, eight bytes at a time.
const char* CustomJSONFile::SkipPlain(const char* at, bool& ascii) const {
  constexpr uint64_t kEach = 0x0101010101010101, kHigh = kEach * 0x80;
  auto zeros = [](uint64_t bytes) { return (bytes - kEach) & ~bytes & kHigh; };  // right up to the first one, which is what counts
  uint64_t seen = 0;
  for (; _end - at >= 8; at += 8) {
    uint64_t bytes;
    std::memcpy(&bytes, at, 8);
    seen |= bytes;
    if (uint64_t hits = zeros(bytes ^ kEach * '"') | zeros(bytes ^ kEach * '\\')) {
      at += std::countr_zero(hits) / 8;
      ascii = ascii && !(seen & kHigh);
      return at;
    }
  }
  for (; at != _end && *at != '"' && *at != '\\'; ++at) seen |= static_cast<uint8_t>(*at);
  ascii = ascii && !(seen & kHigh) && !(seen & 0x80);
  return at;
}

const char* CustomJSONFile::ReadLiteral(const char* at, std::string_view literal) const {
  if (!std::string_view(at, _end).starts_with(literal)) Fail(at, fmt::format("'{}' bekleniyor", literal));
  return at + literal.size();
}

const char* CustomJSONFile::SkipComment(const char* at) const {
  std::string_view rest(at, _end), closing = at[1] == '*' ? "*/" : "\n";
  size_t found = rest.find(closing, 2);
  return found == rest.npos ? _end : at + found + closing.size();
}
