/*
 * Mounts a small button once and keeps its caption equal to the number of quests in state Taken or
 * Ready. Bind hooks Refresh to the quest state's Changed event and then calls it directly, so the
 * button is right before the first change arrives.
 */
#include "ui/screens/npc/quest_count_hud.h"

#include "model/quests/quest_state.h"
#include "ui/core/kit/window_frame.h"
#include "ui/core/root/game_ui.h"
#include "ui/mobile/export_popup.h"
#include "ui/mobile/hud_panel_drag.h"

void QelQuestCountHud::Bind(Node&) {
  constexpr Vec2 kBelowShortcuts{312, -50};  // beside the state bar, above the party
  if (_root) return;
  _root = QelQelmUiUtil::Mount("UI/QelmExport/QuestCount/QuestCount", "QuestCount", 0.34f);
  if (!_root) return;
  _root->rect->PinTo({0, 1}).SetPos(kBelowShortcuts);
  _root->Need<HudPart>();
  QelHudPanelDrag::Register(*_root->rect);  // private chats keep clear of it
  QelQelmUiUtil::SetActiveChild(*_root, "Button (Legacy)", true);
  QelQelmUiUtil::WireButton(*_root, "Button (Legacy)", [] {
    if (auto* ui = QelGameUi::Instance()) ui->OpenCharacterQuestTab();
  });
  if (auto label = _root->Find("Text (Legacy)")) _count = label->Get<Text>();
  QelQuestState::Current().Changed.Set(*this, &QelQuestCountHud::Refresh);
  Refresh();
}

void QelQuestCountHud::Refresh() {
  if (!_root) return;
  const auto open = [](const QelQuestListEntry& quest) {
    return quest.State == QelQuestState::Taken || quest.State == QelQuestState::Ready;
  };
  // Two Taken quests, one Ready and one in another state give 3; at 0 the whole button is hidden.
  const auto count = std::ranges::count_if(QelQuestState::Current().States, open);
  _root->SetActive(count > 0);
  if (_count) _count->Set(std::to_string(count));
}
