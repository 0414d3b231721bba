/*
 * Turns a quest's id, state and kill counts into the colour, the status word and the rich-text
 * title of its row.
 */
#include "ui/screens/npc/quest_row.h"

#include "engine/base/text.h"
#include "engine/ui/text.h"
#include "model/quests/quest_state.h"
#include "model/quests/quest_texts.h"

Color QuestRow::Accent(uint8_t state) {
  constexpr Color kReady{0.45f, 0.92f, 0.45f}, kActive{1, 0.86f, 0.45f};
  return state == QelQuestState::Ready ? kReady : kActive;
}

// As in Accent, a state other than Ready counts as active.
std::string_view QuestRow::Status(uint8_t state) { return state == QelQuestState::Ready ? "READY" : "ACTIVE"; }

std::string QuestRow::TitleWithProgress(uint16_t questId, uint8_t state, int progressSize) {
  std::string title = EscapeTags(QelQuestTexts::ResolveTitle(questId));
  // A quest without a title still gets a name, such as Quest 120.
  if (title.empty()) title = fmt::format("Quest {}", questId);
  const std::string progress =
      QelQuestTexts::FormatTrackerProgress(questId, state, QelQuestState::Current().TryGetKills(questId));
  if (progress.empty()) return title;
  // The texts are escaped before they go in, so that only the tags written here act as markup.
  return fmt::format("{}\n<size={}><color=#B8B09A>{}</color></size>", title, progressSize,
                     EscapeTags(Replace(progress, "\n", " ")));
}
