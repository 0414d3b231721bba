/*
 * Maps the nodes of a body to bone lists and finds single joints in them. A skeleton file, cached
 * by animation set, gives the order; its entries are matched by walking from parent to child, and
 * the result is remembered on the body if enough bones were found. Callers that need the order of
 * a skin get the bone list of a large enough renderer first, with the matched list and then a
 * plain walk of the nodes as fallbacks. Lists may hold empty slots, so that an index keeps its
 * meaning; read them through BoneAt.
 */
#include "world/avatar/dress/bone_lookup.h"

#include "boot/pack.h"
#include "engine/base/json.h"
#include "kit/pick.h"
#include "model/zones/zone_catalog.h"
#include "world/avatar/dress/attachment_basics.h"

namespace Dress {

namespace {

// In order of preference: a body that has both gets "Chest2".
constexpr std::string_view kChestNames[] = {"Chest2", "Chest"};

struct SkeletonJson {
  std::vector<BoneJson> bones;
  static void Fields(FieldList& f) { f("bones", &SkeletonJson::bones); }
};

// On a body whose gameplay bones have been found.
class GameplayBones : public Component {
 public:
  Bones bones;
};

TextMap<std::vector<BoneJson>> skeletons;  // by animation set; missing files too

const std::vector<BoneJson>& SkeletonOf(std::string_view animSet) {
  // The entry is made before the file is loaded, so a missing file leaves an empty list behind and
  // is not looked for again until ForgetSkeletons.
  const auto [entry, isNew] = skeletons.try_emplace(std::string(animSet));
  if (!isNew) return entry->second;
  if (const auto file = QelPack::Load<TextAsset>(fmt::format("Chr/Anims/{}/skeleton", animSet)))
    entry->second = ReadSkeleton(file->text);
  return entry->second;
}

size_t CountFound(const Bones& bones) {
  return size_t(std::ranges::count_if(bones, [](const Ref<Node>& bone) { return bool(bone); }));
}

// Empty slots are skipped but still counted, so the result is a position in the full list and the
// bone there exists.
template <class Test>
std::optional<int> IndexOf(const Bones& bones, Test test) {
  for (size_t i = 0; i < bones.size(); ++i)
    if (bones[i] && test(*bones[i])) return int(i);
  return std::nullopt;
}

std::optional<int> IndexOfChest(const Bones& bones) {
  for (std::string_view name : kChestNames)
    if (const auto index = IndexOf(bones, [&](const Node& bone) { return EqualFold(bone.Name(), name); })) return index;
  return std::nullopt;
}

std::string_view WristName(bool rightHand) { return rightHand ? "RightWrist" : "LeftWrist"; }

}  // namespace

void BoneJson::Fields(FieldList& f) { f("name", &BoneJson::name)("parent", &BoneJson::parent); }

// A broken text is logged and treated like an empty skeleton, so no JsonError gets out to the
// callers.
std::vector<BoneJson> ReadSkeleton(std::string_view json) {
  try {
    return Json::Read<SkeletonJson>(json).value_or(SkeletonJson()).bones;
  } catch (const JsonError& error) {
    LogWarning("[Equip] Skeleton unreadable: {}", error.what());
    return {};
  }
}

void ForgetSkeletons() { skeletons.clear(); }

// ---- All bones

Node* FindBonesRoot(Node& body) {
  // An exact direct child takes precedence over what the search without regard to case would find.
  const Ref<Node> child = body.Child("Bones");
  return (child ? child : body.Find("Bones", Case::Ignore)).get();
}

// Parents must stand before their children in the skeleton, because a parent is looked up among
// the bones found so far. If it is missing there, or is -1, the direct children of the root are
// searched instead.
Bones ResolveBonesByParentWalk(Node& bonesRoot, std::span<const BoneJson> skeleton) {
  Bones bones(skeleton.size());
  // Lets siblings with one name, such as several "End_Site", go to different entries, in the order
  // of the children.
  std::unordered_set<const Node*> taken;
  for (size_t i = 0; i < skeleton.size(); ++i) {
    // An entry without a name stands for a node named after its position, such as "Bone_4".
    const std::string name = skeleton[i].name.empty() ? fmt::format("Bone_{}", i) : skeleton[i].name;
    const Node* parent = BoneAt(bones, skeleton[i].parent);
    const auto fits = [&](const Node* child) { return !taken.contains(child) && EqualFold(child->Name(), name); };
    if (const auto child = FirstOf((parent ? *parent : bonesRoot).Children(), fits)) {
      bones[i] = *child;
      taken.insert(*child);
    }
  }
  return taken.empty() ? Bones() : bones;
}

Bones MatchGameplayBones(Node& body, std::string_view avatarId) {
  Node* root = FindBonesRoot(body);
  if (!root) return {};
  const std::string_view animSet = QelZoneCatalog::AnimSetForAvatar(avatarId);
  Bones bones = ResolveBonesByParentWalk(*root, SkeletonOf(animSet));
  const size_t matched = CountFound(bones);
  // Three quarters, rounded down: of 30 bones 22 are enough. An empty list passes as well, 0 of 0,
  // and is returned without the warning.
  if (matched >= bones.size() * 3 / 4) return bones;
  LogWarning("[Equip] Gameplay bones '{}' matched {}/{} — skip armor rebind", animSet, matched, bones.size());
  return {};
}

Bones ResolveGameplayBones(Node& body, std::string_view avatarId) {
  Bones& known = body.Need<GameplayBones>().bones;
  // The first bone stands for the whole list. While it exists the remembered list is used; if it
  // is gone, or the last match failed, the body is matched again.
  if (!BoneAt(known, 0)) known = MatchGameplayBones(body, avatarId);
  return known;
}

Bones ResolveBonesOrdered(Node& body, std::string_view avatarId) {
  // A skin with fewer bones, such as a rigid piece on a single bone, does not tell the order of
  // the whole body.
  constexpr size_t kFewestBonesOfABody = 16;
  for (const SkinnedRenderer* skin : BodySkins(body))
    if (skin->bones.size() >= kFewestBonesOfABody) return skin->bones;
  Bones bones = ResolveGameplayBones(body, avatarId);
  if (Node* root = bones.empty() ? FindBonesRoot(body) : nullptr)
    EachBelow(*root, [&](Node& node) { bones.push_back(node); });
  return bones;
}

// ---- Single bones

Node* BoneAt(const Bones& bones, int index) {
  return index >= 0 && size_t(index) < bones.size() ? bones[size_t(index)].get() : nullptr;
}

Node& FindChestTransform(Node& body, const Bones& bones) {
  if (const auto index = IndexOfChest(bones)) return *BoneAt(bones, *index);
  for (std::string_view name : kChestNames)
    if (const auto chest = body.Find(name, Case::Ignore)) return *chest;
  return body;
}

// Looks for the first bone whose parent is the wrist, not for the wrist itself; a shield on the
// left goes to the elbow instead. The usual numbers apply when no name fits and may lie beyond a
// short list, where BoneAt gives null.
int ResolveLooksHandJoint(const Bones& bones, bool rightHand, bool shield) {
  constexpr int kUsualRightHand = 12;
  constexpr int kUsualLeftHand = 7;
  constexpr int kUsualLeftForearm = 5;
  if (bones.empty()) return 0;
  if (shield && !rightHand) {
    const auto isElbow = [](const Node& bone) { return ContainsFold(bone.Name(), "LeftElbow"); };
    return IndexOf(bones, isElbow).value_or(bones.size() > kUsualLeftForearm ? kUsualLeftForearm : 0);
  }
  const auto isBelowWrist = [&](const Node& bone) {
    return bone.Parent() && ContainsFold(bone.Parent()->Name(), WristName(rightHand));
  };
  return IndexOf(bones, isBelowWrist).value_or(rightHand ? kUsualRightHand : kUsualLeftHand);
}

int ResolveLooksWristJoint(const Bones& bones, bool rightHand) {
  // Unlike the hand, an empty list gives -1 here, for which BoneAt returns null.
  if (bones.empty()) return -1;
  const auto wrist = IndexOf(bones, [&](const Node& bone) { return ContainsFold(bone.Name(), WristName(rightHand)); });
  return wrist ? *wrist : ResolveLooksHandJoint(bones, rightHand, false);
}

// Without a chest the second bone serves, or the first if that slot is empty.
int ResolveCospreBackJoint(const Bones& bones) { return IndexOfChest(bones).value_or(BoneAt(bones, 1) ? 1 : 0); }

// Wider than its name: elbows, shoulders, collars, ankles and knees count too. The names match as
// parts of a longer one, except "End_Site", which must be the whole name.
bool IsHandOrHeadBone(const Node& bone) {
  return ContainsAny(bone.Name(), {"Wrist", "Elbow", "Shoulder", "Collar", "Head", "Neck", "Ankle", "Knee"}) ||
         EqualFold(bone.Name(), "End_Site");
}

}  // namespace Dress
