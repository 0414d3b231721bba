// NpcVisual: the steps that the NPC world and the offline spawner share when they make an NPC's object.
//
//   Ref<Node> body = NpcVisual::TryModel(lookId, chrId, placement);
//   if (!body) body = NpcVisual::Capsule(placement);
//   NpcVisual::Prepare(*body);
#pragma once
#include "engine/scene/node.h"
#include "kit/engine.h"

class QelNpcUnit;
class QelTargetable;

namespace NpcVisual {

struct Placement {
  Vec3 position{0};
  Quat rotation{1, 0, 0, 0};
  Node* parent = nullptr;

  void Put(Node&) const;
};

Ref<Node> TryModel(int32_t lookId, std::string_view chrId, const Placement&);  // the look, else the avatar's parts
Node& Capsule(const Placement&);                                               // stands in for a missing model
void Prepare(Node& npc);                                                       // sound cues, bare hands, colliders
void EnsureTargetCollider(Node& npc);
void ShowName(QelTargetable&);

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
