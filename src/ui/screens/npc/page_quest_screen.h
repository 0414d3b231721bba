// QelPageQuestScreen: the journal, a page of the character's frame. Each open quest is a row that unfolds on a tap.
//
//   if (auto* journal = QelPageQuestScreen::Instance()) journal->Show();
#pragma once
#include "kit/singleton.h"
#include "ui/core/kit/layout_screen.h"
#include "ui/core/kit/panel.h"

class QelPageQuestScreen : public Component, public Singleton<QelPageQuestScreen> {
 public:
  void Bind(const QelUifBuilder::BuildResult& hud);
  void Show();
  void Hide();
  bool IsVisible() const { return _page.IsVisible(); }
  void Refresh();

 private:
  struct Entry {
    uint16_t QuestId = 0;
    uint8_t State = 0;
  };

  void EnsurePanel(Node& group);
  void RebuildAccordion();
  void AddHeader(const Panel& row, Entry entry);
  void AddDetail(const Panel& row, Entry entry);
  void OnPlayerChanged();

  LayoutScreen _page;
  Ref<Node> _panel;
  Panel _content;
  std::vector<Entry> _entries;
  uint16_t _expandedId = 0;
  std::string _playerName;  // as it stands in the texts
};
