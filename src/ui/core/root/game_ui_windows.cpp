// The windows that share their place on the screen: opening one closes those that are in its way.
#include "model/social/party_state.h"
#include "model/trade/exchange_state.h"
#include "model/trade/own_stall.h"
#include "model/units/player_state.h"
#include "ui/core/root/cmd_list_screen.h"
#include "ui/core/root/game_screen.h"
#include "ui/core/root/game_ui.h"
#include "ui/core/root/hud_groups.h"
#include "ui/core/root/map_hud.h"
#include "ui/core/ui_groups.h"
#include "ui/screens/inventory/inventory_screen.h"
#include "ui/screens/npc/page_quest_screen.h"
#include "ui/screens/skills/skill_book_hud.h"
#include "ui/screens/skills/skill_tree_screen.h"
#include "ui/screens/skills/skills_panel_hud.h"
#include "ui/screens/social/friends_page_screen.h"
#include "ui/screens/social/party_board_screen.h"
#include "ui/screens/social/party_invite_dialog.h"
#include "ui/screens/social/tovriks_page_screen.h"
#include "ui/screens/status/character_hud.h"
#include "ui/screens/status/character_sheet_screen.h"
#include "ui/screens/trade/exchange_screen.h"

namespace {

// Calls the method on the window's one instance and does nothing when Instance() gives null, so
// callers need no check of their own. Window is deduced from the member pointer:
// &QelSkillTreeScreen::Hide asks QelSkillTreeScreen for its instance. A method inherited from a
// base class would deduce that base instead.
template <class Window>
void Tell(void (Window::*operation)()) {
  if (Window* window = Window::Instance()) (window->*operation)();
}

// The skill book isn't among these panels. A caller that wants it closed as well must say so, as
// ToggleInventory does.
void HideSkillPanels() {
  Tell(&QelSkillTreeScreen::Hide);
  Tell(&QelSkillsPanelHud::Hide);
}

void HideCharacterSheet() { Tell(&QelCharacterSheetScreen::Hide); }

// Doesn't ask whether the bag is visible, so a change of the exchange repaints a closed one too.
void RefreshInventory() {
  if (auto* inventory = QelInventoryScreen::Instance()) inventory->Refresh(QelPlayerState::Current());
}

// Like goes with like: the page's Ka is fixed to the frame's Ka and its El to the frame's El. Both
// pairs are handled whatever _nation is.
void Nest(const QelUifBuilder::BuildResult& index, const QelUiGroups::OfNation& page) {
  HudGroups::FixOne(index, QelUiGroups::VariousFrame.Ka, page.Ka);
  HudGroups::FixOne(index, QelUiGroups::VariousFrame.El, page.El);
}

}  // namespace

void QelGameUi::ToggleInventory() {
  auto* inventory = QelInventoryScreen::Instance();
  if (!inventory) return;
  // Asked before the visibility: when it answers true the press is used up, and the bag is neither
  // hidden nor filled again here.
  if (inventory->ComeBack()) return;
  if (inventory->IsVisible()) return inventory->Hide();
  // The skill windows are closed only on the way to opening; hiding the bag leaves them as they
  // are.
  HideSkillPanels();
  Tell(&QelSkillBookHud::Hide);
  inventory->Show();
  RefreshInventory();
}

void QelGameUi::ToggleCharacterSheet() {
  if (auto* book = QelCharacterHud::Instance()) book->ToggleOpen();  // which closes the sheet
}

// What opens and closes here is the skill book. The skill tree is one of the panels that
// HideSkillPanels clears out of its way.
void QelGameUi::ToggleSkillTree() {
  auto* book = QelSkillBookHud::Instance();
  if (book && book->ComeBack()) return;
  if (book && book->IsOpen()) return book->Hide();
  Tell(&QelInventoryScreen::Hide);
  HideSkillPanels();
  Tell(&QelSkillBookHud::Show);
}

void QelGameUi::ToggleMiniMap() { QelMapHud::Toggle(); }

void QelGameUi::ToggleCmdList() { Tell(&QelCmdListScreen::Toggle); }

void QelGameUi::TogglePartyBoard() { Tell(&QelPartyBoardScreen::Toggle); }

// ---- The pages of the character frame

void QelGameUi::NestPageQuestIntoFrame() { Nest(_index, QelUiGroups::PageQuest); }

void QelGameUi::NestPageTovriksIntoFrame() { Nest(_index, QelUiGroups::PageTovriks); }

void QelGameUi::NestPageFriendsIntoFrame() { Nest(_index, QelUiGroups::PageFriends); }

// Closes the sheet first, so the quest page stands in the frame without it. OpenCharacterQuestTab
// is the way to the quests that keeps the sheet.
void QelGameUi::ShowQuestPage() {
  HideCharacterSheet();
  HideSkillPanels();
  ShowQuestPageInSheet();
}

void QelGameUi::ToggleQuestPage() {
  if (auto* page = QelPageQuestScreen::Instance(); page && page->IsVisible()) return HideQuestPage();
  ShowQuestPage();
}

// With a sheet, its own quest tab is used; without one, the page is nested and shown directly. The
// skill panels close in both cases.
void QelGameUi::OpenCharacterQuestTab() {
  HideSkillPanels();
  if (auto* sheet = QelCharacterSheetScreen::Instance()) return sheet->ShowQuestTab();
  ShowQuestPageInSheet();
}

void QelGameUi::ShowQuestPageInSheet() {
  // Nested before it is shown, so that the page is already in the frame when Show runs.
  NestPageQuestIntoFrame();
  if (auto* page = QelPageQuestScreen::Instance()) page->Show();
}

void QelGameUi::ShowTovriksPageInSheet() {
  NestPageTovriksIntoFrame();
  Tell(&QelTovriksPageScreen::Show);
}

void QelGameUi::ShowFriendsPageInSheet() {
  NestPageFriendsIntoFrame();
  Tell(&QelFriendsPageScreen::Show);
}

void QelGameUi::HideQuestPage() {
  if (auto* page = QelPageQuestScreen::Instance()) page->Hide();
}

void QelGameUi::HideTovriksPage() { Tell(&QelTovriksPageScreen::Hide); }

void QelGameUi::HideFriendsPage() { Tell(&QelFriendsPageScreen::Hide); }

void QelGameUi::RefreshFriendsPage() { Tell(&QelFriendsPageScreen::Refresh); }

// ---- Trade and party

void QelGameUi::ShowExchangeInvite() { Tell(&QelExchangeScreen::ShowInvite); }

void QelGameUi::ShowExchangeWaiting() { Tell(&QelExchangeScreen::ShowWaiting); }

void QelGameUi::ShowExchangePanel() { Tell(&QelExchangeScreen::ShowTrading); }

void QelGameUi::HideExchange() {
  // While the own stall is being prepared the exchange window stays, even when the exchange phase
  // falls back to None.
  if (!QelOwnStall::Preparing) Tell(&QelExchangeScreen::Hide);
}

// Items move between the bag and the trade, so the bag is painted again.
void QelGameUi::OnExchangeStateChanged() {
  switch (QelExchangeState::Current().Phase) {
    case QelExchangePhase::None: HideExchange(); break;
    // Asking and waiting for the reply share one view. With no default, a new phase would change
    // no window until it gets a case here, though the bag would still be repainted.
    case QelExchangePhase::Asking:
    case QelExchangePhase::WaitingReply: ShowExchangeWaiting(); break;
    case QelExchangePhase::IncomingInvite: ShowExchangeInvite(); break;
    case QelExchangePhase::Trading: ShowExchangePanel(); break;
  }
  RefreshInventory();
}

void QelGameUi::EnsureExchangeBound() {
  if (!_canvas) return;
  // The trade groups are ensured first, since Bind is then given the same _index.
  HudGroups::EnsurePersonalTradeGroups({.canvas = *_canvas, .index = _index, .nation = _nation});
  if (auto* exchange = QelExchangeScreen::Instance()) exchange->Bind(_index);
}

// Unlike ToggleInventory this never closes the bag, so a second call only repaints it. It hides
// the sheet and the skill tree but leaves the skill book and the skills panel open.
void QelGameUi::OpenInventoryForTrade() {
  auto* inventory = QelInventoryScreen::Instance();
  if (!inventory) return;
  HideCharacterSheet();
  Tell(&QelSkillTreeScreen::Hide);
  if (!inventory->IsVisible()) inventory->Show();
  RefreshInventory();
}

void QelGameUi::ShowPartyInvite() {
  // An id of 0 or less counts as no inviter, and then no dialog is shown.
  if (QelPartyState::Current().PendingInviterSocketId >= 1) Tell(&QelPartyInviteDialog::ShowPendingDirect);
}
