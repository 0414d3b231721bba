// QelNationSelectScreen: a new account chooses one of the two nations. The choice counts at once.
#pragma once
#include "ui/core/kit/layout_screen.h"

class QelNationSelectScreen : public Component {
 public:
  static constexpr int NationRizad = 1, NationVarevad = 2;
  std::function<void(int nation)> OnNationSelected;
  std::function<void()> OnBack;

  void Show();
  void Hide();
  void SelectNation(int nation);

 private:
  bool Bind();
  void ShowChoice(int nation);
  LayoutScreen _window;
};
