// LogToast: while a window hides or darkens the log beside it, the log's new answers to the player show above all
// windows for some seconds. Fingers go through them.
//
//   node().Add<SystemLog>().Bind(text);
//   node().Add<LogToast>();
#pragma once
#include "kit/timing.h"
#include "model/chat/msg_bus.h"
#include "ui/core/kit/panel.h"
#include "ui/core/safe_area.h"
#include "ui/screens/chat/system_log.h"

class LogToast : public Component {
 public:
  using Needs = SystemLog;
  static constexpr int kLateOrder = QelSafeAreaDriver::kLateOrder + 3;  // when the HUD has made room for the windows

  void Created();
  void LateUpdate();

 private:
  struct Line {
    std::string text;
    Countdown shown;
  };

  void Add(const QelMsgBus::Line&);
  void Build();
  void Write();
  void KeepOffCloseButtons();

  std::deque<Line> _lines;
  Panel _plate;
  Ref<Text> _text;
};
