/*
 * Runs the character book: four tabs over three page panels, with friends and titles sharing the
 * list page. Choosing a tab prepares its page, shows that panel alone and refreshes it. Changes in
 * the player, friend, clan and clan mark states all lead to Refresh, which redraws only what is on
 * view. A page that needs a confirmation goes through Ask, which keeps the action in _yes until
 * the player agrees.
 */
#include "ui/screens/status/character_hud.h"

#include "boot/ui_fonts.h"
#include "engine/assets/assets.h"
#include "model/social/friend_state.h"
#include "model/social/tovriks_state.h"
#include "model/units/player_state.h"
#include "net/game_client/clan_mark_cache.h"
#include "ui/screens/chat/chat_hud.h"
#include "ui/screens/chat/letter_hud.h"
#include "ui/screens/inventory/desktop_frame.h"
#include "ui/screens/social/social_actions.h"
#include "ui/screens/status/book/book_character_page.h"
#include "ui/screens/status/book/book_clan_page.h"
#include "ui/screens/status/book/book_list_page.h"
#include "ui/screens/status/book/book_widgets.h"
#include "ui/screens/status/book/stat_points_dialog.h"
#include "ui/screens/status/character_sheet_screen.h"

using namespace Book;

// Defined here so that the header needs none of the book's page headers.
struct QelCharacterHud::Pages {
  BookCharacterPage character;
  BookClanPage clan;
  BookListPage list;
  StatPointsDialog setPoints;
  Panel characterPanel;
  Panel clanPanel;
  Panel listPanel;
};

namespace {

// The skin's art is optional: without it the button keeps the look of the kit.
void AddCloseButton(const Panel& window, Action close) {
  Button& button = window.AddButton("Close", At(432, 8, 28, 28), "", look::kClose, std::move(close));
  const auto art = LoadAsset<Sprite>("UI/InventorySkin/btn_close");
  if (!art) return;
  button.node().Get<Image>()->sprite = art;
  button.look.kind = ButtonLook::Kind::Tint;
}

}  // namespace

QelCharacterHud::QelCharacterHud()
    : CodeWindow({.name = "CharacterBook",
                  .place = At(8, 8, Width, Height),
                  .layer = {.order = 270},
                  .frame = {.color = look::kDarkGround},
                  .inHud = true}),
      _pages(std::make_unique<Pages>()) {}

// Pages is complete only in this file, and the unique_ptr needs the complete type to delete it.
QelCharacterHud::~QelCharacterHud() = default;

void QelCharacterHud::Build(Panel window) {
  QelUiFonts::EnsureScope(&window.node(), 12, 16);  // its captions are fitted to their buttons
  QelDesktopInventory::DrawFrame(window.node(), Width, Height);
  AddCloseButton(window, [this] { Hide(); });
  BuildTabs(window);

  _pages->characterPanel = window.AddGroup("Character", kPage);
  _pages->character.Build(_pages->characterPanel, {.ask = std::bind_front(&QelCharacterHud::Ask, this),
                                                   .openSetPoints = [this] { _pages->setPoints.Open(); }});
  _pages->listPanel = window.AddGroup("Menus", kPage);
  _pages->list.Build(_pages->listPanel);
  _pages->clanPanel = window.AddGroup("Clan", kPage);
  _pages->clan.Build(_pages->clanPanel);
  BuildConfirm(window);
  _pages->setPoints.Build(window);

  for (Event<>* changed : {&QelPlayerState::Current().Changed, &QelFriendState::Current().Changed,
                           &QelTovriksState::Current().Changed, &QelClanMarkCache::Current().Changed})
    changed->Set(*this, &QelCharacterHud::Refresh);
}

// The captions must stand in the order of Tab, since the index is cast to it. Buttons of 98 in
// steps of 102 end at 416, clear of the close button at 432.
void QelCharacterHud::BuildTabs(const Panel& window) {
  static constexpr std::string_view kCaptions[] = {"Character", "Clan", "Friends", "Title"};
  for (size_t i = 0; i < _tabs.size(); ++i) {
    _tabs[i] = TextButton(window, kCaptions[i], At(12 + 102 * float(i), 10, 98, 28), [this, i] { SelectTab(Tab(i)); });
    _tabs[i]->node().SetName(fmt::format("Tab{}", kCaptions[i]));
  }
}

void QelCharacterHud::BuildConfirm(const Panel& window) {
  _confirm = Dialog(window, "Ask", 300, 120);
  _question = Label(_confirm, "", At(12, 14, 276, 42), 14, ValueColor, Align::Center);
  _question->wrap = true;
  TextButton(_confirm, "Yes", At(24, 68, 116, 32), [this] {
    // Hidden before the answer runs, because the action may call Ask again, and hiding afterwards
    // would take away the new question.
    HideDialog(_confirm);
    _yes.Answer();
  });
  TextButton(_confirm, "No", At(160, 68, 116, 32), [this] { HideDialog(_confirm); });
}

void QelCharacterHud::Opened() {
  if (auto* sheet = QelCharacterSheetScreen::Instance()) sheet->Hide();
  Window().node().SetIndex(-1);
  SelectTab(_tab);
}

// Both dialogs lie inside the window and would otherwise still be up when it opens again.
void QelCharacterHud::Closed() {
  HideDialog(_confirm);
  _pages->setPoints.Hide();
}

// Enter comes before ShowPage, which ends in a refresh: the list page must know by then whether it
// holds friends or titles.
void QelCharacterHud::SelectTab(Tab tab) {
  _tab = tab;
  for (size_t i = 0; i < _tabs.size(); ++i) Highlight(*_tabs[i], Tab(i) == tab);
  switch (tab) {
    case Tab::Character: return ShowPage(_pages->characterPanel);
    case Tab::Clan: _pages->clan.Enter(); return ShowPage(_pages->clanPanel);
    case Tab::Friends: _pages->list.Enter(BookListPage::Mode::Friends); return ShowPage(_pages->listPanel);
    case Tab::Title: _pages->list.Enter(BookListPage::Mode::Titles); return ShowPage(_pages->listPanel);
  }
}

// The tab is set before opening because Opened selects whatever _tab holds. The list then replaces
// the clan page while the Clan tab stays lit.
void QelCharacterHud::ShowClanList() {
  _tab = Tab::Clan;
  if (!Open()) return;
  _pages->list.Enter(BookListPage::Mode::Clan);
  ShowPage(_pages->listPanel);
}

// Panels are compared by address, so the argument must be one of the three members; a copy would
// hide them all.
void QelCharacterHud::ShowPage(const Panel& page) {
  for (const Panel* each : {&_pages->characterPanel, &_pages->clanPanel, &_pages->listPanel})
    each->node().SetActive(each == &page);
  Refresh();
}

void QelCharacterHud::Refresh() {
  if (!IsOpen()) return;
  if (_pages->characterPanel.node().ActiveSelf()) _pages->character.Refresh();
  if (_pages->clanPanel.node().ActiveSelf()) _pages->clan.Refresh();
  if (_pages->listPanel.node().ActiveSelf()) _pages->list.Refresh();
}

void QelCharacterHud::Ask(std::string_view question, std::function<void()> yes) {
  _yes.Wait(std::move(yes));
  _question->Set(question);
  ShowDialog(_confirm);
}

// Due is asked last, so the timer is consulted only while the Friends tab is on view.
void QelCharacterHud::Update() {
  if (IsOpen() && _tab == Tab::Friends && _friendReport.Due(Clock::Real())) Social::ReportFriends();
}
