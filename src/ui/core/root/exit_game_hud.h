// QelExitGameHud: asks whether to quit, to go back to the characters or to stay.
//
//   QelExitGameHud::Toggle();
#pragma once
#include "kit/singleton.h"
#include "ui/core/kit/template_window.h"

class QelExitGameHud : public TemplateWindow, public Singleton<QelExitGameHud> {
 public:
  using Base = TemplateWindow;
  QelExitGameHud() : TemplateWindow({.name = "ExitGame", .order = 8450}) {}

  static void Toggle() { Ensure().PresentOrDismiss(); }
  static void Show() { Ensure().Present(); }
  static void Hide();
};

// The window's template carries it. It finds the buttons by their names.
class ExitGame : public Component {
 public:
  void Enabled();
  void Close();
  void GoToSelectCharacter();
  void QuitFromGame();

 private:
  void WireNamed(std::string_view name, void (ExitGame::*action)());
  bool _wired = false;
};
