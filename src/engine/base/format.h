// Numbers, dates and texts put into patterns such as "{0} sold {1:N0} coins".
// After the colon: 0 00 0.0 0.0# (digits that must and that may stand), F0 to F9 (decimals), N0 to N9 (decimals,
// grouped), D1 to D9 (leading zeros), X X2 (hexadecimal), and for dates yyyy-MM-dd HH:mm:ss in any arrangement or g
// (short date and time). Halves are rounded away from zero, as players expect: 0.125 shows as 0.13.
#pragma once

#include "engine/base/clock.h"

namespace engine {

struct Culture {
  char group = ',', decimal = '.';
  std::string_view shortDate = "MM/dd/yyyy", shortTime = "HH:mm";

  static const Culture Invariant;
  static Culture Device;  // the player's; may be replaced at the start
};

/// One value for a pattern. Refers to texts without copying them, so use it within the same statement.
class Arg {
 public:
  Arg() = default;                    // shows as nothing
  template <std::same_as<bool> Bool>  // a pointer is no bool
  Arg(Bool value) : _value(std::string_view(value ? "True" : "False")) {}
  Arg(char) = delete;  // a number or a letter? Say which
  template <std::signed_integral Whole>
  Arg(Whole value) : _value(std::int64_t(value)), _bytes(sizeof value) {}
  template <std::unsigned_integral Whole>
  requires(!std::same_as<Whole, bool>) Arg(Whole value) : _value(std::uint64_t(value)), _bytes(sizeof value) {}
  Arg(float value) : _value(value) {}
  Arg(double value) : _value(value) {}
  Arg(const char* text) : _value(std::string_view(text)) {}
  Arg(std::string_view text) : _value(text) {}
  Arg(const std::string& text) : _value(std::string_view(text)) {}
  Arg(const DateTime& date) : _value(date) {}

 private:
  friend class ValueFormat;

  std::variant<std::string_view, std::int64_t, std::uint64_t, float, double, DateTime> _value;
  int _bytes = 0;  // of a whole number: -1 is FF as a byte, FFFFFFFF as an int
};

/// For patterns from tables and other outside texts: none when an argument is missing or a brace stands alone. "{{"
/// shows as "{".
std::optional<std::string> Format(std::string_view pattern, std::span<const Arg> args,
                                  const Culture& culture = Culture::Invariant);

/// For the program's own patterns: Fill("{0:00}:{1:00}", minutes, seconds). One that doesn't fit comes back as it
/// stands.
template <class... Values>
std::string Fill(std::string_view pattern, const Values&... values) {
  const std::array<Arg, sizeof...(values)> args{Arg(values)...};
  return Format(pattern, args).value_or(std::string(pattern));
}

/// One value alone: ToText(1234567, "N0") is "1,234,567".
std::string ToText(const Arg& value, std::string_view format = "", const Culture& culture = Culture::Invariant);

}  // namespace engine
