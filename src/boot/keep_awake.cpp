/*
 * Turns off the phone's sleep time-out through a component on a node that is kept across scenes,
 * sets it again whenever the game comes back to the front, and restores the old value on quitting.
 */
#include "boot/keep_awake.h"

#include "engine/platform/device.h"
#include "engine/scene/node.h"
#include "engine/scene/scenes.h"
#include "kit/engine.h"

void QelKeepAwake::Install() {
  Node& host = Node::Create("QelKeepAwake");
  Scenes::Keep(host);
  host.Add<QelKeepAwake>();
}

void QelKeepAwake::Apply() { Device::SetSleepTimeout(Device::kNeverSleep); }

void QelKeepAwake::Created() {
  // Read before Apply, or AppQuit would restore "never sleep".
  _previous = Device::SleepTimeout();
  Apply();
}

void QelKeepAwake::AppFocus(bool focused) {
  if (focused) Apply();
}

void QelKeepAwake::AppPaused(bool paused) {
  if (!paused) Apply();
}

void QelKeepAwake::AppQuit() { Device::SetSleepTimeout(_previous); }
