/*
 * Hides or looks for windows by set, testing the npcWindow bits of each screen in the game's table
 * against the bits asked for.
 */
#include "ui/screens/npc/npc_windows.h"

#include "ui/core/root/game_screen.h"
#include "ui/core/root/game_ui.h"

void NpcWindows::Hide(Set windows) {
  for (const GameScreen& screen : QelGameUi::Screens())
    if (screen.npcWindow & windows) screen.hide();
}

bool NpcWindows::AnyVisible(Set windows) {
  return std::ranges::any_of(QelGameUi::Screens(),
                             [=](const GameScreen& screen) { return (screen.npcWindow & windows) && screen.isOpen(); });
}
