/*
 * Compares the kill counts of the taken quests with the last ones it saw, and shows a banner when
 * one has grown. Bind fills _lastKills, a change of the quest state runs OnQuestChanged against
 * it, ShowProgress starts the countdown, and Update hides the banner when that has run out.
 */
#include "ui/screens/npc/quest_notice_hud.h"

#include "engine/base/text.h"
#include "model/quests/quest_state.h"
#include "model/quests/quest_texts.h"
#include "ui/core/kit/window_frame.h"
#include "ui/mobile/export_popup.h"

void QelQuestNoticeHud::Bind(Node&) {
  if (_root) return;
  _root = QelQelmUiUtil::Mount("UI/QelmExport/QuestNotice/QuestNotice", "QuestNotice", 0.75f);
  if (!_root) return;
  const Vec2 top(0.5f, 1);
  _root->rect->PinTo(top).SetPos({0, -60});
  _root->Need<HudPart>();
  if (auto label = _root->Find("Text")) _text = label->Get<Text>();
  if (_text) _text->size = 12;

  QelQuestState& quests = QelQuestState::Current();
  quests.Changed.Set(*this, &QelQuestNoticeHud::OnQuestChanged);
  // Counts known at this point are the baseline, so binding in the middle of a quest brings up no
  // banner.
  _lastKills.clear();
  for (const QelQuestListEntry& quest : quests.States)
    if (const auto* kills = quests.TryGetKills(quest.QuestId)) _lastKills[quest.QuestId] = *kills;
}

// The first counts that are heard of a quest are no news.
void QelQuestNoticeHud::OnQuestChanged() {
  const QelQuestState& quests = QelQuestState::Current();
  for (const QelQuestListEntry& quest : quests.States) {
    const auto* kills = quest.State == QelQuestState::Taken ? quests.TryGetKills(quest.QuestId) : nullptr;
    if (!kills) continue;
    // For a new quest this stores the current counts, which then compare as equal; an older entry
    // is left as it was.
    auto& last = _lastKills.try_emplace(quest.QuestId, *kills).first->second;
    // True if some count is above its last: {3, 0} after {2, 0} is an advance, while {0, 0} after
    // {2, 0} is not, so a reset stays silent.
    const bool advanced = !std::ranges::equal(*kills, last, std::less_equal());
    last = *kills;
    if (advanced) ShowProgress(quest.QuestId, *kills);
  }
}

void QelQuestNoticeHud::ShowProgress(uint16_t questId, const QelQuestPacket::Kills& kills) {
  const std::string objectives = QelQuestTexts::FormatObjectives(questId, &kills);
  if (!_root || objectives.empty()) return;
  if (_text) _text->Set(Replace(Replace(objectives, "\n", " "), "Hunt ", ""));
  _shown.Start(ShowSeconds);
  _root->SetActive(true);
  _root->SetIndex(-1);
}

void QelQuestNoticeHud::Update() {
  if (_root && _root->ActiveSelf() && !_shown.Running()) _root->SetActive(false);
}
