// Script commands for the quest windows that nothing in the game opens.
#include "engine/base/log.h"
#include "engine/base/text.h"
#include "engine/script/script.h"
#include "model/units/player_state.h"
#include "ui/core/root/game_ui.h"
#include "ui/core/ui_groups.h"
#include "ui/mobile/mobile_hud_factory.h"
#include "ui/screens/npc/npc_ui_controller.h"
#include "ui/screens/npc/quest_select_msg_screen.h"
#include "ui/screens/npc/quest_talk_screen.h"
#include "ui/screens/npc/quest_tracker_hud.h"

namespace {

// Reads a list such as `12,x,7` as 12, 0, 7: a part that is no number becomes 0 instead of being
// dropped, so the ids after it keep their places.
std::vector<int32_t> Ids(std::string_view list) {
  std::vector<int32_t> ids;
  for (const std::string& id : Split(list, ",")) ids.push_back(Parse<int32_t>(id).value_or(0));
  return ids;
}

// The command names the NPC first, while Open takes the pages first, hence the swapped words.
void OpenPages(Script& script, ScriptWords words) {
  QelQuestTalkScreen::Ensure().Open(Ids(words[1].text), words[0].text);
  script.Frame();
}

void OpenMenu(Script& script, ScriptWords words) {
  const std::string npc = words[1].text;
  QelSelectMsgPacket menu;
  menu.QuestId = ToInt(words[2].Number());
  menu.HeaderTextId = ToInt(words[3].Number());
  // Each id goes to the entry at the present count, which is then raised, so the ids stay in the
  // order written. The checked `at` throws when the list is longer than the packet has room for.
  for (const int32_t id : Ids(words[4].text)) menu.ButtonTextIds.at(menu.ButtonCount++) = id;
  // Only `look` takes the way through the controller; any other word opens the message screen
  // directly.
  if (words[0].text == "look")
    QelNpcUiController::Ensure().OpenSelectMsgOnQuestLook(menu, npc);
  else
    QelQuestSelectMsgScreen::Ensure().Open(menu, npc);
  script.Frame();
}

void OpenChoices(Script& script, ScriptWords words) {
  // Captures nothing, so it stays valid after the command has returned, which happens after one
  // frame and without waiting for a choice.
  const auto tell = [](uint8_t row) { LogInfo("[Script] Chose row {}", row); };
  QelQuestSelectMsgScreen::Ensure().OpenLocal(words[0].text, words[1].text, Split(words[2].text, ","), tell, true);
  script.Frame();
}

// The sheet has a list of its own, so the frame is shown without it.
void ShowJournal(Script& script, ScriptWords) {
  QelGameUi& ui = QelGameUi::Ensure();
  ui.ShowQuestPage();
  const int nation = QelPlayerState::Current().Nation;
  // Both ids depend on the character's nation. The frame has to exist, while the page with the
  // list may be missing and is then skipped.
  ui.Index().ById[QelUiGroups::VariousFrame(nation)]->node().SetActive(true);
  if (auto page = ui.Index().ById[QelUiGroups::PageState(nation)]) page->node().SetActive(false);
  script.Frame();
}

void ShowTracker(Script& script, ScriptWords) {
  auto& tracker = QelQuestTrackerHud::Ensure();
  // Builds the widgets under the HUD's root and hands them to the tracker before Refresh, which
  // would otherwise have nothing new to fill.
  tracker.Wire(QelMobileHudFactory::BuildQuestTracker(QelGameUi::Ensure().HudRoot()));
  tracker.Refresh();
  script.Frame();
}

const ScriptCommand kCommands[] = {
    {"npc-pages", "NPC TALKS", OpenPages},
    {"npc-menu", "classic|look NPC QUEST TALK LINES", OpenMenu},
    {"npc-choices", "NPC TEXT CHOICES", OpenChoices},
    {"journal", "", ShowJournal},
    {"quest-tracker", "", ShowTracker},
};

}  // namespace
