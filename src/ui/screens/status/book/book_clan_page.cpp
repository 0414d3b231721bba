/*
 * Shows the player's clan in a header and a table, with buttons for acting on the selected row.
 * One set of table lines serves members, donors and allied clans: ClanMode sets the view and sends
 * the matching request, and Refresh turns the state at hand into entries, cuts out the current
 * page and fills the lines. Clicking a line sets the selection, from which the buttons below take
 * their name. Without a clan, a field for founding one takes the table's place. Enter only resets
 * and asks; drawing is left to Refresh.
 */
#include "ui/screens/status/book/book_clan_page.h"

#include "kit/amount_text.h"
#include "model/chat/msg_bus.h"
#include "model/social/tovriks_state.h"
#include "model/units/class_names.h"
#include "model/units/player_state.h"
#include "model/units/targetable.h"
#include "net/game_client/clan_mark_cache.h"
#include "net/game_client/game_client.h"
#include "ui/screens/social/social_actions.h"
#include "ui/screens/status/book/book_widgets.h"

using namespace Book;

namespace {

// Fills the mark's box while there is no picture. With a picture the colour turns white, which
// leaves it untinted.
constexpr Color kNoMark{0.12f, 0.10f, 0.08f};
constexpr Color kNameColor{0.45f, 0.95f, 0.45f};
constexpr Color kLineColor{0.10f, 0.08f, 0.06f, 0.35f};

// Empty until a member list with a chief in it has arrived; the header then falls back to
// "Leader".
std::string ChiefName() {
  const auto& members = QelTovriksState::Current().Members;
  const auto chief = std::ranges::find(members, QelTovriksDuty::Chief, &QelTovriksMemberInfo::Duty);
  return chief == members.end() ? "" : chief->Name;
}

void ClanJoin() {
  // Works on the target in the game world; the row selected in the table plays no part.
  const auto target = QelTargetable::Current;
  if (!target || target->ServerId < 1) return QelMsgBus::System("Target a player first.");
  Social::Request(&QelGameClient::SendTovriksJoin, target->ServerId);
}

}  // namespace

void BookClanPage::ClanLine::Show(const Entry& entry, bool selected) const {
  // The background alone tells that a line is selected, as the text colour belongs to the entry,
  // for instance to tell online from offline.
  back->color = selected ? ButtonOn : kLineColor;
  // The order must match the columns made in BuildLine.
  const std::string* texts[] = {&entry.position, &entry.Name, &entry.level, &entry.job};
  for (size_t i = 0; i < columns.size(); ++i) {
    columns[i]->Set(*texts[i]);
    columns[i]->color = entry.color;
  }
}

void BookClanPage::Build(const Panel& page) {
  BuildHeader(page);
  BuildTable(page);
  BuildActions(page);
  // Lies at the same height as the table; Refresh shows one or the other.
  _create = page.AddGroup("Create", At(0, 162, Width, 80));
  Label(_create, "You are not in a clan.", At(16, 0, 400, 24), 14, ValueColor);
  _input = Book::Field(_create, At(16, 32, 280, 28));
  // The name is read from the field at the press, not when the page is built.
  TextButton(_create, "Create", At(306, 32, 140, 28), [this] { CreateClan(_input->Value()); });
}

void BookClanPage::BuildHeader(const Panel& page) {
  page.AddBox("MarkFrame", At(12, 4, 86, 86), look::kSlot);
  // The mark is 78 wide inside a frame of 86, which leaves a rim of 4 on each side.
  _mark = page.AddBox("Mark", At(16, 8, 78, 78), {.color = kNoMark}).node().Get<Image>();
  _mark->kind = Image::Kind::Simple;
  _grade = Label(page, "Clan grade", At(104, 8, 340, 20), 13, LabelColor);
  _name = Label(page, "", At(104, 28, 340, 22), 16, kNameColor);
  _leader = Label(page, "", At(104, 50, 340, 20), 13, ValueColor);
  _race = Label(page, "", At(104, 70, 340, 20), 13, look::kGold);
  TextButton(page, "Clan Point", At(12, 96, 107, 26), [this] { ClanMode(View::ClanPoint); });
  // The longest caption keeps clear of its button's rim.
  TextButton(page, "Contributions", At(123, 96, 107, 26), [this] { ClanMode(View::Contributions); })
      .node()
      .Below<Text>()
      ->size = 12;
  TextButton(page, "Refresh", At(234, 96, 107, 26), [this] { ClanMode(View::Members); });
  // Opens the bank without changing the view of the table.
  TextButton(page, "Bank", At(345, 96, 107, 26), [] { Social::Request(&QelGameClient::SendTovriksBankOpen); });
  TextButton(page, "Alliance", At(12, 128, 120, 26), [this] { ClanMode(View::Alliance); });
  _note = Label(page, "", At(140, 128, 310, 26), 12, LabelColor);
}

void BookClanPage::BuildTable(const Panel& page) {
  _table = page.AddGroup("Table", At(0, 162, Width, 280));
  Label(_table, "Position", At(14, 0, 90, 20), 12, look::kGold);
  Label(_table, "Character name", At(108, 0, 180, 20), 12, look::kGold);
  Label(_table, "Level", At(300, 0, 60, 20), 12, look::kGold);
  Label(_table, "Job", At(368, 0, 90, 20), 12, look::kGold);
  Rule(_table, 22);
  // The lines are made once and reused for each page and view; RefreshTable only changes their
  // contents and hides the spare ones.
  for (size_t slot = 0; slot < _lines.size(); ++slot) _lines[slot] = BuildLine(slot);
  _pageNumber = Pager(_table, 200, [this](int step) {
    // The entries are counted at the press, because their number depends on the view and on what
    // has arrived since.
    _pages.Turn(step, Entries().size());
    Refresh();
  });
}

BookClanPage::ClanLine BookClanPage::BuildLine(size_t slot) {
  Button& button = _table.AddButton("ClanRow", At(12, 26 + 28 * float(slot), 448, 26), "", {}, [this, slot] {
    // Turns the line on screen into an index in the whole list: if a page holds ten, slot 3 on the
    // second page is 10 + 3 = 13.
    _selection.Choose(int(_pages.First() + slot));
    Refresh();
  });
  // The labels are placed inside the button's own node, so they are hidden together with it.
  const Panel row(button.node(), button);
  GoldLine(row, At(0, 25, 448, 1), RuleColor.WithAlpha(0.7f));
  ClanLine line{
      .back = row.node().Get<Image>(),
      .columns = {Label(row, "", At(4, 0, 90, 26), 12, ValueColor), Label(row, "", At(96, 0, 180, 26), 13, ValueColor),
                  Label(row, "", At(288, 0, 50, 26), 13, ValueColor),
                  Label(row, "", At(356, 0, 90, 26), 12, ValueColor)}};
  line.columns[1]->smallest = 8;  // the name
  return line;
}

void BookClanPage::BuildActions(const Panel& page) {
  // Wraps an action so that the selected name is looked up at the press. Binding the name here
  // would freeze it at the time of building.
  const auto forSelected = [this](auto action) { return [this, action] { ForSelected(action); }; };
  TextButton(page, "Join", At(14, 452, 100, 28), ClanJoin);
  TextButton(page, "Kick Out", At(122, 452, 110, 28), forSelected(Social::RemoveMember));
  // Party and Whisper get the name even when it is empty, without the message that ForSelected
  // gives.
  TextButton(page, "Party", At(14, 486, 100, 28), [this] { Party(SelectedName()); });
  TextButton(page, "Whisper", At(122, 486, 100, 28), [this] { Whisper(SelectedName()); });
  TextButton(page, "Authorize", At(230, 486, 110, 28), forSelected(Social::AppointAssistant));
  TextButton(page, "Transfer", At(348, 486, 108, 28), forSelected(Social::HandClanOver));
}

void BookClanPage::Enter() {
  // Starts at the first page with nothing selected, but keeps the view chosen last.
  _pages.page = 0;
  _selection.Clear();
  if (Social::InClan()) Social::Request(&QelGameClient::SendTovriksMemberReq);
}

void BookClanPage::Refresh() {
  const bool inClan = Social::InClan();
  const auto clan = QelPlayerState::Current().TovriksId;
  // The exchange stores the new id and returns the old one, so the test is true once per change:
  // from clan 7 to 9 it compares 7 with 9, and the next time 9 with 9.
  if (std::exchange(_clan, clan) != clan) _view = View::Members;  // another clan has no donors yet
  _table.node().SetActive(inClan);
  _create.node().SetActive(!inClan);
  RefreshHeader();
  RefreshMark();
  // Only RefreshTable makes the selection follow the entries, so without a clan it has to be
  // cleared here, or a name from the old clan would stay selected.
  if (inClan)
    RefreshTable();
  else
    _selection.Clear();
}

void BookClanPage::RefreshHeader() {
  const auto& player = QelPlayerState::Current();
  const auto& clan = QelTovriksState::Current();
  if (!Social::InClan()) {
    _grade->Set("No clan");
    // Blanked one by one, as these labels would otherwise go on showing the former clan.
    for (const auto& text : {_name, _leader, _note}) text->Set("");
    return _race->Set("Race Point : 0");
  }
  const std::string chief = ChiefName();
  _grade->Set(fmt::format("Clan {} grade.", player.TovriksGrade));
  _name->Set(player.TovriksName);
  _leader->Set(chief.empty() ? "Leader" : chief);
  _race->Set(fmt::format("Race Point : {}", Grouped(clan.ClanRacePoint)));
  // Waits for the points to be loaded, so that no unfounded 0 is shown.
  if (_view == View::ClanPoint && clan.PointsLoaded)
    _note->Set(fmt::format("Clan Point : {}", Grouped(clan.ClanPoint)));
}

// The old mark stays until a new version has come.
void BookClanPage::RefreshMark() {
  const auto& player = QelPlayerState::Current();
  if (Social::InClan()) {
    auto& marks = QelClanMarkCache::Current();
    const auto clanId = uint16_t(player.TovriksId);
    // A negative version is raised to 0 before the cast, which would otherwise turn -1 into 65535.
    auto version = uint16_t(std::max<int>(player.MarkVersion, 0));
    // Who has just joined or founded a clan isn't told the version.
    if (const auto* known = marks.TryGetClan(clanId); known && version == 0) version = known->MarkVersion;
    // Comes after the version has been settled, so that the mark asked for and the one looked up
    // below are the same.
    marks.EnsureClan(Social::Client(), clanId, version);
    if (auto sprite = marks.TryGetClanSprite(clanId, version)) _mark->sprite = std::move(sprite);
  } else {
    _mark->sprite = nullptr;
  }
  // Chosen by the picture actually held, so an old mark that stays meanwhile keeps its true
  // colours.
  _mark->color = _mark->sprite ? kWhite : kNoMark;
}

void BookClanPage::RefreshTable() {
  const std::vector<Entry> entries = Entries();
  // The selection must follow the fresh entries before the lines are drawn, since the highlight
  // compares positions in this list.
  _selection.Follow(entries);
  const auto shown = _pages.Slice(entries);
  // Pages count from 0 inside and from 1 on screen.
  _pageNumber->Set(std::to_string(_pages.page + 1));
  for (size_t slot = 0; slot < _lines.size(); ++slot) {
    // The last page may fill only some lines. The rest are hidden, and the same test keeps the
    // next step from reading past the end of the slice.
    _lines[slot].back->node().SetActive(slot < shown.size());
    if (slot < shown.size()) _lines[slot].Show(shown[slot], _selection.Is(_pages.First() + slot));
  }
}

// Builds the rows of the current view anew at each call. Fields that a view doesn't set stay empty
// and leave their column blank.
std::vector<BookClanPage::Entry> BookClanPage::Entries() const {
  const auto& clan = QelTovriksState::Current();
  std::vector<Entry> entries;
  if (_view == View::Contributions) {
    // Donated points go into the level column, as the table has no column of its own for them.
    for (const auto& donor : clan.PointsList)
      entries.push_back({.Name = donor.Name, .level = Grouped(donor.Points), .color = ValueColor});
  } else if (_view == View::Alliance) {
    // A clan without an alliance gives an empty table.
    if (!clan.Alliance) return entries;
    for (const auto& ally : clan.Alliance->Clans) entries.push_back({.Name = ally.Name, .color = look::kGold});
  } else {
    for (const QelTovriksMemberInfo& member : clan.Members)
      entries.push_back({.position = std::string(
                             member.Duty == QelTovriksDuty::Chief ? "Leader" : QelTovriksDuty::Label(member.Duty)),
                         .Name = member.Name,
                         .level = std::to_string(member.Level),
                         .job = QelClassName(member.ClassId),
                         .color = member.Online ? OnlineColor : OfflineColor});
  }
  return entries;
}

void BookClanPage::ClanMode(View view) {
  _view = view;
  // The new view may have fewer pages than the old one, so it starts at the first.
  _pages.page = 0;
  _selection.Choose(_selection.Index());  // the same row stays selected in another view
  switch (view) {
    case View::Members: Social::Request(&QelGameClient::SendTovriksMemberReq); break;
    // This view lists the members as well; what it adds is the balance in the note.
    case View::ClanPoint: Social::Request(&QelGameClient::SendTovriksPointsReq); break;
    case View::Contributions: Social::Request(&QelGameClient::SendTovriksPointsList); break;
    case View::Alliance: Social::Request(&QelGameClient::SendTovriksAllianceList); break;
  }
  // Draws at once with the data at hand. What the request brings shows at a later Refresh.
  Refresh();
}

// The alliance's rows are clans, not people.
std::string BookClanPage::SelectedName() const { return _view == View::Alliance ? "" : _selection.Name(); }

void BookClanPage::ForSelected(void (*action)(const std::string& name)) const {
  // In the alliance view this is always empty, so an action meant for a person ends in the message
  // below instead of being sent with a clan's name.
  const std::string name = SelectedName();
  if (name.empty()) return QelMsgBus::System("Select a member first.");
  action(name);
}
