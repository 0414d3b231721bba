// What becomes of a typed line: channels, commands and whispers.
#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "engine/ui/input_field.h"
#include "model/chat/msg_bus.h"
#include "model/units/player_state.h"
#include "net/game_client/game_client.h"
#include "net/records/chat_packet.h"
#include "net/session/net_session.h"
#include "ui/core/text_prompt.h"
#include "ui/screens/chat/chat_hud.h"
#include "ui/screens/chat/chat_text.h"
#include "ui/screens/chat/new_whisper_hud.h"
#include "ui/screens/chat/pm_area_hud.h"
#include "ui/screens/chat/private_lines.h"
#include "ui/screens/chat/whisper_hud.h"
#include "ui/screens/events/rank_board_hud.h"

namespace {

std::optional<uint8_t> ChannelOfPrefix(char first) {
  switch (first) {
    case '!': return QelChatType::Shout;
    case '#': return QelChatType::Party;
    case '$': return QelChatType::Tovriks;
  }
  return std::nullopt;
}

// The first word, and what follows it.
std::pair<std::string, std::string> SplitAtSpace(std::string_view text) {
  // Without a space, find gives npos, which the second substr would reject by throwing. Capped to
  // the size, "Tove" becomes {"Tove", ""}.
  const size_t space = std::min(text.find(' '), text.size());
  return {Trim(text.substr(0, space)), Trim(text.substr(space))};
}

void AskForPartner(const std::string& partner) {
  if (auto* game = GameClient(Gate::Gameplay)) game->SendChatTarget(partner);
}

void SendPrivate(const PrivateLines::Line& line) {
  auto* game = GameClient(Gate::Gameplay);
  // Nothing is echoed either, so the window doesn't show a line that was not sent.
  if (!game) return;
  game->SendChat(QelChatType::Private, line.text);
  // A line is marked as shown when SelectWhisperTarget has already put it into the private message
  // area; an echo would double it.
  if (!line.shown) QelChatHud::EchoPrivateLocal(line.partner, line.text);
}

}  // namespace

QelChatHud::QelChatHud()
    : _whispers(std::make_unique<PrivateLines>(PrivateLines::Server{.ask = AskForPartner, .send = SendPrivate})) {}

// The guard applies to the field's submit event alone. TrySendChat, called directly, isn't held
// back by it.
void QelChatHud::OnSubmit(const std::string& text) {
  if (Clock::Real() >= _ignoreSubmitUntil && !_focusPending) TrySendChat(text);
}

// The order matters: whisper commands come before the refusal of unknown ones, and a channel
// prefix is looked for last. The blank test also ensures that front() has a character to read.
void QelChatHud::TrySendChat(std::string_view text) {
  if (Blank(text)) {
    if (_input) _input->Deactivate();
    return;
  }
  const std::string line = Left(Trim(text), QelChatText::kMostTyped);
  if (TryHandleWhisperCommand(line) || TryHandleAtWhisper(line)) return ClearInput();
  // A single character is plain text, even "!" or "/". Taken as a prefix, "!" would leave an empty
  // line to shout.
  if (Units(line) < 2) return SendOn(_chatType, line);
  if (line.front() == '/') {
    QelMsgBus::System("Unknown command: " + line);
    return ClearInput();
  }
  // The prefix holds for this line alone: "! hello" shouts "hello", and _chatType stays as it was.
  if (const auto channel = ChannelOfPrefix(line.front())) return SendOn(*channel, TrimStart(line.substr(1)));
  SendOn(_chatType, line);
}

// True means that the line is used up and the caller empties the field. The line is trimmed, so a
// bare "/w" lacks the blank after it and ends as an unknown command.
bool QelChatHud::TryHandleWhisperCommand(const std::string& line) {
  const std::string lower = Lower(line);
  if (lower == "/rank" || lower == "/ranking") {
    QelRankBoardHud::Toggle();
    return true;
  }
  if (!lower.starts_with("/w ") && !lower.starts_with("/whisper ")) return false;
  // Split from the typed line, not the lowered copy, to keep its case: "/w Tove Hi there" gives
  // "Tove" and "Hi there".
  const auto [name, message] = SplitAtSpace(SplitAtSpace(line).second);
  SelectWhisperTarget(name, message);
  return true;
}

bool QelChatHud::TryHandleAtWhisper(const std::string& line) {
  if (!line.starts_with('@')) return false;
  const auto [name, message] = SplitAtSpace(line.substr(1));
  // "@Tove" without a message, or "@ Tove hi" with a blank after the sign, isn't a whisper and
  // goes out as an ordinary line.
  if (name.empty() || message.empty()) return false;
  SelectWhisperTarget(name, message);
  return true;
}

// A refused line is cleared from the field like a sent one, except where a whisper partner is
// still to be named.
void QelChatHud::SendOn(uint8_t type, const std::string& line) {
  auto* game = GameClient(Gate::Gameplay);
  if (!game) {
    LogWarning("[Chat] Cannot send — not in gameplay / disconnected");
    QelMsgBus::System("Cannot send chat (not connected).");
  } else if (type == QelChatType::Tovriks && QelPlayerState::Current().TovriksId <= 0) {
    QelMsgBus::System("You are not in a clan.");
  } else if (type != QelChatType::Private) {
    game->SendChat(type, line);
  } else if (_whisperTarget.empty()) {
    return PromptWhisperName();  // the line stays in the field
  } else {
    _whispers->Send({.partner = _whisperTarget, .text = line});
  }
  ClearInput();
}

void QelChatHud::ClearInput() {
  if (!_input) return;
  _input->Set("");
  _input->Deactivate();
}

void QelChatHud::SetChatMode(uint8_t type) {
  _chatType = type;
  RefreshChannelVisuals();
  if (type == QelChatType::Private && _whisperTarget.empty())
    PromptWhisperName();
  else
    FocusInput();
}

// Sets the partner at once, before the server has answered; ApplyChatTargetResult takes him back
// if he is refused.
void QelChatHud::SelectWhisperTarget(std::string_view name, std::string_view firstMessage) {
  if (Blank(name) || !GameClient(Gate::Gameplay)) return;
  const std::string peer = Trim(name);
  if (EqualFold(peer, QelPlayerState::Current().Name)) return QelMsgBus::System("You cannot whisper to yourself.");
  const std::string body = Trim(firstMessage);
  const bool inArea = QelPmAreaHud::Ready();
  if (inArea) {
    QelPmAreaHud::Instance()->OpenPeer(peer);
    QelPmAreaHud::Instance()->AddPrivate(peer, body, true);
  }
  _whisperTarget = peer;
  // The whisper window gets the first message along with the request to open. Without it, or when
  // the private message area has the line, the queue takes the message.
  if (auto* whisper = QelWhisperHud::Instance(); whisper && !inArea)
    whisper->OpenOrFocus(peer, true, body);
  else
    _whispers->Request({.partner = peer, .text = body, .shown = inArea});
}

void QelChatHud::PromptWhisperName() {
  if (QelNewWhisperHud::TryShow("")) return;
  auto* prompt = QelTextPrompt::Ensure(_root ? &_root->node() : nullptr);
  if (!prompt) return;
  // The window is looked up again when the name is entered, as it may be gone by then.
  prompt->Show("Whisper", "Character name", [](const std::string& name) {
    if (auto* chat = Instance()) chat->SelectWhisperTarget(name);
  });
}

void QelChatHud::ApplyChatTargetResult(bool ok, const std::string& name) {
  auto* whisper = QelWhisperHud::Instance();
  if (whisper && !QelPmAreaHud::Ready()) whisper->OnChatTargetResult(ok, name);
  // Asked before Answer is called, because it concerns the request that this result settles. A
  // result for a reply leaves the chosen partner and channel alone.
  const bool forReply = _whispers->AsksForReply();
  // After a refusal the partner is empty, so the next private line prompts for a name.
  if (!forReply) _whisperTarget = ok ? name : "";
  _whispers->Answer(ok, name);
  if (!ok || name.empty())
    return QelMsgBus::System(name.empty() ? "Whisper target not found." : name + " is not accepting whispers.");
  if (forReply) return;
  if (!_input || _input->Value().empty()) {  // a line that has been begun keeps its channel
    _chatType = QelChatType::Private;
    RefreshChannelVisuals();
  }
  if (!ui::Typing()) FocusInput();  // whoever writes in another field goes on there
  if (!whisper && !QelPmAreaHud::Instance()) QelMsgBus::System("Whisper → " + name);
}
