// What the frames of a stretch of a script cost, in all and stage by stage.
#pragma once

#include "engine/gpu/gpu.h"

namespace engine {

class FrameProfile {
 public:
  void AddLastFrame();
  void Tell() const;                              // the log gets percentiles, and what the longest frame was spent on
  void TellFigures(std::string_view name) const;  // as lines for ./bench, in seconds

 private:
  // No time is in two of them, except that "physics" is also in the stage that made the query.
  static constexpr std::string_view kStages[] = {"network", "update",  "animation", "physics",
                                                 "culling", "drawing", "interface"};
  static constexpr std::string_view kDrawKinds[] = {"shadows", "ground", "things",    "bodies", "capes",
                                                    "effects", "names",  "interface", "other"};
  static_assert(std::size(kDrawKinds) == size_t(DrawKind::Count));
  using Stages = std::array<double, std::size(kStages)>;
  static Stages LastStages();

  std::vector<double> _wallSeconds;
  std::vector<double> _workSeconds;  // the main thread's CPU time
  Stages _sums{};
  Stages _ofLongest{};
  double _longest = 0;
  std::array<size_t, size_t(DrawKind::Count)> _drawCalls{};
};

}  // namespace engine
