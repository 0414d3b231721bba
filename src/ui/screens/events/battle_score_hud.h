// QelBattleScoreHud: one line at the top of the screen with both nations' scores in a battle. It goes when its time is
// up.
//
//   QelBattleScoreHud::Ensure(&root);      // it listens from now on
#pragma once
#include "kit/singleton.h"
#include "kit/timing.h"
#include "ui/core/kit/code_window.h"

class QelBattleScoreHud : public CodeWindow, public Singleton<QelBattleScoreHud> {
 public:
  using Base = CodeWindow;
  QelBattleScoreHud();

  void Created();
  void Update();

 private:
  void Build(Panel window) override;
  void OnScore(uint16_t rizad, uint16_t vuzi, uint32_t remaining, uint8_t nation);
  void Paint(int64_t left);

  Ref<Text> _body;
  Countdown _deadline;
  bool _timed = false;  // a score without a time stays until the next one
  int64_t _shownSeconds = 0;
  uint16_t _rizad = 0, _vuzi = 0;
  uint8_t _nation = 0;
};
