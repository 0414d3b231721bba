// QelMonsterStoneHud: asks before a monster stone is used, and shows the time in its room and the victory. The player
// moves the timer's banner, and sizes it by its corner.
//
//   if (QelMonsterStoneHud::IsMonsterStone(item)) QelMonsterStoneHud::Ensure().Prompt(item.ItemId, item.DisplayName());
#pragma once
#include "kit/singleton.h"
#include "kit/timing.h"
#include "ui/core/kit/panel.h"

struct QelItemResolved;

class QelMonsterStoneHud : public Component, public Singleton<QelMonsterStoneHud> {
 public:
  static bool IsMonsterStone(const QelItemResolved& item);

  void Prompt(uint32_t itemId, std::string_view displayName);
  void Confirm();
  void ShowTimer(uint16_t seconds);
  void ShowVictory();
  void HideAll();
  void Hide() { HideAll(); }
  void CatchUp();  // with the time of a room in which the game was entered

  void ScaleTimer(float pixels);
  void CommitTimerLayout() const;

  void Created();
  void Update();

 private:
  void EnsureUi();
  void BuildPrompt(const Panel& overlay);
  void BuildTimer(const Panel& overlay);
  void HidePanels();
  void PaintTimer();

  Ref<Node> _canvas, _prompt, _timer, _victory;
  Ref<Text> _question, _timerText;
  uint32_t _pendingItemId = 0;
  std::optional<Countdown> _countdown;  // it stays when its time is up
  int64_t _shownSeconds = 0;
  bool _expectTimer = false;  // a stone was used, and no countdown has started since
};
