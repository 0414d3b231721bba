// Item icons come on white plates, with black padding or with empty margins. This takes all that off.
#pragma once
#include "engine/gpu/texture.h"
#include "kit/engine.h"

namespace IconCleaner {

// Older icons lie in the upper left corner of a larger square.
inline constexpr int kPaddedSide = 128, kImageSide = 91;

// The cleaned icon, which is the given one when nothing had to be cut.
std::shared_ptr<Texture> FitItemIcon(std::shared_ptr<Texture>);

}  // namespace IconCleaner
