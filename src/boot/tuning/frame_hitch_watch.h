// Watches the frame time: logs slow frames with where their time went, and in crowd mode holds the frame rate at 30
// while the device cannot keep up. QelMobilePerf::EnsureWatch starts it.
#pragma once
#include "kit/engine.h"
#include "kit/singleton.h"

// Decides when the frame rate is capped. While it is, the full rate is tried again now and then.
class FrameRateGovernor {
 public:
  // Call it once a frame. Returns the frame rate to set, if it is to change.
  std::optional<int> Tick(double now, double frameSeconds, int target, bool crowdMode);

 private:
  enum class State { Free, Capped, Probing };
  std::optional<int> WatchFreeRun(double now);

  State _state = State::Free;
  double _frameEma = 0;
  std::optional<double> _slowSince;
  double _probeUntil = 0;
  double _retryAt = 0;
};

class QelFrameHitchWatch : public Component, public Singleton<QelFrameHitchWatch> {
 public:
  static constexpr int kUpdateOrder = -1000;  // before the other updates replace their times of the last frame
  void Update();

 private:
  void LogHitch();

  FrameRateGovernor _governor;
  int _lastLogFrame = -1000;
};
