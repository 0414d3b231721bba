// StatPointsDialog: spreads the free points over the five stats, and spends them all with one request. It works on the
// values that the character had when it opened.
//
//   _setPoints.Build(book);
//   _setPoints.Open();
#pragma once
#include "ui/core/kit/panel.h"

class StatPointsDialog {
 public:
  void Build(const Panel& book);
  void Open();
  void Hide();

 private:
  enum Stat { Str, Hp, Dex, Mp, Int, kStats };  // from the top
  struct Row {
    Ref<Text> value;
    int base = 0;
    int added = 0;
  };

  void Nudge(Row& row, int step);
  void Paint();
  void Apply();

  Panel _dialog;
  std::array<Row, kStats> _rows;
  Ref<Text> _freeText;
  int _free = 0;
};
