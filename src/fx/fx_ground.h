// QelFxGround: the surface that an effect lies on.
#pragma once
#include "engine/base/math.h"
#include "kit/engine.h"

namespace QelFxGround {

struct Ground {
  float y = 0;
  Vec3 normal{0, 1, 0};
};

// The map's topmost surface about a point; where the map has none, the lowest of anything that is no unit.
std::optional<Ground> TryGroundY(Vec3 pos);

inline float HeightAt(float x, float z, float fallbackY) {
  const auto ground = TryGroundY({x, fallbackY, z});
  return ground ? ground->y : fallbackY;
}

}  // namespace QelFxGround
