// QelTovriksPageScreen: the clan page of the character sheet: its members, and what the player's duty allows.
//
//   if (auto* page = QelTovriksPageScreen::Instance()) page->Show();      // also asks for the members
#pragma once
#include "kit/name_selection.h"
#include "kit/singleton.h"
#include "kit/timing.h"
#include "ui/core/kit/layout_screen.h"

class QelTovriksPageScreen : public Component, public Singleton<QelTovriksPageScreen> {
 public:
  void Bind(const QelUifBuilder::BuildResult&);
  void Show();
  void Hide() { _page.Hide(); }
  bool IsVisible() const { return _page.IsVisible(); }
  void Refresh();

  static std::string ClassLabel(uint16_t classId);  // its family: "Rogue" for an assassin

 private:
  void WireRoot(Node& root);
  void AddMissingButtons(Node& root);
  void OnPlayerChanged();
  void RebuildRows(Node& root);
  void Select(size_t index);

  void RequestMemberList(bool bypassCooldown);
  void ForSelected(void (*action)(const std::string& name)) const;
  void ToggleExtras();

  LayoutScreen _page;
  NameSelection _selection;
  std::vector<Ref<Node>> _rows;
  Countdown _refreshCooldown;
};
