// The text of the wire: Windows-1254 (Turkish), or UTF-8 where the sender used that. Inside the program text is UTF-8.
#pragma once

namespace QelCp1254 {

std::string Encode(std::string_view text);   // "?" for a character without a byte
std::string Decode(std::string_view bytes);  // U+FFFD for a byte without a character
std::string DecodeWire(
    std::string_view bytes);  // UTF-8 when that is what the bytes are, else Windows-1254; never throws

bool IsValidUtf8(std::string_view bytes);  // by lead and continuation bytes only
bool HasNonAscii(std::string_view bytes);

// Text that went through a single-byte code page once too often ("Ã§" for "ç"); other text comes back as it is.
std::string RepairUtf8Mojibake(std::string text);
std::string FixDatabaseText(std::string text);

}  // namespace QelCp1254
