/*
 * Fills a panel from an exported layout with the ranking rows of two sides. Apply takes the data:
 * it has PreparePanel look up whatever holders the layout left unset, then FillHolder matches the
 * slots to the rows and PaintSlot writes into them by child name. Parts that the layout lacks are
 * skipped, so an incomplete one shows less instead of failing.
 */
#include "ui/screens/events/live_ranking.h"

#include "engine/base/text.h"
#include "kit/amount_text.h"
#include "model/units/player_state.h"
#include "ui/core/kit/find_element.h"
#include "ui/screens/events/rankings_hud.h"

namespace {

constexpr std::string_view kSlotName = "LiveRankingSlot", RankChild = "Sıra";
constexpr uint8_t kKillsAndDeaths = 3;  // the type of list

// The check for an empty name keeps a blank row from matching while the player's own name is still
// empty.
bool IsOwn(const QelRankRow& row) { return !row.Name.empty() && EqualFold(row.Name, QelPlayerState::Current().Name); }

// For "Orc" this tries a Content below Orc first, then a single element called OrcContent.
Ref<Node> FindHolder(const Node& panel, const std::string& side) {
  const auto group = panel.Find(side, Case::Ignore);
  const auto holder = group ? group->Find("Content", Case::Ignore) : nullptr;
  return holder ? holder : panel.Find(side + "Content", Case::Ignore);
}

void Write(const Node& slot, std::string_view name, std::string_view text) {
  const auto element = slot.Find(name, Case::Ignore);
  const auto label = element ? element->Get<Text>() : nullptr;
  if (!label) return;
  label->smallest = 16;  // the panel is drawn at half its size
  label->Set(text);
}

// The columns change their meaning with the type. In a list of kills, a row with 12 kills and 3
// deaths puts 3 under Level, 12 under NP and nothing under Class. In other lists Class holds the
// clan and Level is blank, except on the player's own row, which is completed from local state.
void PaintSlot(const Node& slot, const QelRankRow& row, size_t rank, uint8_t type) {
  const QelPlayerState& me = QelPlayerState::Current();
  const bool kills = type == kKillsAndDeaths;
  std::string level = kills ? Grouped(row.Deaths) : "";
  std::string job = kills ? "" : row.ClanName;
  if (!kills && IsOwn(row)) {
    if (me.Level != 0) level = std::to_string(me.Level);
    if (const std::string label = me.ClassLabel(); !label.empty()) job = label;
  }
  Write(slot, RankChild, std::to_string(rank));
  Write(slot, "Name", row.Name);
  Write(slot, "Level", level);
  Write(slot, "Class", job);
  Write(slot, "NP", Grouped(kills ? row.Kills : row.Score));
}

// More slots are copies of the first.
void FillHolder(const Ref<Node>& holder, const std::vector<QelRankRow>& rows, uint8_t type) {
  if (!holder) return;
  std::vector<Node*> slots;
  for (Node* child : holder->Children())
    if (child->Name().starts_with(kSlotName)) slots.push_back(child);
  // One slot and three rows give copies ending in (1) and (2). Their names keep the prefix, so the
  // next call finds and reuses them. Without a first slot there is nothing to copy.
  while (!slots.empty() && slots.size() < rows.size()) {
    Node& slot = Copy(*slots.front(), holder.get());
    slot.SetName(fmt::format("{} ({})", kSlotName, slots.size()));
    slots.push_back(&slot);
  }
  for (size_t i = 0; i < slots.size(); ++i) {
    slots[i]->SetActive(i < rows.size());
    if (i < rows.size()) PaintSlot(*slots[i], rows[i], i + 1, type);
  }
}

// A namesake on the other side would pass for the player.
std::vector<QelRankRow> WithoutNamesake(std::vector<QelRankRow> rows, uint8_t otherNation) {
  if (QelPlayerState::Current().Nation == otherNation) std::erase_if(rows, IsOwn);
  return rows;
}

}  // namespace

void LiveRanking::Fields(FieldList& f) {
  f("ElvenContent", &LiveRanking::ElvenContent)("OrcContent", &LiveRanking::OrcContent);
  f("loading", &LiveRanking::loading)("classIcons", &LiveRanking::classIcons);
  f.Call<&LiveRanking::ShowRanking>("ShowRanking");
}

void LiveRanking::PreparePanel() {
  if (node().rect) node().rect->SetScale({0.5f, 0.6f});
  // The scale is set on each call, but the click handler must be added only once.
  if (std::exchange(_prepared, true)) return;
  OnClick(node(), *this, [] { QelRankingsHud::Hide(); });
  if (!ElvenContent) ElvenContent = FindHolder(node(), "Elven");
  if (!OrcContent) OrcContent = FindHolder(node(), "Orc");
  if (!loading) loading = node().Find("loading", Case::Ignore);
  SetLoading(true);
}

void LiveRanking::SetLoading(bool on) {
  if (loading) loading->SetActive(on);
}

void LiveRanking::Apply(const QelRankList* list) {
  PreparePanel();
  SetLoading(false);
  if (!list) return;
  const bool oneSide = list->RankType == kKillsAndDeaths;
  FillHolder(OrcContent, oneSide ? std::vector<QelRankRow>() : WithoutNamesake(list->Rizad, 2), list->RankType);
  FillHolder(ElvenContent, oneSide ? list->Varevad : WithoutNamesake(list->Varevad, 1), list->RankType);
}
