// Where the server's chat lines go, and what the chat window takes from the message bus.
#include "engine/base/log.h"
#include "engine/ui/input_field.h"
#include "model/chat/top_notices.h"
#include "model/texts/notice_colors.h"
#include "model/texts/notice_table.h"
#include "model/units/player_state.h"
#include "model/units/zone_ability_state.h"
#include "net/records/chat_packet.h"
#include "ui/screens/chat/chat_hud.h"
#include "ui/screens/chat/chat_log.h"
#include "ui/screens/chat/chat_text.h"
#include "ui/screens/chat/last_notice.h"
#include "ui/screens/chat/new_whisper_hud.h"
#include "ui/screens/chat/notice_area_hud.h"
#include "ui/screens/chat/pm_area_hud.h"
#include "ui/screens/chat/private_lines.h"
#include "ui/screens/chat/system_log.h"
#include "ui/screens/chat/whisper_hud.h"
#include "ui/screens/social/social_actions.h"

using namespace QelChatText;
using QelTopNotices::IsRightTopLine;

namespace {

// One window takes the line: the private message area when it is ready, else the whisper window.
// With neither of them nothing is shown here.
void ShowPrivate(const std::string& peer, const std::string& message, bool own) {
  if (QelPmAreaHud::Ready())
    QelPmAreaHud::Instance()->AddPrivate(peer, message, own);
  else if (auto* whisper = QelWhisperHud::Instance())
    whisper->HandlePrivateChat(peer, message, own);
}

// None for a line of anybody else: a player who begins his line with those words doesn't become that sender.
const std::string* SlaveMerchantText(const QelChatPacket& line) {
  // The notice may stand in either field. A message that begins with the merchant's words counts
  // if the sender is empty or begins with them too; failing that, a merchant's sender field is
  // itself the text. The pointer leads into the packet, so the packet must outlive it.
  const bool fromMerchant = IsSlaveMerchantLine(line.Sender);
  if ((fromMerchant || line.Sender.empty()) && IsSlaveMerchantLine(line.Message)) return &line.Message;
  return fromMerchant ? &line.Sender : nullptr;
}

// The check sits here so that lines replayed from the snapshot pass it as well as live ones.
void AppendColored(ChatLog& log, const QelMsgBus::Line& line) {
  if (!QelNoticeTable::IsChatSuppressed(QelNoticeColors::Unwrap(line.Text).Text))
    log.Append(RichLine(line), line.ChatType);
}

}  // namespace

// HandleChat uses the log and the last notice without testing them, so a line is handed on only
// once a layout is bound.
void QelChatHud::Accept(const QelChatPacket& line) {
  if (auto* chat = Instance(); chat && chat->_bound) chat->HandleChat(line);
}

// Needs _log and _systemLog to be set. The snapshot fills a new window with what the bus already
// holds; a second call on the same log would append those lines again.
void QelChatHud::Subscribe() {
  QelMsgBus::OnChatMessage.Set(*this, [this](const QelMsgBus::Line& line) { AppendColored(*_log, line); });
  QelMsgBus::OnMsgOutput.Set(*this, [this](const QelMsgBus::Line& line) { _systemLog->Append(line); });
  // A line without " : " yields an empty name here.
  _log->onLineClicked.Set(*this, [this](const std::string& rich) { Social::Whisper(SenderOf(rich)); });
  for (const QelMsgBus::Line& line : QelMsgBus::Snapshot()) {
    if (line.Chat)
      AppendColored(*_log, line);
    else
      _systemLog->Append(line);
  }
}

void QelChatHud::HandleChat(QelChatPacket line) {
  if (line.Type == QelChatType::EndPermanent || line.Type == QelChatType::Voice) return;
  // A death goes straight into the log, past the bus and its suppression check. When neither name
  // is known the text is empty, and Append drops it.
  if (line.Type == QelChatType::Battle && line.DeathNotice) return _log->Append(FormatDeathNotice(line), line.Type);
  // Ids become names before the message is compared, shown or passed on anywhere below.
  line.Message = ResolveKillIds(line.Message);
  if (line.Type == QelChatType::InfoChat || line.Type == QelChatType::CenterChat) QelMsgBus::Combat(DisplayLine(line));
  if (const std::string* text = SlaveMerchantText(line)) return DeliverSlavePrivate(SlaveMerchantBody(*text));
  if (line.Type == QelChatType::Private) {
    HandlePrivate(line);
    // Other private lines go on to the log as well, in the form HandlePrivate left them. That
    // includes the player's own line coming back from the server, which HandlePrivate keeps out of
    // the whisper window.
    if (IsSlaveSender(line.Sender)) return;
  }
  const std::string shown = DisplayLine(line);
  // Both forms are tested, since the sender in front can keep the shown line from matching where
  // the bare message does.
  if (IsRightTopLine(shown) || IsRightTopLine(line.Message)) return;
  if (IsNoticeChatType(line.Type)) {
    _lastNotice->Show(shown);
    QelNoticeAreaHud::Push(shown);
  }
  QelMsgBus::Chat(shown, line.Type);
}

void QelChatHud::HandlePrivate(QelChatPacket& line) {
  // The server sends each own line back. Its window showed it when it was sent, and may be closed by now.
  const std::string& me = QelPlayerState::Current().Name;
  // Without the test for an empty name, a line with no sender would pass for the player's own
  // until his name is known.
  if (!me.empty() && EqualFold(Trim(line.Sender), me)) return;
  // The packet is changed in place, so the log gets the scrambled text too.
  if (QelZoneAbilityState::IsEnemyNation(line.Nation) && !QelZoneAbilityState::Current.TalkOtherNation)
    line.Message = ScrambleCrossNation(line.Message);
  if (IsEventInfoSender(line.Sender)) _lastNotice->Show(line.Message.empty() ? line.Sender : line.Message);
  ShowPrivate(line.Sender, line.Message, false);
}

void QelChatHud::DeliverSlavePrivate(const std::string& text) {
  // HandleChat passes a body that is already stripped, other callers may pass the whole notice:
  // "Slave Merchant : Sold" and "Sold" both arrive as "Sold". An empty body opens nothing.
  if (const std::string body = SlaveMerchantBody(text); !body.empty()) ShowPrivate("Slave Merchant", body, false);
}

void QelChatHud::EchoPrivateLocal(std::string_view peer, std::string_view message) {
  if (!Blank(peer) && !Blank(message)) ShowPrivate(Trim(peer), Trim(message), true);
}

void QelChatHud::StripRightTopLines() {
  if (auto* chat = Instance(); chat && chat->_log) chat->_log->RemoveIf(IsRightTopLine);
}

void QelChatHud::RebuildLogText(bool stickBottom) { _log->Repaint(stickBottom); }

void QelChatHud::ForgetWhispers() { _whispers->Clear(); }
