// QelDailyRewardHud: the calendar of login rewards. Each opening asks the server for the days.
//
//   QelDailyRewardHud::Show();
#pragma once
#include "kit/singleton.h"
#include "net/records/daily_reward_packet.h"
#include "net/records/in_flight.h"
#include "ui/core/kit/code_window.h"

// What a claim has brought, unless the player has asked not to see it.
class DailyRewardGain : public CodeWindow {
 public:
  using Base = CodeWindow;
  DailyRewardGain();
  void Show(uint32_t itemId, uint32_t count);

 private:
  void Build(Panel window) override;

  Ref<TexImage> _icon;
  Ref<Text> _name, _count;
};

class QelDailyRewardHud : public CodeWindow, public Singleton<QelDailyRewardHud> {
 public:
  using Base = CodeWindow;
  QelDailyRewardHud();

  static void Show() { Ensure().Open(); }
  static void Hide();  // the gain too
  static void Toggle() { Ensure().ToggleOpen(); }

  void Created();

 private:
  void Build(Panel window) override;
  void Opened() override;
  void ShowNote(std::string_view text);
  void Fill();
  void AddDay(const Panel& cell, const QelDailyRewardDay& day, uint8_t number);
  void AskToRecover(const QelDailyRewardDay& day, uint8_t number);
  void Claim(uint8_t day);

  void OnPacket(const QelDailyRewardView& view);
  void OnClaimAnswer(const QelDailyRewardView& answer);
  void ShowGainPopupForDay(uint8_t number);

  Panel _grid;
  Ref<Node> _notePlate;
  Ref<Text> _note;
  Ref<DailyRewardGain> _gain;
  std::vector<QelDailyRewardDay> _days;
  InFlight<uint8_t> _claim;  // the day
};
