#pragma once
#include "engine/gpu/texture.h"
#include "kit/engine.h"

namespace engine {
struct Sprite;
}

// The small square images that clans and players register as their marks.
namespace QelClanMarkDecoder {
std::shared_ptr<Sprite> ToSprite(std::span<const uint8_t> raw);  // none when it is no such image

// The same without a sprite: side x side pixels, bottom row first. Empty when it is no such image.
std::vector<Pixel> Pixels(std::span<const uint8_t> raw);
}  // namespace QelClanMarkDecoder
