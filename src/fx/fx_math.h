// QelFxMath: directions, angles and colours as the data of effects has them.
#pragma once
#include "engine/base/math.h"
#include "kit/engine.h"

namespace QelFxMath {

inline constexpr float FlyingSpeedFallback = 20;  // metres per second
inline constexpr Vec3 Right{1, 0, 0};
inline constexpr Vec3 Up{0, 1, 0};
inline constexpr Vec3 Forward{0, 0, 1};
inline constexpr Quat NoRotation{1, 0, 0, 0};

inline float SquaredLength(Vec3 v) { return glm::dot(v, v); }

// Zero for a vector that is too short to have a direction.
inline Vec3 Normalized(Vec3 v) {
  const float length = glm::length(v);
  return length > 1e-5f ? v / length : Vec3(0);
}

// The direction along the ground; forward for one that points straight up or down.
inline Vec3 Flat(Vec3 v) {
  v.y = 0;
  return SquaredLength(v) <= 1e-12f ? Forward : Normalized(v);
}

inline float Alpha255(float x) { return x > 0 ? std::floor(std::min(x, 1.f) * 255) / 255 : 0; }

inline Color FromArgb(uint32_t argb) { return Rgb(argb, float(argb >> 24) / 255); }

// The number that a material takes as "_SrcBlend" or "_DstBlend" for the data's blend factor.
inline int MapBlend(int factor) {
  enum { Zero, One, TargetColor, SourceColor, OneMinusTargetColor, SourceAlpha, OneMinusSourceColor };
  enum { TargetAlpha = 7, OneMinusTargetAlpha = 8, OneMinusSourceAlpha = 10 };
  constexpr int kFactors[] = {Zero,        One,
                              SourceColor, OneMinusSourceColor,
                              SourceAlpha, OneMinusSourceAlpha,
                              TargetAlpha, OneMinusTargetAlpha,
                              TargetColor, OneMinusTargetColor};
  return factor >= 1 && factor <= 10 ? kFactors[factor - 1] : One;
}

// Turns about x, then y, then z.
inline Quat EulerD3D(Vec3 radians) {
  return glm::angleAxis(radians.z, Forward) * glm::angleAxis(radians.y, Up) * glm::angleAxis(radians.x, Right);
}

inline float AngleOf(float cosine) { return std::acos(std::clamp(cosine, -1.f, 1.f)); }

// The shortest turn that takes +Z to the direction.
inline Quat FromZ(Vec3 direction) {
  if (SquaredLength(direction) < 1e-12f) return NoRotation;
  direction = glm::normalize(direction);
  const Vec3 axis = glm::cross(Forward, direction);
  if (SquaredLength(axis) < 1e-12f) return direction.z > 0 ? NoRotation : glm::angleAxis(glm::pi<float>(), Up);
  return glm::angleAxis(AngleOf(direction.z), glm::normalize(axis));
}

// As FromZ, with the axis from one direction and the angle from another.
inline Quat FromZBoard(Vec3 bundleDir, Vec3 boardDir) {
  const Vec3 axis = glm::trunc(glm::cross(Forward, bundleDir) * 10000.f);
  const float cosine = SquaredLength(boardDir) <= 1e-12f ? 1 : Normalized(boardDir).z;
  return glm::angleAxis(AngleOf(cosine), axis == Vec3(0) ? Up : glm::normalize(axis));
}

}  // namespace QelFxMath
