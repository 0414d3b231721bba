// Finds the bones of a body: all of them in a known order, or the one that a hand or the back is.
//
//   const Dress::Bones bones = Dress::ResolveBonesOrdered(body, avatarId);
//   Node* wrist = Dress::BoneAt(bones, Dress::ResolveLooksWristJoint(bones, true));
#pragma once
#include "engine/scene/node.h"
#include "kit/engine.h"

namespace Dress {

using Bones = std::vector<Ref<Node>>;

// A bone of a skeleton file: {"bones": [{"name": "Hips", "index": 0, "parent": -1}, ...]}
struct BoneJson {
  std::string name;
  int32_t parent = 0;  // its position in the list
  static void Fields(FieldList&);
};
std::vector<BoneJson> ReadSkeleton(std::string_view json);  // empty for a broken text
void ForgetSkeletons();

Node* FindBonesRoot(Node& body);
Bones ResolveBonesByParentWalk(Node& bonesRoot, std::span<const BoneJson> skeleton);  // empty when none matches
// In the order of the skeleton file, which the part files count by. Empty when too few are found.
Bones MatchGameplayBones(Node& body, std::string_view avatarId);
Bones ResolveGameplayBones(Node& body, std::string_view avatarId);  // the same, remembered by the body
Bones ResolveBonesOrdered(Node& body, std::string_view avatarId);   // in the order of the body's skin

Node* BoneAt(const Bones& bones, int index);               // none outside the list
Node& FindChestTransform(Node& body, const Bones& bones);  // the body itself when it has no chest
int ResolveLooksHandJoint(const Bones& bones, bool rightHand, bool shield);
int ResolveLooksWristJoint(const Bones& bones, bool rightHand);
int ResolveCospreBackJoint(const Bones& bones);
bool IsHandOrHeadBone(const Node& bone);

}  // namespace Dress
