#pragma once
#include "engine/base/clock.h"
#include "engine/scene/lifecycle.h"
#include "engine/scene/step.h"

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
