/*
 * Holds the frame rate at 30 while crowd mode is on and the device stays slow, and logs single
 * slow frames. Once a frame, Update hands the clock and the current settings to the governor, sets
 * a frame rate only if it returns one, ticks the crowd collision and then looks for a hitch to
 * log. The governor goes from Free to Capped after a slow spell, from Capped to Probing when a
 * retry is due, and from Probing back to either. It works with a smoothed frame time, while the
 * log looks at the raw time of one frame.
 */
#include "boot/tuning/frame_hitch_watch.h"

#include "boot/mobile_perf.h"
#include "boot/settings.h"
#include "boot/tuning/crowd_collision.h"
#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "engine/loop.h"

namespace {

constexpr int kCappedRate = 30;
// The share of the newest frame in the average: after steady 16.7 ms frames, one of 100 ms lifts
// it only to about 23.4 ms, still under kSlowFrame.
constexpr double kSmoothing = 0.08;
constexpr double kSlowFrame = 1.0 / 35;
// Stricter than kSlowFrame (22.2 ms against 28.6 ms), so a device between the two is not released
// from the cap only to be capped again soon after.
constexpr double kRecoveredFrame = 1.0 / 45;
constexpr double kSlowSeconds = 1;
constexpr double kRetrySeconds = 8;
constexpr double kProbeSeconds = 0.6;

// A frame at the capped rate takes about 33 ms and so is not logged as a hitch.
constexpr double kHitchMs = 40;
constexpr int kFramesBetweenLines = 20;
constexpr size_t kMostMarkers = 8;

// These strings are the keys Breakdown looks up in Timing. The class names below get ".LateUpdate"
// or ".Update" added first.
constexpr std::string_view kStages[] = {"frame", "input", "started", "update", "interface", "steps", "animation",
                                        "late",  "free",  "layout",  "draw",   "overlay",   "show"};
constexpr std::string_view kLateClasses[] = {"QelWarpGateHud",
                                             "QelNpcOpenButtonHud",
                                             "QelNameplate",
                                             "QelFxMgr",
                                             "QelChrClipBinder",
                                             "QelMerchantStall",
                                             "QelStealthVisual",
                                             "QelNpcWorld",
                                             "QelGameplayCamera",
                                             "QelLootButtonHud",
                                             "QelQuestPathArrows",
                                             "QelGenieRangeDecal",
                                             "QelSelectTargetMarker",
                                             "QelCosprePlugAnim",
                                             "QelHotkeyHud",
                                             "QelItemTooltipUi",
                                             "QelChatHud",
                                             "CameraMMO"};
constexpr std::string_view kUpdateClasses[] = {
    "QelUserWorld", "QelGameClient", "QelNetSession", "QelCombatController", "QelLocalPlayer",  "QelNpcUnit",
    "QelNpcWorld",  "QelMapHud",     "QelBuffHud",    "QelStateBarHud",      "QelTargetBarHud", "QelLootController"};

// The stages and callbacks that took a millisecond or more in the last frame, longest first.
std::string Breakdown() {
  std::vector<std::pair<double, std::string>> top;
  // The suffix is only for the printed line and is no part of the key, as in
  // "QelChatHud.LateUpdate()=12".
  auto measure = [&](const std::string& name, std::string_view suffix) {
    if (double ms = double(Timing::LastNs(name)) / 1e6; ms >= 1) top.emplace_back(ms, name + std::string(suffix));
  };
  for (auto stage : kStages) measure(std::string(stage), "");
  for (auto name : kLateClasses) measure(fmt::format("{}.LateUpdate", name), "()");
  for (auto name : kUpdateClasses) measure(fmt::format("{}.Update", name), "()");
  std::ranges::sort(top, std::greater());
  top.resize(std::min(top.size(), kMostMarkers));
  std::string entries;
  for (auto& [ms, name] : top) entries += fmt::format("{}{}={:.0f}", entries.empty() ? "" : " ", name, ms);
  return "markers[" + entries + "]";
}

}  // namespace

std::optional<int> FrameRateGovernor::Tick(double now, double frameSeconds, int target, bool crowdMode) {
  // Leaving crowd mode, or a target of 30 or less, gives the full rate back once: the exchange
  // makes the state Free, so the next call returns nothing.
  if (!crowdMode || target <= kCappedRate)
    return std::exchange(_state, State::Free) == State::Free ? std::nullopt : std::optional(target);
  // An average of 0 means there is none yet, and this frame's time starts it.
  _frameEma = _frameEma <= 0 ? frameSeconds : std::lerp(_frameEma, frameSeconds, kSmoothing);
  if (_state == State::Free) return WatchFreeRun(now);
  if (_state == State::Probing) {
    if (now < _probeUntil) return std::nullopt;
    // The probe lasts 0.6 s and is judged by the average at its end. If that is still above 22.2
    // ms the cap returns, until _retryAt, which was counted from the start of the probe.
    _state = _frameEma > kRecoveredFrame ? State::Capped : State::Free;
    return _state == State::Capped ? kCappedRate : target;
  }
  if (now < _retryAt) return std::nullopt;
  _state = State::Probing;
  _retryAt = now + kRetrySeconds;
  _probeUntil = now + kProbeSeconds;
  // Forgets the frames of about 33 ms made under the cap, which would otherwise weigh on the
  // verdict.
  _frameEma = 0;
  return target;
}

// Caps the rate once the average has been above 28.6 ms for more than a second without a break.
// One call with a lower average starts the count anew.
std::optional<int> FrameRateGovernor::WatchFreeRun(double now) {
  if (_frameEma <= kSlowFrame) {
    _slowSince.reset();
    return std::nullopt;
  }
  if (!_slowSince) _slowSince = now;
  if (now - *_slowSince <= kSlowSeconds) return std::nullopt;
  _state = State::Capped;
  _slowSince.reset();
  _retryAt = now + kRetrySeconds;
  return kCappedRate;
}

void QelFrameHitchWatch::Update() {
  if (auto rate = _governor.Tick(Clock::Real(), Clock::RealDelta(), QelSettings::FrameRate(), QelSettings::CrowdFit))
    Loop::SetFrameRate(*rate);
  QelCrowdCollision::Tick();
  LogHitch();
}

// Nothing collects garbage here, so that count is always 0.
void QelFrameHitchWatch::LogHitch() {
  const double ms = Clock::RealDelta() * 1000;
  // At least 20 frames lie between two lines, so a long stutter does not flood the log. Past this
  // check ms is at least 40, so the division below is sound.
  if (ms < kHitchMs || Clock::Frame() - _lastLogFrame < kFramesBetweenLines) return;
  _lastLogFrame = Clock::Frame();
  LogInfo("[Perf] frame {:.0f} ms ({:.0f} fps) section='{}' {} gc+0 {}", ms, 1000 / ms, QelMobilePerf::SectionName(),
          QelMobilePerf::StatsLine(), Breakdown());
}

void QelMobilePerf::EnsureWatch() { QelFrameHitchWatch::Ensure(); }
