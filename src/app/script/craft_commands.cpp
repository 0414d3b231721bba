// Script commands that take a window or an element away, so that the crafts fall back to their plainer windows.
#include "engine/script/script.h"
#include "ui/core/root/game_ui.h"
#include "ui/screens/craft/piece_exchange_hud.h"
#include "ui/screens/craft/upgrade_select_screen.h"
#include "ui/screens/npc/npc_dialogue_screen.h"

namespace {

void Remove(Script& script, ScriptWords words) {
  const std::string& name = words[0].text;
  QelGameUi& ui = QelGameUi::Ensure();
  if (name == "npc-dialogue")
    Destroy(QelNpcDialogueScreen::Ensure());
  else if (name == "piece-exchange")
    Destroy(QelPieceExchangeHud::Ensure());
  else if (const auto element = ui.Index().Element(name))
    Destroy(*element);
  script.Frame();
  QelUpgradeSelectScreen::Ensure().Bind(ui.Index());
}

const ScriptCommand kCommands[] = {{"without", "npc-dialogue|piece-exchange|ELEMENT", Remove}};

}  // namespace
