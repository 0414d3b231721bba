// Runs a step that may fail without taking the rest along.
#pragma once
#include "engine/base/log.h"

template <class F>
bool Guarded(std::string_view what, F step) {
  try {
    step();
    return true;
  } catch (const std::exception& e) {
    engine::LogWarning("{}: {}", what, e.what());
    return false;
  }
}
