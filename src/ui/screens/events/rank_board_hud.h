// QelRankBoardHud: the server's boards of the best killers, clans and players. "/rank" in the chat opens it.
//
//   QelRankBoardHud::Toggle();
#pragma once
#include "kit/singleton.h"
#include "ui/core/kit/code_window.h"
#include "ui/core/kit/tab_strip.h"

class QelRankBoardHud : public CodeWindow, public Singleton<QelRankBoardHud> {
 public:
  using Base = CodeWindow;
  enum class Tab : uint8_t { Bulletin, Clan, ClanRace, User };
  using Line = std::vector<std::string>;  // who it is, and then the figures

  QelRankBoardHud();
  static void Toggle() { Ensure().ToggleOpen(); }
  void Select(Tab tab);
  void ToggleNation();

  void Created();

 private:
  static constexpr const char* kEmpty = "(empty)";

  void Build(Panel window) override;
  void Opened() override;
  // Unless the player has gone on to another tab. Without any lines the text stands there.
  void ShowReply(Tab tab, const std::vector<Line>& lines, const std::string& otherwise = kEmpty);

  Ref<Text> _title;
  Panel _body;
  TabStrip _tabs;
  Tab _tab = Tab::Bulletin;
  uint8_t _nation = 1;
};
