// QelNpcAvatarFactory: puts a character together from a rig and loose part meshes; without a rig, as a still figure.
//
//   Ref<Node> wings = QelNpcAvatarFactory::Spawn("wing_gull", position, rotation, &back);
#pragma once
#include "engine/scene/node.h"
#include "kit/engine.h"

namespace QelNpcAvatarFactory {

// None when the packs hold nothing of it. Throws JsonError for a broken skeleton file.
Ref<Node> Spawn(std::string_view characterId, Vec3 position, Quat rotation, Node* parent);
std::vector<Mat4> GetSkeletonBindposes(std::string_view animSet);

}  // namespace QelNpcAvatarFactory
