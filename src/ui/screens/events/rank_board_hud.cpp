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

std::string Line(const QelBulletinRow& row, int) {
  return fmt::format("{}. {}{}  kills {}", row.Rank, row.Name, InBrackets(row.ClanName), row.Kills);
}

std::string Line(const QelClanRankRow& row, int place) {
  return fmt::format("{}. {} ({})  G{} R{}  members {}  total {}", place, row.ClanName, row.Leader, row.Grade, row.Rank,
                     row.Members, Grouped(row.Total));
}

std::string Line(const QelClanRaceRow& row, int place) {
  return fmt::format("{}. {} ({})  {}{}", place, row.ClanName, row.Leader, Grouped(row.Point), row.Reward ? "  *" : "");
}

std::string Line(const QelUserRankRow& row, int) {
  return fmt::format("{}. {}{}  NP {}  month {}", row.Rank, row.Name, row.ClanId != 0 ? InBrackets(row.ClanName) : "",
                     Grouped(row.Loyalty), Grouped(row.Monthly));
}

template <class Row>
std::string Lines(const std::vector<Row>& rows, std::string header = "") {
  if (rows.empty()) return "(empty)";
  int place = 0;
  for (const Row& row : rows) header += Line(row, ++place) + "\n";
  return header;
}

std::string ResetLine(uint32_t unix) {
  return unix == 0 ? "" : "Reset: " + ToText(Clock::Local(unix), "g", Culture::Device) + "\n";
}

}  // namespace

QelRankBoardHud::QelRankBoardHud()
    : CodeWindow({.name = "RankBoard",
                  .place = Centred(620, 440),
                  .layer = {.order = 8411, .reference = {1151, 876}, .match = 0.5f},
                  .closesOnEscape = true}) {}

void QelRankBoardHud::Created() {
  QelGameEvents& events = GameEvents();
  events.OnRankBulletin.Set(*this, [this](const auto& rows) { ShowReply(Tab::Bulletin, Lines(rows)); });
  events.OnRankClan.Set(*this, [this](uint8_t, uint8_t result, const auto& rows) {
    const bool refused = result != kListed && rows.empty();
    ShowReply(Tab::Clan, refused ? fmt::format("Server returned result {}.", result) : Lines(rows));
  });
  events.OnRankClanRace.Set(*this, [this](uint8_t, uint8_t, uint32_t resetTime, const auto& rows) {
    ShowReply(Tab::ClanRace, Lines(rows, ResetLine(resetTime)));
  });
  events.OnRankUser.Set(*this, [this](uint8_t, uint8_t, const auto& rows) { ShowReply(Tab::User, Lines(rows)); });
}

void QelRankBoardHud::Build(Panel window) {
  _title = window.AddLabel("Title", At(14, 8, 470, 32), "", look::kTitle);
  window.AddButton("Nation", At(488, 8, 84, 32), "Nation", [this] { ToggleNation(); });
  window.AddButton("Close", At(578, 8, 32, 32), "", look::kClose, [this] { Close(); });
  _tabs.Build(window, At(10, 44, 600, 34), {"Bulletin", "Clans", "Clan Race", "Users"},
              [this](int tab) { Select(Tab(tab)); });
  _body = window.AddBox("Sheet", At(10, 78, 600, 352), look::kList).AddParagraph("Body", Stretched(10, 6, 10, 6));
}

void QelRankBoardHud::Opened() {
  _nation = QelPlayerState::Current().Nation;
  Select(_tab);
}

void QelRankBoardHud::ToggleNation() {
  _nation = _nation == 1 ? 2 : 1;
  Select(_tab);
}

void QelRankBoardHud::Select(Tab tab) {
  _tab = tab;
  if (!Window()) return;
  _tabs.Show(int(tab));
  QelGameClient* game = GameClient(Gate::Gameplay);
  _body->Set(game ? "Loading…" : "Not connected.");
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

void QelRankBoardHud::ShowReply(Tab tab, std::string_view lines) {
  if (IsOpen() && tab == _tab) _body->Set(lines);
}
