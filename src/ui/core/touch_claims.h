// One finger belongs to one owner. The interface says here what it has taken, and the camera, the combat controller and
// the aiming of skills ask before they use a touch.
//
//   TouchClaims::Add(*this, {.contains = [this](Vec2 point) { return ContainsScreen(point); }, .blocksLook = true});
//   if (TouchClaims::Covers(touch.position)) return;
#pragma once
#include "engine/base/math.h"
#include "engine/scene/component.h"
#include "kit/engine.h"

namespace TouchClaims {

struct Claim {
  std::function<bool(Vec2 point)> contains;  // a tap on this point of the screen doesn't reach the world
  bool blocksLook = false;                   // nor does a drag that starts there turn the camera
  std::function<bool()> holdsLook;           // while this is true, no drag turns the camera, wherever it starts
};

// A window's claim, which replaces its earlier one and ends with the window.
void Add(Component& window, Claim);
bool Covers(Vec2 point);
bool BlocksLook(Vec2 point);
bool HoldsLook();

// A finger that has just pressed a button may slip off it: for a moment no drag turns the camera.
void SuppressLook(float seconds = 0.45f);
bool LookSuppressed();  // by that, or by a window that holds it

// The on-screen stick, as the touch controls report it.
struct Stick {
  bool held = false;    // a finger is on it
  bool active = false;  // it moves the player, by a finger or by the run lock
  int finger = -1;      // the one that drags it
  std::function<bool(int finger, Vec2 point)> blocksCamera;
};
inline Stick stick;

inline int aimFinger = -1;  // the one that moves the marker of an area skill
inline bool Aims(int finger) { return finger >= 0 && finger == aimFinger; }

inline bool BlocksCamera(int finger, Vec2 point) {
  return Aims(finger) || (stick.blocksCamera && stick.blocksCamera(finger, point));
}

}  // namespace TouchClaims
