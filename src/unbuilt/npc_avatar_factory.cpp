// Stands in for src/world/units/npc_avatar_factory.h until it is built.
#include "world/units/npc_avatar_factory.h"

#include "kit/unbuilt.h"

Ref<Node> QelNpcAvatarFactory::Spawn(std::string_view, Vec3, Quat, Node*) {
  return Unbuilt("QelNpcAvatarFactory::Spawn", Ref<Node>());
}
