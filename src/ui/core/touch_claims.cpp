#include "ui/core/touch_claims.h"

#include "engine/base/clock.h"

namespace TouchClaims {
namespace {

struct Entry {
  Ref<Component> window;
  Claim claim;
};
std::vector<Entry> entries;
double lookSuppressedUntil = 0;

template <class Test>
bool AnyClaim(Test test) {
  return std::ranges::any_of(entries, [&](const Entry& entry) { return entry.window && test(entry.claim); });
}

}  // namespace

void Add(Component& window, Claim claim) {
  std::erase_if(entries, [&](const Entry& entry) { return !entry.window || entry.window == &window; });
  entries.push_back({window, std::move(claim)});
}

bool Covers(Vec2 point) {
  return AnyClaim([&](const Claim& claim) { return claim.contains && claim.contains(point); });
}

bool BlocksLook(Vec2 point) {
  return AnyClaim([&](const Claim& claim) { return claim.blocksLook && claim.contains && claim.contains(point); });
}

bool HoldsLook() {
  return AnyClaim([](const Claim& claim) { return claim.holdsLook && claim.holdsLook(); });
}

void SuppressLook(float seconds) {
  lookSuppressedUntil = std::max(lookSuppressedUntil, Clock::Real() + std::max(seconds, 0.05f));
}

bool LookSuppressed() { return Clock::Real() < lookSuppressedUntil || HoldsLook(); }

}  // namespace TouchClaims
