/*
 * Reads UTF-8 one character at a time and builds comparing, searching, cutting, parsing and
 * repairing on that. TakeChar decodes and moves the view on, and Encode writes a character back.
 * Ignoring case means comparing characters after UpperChar, and FoldKey, FoldHash, CompareFold and
 * EqualFold must agree on it, or maps with folded keys lose entries. EqualFold and FoldHash handle
 * eight ASCII bytes at once and turn to whole characters when a byte above 0x7F appears.
 */
#include "engine/base/text.h"

#include <simdjson.h>

#include <charconv>

namespace engine {
namespace {

constexpr char32_t kBroken = 0xFFFD;

bool IsHalf(char32_t c) { return c >= 0xD800 && c < 0xE000; }
bool Continues(char byte) { return (byte & 0xC0) == 0x80; }

// Latin Extended-A stands in pairs, the capital letter first; in two stretches the capitals are the odd numbers.
bool Paired(char32_t c) {
  // The numbers left out have no partner beside them; 0x178, for one, pairs with 0xFF.
  return c >= 0x100 && c < 0x17F && c != 0x130 && c != 0x131 && c != 0x138 && c != 0x149 && c != 0x178;
}
// Holds only for characters that pass Paired. 0x100 is even and outside the two stretches, so
// false == false makes it a capital; 0x139 is odd and inside, so true == true does.
bool IsCapital(char32_t c) { return ((c >= 0x139 && c <= 0x148) || c >= 0x179) == (c % 2 == 1); }

// Letters past Latin Extended-A come back unchanged, so Greek and Cyrillic are still compared with
// their case. 0xF7 is the division sign between the letters.
char32_t UpperChar(char32_t c) {
  if (c < 0x80) return c >= 'a' && c <= 'z' ? c - 32 : c;
  if (c >= 0xE0 && c < 0xFF && c != 0xF7) return c - 32;
  if (Paired(c)) return IsCapital(c) ? c : c - 1;
  return c == 0xFF ? 0x178 : c == 0x131 ? U'I' : c == 0x17F ? U'S' : c;
}

// Doesn't undo UpperChar everywhere: 0x131 goes up to "I", but "I" comes down to "i".
char32_t LowerChar(char32_t c) {
  if (c < 0x80) return c >= 'A' && c <= 'Z' ? c + 32 : c;
  if (c >= 0xC0 && c < 0xDF && c != 0xD7) return c + 32;
  if (Paired(c)) return IsCapital(c) ? c + 1 : c;
  return c == 0x178 ? 0xFF : c == 0x130 ? U'i' : c;
}

char32_t TakeFolded(std::string_view& text) { return UpperChar(TakeChar(text)); }

// Paths and names are searched by the thousand and are mostly ASCII: eight bytes at a time.
constexpr std::uint64_t kEach = 0x0101010101010101u, kHighBits = 0x80 * kEach;

template <class Part>
void Load(std::uint64_t& word, std::string_view text, std::size_t at) {
  Part part;
  std::memcpy(&part, text.data() + at, sizeof part);
  word |= std::uint64_t(part) << 8 * at;
}

// Takes up to eight bytes without reading past the end and leaves the rest of the word zero. Seven
// bytes load as four at 0, two at 4 and one at 6.
inline std::uint64_t TakeWord(std::string_view& text) {
  const std::size_t size = std::min<std::size_t>(text.size(), 8);
  std::uint64_t word = 0;
  if (size & 8) Load<std::uint64_t>(word, text, 0);
  if (size & 4) Load<std::uint32_t>(word, text, 0);
  if (size & 2) Load<std::uint16_t>(word, text, size & 4);
  if (size & 1) Load<std::uint8_t>(word, text, size & 6);
  text.remove_prefix(size);
  return word;
}

std::uint64_t UpperWord(std::uint64_t word) {  // leaves all but a to z alone
  const std::uint64_t low = word & ~kHighBits;
  // Adding 0x1F lifts a byte's high bit from "a" on, and adding 5 lifts it from "{" on, so only a
  // to z keep the mark. The sums stay below 0x100 and never carry into the next byte. The mark
  // 0x80 shifted by 2 is 0x20, the bit between "a" and "A".
  const std::uint64_t letters = (low + (0x80 - 'a') * kEach) & ~(low + (0x7F - 'z') * kEach) & ~word & kHighBits;
  return word ^ letters >> 2;
}

bool IsOneOf(char32_t c, std::string_view characters) {
  if (characters.empty()) return IsSpace(c);
  while (!characters.empty())
    if (TakeChar(characters) == c) return true;
  return false;
}

std::string_view CutStart(std::string_view text, std::string_view characters) {
  // `text` follows `rest` only after a match, so the break leaves the first other character in
  // place.
  for (auto rest = text; !rest.empty(); text = rest)
    if (!IsOneOf(TakeChar(rest), characters)) break;
  return text;
}

std::string_view CutEnd(std::string_view text, std::string_view characters) {
  while (!text.empty()) {
    std::size_t last = text.size() - 1;
    while (last > 0 && Continues(text[last])) --last;
    auto character = text.substr(last);
    // Stray continuation bytes can leave something behind the character just taken. Then the end
    // isn't one whole character, and cutting stops.
    if (!IsOneOf(TakeChar(character), characters) || !character.empty()) break;
    text = text.substr(0, last);
  }
  return text;
}

// Takes halves as they are, which AppendUnit relies on; AppendChar filters them out first.
void Encode(std::string& text, char32_t c) {
  if (c < 0x80) {
    text += char(c);
    return;
  }
  const int more = c < 0x800 ? 1 : c < 0x10000 ? 2 : 3;
  // The low byte of the shifted 0xF80 is the lead mark: 0xC0, 0xE0 or 0xF0 for one, two or three
  // more bytes. 0xE9 becomes C3 A9.
  text += char(0xF80 >> more | c >> 6 * more);
  for (int i = more - 1; i >= 0; --i) text += char(0x80 | (c >> 6 * i & 0x3F));
}

template <class Number>
std::optional<Number> ParseWith(std::string_view text, auto... how) {
  text = CutEnd(CutStart(text, ""), "");
  // from_chars knows no plus sign. "+-5" keeps its plus and so is refused.
  if (text.starts_with('+') && !text.starts_with("+-")) text.remove_prefix(1);
  Number value{};
  const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value, how...);
  if (error != std::errc() || end != text.data() + text.size()) return {};
  // from_chars also reads "inf" and "nan", which count as no number here.
  if constexpr (std::is_floating_point_v<Number>)
    if (!std::isfinite(value)) return {};
  return value;
}

}  // namespace

int Units(std::string_view text) {
  int units = 0;
  while (!text.empty()) units += TakeChar(text) < 0x10000 ? 1 : 2;
  return units;
}

std::string Left(std::string_view text, int units) {
  auto rest = text;
  while (!rest.empty()) {
    auto next = rest;
    units -= TakeChar(next) < 0x10000 ? 1 : 2;
    // A character that would go over the limit is left out whole: "a" and an emoji cut to 2 units
    // give "a".
    if (units < 0) break;
    rest = next;
  }
  return std::string(text.substr(0, text.size() - rest.size()));
}

// Orders by the number of the capital letter, so "_" comes after "z". When one text begins the
// other, the shorter comes first.
int CompareFold(std::string_view a, std::string_view b) {
  while (!a.empty() && !b.empty()) {
    const char32_t x = TakeFolded(a), y = TakeFolded(b);
    if (x != y) return x < y ? -1 : 1;
  }
  return int(!a.empty()) - int(!b.empty());
}

bool EqualFold(std::string_view a, std::string_view b) {
  // Texts of different byte length can still be equal, as "ı" has two bytes and "I" one; those
  // skip the loop and go to CompareFold.
  while (a.size() == b.size() && !a.empty()) {
    auto restA = a, restB = b;
    const std::uint64_t x = TakeWord(restA), y = TakeWord(restB);
    // Only ASCII has been taken so far, so `a` and `b` still begin at a whole character for
    // CompareFold.
    if ((x | y) & kHighBits) break;
    if (UpperWord(x) != UpperWord(y)) return false;
    a = restA;
    b = restB;
  }
  return CompareFold(a, b) == 0;
}

bool BeginsFold(std::string_view text, std::string_view start) {
  while (!start.empty())
    if (text.empty() || TakeFolded(text) != TakeFolded(start)) return false;
  return true;
}

bool EndsFold(std::string_view text, std::string_view end) {
  // Counts characters and not bytes, because an equal ending may have another byte length in
  // `text`.
  auto characters = std::ranges::count_if(end, [](char byte) { return !Continues(byte); });
  std::size_t start = text.size();
  while (characters > 0 && start > 0)
    if (!Continues(text[--start])) --characters;
  return characters == 0 && EqualFold(text.substr(start), end);
}

std::size_t FindFold(std::string_view text, std::string_view part) {
  auto rest = text;
  // Tested before the check for the end, so an empty `part` is found at 0 even in empty text. The
  // result counts bytes.
  while (!BeginsFold(rest, part)) {
    if (rest.empty()) return text.npos;
    TakeChar(rest);
  }
  return text.size() - rest.size();
}

bool ContainsFold(std::string_view text, std::string_view part) { return FindFold(text, part) != text.npos; }

std::string FoldKey(std::string_view text) {
  std::string key;
  key.reserve(text.size());
  while (!text.empty()) AppendChar(key, TakeFolded(text));
  return key;
}

std::string Lower(std::string_view text) {
  std::string lower;
  lower.reserve(text.size());
  while (!text.empty()) AppendChar(lower, LowerChar(TakeChar(text)));
  return lower;
}

std::size_t FoldHash::operator()(std::string_view text) const {
  std::uint64_t hash = 0, seen = 0;
  for (auto rest = text; !rest.empty();) {
    const std::uint64_t word = TakeWord(rest);
    seen |= word;
    hash = (hash ^ UpperWord(word)) * 0x9E3779B97F4A7C15u;
    hash ^= hash >> 32;
  }
  // Equal texts need equal hashes: "ı" has other bytes than "I", so text beyond ASCII is hashed
  // again by its folded key. Folding a key changes nothing more, so the second call returns at
  // once.
  const std::string key = seen & kHighBits ? FoldKey(text) : "";
  return key.empty() || key == text ? hash : (*this)(key);
}

bool Blank(std::string_view text) { return CutStart(text, "").empty(); }
std::string Trim(std::string_view text) { return std::string(CutEnd(CutStart(text, ""), "")); }
std::string TrimStart(std::string_view text, std::string_view characters) {
  return std::string(CutStart(text, characters));
}
std::string TrimEnd(std::string_view text, std::string_view characters) {
  return std::string(CutEnd(text, characters));
}

std::vector<std::string> Split(std::string_view text, std::string_view separator) {
  std::vector<std::string> pieces;
  // An empty separator gives the whole text as one piece.
  for (std::size_t at; !separator.empty() && (at = text.find(separator)) != text.npos;
       text.remove_prefix(at + separator.size()))
    pieces.emplace_back(text.substr(0, at));
  pieces.emplace_back(text);
  return pieces;
}

std::string Replace(std::string_view text, std::string_view part, std::string_view with) {
  std::string result;
  // Goes on behind each match and never searches what it put in: "aaa" with "aa" replaced by "b"
  // gives "ba".
  for (std::size_t at; !part.empty() && (at = text.find(part)) != text.npos; text.remove_prefix(at + part.size()))
    result.append(text.substr(0, at)).append(with);
  return result.append(text);
}

template <class Number>
std::optional<Number> Parse(std::string_view text) {
  return ParseWith<Number>(text);
}
// The template's body is only here, so a number type missing from this list fails to link.
template std::optional<signed char> Parse(std::string_view);
template std::optional<unsigned char> Parse(std::string_view);
template std::optional<short> Parse(std::string_view);
template std::optional<unsigned short> Parse(std::string_view);
template std::optional<int> Parse(std::string_view);
template std::optional<unsigned> Parse(std::string_view);
template std::optional<long> Parse(std::string_view);
template std::optional<unsigned long> Parse(std::string_view);
template std::optional<long long> Parse(std::string_view);
template std::optional<unsigned long long> Parse(std::string_view);
template std::optional<float> Parse(std::string_view);
template std::optional<double> Parse(std::string_view);

// No "0x" in front: reading stops at the "x", and the result is none.
std::optional<std::uint32_t> ParseHex(std::string_view text) { return ParseWith<std::uint32_t>(text, 16); }

double RoundEven(double value) { return std::nearbyint(value); }

std::int32_t ToInt(double value) {
  // Both bounds are exclusive, because -2147483648.9 still cuts to the smallest int. NaN fails
  // both tests; casting it would be undefined.
  return value > -2147483649.0 && value < 2147483648.0 ? std::int32_t(value) : std::numeric_limits<std::int32_t>::min();
}

std::string Hex(std::string_view bytes) {
  std::string hex;
  for (const char byte : bytes) hex += fmt::format("{:02x}", static_cast<unsigned char>(byte));
  return hex;
}

std::optional<std::string> FromHex(std::string_view hex) {
  std::string bytes;
  for (; hex.size() >= 2; hex.remove_prefix(2)) {
    // ParseHex alone would accept " 7" or "+7", so the first character must itself be a digit.
    const auto byte = std::isxdigit(static_cast<unsigned char>(hex[0])) ? ParseHex(hex.substr(0, 2)) : std::nullopt;
    if (!byte || hex[1] == ' ') return {};
    bytes += char(*byte);
  }
  return hex.empty() ? std::optional(bytes) : std::nullopt;
}

bool IsSpace(char32_t c) {
  return (c >= 9 && c <= 13) || c == 32 || c == 0x85 || c == 0xA0 || c == 0x1680 || (c >= 0x2000 && c <= 0x200A) ||
         c == 0x2028 || c == 0x2029 || c == 0x202F || c == 0x205F || c == 0x3000;
}

char32_t TakeChar(std::string_view& text) {
  const auto first = static_cast<unsigned char>(text.front());
  if (first < 0x80) {
    text.remove_prefix(1);
    return first;
  }
  // 0xC0 and 0xC1 could only begin overlong forms, and 0xF5 and up would pass 0x10FFFF. These and
  // stray continuation bytes are taken alone.
  const std::size_t length = first >= 0xC2 && first < 0xE0   ? 2
                             : first >= 0xE0 && first < 0xF0 ? 3
                             : first >= 0xF0 && first < 0xF5 ? 4
                                                             : 1;
  char32_t c = first & 0x7F >> length;
  std::size_t read = 1;
  // Stops at the first byte that doesn't continue, so a cut-off sequence never swallows the
  // character after it.
  for (; read < std::min(length, text.size()) && Continues(text[read]); ++read) c = c << 6 | (text[read] & 0x3F);
  text.remove_prefix(read);
  constexpr char32_t kSmallest[] = {0, 0, 0x80, 0x800, 0x10000};
  // Overlong forms are broken too: E0 80 80 decodes to 0, below the 0x800 that three bytes must
  // reach.
  return length == 1 || read < length || c < kSmallest[length] || c > 0x10FFFF || IsHalf(c) ? kBroken : c;
}

void AppendChar(std::string& text, char32_t character) {
  Encode(text, IsHalf(character) || character > 0x10FFFF ? kBroken : character);
}

// A first half waits in the text as three bytes that no valid text holds, until the second one comes.
void AppendUnit(std::string& text, char16_t unit) {
  const std::size_t size = text.size();
  if (unit >= 0xDC00 && unit < 0xE000 && size >= 3 && text[size - 3] == '\xED' && (text[size - 2] & 0xF0) == 0xA0) {
    // D83D waits as ED A0 BD, which gives 0x3D here; with DE00 it makes 0x10000 + 0xF400 + 0x200 =
    // 0x1F600.
    const char32_t high = (text[size - 2] & 0x0F) << 6 | (text[size - 1] & 0x3F);
    text.resize(size - 3);
    Encode(text, 0x10000 + (high << 10) + (unit - 0xDC00));
  } else {
    Encode(text, unit);
  }
}

std::string Repaired(std::string text) {
  // Valid text goes back without being rebuilt.
  if (simdjson::validate_utf8(text)) return text;
  std::string repaired;
  for (std::string_view rest = text; !rest.empty();) AppendChar(repaired, TakeChar(rest));
  return repaired;
}

}  // namespace engine
