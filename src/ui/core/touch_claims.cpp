/*
 * Holds one deadline on the real-time clock, which a further call can push back but not bring
 * forward.
 */
#include "ui/core/touch_claims.h"

#include "engine/base/clock.h"

namespace TouchClaims {

static double lookSuppressedUntil = 0;

void SuppressLook(float seconds) {
  lookSuppressedUntil = std::max(lookSuppressedUntil, Clock::Real() + std::max(seconds, 0.05f));
}

bool LookSuppressed() { return Clock::Real() < lookSuppressedUntil; }

}  // namespace TouchClaims
