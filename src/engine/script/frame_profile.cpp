/*
 * Collects what each frame cost and writes the result to the log. AddLastFrame reads the timers of
 * the frame that has just ended, so it has to run once after each one; it feeds the sums, the two
 * lists of frame times and the record of the longest frame. Tell and TellFigures only read these:
 * the first gives percentiles in milliseconds, the second means and percentiles in seconds.
 */
#include "engine/script/frame_profile.h"

#include <numeric>

#include "engine/base/frame_parts.h"
#include "engine/base/log.h"
#include "engine/loop.h"

namespace engine {
namespace {

double SecondsOf(std::initializer_list<std::string_view> stages) {
  int64_t ns = 0;
  for (const std::string_view stage : stages) ns += Timing::LastNs(stage);
  return double(ns) / 1e9;
}

double Take(FramePart part) { return std::chrono::duration<double>(FramePartTimer::Take(part)).count(); }

// It takes a copy, since it sorts. The rank is rounded down: of 10 values, 50 gives index 9 * 50 /
// 100 = 4, 99 gives 8 and 100 the last. Without values it is 0.
double Percentile(std::vector<double> values, size_t percent) {
  if (values.empty()) return 0;
  std::ranges::sort(values);
  return values[(values.size() - 1) * percent / 100];
}

void TellPercentiles(std::string_view what, const std::vector<double>& seconds) {
  const auto ms = [&](size_t percent) { return Percentile(seconds, percent) * 1e3; };
  LogInfo("[Script] {} frames {}: half of them below {:.1f} ms, 99 % below {:.1f}, the longest {:.1f}", seconds.size(),
          what, ms(50), ms(99), ms(100));
}

}  // namespace

FrameProfile::Stages FrameProfile::LastStages() {
  const double network = Take(FramePart::Network);
  const double culling = Take(FramePart::Culling);
  // The order is that of kStages. Network and culling are taken out of the stages that contain
  // them, so that their time isn't counted twice.
  return {network,
          SecondsOf({"input", "started", "update", "steps", "late", "free"}) - network,
          SecondsOf({"animation"}),
          Take(FramePart::Physics),
          culling,
          SecondsOf({"draw", "show"}) - culling,
          SecondsOf({"interface", "layout", "overlay"})};
}

void FrameProfile::AddLastFrame() {
  const Stages stages = LastStages();
  for (size_t i = 0; i < stages.size(); ++i) _sums[i] += stages[i];
  _wallSeconds.push_back(SecondsOf({"frame"}));
  _workSeconds.push_back(SecondsOf({"work"}));
  // The counters run on until they are zeroed here, so each frame adds only its own calls.
  for (size_t i = 0; i < _drawCalls.size(); ++i) _drawCalls[i] += std::exchange(Gpu::drawCalls[i], 0);
  // Of equally long frames the first stays on record.
  if (_workSeconds.back() <= _longest) return;
  _longest = _workSeconds.back();
  _ofLongest = stages;
}

void FrameProfile::Tell() const {
  TellPercentiles("by the wall clock", _wallSeconds);
  TellPercentiles("of the main thread's work", _workSeconds);
  std::string stages;
  for (size_t i = 0; i < _ofLongest.size(); ++i) stages += fmt::format(" {} {:.1f}", kStages[i], _ofLongest[i] * 1e3);
  LogInfo("[Script] The longest one:{}", stages);
}

void FrameProfile::TellFigures(std::string_view name) const {
  // The means below divide by the number of frames.
  if (_workSeconds.empty()) return;
  const auto tell = [&](std::string_view figure, double value) {
    LogInfo("[Figure] {}.{} {:.6f}", name, figure, value);
  };
  const double sum = std::accumulate(_workSeconds.begin(), _workSeconds.end(), 0.0);
  const auto frames = double(_workSeconds.size());
  LogInfo("[Figure] {} {:.6f}", name, sum);
  tell("mean_frame", sum / frames);
  tell("median_frame", Percentile(_workSeconds, 50));
  tell("p99_frame", Percentile(_workSeconds, 99));
  tell("longest_frame", _longest);
  for (size_t i = 0; i < _sums.size(); ++i) tell(kStages[i], _sums[i] / frames);
  tell("draw_calls", double(std::reduce(_drawCalls.begin(), _drawCalls.end())) / frames);
  for (size_t i = 0; i < _drawCalls.size(); ++i)
    tell(fmt::format("draw_calls.{}", kDrawKinds[i]), double(_drawCalls[i]) / frames);
}

}  // namespace engine
