#include "engine/gpu/image_decoding.h"

#include "engine/base/threads.h"
#include "engine/gpu/image_file.h"

namespace engine {
namespace {

class DecodingQueue {
 public:
  void Add(std::weak_ptr<ImageDecoding> decoding) {
    std::lock_guard lock(_mutex);
    _waiting.push_back(std::move(decoding));
    _added.notify_one();
  }

 private:
  void Work(std::stop_token stop) {
    std::unique_lock lock(_mutex);
    while (_added.wait(lock, stop, [this] { return !_waiting.empty(); }) && !stop.stop_requested()) {
      const std::weak_ptr<ImageDecoding> next = std::move(_waiting.front());
      _waiting.pop_front();
      lock.unlock();
      if (const auto decoding = next.lock()) decoding->Run();
      lock.lock();
    }
  }

  std::mutex _mutex;
  std::condition_variable_any _added;
  std::deque<std::weak_ptr<ImageDecoding>> _waiting;
  Worker _worker{"images", [this](std::stop_token stop) { Work(stop); }};
};

}  // namespace

std::shared_ptr<ImageDecoding> ImageDecoding::Start(const AssetSource& source) {
  static DecodingQueue queue;
  auto decoding = std::make_shared<ImageDecoding>(source);
  queue.Add(decoding);
  return decoding;
}

void ImageDecoding::Run() {
  std::lock_guard lock(_running);
  if (_done) return;
  try {
    _pixels = DecodeImage(_source.bytes);
  } catch (const std::exception&) {
    _failure = std::current_exception();
  }
  _done = true;
}

std::vector<Pixel> ImageDecoding::Take() {
  Run();
  if (_failure) std::rethrow_exception(_failure);
  return std::move(_pixels);
}

}  // namespace engine
