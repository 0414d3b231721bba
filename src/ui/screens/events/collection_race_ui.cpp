/*
 * Shows a collection race in an exported layout by copying a template for each hunt and each
 * reward. Bind fills the references the layout has left empty, by name. LoadCollectionRace
 * replaces the stored race and rebuilds both lists, while SyncCollectionRace and ApplyKill change
 * parts of it and rebuild the hunts alone. Update prints the countdown when its second changes.
 */
#include "ui/screens/events/collection_race_ui.h"

#include "boot/pack.h"
#include "engine/assets/fields.h"
#include "engine/assets/template.h"
#include "engine/ui/layout.h"
#include "kit/amount_text.h"
#include "ui/core/kit/optional_element.h"
#include "ui/mobile/ui_window.h"
#include "ui/screens/events/collection_race_hud.h"
#include "ui/screens/market/pazar_util.h"

using namespace QelmPazarUtil;

namespace {

// Rows belong under the element's Stack, where it has one, so that they get laid out; otherwise
// under the element itself. An unknown name gives an empty reference.
Ref<Node> FindHolder(Node& root, std::string_view name) {
  const auto element = FindNamed(root, name);
  const auto stack = element ? element->Below<Stack>() : nullptr;
  return stack ? Ref<Node>(stack->node()) : element;
}

int ValueAt(const std::vector<int>& values, size_t index, int otherwise) {
  return index < values.size() ? values[index] : otherwise;
}

// A monster's row has no item.
Node& AddRow(Template& source, Node& holder, uint32_t itemId, std::string_view name, std::string_view count) {
  Node& row = source.Make(&holder);
  row.SetActive(true);
  // A template with the slot component knows its own parts; in one without it they are found by
  // name.
  if (const auto slot = row.Get<CollectionRaceItemSlot>()) {
    slot->Set(itemId != 0 ? ItemSprite(itemId) : nullptr, name, count);
  } else {
    FillSlotVisual(row, itemId, count);
    SetTextUnder(row, "itemName", name);
  }
  return row;
}

}  // namespace

void CollectionRaceItemSlot::Fields(FieldList& f) {
  using Slot = CollectionRaceItemSlot;
  f("itemIcon", &Slot::itemIcon)("itemName", &Slot::itemName)("itemCount", &Slot::itemCount);
}

void CollectionRaceItemSlot::Set(std::shared_ptr<Sprite> icon, std::string_view name, std::string_view count) {
  if (itemIcon) {
    // Must come before the move below, which empties icon. Without a sprite the image is switched
    // off.
    itemIcon->SetEnabled(bool(icon));
    itemIcon->sprite = std::move(icon);
  }
  if (itemName) itemName->Set(name);
  if (itemCount) itemCount->Set(count);
}

void CollectionRaceUI::Fields(FieldList& f) {
  using Ui = CollectionRaceUI;
  f("Name", &Ui::Name)("Limit", &Ui::Limit)("PartyMode", &Ui::PartyMode)("TimeEnd", &Ui::TimeEnd);
  f("HuntSlotsParent", &Ui::HuntSlotsParent)("RewardSlotsParent", &Ui::RewardSlotsParent);
  f("HuntSlotsGO", &Ui::HuntSlotsGO)("RewardSlotsGO", &Ui::RewardSlotsGO);
}

void CollectionRaceUI::Created() {
  node().Need<UIWindow>();
  Bind();
}

// Fills only what is still empty, so references set by the layout win and a later call picks up
// what was not found before.
void CollectionRaceUI::Bind() {
  BindTexts();
  if (!HuntSlotsParent) HuntSlotsParent = FindHolder(node(), "Hunts");
  if (!RewardSlotsParent) RewardSlotsParent = FindHolder(node(), "Rewards");
  if (!HuntSlotsGO) HuntSlotsGO = QelPack::Load<Template>("UI/QelmExport/CollectionRace/art/UI_CR_HuntSlot");
  if (!RewardSlotsGO) RewardSlotsGO = QelPack::Load<Template>("UI/QelmExport/CollectionRace/art/UI_CR_RewardSlot");
  if (!_acilirMenu) _acilirMenu = FindNamed(node(), "AcilirMenu");
  if (!_showButton) _showButton = FindNamed(node(), "ShowButton");
  if (!_hideButton) _hideButton = FindNamed(node(), "HideButon");
  if (!_hideButton) _hideButton = FindNamed(node(), "HideButton");
  WireButton(node(), "ShowButton", [this] { SetExpanded(true); });
  // Layouts spell the button's name in two ways, and both are wired.
  for (std::string_view name : {"HideButon", "HideButton"}) WireButton(node(), name, [this] { SetExpanded(false); });
}

void CollectionRaceUI::BindTexts() {
  constexpr float kHighestLimit = 6, kLoweredLimit = 4;
  if (!Name) Name = FindNamed<Text>(node(), "Name");
  if (!Limit) Limit = FindNamed<Text>(node(), "Limit");
  if (!PartyMode) PartyMode = FindNamed<Text>(node(), "Parry");
  if (!PartyMode) PartyMode = FindNamed<Text>(node(), "PartyMode");
  if (!TimeEnd) TimeEnd = FindNamed<Text>(node(), "Time");
  // Lowers a label that sits too high. The new height of 4 is under the threshold of 6, so binding
  // again doesn't move it further.
  if (UiRect* rect = Limit ? Limit->node().rect : nullptr; rect && rect->Pos().y > kHighestLimit)
    rect->SetPos({rect->Pos().x, kLoweredLimit});
}

void CollectionRaceUI::SetExpanded(bool open) {
  if (_acilirMenu) _acilirMenu->SetActive(open);
  if (_showButton) _showButton->SetActive(!open);
  if (_hideButton) _hideButton->SetActive(open);
}

void CollectionRaceUI::LoadCollectionRace(Race race) {
  Bind();
  _race = std::move(race);
  _end.Start(std::max(_race.remainTime, 0.f));
  if (Name) Name->Set(_race.name);
  SetExpanded(true);
  RebuildRewards();
  RebuildHunts();
}

// Without a list of kills the old ones stay; an empty list does replace them, and the hunts then
// count from 0.
void CollectionRaceUI::SyncCollectionRace(std::optional<std::vector<int>> kills, float remainTime, int playerCount) {
  if (kills) _race.kills = std::move(*kills);
  _end.Start(std::max(remainTime, 0.f));
  _race.playerCount = playerCount;
  RebuildHunts();
}

void CollectionRaceUI::ApplyKill(int protoId, int myKills) {
  // A monster that isn't in the race gives an index equal to the size, which the check below turns
  // away. If one is listed twice, only its first entry is changed.
  const auto index = size_t(std::ranges::find(_race.units, protoId) - _race.units.begin());
  if (index < _race.units.size() && index < _race.kills.size()) _race.kills[index] = myKills;
  RebuildHunts();
}

void CollectionRaceUI::RebuildRewards() {
  // The old rows go first, so a layout without holder or template is left with none rather than
  // with stale ones.
  DestroyAll(_rewardSpawned);
  if (!RewardSlotsParent || !RewardSlotsGO) return;
  for (size_t i = 0; i < _race.rewardItems.size(); ++i) {
    const auto itemId = uint32_t(_race.rewardItems[i]);
    if (itemId == 0) continue;
    // A missing count means one piece, and one piece is shown without a number; 3 becomes "x3".
    const int count = ValueAt(_race.rewardCounts, i, 1);
    const std::string countText = count >= 2 ? "x" + Grouped(count) : "";
    _rewardSpawned.push_back(AddRow(*RewardSlotsGO, *RewardSlotsParent, itemId, ItemName(itemId), countText));
  }
}

void CollectionRaceUI::RebuildHunts() {
  DestroyAll(_huntSpawned);
  for (size_t i = 0; HuntSlotsParent && HuntSlotsGO && i < _race.units.size(); ++i) {
    if (_race.units[i] == 0) continue;
    const int target = ValueAt(_race.targets, i, 0);
    // Kills beyond the target are not shown: 25 of 20 reads as 20 of 20.
    const std::string progress = OutOf(std::min(ValueAt(_race.kills, i, 0), target), target);
    const std::string name = QelCollectionRaceHud::MobName(_race.units[i]);
    _huntSpawned.push_back(AddRow(*HuntSlotsGO, *HuntSlotsParent, 0, name, progress));
  }
  const std::string count = Grouped(_race.playerCount);
  // A limit below 1 means there is none, and the number of players stands alone.
  if (Limit) Limit->Set(_race.playerLimit < 1 ? count : OutOf(_race.playerCount, _race.playerLimit));
  if (PartyMode) PartyMode->Set("Solo");
}

void CollectionRaceUI::Update() {
  constexpr int64_t kHour = 3600;
  const int64_t left = _end.SecondsLeft();
  // The label is checked first: without one the second isn't marked as shown, and a label bound
  // later still gets its text.
  if (!TimeEnd || std::exchange(_shownSeconds, left) == left) return;
  TimeEnd->Set(left >= kHour ? HoursMinutesSeconds(left) : MinutesSeconds(left));
}
