#include "ui/screens/npc/quest_count_hud.h"

#include "model/quests/quest_state.h"
#include "ui/core/root/game_ui.h"
#include "ui/mobile/export_popup.h"

void QelQuestCountHud::Bind(Node&) {
  if (_root) return;
  _root = QelQelmUiUtil::Mount("UI/QelmExport/QuestCount/QuestCount", "QuestCount", 0.5f);
  if (!_root) return;
  _root->rect->SetAnchors({0, 1}, {0, 1}).SetPos({61, -210});  // below the bars of the character and his party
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
  const auto count = std::ranges::count_if(QelQuestState::Current().States, open);
  _root->SetActive(count > 0);
  if (_count) _count->Set(std::to_string(count));
}
