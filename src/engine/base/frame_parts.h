// Time spent on work that is spread over the stages of a frame. It is measured only while somebody asks for it.
//
//   const FramePartTimer timer(FramePart::Physics);   // until the end of the block
#pragma once

namespace engine {

enum class FramePart : uint8_t { Network, Physics, Culling };

class FramePartTimer {
 public:
  explicit FramePartTimer(FramePart part) : _part(part), _outermost(measures && !Of(part).running) {
    if (!_outermost) return;
    Of(part).running = true;
    _begin = std::chrono::steady_clock::now();
  }
  ~FramePartTimer() {
    if (!_outermost) return;
    Of(_part).running = false;
    Of(_part).spent += std::chrono::steady_clock::now() - _begin;
  }
  FramePartTimer(const FramePartTimer&) = delete;
  FramePartTimer& operator=(const FramePartTimer&) = delete;

  static std::chrono::nanoseconds Take(FramePart part) { return std::exchange(Of(part).spent, {}); }
  static inline bool measures = false;

 private:
  struct Sum {
    std::chrono::nanoseconds spent;
    bool running;
  };
  static Sum& Of(FramePart part) { return _sums[size_t(part)]; }
  static inline std::array<Sum, 3> _sums{};

  FramePart _part;
  bool _outermost;
  std::chrono::steady_clock::time_point _begin;
};

}  // namespace engine
