#pragma once
#include "engine/clock.h"
#include "engine/lifecycle.h"
#include "engine/step.h"

/// A frame without a screen: what the loop does between the input and the drawing.
inline void Frame() {
  engine::Clock::NextFrame();
  engine::Lifecycle::RunStarted();
  engine::Lifecycle::RunUpdates();
  engine::Steps::Run();
  engine::Lifecycle::RunStarted();
  engine::Lifecycle::RunLateUpdates();
  engine::Lifecycle::FreeDestroyed();
}
