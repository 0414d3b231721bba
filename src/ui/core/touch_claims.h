// Fingers that the world shares: the stick's, and the one that aims an area skill. Whether a touch reaches the world at
// all is the interface's to say, by what it began on: ui::IsOver.
//
//   if (ui::IsOver(touch.finger) || TouchClaims::HasOwner(touch.finger)) return;   // it doesn't turn the camera
#pragma once
#include "kit/engine.h"

namespace TouchClaims {

// A finger that has just pressed a button may slip off it: for a moment no drag turns the camera.
void SuppressLook(float seconds = 0.45f);
bool LookSuppressed();

// The on-screen stick, as the touch controls report it.
struct Stick {
  bool held = false;    // a finger is on it
  bool active = false;  // it moves the player, by a finger or by the run lock
  int finger = -1;
};
inline Stick stick;

inline int aimFinger = -1;  // the one that moves the marker of an area skill
inline bool Aims(int finger) { return finger >= 0 && finger == aimFinger; }
inline bool HasOwner(int finger) { return Aims(finger) || (finger >= 0 && finger == stick.finger); }

}  // namespace TouchClaims
