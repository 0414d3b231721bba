/*
 * Puts yes-or-no questions to the player in three popups, each showing one question at a time.
 * TryShow mounts the popup when needed, stores the question in the shared deque and asks ShowFirst
 * to display it. A tap runs TakeAnswer, which removes the question, brings up the next and then
 * calls the stored answer.
 */
#include "ui/mobile/invite_hud.h"

#include "engine/ui/controls.h"
#include "engine/ui/text.h"
#include "ui/core/kit/panel.h"
#include "ui/mobile/export_popup.h"
#include "ui/mobile/mobile_panel_layout.h"

using QelQelmInviteHud::Answer;

namespace {

struct Popup {
  std::string_view path;
  std::string_view name;
  Vec2 designSize;
  float maxScale;
  Ref<Node> root;  // mounted when it is first needed
};

Popup party{.path = "UI/QelmExport/PartyInvitePanel/PartyInvitePanel",
            .name = "PartyInvitePanel",
            .designSize = {348, 196},
            .maxScale = 0.9f};
Popup trade{.path = "UI/QelmExport/PlayerTradeRequestPanel/PlayerTradeRequestPanel",
            .name = "PlayerTradeRequestPanel",
            .designSize = {507, 314},
            .maxScale = 0.85f};
Popup guild{
    .path = "UI/QelmExport/GuildInvite/GuildInvite",
    .name = "GuildInvite",
    .designSize = {416, 279},
    .maxScale = 0.9f,
};

struct Question {
  Popup* popup;
  std::string_view sentence;  // each kind of question has its own
  std::string name;
  Answer answer;
};
std::deque<Question> questions;  // each popup shows the first one of its own

auto FirstOf(const Popup& popup) { return std::ranges::find(questions, &popup, &Question::popup); }

void ShowFirst(const Popup& popup) {
  const auto first = FirstOf(popup);
  Node& root = *popup.root;
  // A popup already on screen keeps its question, so a later one waits. To change what is shown,
  // hide the popup first.
  if (first == questions.end() || root.ActiveSelf()) return;
  QelQelmUiUtil::SetText(root, "TextName", first->name);
  QelQelmUiUtil::SetText(root, "TextDescription", first->sentence);
  root.SetActive(true);
  root.SetIndex(-1);
  QelMobilePanelLayout::RaiseInvitation(*root.rect);
  if (const auto accept = root.Find("ButtonAccept")) IgnoreFirstTaps(*accept->Parent(), Place::Of(*accept->rect));
}

void Hide(const Popup& popup) {
  if (popup.root) popup.root->SetActive(false);
}

void TakeAnswer(const Popup& popup, bool accept) {
  const auto first = FirstOf(popup);
  if (first == questions.end()) return;
  // Moved out first, because erase destroys the element and ends the iterator.
  const Question answered = std::move(*first);
  questions.erase(first);
  Hide(popup);
  ShowFirst(popup);
  // Called last and from a local, so the callback may itself ask or clear questions.
  if (answered.answer) answered.answer(accept);
}

bool EnsurePanel(Popup& popup) {
  if (popup.root) return true;
  popup.root = QelQelmUiUtil::Mount(popup.path, popup.name);
  // The root stays null after a failed mount, so the next call tries again.
  if (!popup.root) return false;
  Node& root = *popup.root;
  QelQelmUiUtil::FitToCanvas(root, popup.designSize.x, popup.designSize.y, popup.maxScale);
  if (const auto name = root.Find("TextName"))
    name->Each<Text>([](Text& text) {
      text.rich = false;
      text.smallest = 8;
    });
  QelQelmUiUtil::SetActiveChild(root, "GuildInvitePanel", true);
  QelQelmUiUtil::SetActiveChild(root, "ButtonBlock", false);
  // Wired once per popup; the question is looked up at the tap, so these handlers serve each one
  // in turn.
  QelQelmUiUtil::WireButton(root, "ButtonAccept", [&popup] { TakeAnswer(popup, true); });
  QelQelmUiUtil::WireButton(root, "ButtonDecline", [&popup] { TakeAnswer(popup, false); });
  return true;
}

bool TryShow(Popup& popup, const std::string& name, std::string_view sentence, Answer answer) {
  if (!EnsurePanel(popup)) return false;
  Question question{&popup, sentence, name, std::move(answer)};
  // The sentence serves as the key. A clan invitation from A and a friend request from B are two
  // entries; a clan invitation from C then overwrites A's and keeps its place in front.
  const auto same = std::ranges::find(questions, sentence, &Question::sentence);
  if (same == questions.end()) {
    questions.push_back(std::move(question));
  } else {
    // ShowFirst leaves an active popup alone, so a shown question with a new name must be hidden
    // to be redrawn. With the same name just the callback changes, and the old one is dropped
    // uncalled.
    if (same == FirstOf(popup) && same->name != name) Hide(popup);
    *same = std::move(question);
  }
  ShowFirst(popup);
  return true;
}

}  // namespace

bool QelQelmInviteHud::TryShowParty(const std::string& inviter, Answer answer) {
  return TryShow(party, inviter, "has invited you to join the party.", std::move(answer));
}

bool QelQelmInviteHud::TryShowTrade(const std::string& name, Answer answer) {
  return TryShow(trade, name, "Wants to trade with you.", std::move(answer));
}

bool QelQelmInviteHud::TryShowGuild(const std::string& clan, Answer answer) {
  return TryShow(guild, clan, "Has invited you to their Clan.", std::move(answer));
}

bool QelQelmInviteHud::TryShowAlliance(const std::string& clan, Answer answer) {
  return TryShow(guild, clan, "Has invited your clan to an alliance.", std::move(answer));
}

bool QelQelmInviteHud::TryShowFriend(const std::string& name, Answer answer) {
  return TryShow(guild, name, "Wants to add you as a friend.", std::move(answer));
}

void QelQelmInviteHud::HideTrade() {
  // Nothing else uses this popup, so no next question has to be shown.
  std::erase_if(questions, [](const Question& question) { return question.popup == &trade; });
  Hide(trade);
}

void QelQelmInviteHud::HideAll() {
  questions.clear();
  for (const Popup* popup : {&party, &trade, &guild}) Hide(*popup);
}
