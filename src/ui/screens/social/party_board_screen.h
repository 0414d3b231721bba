// QelPartyBoardScreen: who looks for a party, one of the server's pages at a time.
//
//   if (auto* board = QelPartyBoardScreen::Instance()) board->Toggle();
#pragma once
#include "kit/name_selection.h"
#include "kit/singleton.h"
#include "kit/timing.h"
#include "net/records/game_scope.h"
#include "net/records/party_records.h"
#include "ui/core/kit/layout_screen.h"

class QelPartyBoardScreen : public Component, public Singleton<QelPartyBoardScreen> {
 public:
  static constexpr size_t MaxLine = 23;

  void Bind(const QelUifBuilder::BuildResult&);
  void Show();
  void Hide() { _board.Hide(); }
  void Toggle();
  bool IsVisible() const { return _board.IsVisible(); }

 private:
  void WireRoot(Node& root);
  void RequestRefresh(int page, bool force);
  void TurnPage(int step);
  void SelectRow(size_t index);
  void OnRegister();
  void OnRegisterCancel();
  void OnWhisper();
  void OnPartyInvite();

  void OnPartyBbs(uint8_t sub, uint8_t result, const QelPartyBbsList& list);
  void ApplyList(const QelPartyBbsList& list);
  void RefreshPage();

  LayoutScreen _board;
  std::vector<QelPartyBbsEntry> _rows;
  NameSelection _selection;
  int _curPage = 0;
  int _maxPage = 1;
  Countdown _processing;  // runs while an answer is awaited
  Countdown _pause;       // between two requests for a page
  EndsWith _connection{GameScope::Connection, [this] { _processing.Stop(); }};
};
