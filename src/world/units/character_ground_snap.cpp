/*
 * Finds the height of the surface at a point and stands a body on it by its lowest body part, not
 * by its pivot. A height hint that can't be relied on becomes NaN, and the probes are then asked
 * without a preferred height. ResolveSurfaceYRaw takes the first probe that answers,
 * ResolveSurfaceY weighs that answer against the hint, and PlaceOnGround adds the distance from
 * feet to pivot.
 */
#include "world/units/character_ground_snap.h"

#include "engine/base/clock.h"
#include "engine/scene/node.h"
#include "fx/fx_bundle.h"
#include "kit/pick.h"
#include "world/units/ground_probe.h"
#include "world/units/unit_bounds.h"

namespace QelCharacterGroundSnap {

using namespace QelGroundProbe;

namespace {

bool ReachesFeet(const Renderer& part) { return !IsParticles(part) && !IsAccessoryRenderer(part, true); }

}  // namespace

// Gaps under 0.035 are left alone and those from 0.55 up are jumped. Between them, a gap of 0.3 in
// a frame of 0.02 s closes by 6 * 0.3 * 0.02 = 0.036; the least speed of 1.6 lets the approach end
// instead of slowing forever.
float SmoothToward(float current, float ground) {
  constexpr float kJitter = 0.035f, kJump = 0.55f;
  const float gap = std::abs(ground - current);
  if (gap < kJitter) return current;
  const float step = std::max(6 * gap, 1.6f) * float(Clock::Delta());
  return gap >= kJump || gap <= step ? ground : current + std::copysign(step, ground - current);
}

bool IsReliablePacketFloorHint(float packetY) { return UseAuthoredHint(packetY) && std::isfinite(packetY); }
float EffectiveFloorHint(float packetY) { return IsReliablePacketFloorHint(packetY) ? packetY : NAN; }

float ResolveSurfaceYRaw(float x, float z, float floorHintY) {
  const float hint = EffectiveFloorHint(floorHintY);
  if (const auto floor = TryGetWalkHeight(x, z, hint)) return *floor;
  if (const auto ground = TryGetHeight(x, z, 80, 200, hint)) return ground->height;
  if (!std::isnan(hint))
    if (const auto ground = TryGetHeight(x, z, hint + 40, 120)) return ground->height;
  return TrySampleGroundY(x, z, hint).value_or(std::isnan(hint) ? 0 : hint);
}

float ResolveSurfaceY(float x, float z, float floorHintY) {
  const float raw = ResolveSurfaceYRaw(x, z, floorHintY);
  if (!IsReliablePacketFloorHint(floorHintY)) return raw;
  // With a hint of 10, a surface at 14 counts as a roof and the hint wins; one at 13 goes on to
  // KeptOnRim.
  const bool roof = raw > floorHintY + 3.5f;
  return roof ? floorHintY : KeptOnRim(x, z, raw, floorHintY);
}

std::optional<float> TrySampleGroundY(float x, float z, float preferY) {
  // NaN would spoil the sums below.
  if (std::isnan(preferY)) return TryGetWalkHeight(x, z, NAN);
  if (const auto ground = TryGetHeight(x, z, preferY + 4, 18, preferY)) return ground->height;
  if (const auto floor = TryStandY(x, z, preferY + 2)) return floor;
  return TrySampleMainTerrain(x, z);
}

void SnapAuthoredPosition(Vec3& pos, float packetY) { pos.y = ResolveSurfaceY(pos.x, pos.z, packetY); }

// A body of which nothing is seen keeps standing on its feet, and so does the stall that it carries.
float VisualFeetY(const Node& root) {
  Box body = UnionBounds(root, [](const Renderer& part) { return part.IsEnabled() && ReachesFeet(part); });
  if (body.Empty()) body = UnionBounds(root, ReachesFeet);
  return body.Empty() ? root.WorldPos().y : body.min.y;
}

void PlaceOnGround(Node& root, float x, float z, float floorHintY) {
  if (!std::isfinite(x + z)) return;
  // Measured before the move: a pivot at 5 over feet at 4.1 ends at 12.9 on a surface at 12.
  const float pivotAboveFeet = root.WorldPos().y - VisualFeetY(root);
  root.SetWorldPos({x, ResolveSurfaceY(x, z, floorHintY) + pivotAboveFeet, z});
}

bool AlignPivotToGround(Node& root, float floorHintY, float maxLift) {
  const Vec3 at = root.WorldPos();
  PlaceOnGround(root, at.x, at.z, floorHintY);
  const float lift = ResolveSurfaceY(at.x, at.z, floorHintY) - VisualFeetY(root);
  // A lift above maxLift gives false too, just as feet that are on or over the surface do.
  return lift > 0.02f && lift <= maxLift;
}

bool IsAccessoryRenderer(const Renderer& renderer, bool forFeet) {
  const std::string& name = renderer.node().Name();
  if (ContainsAny(name, {"Nameplate", "MerchantStall", "MerchantDisplay", "StallProp"})) return true;
  if (name.starts_with("FX_") || renderer.node().Above<QelStallPart>() || renderer.node().Above<QelFxBundle>())
    return true;
  // For the feet, a "Plug_" part counts whatever its height, as it returns before the size test;
  // cloaks are ruled out first.
  if (forFeet) {
    if (ContainsAny(name, {"cloak", "cape"})) return true;
    if (ContainsFold(name, "Plug_")) return false;
  } else if (ContainsAny(name, {"Plug_", "Glow", "_fx", "fx_"})) {
    return true;
  }
  return renderer.Bounds().Size().y > 6;
}

}  // namespace QelCharacterGroundSnap
