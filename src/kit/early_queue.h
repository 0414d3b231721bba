// Keeps what came before there was anybody to take it, up to a limit.
#pragma once

enum class WhenFull { DropOldest, DropNewest };

template <class T>
class EarlyQueue {
 public:
  explicit EarlyQueue(size_t limit, WhenFull full = WhenFull::DropOldest) : _limit(limit), _full(full) {}

  void Push(T value) {
    if (_kept.size() >= _limit) {
      if (_full == WhenFull::DropNewest) return;
      _kept.pop_front();
    }
    _kept.push_back(std::move(value));
  }

  // Hands everything over, oldest first; what arrives meanwhile waits for the next time.
  template <class F>
  void Deliver(F take) {
    for (T& value : std::exchange(_kept, {})) take(value);
  }
  void Clear() { _kept.clear(); }
  bool Empty() const { return _kept.empty(); }

 private:
  size_t _limit;
  WhenFull _full;
  std::deque<T> _kept;
};
