#include "engine/physics/geometry.h"

namespace engine {

namespace {

constexpr Vec3 kAxes[] = {{1, 0, 0}, {0, 1, 0}, {0, 0, 1}};
constexpr float kTouch = 1e-4f;  // shapes nearer than this touch

// Whether a box and a triangle lie on two sides of a plane with this normal.
bool Separated(const Box& box, const Triangle& t, Vec3 normal) {
  const auto along = [&](Vec3 vertex) { return glm::dot(vertex - box.Center(), normal); };
  const auto [first, last] = std::minmax({along(t.a), along(t.b), along(t.c)});
  const float reach = glm::dot(box.Size() * 0.5f, glm::abs(normal));
  return first > reach || last < -reach;
}

float Share(float part, float whole) { return whole > 1e-12f ? std::clamp(part / whole, 0.f, 1.f) : 0; }

Gap GapBetweenLines(Vec3 from, Vec3 to, Vec3 otherFrom, Vec3 otherTo) {
  const Vec3 u = to - from;
  const Vec3 v = otherTo - otherFrom;
  const Vec3 apart = from - otherFrom;
  const float uu = glm::dot(u, u), uv = glm::dot(u, v), vv = glm::dot(v, v);
  const float ua = glm::dot(u, apart), va = glm::dot(v, apart);
  const float unbounded = Share(uv * va - ua * vv, uu * vv - uv * uv);
  const float onOther = Share(uv * unbounded + va, vv);
  return {from + u * Share(uv * onOther - ua, uu), otherFrom + v * onOther};
}

// Whether a point lies straight in front of the triangle or behind it.
bool Over(Vec3 point, const Triangle& t, Vec3 normal) {
  const auto inside = [&](Vec3 from, Vec3 to) { return glm::dot(glm::cross(to - from, point - from), normal) >= 0; };
  return inside(t.a, t.b) && inside(t.b, t.c) && inside(t.c, t.a);
}

// The distance between two convex shapes is a convex function of the way that one of them has come. So Newton's method
// never steps past the first touch, and shapes that have stopped closing in never meet.
template <class Other>
std::optional<Hit> Approach(const Capsule& capsule, Vec3 dir, float length, const Other& other, float otherRadius,
                            Vec3 normalWhenCrossing) {
  constexpr int kMostSteps = 24;
  constexpr float kGrazing = 1e-3f;
  float come = 0;
  for (int step = 0; step < kMostSteps && come <= length; ++step) {
    const Gap gap = GapBetween(Shifted(capsule, dir * come), other);
    const float between = gap.Length();
    const Vec3 normal = between > kTouch ? (gap.onAxis - gap.onOther) / between : normalWhenCrossing;
    const float closing = -glm::dot(normal, dir);
    if (!(closing > kGrazing)) return std::nullopt;
    const float free = between - capsule.radius - otherRadius;
    if (free <= 2 * kTouch) return Hit{.point = gap.onOther + normal * otherRadius, .normal = normal, .distance = come};
    come += (free - kTouch) / closing;
  }
  return std::nullopt;
}

}  // namespace

void RayHits::Add(float distance, Vec3 normal) {
  if (!(distance >= 0 && distance <= length)) return;
  if (nearestOnly) {
    length = distance;
    count = 0;
  }
  if (count < buffer.size()) buffer[count++] = {collider, from + dir * distance, glm::normalize(normal), distance};
}

// A plane that separates two convex shapes can be laid along two of their edges.
bool Meet(const Box& box, const Triangle& t) {
  const Vec3 edges[] = {kAxes[0], kAxes[1], kAxes[2], t.b - t.a, t.c - t.b, t.a - t.c};
  for (size_t a = 0; a < std::size(edges); ++a)
    for (size_t b = 0; b < a; ++b)
      if (Separated(box, t, glm::cross(edges[a], edges[b]))) return false;
  return true;
}

bool Meet(const Box& box, const Capsule& capsule) {
  auto [from, to, radius] = capsule;
  const auto distance = [&](Vec3 point) { return glm::distance(point, glm::clamp(point, box.min, box.max)); };
  for (int step = 0; step < 30; ++step) {  // the distance has one minimum along the axis: the higher third can go
    const Vec3 third = (to - from) / 3.f;
    if (distance(from + third) < distance(to - third))
      to -= third;
    else
      from += third;
  }
  return distance(from) <= radius;
}

std::optional<RaySpan> RayThroughBox(Vec3 from, Vec3 dir, const Box& box) {
  RaySpan span;
  for (int axis = 0; axis < 3; ++axis) {
    if (dir[axis] == 0) {
      if (from[axis] < box.min[axis] || from[axis] > box.max[axis]) return std::nullopt;
      continue;
    }
    const float atMin = (box.min[axis] - from[axis]) / dir[axis];
    const float atMax = (box.max[axis] - from[axis]) / dir[axis];
    if (const float enter = std::min(atMin, atMax); enter > span.enter) {
      span.enter = enter;
      span.enterAxis = axis;
    }
    span.leave = std::min(span.leave, std::max(atMin, atMax));
  }
  if (span.enter > span.leave || span.leave < 0) return std::nullopt;
  return span;
}

std::optional<float> RayOnFront(Vec3 from, Vec3 dir, const Triangle& t) {
  constexpr float kSeam = 1e-5f;  // triangles overlap by this share, so that no ray slips through between two
  const Vec3 ab = t.b - t.a;
  const Vec3 ac = t.c - t.a;
  const Vec3 across = glm::cross(dir, ac);
  const float facing = glm::dot(ab, across);
  if (!(facing > 0)) return std::nullopt;
  const Vec3 offset = from - t.a;
  const Vec3 up = glm::cross(offset, ab);
  const float u = glm::dot(offset, across) / facing;
  const float v = glm::dot(dir, up) / facing;
  if (!(u >= -kSeam && v >= -kSeam && u + v <= 1 + kSeam)) return std::nullopt;
  return glm::dot(ac, up) / facing;
}

Gap GapBetween(const Capsule& capsule, const Triangle& t) {
  Gap nearest = GapBetweenLines(capsule.from, capsule.to, t.a, t.b);
  const auto consider = [&](const Gap& gap) {
    if (gap.Length() < nearest.Length()) nearest = gap;
  };
  consider(GapBetweenLines(capsule.from, capsule.to, t.b, t.c));
  consider(GapBetweenLines(capsule.from, capsule.to, t.c, t.a));

  const Vec3 normal = glm::normalize(t.Normal());  // NaN without an area: then no point is over it
  const float fromHeight = glm::dot(capsule.from - t.a, normal);
  const float toHeight = glm::dot(capsule.to - t.a, normal);
  if (Over(capsule.from, t, normal)) consider({capsule.from, capsule.from - normal * fromHeight});
  if (Over(capsule.to, t, normal)) consider({capsule.to, capsule.to - normal * toHeight});
  if (fromHeight * toHeight < 0) {
    const Vec3 crossing = glm::mix(capsule.from, capsule.to, fromHeight / (fromHeight - toHeight));
    if (Over(crossing, t, normal)) return {crossing, crossing};
  }
  return nearest;
}

Gap GapBetween(const Capsule& a, const Capsule& b) { return GapBetweenLines(a.from, a.to, b.from, b.to); }

std::optional<Hit> Sweep(const Capsule& capsule, Vec3 dir, float length, const Triangle& t) {
  const Vec3 front = t.Normal();
  if (!(glm::dot(front, dir) < 0)) return std::nullopt;
  return Approach(capsule, dir, length, t, 0, glm::normalize(front));
}

std::optional<Hit> Sweep(const Capsule& capsule, Vec3 dir, float length, const Capsule& other) {
  return Approach(capsule, dir, length, other, other.radius, dir);
}

}  // namespace engine
