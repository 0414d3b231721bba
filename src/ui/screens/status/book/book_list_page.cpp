/*
 * Draws one paged list in three modes over the same eight rows. Enter sets the mode, drops page
 * and selection, and asks the server for a fresh list; Refresh then rebuilds the rows from the
 * shared player, friend and clan state. Titles come from the game's tables instead and are cached.
 * A tap on a row selects a name for the buttons below or, among titles, wears the title. Build
 * must come first, since Refresh writes to the widgets that it makes.
 */
#include "ui/screens/status/book/book_list_page.h"

#include "data/game_database.h"
#include "data/game_database_loader.h"
#include "data/rows/achievement_rows.h"
#include "engine/base/text.h"
#include "model/chat/msg_bus.h"
#include "model/social/friend_state.h"
#include "model/social/tovriks_state.h"
#include "model/units/player_state.h"
#include "model/units/targetable.h"
#include "net/game_client/game_client.h"
#include "ui/screens/social/social_actions.h"
#include "ui/screens/status/book/book_widgets.h"

using namespace Book;

namespace {

constexpr Color kLineColor{0.10f, 0.08f, 0.06f, 0.9f};
constexpr Color kInPartyColor{1, 0.45f, 0.40f};
constexpr uint8_t kTitleChange = 14;

// Being offline outranks being in a party: the party colour goes to friends who are online.
Color ColorOf(const QelFriendEntry& entry) {
  if (!entry.Online()) return OfflineColor;
  return entry.InParty() ? kInPartyColor : OnlineColor;
}

}  // namespace

void BookListPage::Build(const Panel& page) {
  _heading = Label(page, "", At(16, 4, 440, 22), 15, look::kGold, Align::Center);
  _countLine = Label(page, "", At(16, 28, 440, 60), 12, LabelColor, Align::UpperLeft);
  _countLine->wrap = _countLine->cut = true;  // a clan's notice may be long
  _entry = page.AddGroup("Entry", At(0, 52, Width, 32));
  _input = Book::Field(_entry, At(14, 0, 280, 28));
  _inputAction = TextButton(_entry, "Add", At(304, 0, 150, 28), [this] { OnInputAction(); }).node().Below<Text>();
  // Rows are 38 high and 42 apart, so the eighth starts at 92 + 42 * 7 = 386 and ends at 424,
  // clear of the pager at 450. The callback keeps the slot and not a name, because the row shows
  // another entry after a page turn.
  for (size_t slot = 0; slot < _lines.size(); ++slot) {
    const Place place = At(14, 92 + 42 * float(slot), 444, 38);
    Button& row = page.AddButton("Row", place, "", look::Framed(kLineColor), [this, slot] { OnLine(slot); });
    _lines[slot] = {.back = row.node().Get<Image>(),
                    .label = Label({row.node(), row}, "", At(10, 4, 424, 30), 14, ValueColor)};
  }
  // The entries are counted at the moment of the tap, since the list may have grown or shrunk
  // after it was drawn.
  _pageNumber = Pager(page, 450, [this](int step) {
    _pages.Turn(step, Entries().size());
    Refresh();
  });
  BuildButtons(page);
}

void BookListPage::BuildButtons(const Panel& page) {
  _aboutPeople = {TextButton(page, "Refresh", At(14, 484, 86, 28), [this] { RequestList(); }),
                  TextButton(page, "Whisper", At(106, 484, 86, 28), [this] { Whisper(_selection.Name()); }),
                  TextButton(page, "Party", At(198, 484, 80, 28), [this] { Party(_selection.Name()); })};
  // Leave and Remove share the place at x = 284. ShowControls shows one in clan mode and the other
  // in friends mode, so they do not meet.
  _leave = TextButton(page, "Leave", At(284, 484, 80, 28), Social::LeaveClan);
  _remove = TextButton(page, "Remove", At(284, 484, 86, 28), [this] { RemoveSelected(); });
  _none = TextButton(page, "None", At(370, 484, 86, 28), [this] { EquipTitle(0); });
}

// The old page and selection belong to another list, so both go before the new one is requested.
// The rows themselves change with the next Refresh.
void BookListPage::Enter(Mode mode) {
  _mode = mode;
  _pages.page = 0;
  _selection.Clear();
  RequestList();
}

// Titles are loaded before the heading is written, because the heading looks up the worn title's
// name in them. The selection follows the new entries before the rows are coloured, as their order
// may have changed.
void BookListPage::Refresh() {
  if (_mode == Mode::Titles) EnsureTitles();
  ShowControls();
  WriteHeading();
  const std::vector<Entry> entries = Entries();
  _selection.Follow(entries);
  const auto shown = _pages.Slice(entries);
  _pageNumber->Set(std::to_string(_pages.page + 1));
  for (size_t slot = 0; slot < _lines.size(); ++slot) {
    const Line& line = _lines[slot];
    // Rows past the end of the page are hidden and skipped, since shown has no entry for them.
    line.back->node().SetActive(slot < shown.size());
    if (slot >= shown.size()) continue;
    line.label->Set(shown[slot].Name + shown[slot].details);
    line.label->color = shown[slot].color;
    line.back->color = shown[slot].worn || _selection.Is(_pages.First() + slot) ? ButtonOn : kLineColor;
  }
}

void BookListPage::ShowControls() {
  const bool clanMode = _mode == Mode::Clan;
  // The name field lies over the lower part of the count line, so it is hidden for a clan member,
  // whose notice needs that room.
  _entry.node().SetActive(_mode == Mode::Friends || (clanMode && !Social::InClan()));
  _inputAction->Set(clanMode ? "Create" : "Add");
  for (const auto& button : _aboutPeople) button->node().SetActive(_mode != Mode::Titles);
  _remove->node().SetActive(_mode == Mode::Friends);
  _none->node().SetActive(_mode == Mode::Titles);
  _leave->node().SetActive(clanMode && Social::InClan());
}

void BookListPage::WriteHeading() {
  const auto& player = QelPlayerState::Current();
  const auto& clan = QelTovriksState::Current();
  if (_mode == Mode::Friends) {
    _heading->Set("Friends");
    _countLine->Set(fmt::format("{} friends", QelFriendState::Current().Friends.size()));
  } else if (_mode == Mode::Titles) {
    _heading->Set("Title");
    _countLine->Set("Current: " + TitleName(player.CoverTitle));
  } else if (Social::InClan()) {
    _heading->Set(player.TovriksName.empty() ? "Clan" : player.TovriksName);
    _countLine->Set(fmt::format("{} / {}   {}", clan.OnlineCount(), clan.Members.size(), clan.Notice));
  } else {
    _heading->Set("Clan");
    _countLine->Set("You are not in a clan.");
  }
}

// Entry i is friend, title or member i of its source. OnLine counts on that order to go from a row
// straight to _titles, so sorting or filtering here would make it wear the wrong one. Without a
// clan the list of clan mode is empty.
std::vector<BookListPage::Entry> BookListPage::Entries() const {
  std::vector<Entry> entries;
  if (_mode == Mode::Friends) {
    for (const QelFriendEntry& entry : QelFriendState::Current().Friends)
      entries.push_back({.Name = entry.Name, .color = ColorOf(entry)});
  } else if (_mode == Mode::Titles) {
    for (const Title& title : _titles) {
      const bool worn = title.id == QelPlayerState::Current().CoverTitle;
      entries.push_back({.Name = title.name, .color = worn ? look::kGold : ValueColor, .worn = worn});
    }
  } else if (Social::InClan()) {
    for (const QelTovriksMemberInfo& member : QelTovriksState::Current().Members)
      entries.push_back({.Name = member.Name,
                         .details = fmt::format("   Lv {}   {}", member.Level, QelTovriksDuty::Label(member.Duty)),
                         .color = member.Online ? OnlineColor : OfflineColor});
  }
  return entries;
}

// Turns the row into an index in the whole list: on a page that starts at entry 8, slot 2 is entry
// 10.
void BookListPage::OnLine(size_t slot) {
  const size_t index = _pages.First() + slot;
  if (_mode != Mode::Titles) {
    _selection.Choose(int(index));
    Refresh();
  } else if (index < _titles.size()) {
    EquipTitle(_titles[index].id);
  }
}

// Titles send nothing, as they are read from the local tables.
void BookListPage::RequestList() {
  if (_mode == Mode::Friends) Social::Request(&QelGameClient::SendFriendRequest);
  if (_mode == Mode::Clan && Social::InClan()) Social::Request(&QelGameClient::SendTovriksMemberReq);
}

// A typed name wins over the target. In clan mode the text goes to CreateClan even when it is
// blank, which has a message of its own for that.
void BookListPage::OnInputAction() {
  QelGameClient* game = Social::Client();
  if (!game) return;
  const std::string& typed = _input->Value();
  if (_mode == Mode::Clan) return CreateClan(typed);
  if (!Blank(typed)) return game->SendFriendAdd(typed);
  const auto target = QelTargetable::Current;
  if (target && target->IsPlayer && !target->DisplayName.empty()) return game->SendFriendAdd(target->DisplayName);
  QelMsgBus::System("Enter a name, or target a player.");
}

void BookListPage::RemoveSelected() {
  if (_selection.Name().empty()) return QelMsgBus::System("Select a friend first.");
  Social::Request(&QelGameClient::SendFriendRemove, _selection.Name());
}

// Does nothing while the cached titles come from the present tables. An empty cache is filled
// again even from the same tables, so titles that were not there at first are still found.
void BookListPage::EnsureTitles() {
  const CGameDatabase* tables = QelGameDatabaseLoader::Db();
  if (!tables || (tables == _titlesOf && !_titles.empty())) return;
  _titlesOf = tables;
  _titles.clear();
  // Ids must fit in 16 bits: 65536 would be cut to 0, which stands for no title.
  for (const TABLE_ACHIEVE_TITLE& row : tables->m_AchieveTitleArray)
    if (row.iID <= UINT16_MAX && !row.strName.empty()) _titles.push_back({uint16_t(row.iID), row.strName});
  std::ranges::sort(_titles, {}, &Title::id);
}

// A title that the tables lack is shown by its number, so an unknown 70 reads as "70".
std::string BookListPage::TitleName(uint16_t id) const {
  if (id == 0) return "None";
  const auto title = std::ranges::find(_titles, id, &Title::id);
  return title == _titles.end() ? std::to_string(id) : title->name;
}

// It is worn at once, without waiting for the server.
void BookListPage::EquipTitle(uint16_t id) {
  // When the request cannot be made, the worn title stays as it was, so the page does not show a
  // change that the server was not asked for.
  if (!Social::Request(&QelGameClient::SendStateChange, kTitleChange, id)) return;
  QelPlayerState::Current().CoverTitle = id;
  Refresh();
}
