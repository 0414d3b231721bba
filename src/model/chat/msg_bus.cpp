/*
 * Turns texts into coloured lines, remembers the latest and hands them to the listeners.
 * Everything ends in Post: answers come by PostMsg, reports by Report or ReportLine, and chat by
 * PostChat, after the filters for suppressed and repeated lines. Post cleans the text, stores the
 * line and then raises the events, chat on one and feedback on two others.
 */
#include "model/chat/msg_bus.h"

#include "model/chat/top_notices.h"
#include "model/texts/notice_table.h"
#include "model/texts/zarn_tables.h"
#include "net/records/chat_packet.h"
#include "net/records/game_scope.h"

namespace QelMsgBus {
namespace {

constexpr size_t kSavedMax = 80;
// kSystemColor has to equal the one in system_color.h: a listener comparing Line::Color with that
// would otherwise miss these lines.
constexpr Color kSystemColor{1, 0.85f, 0.35f}, kLootColor = Rgb(0x9B9BFF);

// The end of a character takes only feedback and leaves chat; the end of an account takes both.
// The callbacks hold this, so the object must not move, and lines is declared first to outlive
// them.
struct Saved {
  std::deque<Line> lines;
  EndsWith character{GameScope::Character, [this] { std::erase_if(lines, std::not_fn(&Line::Chat)); }};
  EndsWith account{GameScope::Account, [this] { lines.clear(); }};  // they may be private
};

std::deque<Line>& SavedLines() {
  static Saved saved;
  return saved.lines;
}

// Remembered first: a listener that looks back finds the line already there.
void Post(std::string_view text, bool rich, Line line) {
  // Leading marks are cut from plain text, so it can't pass for our markup. A text of two marks
  // and nothing else is cut at 2, its size, and dropped as empty.
  line.Text =
      rich ? kRich + std::string(text) : std::string(text.substr(std::min(text.find_first_not_of(kRich), text.size())));
  if (line.Text.empty()) return;
  auto& saved = SavedLines();
  // A copy is stored and listeners get the local line, so one that posts again, and thereby pops
  // the front, can't pull the text away from the others.
  saved.push_back(line);
  if (saved.size() > kSavedMax) saved.pop_front();
  if (line.Chat) return OnChatMessage(line);
  OnMsgOutput(line);
  OnMessage(line);
}

void Report(std::string_view text, Color color) { Post(text, false, {.Color = color, .Report = true}); }

// One that QelText::Line has made. The table may have marked it up; a name in it can't.
void ReportLine(std::string_view text, Color color) {
  Post(text, QelZarnTables::UsesEngineRichText(text), {.Color = color, .Report = true});
}

Color ChatColor(uint8_t chatType) {
  constexpr Color kYellow{1, 1, 0}, kGreen{0, 1, 0}, kTeal{0, 0.75f, 0.75f};
  switch (chatType) {
    case QelChatType::Private: return {1, 1, 0.3f};
    case QelChatType::Party:
    case QelChatType::Force: return kTeal;
    case QelChatType::Shout: return {0.97f, 0.4f, 0.02f};
    case QelChatType::Tovriks:
    case QelChatType::Alliance:
    case QelChatType::ClanNotice: return kGreen;
    case QelChatType::Gm: return {1, 0.45f, 0.45f};
    case QelChatType::Public:
    case QelChatType::WarSystem:
    case QelChatType::Permanent:
    case QelChatType::Quest:
    case QelChatType::NoticeAll:
    case QelChatType::Notice:
    case QelChatType::InfoChat:
    case QelChatType::CenterChat: return kYellow;
  }
  return kWhite;
}

}  // namespace

// A copy, so new lines may arrive while a window replays it.
std::vector<Line> Snapshot() { return {SavedLines().begin(), SavedLines().end()}; }

void System(std::string_view text) { PostMsg(text, kSystemColor); }
void SkillFail(std::string_view text) { PostMsg(text, {1, 0, 0}); }
void LootFail(std::string_view text) { PostMsg(text, kLootColor); }
void Combat(std::string_view text) { Report(text, {1, 0.72f, 0.45f}); }
void Loot(std::string_view text) { Report(text, kLootColor); }
void Exp(std::string_view text) { ReportLine(text, {1, 1, 0}); }
void Np(std::string_view text) { Report(text, {1, 0.82f, 0.35f}); }
void HpLost(std::string_view text) { ReportLine(text, {1, 0.23f, 0.23f}); }
void DamageAbsorbed(std::string_view text) { Report(text, kSystemColor); }
void SelfHpRecover(std::string_view text) { ReportLine(text, Rgb(0x80FF80)); }
void MpUsed(std::string_view text) { ReportLine(text, Rgb(0x8080FF)); }
void MpRecover(std::string_view text) { ReportLine(text, Rgb(0x8080FF)); }
void TargetDamage(std::string_view text) { ReportLine(text, kWhite); }
void HpRecover(std::string_view text) { ReportLine(text, Rgb(0x80FF80)); }
void SkillName(std::string_view text) { ReportLine(text, kWhite); }
void SkillMiss(std::string_view text) { Report(text, {1, 0, 0}); }
void AttackLine(std::string_view text) { ReportLine(text, kWhite); }

void PostMsg(std::string_view text, Color color, bool rich) {
  // Tested here because a rich empty text would reach Post's own test as a lone kRich and pass.
  if (!text.empty()) Post(text, rich, {.Color = color});
}

void Chat(std::string_view text, uint8_t chatType) {
  if (!QelNoticeTable::IsChatSuppressed(text)) PostChat(text, ChatColor(chatType), chatType);
}

void PostChat(std::string_view text, Color color, uint8_t chatType, bool rich) {
  if (!text.empty() && !QelTopNotices::IsRightTopLine(text))
    Post(text, rich, {.Color = color, .ChatType = chatType, .Chat = true});
}

void DropRightTopChat() {
  // Feedback with the same words stays.
  std::erase_if(SavedLines(), [](const Line& line) { return line.Chat && QelTopNotices::IsRightTopLine(line.Text); });
}

}  // namespace QelMsgBus
