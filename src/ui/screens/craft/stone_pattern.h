#pragma once
#include "engine/gpu/texture.h"
#include "kit/engine.h"

// The spiral of stone in the slot for chaotic pieces. It is painted once.
std::shared_ptr<Texture> StonePattern();
