/*
 * Decides in which frames a body's clips advance and by how many frames, with phases dealt out in
 * turn so that bodies share the load.
 */
#include "world/avatar/remote/anim_throttle.h"

void AnimThrottle::Set(int everyNFrames) {
  if (everyNFrames == _every) return;
  _every = std::max(everyNFrames, 1);
  _last = -1;
  static unsigned throttled = 0;  // spreads the bodies over the frames
  if (_every > 1) _phase = int(throttled++ % unsigned(_every));
}

int AnimThrottle::FramesDue(int frame, bool smooth) {
  if (_every == 1) return 1;
  if (!smooth && frame % _every != _phase) return 0;
  // The cap limits the jump after a long gap: with 4, a gap of 11 gives 8.
  const int since = _last < 0 ? _every : std::min(frame - _last, 2 * _every);
  _last = frame;
  return smooth ? 1 : since;
}
