/*
 * Fills one window with four server rankings. A tab or the nation button leads to Select, which
 * puts up a placeholder text, sends the request that belongs to the tab and returns. The rows come
 * later through the handlers set in Created, where LinesOf turns them into text and ShowReply puts
 * them in the list. The chosen tab outlives a closing of the window, while the nation is taken
 * anew from the player at each opening.
 */
#include "ui/screens/events/rank_board_hud.h"

#include "engine/base/format.h"
#include "kit/amount_text.h"
#include "model/units/player_state.h"
#include "net/game_client/game_client.h"
#include "net/records/rank_records.h"
#include "net/session/net_session.h"

namespace {

constexpr uint8_t kAskForList = 1, kListed = 1, kAllClasses = 0;

std::string InBrackets(const std::string& clan) { return clan.empty() ? "" : " [" + clan + "]"; }

using Line = QelRankBoardHud::Line;

// LinesOf picks among these overloads by the type of the row. Here the rank comes with the row, so
// the place in the list goes unused.
Line LineOf(const QelBulletinRow& row, int) {
  return {fmt::format("{}. {}{}", row.Rank, row.Name, InBrackets(row.ClanName)),
          fmt::format("kills {}", Grouped(row.Kills))};
}

// The number in front is the place in the list, since the row's own rank is one of the figures.
Line LineOf(const QelClanRankRow& row, int place) {
  return {fmt::format("{}. {} ({})", place, row.ClanName, row.Leader), fmt::format("G{} R{}", row.Grade, row.Rank),
          fmt::format("members {}", row.Members), "total " + Grouped(row.Total)};
}

Line LineOf(const QelClanRaceRow& row, int place) {
  return {fmt::format("{}. {} ({})", place, row.ClanName, row.Leader), Grouped(row.Point) + (row.Reward ? "  *" : "")};
}

Line LineOf(const QelUserRankRow& row, int) {
  return {fmt::format("{}. {}{}", row.Rank, row.Name, row.ClanId != 0 ? InBrackets(row.ClanName) : ""),
          "NP " + Grouped(row.Loyalty), "month " + Grouped(row.Monthly)};
}

template <class Row>
std::vector<Line> LinesOf(const std::vector<Row>& rows) {
  constexpr size_t kMostRows = 100;
  std::vector<Line> lines;
  // Places count from 1, and rows past the hundredth are dropped.
  for (size_t i = 0; i < std::min(rows.size(), kMostRows); ++i) lines.push_back(LineOf(rows[i], int(i) + 1));
  return lines;
}

void AddLine(const Panel& list, const Line& line, int index) {
  constexpr float kFigureWidths[] = {142, 112, 74};  // from the right
  constexpr Color kStripe = kWhite.WithAlpha(0.05f);
  const Panel row = list.AddBox("Line", Tall(26), {.color = index % 2 ? kStripe : kClear});
  float right = 8;
  // Goes from the last figure to the first, so that figures line up at the right edge and the name
  // gets the rest. With four entries the widths 142, 112 and 74 are used up, and the name ends 336
  // units from the edge. A line needs one to four entries: the subtraction would wrap on an empty
  // one, and there are just three widths.
  for (size_t figure = line.size() - 1; figure > 0; --figure) {
    const float width = kFigureWidths[line.size() - 1 - figure];
    row.AddLabel("Figure", Pinned({1, 0.5f}, {-right, 0}, width, 26), line[figure], look::kValue);
    right += width;
  }
  const Panel name = row.AddGroup("Name", Stretched(8, 0, right, 0));
  name.node().Add<ClipRect>();
  name.AddLabel("Text", Stretched(), line.front());
}

}  // namespace

QelRankBoardHud::QelRankBoardHud()
    : CodeWindow({.name = "RankBoard",
                  .place = Centred(620, 440),
                  .layer = {.order = 8411, .reference = {1151, 876}, .match = 0.5f}}) {}

void QelRankBoardHud::Created() {
  QelGameEvents& events = GameEvents();
  events.OnRankBulletin.Set(*this, [this](const auto& rows) { ShowReply(Tab::Bulletin, LinesOf(rows)); });
  events.OnRankClan.Set(*this, [this](uint8_t, uint8_t result, const auto& rows) {
    // The result takes the place of the "(empty)" text, so it is read only when no rows came
    // along.
    const bool refused = result != kListed;
    ShowReply(Tab::Clan, LinesOf(rows), refused ? fmt::format("Server returned result {}.", result) : kEmpty);
  });
  events.OnRankClanRace.Set(*this, [this](uint8_t, uint8_t, uint32_t resetTime, const auto& rows) {
    std::vector<Line> lines = LinesOf(rows);
    // The heading goes in after the clans are numbered, so the first of them still has place 1.
    // Without clans it is left out, or it would keep the "(empty)" text from showing.
    if (resetTime != 0 && !lines.empty())
      lines.insert(lines.begin(), {"Reset: " + ToText(Clock::Local(resetTime), "g", Culture::Device)});
    ShowReply(Tab::ClanRace, lines);
  });
  events.OnRankUser.Set(*this, [this](uint8_t, uint8_t, const auto& rows) { ShowReply(Tab::User, LinesOf(rows)); });
}

void QelRankBoardHud::Build(Panel window) {
  _title = window.AddLabel("Title", At(14, 8, 470, 32), "", look::kTitle);
  window.AddButton("Nation", At(488, 8, 84, 32), "Nation", [this] { ToggleNation(); });
  window.AddButton("Close", At(578, 8, 32, 32), "", look::kClose, [this] { Close(); });
  _tabs.Build(window, At(10, 44, 600, 34), {"Bulletin", "Clans", "Clan Race", "Users"},
              [this](int tab) { Select(Tab(tab)); });
  _body = window.AddList("Body", At(10, 78, 600, 352), 0);
}

void QelRankBoardHud::Opened() {
  _nation = QelPlayerState::Current().Nation;
  Select(_tab);
}

void QelRankBoardHud::ToggleNation() {
  // Whatever isn't 1 becomes 1, so two presses come back to the start only from 1 or 2.
  _nation = _nation == 1 ? 2 : 1;
  Select(_tab);
}

void QelRankBoardHud::Select(Tab tab) {
  // The tab is kept even while there is no window; Opened then selects it.
  _tab = tab;
  if (!Window()) return;
  _tabs.Show(int(tab));
  QelGameClient* game = GameClient(Gate::Gameplay);
  // This empties the list before the request goes out, so rows of the former tab don't stand there
  // during the wait.
  ShowReply(tab, {}, game ? "Loading…" : "Not connected.");
  if (!game) return;
  const std::string_view nation = _nation == 1 ? "Rizad" : "Va Revad";
  switch (tab) {
    case Tab::Bulletin:
      _title->Set(fmt::format("Bulletin Board ({})", nation));
      game->SendRankBulletin(_nation);
      break;
    case Tab::Clan:
      _title->Set("Clan Ranking");
      game->SendRankClan(_nation);
      break;
    case Tab::ClanRace:
      _title->Set("Clan Race Ranking");
      game->SendRankClanRace(kAskForList);
      break;
    case Tab::User:
      _title->Set(fmt::format("User Ranking ({})", nation));
      game->SendRankUser(kAskForList, _nation, kAllClasses);
      break;
  }
}

void QelRankBoardHud::ShowReply(Tab tab, const std::vector<Line>& lines, const std::string& otherwise) {
  // A reply that is dropped here isn't kept; Select asks again when its tab is chosen.
  if (IsOpen() && tab == _tab) _body.Fill(lines, otherwise, AddLine);
}
