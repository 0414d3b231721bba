#include "engine/physics/character_controller.h"

#include "engine/base/frame_parts.h"
#include "engine/physics/broad_phase.h"
#include "engine/physics/geometry.h"
#include "engine/scene/node.h"

namespace engine {

namespace {

constexpr Vec3 kUp{0, 1, 0};
constexpr float kTiny = 1e-5f;
constexpr float kSunk = 0.002f;  // an overlap deeper than this is undone

// What one move may run into. Triangles are collected once, and then swept against several times.
class Surroundings {
 public:
  struct Contact {
    Hit hit;
    bool onFace = false;  // and not on an edge
  };

  void Collect(const CharacterController& self, const Box& region) {
    _triangles.clear();
    _capsules.clear();
    for (Collider* other : BroadPhase::Near(region, {.layers = self.stoppedBy})) {
      if (other == &self) continue;
      if (other->GetKind() == Collider::Kind::Capsule)
        _capsules.push_back(static_cast<CapsuleCollider*>(other)->InWorld());
      other->AddTriangles(region, _triangles);
    }
    std::erase_if(_triangles, [&](const Triangle& t) { return !Meet(region, t.Bounds()); });
  }

  std::optional<Contact> FirstContact(const Capsule& body, Vec3 dir, float length) const {
    std::optional<Contact> first;
    const auto earlier = [&](const std::optional<Hit>& hit) {
      return hit && (!first || hit->distance < first->hit.distance);
    };
    for (const Triangle& t : _triangles)
      if (const auto hit = Sweep(body, dir, length, t); earlier(hit))
        first = Contact{*hit, glm::dot(hit->normal, glm::normalize(t.Normal())) > 0.999f};
    for (const Capsule& other : _capsules)
      if (const auto hit = Sweep(body, dir, length, other); earlier(hit)) first = Contact{*hit, true};
    return first;
  }

  // The way out of the deepest overlap; zero without one.
  Vec3 WayOut(const Capsule& body) const {
    Vec3 deepest(0);
    const auto consider = [&](const Gap& gap, float reach, Vec3 whenCrossing) {
      const float between = gap.Length();
      if (reach - between <= std::max(kSunk, glm::length(deepest))) return;
      deepest = (between > kTiny ? (gap.onAxis - gap.onOther) / between : whenCrossing) * (reach - between);
    };
    const Vec3 middle = (body.from + body.to) * 0.5f;
    for (const Triangle& t : _triangles)
      if (glm::dot(middle - t.a, t.Normal()) > 0)
        consider(GapBetween(body, t), body.radius, glm::normalize(t.Normal()));
    for (const Capsule& other : _capsules) consider(GapBetween(body, other), body.radius + other.radius, {1, 0, 0});
    return deepest;
  }

 private:
  std::vector<Triangle> _triangles;
  std::vector<Capsule> _capsules;
};

// The passes of one move. Each takes the body where it is and gives where it ends.
struct Mover {
  const Surroundings& around;
  float stepOffset;
  float walkableY;  // the least Y of a normal that it can stand on

  static float Feet(const Capsule& body) { return body.from.y - body.radius; }

  Capsule Freed(Capsule body) const {
    for (int round = 0; round < 4; ++round) {
      const Vec3 out = around.WayOut(body);
      const float depth = glm::length(out);
      if (depth == 0) break;
      // Ground lifts straight up, or standing on a slope would drift downhill.
      body = Shifted(body, out.y >= walkableY * depth ? kUp * (depth * depth / out.y) : out);
    }
    return body;
  }

  Capsule Straight(const Capsule& body, Vec3 dir, float length) const {
    if (length < kTiny) return body;
    const auto contact = around.FirstContact(body, dir, length);
    return Shifted(body, dir * (contact ? contact->hit.distance : length));
  }

  // Goes on along whatever it meets: up what is walkable, level along the rest.
  Capsule Slid(Capsule body, Vec3 wanted) const {
    Vec3 left = wanted;
    for (int round = 0; round < 4 && glm::dot(left, wanted) > kTiny * kTiny; ++round) {
      const float length = glm::length(left);
      const Vec3 dir = left / length;
      const auto contact = around.FirstContact(body, dir, length);
      if (!contact) return Shifted(body, left);
      body = Shifted(body, dir * contact->hit.distance);
      left = dir * (length - contact->hit.distance);
      Vec3 normal = contact->hit.normal;
      if (normal.y < walkableY) {
        normal.y = left.y = 0;
        if (glm::length(normal) < kTiny) break;
        normal = glm::normalize(normal);
      }
      left -= normal * glm::dot(left, normal);
    }
    return body;
  }

  // Up by a step's height, across, and down again. Nothing when that ends on something too high or too steep.
  std::optional<Capsule> Stepped(const Capsule& start, Vec3 across, float down) const {
    const Capsule above = Slid(Straight(start, kUp, stepOffset), across);
    const float drop = Feet(above) - Feet(start) + down;
    const auto landing = around.FirstContact(above, -kUp, drop);
    if (!landing) return Shifted(above, -kUp * drop);
    const Capsule end = Shifted(above, -kUp * landing->hit.distance);
    if (Feet(end) <= Feet(start) + kSunk) return end;
    if (landing->onFace ? landing->hit.normal.y < walkableY : landing->hit.point.y > Feet(start) + stepOffset + kSunk)
      return std::nullopt;
    return end;
  }

  Capsule Moved(Capsule body, Vec3 delta) const {
    const Vec3 across(delta.x, 0, delta.z);
    const float down = std::max(-delta.y, 0.f);
    body = Straight(Freed(body), kUp, delta.y);
    if (glm::length(across) < kTiny) return Straight(body, -kUp, down);
    const auto progress = [&](const Capsule& end) { return glm::dot(end.from - body.from, across); };
    const std::optional<Capsule> stepped = Stepped(body, across, down);
    if (stepped && progress(*stepped) > 0.99f * glm::dot(across, across)) return *stepped;
    // What has stopped the lifted body may be a lintel that it can walk under.
    const Capsule level = Straight(Slid(body, across), -kUp, down);
    return stepped && progress(*stepped) > progress(level) ? *stepped : level;
  }
};

}  // namespace

void CharacterController::Move(Vec3 delta) {
  const FramePartTimer timer(FramePart::Physics);
  if (!Running() || !IsFinite(delta)) return;
  // The skin widens the body and leaves its tips where they are, so that the feet stand on the ground itself.
  const Capsule shape = InWorld();
  const Vec3 middle = (shape.from + shape.to) * 0.5f;
  const Vec3 half = kUp * std::max(glm::distance(shape.from, shape.to) / 2 - skinWidth, 0.f);
  const Capsule body{middle - half, middle + half, shape.radius + skinWidth};

  static Surroundings around;
  around.Collect(*this, Grown(BoundsOf(body), glm::length(delta) + stepOffset + body.radius));
  constexpr float kRounding = 1e-3f;  // a slope at the very limit is walkable
  const Mover mover{around, stepOffset, std::cos(glm::radians(slopeLimit)) - kRounding};
  node().SetWorldPos(node().WorldPos() + (mover.Moved(body, delta).from - body.from));
}

}  // namespace engine
