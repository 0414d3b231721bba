// QelFriendsPageScreen: the friends page of the character sheet. While it is shown it keeps asking who is online.
//
//   if (auto* page = QelFriendsPageScreen::Instance()) page->Show();
#pragma once
#include "kit/name_selection.h"
#include "kit/singleton.h"
#include "kit/timing.h"
#include "ui/core/kit/layout_screen.h"

class QelFriendsPageScreen : public Component, public Singleton<QelFriendsPageScreen> {
 public:
  void Bind(const QelUifBuilder::BuildResult&);
  void Show();
  void Hide() { _page.Hide(); }
  bool IsVisible() const { return _page.IsVisible(); }
  void Refresh();

  void Update();

 private:
  void WireRoot(Node& root);
  void RebuildRows(Node& root);
  void Select(size_t index);
  void RequestList();
  void OnAdd();
  void WithSelected(void (*action)(const std::string& name)) const;

  LayoutScreen _page;
  NameSelection _selection;
  std::vector<Ref<Node>> _rows;
  Every _report{5};
};
