// NpcVisual: the steps that the NPC world and the offline spawner share when they make an NPC's object.
//
//   Ref<Node> body = NpcVisual::TryLook(lookId, placement);
//   if (!body) body = NpcVisual::Capsule(placement);
//   NpcVisual::EnsureTargetCollider(*body);
#pragma once
#include "engine/scene/node.h"
#include "kit/engine.h"

class QelNpcUnit;
class QelTargetable;
namespace engine {
class Animator;
}

namespace NpcVisual {

struct Placement {
  Vec3 position{0};
  Quat rotation{1, 0, 0, 0};
  Node* parent = nullptr;

  void Put(Node&) const;
};

Ref<Node> TryLook(int32_t lookId, const Placement&);
Ref<Node> TryAvatar(std::string_view chrId, const Placement&);  // of a character that the catalog knows
Node& Capsule(const Placement&);                                // stands in for a missing model
void EnsureTargetCollider(Node& npc);
void ShowName(QelTargetable&);
std::string_view FirstState(Ref<Animator>, std::span<const std::string_view> states);  // that it has; else empty

}  // namespace NpcVisual

// Turns the meshes that a look carries for collision into colliders, and hides them.
namespace QelNpcCollisionSkin {
inline constexpr std::string_view SkinName = "collision_skin";
void Apply(Node& root);
}  // namespace QelNpcCollisionSkin

// NPCs are shown without weapons.
namespace QelNpcTableWeapons {
void HideWeaponVisuals(Node& root);
}  // namespace QelNpcTableWeapons

// Plays the sounds that an NPC's clips call for.
class QelNpcAnimEventSink : public Component {
 public:
  static void Ensure(Node& root);  // on the object of its animator
  void OnSoundCue(int slot);

  void Enabled();

 private:
  Ref<QelNpcUnit> _unit;
};
