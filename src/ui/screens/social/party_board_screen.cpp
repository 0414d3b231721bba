/*
 * Shows one page of the players who seek a party and lets the player register, withdraw, whisper
 * or invite from it. Buttons send requests and start a countdown that holds back further ones;
 * OnPartyBbs stops it, updates the player's own seeking mark and hands lists to ApplyList. That
 * replaces rows and page numbers, settles the selection and repaints. Page numbers count from 0
 * inside and from 1 on the screen.
 */
#include "ui/screens/social/party_board_screen.h"

#include "model/chat/msg_bus.h"
#include "model/units/class_names.h"
#include "model/units/player_state.h"
#include "net/game_client/game_client.h"
#include "net/session/net_session.h"
#include "net/wire/sub_opcodes.h"
#include "ui/core/kit/window_frame.h"
#include "ui/core/ui_groups.h"
#include "ui/core/uif/ui_element.h"
#include "ui/mobile/mobile_panel_layout.h"
#include "ui/screens/social/page_elements.h"
#include "ui/screens/social/party_actions.h"
#include "ui/screens/social/social_actions.h"
#include "world/units/seeking_party.h"

namespace {

constexpr double kAnswerSeconds = 5;  // an answer that can't be read never arrives here
constexpr double kPauseSeconds = 0.35;
constexpr uint8_t kDone = 1;
constexpr Color kSelected{0, 1, 0};

enum Column { Name, Level, Class, kColumns };

struct Cell {
  size_t row;
  Column column;
};

// "text_00" to "text_68" are the names, then the levels, then the classes.
std::optional<Cell> CellOf(std::string_view id) {
  constexpr std::string_view kStart = "text_";
  constexpr size_t kRows = QelPartyBoardScreen::MaxLine;
  // Exactly two digits are needed, so "text_7" and "text_100" are no cells.
  if (id.size() != kStart.size() + 2 || !BeginsFold(id, kStart)) return std::nullopt;
  const auto number = Parse<uint32_t>(id.substr(kStart.size()));
  if (!number || *number >= kRows * kColumns) return std::nullopt;
  // The cells run down one column after the other: "text_30" gives row 30 % 23 = 7 and column 30 /
  // 23 = 1, the level. The check above refuses 69 and more, so the column stays below kColumns.
  return Cell{.row = *number % kRows, .column = Column(*number / kRows)};
}

template <class F>
void EachCell(Node& root, F f) {
  root.Each<QelUiElement>([&](QelUiElement& element) {
    if (const auto cell = CellOf(element.id)) f(element.node(), *cell);
  });
}

std::string TextOf(const QelPartyBbsEntry& entry, Column column) {
  // An entry without a name is blank in all three columns, instead of showing a level and class
  // for nobody.
  if (column == Name || entry.Name.empty()) return entry.Name;
  return column == Level ? std::to_string(entry.Level) : QelClassName(entry.ClassId);
}

template <class F>
void MakeButton(Node& element, QelPartyBoardScreen& board, F action) {
  MakeClickable(element, board, action);
  if (const auto button = element.Get<Button>()) button->look.kind = ButtonLook::Kind::None;
}

void ApplyLocalSeeking(bool seeking) {
  QelSeekingParty::Show(QelPlayerState::Current().SocketId,
                        seeking ? QelSeekingParty::NeedSeeking : QelSeekingParty::NeedNone);
}

}  // namespace

void QelPartyBoardScreen::Bind(const QelUifBuilder::BuildResult& ui) {
  if (!_board.Bind(ui, QelUiGroups::PartyBoard.Ka, QelUiGroups::PartyBoard.El)) _board.Bind(ui, "Group_Co_PartyBoard");
  _board.Each([this](Node& root) { WireRoot(root); });
  Hide();
  GameEvents().OnPartyBbs.Set(*this, &QelPartyBoardScreen::OnPartyBbs);
}

void QelPartyBoardScreen::WireRoot(Node& root) {
  const auto wire = [&](std::string_view id, auto action) {
    EachElement(root, id, [&](Node& button) { MakeButton(button, *this, action); });
  };
  wire("btn_exit", &QelPartyBoardScreen::Hide);
  wire("btn_close", &QelPartyBoardScreen::Hide);
  wire("btn_refresh", [this] { RequestRefresh(_curPage, false); });
  wire("btn_page_up", [this] { TurnPage(-1); });
  wire("btn_page_down", [this] { TurnPage(+1); });
  wire("btn_add", &QelPartyBoardScreen::OnRegister);
  wire("btn_delete", &QelPartyBoardScreen::OnRegisterCancel);
  wire("btn_whisper", &QelPartyBoardScreen::OnWhisper);
  wire("btn_party", &QelPartyBoardScreen::OnPartyInvite);
  EachCell(root, [&](Node& text, Cell cell) { MakeButton(text, *this, [this, cell] { SelectRow(cell.row); }); });
}

void QelPartyBoardScreen::Show() {
  _board.Show(QelPlayerState::Current().Nation);
  if (Node* root = _board.Root()) QelMobilePanelLayout::RaisePanel(*root->rect);  // above the stick, too
  _curPage = 0;
  RequestRefresh(0, false);
}

void QelPartyBoardScreen::Toggle() {
  if (WindowFrame::ComeBack(_board.Root())) return;
  if (IsVisible())
    Hide();
  else
    Show();
}

void QelPartyBoardScreen::RequestRefresh(int page, bool force) {
  // A forced request passes both countdowns. OnPartyBbs needs that after a registration, which may
  // be answered within 0.35 s of the last list request and would then leave the old page standing.
  if (!force && (_processing.Running() || _pause.Running())) return;
  auto* game = GameClient(Gate::Gameplay);
  if (!game) return;
  _pause.Start(kPauseSeconds);
  _processing.Start(kAnswerSeconds);
  game->SendPartyBbsList(uint16_t(std::max(page, 0)), 0, 0, 0);
}

void QelPartyBoardScreen::TurnPage(int step) {
  const int page = _curPage + step;
  // With three pages the valid ones are 0 to 2, so a step on from 2 is refused. _curPage stays as
  // it is until the answer arrives, so a lost answer leaves the number in step with the rows.
  if (step < 0 ? page >= 0 : page < _maxPage) RequestRefresh(page, false);
}

void QelPartyBoardScreen::SelectRow(size_t index) {
  if (index >= _rows.size()) return;
  _selection.Choose(int(index));
  _selection.Follow(_rows);
  RefreshPage();
}

void QelPartyBoardScreen::OnRegister() {
  auto* game = GameClient(Gate::Gameplay);
  // Registering waits for an unanswered list request too, since both share the one countdown. The
  // short pause between pages doesn't hold it back.
  if (!game || _processing.Running()) return;
  game->SendPartyBbsRegister("Looking for party");
  _processing.Start(kAnswerSeconds);
}

void QelPartyBoardScreen::OnRegisterCancel() {
  auto* game = GameClient(Gate::Gameplay);
  if (!game || _processing.Running()) return;
  game->SendPartyBbsDelete();
  _processing.Start(kAnswerSeconds);
}

void QelPartyBoardScreen::OnWhisper() {
  const std::string& name = _selection.Name();
  if (!name.empty() && !EqualFold(name, QelPlayerState::Current().Name)) Social::Whisper(name);
}

void QelPartyBoardScreen::OnPartyInvite() {
  if (_selection.Name().empty()) return QelMsgBus::System("Select a player to invite.");
  QelPartyActions::InviteTargetOrSelected(_selection.Name());
}

void QelPartyBoardScreen::OnPartyBbs(uint8_t sub, uint8_t result, const QelPartyBbsList& list) {
  namespace Sub = QelPartyBbsOpcode;
  // The wait ends and the seeking mark is set before the visibility check, because an answer may
  // arrive after the window was closed. Otherwise the mark would stay wrong and the buttons
  // blocked until the countdown ran out.
  _processing.Stop();
  if (result == kDone && sub == Sub::Register) ApplyLocalSeeking(true);
  if (result == kDone && (sub == Sub::Delete || sub == Sub::PartyDelete)) ApplyLocalSeeking(false);
  if (!IsVisible()) return;
  // A list answer counts even when empty, and clears the page. Another answer counts as a list
  // only if it brings entries; a registration or withdrawal without them leads to a new request
  // for the page.
  if (sub == Sub::Needed || sub == Sub::List || !list.Entries.empty()) return ApplyList(list);
  if (sub == Sub::Register || sub == Sub::Delete) RequestRefresh(_curPage, true);
}

// A page with rows always has a selected one: the same player, else the same place, else the first.
void QelPartyBoardScreen::ApplyList(const QelPartyBbsList& list) {
  // There are cells for 23 rows only: of 30 entries the last seven are dropped.
  _rows.assign(list.Entries.begin(), list.Entries.begin() + ptrdiff_t(std::min(list.Entries.size(), MaxLine)));
  _curPage = list.Page;
  _maxPage = std::max<int>(list.PageCount, 1);
  // The old place is read before Follow looks for the player among the new rows, as it is the
  // fallback. With place 5 and only three new rows, the first row is chosen.
  const int place = _selection.Index();
  _selection.Follow(_rows);
  if (_selection.Name().empty() && !_rows.empty()) {
    _selection.Choose(place >= 0 && place < std::ssize(_rows) ? place : 0);
    _selection.Follow(_rows);
  }
  RefreshPage();
}

void QelPartyBoardScreen::RefreshPage() {
  if (!IsVisible()) return;
  _board.SetText("string_page", std::to_string(_curPage + 1));
  EachCell(*_board.Root(), [this](Node& element, Cell cell) {
    const auto text = element.Get<Text>();
    if (!text) return;
    // Cells beyond the last row are emptied, or a shorter page would keep text of the one before.
    text->Set(cell.row < _rows.size() ? TextOf(_rows[cell.row], cell.column) : "");
    text->color = _selection.Is(cell.row) ? kSelected : kWhite;
    text->smallest = 8;
  });
}
