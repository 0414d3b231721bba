/*
 * Fills patterns with values and rounds numbers as decimal text instead of in binary. Format cuts
 * the pattern into plain text and fields, and ValueFormat picks the layout by the kind of each
 * value. Formatted numbers mostly become a Decimal, which Lay rounds, pads, groups and signs. A
 * format that doesn't suit its value yields none: Format then gives up the whole pattern, while
 * ToText falls back to the plain form.
 */
#include "engine/base/format.h"

#include <charconv>

#include "engine/base/text.h"

namespace engine {
namespace {

/// A number as its decimal digits; `point` of them stand before the decimal sign.
struct Decimal {
  bool negative = false;
  std::string digits;
  int point = 0;

  explicit Decimal(std::uint64_t value) : digits(std::to_string(value)), point(int(digits.size())) {}
  // Negated as an unsigned number, since the smallest 64-bit value has no positive counterpart and
  // -value would overflow.
  explicit Decimal(std::int64_t value) : Decimal(value < 0 ? 0 - std::uint64_t(value) : std::uint64_t(value)) {
    negative = value < 0;
  }
  // The scientific form gives digits and exponent apart: 0.125 is written as "1.25e-01", which
  // makes the digits "125" with point 0.
  explicit Decimal(
      std::floating_point auto value) {  // the shortest digits that read back: what a player takes the number for
    char text[64];
    const char* end = std::to_chars(text, std::end(text), std::abs(value), std::chars_format::scientific).ptr;
    const std::string_view all(text, std::size_t(end - text));
    const std::size_t exponent = all.find('e');
    digits = Replace(all.substr(0, exponent), ".", "");
    point = 1 + Parse<int>(all.substr(exponent + 1)).value_or(0);
    negative = value < 0;
  }

  // Places outside the stored digits read as zeros, on both sides. 0.05 is "5" with point -1, so
  // its first decimal is At(-1), a '0'.
  char At(int i) const { return i >= 0 && i < int(digits.size()) ? digits[std::size_t(i)] : '0'; }

  // Cuts the digits after the wanted decimals and looks only at the first one dropped. 0.125 to
  // two decimals keeps "12", sees '5' and becomes "13". A negative keep means that even the first
  // dropped place is a zero before the digits, so nothing rounds up.
  void RoundTo(int decimals) {
    const int keep = point + decimals;
    if (keep < int(digits.size())) {
      const bool up = keep >= 0 && At(keep) >= '5';
      digits.resize(std::size_t(std::max(keep, 0)));
      if (up) Increase();
    }
    if (digits.find_first_not_of('0') == digits.npos) negative = false;  // never "-0"
  }

 private:
  // Adds one to the last digit and carries to the left. 9.99 to one decimal has "99" left, which
  // turns into "00" and then "100" with point 2: 10.0. Empty digits become "1" in the same way.
  void Increase() {
    for (std::size_t i = digits.size(); i-- > 0;) {
      if (digits[i]++ != '9') return;
      digits[i] = '0';
    }
    digits.insert(0, 1, '1');
    ++point;
  }
};

struct Shape {
  int whole = 1, decimals = 0, mostDecimals = 0;  // at least so many digits before the decimal sign, so many after it
  bool grouped = false;
};

// Takes its own copy of the number, because rounding changes it. The order counts: zeros are
// filled in before grouping, and the sign comes last so that neither step counts it as a digit.
std::string Lay(Decimal number, Shape shape, const Culture& culture) {
  number.RoundTo(shape.mostDecimals);
  std::string text;
  // Leading zeros are left out here, so 0 gives an empty text; shape.whole decides whether a zero
  // stands before the decimal sign.
  for (int i = 0; i < number.point; ++i)
    if (!text.empty() || number.At(i) != '0') text += number.At(i);
  text.insert(0, std::size_t(std::max(0, shape.whole - int(text.size()))), '0');
  if (shape.grouped)
    for (int i = int(text.size()) - 3; i > 0; i -= 3) text.insert(std::size_t(i), 1, culture.group);
  if (number.negative) text.insert(0, 1, '-');

  std::string fraction;
  // Lays out the most decimals first, then drops zeros from the end down to those that must stand:
  // 1.5 by "0.0#" goes from "50" to "5".
  for (int i = 0; i < shape.mostDecimals; ++i) fraction += number.At(number.point + i);
  while (int(fraction.size()) > shape.decimals && fraction.back() == '0') fraction.pop_back();
  return fraction.empty() ? text : text + culture.decimal + fraction;
}

/// "00.0#": zeros are digits that must stand, "#" digits that may.
std::optional<Shape> CustomShape(std::string_view format) {
  if (format.empty() || format.find_first_not_of("0#.") != format.npos || std::ranges::count(format, '.') > 1)
    return {};
  // Without a dot, all of the format counts as whole digits and the decimals are empty. "00.0#"
  // gives whole 2, decimals 1, mostDecimals 2.
  const std::size_t dot = std::min(format.find('.'), format.size());
  const auto decimals = format.substr(std::min(dot + 1, format.size()));
  return Shape{int(std::ranges::count(format.substr(0, dot), '0')), int(std::ranges::count(decimals, '0')),
               int(decimals.size())};
}

/// The letter and number of "N0"; none for anything else.
struct Named {
  char letter;
  std::optional<int> number;
};
std::optional<Named> ReadNamed(std::string_view format) {
  if (format.empty() || format.size() > 3 || !std::isalpha(static_cast<unsigned char>(format[0]))) return {};
  const auto digits = format.substr(1);
  if (digits.find_first_not_of("0123456789") != digits.npos) return {};
  return Named{format[0], Parse<int>(digits)};
}

// The length of a run of one letter is the least width: in March "M" gives 3 and "MM" 03. Other
// characters are copied. The culture's two patterns must be spelled out, since an empty one or "g"
// would lead back here without end.
std::string LayDate(const DateTime& date, std::string_view format, const Culture& culture) {
  if (format.empty() || format == "g")
    return LayDate(date, culture.shortDate, culture) + " " + LayDate(date, culture.shortTime, culture);
  const std::pair<char, int> fields[] = {{'y', date.year}, {'M', date.month},  {'d', date.day},
                                         {'H', date.hour}, {'m', date.minute}, {'s', date.second}};
  std::string text;
  while (!format.empty()) {
    const auto field = std::ranges::find(fields, format[0], &std::pair<char, int>::first);
    const std::size_t run =
        field == std::end(fields) ? 1 : std::min(format.find_first_not_of(format[0]), format.size());
    text += field == std::end(fields) ? std::string(1, format[0]) : fmt::format("{:0{}}", field->second, run);
    format.remove_prefix(run);
  }
  return text;
}

}  // namespace

const Culture Culture::Invariant;
Culture Culture::Device;

/// Lays one argument by its format; none for a format that its kind doesn't have.
class ValueFormat {
 public:
  ValueFormat(const Arg& arg, std::string_view format, const Culture& culture)
      : _arg(arg), _format(format), _culture(culture) {}

  std::optional<std::string> Result() const {
    return std::visit([this](const auto& value) { return Show(value); }, _arg._value);
  }

 private:
  std::optional<std::string> Show(std::string_view text) const { return std::string(text); }
  std::optional<std::string> Show(const DateTime& date) const { return LayDate(date, _format, _culture); }

  std::optional<std::string> Show(std::integral auto value) const {
    if (_format.empty()) return std::to_string(value);
    const auto named = ReadNamed(_format);
    if (named && (named->letter == 'D' || named->letter == 'd'))
      return Lay(Decimal(value), {.whole = std::max(1, named->number.value_or(1))}, _culture);
    if (named && (named->letter == 'X' || named->letter == 'x')) {
      // Drops the sign bits that widening to 64 bits added: for a 4-byte -1 the mask is shifted by
      // 32 and leaves FFFFFFFF. Each whole-number constructor of Arg sets _bytes, which keeps the
      // shift below 64.
      const std::uint64_t bits = std::uint64_t(value) & ~std::uint64_t(0) >> (64 - 8 * _arg._bytes);
      const int width = std::max(1, named->number.value_or(1));
      return named->letter == 'X' ? fmt::format("{:0{}X}", bits, width) : fmt::format("{:0{}x}", bits, width);
    }
    return ShowNumber(Decimal(value), named);
  }

  std::optional<std::string> Show(std::floating_point auto value) const {
    if (std::isnan(value)) return "NaN";
    if (std::isinf(value)) return value > 0 ? "Infinity" : "-Infinity";
    if (_format.empty()) return Replace(fmt::format("{}", value), ".", std::string_view(&_culture.decimal, 1));
    return ShowNumber(Decimal(value), ReadNamed(_format));
  }

  // A format that isn't a letter with a number is tried as a custom shape. Of the letters only N
  // and F pass here, with two decimals unless a number is given.
  std::optional<std::string> ShowNumber(const Decimal& number, const std::optional<Named>& named) const {
    if (!named) {
      const auto shape = CustomShape(_format);
      return shape ? std::optional(Lay(number, *shape, _culture)) : std::nullopt;
    }
    const int decimals = named->number.value_or(2);
    const bool grouped = named->letter == 'N' || named->letter == 'n';
    if (!grouped && named->letter != 'F' && named->letter != 'f') return {};
    return Lay(number, {1, decimals, decimals, grouped}, _culture);
  }

  // Refers to the caller's argument and culture, so make it and take its Result within one
  // statement.
  const Arg& _arg;
  std::string_view _format;
  const Culture& _culture;
};

// Doubled braces must be handled before the check for single ones, which would reject them.
// "{0:N0}" splits into index 0 and format "N0"; without a colon the format is empty.
std::optional<std::string> Format(std::string_view pattern, std::span<const Arg> args, const Culture& culture) {
  std::string text;
  while (!pattern.empty()) {
    const std::size_t brace = std::min(pattern.find_first_of("{}"), pattern.size());
    text += pattern.substr(0, brace);
    pattern.remove_prefix(brace);
    if (pattern.empty()) break;
    if (pattern.starts_with("{{") || pattern.starts_with("}}")) {
      text += pattern[0];
      pattern.remove_prefix(2);
      continue;
    }
    const std::size_t end = pattern.find('}');
    if (pattern[0] == '}' || end == pattern.npos) return {};
    const auto field = pattern.substr(1, end - 1);
    const std::size_t colon = std::min(field.find(':'), field.size());
    const auto index = Parse<std::size_t>(field.substr(0, colon));
    if (!index || *index >= args.size()) return {};
    const auto value = ValueFormat(args[*index], field.substr(std::min(colon + 1, field.size())), culture).Result();
    if (!value) return {};
    text += *value;
    pattern.remove_prefix(end + 1);
  }
  return text;
}

// The second call can't fail and so goes no deeper: each kind of value accepts an empty format.
std::string ToText(const Arg& value, std::string_view format, const Culture& culture) {
  const auto text = ValueFormat(value, format, culture).Result();
  return text ? *text : ToText(value, "", culture);
}

}  // namespace engine
