/*
 * Lists up to five running quests with their progress, each in a row that can be tapped. Wire
 * finds the parts of the layout by name and hooks Refresh to the quest state. Refresh takes sorted
 * entries from BuildEntries and has Paint write them, and OnRowClicked uses the quest id that
 * Paint left in the row. Bind doesn't start any of this: it hides the layout and disables the
 * component.
 */
#include "ui/screens/npc/quest_tracker_hud.h"

#include "engine/base/text.h"
#include "model/quests/quest_catalog.h"
#include "model/quests/quest_state.h"
#include "model/quests/quest_texts.h"
#include "ui/core/kit/find_element.h"
#include "ui/core/kit/optional_element.h"
#include "ui/core/root/game_ui.h"
#include "ui/core/safe_area.h"
#include "world/quest_goto.h"

namespace {

struct RowColors {
  Color title, progress, ground;
};
constexpr RowColors kRunning{{0.95f, 0.93f, 0.88f}, {0.78f, 0.82f, 0.70f}, {0.10f, 0.09f, 0.08f, 0.82f}};
constexpr RowColors kReady{{0.55f, 0.95f, 0.55f}, {0.70f, 0.92f, 0.65f}, {0.12f, 0.22f, 0.12f, 0.85f}};
constexpr int kLongestTitle = 30;

Ref<Node> ChildOf(Ref<Node> parent, std::string_view name) {
  return parent ? QelSafeArea::Find(*parent, name) : nullptr;
}

Ref<Text> TextOfChild(Ref<Node> parent, std::string_view name) { return PartOf<Text>(ChildOf(parent, name)); }

// That of the child so named, else its own, else the first below it.
Ref<Text> CaptionOf(Ref<Node> element, std::string_view child) {
  if (auto text = TextOfChild(element, child)) return text;
  return PartBelow<Text>(element);
}

void Write(Ref<Text> label, std::string_view text, Color color) {
  // A part that the layout lacks arrives here as null and is passed over.
  if (!label) return;
  label->Set(text);
  label->color = color;
}

}  // namespace

void QelQuestTrackerHud::Bind(Node& canvas) {
  if (auto tracker = QelSafeArea::Find(canvas, RootName)) tracker->SetActive(false);
  SetEnabled(false);
}

void QelQuestTrackerHud::Wire(Node& root) {
  _root = root;
  _panel = ChildOf(root, "Panel");
  _toggleBtn = ChildOf(root, "ToggleBtn");
  _toggleLabel = CaptionOf(_toggleBtn, "Label");
  if (_toggleBtn) OnClick(*_toggleBtn, *this, &QelQuestTrackerHud::ToggleHidden);
  const Ref<Node> header = ChildOf(_panel, "Header");
  _header = CaptionOf(header ? header : ChildOf(_panel, "Title"), "Title");
  const Ref<Node> list = ChildOf(_panel, "List");
  // Cleared first, so that a row which this layout lacks doesn't keep the parts of an earlier one.
  // Refresh skips rows without Go.
  _rows = {};
  for (size_t i = 0; i < MaxRows; ++i)
    if (auto element = ChildOf(list, fmt::format("Row{}", i))) WireRow(_rows[i], *element);
  // Wire paints no quests itself: the rows stay hidden until Refresh is called or the quests
  // change.
  QelQuestState::Current().Changed.Set(*this, &QelQuestTrackerHud::Refresh);
  ApplyFold();
}

void QelQuestTrackerHud::WireRow(RowUi& row, Node& element) {
  row = {.Go = element,
         .Bg = element.Get<Image>(),
         .Title = TextOfChild(element, "Title"),
         .Progress = TextOfChild(element, "Progress")};
  // The handler holds a reference into _rows, so the array's elements must stay where they are
  // while the row can be tapped. The quest id is read at the tap, not now.
  OnClick(element, *this, [&row] { OnRowClicked(row); });
  element.SetActive(false);
}

std::vector<QelQuestTrackerHud::TrackEntry> QelQuestTrackerHud::BuildEntries() {
  const QelQuestState& quests = QelQuestState::Current();
  std::vector<TrackEntry> entries;
  for (auto [id, state] : quests.States) {
    if (state != QelQuestState::Taken && state != QelQuestState::Ready) continue;
    const auto* kills = quests.TryGetKills(id);
    // A taken quest whose objectives are met is listed as Ready. Since state is a copy, the quest
    // state itself doesn't change.
    if (QelQuestCatalog::ObjectivesComplete(id, kills)) state = QelQuestState::Ready;
    entries.push_back(
        {id, state, QelQuestTexts::ResolveTitle(id), QelQuestTexts::FormatTrackerProgress(id, state, kills)});
  }
  // False sorts before true, so Ready comes first, and within each group the lower id: Taken 4,
  // Ready 9 and Ready 2 become 2, 9, 4.
  std::ranges::sort(entries, {}, [](const TrackEntry& entry) {
    return std::pair(entry.State != QelQuestState::Ready, entry.QuestId);
  });
  // Cut after sorting, so that ready quests are the last to drop out. The header's count is
  // therefore five at most.
  entries.resize(std::min(entries.size(), MaxRows));
  return entries;
}

std::string QelQuestTrackerHud::Truncate(std::string_view text, int most) {
  // The ellipsis takes the place of one unit: with most = 30, a text of 31 becomes its first 29
  // and the ellipsis.
  return Units(text) > most ? Left(text, most - 1) + "…" : std::string(text);
}

void QelQuestTrackerHud::Refresh() {
  if (!_root) return;
  const std::vector<TrackEntry> entries = BuildEntries();
  const auto ready = std::ranges::count(entries, QelQuestState::Ready, &TrackEntry::State);
  // One ready quest among four reads "1 ready"; with none ready it reads "4".
  const std::string count = ready ? fmt::format("{} ready", ready) : std::to_string(entries.size());
  if (_header) _header->Set(entries.empty() ? "QUESTS" : "QUESTS  ·  " + count);
  _root->SetActive(true);
  if (_toggleBtn) _toggleBtn->SetActive(true);
  for (size_t i = 0; i < MaxRows; ++i)
    if (_rows[i].Go) Paint(_rows[i], i < entries.size() ? &entries[i] : nullptr);
  ApplyFold();
}

// A row stays active in a folded panel, so that it is there when that unfolds.
void QelQuestTrackerHud::Paint(RowUi& row, const TrackEntry* entry) const {
  // An id of 0 marks a row without a quest, which OnRowClicked ignores.
  row.QuestId = entry ? entry->QuestId : 0;
  row.Go->SetActive(entry);
  if (!entry) return;
  const RowColors& colors = entry->State == QelQuestState::Ready ? kReady : kRunning;
  Write(row.Title, Truncate(entry->Title, kLongestTitle), colors.title);
  Write(row.Progress, entry->Progress, colors.progress);
  if (row.Bg) row.Bg->color = colors.ground;
}

void QelQuestTrackerHud::ToggleHidden() {
  _hidden = !_hidden;
  ApplyFold();
}

void QelQuestTrackerHud::ApplyFold() {
  if (_panel) _panel->SetActive(!_hidden);
  if (_toggleLabel) _toggleLabel->Set(_hidden ? "◉" : "◎");
}

void QelQuestTrackerHud::OnRowClicked(const RowUi& row) {
  if (row.QuestId == 0) return;
  // The state is read anew here, not taken from the entry, where BuildEntries may have raised it
  // to Ready. If GoToQuest returns false, the quest tab opens instead.
  if (QelQuestGoto::Ensure().GoToQuest(row.QuestId, QelQuestState::Current().StateOf(row.QuestId))) return;
  if (auto* ui = QelGameUi::Instance()) ui->OpenCharacterQuestTab();
}
