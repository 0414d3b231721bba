// Script commands for the world as a whole: leaving it, its map, quest travel, and what the player is told.
#include "engine/base/text.h"
#include "engine/script/script.h"
#include "model/chat/msg_bus.h"
#include "ui/core/root/cmd_actions.h"
#include "world/quest_goto.h"
#include "world/world_bootstrap.h"

namespace {

// The messages for the player since the last "forget", each on a line.
class Told {
 public:
  void Restart() {
    _lines.clear();
    _listener = QelMsgBus::OnMsgOutput.Listen([this](const QelMsgBus::Line& line) { _lines += line.Text + "\n"; });
  }
  const std::string& Lines() const { return _lines; }

 private:
  std::string _lines;
  Token _listener;
};
Told told;

void Leave(Script& script, ScriptWords) {
  QelCmdActions::ExitToCharacterSelect();
  script.Run("see btn_start");
  script.Run("no \"Loading...\"");
  script.Run("loaded");
}

void TravelForQuest(Script& script, ScriptWords words) {
  QelQuestGoto::Ensure().GoToQuest(uint16_t(ToInt(words[0].Number())), uint8_t(ToInt(words[1].Number())));
  script.Frame();
}

const ScriptCommand kCommands[] = {
    {"leave", "", Leave},
    {"quest", "ID STATE", TravelForQuest},
    {"forget", "", [](Script&, ScriptWords) { told.Restart(); }},
};

const ScriptValue kValues[] = {
    {"map", [] { return QelWorldBootstrap::Ensure().CurrentMapId(); }},
    {"travelling", [] { return QelQuestGoto::Ensure().Travelling(); }},
    {"told", [] { return told.Lines(); }},
};

}  // namespace
