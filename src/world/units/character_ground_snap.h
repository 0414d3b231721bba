// QelCharacterGroundSnap: puts characters on the ground. Heights from the server and from files are only hints, and a
// model's pivot is not always at its soles.
//
//   QelCharacterGroundSnap::PlaceOnGround(body, packet.X, packet.Z, packet.Y);
//   at.y = QelCharacterGroundSnap::SmoothToward(at.y, ground);
#pragma once
#include "engine/render/renderer.h"
#include "kit/engine.h"

// The base of a market stall's component: what is on its object and below is furniture, and no part of the body.
class QelStallPart : public Component {};

namespace QelCharacterGroundSnap {

float SmoothToward(float current, float ground);  // the eased height for this frame

bool IsReliablePacketFloorHint(float packetY);
float EffectiveFloorHint(float packetY);  // NaN when it isn't reliable

float ResolveSurfaceY(float x, float z, float floorHintY);
float ResolveSurfaceYRaw(float x, float z, float floorHintY);
std::optional<float> TrySampleGroundY(float x, float z, float preferY);
void SnapAuthoredPosition(Vec3& pos, float packetY);

float VisualFeetY(const Node& root);
void PlaceOnGround(Node& root, float x, float z, float floorHintY);
bool AlignPivotToGround(Node& root, float floorHintY, float maxLift);  // true: the feet are still below the surface

// Whether a renderer is no part of the body's height: of its feet, or of its head.
bool IsAccessoryRenderer(const Renderer&, bool forFeet);

}  // namespace QelCharacterGroundSnap
