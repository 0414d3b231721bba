// QelGroundProbe: where the walkable ground is at a point of the map. It keeps a unit that is under a bridge under it,
// and one that is on the bridge on it.
//
//   if (auto ground = QelGroundProbe::TryGetHeight(at.x, at.z, at.y + 3, 2, at.y)) at.y = ground->height;
//   const float y = QelGroundProbe::TryGetWalkHeight(x, z, serverY).value_or(serverY);
//
// Heights are world Y, and NaN stands for "no hint". Nothing here allocates.
#pragma once
#include "engine/physics/queries.h"
#include "kit/engine.h"

namespace QelGroundProbe {

inline constexpr float ReliableAuthoredYMin = 1.25f;
inline constexpr float RimRadius = 0.38f;  // a unit this near to the edge of a floor still stands on it
inline constexpr float RimDrop = 0.35f;    // ground further below than this may be beside the floor that it stands on

struct Ground {
  float height = 0;
  Vec3 normal{0, 1, 0};
};

// A short look down from a height, for whatever moves.
std::optional<Ground> TryGetHeight(float x, float z, float fromY, float maxDrop, float preferY = NAN);
// A scan of all heights, for placing something.
std::optional<float> TryGetWalkHeight(float x, float z, float authoredY);
// The lowest floor above feet that have sunk in.
std::optional<float> TryStandY(float x, float z, float feetY);
std::optional<Hit> HitsWall(Vec3 feet, float height, float radius, Vec3 dir, float distance);

bool HasHorizontalSupportAt(float x, float z, float floorY, float radius);
// `standsAt` for a unit at the rim of a floor that a ray down its middle misses; otherwise `groundY`.
float KeptOnRim(float x, float z, float groundY, float standsAt);
bool HasHeadroom(float x, float z, float floorY);
bool BuriedInMesh(float x, float y, float z);
float ApplyTerrainFloor(float x, float z, float probed, bool keepDeck);

Terrain* FindTerrain(float x, float z);
std::optional<float> TrySampleTerrain(float x, float z);
std::optional<Vec3> TrySampleTerrainNormal(float x, float z, float surfaceY);
std::optional<float> TrySampleMainTerrain(float x, float z);  // beyond its border too: the border's height

bool IsFloorCollider(const Collider*);
bool IsWalkDeck(const Collider*, Vec3 normal);
inline bool UseAuthoredHint(float authoredY) { return authoredY >= ReliableAuthoredYMin; }

}  // namespace QelGroundProbe
