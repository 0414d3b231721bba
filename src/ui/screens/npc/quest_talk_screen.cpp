/*
 * Resolves talk ids to pages and shows them one at a time. Open collects the pages and shows the
 * first; a tap on one of the forward buttons goes to the next or, after the last, closes the
 * window.
 */
#include "ui/screens/npc/quest_talk_screen.h"

#include "engine/base/log.h"
#include "engine/ui/text.h"
#include "ui/core/ui_groups.h"
#include "ui/mobile/mobile_panel_layout.h"
#include "ui/screens/npc/npc_menu.h"
#include "ui/screens/npc/npc_portrait.h"

void QelQuestTalkScreen::Bind(const QelUifBuilder::BuildResult& hud) {
  _build = &hud;
  // The second group is used only where the first can't be bound.
  if (!_window.Bind(hud, QelUiGroups::QuestNpcTalk)) _window.Bind(hud, QelUiGroups::QuestTalk);
  _window.OnClick("btn_close", *this, &QelQuestTalkScreen::Hide);
  for (const std::string_view id : {"btn_Ok_center", "btn_Ok_right", "btn_normal_0", "btn_Next"})
    _window.OnClick(id, *this, &QelQuestTalkScreen::NextOrClose);
  Hide();
}

void QelQuestTalkScreen::Open(const std::vector<int32_t>& talkIds, std::string_view npcName) {
  _pages.clear();
  _cur = 0;
  for (const int32_t id : talkIds) {
    if (const std::string page = NpcTexts::ResolveTalkText(id); !page.empty())
      _pages.push_back(page);
    else if (id > 0)
      LogWarning("[NpcUi] NpcSay missing talk id={}", id);
  }
  // ShowPage reads _pages[_cur] without a check, so it must not be reached with no pages.
  if (_pages.empty()) return;
  // Makes up for a Bind that found no window, if the HUD has one by now.
  if (!_window.Root() && _build) Bind(*_build);
  Node* root = _window.Root();
  if (!root) return;
  if (!npcName.empty()) {
    for (const std::string_view id : {"txt_title", "Text_Title", "Text_Npcname", "txt_npcname"}) SetText(id, npcName);
    QelNpcPortrait::Apply(*root, npcName);
  }
  ShowPage();
  root->SetActive(true);
  root->SetIndex(-1);
  QelMobilePanelLayout::RaisePanel(*root->rect);
}

void QelQuestTalkScreen::NextOrClose() {
  // With two pages, the first tap makes _cur 1 and shows the second page; the next makes it 2 and
  // closes.
  if (++_cur < _pages.size())
    ShowPage();
  else
    Hide();
}

void QelQuestTalkScreen::ShowPage() {
  for (const std::string_view id : {"txt_talk", "Text_Talk"}) SetText(id, _pages[_cur]);
}

void QelQuestTalkScreen::SetText(std::string_view id, std::string_view text) {
  _window.SetText(id, text);
  EachElement(*_window.Root(), id, [](Node& element) {
    element.Each<Text>([](Text& label) {
      label.font = nullptr;
      label.wrap = true;
      label.cut = false;
    });
  });
}
