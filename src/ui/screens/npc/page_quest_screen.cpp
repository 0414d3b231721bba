/*
 * Draws the journal as a column of rows for the quests that are taken or ready, with the details
 * unfolded under the one whose id is in _expandedId. Refresh copies those quests from the shared
 * quest state into _entries and rebuilds the rows, and it runs on Show, on quest changes and on a
 * new player name. A tap on a header only changes _expandedId and rebuilds from the same entries.
 * Refresh does nothing while the page is hidden, so Show makes the page visible first.
 */
#include "ui/screens/npc/page_quest_screen.h"

#include "boot/ui_fonts.h"
#include "model/quests/quest_catalog.h"
#include "model/quests/quest_state.h"
#include "model/quests/quest_texts.h"
#include "model/units/player_state.h"
#include "ui/core/ui_groups.h"
#include "ui/screens/npc/quest_row.h"
#include "world/quest_goto.h"

namespace {

constexpr float kHeaderHeight = 42, kDetailPad = 8;
constexpr Color kHighlight{0.95f, 0.88f, 0.55f};
constexpr Color kOpenRow{0.18f, 0.15f, 0.11f, 0.95f}, kClosedRow{0.12f, 0.11f, 0.09f, 0.88f};
constexpr Color kOpenHeader{0.32f, 0.26f, 0.16f}, kClosedHeader{0.22f, 0.19f, 0.14f};
constexpr Look kTitle{.text = {0.96f, 0.93f, 0.82f}, .size = 12, .align = Align::Left};
constexpr Look kGo = look::Framed({0.36f, 0.28f, 0.12f}, {.text = {1, 0.9f, 0.5f}, .size = 13});
constexpr Look kGoToNpc = look::Framed({0.28f, 0.22f, 0.12f}, {.text = kHighlight, .size = 12});
constexpr Look kHeading{.text = {0.92f, 0.78f, 0.42f}, .size = 11, .align = Align::UpperLeft};
constexpr Look kEmpty{.text = {0.75f, 0.72f, 0.65f}, .size = 14, .align = Align::UpperLeft};

// The layouts bring a table with pages, in whose place the journal stands.
void HideClassicChrome(Node& group) {
  for (const std::string_view id :
       {"list_quest", "list_state", "list_time", "btn_page_up", "btn_page_down", "text_page"})
    EachElement(group, id, [](Node& element) { element.SetActive(false); });
  // These captions are found by their words, without regard to case or surrounding blanks. Labels
  // inside a scroll view are spared, whatever they say.
  group.Each<Text>([](Text& label) {
    const std::string words = Trim(label.Get());
    const bool caption = EqualFold(words, "Quest") || EqualFold(words, "Status") || EqualFold(words, "Time") ||
                         BeginsFold(words, "Remaining");
    if (caption && !label.node().Above<ScrollView>()) label.node().SetActive(false);
  });
}

// Its children stand one below the other, each as high as it wants to be.
const Panel& AsColumn(const Panel& panel, float spacing, Insets padding = {}) {
  auto& stack = panel.node().Need<Stack>();
  stack.spacing = spacing;
  stack.padding = padding;
  stack.controlWidth = stack.controlHeight = stack.expandWidth = true;
  // Returns its own argument, which may be a temporary, so callers must copy the result within the
  // same statement, as they all do here.
  return panel;
}

// Minimum and preferred height are set alike, so the column gives the element this height whatever
// its content would ask for.
void FixHeight(Node& element, float height) {
  auto& item = element.Need<LayoutItem>();
  item.minimum.y = item.preferred.y = height;
}

void AddSection(const Panel& detail, std::string_view name, std::string_view heading, std::string_view body,
                Color color) {
  // The heading has a fixed height, while the body is left to grow with its text and is not cut
  // off.
  const Panel section = AsColumn(detail.AddGroup(fmt::format("Sec_{}", name), {}), 2);
  FixHeight(section.AddLabel("Label", {}, heading, kHeading).node(), 16);
  section.AddParagraph("Label", {}, body, {.text = color, .size = 11, .align = Align::UpperLeft}).cut = false;
}

std::string Or(std::string text, std::string_view otherwise) { return text.empty() ? std::string(otherwise) : text; }

// Values of 0 are left out. A quest of level 10 in zone 21 without an NPC gives "ID 5  ·  Lv 10  ·
// Zone 21" and then its status; one that the catalog lacks gives only the id and the status.
std::string BuildMeta(uint16_t questId, uint8_t state) {
  std::string line = fmt::format("ID {}", questId);
  const auto add = [&](std::string_view name, int value) {
    if (value != 0) line += fmt::format("  ·  {} {}", name, value);
  };
  if (const auto* title = QelQuestCatalog::TryGetTitle(questId)) {
    add("Lv", title->bMinLevel);
    add("NPC", title->iNpcID);
    add("Zone", title->bZoneID);
  }
  return fmt::format("{}  ·  {}", line, QuestRow::Status(state));
}

}  // namespace

void QelPageQuestScreen::Bind(const QelUifBuilder::BuildResult& hud) {
  _page.Bind(hud, QelUiGroups::PageQuest.Ka, QelUiGroups::PageQuest.El);
  _page.Each(HideClassicChrome);
  Hide();
  QelQuestState::Current().Changed.Set(*this, &QelPageQuestScreen::Refresh);
  QelPlayerState::Current().Changed.Set(*this, &QelPageQuestScreen::OnPlayerChanged);
}

void QelPageQuestScreen::Show() {
  _page.Show(QelPlayerState::Current().Nation);
  Refresh();
}

// The rows are thrown away and made again by the next Show. _expandedId is kept, so the same quest
// is unfolded then. Before the first Refresh there is no content to clear, which is the case when
// Bind calls this.
void QelPageQuestScreen::Hide() {
  _page.Hide();
  if (_content) _content.Clear();
}

// Only the name matters here. Rebuilding for every point of health would take the rows from under the finger.
void QelPageQuestScreen::OnPlayerChanged() {
  if (_playerName != QelPlayerState::Current().Name) Refresh();
}

void QelPageQuestScreen::Refresh() {
  if (!IsVisible()) return;
  EnsurePanel(*_page.Root());
  _playerName = QelPlayerState::Current().Name;
  // A quest that is finished drops out here. If it was the unfolded one, its id stays in
  // _expandedId and simply matches no row.
  _entries.clear();
  for (const QelQuestListEntry& quest : QelQuestState::Current().States)
    if (quest.State == QelQuestState::Taken || quest.State == QelQuestState::Ready)
      _entries.push_back({quest.QuestId, quest.State});
  RebuildAccordion();
}

void QelPageQuestScreen::EnsurePanel(Node& group) {
  // The page's root can be another group after a change of nation, as Show picks the layout by it.
  // The panel is kept while it hangs under the present root, otherwise it is destroyed and built
  // there.
  if (_panel && _panel->Parent() == &group) return;
  if (_panel) Destroy(*_panel);
  const Place place{.min = {0.04f, 0.08f}, .max = {0.96f, 0.78f}};
  const Panel panel = Panel(group, *this).AddBox("QuestAccordion", place, {.color = {0.08f, 0.07f, 0.06f, 0.72f}});
  _panel = panel.node();
  _content = AsColumn(panel.AddList("Scroll", Stretched()), 4);
  // AddList hands back the content, so the scroll view has to be looked for above it.
  _content.node().Above<ScrollView>()->wheel = 28;
}

void QelPageQuestScreen::RebuildAccordion() {
  _content.Clear();
  if (_entries.empty()) FixHeight(_content.AddParagraph("Label", {}, "No quests yet.", kEmpty).node(), 40);
  for (const Entry entry : _entries) {
    const bool open = entry.QuestId == _expandedId;
    const Panel row = AsColumn(
        _content.AddBox(fmt::format("Quest_{}", entry.QuestId), {}, {.color = open ? kOpenRow : kClosedRow}), 0);
    AddHeader(row, entry);
    if (open) AddDetail(row, entry);
  }
  // The layout is worked out at once, so that the scroll position set next applies to the new
  // heights. This also happens after a tap on a header, so unfolding a row resets the position
  // too.
  ui::Rebuild(*_content.node().rect);
  if (!_entries.empty()) _content.node().Above<ScrollView>()->SetPosition(1);
}

void QelPageQuestScreen::AddHeader(const Panel& row, Entry entry) {
  const bool open = entry.QuestId == _expandedId;
  const Color accent = QuestRow::Accent(entry.State);
  // The callback keeps whether this row was open when it was built. With quest 12 unfolded, a tap
  // on 15 sets 15 and so folds 12; a second tap on 15 sets 0, which unfolds none.
  Button& toggle = row.AddButton("Header", {}, "", {.color = open ? kOpenHeader : kClosedHeader}, [=, this] {
    _expandedId = open ? 0 : entry.QuestId;
    RebuildAccordion();
  });
  FixHeight(toggle.node(), kHeaderHeight);
  // The parts are children of the button and not of the row, so the column does not stack them and
  // they are placed by hand. The chip takes 10 to 62 from the left, and the title starts at 68.
  // From the right, the mark takes 6 to 28 and GO takes 30 to 78, so the title ends at 84. A
  // change to one width needs the others checked.
  const Panel header(toggle.node(), *this);
  header.AddBox("Accent", {.min = {0, 0}, .max = {0, 1}, .size = {4, 0}}, {.color = accent});
  const Panel chip = header.AddBox("Chip", Pinned({0, 0.5f}, {10, 0}, 52, 20), {.color = accent.WithAlpha(0.25f)});
  QelUiFonts::EnsureScope(&chip.node(), 10, 11);
  chip.AddLabel("Text", Stretched(), QuestRow::Status(entry.State), {.text = accent, .size = 10});
  const std::string title = QuestRow::TitleWithProgress(entry.QuestId, entry.State, 9);
  header.AddParagraph("Title", Stretched(68, 2, 84, 2), title, kTitle).rich = true;
  // The entry is captured by value, since _entries is cleared on each Refresh.
  header.AddButton("Go", Pinned({1, 0.5f}, {-30, 0}, 48, 28), "GO", kGo,
                   [entry] { QelQuestGoto::Ensure().GoToQuest(entry.QuestId, entry.State); });
  header.AddLabel("Chev", Pinned({1, 0.5f}, {-6, 0}, 22, 22), open ? "▾" : "▸", {.text = {0.9f, 0.82f, 0.55f}});
}

void QelPageQuestScreen::AddDetail(const Panel& row, Entry entry) {
  const uint16_t id = entry.QuestId;
  const bool ready = entry.State == QelQuestState::Ready;
  // This may be empty, and each use has its own substitute: "the quest NPC" within sentences,
  // "quest NPC" on the button.
  const std::string npc = QelQuestTexts::ResolveQuestNpcName(id);
  const std::string whom = Or(npc, "the quest NPC");
  // Objectives are preferred even when the quest is ready. The sentence about returning, or the
  // one about following instructions, appears only when there are none to list.
  const std::string progress =
      Or(QelQuestTexts::FormatObjectives(id, QelQuestState::Current().TryGetKills(id)),
         ready ? fmt::format("Objectives complete — return to {}.", whom) : "Follow the quest NPC instructions.");
  const std::string reward = ready ? fmt::format("Talk to {} to claim rewards.", whom)
                                   : "Rewards are granted by the quest NPC on turn-in (gold / items / EXP).";

  const Panel detail = AsColumn(row.AddBox("Detail", {}, {.color = {0.1f, 0.09f, 0.08f, 0.95f}}), 6,
                                {.left = 10, .bottom = 10, .right = 10, .top = kDetailPad});
  AddSection(detail, "Details", "DETAILS", Or(QelQuestTexts::ResolveDescription(id), "No description available."),
             {0.82f, 0.8f, 0.74f});
  AddSection(detail, "Progress", "PROGRESS", progress, kHighlight);
  AddSection(detail, "Info", "INFO", BuildMeta(id, entry.State), {0.7f, 0.78f, 0.88f});
  AddSection(detail, "Reward", "REWARD", reward, {0.75f, 0.9f, 0.7f});
  Button& go = detail.AddButton("GotoNpc", {}, "Go to " + Or(npc, "quest NPC"), kGoToNpc,
                                [entry] { QelQuestGoto::Ensure().GoToQuest(entry.QuestId, entry.State); });
  FixHeight(go.node(), 28);
}
