// Amounts as players read and type them.
//
//   Grouped(1234567)              // "1,234,567"
//   OutOf(340, 2000)              // "340 / 2,000"
//   StackSize(5000)               // "5,000"; of one piece nothing
//   Counted(5000, "Arrow")        // "5,000 Arrow"; of one piece the name
//   ShortAmount(1234567)         // "1.23M", where there is no room for all digits
//   BoundedAmount("70000", 9999)  // 9999
//   DigitsOnly("12,345")          // "12345"
#pragma once

std::string Grouped(int64_t amount);
std::string OutOf(int64_t amount, int64_t most);
std::string StackSize(int64_t pieces);
std::string Counted(int64_t pieces, std::string_view name);
std::string ShortAmount(int64_t amount);  // rounded down

// The number that was typed, at most `max` however long it is. None for anything but digits, with blanks around them.
std::optional<uint32_t> BoundedAmount(std::string_view text, uint32_t max);

std::string DigitsOnly(std::string text);
