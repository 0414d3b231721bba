/*
 * Finds floors with vertical rays through the map's colliders and sets them against the terrain's
 * height. For a moving unit, TryGetHeight takes the floor near the preferred height or else the
 * highest; for placing, TryGetWalkHeight sorts the floors of one long ray into a FloorStack and
 * picks from that. Both pass the pick through ApplyTerrainFloor, which may drop it to the terrain,
 * and, given a height to hold on to, through KeptOnRim. The casts share hitBuffer, so hits must be
 * used or copied before a helper casts again.
 */
#include "world/units/ground_probe.h"

#include "engine/render/terrain.h"
#include "engine/scene/node.h"
#include "model/zones/physics_layers.h"

namespace QelGroundProbe {

namespace {

// Also the size of a FloorStack, which therefore has room for whatever one cast can return.
constexpr size_t kMostHits = 96;
constexpr Vec3 kUp{0, 1, 0};
constexpr ColliderFilter kMap{.layers = QelPhysicsLayers::MapMask};

// The least Y of a normal, for a surface to count at all, to be the top one, and to be a deck.
constexpr float kFloorNormalY = 0.18f, kTopNormalY = 0.2f, kDeckNormalY = 0.22f;
constexpr float kSameHeight = 0.05f;

// Kept from call to call: filling new ones with defaults would cost as much as the ray.
std::array<Hit, kMostHits> hitBuffer;

// The result holds until the next cast.
std::span<const Hit> Cast(Vec3 from, Vec3 dir, float length) {
  return Physics::RayAll(from, dir, length, kMap, hitBuffer);
}

bool IsFloor(const Hit& hit, float leastNormalY) {
  return IsFloorCollider(hit.collider) && hit.normal.y >= leastNormalY;
}

const Hit* HighestFloor(std::span<const Hit> hits, float leastNormalY, float low = -INFINITY, float high = INFINITY) {
  const Hit* highest = nullptr;
  for (const Hit& hit : hits)
    if (IsFloor(hit, leastNormalY) && hit.point.y >= low && hit.point.y <= high)
      if (!highest || hit.point.y > highest->point.y) highest = &hit;
  return highest;
}

struct Surface {
  Ground ground;
  bool deck = false;
};

// With preferY 10 the window is 6 to 12.5, so a bridge at 14 is passed over. A floor from the
// window is marked as deck whatever it is made of, which makes ApplyTerrainFloor leave it alone.
std::optional<Surface> ChooseSurface(std::span<const Hit> hits, float preferY) {
  // A floor about the preferred height wins. That also keeps a unit under a bridge on the floor that it stands on.
  if (!std::isnan(preferY))
    if (const Hit* about = HighestFloor(hits, kFloorNormalY, preferY - 4, preferY + 2.5f))
      return Surface{{about->point.y, about->normal}, true};

  const Hit* top = HighestFloor(hits, kTopNormalY);
  if (!top) return std::nullopt;
  const auto atTop = [&](const Hit& hit) { return std::abs(hit.point.y - top->point.y) <= kSameHeight; };
  // Where surfaces lie within kSameHeight of the top, the first in the list decides about the
  // deck. The search can't fail, as top itself matches.
  return Surface{{top->point.y, top->normal}, IsWalkDeck(std::ranges::find_if(hits, atTop)->collider, top->normal)};
}

// Four rays around the point, not one through it; a single hit will do. They run from 0.25 above
// floorY to 2.25 below, and mostBelow narrows that.
bool HasFloorAround(float x, float z, float floorY, float radius, float mostBelow) {
  for (const Vec2 side : {Vec2(radius, 0), Vec2(-radius, 0), Vec2(0, radius), Vec2(0, -radius)}) {
    const auto hits = Cast({x + side.x, floorY + 0.25f, z + side.y}, -kUp, 2.5f);
    if (HighestFloor(hits, kFloorNormalY, floorY - mostBelow)) return true;
  }
  return false;
}

// All floors above a point of the map, lowest first.
class FloorStack {
 public:
  struct Floor {
    float y;
    bool deck;
  };

  FloorStack(float x, float z) : _x(x), _z(z) {
    for (const Hit& hit : Cast({x, 48, z}, -kUp, 110)) {
      if (!IsFloor(hit, kFloorNormalY)) continue;
      // Insertion keeps the stack sorted: with 2 and 9 in it, a hit at 5 moves 9 up one slot and
      // takes its place.
      int at = _count++;
      for (; at > 0 && _floors[at - 1].y > hit.point.y; --at) _floors[at] = _floors[at - 1];
      _floors[at] = {hit.point.y, IsWalkDeck(hit.collider, hit.normal)};
    }
  }

  bool Empty() const { return _count == 0; }

  Floor PickWalkDeck() const {
    const std::optional<float> terrain = TrySampleTerrain(_x, _z);
    const auto taken = HighestWalkable(INFINITY, terrain);
    if (!taken) return terrain ? Floor{*terrain, false} : Top();
    return HasHorizontalSupportAt(_x, _z, taken->y, 0.42f) ? *taken : PickFloorBelow(taken->y, terrain);
  }

  Floor PickNear(float hint) const {
    constexpr float kReach = 1.75f;
    std::optional<Floor> nearest, step;
    for (int i = 0; i < _count; ++i) {
      const Floor& floor = _floors[i];
      const float away = std::abs(floor.y - hint);
      if (away > kReach || !Walkable(i)) continue;
      if (!nearest || away < std::abs(nearest->y - hint)) nearest = floor;
      // The floors come lowest first, so the first match is the lowest that isn't noticeably under
      // the hint.
      if (!step && floor.y >= hint - 0.2f) step = floor;
    }
    // With hint 10 and floors at 9.1 and 11.5, the nearest is 9.1, but it lies more than 0.8 under
    // the hint, so the step at 11.5 wins.
    Floor choice = !nearest ? Top() : step && nearest->y < hint - 0.8f ? *step : *nearest;
    choice.deck |= std::abs(choice.y - hint) <= kReach;
    return choice;
  }

 private:
  // Needs a stack that isn't empty, which TryGetWalkHeight checks before it picks.
  Floor Top() const { return _floors[_count - 1]; }

  bool Walkable(int i) const {
    // Of two sheets less than 7 cm apart, the lower is taken as covered by the upper.
    const bool covered = i + 1 < _count && _floors[i + 1].y - _floors[i].y < 0.07f;
    return !covered && (_floors[i].deck || HasHeadroom(_x, _z, _floors[i].y));
  }

  std::optional<Floor> HighestWalkable(float below, std::optional<float> terrain) const {
    constexpr float kHighestWithoutDeck = 10.5f;  // above the terrain
    for (int i = _count - 1; i >= 0; --i) {
      const Floor& floor = _floors[i];
      const bool tooHigh = !floor.deck && terrain && floor.y > *terrain + kHighestWithoutDeck;
      if (floor.y < below && !tooHigh && Walkable(i)) return floor;
    }
    return std::nullopt;
  }

  // A floor must lie more than RimDrop lower, or else the terrain more than 0.5 lower; failing
  // both, the height stays as it was.
  Floor PickFloorBelow(float currentY, std::optional<float> terrain) const {
    if (const auto below = HighestWalkable(currentY - RimDrop, terrain)) return *below;
    return {terrain && *terrain < currentY - 0.5f ? *terrain : currentY, false};
  }

  float _x, _z;
  std::array<Floor, kMostHits> _floors;
  int _count = 0;
};

float HeightOf(const Terrain& terrain, float x, float z) { return terrain.SampleHeight(x, z) + terrain.Origin().y; }

}  // namespace

std::optional<Ground> TryGetHeight(float x, float z, float fromY, float maxDrop, float preferY) {
  // From fromY 10 with maxDrop 2 the ray runs from 12 down to 6.
  const std::optional<Surface> surface = ChooseSurface(Cast({x, fromY + 2, z}, -kUp, maxDrop + 4), preferY);
  const std::optional<float> found = surface ? surface->ground.height : TrySampleTerrain(x, z);
  if (!found) return std::nullopt;

  const float height = KeptOnRim(x, z, ApplyTerrainFloor(x, z, *found, surface && surface->deck), preferY);
  // The surface's normal holds just as long as the height is still its own; after a shift the
  // terrain is asked.
  if (surface && std::abs(height - *found) < kSameHeight) return Ground{height, surface->ground.normal};
  return Ground{height, TrySampleTerrainNormal(x, z, height).value_or(kUp)};
}

std::optional<float> TryGetWalkHeight(float x, float z, float authoredY) {
  const FloorStack floors(x, z);
  if (floors.Empty()) return TrySampleTerrain(x, z);
  if (!UseAuthoredHint(authoredY)) {
    const auto floor = floors.PickWalkDeck();
    return ApplyTerrainFloor(x, z, floor.y, floor.deck || floor.y > 0.5f);
  }
  const auto floor = floors.PickNear(authoredY);
  return KeptOnRim(x, z, ApplyTerrainFloor(x, z, floor.y, floor.deck), authoredY);
}

std::optional<float> TryStandY(float x, float z, float feetY) {
  float lowest = INFINITY;
  for (const Hit& hit : Cast({x, feetY + 8, z}, -kUp, 16))
    if (IsFloor(hit, kTopNormalY) && hit.point.y >= feetY - 0.08f) lowest = std::min(lowest, hit.point.y);
  // A floor within 6 cm of the feet means that they stand on it already. Feet at 3 under floors at
  // 3.5 and 6 give 3.5.
  if (lowest == INFINITY || lowest <= feetY + 0.06f) return std::nullopt;
  return lowest;
}

std::optional<Hit> HitsWall(Vec3 feet, float height, float radius, Vec3 dir, float distance) {
  if (distance <= 0.0001f || glm::dot(dir, dir) < 0.0001f) return std::nullopt;
  const float low = radius + 0.05f;
  // Height 1.8 and radius 0.3 give centres at 0.35 and 1.5 and a radius of 0.255, so the capsule's
  // end hangs about 0.1 above the feet and doesn't scrape level ground. For a very short body the
  // upper centre is held at the lower.
  const Capsule body{feet + kUp * low, feet + kUp * std::max(height - radius, low), radius * 0.85f};
  std::optional<Hit> nearest;
  for (const Hit& hit : Physics::SweepAll(body, glm::normalize(dir), distance + 0.05f, kMap, hitBuffer)) {
    const Collider::Kind kind = hit.collider->GetKind();
    const bool wall =
        (kind == Collider::Kind::Terrain || kind == Collider::Kind::Mesh) && std::abs(hit.normal.y) < 0.45f;
    if (wall && (!nearest || hit.distance < nearest->distance)) nearest = hit;
  }
  return nearest;
}

bool HasHorizontalSupportAt(float x, float z, float floorY, float radius) {
  return HasFloorAround(x, z, floorY, radius, 0.55f);
}

// The lower ground itself must not count as the rim, or a unit that has stepped down half a metre walks on in the air.
float KeptOnRim(float x, float z, float groundY, float standsAt) {
  // A NaN in standsAt fails the comparison and leaves groundY as it is.
  return groundY < standsAt - RimDrop && HasFloorAround(x, z, standsAt, RimRadius, RimDrop) ? standsAt : groundY;
}

bool HasHeadroom(float x, float z, float floorY) {
  // Looks from 0.3 to 2 above the floor, and takes just the faces that point down for a ceiling.
  return std::ranges::none_of(Cast({x, floorY + 0.3f, z}, kUp, 1.7f),
                              [](const Hit& hit) { return hit.normal.y < -0.2f; });
}

bool BuriedInMesh(float x, float y, float z) {
  const auto isMesh = [](const Collider& collider) { return collider.GetKind() == Collider::Kind::Mesh; };
  const Capsule body{{x, y + 0.35f, z}, {x, y + 1.45f, z}, 0.28f};
  std::array<Collider*, 1> met;
  return !Physics::Overlap(body, {.layers = kMap.layers, .wanted = isMesh}, met).empty();
}

float ApplyTerrainFloor(float x, float z, float probed, bool keepDeck) {
  const bool known = probed > -INFINITY;
  if (known && keepDeck) return probed;
  const std::optional<float> terrain = TrySampleTerrain(x, z);
  if (!terrain) return probed;
  if (!known) return *terrain;
  const float above = probed - *terrain;
  // A floor below the terrain passes too, since above is negative then. One 7 above it stays only
  // if a body on the terrain would be stuck in a mesh.
  const bool plausible = above <= 0.55f || (above <= 6 && HasHeadroom(x, z, probed)) || BuriedInMesh(x, *terrain, z);
  return plausible ? probed : *terrain;
}

Terrain* FindTerrain(float x, float z) {
  Terrain* found = nullptr;
  All<Terrain>([&](Terrain& terrain) {
    if (!found && terrain.Running() && terrain.heights && terrain.Contains(x, z)) found = &terrain;
  });
  return found;
}

std::optional<float> TrySampleTerrain(float x, float z) {
  const Terrain* terrain = FindTerrain(x, z);
  if (!terrain) return std::nullopt;
  return HeightOf(*terrain, x, z);
}

std::optional<Vec3> TrySampleTerrainNormal(float x, float z, float surfaceY) {
  const Terrain* terrain = FindTerrain(x, z);
  if (!terrain || std::abs(HeightOf(*terrain, x, z) - surfaceY) > 0.4f) return std::nullopt;
  if (terrain->size.x < 0.01f || terrain->size.z < 0.01f) return std::nullopt;
  const Vec3 share = glm::clamp((Vec3(x, 0, z) - terrain->Origin()) / terrain->size, 0.f, 1.f);
  return terrain->SampleNormal(share.x, share.z);
}

std::optional<float> TrySampleMainTerrain(float x, float z) {
  const Ref<Terrain> terrain = Terrain::Main();
  // The sum is NaN or infinite as soon as x or z is, so one test covers both.
  if (!terrain || !terrain->heights || !std::isfinite(x + z)) return std::nullopt;
  return HeightOf(*terrain, x, z);
}

bool IsFloorCollider(const Collider* collider) { return collider && collider->GetKind() != Collider::Kind::Capsule; }

bool IsWalkDeck(const Collider* collider, Vec3 normal) {
  return IsFloorCollider(collider) && collider->GetKind() != Collider::Kind::Terrain && normal.y >= kDeckNormalY;
}

}  // namespace QelGroundProbe
