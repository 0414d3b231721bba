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

  QelRankBoardHud();
  static void Toggle() { Ensure().ToggleOpen(); }
  void Select(Tab tab);
  void ToggleNation();

  void Created();

 private:
  void Build(Panel window) override;
  void Opened() override;
  void ShowReply(Tab tab, std::string_view lines);  // unless the player has gone on to another tab

  Ref<Text> _title, _body;
  TabStrip _tabs;
  Tab _tab = Tab::Bulletin;
  uint8_t _nation = 1;
};
