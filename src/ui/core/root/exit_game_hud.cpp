/*
 * Wires the buttons of the quit dialog by name and carries out the choice made there.
 */
#include "ui/core/root/exit_game_hud.h"

#include "engine/platform/device.h"
#include "ui/core/kit/find_element.h"
#include "ui/core/root/cmd_actions.h"

// Uses Instance and not Ensure, so that hiding never creates the window.
void QelExitGameHud::Hide() {
  if (auto* popup = Instance()) popup->Dismiss();
}

void ExitGame::Enabled() {
  // Enabled may come again each time the window is shown; the flag keeps the buttons from being
  // wired twice.
  if (std::exchange(_wired, true)) return;
  WireNamed("Cance", &ExitGame::Close);  // some layouts spell it so
  WireNamed("Cancel", &ExitGame::Close);
  WireNamed("ExitToCharSelect", &ExitGame::GoToSelectCharacter);
  WireNamed("ExitFrom", &ExitGame::QuitFromGame);
}

void ExitGame::WireNamed(std::string_view name, void (ExitGame::*action)()) {
  if (auto button = node().Find(name)) OnClick(*button, *this, action);
}

void ExitGame::Close() {
  node().SetActive(false);
  QelExitGameHud::Hide();
}

void ExitGame::GoToSelectCharacter() {
  node().SetActive(false);
  QelCmdActions::ExitToCharacterSelect();
}

void ExitGame::QuitFromGame() { Device::Quit(); }
