// The pixels of an image file, decoded beside the main thread.
//
//   auto decoding = ImageDecoding::Start(source);
//   if (decoding->Done()) pixels = decoding->Take();   // Take alone waits for them
#pragma once
#include "engine/assets/decoding.h"
#include "engine/gpu/texture.h"

namespace engine {

class ImageDecoding : public Decoding {
 public:
  static std::shared_ptr<ImageDecoding> Start(const AssetSource&);
  using Decoding::Decoding;
  std::vector<Pixel> Take();  // throws ImageError

 private:
  void Decode() override;
  std::vector<Pixel> _pixels;
};

}  // namespace engine
