#include "ui/screens/chat/letter_hud.h"

#include "model/chat/msg_bus.h"
#include "model/texts/ui_text.h"
#include "model/units/player_state.h"
#include "net/game_client/game_client.h"
#include "net/session/net_session.h"
#include "ui/core/root/game_ui.h"
#include "ui/core/touch_claims.h"
#include "ui/mobile/export_overlay.h"
#include "ui/mobile/mobile_panel_layout.h"
#include "ui/screens/chat/chat_hud.h"
#include "ui/screens/status/state_bar_hud.h"

namespace {

constexpr int8_t kSuccess = 1, kMailboxFull = 3;
constexpr uint8_t kStatusRead = 2;
constexpr int32_t kSentText = 12409, kFullText = 12426;
constexpr Color kFullColor{0.55f, 0, 0};
constexpr int kStickUnderLetters = 10;

std::string IncomingText() {
  const std::string& name = QelPlayerState::Current().Name;
  return (name.empty() ? "" : name + "\n") + "You have mail.";
}

}  // namespace

void QelLetterHud::Created() {
  TouchClaims::Add(*this, {.contains = [this](Vec2 point) { return ContainsScreen(point); }});
}

void QelLetterHud::Destroyed() {
  if (_alarm) Destroy(_alarm.node());
}

// ---- Opening and closing

void QelLetterHud::ShowInbox() {
  _tab = TabNew;
  _open.reset();
  RequestList();
  Open();
}

void QelLetterHud::ToggleInbox() {
  if (IsOpen())
    Close();
  else
    ShowInbox();
}

void QelLetterHud::Opened() {
  HideAlarm();
  QelStateBarHud::SetMailAlert(false);
  Window().node().SetIndex(-1);
  QelQelmExportMoveController::SetSortOrder(kStickUnderLetters);
  HoldChat();
  Refresh();
}

void QelLetterHud::Closed() {
  if (!Window()) return;
  QelQelmExportMoveController::ClearSortOrder();
  QelMobilePanelLayout::RefreshHudDodge(Window().node());
}

void QelLetterHud::HoldChat() {
  if (auto* chat = QelChatHud::Instance(); chat && IsOpen()) chat->ClearForWindow(Window().node().rect);
}

// ---- The server's answers

void QelLetterHud::Accept(const QelLetterMessage& message) {
  if (auto* ui = QelGameUi::Instance()) Ensure(&ui->node()).Apply(message);
}

void QelLetterHud::Apply(const QelLetterMessage& message) {
  const bool ok = message.Result == kSuccess;
  switch (message.Kind) {
    case QelLetterKind::Notice:
      if (!message.HasMail) return;
      QelStateBarHud::SetMailAlert(true);
      return ShowAlarm(IncomingText());
    case QelLetterKind::List:
    case QelLetterKind::History: return TakeList(message);
    case QelLetterKind::GetItem:
      if (ok && _open) Forget(_open->Id);
      return Refresh();
    case QelLetterKind::Read:
      if (ok) TakeBody(message);
      return;
    case QelLetterKind::Send:
      if (ok) TakeSent();
      return;
    case QelLetterKind::Delete:
      for (uint32_t id : message.Deleted) Forget(id);
      return Refresh();
    case QelLetterKind::Fail: return;
  }
}

void QelLetterHud::TakeList(const QelLetterMessage& message) {
  if (message.Result == kMailboxFull)
    QelMsgBus::PostMsg(QelText::Line(kFullText, "You cannot receive any more mail."), kFullColor);
  if (message.Result != kSuccess) return;
  _tab = message.Kind == QelLetterKind::History ? TabRead : TabNew;
  _mails = message.Mails;
  _picked.clear();
  _open.reset();
  _pages.page = 0;
  Open();
}

void QelLetterHud::TakeBody(const QelLetterMessage& message) {
  const uint32_t id = message.LetterId;
  if (auto mail = std::ranges::find(_mails, id, &QelLetterMail::Id); mail != _mails.end()) {
    mail->Message = message.Body;
    if (mail->Type == QelLetterMailType::Normal) mail->Status = kStatusRead;
    _open = *mail;
  } else if (!_open || _open->Id != id) {
    _open = QelLetterMail{.Id = id, .Status = kStatusRead, .Message = message.Body};
  }
  // A letter with an item stays among the new ones until that is taken.
  if (_tab == TabNew && _open->Type == QelLetterMailType::Normal)
    std::erase_if(_mails, [=](const QelLetterMail& mail) { return mail.Id == id; });
  Open();
}

void QelLetterHud::TakeSent() {
  ClearForm();
  ShowAlarm(QelText::Line(kSentText, "The letter has been sent."));
}

void QelLetterHud::Forget(uint32_t letterId) {
  std::erase_if(_mails, [=](const QelLetterMail& mail) { return mail.Id == letterId; });
  _picked.erase(letterId);
  if (_open && _open->Id == letterId) _open.reset();
}

void QelLetterHud::ForgetAll() {
  _mails.clear();
  _picked.clear();
  _open.reset();
  ClearForm();
  HideAlarm();
  Refresh();
}

void QelLetterHud::ClearForm() {
  for (const Ref<InputField>& field : {_toField, _titleField, _bodyField})
    if (field) field->Set("");
}

// ---- What the player does

void QelLetterHud::Choose(Tab tab) {
  _tab = tab;
  _pages.page = 0;
  _open.reset();
  if (tab != TabWrite) RequestList();
  Refresh();
}

void QelLetterHud::Filter(bool account) {
  _account = account;
  Choose(_tab == TabWrite ? TabNew : _tab);
}

void QelLetterHud::Pick(uint32_t letterId, bool picked) {
  if (picked)
    _picked.insert(letterId);
  else
    _picked.erase(letterId);
}

void QelLetterHud::RequestList() const {
  auto* game = GameClient(Gate::Connected);
  if (!game) return;
  if (_tab == TabRead)
    game->SendLetterHistory(_account);
  else
    game->SendLetterList(_account);
}

void QelLetterHud::Read(uint32_t letterId) const {
  if (auto* game = GameClient(Gate::Connected)) game->SendLetterRead(letterId);
}

void QelLetterHud::TakeItem() const {
  if (auto* game = GameClient(Gate::Connected); game && _open && _open->HasItem()) game->SendLetterGetItem(_open->Id);
}

void QelLetterHud::DeleteOpen() const {
  if (auto* game = GameClient(Gate::Connected); game && _open) game->SendLetterDelete({&_open->Id, 1});
}

void QelLetterHud::DeletePicked() {
  std::vector<uint32_t> ids;
  for (const QelLetterMail& mail : _pages.Slice(_mails))
    if (_picked.contains(mail.Id)) ids.push_back(mail.Id);
  if (auto* game = GameClient(Gate::Connected)) game->SendLetterDelete(ids);
}

void QelLetterHud::Send() const {
  auto* game = GameClient(Gate::Connected);
  if (!game || Blank(_toField->Value()) || Blank(_titleField->Value()) || Blank(_bodyField->Value())) return;
  game->SendLetterSend(Trim(_toField->Value()), Trim(_titleField->Value()), _bodyField->Value());
}
