/*
 * Start puts a decoding on one queue shared by all images; Decode fills _pixels, and Take calls
 * Finish before moving them out, so they can be had once.
 */
#include "engine/gpu/image_decoding.h"

#include "engine/gpu/image_file.h"

namespace engine {

std::shared_ptr<ImageDecoding> ImageDecoding::Start(const AssetSource& source) {
  static DecodingQueue queue("images");
  auto decoding = std::make_shared<ImageDecoding>(source);
  queue.Add(decoding);
  return decoding;
}

void ImageDecoding::Decode() { _pixels = DecodeImage(source.bytes); }

std::vector<Pixel> ImageDecoding::Take() {
  Finish();
  return std::move(_pixels);
}

}  // namespace engine
