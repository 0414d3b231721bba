/*
 * Turns an avatar id into a model path, a set of clips and hand joints, and makes the body from
 * them. A table matched by the start of the id gives the stems, from which the paths are built;
 * LoadGlb and LoadGlbClips ask the packs first and the content after them. Instantiate and
 * InstantiateSelect both go through Make, where Prepare writes what was found into the body's
 * QelChrBodyMark. Clip loading and the joint searches then work from that mark or from plain
 * numbers.
 */
#include "world/avatar/body/chr_body.h"

#include "boot/content.h"
#include "boot/mobile_perf.h"
#include "boot/pack.h"
#include "data/game_database.h"
#include "data/game_database_loader.h"
#include "data/rows/zone_rows.h"
#include "engine/base/log.h"
#include "engine/base/text.h"
#include "engine/render/cloth.h"
#include "engine/render/renderer.h"
#include "kit/walk.h"
#include "model/zones/zone_catalog.h"
#include "world/avatar/body/chr_body_mark.h"
#include "world/avatar/body/glb_albedo.h"

namespace {

struct Kind {
  std::string_view prefix, joints, select, clips;
};
// The first row whose prefix begins the id wins, whatever its case. The empty prefix of the last
// row fits every id, which is why KindFor can dereference its result without a check; keep that
// row, and keep it last.
constexpr Kind kKinds[] = {
    {"el_ba", "upc_el_ba", "upc_el_ba", "Barbarian"},        {"el_rm", "upc_el_rm", "upc_el_rm", "Varevadian_Man"},
    {"el_rf", "upc_el_rf", "upc_el_rf", "Varevadian_Woman"}, {"ka_at", "upc_ka_at", "upc_ka_at", "Ark_Torvak"},
    {"ka_tu", "upc_ka_tu", "upc_ka_tu", "Torvak"},           {"ka_wt", "upc_ka_wt", "upc_ka_wt", "Wrinkle_Torvak"},
    {"ka_pu", "upc_ka_rf", "upc_ka_rf", "Pury_Torvak"},      {"ka_pt", "upc_ka_rf", "upc_ka_rf", "Pury_Torvak"},
    {"", "upc_el_rm", "upc_el_rm", "Varevadian_Man"},
};

const Kind& KindFor(std::string_view avatarId) {
  return *std::ranges::find_if(kKinds, [&](const Kind& kind) { return BeginsFold(avatarId, kind.prefix); });
}

Ref<Node> Make(const Template& body, std::string_view avatarId, Node* parent, std::string_view textures) {
  Node& made = body.Make(parent);
  KeepWhole(made);
  QelChrBody::Prepare(made, avatarId);
  QelGlbAlbedo::Apply(made, textures);
  return made;
}

bool IsJointName(std::string_view name) { return name.starts_with("UPC_") || name.starts_with("NPC_"); }

// Filtering comes before LoadGlbClips tests for an empty list, so a pack that holds nothing but
// nameless or preview clips counts as having none and the content is asked.
QelChrBody::Clips Playable(QelChrBody::Clips clips) {
  std::erase_if(clips, [](const auto& clip) {
    return clip->name.empty() || clip->name.find("__preview__") != std::string::npos;
  });
  return clips;
}

}  // namespace

// ---- Bodies

Ref<Node> QelChrBody::Instantiate(std::string_view avatarId, Node* parent) {
  const auto body = LoadBodyTemplate(avatarId);
  return body ? Make(*body, avatarId, parent, JointStemForAvatar(avatarId)) : nullptr;
}

Ref<Node> QelChrBody::InstantiateSelect(std::string_view avatarId, Node* parent) {
  const std::string path = SelectGlbPathForAvatar(avatarId);
  const auto body = LoadGlb(path);
  if (!body) {
    LogError("[ChrBody] Missing select GLB {} for '{}'", path, avatarId);
    return nullptr;
  }
  const auto made = Make(*body, avatarId, parent, SelectStemForAvatar(avatarId));
  // Prepare has just entered the path of the gameplay model. It is replaced here so that
  // LoadClipsFor reads the clips of the select model; the hand joints remain those of the gameplay
  // stem.
  const auto mark = made->Get<QelChrBodyMark>();
  mark->GlbPath = path;
  mark->SelectScene = true;
  return made;
}

std::shared_ptr<Template> QelChrBody::LoadBodyTemplate(std::string_view avatarId) {
  // The key is the whole id, so "ka_tu" and "ka_tu_rog" have an entry each although both lead to
  // upc_ka_tu. A failed load isn't kept: the next call tries again and logs again.
  static FoldMap<std::shared_ptr<Template>> cache;
  if (const auto known = cache.find(avatarId); known != cache.end()) return known->second;
  const std::string path = GlbPathForAvatar(avatarId);
  const auto body = LoadGlb(path);
  if (body)
    cache.emplace(avatarId, body);
  else
    LogError("[ChrBody] Missing body for '{}' ({})", avatarId, path);
  return body;
}

Step QelChrBody::PreloadGameplayBodies() {
  // The keys are views of the literals in GameplayAvatarIds, which outlive the map. The templates
  // themselves are held by the cache in LoadBodyTemplate.
  static std::map<std::string_view, Clips> kept;  // packs forget what nobody holds
  for (const auto id : GameplayAvatarIds) {
    LoadBodyTemplate(id);
    kept[id] = LoadGlbClips(GlbPathForAvatar(id));
    co_await NextFrame();
  }
}

// Tries three places in turn: the packs by short name, the content by the path as given, and the
// content below Assets/Resources. For "Assets/Nodes/Chr/upc_el_ba.glb" the short name is
// "Chr/upc_el_ba" and the last try is "Assets/Resources/Chr/upc_el_ba.glb". A path without a short
// name skips that last try.
std::shared_ptr<Template> QelChrBody::LoadGlb(std::string_view assetPath) {
  if (assetPath.empty()) return nullptr;
  const std::string resource = ZuroruResource(assetPath);
  if (auto found = QelPack::Load<Template>(resource)) return found;
  if (auto found = QelContent::Load<Template>(assetPath)) return found;
  return resource.empty() ? nullptr : QelContent::Load<Template>(fmt::format("Assets/Resources/{}.glb", resource));
}

// Can run again on the same body: it overwrites what follows from the id but leaves SelectScene
// and EquipVisualKey as they were.
void QelChrBody::Prepare(Node& body, std::string_view avatarId) {
  auto& mark = body.Need<QelChrBodyMark>();
  mark.AvatarId = avatarId;
  mark.AnimSet = QelZoneCatalog::AnimSetForAvatar(avatarId);
  mark.ClipFolder = ClipFolderForAvatar(avatarId);
  mark.GlbPath = GlbPathForAvatar(avatarId);
  const Hands hands = ReadJoints(JointStemForAvatar(avatarId));
  mark.RightHand = hands.right;
  mark.LeftHand = hands.left;
  mark.LeftHand2 = hands.left2;
  // Cloth stays on only where its own node has a skinned renderer with bones.
  body.Each<Cloth>([](Cloth& cloth) {
    const auto skin = cloth.node().Get<SkinnedRenderer>();
    if (!skin || skin->bones.empty()) cloth.SetEnabled(false);
  });
  body.Need<Animator>().culling = Culling::Always;
}

bool QelChrBody::IsNode(const Node& body) { return bool(body.Get<QelChrBodyMark>()); }

// ---- Avatar ids

std::string_view QelChrBody::JointStemForAvatar(std::string_view avatarId) {
  const Kind& kind = KindFor(avatarId);
  const std::string id = Lower(avatarId);
  const auto has = [&](std::string_view part) { return id.find(part) != id.npos; };
  // Only the kinds that share upc_ka_rf split further: "ka_pu_wiz" gets upc_ka_rf_wiz and
  // "ka_pu_rog" keeps upc_ka_rf, while "ka_tu_wiz" stays with upc_ka_tu. The gameplay path and the
  // hand joints follow this choice, the select stem doesn't. The result views a literal, never the
  // local id, so callers may keep it.
  if (kind.joints == "upc_ka_rf" && (has("wiz") || has("_ma") || has("_pri"))) return "upc_ka_rf_wiz";
  return kind.joints;
}

std::string_view QelChrBody::SelectStemForAvatar(std::string_view avatarId) { return KindFor(avatarId).select; }
std::string_view QelChrBody::ClipFolderForAvatar(std::string_view avatarId) { return KindFor(avatarId).clips; }

std::string QelChrBody::GlbPathForAvatar(std::string_view avatarId) {
  return fmt::format("Assets/Nodes/Chr/{}.glb", JointStemForAvatar(avatarId));
}

std::string QelChrBody::SelectGlbPathForAvatar(std::string_view avatarId) {
  return fmt::format("Assets/Nodes/ChrSelect/Zuroru/{}.glb", SelectStemForAvatar(avatarId));
}

// Cuts a path down to the name used in packs. "Assets/Nodes/Chr/upc_el_ba.glb" is found at
// "Nodes/Chr/" and loses only "Nodes/" of that, leaving "Chr/upc_el_ba"; a select path is cut
// right before "ChrSelect/".
std::string QelChrBody::ZuroruResource(std::string_view assetPath) {
  constexpr std::string_view kNodes = "Nodes/";
  size_t from = FindFold(assetPath, "ChrSelect/Zuroru/");
  if (from == assetPath.npos) {
    from = FindFold(assetPath, "Nodes/Chr/");
    if (from == assetPath.npos) return "";
    from += kNodes.size();
  }
  assetPath.remove_prefix(from);
  if (EndsFold(assetPath, ".glb")) assetPath.remove_suffix(4);
  return std::string(assetPath);
}

// ---- Joints

QelChrBody::Hands QelChrBody::ReadJoints(std::string_view stem) {
  const auto* look = stem.empty() ? nullptr : FindLookByJoint(fmt::format("{}.r5joint", stem));
  // Without a database or a matching row the hands are the defaults of Hands: 12, 7 and 5.
  return look ? Hands{look->bJointRightHand, look->bJointLeftHand, look->bJointLeftHand2} : Hands();
}

const TABLE_UPC_LOOKS* QelChrBody::FindLookByJoint(std::string_view jointFile) {
  static FoldMap<const TABLE_UPC_LOOKS*> cache;  // rows stay valid
  if (const auto known = cache.find(jointFile); known != cache.end()) return known->second;
  const auto* db = QelGameDatabaseLoader::Db();
  // Returns before the cache is touched, so a question asked before the database is there can
  // still be answered later. With a database, a miss is remembered as null.
  if (!db) return nullptr;
  const TABLE_UPC_LOOKS* found = nullptr;
  for (const auto& look : db->m_UPCLooksArray)
    if (!look.strJointFileName.empty() && ContainsFold(look.strJointFileName, jointFile)) {
      found = &look;
      break;
    }
  cache.emplace(jointFile, found);
  return found;
}

Ref<Node> QelChrBody::FindJoint(Node& root, int index) {
  if (index < 0) return nullptr;
  for (const char* side : {"UPC_", "NPC_"})
    if (auto joint = root.Find(fmt::format("{}{}", side, index))) return joint;
  // One joint named by number is enough to trust the names: a number missing among them means no
  // such joint. Falling back to the order of bones there could return a different joint.
  const bool named = FirstBelow(root, [](const Node& node) { return IsJointName(node.Name()); });
  return named ? nullptr : BoneAt(root, index);
}

Ref<Node> QelChrBody::FindPlugBone(Node& root, int index) {
  if (index < 0) return nullptr;
  for (const char* socket : {"FAIRY_", "WING_", "TALISMAN_", "EMBLEM_"})
    if (auto found = root.Find(fmt::format("{}{}", socket, index))) return found;
  auto bone = BoneAt(root, index);
  // A bone found by position counts only if it isn't a numbered body joint, so a missing socket
  // doesn't hang a wing on a limb that happens to have that position.
  return bone && !IsJointName(bone->Name()) ? bone : nullptr;
}

Ref<Node> QelChrBody::BoneAt(Node& root, int index) {
  if (index < 0) return nullptr;
  Ref<Node> found;
  root.Each<SkinnedRenderer>([&](SkinnedRenderer& skin) {
    // The first skin with a bone at this position decides; one with too few bones, or an empty
    // slot there, leaves the search to the next.
    if (!found && skin.bones.size() > size_t(index)) found = skin.bones[size_t(index)];
  });
  if (found) return found;
  // The underscore keeps numbers apart: 5 finds "Bone_5" but not "Bone_15".
  const std::string ending = fmt::format("_{}", index);
  return FirstBelow(root, [&](const Node& node) { return node.Name().ends_with(ending); });
}

// ---- Clips

QelChrBody::Clips QelChrBody::LoadClipsFor(const QelChrBodyMark& mark) { return LoadGlbClips(mark.GlbPath); }

QelChrBody::Clips QelChrBody::LoadGlbClips(std::string_view assetPath) {
  if (assetPath.empty()) return {};
  Clips clips = Playable(QelPack::LoadAll<Clip>(ZuroruResource(assetPath)));
  if (!clips.empty()) return clips;
  clips = Playable(QelContent::LoadAll<Clip>(assetPath));
  if (!clips.empty() && QelMobilePerf::VerboseLog) LogInfo("[ChrBody] glb '{}' clips={}", assetPath, clips.size());
  return clips;
}

std::shared_ptr<Template> QelChrBody::LoadPackedAvatar(std::string_view assetPath) {
  return QelPack::Load<Template>(ZuroruResource(assetPath));
}

// Shorter than LoadGlb: it doesn't try Assets/Resources.
std::shared_ptr<Template> QelChrBody::LoadGlbAvatar(std::string_view assetPath) {
  if (assetPath.empty()) return nullptr;
  auto packed = LoadPackedAvatar(assetPath);
  return packed ? packed : QelContent::Load<Template>(assetPath);
}
