/*
 * Shows the standings for the player's zone, in one wide table or two halves according to the type
 * of the list. Update keeps calling Request, which a timer holds back; the answer arrives through
 * OnRankList, is kept in _shown and painted whole by Paint. The rival's line comes from the
 * player's state and not from the list, so PaintRival can rewrite it between answers. What it
 * wrote last is kept, and Update compares with that to tell when to paint again.
 */
#include "ui/screens/events/rankings_hud.h"

#include "engine/base/text.h"
#include "kit/amount_text.h"
#include "kit/code_text.h"
#include "model/chat/msg_bus.h"
#include "model/texts/notice_colors.h"
#include "model/units/player_state.h"
#include "net/game_client/game_client.h"
#include "net/session/net_session.h"
#include "ui/core/kit/text_look.h"

namespace {

// These numbers are compared with the type in the server's list, so their order matters. Request
// takes 0 for a zone without standings.
enum RankType : uint8_t { NationalPoints = 1, BorderDefense, ChaosDungeon, ClanKillWar, PartyKillWar };

constexpr CodeText kTitles[] = {{BorderDefense, "Border Defense"},
                                {ChaosDungeon, "Chaos Dungeon"},
                                {ClanKillWar, "Clan Kill War"},
                                {PartyKillWar, "Party Kill War"}};
// The types with a single table have a heading.
constexpr CodeText kHeadings[] = {{ChaosDungeon, "Standings"}, {ClanKillWar, "Clans"}, {PartyKillWar, "Parties"}};
constexpr CodeText kNameTitles[] = {{ClanKillWar, "Clan"}, {PartyKillWar, "Leader"}};

// The halves start at 18 and 458, so the right one ends at 458 + 424 = 882. A full table, 18 +
// 864, ends there too and covers both.
constexpr float kRowHeight = 30, kTableHeight = 340, kHalfWidth = 424, kFullWidth = 864;
constexpr float kBesideScrollbar = 16;
constexpr size_t kMostRows = 16;

constexpr Color kInk{0.93f, 0.9f, 0.82f};
constexpr Color kRizad{1, 0.35f, 0.24f}, kVarevad{0.3f, 0.91f, 1};
constexpr Look kFrame = look::Framed({0.05f, 0.04f, 0.03f});
constexpr Look kGround{.color = {0.04f, 0.03f, 0.025f, 0.28f}}, kRule{.color = {0.78f, 0.62f, 0.3f, 0.38f}};

struct RowColors {
  Color band, text;
};
constexpr RowColors kTitleRow{look::kGold.WithAlpha(0.16f), look::kGold},
    kOwnRow{look::kGold.WithAlpha(0.22f), look::kGold};
constexpr RowColors kRivalRow{{0.72f, 0.16f, 0.12f, 0.28f}, kRizad};
constexpr RowColors kEvenRow{kClear, kInk}, kOddRow{kWhite.WithAlpha(0.045f), kInk};

struct Column {
  std::string_view title;
  float width;
  Align align;
};
using Columns = std::array<Column, 4>;
using Cells = std::array<std::string, 4>;

const QelPlayerState& Me() { return QelPlayerState::Current(); }

// A heading is what makes a type single: an entry in kHeadings also gives it the full width and
// the columns for kills and deaths.
bool OneTable(uint8_t type) { return !TextFor(kHeadings, type).empty(); }

// The names take what the fixed columns leave, so the widths add up to the given one. A full table
// has 864 - 42 - 2 * 108 = 606 for the name. A half has 424 - 42 - 132 = 250, of which the name
// gets 130 and the clan the other 120.
Columns ColumnsFor(uint8_t type, float width) {
  constexpr Column kRank{"#", 42, Align::Center};
  constexpr float kNumber = 108;
  if (OneTable(type))
    return {kRank,
            {TextFor(kNameTitles, type, "Name"), width - kRank.width - 2 * kNumber, Align::Left},
            {"Kills", kNumber, Align::Right},
            {"Deaths", kNumber, Align::Right}};
  constexpr float kPoints = 132;
  const float names = width - kRank.width - kPoints;
  const float name = std::floor(0.52f * names);
  return {kRank, {"Name", name, Align::Left}, {"Clan", names - name, Align::Left}, {"NP", kPoints, Align::Right}};
}

std::string Points(uint32_t score, uint32_t bonus) {
  return bonus == 0 ? Grouped(score) : fmt::format("{} +{}", Grouped(score), Grouped(bonus));
}

// The rank is the place in the list, counted from 1; the row isn't asked for one.
Cells CellsOf(const QelRankRow& row, size_t index, uint8_t type) {
  const std::string rank = std::to_string(index + 1);
  if (OneTable(type)) return {rank, row.Name, Grouped(row.Kills), Grouped(row.Deaths)};
  return {rank, row.Name, row.ClanName.empty() ? "-" : row.ClanName, Points(row.Score, row.PremiumBonus)};
}

RowColors ColorsOf(const QelRankRow& row, size_t index) {
  // Without the test for an empty name, a player who has no rival would see rows without a name
  // marked as the rival's. Case doesn't matter in the comparison.
  const auto named = [&](const std::string& name) { return !name.empty() && EqualFold(row.Name, name); };
  if (named(Me().Name)) return kOwnRow;
  if (named(Me().RivalName)) return kRivalRow;
  return index % 2 ? kOddRow : kEvenRow;
}

Panel AddRow(const Panel& parent, const Place& place, const Columns& columns, const Cells& cells, RowColors colors) {
  const Panel row = parent.AddBox("Row", place, {.color = colors.band});
  float x = 0;
  for (size_t i = 0; i < columns.size(); ++i) {
    const Panel cell = row.AddGroup("Cell", At(x, 0, columns[i].width, kRowHeight));
    cell.node().Add<ClipRect>();
    // The last column keeps 16 units free instead of 8, so that its right-aligned figures don't
    // end under the scrollbar.
    const float right = i + 1 < columns.size() ? 8 : kBesideScrollbar;
    cell.AddLabel("Text", Stretched(8, 0, right, 0), cells[i], look::Bold(14, colors.text, columns[i].align)).smallest =
        8;
    if (i > 0) row.AddBox("Rule", At(x, 0, 1, kRowHeight), kRule);
    x += columns[i].width;
  }
  // By now x is the sum of the column widths, so this line runs under the whole row.
  row.AddBox("Rule", At(0, kRowHeight - 1, x, 1), kRule);
  return row;
}

// Hours appear from 3600 seconds on: 3725 gives 1 hour, and the other 125 seconds go to
// MinutesSeconds.
std::string ClockText(int64_t seconds) {
  return seconds < 3600 ? MinutesSeconds(seconds)
                        : fmt::format("{}:{}", seconds / 3600, MinutesSeconds(seconds % 3600));
}

// An item whose name isn't known is written as its number, and a count only when it is above 1.
std::string RewardsText(const std::vector<QelRankReward>& rewards) {
  std::string text;
  for (const QelRankReward& reward : rewards) {
    const std::string name = QelNoticeColors::ItemName(reward.ItemId);
    if (!text.empty()) text += ", ";
    text += name.empty() ? std::to_string(reward.ItemId) : name;
    if (reward.Count > 1) text += fmt::format(" x{}", Grouped(reward.Count));
  }
  return text;
}

// Rounding up lets 0.2 seconds still read as 1, and a time that has passed gives 0 instead of a
// negative number. As these are whole seconds, the running clock makes Update repaint about once a
// second and not each time.
std::pair<int64_t, uint8_t> RivalClockAndAnger() {
  return {std::max(ToInt(std::ceil(Me().RivalUntil - Clock::Real())), 0), Me().AngerGauge};
}

}  // namespace

QelRankingsHud::QelRankingsHud()
    : CodeWindow({.name = "Rankings",
                  .place = Centred(900, 540),
                  .layer = {.order = 8410, .reference = {1280, 800}, .match = 0.5f},
                  .frame = kFrame}) {}

void QelRankingsHud::Created() {
  GameEvents().OnRankList.Set(*this, [this](const QelRankList& list) {
    // A list that comes after the window was closed is dropped, and _shown keeps the one before.
    if (!IsOpen()) return;
    _shown = list;
    Paint();
  });
}

void QelRankingsHud::Toggle() {
  QelRankingsHud& hud = Ensure();
  if (hud.ComeBack()) return;
  hud.IsOpen() ? hud.Close() : hud.Present();
}

void QelRankingsHud::Hide() {
  // Instance is used here and not Ensure, so hiding doesn't create a window that was never there.
  if (auto* hud = Instance()) hud->Close();
}

void QelRankingsHud::Present() {
  if (!QelRankZones::ShowsShortcut(Me().Zone)) return QelMsgBus::System("Rankings are only available in PvP zones.");
  Open();
}

void QelRankingsHud::Build(Panel window) {
  _title = window.AddLabel("Title", At(35, 12, 830, 32), "Rank", look::Bold(22, look::kGold));
  window.AddButton("Close", At(850, 10, 38, 38), "", look::kClose, [this] { Close(); });
  _left = AddTable(window, "Left", 18);
  _right = AddTable(window, "Right", 458);
  _left.heading->Set("Rizad");
  _right.heading->Set("Va Revad");
  _right.heading->color = kVarevad;
  const Panel bar = window.AddBox("RivalBar", At(18, 428, kFullWidth, 32), kGround);
  _rival = bar.AddLabel("Rival", At(10, 0, 844, 32), "", look::Bold(14, kInk, Align::Left));
  _footer = window.AddParagraph("Footer", At(24, 476, 852, 46), "", look::Bold(14, kInk, Align::Left));
}

// It has room for ten of its sixteen rows; the others come by scrolling.
QelRankingsHud::Table QelRankingsHud::AddTable(const Panel& window, std::string_view name, float x) {
  const Panel frame = window.AddBox(name, At(x, 80, kHalfWidth, kTableHeight), kGround);
  return {.heading = frame.AddLabel("Heading", At(6, -28, 420, 24), "", look::Bold(16, kRizad, Align::Left)),
          .frame = frame,
          .titles = frame.AddGroup("Titles", At(0, 0, 0, 0)),
          .rows = frame.AddList("Rows", Stretched(0, kRowHeight), 0, 0, {.color = kClear})};
}

void QelRankingsHud::Opened() {
  PaintRival();
  // The timer is reset first, so that a wait left over from an earlier opening doesn't hold back
  // this request.
  _refresh.Reset();
  Request();
}

void QelRankingsHud::Update() {
  if (!IsOpen()) return;
  Request();
  // A new rival changes the colours of rows, so the tables are painted again, but only if a list
  // has come: Paint reads _shown without a check. The clock and the anger touch nothing but the
  // rival's line.
  if (Me().RivalName != _rivalSeen)
    _shown ? Paint() : PaintRival();
  else if (RivalClockAndAnger() != _rivalClockAndAnger)
    PaintRival();
}

void QelRankingsHud::Request() {
  QelGameClient* game = _refresh.Due(Clock::Real()) ? GameClient(Gate::Gameplay) : nullptr;
  if (!game) return;
  const uint8_t type = QelRankZones::TypeFor(Me().Zone);
  // The zone is looked at again with each request, so a player who leaves for one without
  // standings sees the window close when the next request is due, not at once.
  if (type == 0) return Close();
  game->SendRank(int8_t(type));
}

void QelRankingsHud::Paint() {
  const QelRankList& list = *_shown;
  const uint8_t type = list.RankType;
  const bool single = OneTable(type);
  _title->Set(TextFor(kTitles, type, "National Point Rank"));
  _left.heading->Set(TextFor(kHeadings, type, "Rizad"));
  _left.heading->color = single ? look::kGold : kRizad;
  // Chaos Dungeon's single table is filled from the Varevad rows, the other single types from the
  // Rizad rows. The right table is only hidden then, and comes back with the next list that has
  // two.
  FillTable(_left, type == ChaosDungeon ? list.Varevad : list.Rizad, type, single ? kFullWidth : kHalfWidth);
  _right.frame.node().SetActive(!single);
  if (!single) FillTable(_right, list.Varevad, type, kHalfWidth);
  _footer->Set(FooterText(list));
  PaintRival();
}

void QelRankingsHud::FillTable(const Table& table, const std::vector<QelRankRow>& rows, uint8_t rankType, float width) {
  const Columns columns = ColumnsFor(rankType, width);
  // The left frame changes between 864 and 424 units with the type, so its size is set at every
  // filling.
  table.frame.node().rect->SetSize({width, kTableHeight});
  Cells titles;
  std::ranges::transform(columns, titles.begin(), &Column::title);
  table.titles.Clear();
  AddRow(table.titles, At(0, 0, width, kRowHeight), columns, titles, kTitleRow);
  table.rows.Clear();
  for (size_t i = 0; i < std::min(rows.size(), kMostRows); ++i)
    AddRow(table.rows, Tall(kRowHeight), columns, CellsOf(rows[i], i, rankType), ColorsOf(rows[i], i));
  // The two cells that aren't given stay empty strings, so the row keeps its four columns.
  if (rows.empty()) AddRow(table.rows, Tall(kRowHeight), columns, {"", "No entries"}, kEvenRow);
}

std::string QelRankingsHud::FooterText(const QelRankList& list) {
  // PremiumExp is written as the loss here, but as the premium for Chaos Dungeon.
  if (list.RankType == BorderDefense)
    return fmt::format("Gain {}    Loss {}", Grouped(list.GainedExp), Grouped(list.PremiumExp));
  if (list.RankType == ChaosDungeon)
    return fmt::format("Exp {}    Premium {}", Grouped(list.GainedExp), Grouped(list.PremiumExp));
  // A rank of 0 means that the player has none, and is written as a dash.
  std::string text = fmt::format("Your rank {}    NP {}", list.MyRank == 0 ? "-" : std::to_string(list.MyRank),
                                 Points(list.MyScore, list.MyPremium));
  if (list.RemainingSeconds > 0) text += "    Resets in " + ClockText(list.RemainingSeconds);
  if (!list.Rewards.empty()) text += "    Rewards: " + RewardsText(list.Rewards);
  return text;
}

void QelRankingsHud::PaintRival() {
  // Both values are stored before anything is written, because Update repaints for as long as they
  // differ from the player's state.
  _rivalSeen = Me().RivalName;
  _rivalClockAndAnger = RivalClockAndAnger();
  const auto [seconds, anger] = _rivalClockAndAnger;
  std::string text = "Rival: " + (_rivalSeen.empty() ? "none" : _rivalSeen);
  if (!_rivalSeen.empty()) {
    if (!Me().RivalClanName.empty()) text += fmt::format("   [{}]", Me().RivalClanName);
    text += "    " + ClockText(seconds);
  }
  // The anger is shown without a rival, too; the clan and the clock are not.
  if (anger > 0) text += fmt::format("    Anger {}/5", anger);
  _rival->Set(text);
  _rival->color = _rivalSeen.empty() ? kInk : kRizad;
}
