/*
 * Lists the daily quests from the shared quest state in a table that can be narrowed to one zone,
 * and starts the quest whose row is pressed. Opening places the window under the player's state
 * bar, asks the server for the list and shows what is already known; later changes arrive through
 * the state's Changed event, which runs Refresh. Refresh rebuilds all rows through the filter.
 * Heading and rows both take their cells from AddCell, which keeps the columns in line.
 */
#include "ui/screens/events/daily_quest_hud.h"

#include "boot/ui_fonts.h"
#include "engine/base/text.h"
#include "items/service/item_service.h"
#include "kit/amount_text.h"
#include "kit/timing.h"
#include "model/quests/quest_state.h"
#include "model/texts/zarn_tables.h"
#include "net/game_client/game_client.h"
#include "net/session/net_session.h"
#include "ui/core/safe_area.h"
#include "ui/core/ui_icons.h"
#include "ui/screens/npc/quest_auto_hud.h"

namespace {

constexpr float Width = 920, Height = 540, kLeastHeight = 260;
constexpr float RowHeight = 32, HeaderHeight = 30, HeaderGap = 4, TitleBand = 40, FooterBand = 34;
constexpr float DefaultTopInset = 118, BottomHudInset = 148, SideInset = 12;
constexpr float kBodyTop = TitleBand + HeaderHeight + HeaderGap, kBodyLeft = 16, kBodyRight = 32;
constexpr float kUnmeasured = 8;  // a canvas this small has no size yet
// A reward with this id gets no icon; its cell stays empty, as for a quest without a reward item.
constexpr uint32_t kRandomReward = 900004000;
constexpr std::string_view kNoQuests = "No daily quest available.";

constexpr Color Ink{0.95f, 0.9f, 0.7f};
constexpr Color HeaderSalmon{0.78f, 0.42f, 0.4f}, FooterOrange{0.92f, 0.52f, 0.22f};
constexpr Color RowOdd{0.06f, 0.05f, 0.04f, 0.72f}, RowEven{0.1f, 0.08f, 0.06f, 0.72f};
constexpr Color GridLine{0.28f, 0.22f, 0.16f, 0.45f};

// The order matters: kColumn and the texts in AddRow are indexed by it, and kName divides the
// columns held on the left from those held on the right.
enum Column : size_t { kNumber, kZone, kName, kSolo, kLevel, kLoyalty, kReward, kTime, kColumns };
struct ColumnSpec {
  const char* name;
  const char* header;
  float width = 0;  // none: what the others leave
  size_t letters = 12;
  Align align = Align::Center;
};
constexpr ColumnSpec kColumn[kColumns] = {
    {.name = "Number", .header = "#", .width = 34},
    {.name = "Zone", .header = "Zone ▼", .width = 140, .letters = 14, .align = Align::Left},
    {.name = "Name", .header = "Quest Name", .letters = 32, .align = Align::Left},
    {.name = "Solo", .header = "Quest Solo", .width = 58},
    {.name = "Level", .header = "Level", .width = 84},
    {.name = "Loyalty", .header = "Loyalty", .width = 72},
    {.name = "Reward", .header = "", .width = 44},
    {.name = "Time", .header = "Quest Time", .width = 98},
};

// The columns before the name hold on to the left edge, those behind it to the right one.
Panel AddCell(const Panel& row, size_t column) {
  // Sums the widths on either side. Zone starts at 34 and is 139 wide; the missing unit is the gap
  // between cells. Level has 72 + 44 + 98 = 214 behind it and ends 215 from the right. Name has no
  // width and stretches between 174 on the left and 357 on the right.
  float before = 0, behind = 0;
  for (size_t other = 0; other < kColumns; ++other)
    if (other != column) (other < column ? before : behind) += kColumn[other].width;
  const float width = kColumn[column].width - 1;
  Place place = Stretched(before, 0, behind + 1, 0);
  if (column < kName) place = {.min = {0, 0}, .max = {0, 1}, .pos = {before, 0}, .size = {width, 0}};
  if (column > kName)
    place = {.min = {1, 0}, .max = {1, 1}, .pivot = {1, 1}, .pos = {-behind - 1, 0}, .size = {width, 0}};
  return row.AddBox(kColumn[column].name, place, {.color = GridLine});
}

Text& AddCellText(const Panel& cell, size_t column, std::string_view text, Color color) {
  const Place inside = Stretched(column == kName ? 6 : 4, 0, 2, 0);
  return cell.AddLabel("Text", inside, text, {.text = color, .size = 14, .align = kColumn[column].align});
}

// A zone without a name in the tables is shown by its number, as "Zone 21", and zone 0 as a dash.
std::string ZoneName(int zoneId) {
  std::string name = QelZarnTables::GetZoneName(zoneId);
  if (!name.empty()) return name;
  return zoneId == 0 ? "-" : fmt::format("Zone {}", zoneId);
}

// Finds how far the state bar reaches down from the canvas's top. Either of two bars may be there;
// if there is none or it is hidden, the default of 118 is used.
float MeasureTopHudInset(const Node& canvas) {
  constexpr float kLeast = 48, kMost = 320, kGap = 6;
  auto bar = QelSafeArea::Find(canvas, "Group_El_StateBar");
  if (!bar) bar = QelSafeArea::Find(canvas, "Group_Ka_StateBar");
  if (!bar || !bar->rect || !bar->ActiveSelf()) return DefaultTopInset;
  const Rect room = canvas.rect->Local();
  float lowest = INFINITY;
  // The corners are brought into the canvas's own space, where y grows upwards, so the smallest y
  // is the bar's foot whatever its scale.
  for (Vec2 corner : bar->rect->Corners()) lowest = std::min(lowest, canvas.rect->ToLocal(corner).y);
  const float clearance = room.Center().y + room.size.y / 2 - lowest;
  // A distance outside 48 to 320 can't be a bar in its usual place and gives the default. One of
  // 130 gives 136.
  return clearance < kLeast || clearance > kMost ? DefaultTopInset : clearance + kGap;
}

}  // namespace

QelDailyQuestHud::QelDailyQuestHud()
    : CodeWindow({.name = "DailyQuestHud",
                  .place = Pinned({0.5f, 1}, {0, -DefaultTopInset}, Width, Height),
                  .layer = {.order = 320},
                  .frame = look::kWindow,
                  .inHud = true}) {}

void QelDailyQuestHud::Created() { QelQuestState::Current().Changed.Set(*this, &QelDailyQuestHud::Refresh); }

// ---- Texts

std::string QelDailyQuestHud::TruncateLabel(std::string_view text, size_t maxChars) {
  std::string_view rest = text;
  // Takes one character less than allowed, to keep room for the ellipsis. If a single further
  // character uses up the text, it fits whole: with a limit of 4, "abcd" stays and "abcde" becomes
  // "abc…".
  for (size_t kept = 1; kept < maxChars && !rest.empty(); ++kept) TakeChar(rest);
  const std::string_view start = text.substr(0, text.size() - rest.size());
  if (!rest.empty()) TakeChar(rest);
  return rest.empty() ? std::string(text) : fmt::format("{}…", start);
}

// Servers send seconds or milliseconds; no quest lasts longer than four days.
std::string QelDailyQuestHud::FormatQuestTime(const QelQuestAutoEntry& entry) {
  constexpr uint32_t kFourDays = 345600;
  // The remaining time counts if there is one, otherwise the quest's whole time. A value of
  // 7200000 is above the limit and is read as 7200 seconds; 7200 is taken as it is.
  const uint32_t time = entry.RemainingTime != 0 ? entry.RemainingTime : entry.QuestTime;
  return HoursMinutesSeconds(time > kFourDays ? time / 1000 : time);
}

// Counts the quests of each zone for the filter's entries and sorts them by label without regard
// to case. Quests of zone 0 get no entry and can be seen only without a filter.
std::vector<QelDailyQuestHud::ZonePick> QelDailyQuestHud::CollectQuestZones() {
  std::map<uint8_t, int> counts;
  for (const QelQuestAutoEntry& entry : QelQuestState::Current().AutoQuestList)
    if (entry.ZoneId != 0) ++counts[entry.ZoneId];
  std::vector<ZonePick> zones;
  for (const auto& [zoneId, count] : counts) zones.push_back({zoneId, fmt::format("{} ({})", ZoneName(zoneId), count)});
  std::ranges::sort(zones, [](const ZonePick& a, const ZonePick& b) { return CompareFold(a.Label, b.Label) < 0; });
  return zones;
}

// ---- The window

void QelDailyQuestHud::Build(Panel window) {
  QelUiFonts::EnsureScope(&window.node(), 12, 18);  // a heading is too narrow for the usual least size
  const Place body = Stretched(kBodyLeft, kBodyTop, kBodyRight, FooterBand);
  _rows = window.AddList("Viewport", body, 1, 0, {.color = kBlack.WithAlpha(0.22f)});
  _scroll = _rows.node().Above<ScrollView>();
  // One step of the wheel moves the table by one row.
  _scroll->wheel = RowHeight;
  _scroll->bar->onlyWhenNeeded = false;
  _scroll->bar->node().rect->SetPos({14, 0}).SetLength(Axis::X, 12);
  // Shares the table's place and is visible only while there are no rows.
  _note = window.AddLabel("Note", body, "", {.text = Ink, .size = 13});
  BuildHeader(window);
  window.AddLabel("Title", Pinned({0.5f, 1}, {0, -8}, 300, TitleBand - 8), "Daily Quest",
                  {.text = look::kGold, .size = 18, .style = FontStyle::Bold});
  _footer = window.AddLabel("Footer", Pinned({1, 0}, {-44, 10}, 300, 20), "",
                            {.text = FooterOrange, .size = 13, .align = Align::Right});
  window.AddButton("Close", Pinned({1, 1}, {-14, -8}, 30, 30), "", look::kClose, [this] { Close(); });
  // Hangs under the Zone heading, at 16 + 34 = 50 from the left, and is added after the table it
  // covers.
  _zoneList = window.AddList("ZoneDrop", At(kBodyLeft + kColumn[kNumber].width, kBodyTop, 220, 220), 1, 4,
                             look::Framed({0.08f, 0.06f, 0.05f}));
  // The scroll view around the entries, not the list itself, is what gets shown and hidden, so
  // that the frame goes with them.
  _zoneDrop = _zoneList.node().Above<ScrollView>()->node();
}

void QelDailyQuestHud::BuildHeader(const Panel& window) {
  // The width is relative to the window: 16 + 32 = 48 less, starting at 16. These are the table's
  // own margins, without which the headings would not stand over their columns.
  const Place place{.max = {1, 1}, .pos = {kBodyLeft, -TitleBand}, .size = {-kBodyLeft - kBodyRight, HeaderHeight}};
  const Panel header = window.AddBox("Header", place, {.color = {0.05f, 0.04f, 0.03f, 0.72f}});
  for (size_t column = 0; column < kColumns; ++column) {
    const Panel cell = AddCell(header, column);
    Text& caption = AddCellText(cell, column, kColumn[column].header, HeaderSalmon);
    if (column == kSolo) {
      caption.size = 12;
      caption.wrap = true;
    } else if (column == kZone) {
      _zoneHeader = caption;
      cell.node().Add<Button>().onClick.Add(*this, &QelDailyQuestHud::ToggleZoneDrop);
    }
  }
}

void QelDailyQuestHud::Opened() {
  _zoneDrop->SetActive(false);
  PlaceBelowStateBar();
  if (auto* game = GameClient(Gate::Connected)) game->SendQuestAutoDaily();
  // Shows the quests known so far without waiting for the answer to the request.
  Refresh();
}

void QelDailyQuestHud::Closed() {
  if (_zoneDrop) _zoneDrop->SetActive(false);
}

// On a canvas of 1280 by 720 with the bar's foot at the default, the width is 920 and the height
// 720 - 118 - 148 = 454. The height stays between 260 and 540, even if that covers part of the
// lower HUD. A canvas without a size yet gives 896 by 274.
void QelDailyQuestHud::PlaceBelowStateBar() {
  if (!hudCanvas) return;
  const Vec2 room = hudCanvas->rect->Local().size;
  const float top = MeasureTopHudInset(*hudCanvas);
  const float width = room.x > kUnmeasured ? std::min(room.x - 2 * SideInset, Width) : Width - 2 * SideInset;
  const float free = (room.y > kUnmeasured ? room.y : Height) - top - BottomHudInset;
  const Vec2 size(width, std::clamp(free, kLeastHeight, Height));
  Window().node().rect->SetPos({0, -top}).SetSize(size);
}

// ---- The table

bool QelDailyQuestHud::PassesZoneFilter(const QelQuestAutoEntry& entry) const {
  return !_zoneFilterId || *_zoneFilterId == entry.ZoneId;
}

// Rebuilds the table from the current quests; while the window is closed it does nothing, since
// Opened calls it again. Rows are numbered as shown, so a filtered table also counts from 1.
void QelDailyQuestHud::Refresh() {
  if (!IsOpen()) return;
  const auto& quests = QelQuestState::Current().AutoQuestList;
  _rows.Clear();
  int shown = 0;
  for (const QelQuestAutoEntry& entry : quests)
    if (PassesZoneFilter(entry)) AddRow(entry, ++shown);
  _footer->Set(fmt::format("{} Quest(s) found", shown));
  // Blames the filter only if there are quests it could have hidden.
  _note->Set(_zoneFilterId && !quests.empty() ? "No quests in this zone." : kNoQuests);
  _note->node().SetActive(shown == 0);
  _scroll->SetPosition(1);
}

void QelDailyQuestHud::AddRow(const QelQuestAutoEntry& entry, int number) {
  // Keeps the quest's number rather than a reference to the entry, since the list may be replaced
  // before the row is pressed.
  const auto start = [this, questNum = entry.QuestNum] { StartQuest(questNum); };
  Button& button = _rows.AddButton(fmt::format("Quest{}", number), Tall(RowHeight), "", {}, start);
  button.look.normal = number % 2 == 1 ? RowOdd : RowEven;
  button.look.highlighted = {0.22f, 0.18f, 0.12f, 0.95f};
  button.look.pressed = {0.28f, 0.22f, 0.14f};
  button.look.fade = 0;  // or a new row would flash white

  // Must stay in the order of Column. The reward has an empty text because it is drawn as an icon.
  const std::string texts[kColumns] = {std::to_string(number),
                                       ZoneName(entry.ZoneId),
                                       entry.Name,
                                       entry.PlayMode == 1 ? "☑" : "☐",
                                       fmt::format("{} ~ {}", entry.LevelMin, entry.LevelMax),
                                       Grouped(entry.ReqLoyaltyMonthly),
                                       "",
                                       FormatQuestTime(entry)};
  // Wraps the button's node as a panel, so that the cells are laid over the button by the same
  // code as in the heading.
  const Panel row(button.node(), *this);
  for (size_t column = 0; column < kColumns; ++column) {
    const Panel cell = AddCell(row, column);
    if (column != kReward) {
      Text& label = AddCellText(cell, column, TruncateLabel(texts[column], kColumn[column].letters), Ink);
      if (column == kSolo) label.size = 18;
    } else if (entry.RewardItemId != 0 && entry.RewardItemId != kRandomReward) {
      QelUiIcons::Put(cell.AddImage("Icon", Centred(28, 28)), QelItemService::Icon(entry.RewardItemId));
    }
  }
}

// The window closes even without a connection, when no request is sent.
void QelDailyQuestHud::StartQuest(uint16_t questNum) {
  if (auto* game = GameClient(Gate::Connected)) game->SendQuestAutoSelect(questNum);
  if (auto* progress = QelQuestAutoHud::Instance()) progress->ShowProgress();
  Close();
}

// ---- The filter

void QelDailyQuestHud::ToggleZoneDrop() {
  if (!_zoneDrop) return;
  const bool open = !_zoneDrop->ActiveSelf();
  _zoneDrop->SetActive(open);
  if (!open) return;
  // The entries are made anew at each opening, so their counts and the marked zone are current.
  _zoneList.Clear();
  AddZoneEntry("All Zones", std::nullopt);
  for (const ZonePick& zone : CollectQuestZones()) AddZoneEntry(zone.Label, zone.ZoneId);
}

void QelDailyQuestHud::AddZoneEntry(std::string_view label, std::optional<int> zoneId) {
  constexpr Look kSelected{.color = {0.28f, 0.2f, 0.12f, 0.95f}, .text = look::kGold, .size = 14, .align = Align::Left};
  constexpr Look kOther{.color = {0.12f, 0.1f, 0.08f, 0.85f}, .text = Ink, .size = 14, .align = Align::Left};
  // "All Zones" has no id and is gold whatever the filter; a zone is gold only while it is the
  // chosen one.
  const Look& look = !zoneId || zoneId == _zoneFilterId ? kSelected : kOther;
  _zoneList.AddButton("Entry", Tall(32), label, look, [this, zoneId] { SelectZoneFilter(zoneId); });
}

void QelDailyQuestHud::SelectZoneFilter(std::optional<int> zoneId) {
  constexpr size_t kHeaderLetters = 9;
  _zoneFilterId = zoneId;
  if (!_zoneDrop) return;
  _zoneDrop->SetActive(false);
  // The heading's cell is narrow: a name of more than 9 characters is cut to 8 and an ellipsis.
  // Without a filter the usual caption returns.
  _zoneHeader->Set(zoneId ? TruncateLabel(ZoneName(*zoneId), kHeaderLetters) + " ▼" : kColumn[kZone].header);
  Refresh();
}
