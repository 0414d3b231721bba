// The wording of chat lines.
//
//   QelMsgBus::Chat(QelChatText::DisplayLine(packet), packet.Type);
#pragma once

struct QelChatPacket;
namespace QelMsgBus {
struct Line;
}

namespace QelChatText {

inline constexpr int kMostTyped = 128;  // characters of a line that the player sends
// Characters that one text element shows at most, which keeps its mesh small.
inline constexpr int LogsMeshCharBudget = 8000, LineMeshCharBudget = 1200;

std::string DisplayLine(const QelChatPacket&);  // "Tove : Hello"
bool IsNoticeChatType(uint8_t type);
std::string ScrambleCrossNation(std::string_view message);  // as the other nation's speech looks

// Kills.
std::string ResolveKillIds(std::string_view line);    // names instead of the numbers of unit and zone
std::string FormatDeathNotice(const QelChatPacket&);  // rich text; empty when it names nobody

// Senders that are no players.
bool IsEventInfoSender(std::string_view name);
bool IsSlaveSender(std::string_view name);
bool IsSlaveMerchantLine(std::string_view text);
std::string SlaveMerchantBody(std::string_view text);

// Rich text.
std::string RichLine(const QelMsgBus::Line&);  // in its colour, and escaped unless the markup is ours
std::string StripRich(std::string_view rich);
std::string SenderOf(std::string_view rich);  // empty for a line that nobody said
std::string ClampMeshLine(std::string_view rich);
std::string_view Tail(std::string_view text, int characters);
std::string JoinLogsWithinBudget(const std::deque<std::string>& lines);  // the newest that fit, oldest first

}  // namespace QelChatText
