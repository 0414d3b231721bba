// The content of a file that takes long to read, decoded beside the main thread. The source's archive keeps the bytes
// alive for it; without one, Finish() before they go.
//
//   struct ImageDecoding : Decoding { void Decode() override { pixels = DecodeImage(source.bytes); } ... };
//   static DecodingQueue queue("images");      // a thread that takes one after the other
//   queue.Add(decoding);                       // it is given up when nobody holds it any more
//   if (decoding->Done()) Show(*decoding);
//   decoding->Finish();                        // waits for it, and throws what Decode has thrown
#pragma once
#include "engine/assets/asset.h"
#include "engine/base/clock.h"
#include "engine/base/threads.h"

namespace engine {

class Decoding {
 public:
  explicit Decoding(const AssetSource& from) : source(from) {}
  virtual ~Decoding() = default;
  // In the next frame at the earliest, however fast the worker is, so that each run of a script sees the same.
  bool Done() const { return _done && Clock::Frame() != _madeIn; }
  void Run();  // on any thread; only the first call decodes, and the others wait for it
  void Finish();

 protected:
  const AssetSource source;

 private:
  virtual void Decode() = 0;
  std::mutex _running;
  std::atomic<bool> _done = false;
  const int _madeIn = Clock::Frame();
  std::exception_ptr _failure;
};

class DecodingQueue {
 public:
  explicit DecodingQueue(std::string name);
  void Add(std::weak_ptr<Decoding>);

 private:
  void Work(std::stop_token);
  std::mutex _mutex;
  std::condition_variable_any _added;
  std::deque<std::weak_ptr<Decoding>> _waiting;
  Worker _worker;
};

}  // namespace engine
