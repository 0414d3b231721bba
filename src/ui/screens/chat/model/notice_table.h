#pragma once

// The notices of the game tables, and what becomes of them.
namespace QelNoticeTable {
bool IsChatSuppressed(std::string_view text);  // tells of a bonus that nobody wants to read in the chat
}
