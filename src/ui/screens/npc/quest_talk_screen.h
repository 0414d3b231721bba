// QelQuestTalkScreen: what an NPC has to say, page by page, beside its portrait.
//
//   talk.Open({3101, 3102}, "Old Bram");
#pragma once
#include "kit/singleton.h"
#include "ui/core/kit/layout_screen.h"

class QelQuestTalkScreen : public Component, public Singleton<QelQuestTalkScreen> {
 public:
  void Bind(const QelUifBuilder::BuildResult& hud);
  void Open(const std::vector<int32_t>& talkIds, std::string_view npcName = "");
  void NextOrClose();
  void Hide() { _window.Hide(); }
  bool IsVisible() const { return _window.IsVisible(); }

 private:
  void ShowPage();
  void SetText(std::string_view id, std::string_view text);

  const QelUifBuilder::BuildResult* _build = nullptr;
  LayoutScreen _window;
  std::vector<std::string> _pages;
  size_t _cur = 0;
};
