// QelEventListHud: the week's events, one day at a time. Those about to start come first, and pulse.
//
//   QelEventListHud::Preload();      // with the button that opens it
//   QelEventListHud::Toggle();
#pragma once
#include "kit/singleton.h"
#include "model/events/event_schedule_catalog.h"
#include "ui/core/kit/code_window.h"

class QelEventListHud : public CodeWindow, public Singleton<QelEventListHud> {
 public:
  using Base = CodeWindow;
  QelEventListHud();

  static void Toggle() { Ensure().ToggleOpen(); }
  static void Preload();  // builds it in the next frame, so that the first tap doesn't have to
  static void Hide();

  void ShiftDay(int delta);
  void Show(int index);  // tells of this row

 private:
  void Build(Panel window) override;
  void Opened() override;
  void Fill();
  void AddRow(int index);

  Panel _list;
  Ref<Text> _dayLabel, _empty;
  Ref<TexImage> _emblem;  // while no row is told of
  Ref<Text> _detailName, _detailTime, _detailBody;
  int _day = 0;
  std::vector<QelEventScheduleCatalog::ScheduleEntry> _visible;
  std::vector<Ref<Text>> _captions;  // of the rows
};
