// The pixels of an image file, decoded beside the main thread.
//
//   auto decoding = ImageDecoding::Start(source);
//   if (decoding->Done()) pixels = decoding->Take();   // Take alone waits for them
#pragma once
#include "engine/gpu/texture.h"

namespace engine {

class ImageDecoding {
 public:
  // It is given up when nobody holds it any more.
  static std::shared_ptr<ImageDecoding> Start(const AssetSource&);
  explicit ImageDecoding(const AssetSource& source) : _source(source) {}

  bool Done() const { return _done; }
  void Run();                 // on any thread; only the first call decodes, and the others wait for it
  std::vector<Pixel> Take();  // throws ImageError

 private:
  AssetSource _source;
  std::mutex _running;
  std::atomic<bool> _done = false;
  std::vector<Pixel> _pixels;
  std::exception_ptr _failure;
};

}  // namespace engine
