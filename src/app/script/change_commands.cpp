#include "engine/script/script.h"
#include "model/units/player_state.h"
#include "ui/screens/npc/local_command_screens.h"

namespace {

void OpenExportedChange(Script&, ScriptWords words) {
  auto* commands = QelLocalCommandScreens::Instance();
  if (!commands) throw ScriptError("the change windows are not there");
  if (words[0].text == "class") return commands->OpenClass();
  if (words[0].text != "nation") throw ScriptError("there is a window for the nation and one for the class");
  commands->OpenNation({}, false);
}

const ScriptCommand kCommands[] = {
    {"exported-change", "WINDOW", OpenExportedChange},
};

const ScriptValue kValues[] = {
    {"me.nation", [] { return int(QelPlayerState::Current().Nation); }},
    {"me.race", [] { return int(QelPlayerState::Current().Race); }},
    {"me.class", [] { return int(QelPlayerState::Current().ClassId); }},
    {"me.hair", [] { return int(QelPlayerState::Current().Hair); }},
};

}  // namespace
