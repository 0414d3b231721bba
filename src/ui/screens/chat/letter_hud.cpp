/*
 * Turns the player's actions in the letter window into requests to the server, and the server's
 * answers into what the window shows. A request is noted in an in-flight slot before it is sent,
 * and the answer takes the note out again, so a list or body that nobody waits for any more is
 * ignored. The answers change _mails, _open and _picked, and Refresh paints the result. Choosing a
 * tab or closing the window drops notes, while the one of a letter being sent outlives both.
 */
#include "ui/screens/chat/letter_hud.h"

#include "items/service/item_service.h"
#include "kit/code_text.h"
#include "model/chat/msg_bus.h"
#include "model/texts/ui_text.h"
#include "model/units/player_state.h"
#include "net/game_client/game_client.h"
#include "net/session/net_session.h"
#include "ui/core/root/game_ui.h"
#include "ui/core/safe_area.h"
#include "ui/mobile/export_overlay.h"
#include "ui/mobile/mobile_panel_layout.h"
#include "ui/screens/chat/chat_hud.h"
#include "ui/screens/status/state_bar_hud.h"

namespace {

constexpr int8_t kSuccess = 1, kMailboxFull = 3;
constexpr uint8_t kStatusRead = 2;
constexpr int32_t kSentText = 12409, kFullText = 12426;
constexpr Color kFullColor{0.55f, 0, 0};

std::string IncomingText() {
  // The alarm's label reads rich text, so markup in the name is escaped.
  const std::string name = EscapeTags(QelPlayerState::Current().Name);
  return (name.empty() ? "" : name + "\n") + "You have mail.";
}

// What was asked for and refused. The answer has only a code.
std::string RefusalText(const QelLetterMessage& message) {
  static constexpr CodeText kRefusals[] = {
      {int(QelLetterKind::GetItem), "The item could not be taken"},
      {int(QelLetterKind::Read), "The letter could not be opened"},
      {int(QelLetterKind::Send), "The letter could not be sent"},
  };
  const std::string_view text = TextFor(kRefusals, int(message.Kind));
  if (message.Result == kSuccess || text.empty()) return "";
  const bool isBagFull = QelItemService::FindEmptyBagSlot() < 0;
  const bool lacksRoom = message.Kind == QelLetterKind::GetItem && isBagFull;
  // A GetItem refused with code 5 while the bag has no empty slot reads "The item could not be
  // taken (5). Your inventory is full."
  return fmt::format("{} ({}).{}", text, message.Result, lacksRoom ? " Your inventory is full." : "");
}

}  // namespace

// The canvas may bring an older window along, which would lie over the HUD.
void QelLetterHud::Created() {
  if (const auto old = hudCanvas ? QelSafeArea::Find(*hudCanvas, "LetterWindow") : nullptr) Destroy(*old);
}

void QelLetterHud::Destroyed() {
  // The alarm is a child of the HUD root and not of the window, so it is destroyed separately.
  if (_alarm) Destroy(_alarm.node());
}

// ---- Opening and closing

void QelLetterHud::ShowInbox() {
  // Choosing comes first: it empties the old list and asks for the new one, so Open does not paint
  // letters from last time.
  Choose(TabNew);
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
  Refresh();
}

void QelLetterHud::Closed() {
  _list.Drop();
  _reading.Drop();
  _taking.Drop();
  _deleting.Drop();
}

// ---- The server's answers

void QelLetterHud::Accept(const QelLetterMessage& message) {
  if (auto* ui = QelGameUi::Instance()) Ensure(&ui->node()).Apply(message);
}

void QelLetterHud::Apply(const QelLetterMessage& message) {
  const bool ok = message.Result == kSuccess;
  if (const std::string refusal = RefusalText(message); !refusal.empty()) ShowAlarm(refusal);
  switch (message.Kind) {
    case QelLetterKind::Notice:
      if (!message.HasMail) return;
      QelStateBarHud::SetMailAlert(true);
      LookAgainIfEmpty();
      return ShowAlarm(IncomingText());
    case QelLetterKind::List:
    case QelLetterKind::History: return TakeList(message);
    case QelLetterKind::GetItem:
      // The id comes from the note that TakeItem made, not from the message. The note is taken out
      // on failure too, or Busy would hold back the next try.
      if (const auto letter = _taking.Take(); letter && ok) Forget(*letter);
      LookAgainIfEmpty();
      return Refresh();
    case QelLetterKind::Read:
      if (ok) return TakeBody(message);
      _reading.Take();
      return;
    case QelLetterKind::Send: return TakeSent(ok);
    case QelLetterKind::Delete:
      _deleting.Take();
      // This goes by the ids that the server lists, whatever the result code, so letters leave the
      // window even if closing it dropped the note.
      for (uint32_t id : message.Deleted) Forget(id);
      return Refresh();
    case QelLetterKind::Fail: return;
  }
}

void QelLetterHud::TakeList(const QelLetterMessage& message) {
  // Returning before _list.Take leaves the note in place, so the list itself is still accepted.
  if (message.Result == kMailboxFull) {  // which comes besides the list
    const std::string text = QelText::Line(kFullText, "You cannot receive any more mail.");
    return QelMsgBus::PostMsg(text, kFullColor, QelZarnTables::UsesEngineRichText(text));
  }
  // A List answer that comes while History is awaited does not match the note and is ignored, as
  // after a quick change of tabs.
  if (!_list.Take(message.Kind) || message.Result != kSuccess) return;
  _mails = message.Mails;
  _picked.clear();
  _open.reset();
  _pages.page = 0;
  Refresh();
}

void QelLetterHud::TakeBody(const QelLetterMessage& message) {
  const uint32_t id = message.LetterId;
  if (!_reading.Take(id)) return;
  if (auto mail = std::ranges::find(_mails, id, &QelLetterMail::Id); mail != _mails.end()) {
    mail->Message = message.Body;
    if (mail->Type == QelLetterMailType::Normal) mail->Status = kStatusRead;
    // _open is a copy, so the open page stays whole when the row is erased below.
    _open = *mail;
  } else if (!_open || _open->Id != id) {
    _open = QelLetterMail{.Id = id, .Status = kStatusRead, .Message = message.Body};
  }
  // A letter with an item stays among the new ones until that is taken.
  if (_tab == TabNew && _open->Type == QelLetterMailType::Normal)
    std::erase_if(_mails, [=](const QelLetterMail& mail) { return mail.Id == id; });
  Refresh();
}

// Whoever writes the next letter already goes on with it.
void QelLetterHud::TakeSent(bool ok) {
  const auto sent = _sending.Take();
  if (!ok) return;
  if (sent == Form()) ClearForm();
  ShowAlarm(QelText::Line(kSentText, "The letter has been sent."));
}

void QelLetterHud::Forget(uint32_t letterId) {
  std::erase_if(_mails, [=](const QelLetterMail& mail) { return mail.Id == letterId; });
  _picked.erase(letterId);
  if (_open && _open->Id == letterId) _open.reset();
}

void QelLetterHud::ClearForm() {
  for (const Ref<InputField>& field : {_toField, _titleField, _bodyField})
    if (field) field->Set("");
}

QelLetterDraft QelLetterHud::Form() const {
  // Build makes _bodyField last, so once it exists the other two do as well. Before that the form
  // counts as empty.
  if (!_bodyField) return {};
  return {.To = Trim(_toField->Value()), .Subject = Trim(_titleField->Value()), .Message = _bodyField->Value()};
}

// ---- What the player does

// Nothing is shown until the new list has come: letters of another tab could be deleted for its own.
void QelLetterHud::Choose(Tab tab) {
  _tab = tab;
  // _picked is left for TakeList to clear. DeletePicked looks only through _mails, so old picks
  // hit nothing while that is empty.
  _mails.clear();
  _pages.page = 0;
  _open.reset();
  _list.Drop();
  _reading.Drop();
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

// These two are free, so the last one asked for replaces the one before.
void QelLetterHud::RequestList() {
  auto* game = GameClient(Gate::Connected);
  if (!game) return;
  _list.Begin(_tab == TabRead ? QelLetterKind::History : QelLetterKind::List);
  if (_tab == TabRead)
    game->SendLetterHistory(_account);
  else
    game->SendLetterList(_account);
}

// Mail may have come since the list did, which would say "No mail."
void QelLetterHud::LookAgainIfEmpty() {
  // An open letter holds the request back, because TakeList would close it by resetting _open.
  if (IsOpen() && _tab == TabNew && _mails.empty() && !_open) RequestList();
}

void QelLetterHud::Read(uint32_t letterId) {
  auto* game = GameClient(Gate::Connected);
  if (!game) return;
  _reading.Begin(letterId);
  game->SendLetterRead(letterId);
}

void QelLetterHud::TakeItem() {
  auto* game = GameClient(Gate::Connected);
  // One item at a time: a second Begin would replace the noted id, and the first answer would then
  // remove the wrong letter.
  if (!game || !_open || !_open->HasItem() || _taking.Busy()) return;
  _taking.Begin(_open->Id);
  game->SendLetterGetItem(_open->Id);
}

void QelLetterHud::Delete(std::span<const uint32_t> ids) {
  auto* game = GameClient(Gate::Connected);
  if (!game || _deleting.Busy()) return;
  _deleting.Begin();
  game->SendLetterDelete(ids);
}

void QelLetterHud::DeletePicked() {
  std::vector<uint32_t> ids;
  // Only the page in view counts. With 7 letters and a pick on each of the two pages, the first
  // page deletes its own and the other stays picked.
  for (const QelLetterMail& mail : _pages.Slice(_mails))
    if (_picked.contains(mail.Id)) ids.push_back(mail.Id);
  if (!ids.empty()) Delete(ids);
}

void QelLetterHud::Send() {
  auto* game = GameClient(Gate::Connected);
  const QelLetterDraft letter = Form();
  if (!game || Blank(letter.To) || Blank(letter.Subject) || Blank(letter.Message) || _sending.Busy()) return;
  // The draft is noted as it was sent, because TakeSent compares it with the form to see whether
  // the player has typed on.
  _sending.Begin(letter);
  game->SendLetterSend(letter.To, letter.Subject, letter.Message);
}
