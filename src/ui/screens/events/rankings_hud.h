// QelRankingsHud: the standings of the PvP zone that the player is in. While it is open it asks for them every five
// seconds.
//
//   QelRankingsHud::Toggle();
#pragma once
#include "kit/singleton.h"
#include "kit/timing.h"
#include "net/records/rank_records.h"
#include "ui/core/kit/code_window.h"

class QelRankingsHud : public CodeWindow, public Singleton<QelRankingsHud> {
 public:
  using Base = CodeWindow;
  QelRankingsHud();

  static void Toggle();
  static void Hide();
  void Present();  // outside such zones it only tells the player so

  static std::string FooterText(const QelRankList& list);

  void Created();
  void Update();

 private:
  struct Table {
    Ref<Text> heading;
    Panel frame, titles, rows;
  };

  void Build(Panel window) override;
  void Opened() override;
  static Table AddTable(const Panel& window, std::string_view name, float x);
  void Request();
  void Paint();
  static void FillTable(const Table&, const std::vector<QelRankRow>& rows, uint8_t rankType, float width);
  void PaintRival();

  Ref<Text> _title, _footer, _rival;
  Table _left, _right;
  Every _refresh{5};
  std::optional<QelRankList> _shown;
  std::string _rivalSeen;
  std::pair<int64_t, uint8_t> _rivalClockAndAnger;  // as last written
};
