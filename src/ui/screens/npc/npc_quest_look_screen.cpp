/*
 * Fills one window with a quest that the caller hands over: its text, a row per hunt group and per
 * reward, and the buttons that fit its state. Bind must have found the window and its quest
 * component before Open can show anything. Open keeps copies of the two callbacks, and the buttons
 * wired once in WireButtons run whichever is current. Rows live in _spawned until the next Open,
 * while icon sprites are kept for as long as the screen lives.
 */
#include "ui/screens/npc/npc_quest_look_screen.h"

#include "boot/pack.h"
#include "engine/assets/template.h"
#include "engine/base/log.h"
#include "kit/amount_text.h"
#include "kit/pick.h"
#include "model/items/item_label.h"
#include "model/quests/quest_catalog.h"
#include "model/units/npc_names.h"
#include "ui/core/kit/find_element.h"
#include "ui/core/kit/optional_element.h"
#include "ui/core/kit/window_frame.h"
#include "ui/core/layout_components.h"
#include "ui/core/npc_quest_layout.h"
#include "ui/core/ui_icons.h"
#include "ui/mobile/export_window.h"
#include "ui/mobile/mobile_panel_layout.h"

namespace {

constexpr std::string_view kSlotResource = "UI/QelmExport/NpcQuestOnlyLook/art/QuestCollectItemSlot";

// The first text whose parent has the name, else the first that has it itself.
Ref<Text> FindNamedText(Node& root, std::string_view name) {
  // One walk collects both matches, so a text under a parent of that name wins even when a text
  // with the name itself came earlier.
  Ref<Text> byParent, byOwn;
  root.Each<Text>([&](Text& text) {
    if (!byParent && text.node().Parent()->Named(name)) byParent = text;
    if (!byOwn && text.node().Named(name)) byOwn = text;
  });
  return byParent ? byParent : byOwn;
}

// A hunt group may list several mobs; the first one with a known name stands for them all.
std::string GroupName(std::span<const int32_t> mobIds) {
  for (const int32_t mob : mobIds)
    if (std::string name = QelNpcName(mob); !name.empty()) return name;
  return "Hunt";
}

}  // namespace

void QelNpcQuestLookScreen::Bind(Node& canvas) {
  // Repeated calls are harmless once both are found. If the quest component was missing, a later
  // Bind tries again.
  if (_root && _panel) return;
  _root = QelQelmExportNpcQuestLook::Ensure(canvas);  // which replaces a copy that lacks the quest component
  if (!_root) return;
  _panel = _root->Below<UINpcQuest>();
  _title = FindNamedText(*_root, "Baslik");
  if (!_title) _title = FindNamedText(*_root, "Text");
  if (_panel) WireButtons();
  _root->Need<WindowFrame>().dismiss = [this] { Hide(); };
  _root->SetActive(false);
}

void QelNpcQuestLookScreen::WireButtons() {
  _root->Each<Button>([this](Button& button) {
    if (ContainsAny(button.node().Name(), {"close", "exit"}))
      OnClick(button.node(), *this, &QelNpcQuestLookScreen::Hide);
  });
  if (auto complete = _panel->CompleteQuestButton)
    OnClick(complete->node(), *this, [this] { HideAndRun(_onComplete); });
  if (auto giveUp = _panel->giveUpButton) OnClick(giveUp->node(), *this, [this] { HideAndRun(_onGiveUp); });
  // This window has no use for the button, so its handlers are dropped and it stays hidden.
  if (auto goTo = _panel->goToMissionButton) {
    goTo->onClick.Clear();
    goTo->node().SetActive(false);
  }
}

void QelNpcQuestLookScreen::Open(const Quest& quest) {
  if (!_root || !_panel) return LogError("[NpcQuestLook] Open failed — NpcQuestOnlyLook is not bound");
  // The callbacks are copied because they run after Open has returned. The kills and rewards are
  // only read during this call.
  _onComplete = quest.onComplete;
  _onGiveUp = quest.onGiveUp;
  if (_title) _title->Set(quest.title.empty() ? quest.npcName : quest.title);
  if (_panel->questDesc) _panel->questDesc->Set(quest.description);
  // The rows of the quest shown before must go first, or the new ones would be added below them.
  DestroyAll(_spawned);
  AddHuntSlots(quest);
  AddRewardSlots(quest);
  ApplyButtons(quest);
  // The fitters can only measure the content once the texts and rows are in place.
  if (auto fitter = _root->Below<ContentFitterRefresh>()) fitter->RefreshContentFitters();
  _root->SetActive(true);
  _root->SetIndex(-1);
  QelMobilePanelLayout::RaisePanel(*_root->rect);
}

void QelNpcQuestLookScreen::Hide() {
  _onComplete = _onGiveUp = nullptr;
  if (_root) _root->SetActive(false);
}

// The action is taken by value because Hide empties the member it came from. Hiding first also
// lets the action open this window anew without it being closed again.
void QelNpcQuestLookScreen::HideAndRun(std::function<void()> action) {
  Hide();
  if (action) action();
}

void QelNpcQuestLookScreen::AddHuntSlots(const Quest& quest) {
  const auto* hunt = QelQuestCatalog::TryGetMonster(quest.id);
  // A quest without a hunt in the catalog adds no rows, and a group that wants 0 is skipped. With
  // 3 kills of 20 the row reads "3/20"; without a kill record it reads "0/20".
  for (size_t group = 0; hunt && group < hunt->iMonsterCount.size(); ++group)
    if (const int32_t wanted = hunt->iMonsterCount[group])
      SpawnSlot(_panel->collectArea, _panel->Monster, GroupName(hunt->iMonsterID[group]),
                fmt::format("{}/{}", Grouped(quest.kills ? (*quest.kills)[group] : 0), Grouped(wanted)));
}

void QelNpcQuestLookScreen::AddRewardSlots(const Quest& quest) {
  for (const QelQuestGiveItem& reward : quest.rewards) {
    if (reward.ItemId == 0) continue;
    const ItemLabel item(reward.ItemId);
    // An item without an icon id of its own is looked up by its item id. A count of 5 shows "x5",
    // a count of 1 shows nothing.
    SpawnSlot(_panel->rewardArea, SpriteForItem(item.iconId ? item.iconId : reward.ItemId), item.name,
              reward.Count > 1 ? "x" + Grouped(reward.Count) : "");
  }
}

void QelNpcQuestLookScreen::SpawnSlot(Ref<Node> area, std::shared_ptr<Sprite> icon, std::string_view name,
                                      std::string_view amount) {
  if (!area) return;
  Ref<Node> row;
  // The slot inside the window is the preferred model; the packed template serves only when the
  // window has none.
  if (_panel->ItemSlot)
    row = Copy(_panel->ItemSlot->node(), area.get());
  else if (const auto model = QelPack::Load<Template>(kSlotResource))
    row = model->Make(area.get());
  if (!row) return;
  _spawned.push_back(row);
  row->SetActive(true);
  if (auto slot = row->Get<QuestCollectItemSlot>()) slot->Bind(std::move(icon), name, amount);
}

std::shared_ptr<Sprite> QelNpcQuestLookScreen::SpriteForItem(uint32_t iconId) {
  // The lookup adds an empty entry for a new id. If no icon is found it stays empty, and the next
  // call tries again.
  std::shared_ptr<Sprite>& sprite = _iconSprites[iconId];
  if (!sprite)
    if (auto texture = QelUiIcons::GetItemIcon(iconId)) sprite = Sprite::Make(texture);
  return sprite;
}

void QelNpcQuestLookScreen::ApplyButtons(const Quest& quest) {
  // An offered or finished quest shows only the first button, as "Accept" or "Complete"; an offer
  // wins if both are set. A quest under way shows only "Give Up", and only if the caller gave a
  // callback for it.
  const bool goesOn = quest.offer || quest.ready;
  if (auto complete = _panel->CompleteQuestButton) {
    complete->node().SetActive(goesOn);
    if (auto caption = complete->node().Below<Text>()) caption->Set(quest.offer ? "Accept" : "Complete");
  }
  if (_panel->giveUpButton) _panel->giveUpButton->node().SetActive(quest.onGiveUp && !goesOn);
  if (_panel->giveUpButtonText) _panel->giveUpButtonText->Set("Give Up");
}
