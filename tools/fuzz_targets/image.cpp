// Images from outside: either refused with a reason or whole.
#include "engine/gpu/image_file.h"

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
  using namespace engine;
  std::span<const std::byte> file{reinterpret_cast<const std::byte*>(data), size};
  try {
    glm::ivec2 pixels = ImageSize(file);
    if (pixels.x * pixels.y < 1 << 20 && DecodeImage(file).size() != size_t(pixels.x * pixels.y)) __builtin_trap();
  } catch (const ImageError&) {
  }
  return 0;
}
