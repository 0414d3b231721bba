// Text is UTF-8 in std::string everywhere. These functions work on characters, never on the device's language.
#pragma once

namespace engine {

// ---- Length and cuts, counted in 16-bit units as the server and the input fields count: most characters are 1,
// emoji 2.
int Units(std::string_view text);
std::string Left(std::string_view text, int units);  // never half a character

// ---- Ignoring case. The dotless "ı" equals "I" and "i"; "İ" equals only itself.
bool EqualFold(std::string_view a, std::string_view b);
bool ContainsFold(std::string_view text, std::string_view part);
bool BeginsFold(std::string_view text, std::string_view start);
bool EndsFold(std::string_view text, std::string_view end);
int CompareFold(std::string_view a, std::string_view b);             // below 0, 0, above 0
std::size_t FindFold(std::string_view text, std::string_view part);  // npos when not found
std::string FoldKey(std::string_view text);                          // equal for texts that are equal ignoring case
std::string Lower(std::string_view text);                            // "I" and "İ" become "i"

// ---- Maps and sets with text keys that are searched by string_view without making a string.
struct TextHash {
  using is_transparent = void;
  std::size_t operator()(std::string_view text) const { return std::hash<std::string_view>()(text); }
};
struct FoldHash {
  using is_transparent = void;
  std::size_t operator()(std::string_view text) const;
};
struct FoldEqual {
  using is_transparent = void;
  bool operator()(std::string_view a, std::string_view b) const { return EqualFold(a, b); }
};
template <class Value>
using TextMap = std::unordered_map<std::string, Value, TextHash, std::equal_to<>>;
using TextSet = std::unordered_set<std::string, TextHash, std::equal_to<>>;
template <class Value>
using FoldMap = std::unordered_map<std::string, Value, FoldHash, FoldEqual>;  // keys ignore case
using FoldSet = std::unordered_set<std::string, FoldHash, FoldEqual>;

// ---- Pieces.
bool Blank(std::string_view text);  // empty or only white space
std::string Trim(std::string_view text);
std::string TrimStart(std::string_view text, std::string_view characters = "");  // "" = white space
std::string TrimEnd(std::string_view text, std::string_view characters = "");
std::vector<std::string> Split(std::string_view text, std::string_view separator);  // empty pieces stay
std::string Replace(std::string_view text, std::string_view part, std::string_view with);

// ---- Numbers.
/// The whole text as a number of that type; white space around it and a sign are allowed.
/// None for anything else, also for a number that doesn't fit: Parse<int>(" +7 ") is 7, Parse<int>("7a") is none.
template <class Number>
std::optional<Number> Parse(std::string_view text);
std::optional<std::uint32_t> ParseHex(std::string_view text);

double RoundEven(double value);    // halves go to the even neighbour: 2.5 becomes 2
std::int32_t ToInt(double value);  // cuts the fraction off; the smallest int for NaN and for what doesn't fit

// ---- Bytes.
std::string Hex(std::string_view bytes);  // lower case
std::optional<std::string> FromHex(std::string_view hex);

// ---- Characters.
char32_t TakeChar(
    std::string_view& text);  // takes the first character off; U+FFFD for broken bytes. Not for empty text
void AppendChar(std::string& text, char32_t character);
bool IsSpace(char32_t character);
/// For readers of "\uXXXX": a pair of halves becomes one character. Call Repaired on the finished text, for halves left
/// alone.
void AppendUnit(std::string& text, char16_t unit);
/// Text from outside: each broken sequence becomes U+FFFD.
std::string Repaired(std::string text);

}  // namespace engine
