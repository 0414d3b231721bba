/*
 * Decodes each content at most once, on the queue's thread or whichever thread asks first, and
 * keeps a thrown exception until Finish passes it on.
 */
#include "engine/assets/decoding.h"

namespace engine {

void Decoding::Run() {
  std::lock_guard lock(_running);
  if (_done) return;
  try {
    Decode();
  } catch (const std::exception&) {
    _failure = std::current_exception();
  }
  _done = true;
}

void Decoding::Finish() {
  Run();
  if (_failure) std::rethrow_exception(_failure);
}

DecodingQueue::DecodingQueue(std::string name)
    : _worker(std::move(name), [this](std::stop_token stop) { Work(stop); }) {}

void DecodingQueue::Add(std::weak_ptr<Decoding> decoding) {
  std::lock_guard lock(_mutex);
  _waiting.push_back(std::move(decoding));
  _added.notify_one();
}

void DecodingQueue::Work(std::stop_token stop) {
  std::unique_lock lock(_mutex);
  while (_added.wait(lock, stop, [this] { return !_waiting.empty(); }) && !stop.stop_requested()) {
    const std::weak_ptr<Decoding> next = std::move(_waiting.front());
    _waiting.pop_front();
    // Unlocked while decoding, so that Add never waits for a long decode. The strong pointer is
    // dropped before the lock is taken again.
    lock.unlock();
    if (const auto decoding = next.lock()) decoding->Run();
    lock.lock();
  }
}

}  // namespace engine
