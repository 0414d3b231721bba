#include "ui/core/root/game_ui.h"

std::vector<GameScreen>& QelGameUi::Screens() {
  static std::vector<GameScreen> screens = {};
  return screens;
}
