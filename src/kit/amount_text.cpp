/*
 * Turns amounts into text and typed text back into amounts; Grouped supplies the digit grouping
 * for the other functions that show full numbers.
 */
#include "kit/amount_text.h"

#include "engine/base/format.h"
#include "engine/base/text.h"

std::string Grouped(int64_t amount) { return engine::ToText(amount, "N0"); }

std::string OutOf(int64_t amount, int64_t most) { return Grouped(amount) + " / " + Grouped(most); }

std::string StackSize(int64_t pieces) { return pieces < 2 ? "" : Grouped(pieces); }

std::string Counted(int64_t pieces, std::string_view name) {
  return pieces < 2 ? std::string(name) : fmt::format("{} {}", Grouped(pieces), name);
}

std::string ShortAmount(int64_t amount) {
  constexpr std::pair<int64_t, char> kUnits[] = {{1'000'000'000, 'B'}, {1'000'000, 'M'}, {1'000, 'K'}};
  for (const auto& [size, letter] : kUnits) {
    if (amount < size) continue;
    // Whole division cuts to hundredths before the double is made: 1234567 / 10000 = 123 gives
    // 1.23. From 100 units on the decimals go, so 123456789 reads "123M".
    const double units = double(amount / (size / 100)) / 100;
    return fmt::format("{}{}", units < 100 ? units : std::floor(units), letter);
  }
  return std::to_string(amount);
}

std::optional<uint32_t> BoundedAmount(std::string_view text, uint32_t max) {
  const std::string digits = engine::Trim(text);
  if (digits.empty() || digits.find_first_not_of("0123456789") != std::string::npos) return std::nullopt;
  // Only digits get this far, so a failed parse means a number too large for the type, and max
  // stands in.
  return std::min(engine::Parse<uint32_t>(digits).value_or(max), max);
}

std::string DigitsOnly(std::string text) {
  std::erase_if(text, [](char letter) { return letter < '0' || letter > '9'; });
  return text;
}
