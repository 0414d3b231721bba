// QelChrBody: makes the bodies of player characters from their avatar ids, such as "el_ba" or "ka_tu_rog".
//
//   auto body = QelChrBody::Instantiate("el_ba", &anchor);           // none when the packs lack it
//   auto hand = QelChrBody::FindJoint(*body, body->Get<QelChrBodyMark>()->RightHand);
#pragma once
#include "engine/assets/template.h"
#include "engine/render/animation.h"
#include "engine/scene/step.h"
#include "kit/engine.h"

class QelChrBodyMark;
struct TABLE_UPC_LOOKS;

namespace engine {
class Template;
}

namespace QelChrBody {

using Clips = std::vector<std::shared_ptr<Clip>>;

inline constexpr std::array<std::string_view, 7> GameplayAvatarIds = {"el_ba", "el_rm", "el_rf", "ka_at",
                                                                      "ka_tu", "ka_wt", "ka_pu"};

Ref<Node> Instantiate(std::string_view avatarId, Node* parent);
Ref<Node> InstantiateSelect(std::string_view avatarId, Node* parent);  // as it waits in the character hall
Step PreloadGameplayBodies();  // one in each frame; from then on making one costs only a copy
std::shared_ptr<Template> LoadBodyTemplate(std::string_view avatarId);
std::shared_ptr<Template> LoadGlb(std::string_view assetPath);
void Prepare(Node& body, std::string_view avatarId);
bool IsNode(const Node&);

// ---- What belongs to an avatar id
std::string_view JointStemForAvatar(std::string_view avatarId);
std::string_view SelectStemForAvatar(std::string_view avatarId);
std::string_view ClipFolderForAvatar(std::string_view avatarId);
std::string GlbPathForAvatar(std::string_view avatarId);
std::string SelectGlbPathForAvatar(std::string_view avatarId);
std::string ZuroruResource(
    std::string_view assetPath);  // "ChrSelect/Zuroru/upc_el_ba": how packs name it; empty for other paths

// ---- Joints
struct Hands {
  int right = 12, left = 7, left2 = 5;
};
Hands ReadJoints(std::string_view stem);
const TABLE_UPC_LOOKS* FindLookByJoint(std::string_view jointFile);
Ref<Node> FindJoint(Node& root, int index);     // "UPC_12" or "NPC_12"
Ref<Node> FindPlugBone(Node& root, int index);  // where wings, fairies, talismans and emblems hang
Ref<Node> BoneAt(Node& root, int index);        // of bodies whose joints have other names

// Bodies that carry every variant of their parts show one of each.
void ShowDefaultParts(Node& root);

// ---- Clips
Clips LoadClipsFor(const QelChrBodyMark&);
Clips LoadGlbClips(std::string_view assetPath);

// ---- Rigs. A model's own tree of nodes describes its rig.
std::shared_ptr<engine::Template> LoadPackedAvatar(std::string_view assetPath);
std::shared_ptr<engine::Template> LoadGlbAvatar(std::string_view assetPath);  // the packed one, else by its full path

}  // namespace QelChrBody
