// Image files (PNG, JPEG, TGA) to pixels and back. Rows from the bottom up.
#pragma once
#include "engine/gpu/texture.h"

namespace engine {

struct ImageError : std::runtime_error {
  using std::runtime_error::runtime_error;
};

// From the file's head; throws ImageError when it is no image, or one larger than 8192 pixels a side.
glm::ivec2 ImageSize(std::span<const std::byte> file);
std::vector<Pixel> DecodeImage(std::span<const std::byte> file);

}  // namespace engine
