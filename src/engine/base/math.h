// Vectors, colours, rectangles and boxes. Left-handed space: +X right, +Y up, +Z forward, yaw in degrees.
#pragma once

namespace engine {

using Vec2 = glm::vec2;
using Vec3 = glm::vec3;
using Vec4 = glm::vec4;
using Mat4 = glm::mat4;
using Quat = glm::quat;

struct Color {
  float r = 1, g = 1, b = 1, a = 1;

  bool operator==(const Color&) const = default;
  constexpr Color WithAlpha(float alpha) const { return {r, g, b, alpha}; }
  constexpr Color operator*(const Color& o) const { return {r * o.r, g * o.g, b * o.b, a * o.a}; }
};

// Rgb(0xB89447), Rgb(0x120E0A, 0.96f)
constexpr Color Rgb(uint32_t hex, float alpha = 1) {
  return {((hex >> 16) & 255) / 255.f, ((hex >> 8) & 255) / 255.f, (hex & 255) / 255.f, alpha};
}
inline constexpr Color kWhite{1, 1, 1, 1}, kBlack{0, 0, 0, 1}, kClear{0, 0, 0, 0};

// A rectangle by its lower left corner; y points up.
struct Rect {
  Vec2 pos{0}, size{0};

  bool operator==(const Rect&) const = default;
  Vec2 Max() const { return pos + size; }
  Vec2 Center() const { return pos + size * 0.5f; }
  bool Contains(Vec2 p) const { return p.x >= pos.x && p.y >= pos.y && p.x < pos.x + size.x && p.y < pos.y + size.y; }
};

// An axis-aligned box; empty until something is added.
struct Box {
  Vec3 min{INFINITY}, max{-INFINITY};

  bool Empty() const { return min.x > max.x; }
  Vec3 Center() const { return (min + max) * 0.5f; }
  Vec3 Size() const { return Empty() ? Vec3(0) : max - min; }
  void Add(Vec3 p) {
    min = glm::min(min, p);
    max = glm::max(max, p);
  }
  void Add(const Box& b) {
    min = glm::min(min, b.min);
    max = glm::max(max, b.max);
  }
  Box Moved(const Mat4& by) const;  // the box around the moved corners
};

Quat FromEuler(Vec3 degrees);  // turns about z, then x, then y: Ry*Rx*Rz
Vec3 ToEuler(Quat);            // each in 0..360
inline Quat Yaw(float degrees) { return glm::angleAxis(glm::radians(degrees), Vec3(0, 1, 0)); }
Quat LookRotation(Vec3 forward, Vec3 up = {0, 1, 0});

}  // namespace engine
