// QelCharacterSheetScreen: the character's window of the HUD's layout, with four tabs. The clan and friends pages in it
// are screens of their own; the quest list, the clan's founding and the panel of points are copied from the exported
// character window.
//
//   if (auto* sheet = QelCharacterSheetScreen::Instance()) sheet->ShowQuestTab();
#pragma once
#include "kit/singleton.h"
#include "ui/core/kit/layout_screen.h"

class QelCharacterSheetScreen : public Component, public Singleton<QelCharacterSheetScreen> {
 public:
  enum class SheetTab { State, Quest, Tovriks, Friends };

  void Bind(const QelUifBuilder::BuildResult&);
  void Show() { ShowOnTab(SheetTab::State); }
  void ShowQuestTab() { ShowOnTab(SheetTab::Quest); }
  void ShowTovriksTab() { ShowOnTab(SheetTab::Tovriks); }
  void ShowFriendsTab() { ShowOnTab(SheetTab::Friends); }
  void ShowOnTab(SheetTab);
  void Hide();
  void Refresh();
  bool IsVisible() const { return _frames.IsVisible(); }
  bool IsQuestTab() const { return _tab == SheetTab::Quest; }

 private:
  void WireFrame(Node& frame);
  void ShowTab(Node& frame, SheetTab);
  void ShowPages(Node& frame) const;
  void FillTab();
  void OnExportListsChanged();

  Ref<Node> CopyFromExport(std::string_view path, Node& frame) const;
  void EnsureInsert(Ref<Node>& insert, std::string_view path, Node& frame) const;
  void EnsureGivePoints(Node& frame);
  void WireGivePoints();
  void EnsureGivePointsToggle(Node& frame);
  void ToggleGivePoints();
  void ApplyGivePointsVisibility();

  LayoutScreen _frames;
  Ref<Node> _export;
  Ref<Node> _givePoints;
  Ref<Node> _givePointsToggle;
  Ref<Node> _questsGraft;
  Ref<Node> _clanCreate;
  SheetTab _tab = SheetTab::State;
  bool _givePointsOpen = false;
};
