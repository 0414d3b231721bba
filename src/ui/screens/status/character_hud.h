// QelCharacterHud: the character book in the upper left corner, with the character, its clan, friends and titles. It
// opens on the tab on which it was closed.
//
//   auto& book = QelCharacterHud::Ensure();
//   if (book.IsOpen()) book.Hide(); else book.Show();
#pragma once
#include "kit/pending.h"
#include "kit/singleton.h"
#include "kit/timing.h"
#include "ui/core/kit/code_window.h"

class QelCharacterHud : public CodeWindow, public Singleton<QelCharacterHud> {
 public:
  using Base = CodeWindow;
  enum class Tab { Character, Clan, Friends, Title };

  QelCharacterHud();
  ~QelCharacterHud() override;

  void Show() { Open(); }
  void Hide() { Close(); }
  void ShowClanList();  // the Clan tab as a plain list

  void Update();

 private:
  struct Pages;

  void Build(Panel window) override;
  void BuildTabs(const Panel& window);
  void BuildConfirm(const Panel& window);
  void Opened() override;
  void Closed() override;

  void SelectTab(Tab);
  void ShowPage(const Panel& page);
  void Refresh();
  void Ask(std::string_view question, std::function<void()> yes);

  std::unique_ptr<Pages> _pages;
  std::array<Ref<Button>, 4> _tabs;
  Tab _tab = Tab::Character;
  Panel _confirm;
  Ref<Text> _question;
  Pending<> _yes;
  Every _friendReport{5};
};
