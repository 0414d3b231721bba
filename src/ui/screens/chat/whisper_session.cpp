/*
 * Shows one conversation as an open window or as a tab, and keeps its newest 40 lines. Bind has to
 * come first: it finds the texts, input, bars and buttons of both nodes by id. Add stores a line,
 * redraws the log, and clears or raises the unread count. Expand and Minimize swap window and tab
 * and raise onShown, so that the owner can place them. Typed text leaves through onSend and enters
 * the log only when Add is called with it.
 */
#include "ui/screens/chat/whisper_session.h"

#include "engine/ui/canvas.h"
#include "ui/core/kit/find_element.h"
#include "ui/core/kit/line_text.h"
#include "ui/screens/chat/chat_text.h"
#include "ui/screens/social/party_actions.h"

namespace {

constexpr float BlinkInterval = 0.28f;
constexpr int kHighestCount = 99;

InputField& InputOn(Node& element) {
  if (auto there = element.Below<InputField>()) return *there;
  auto& input = element.Add<InputField>();
  input.text = element.Below<Text>();
  input.target = element.Below<Graphic>();
  return input;
}

}  // namespace

void WhisperSession::Bind(const std::string& peer, Node& tab) {
  _peer = peer;
  _tab = tab;
  for (Node* window : {&node(), &tab})
    if (auto title = FindElement<Text>(*window, "exit_id")) {
      title->smallest = 8;
      title->Set(Escaped(peer));
    }
  _chatLog = FindElement<Text>(node(), "exit_chat");
  if (_chatLog) {
    _chatLog->rich = _chatLog->cut = false;
    _chatLog->wrap = true;
    _chatLog->align = Align::LowerLeft;
    _chatLog->Set("");
    _chatLog->node().Need<ClipRect>();  // older lines would rise out of the window
  }
  _msgCount = FindElement<Text>(tab, "str_mcount");
  // Index 0 is the window's bar and 1 the tab's; both are switched together, whichever is showing.
  _litBars = {FindElement(node(), "top_bar_on"), FindElement(tab, "base_on")};
  _normalBars = {FindElement(node(), "top_bar_normal"), FindElement(tab, "base_normal")};
  BindInput();
  BindButtons();
  // The copied counter and bars may show anything, so they are set to the state of nothing unread.
  ClearUnread();
}

void WhisperSession::BindInput() {
  auto element = FindElement(node(), "edit_chat");
  if (!element) return;
  _input = InputOn(*element);
  _input->interactable = true;
  _input->readOnly = _input->lines = false;
  _input->limit = QelChatText::kMostTyped;
  if (_input->text) _input->text->rich = _input->text->hit = false;
  _input->onSubmit.Set(*this, &WhisperSession::OnSubmit);
}

void WhisperSession::BindButtons() {
  const auto wire = [this](Node& window, std::string_view id, std::function<void()> action) {
    if (auto button = FindElement(window, id)) OnClick(*button, *this, std::move(action));
  };
  wire(node(), "btn_close", [this] { onClose(); });
  wire(node(), "btn_hide", [this] { Minimize(); });
  wire(node(), "btn_party", [this] { QelPartyActions::InviteTargetOrSelected(_peer); });
  wire(node(), "btn_chat", [this] { FocusInput(); });
  wire(*_tab, "btn_open", [this] { Expand(); });
  wire(*_tab, "btn_block", [] {});
}

void WhisperSession::OnSubmit(const std::string& text) {
  if (Blank(text)) return;
  _input->Set("");
  // Trimmed before it is cut, so that spaces at the front don't use up the limit.
  onSend(Left(Trim(text), QelChatText::kMostTyped));
  FocusInput();
}

void WhisperSession::Add(std::string_view speaker, std::string_view message, bool fromSelf) {
  std::string line = Escaped(fmt::format("{} : {}", speaker, message));
  // An own line comes twice: when it is sent, and back from the server.
  if (fromSelf && !_log.empty() && _log.back() == line) return;
  _log.push_back(std::move(line));
  if (_log.size() > MaxLines) _log.pop_front();
  if (_chatLog) _chatLog->Set(QelChatText::JoinLogsWithinBudget(_log));
  // An own line opens the window, and Expand clears the count through FocusInput. A partner's line
  // counts as read only while the input has the focus; otherwise the count rises even with the
  // window open.
  if (fromSelf && !IsExpanded())
    Expand();
  else if (fromSelf || (_input && _input->Focused()))
    ClearUnread();
  else
    NotifyUnread();
}

void WhisperSession::Expand() {
  node().SetActive(true);
  node().SetIndex(-1);
  _tab->SetActive(false);
  // Raised after both nodes are switched, because the HUD's Relayout reads which of them is
  // active.
  onShown();
  FocusInput();
}

void WhisperSession::Minimize() {
  node().SetActive(false);
  _tab->SetActive(true);
  _tab->SetIndex(-1);
  onShown();
}

void WhisperSession::FocusInput() {
  if (_input) _input->Focus();
  ClearUnread();
}

void WhisperSession::NotifyUnread() {
  _unread = std::min(_unread + 1, kHighestCount);
  if (_msgCount) _msgCount->Set(std::to_string(_unread));
  // A fresh session shows neither node, so its first unread line brings up the tab.
  if (!IsExpanded()) Minimize();
}

void WhisperSession::ClearUnread() {
  _unread = 0;
  if (_msgCount) _msgCount->Set("");
  ShowBlink(false);
}

void WhisperSession::Blink(float seconds) {
  // Stopping here can't leave the bars lit, as ClearUnread switches them off when it sets the
  // count to 0.
  if (_unread == 0) return;
  _blinkTimer += seconds;
  if (_blinkTimer < BlinkInterval) return;
  // The rest of the time is dropped, so a call flips the bars at most once: a frame of one second
  // makes one change, not three.
  _blinkTimer = 0;
  ShowBlink(!_blinkPhase);
}

void WhisperSession::ShowBlink(bool lit) {
  _blinkPhase = lit;
  for (const auto& bar : _litBars)
    if (bar) bar->SetActive(lit);
  for (const auto& bar : _normalBars)
    if (bar) bar->SetActive(!lit);
}
