#include "engine/base/math.h"

namespace engine {

Box Box::Moved(const Mat4& by) const {
  if (Empty()) return *this;
  // The extent of a turned box along each axis is the sum of its edges' shares.
  Vec3 center = Vec3(by * Vec4(Center(), 1)), half = Size() * 0.5f;
  Vec3 reach = glm::abs(Vec3(by[0])) * half.x + glm::abs(Vec3(by[1])) * half.y + glm::abs(Vec3(by[2])) * half.z;
  return {center - reach, center + reach};
}

Quat FromEuler(Vec3 degrees) {
  Vec3 r = glm::radians(degrees);
  return glm::angleAxis(r.y, Vec3(0, 1, 0)) * glm::angleAxis(r.x, Vec3(1, 0, 0)) * glm::angleAxis(r.z, Vec3(0, 0, 1));
}

Vec3 ToEuler(Quat q) {
  glm::mat3 m = glm::mat3_cast(glm::normalize(q));
  float sinX = glm::clamp(-m[2][1], -1.f, 1.f);
  Vec3 r;
  r.x = std::asin(sinX);
  if (std::abs(sinX) < 0.99999f) {
    r.y = std::atan2(m[2][0], m[2][2]);
    r.z = std::atan2(m[0][1], m[1][1]);
  } else {  // looking straight up or down: only the sum of the two turns is known
    r.y = std::atan2(-m[0][2], m[0][0]);
    r.z = 0;
  }
  Vec3 degrees = glm::degrees(r);
  for (int i = 0; i < 3; ++i)
    if (degrees[i] < 0) degrees[i] += 360;
  return degrees;
}

Quat LookRotation(Vec3 forward, Vec3 up) {
  if (glm::dot(forward, forward) < 1e-12f) return Quat(1, 0, 0, 0);
  Vec3 z = glm::normalize(forward), x = glm::cross(up, z);
  x = glm::dot(x, x) < 1e-12f ? Vec3(1, 0, 0) : glm::normalize(x);
  return glm::quat_cast(glm::mat3(x, glm::cross(z, x), z));
}

}  // namespace engine
