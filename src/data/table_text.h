// Small readings of the texts that some table columns hold.
#pragma once

namespace TableText {

/// The number at the start of the text, after blanks. None gives 0, one beyond 32 bits the smallest number.
int32_t atoi(std::string_view text);
/// The digits at the start of the text; 4294967295 when there are none or the number is larger.
uint32_t ParseUnsignedPrefix(std::string_view text);
/// Two hexadecimal digits a byte, scrambled.
std::string EncryptStringToHex(std::string_view text);

}  // namespace TableText
