#include "ui/mobile/invite_hud.h"

#include "engine/base/clock.h"
#include "engine/scene/step.h"
#include "engine/ui/controls.h"
#include "engine/ui/text.h"
#include "ui/core/kit/window_frame.h"
#include "ui/mobile/export_popup.h"
#include "ui/mobile/mobile_panel_layout.h"

using QelQelmInviteHud::Answer;

namespace {

// Else a finger on its way to the last question would answer the next one.
constexpr double kBetweenQuestions = 0.6;

struct Popup {
  std::string_view path;
  std::string_view name;
  Vec2 designSize;
  float maxScale;
  Ref<Node> root;        // mounted when it is first needed
  std::string question;  // the last one
  double freeFrom = 0;   // the next one is shown then
  StepHandle opening;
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

bool EnsurePanel(Popup& popup) {
  if (popup.root) return true;
  popup.root = QelQelmUiUtil::Mount(popup.path, popup.name);
  if (!popup.root) return false;
  popup.root->rect->SetAnchors(Vec2(0.5f), Vec2(0.5f)).SetPos(Vec2(0));
  QelQelmUiUtil::FitToCanvas(*popup.root, popup.designSize.x, popup.designSize.y, popup.maxScale);
  if (const auto name = popup.root->Find("TextName")) name->Each<Text>([](Text& text) { text.rich = false; });
  return true;
}

void Hide(Popup& popup) {
  popup.opening.Stop();
  if (!popup.root || !popup.root->ActiveSelf()) return;
  popup.root->SetActive(false);
  popup.freeFrom = Clock::Game() + kBetweenQuestions;
}

void Open(const Popup& popup) {
  popup.root->SetActive(true);
  popup.root->SetIndex(-1);
  QelMobilePanelLayout::RaiseOverlay(*popup.root->rect, kAboveWindows);  // somebody waits for the answer
}

void Wire(Popup& popup, std::string_view button, bool accept, const Answer& answer) {
  QelQelmUiUtil::WireButton(*popup.root, button, [&popup, accept, answer] {
    Hide(popup);
    if (answer) answer(accept);
  });
}

bool TryShow(Popup& popup, std::string_view name, std::string_view sentence, const Answer& answer) {
  if (!EnsurePanel(popup)) return false;
  const std::string question = fmt::format("{} {}", name, sentence);
  if (std::exchange(popup.question, question) != question) Hide(popup);
  Node& root = *popup.root;
  if (&popup == &guild) QelQelmUiUtil::SetActiveChild(root, "GuildInvitePanel", true);
  if (&popup == &trade) QelQelmUiUtil::SetActiveChild(root, "ButtonBlock", false);
  QelQelmUiUtil::SetText(root, "TextName", name);
  QelQelmUiUtil::SetText(root, "TextDescription", sentence);
  Wire(popup, "ButtonAccept", true, answer);
  Wire(popup, "ButtonDecline", false, answer);
  popup.opening.Stop();
  const double wait = popup.freeFrom - Clock::Game();
  if (root.ActiveSelf() || wait <= 0)
    Open(popup);
  else
    popup.opening = After(*root.rect, wait, [&popup] { Open(popup); });
  return true;
}

}  // namespace

bool QelQelmInviteHud::TryShowParty(const std::string& inviter, Answer answer) {
  return TryShow(party, inviter, "has invited you to join the party.", answer);
}

bool QelQelmInviteHud::TryShowTrade(const std::string& name, Answer answer) {
  return TryShow(trade, name, "Wants to trade with you.", answer);
}

bool QelQelmInviteHud::TryShowGuild(const std::string& clan, Answer answer) {
  return TryShow(guild, clan, "Has invited you to their Clan.", answer);
}

bool QelQelmInviteHud::TryShowAlliance(const std::string& clan, Answer answer) {
  return TryShow(guild, clan, "Has invited your clan to an alliance.", answer);
}

bool QelQelmInviteHud::TryShowFriend(const std::string& name, Answer answer) {
  return TryShow(guild, name, "Wants to add you as a friend.", answer);
}

void QelQelmInviteHud::HideParty() { Hide(party); }
void QelQelmInviteHud::HideTrade() { Hide(trade); }
void QelQelmInviteHud::HideGuild() { Hide(guild); }

void QelQelmInviteHud::HideAll() {
  HideParty();
  HideTrade();
  HideGuild();
}
