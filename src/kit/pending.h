#pragma once

// What to do with one answer. A new request replaces it; the answer takes it out before calling it.
template <class... A>
class Pending {
 public:
  void Wait(std::function<void(A...)> call) { _call = std::move(call); }
  void Answer(A... a) {
    if (auto call = std::exchange(_call, nullptr)) call(a...);
  }
  void Forget() { _call = nullptr; }
  bool Waiting() const { return bool(_call); }

 private:
  std::function<void(A...)> _call;
};
