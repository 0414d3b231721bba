// The server's notices: an id and arguments, which the game's tables put into words.
//
//   QelMsgBus::Chat(QelNoticeTable::Format(id, {name, count}), type);
#pragma once

struct TABLE_NOTICE;

namespace QelNoticeTable {

const TABLE_NOTICE* Row(int32_t noticeId);
std::optional<std::string> TryTemplate(int32_t noticeId);  // with its places numbered: "{0} killed {1}"
std::string Format(int32_t noticeId,
                   const std::vector<std::string>& args = {});  // "[Notice #7] Ada 5" without words for it

// Bonuses that nobody wants to read about.
bool IsAreaBonus(std::string_view text);       // not in the banner
bool IsChatSuppressed(std::string_view text);  // not in the chat

}  // namespace QelNoticeTable
