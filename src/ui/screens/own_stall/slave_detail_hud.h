// QelSlaveDetailHud: shows the stall that goes on while the player is away, and lets the player close it.
//
//   if (RunningOfflineStall() != OfflineStall::None) QelSlaveDetailHud::Ensure().Present();
#pragma once
#include "kit/singleton.h"
#include "kit/timing.h"
#include "ui/screens/own_stall/own_stall_window.h"

enum class OfflineStall : uint8_t { None, Selling, Buying };
OfflineStall RunningOfflineStall();

class QelSlaveDetailHud : public OwnStallWindow, public SlotHost, public Singleton<QelSlaveDetailHud> {
 public:
  using Base = OwnStallWindow;
  QelSlaveDetailHud();

  void Present() { Open(); }
  void Hide() { Close(); }

  static std::string FormatDuration(uint32_t duration);  // up to 120 it counts hours, above that seconds

 private:
  void Build(Panel window) override;
  void Opened() override;
  void Paint();
  void OnSlaveChanged();
  void OnClose();

  Ref<Text> _title, _time;
  Ref<Text> _zb, _gc, _vuvi;
  std::vector<Ref<Node>> _cells;
  Every _closeRequests{1};  // a double tap asks once
};
