// AnimThrottle: how often the clips of another player's body advance. Far away they do so only every few frames, and
// then by all the frames between. Whoever stands or walks moves smoothly at any distance.
//
//   _throttle.Set(4);
//   if (const int frames = _throttle.FramesDue(Clock::Frame(), walks)) driver.Advance(float(frames) * seconds);
#pragma once

class AnimThrottle {
 public:
  void Set(int everyNFrames);
  int FramesDue(int frame, bool smooth);  // 0: its turn comes later

 private:
  int _every = 1;
  int _phase = 0;
  int _last = -1;  // frame in which the clips have advanced; -1: not yet since the last change
};
