// QelCollectionRaceHud: the running collection race, with its targets and the winner's rewards. It opens by itself when
// a race is announced; the player can fold it, drag it and close it.
//
//   QelCollectionRaceHud::Ensure().Toggle();
#pragma once
#include "kit/singleton.h"
#include "kit/timing.h"
#include "net/records/cr_event_data.h"
#include "net/records/game_scope.h"
#include "ui/core/kit/code_window.h"

class QelCollectionRaceHud : public CodeWindow, public Singleton<QelCollectionRaceHud> {
 public:
  using Base = CodeWindow;
  QelCollectionRaceHud();

  static std::string MobName(int protoId);

  bool HasEvent() const { return _data.has_value(); }
  bool IsVisible() const { return IsOpen(); }
  void ShowCurrent() { Open(); }
  void Hide() { Close(); }
  void Toggle() { ToggleOpen(); }
  void CatchUp();  // shows a race that was announced while the game was being entered

  void Created();
  void Update();

 private:
  void HandleEvent(const QelCrEventData& data);
  void HandleKill(uint16_t proto, const std::array<uint16_t, QelCrEventData::Most>& kills);
  void HandleCounter(uint16_t done, uint16_t limit);
  void HandleEnd();

  void Build(Panel window) override;
  void BuildBody(const Panel& window);
  void Opened() override { Refresh(); }
  void Flip(bool& open);
  void Refresh();
  int FillHunts();
  int FillRewards();
  void Fit(int hunts, int rewards);
  void PutInRoom();
  void FoldToFit();
  void PaintTime();

  Panel _body, _hunts, _rewardHead, _rewards;
  Ref<Text> _title, _limit, _time, _empty;
  std::optional<QelCrEventData> _data;
  Countdown _end;
  int64_t _shownSeconds = 0;
  bool _bodyOpen = true, _rewardsOpen = true;
  Rect _room;
  bool _moved = false;  // by the player
  EndsWith _connection{GameScope::Connection, [this] { HandleEnd(); }};
};
