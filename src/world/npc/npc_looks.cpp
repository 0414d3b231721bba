/*
 * Finds the model for a look id and makes a playing copy of it. A model lies either at the path
 * formed from its id or where the look index points, and both Has and LoadPrefab consider the two
 * places. Their answers go into a shared memory of hits and misses, and loaded templates are held
 * as well. TrySpawn prepares the copy while it is inactive, then activates it, plays an idle clip
 * and applies the look's effects.
 */
#include "world/npc/npc_looks.h"

#include "boot/content.h"
#include "boot/mobile_perf.h"
#include "boot/pack.h"
#include "engine/assets/data_asset.h"
#include "engine/render/renderer.h"
#include "fx/fx_plug_runner.h"
#include "world/avatar/body/chr_body.h"
#include "world/avatar/body/chr_clip_binder.h"
#include "world/npc/npc_visual.h"

// Lists looks that lie elsewhere than under their id.
struct QelNpcLookIndex : DataAsset<QelNpcLookIndex> {
  struct Entry {
    int32_t id = 0;
    AssetRef<Template> prefab;
    static void Fields(FieldList& f) { f("id", &Entry::id)("prefab", &Entry::prefab); }
  };
  std::vector<Entry> entries;
  static void Fields(FieldList& f) { f("entries", &QelNpcLookIndex::entries); }
};

namespace {

using Index = std::unordered_map<int32_t, AssetRef<Template>>;

constexpr size_t kMostRemembered = 16'384;  // the server may name any number of unknown looks
// Holds misses as well as hits. Forgetting an answer costs only another lookup, which is why Has
// may empty the whole map at the limit.
std::unordered_map<int32_t, bool> exists;
std::unordered_map<int32_t, std::shared_ptr<Template>> loaded;  // held, so that the next NPC costs only a copy

// Entries without a positive id or a path are left out. If an id occurs twice, the later entry
// wins.
Index ReadIndex() {
  Index byId;
  if (const auto index = QelPack::Load<QelNpcLookIndex>("Chr/NpcLookIndex"))
    for (const auto& entry : index->entries)
      if (entry.id > 0 && !entry.prefab.path.empty()) byId[entry.id] = entry.prefab;
  return byId;
}

// The index is read once, at the first question. An unknown id gets a lasting empty reference, so
// callers may keep the result by reference.
const AssetRef<Template>& InIndex(int32_t lookId) {
  static const Index index = ReadIndex();
  static const AssetRef<Template> none;
  const auto entry = index.find(lookId);
  return entry == index.end() ? none : entry->second;
}

// Takes the first source that has clips: the file under the id, the file from the index, and last
// the loose clips at the indexed path.
QelChrBody::Clips ClipsOf(int32_t lookId) {
  const std::string& elsewhere = InIndex(lookId).path;
  for (const std::string& path : {QelNpcLookLibrary::LookAssetPath(lookId), elsewhere})
    if (auto clips = QelChrBody::LoadGlbClips(path); !clips.empty()) return clips;
  return QelPack::LoadAll<Clip>(elsewhere);
}

// A mark on any node between this one and the root hides it, but the root's own name is not looked
// at. The node must be the root or lie below it, because the climb ends only there.
bool IsSkipNode(const Node& node, const Node& root) {
  for (const Node* above = &node; above != &root; above = above->Parent())
    if (ContainsFold(above->Name(), "[skip]")) return true;
  return false;
}

void SanitiseRenderers(Node& look) {
  const bool body = bool(look.Below<SkinnedRenderer>());
  bool anyShown = false;
  look.Each<Renderer>([&](Renderer& part) {
    part.SetEnabled(!IsSkipNode(part.node(), look));
    anyShown |= part.IsEnabled();
    part.forcedOff = false;
    part.castShadows = false;
    part.receiveShadows = false;
    part.givesWay = !body;
  });
  // If every part lies under a skipped node, they are all shown after all; otherwise the NPC would
  // be invisible.
  if (!anyShown) look.Each<Renderer>([](Renderer& part) { part.SetEnabled(true); });
  QelMobilePerf::TuneSkinnedMeshes(look);
}

// The animator on the root gets the clips; others would only fight it for the joints.
void BindClips(Node& look, int32_t lookId) {
  // This also switches off an animator on the root, so the root's has to be enabled afterwards,
  // not before.
  look.Each<Animator>([](Animator& other) { other.SetEnabled(false); });
  auto& animator = look.Need<Animator>();
  animator.culling = Culling::PoseWhenSeen;
  animator.SetEnabled(true);
  if (auto clips = ClipsOf(lookId); !clips.empty()) look.Need<QelChrClipBinder>().BindNodeClips("", std::move(clips));
}

}  // namespace

std::string QelNpcLookLibrary::LookAssetPath(int32_t lookId) { return fmt::format("Assets/Nodes/Chr/{}.glb", lookId); }

bool QelNpcLookLibrary::Has(int32_t lookId) {
  if (lookId < 1) return false;
  if (const auto known = exists.find(lookId); known != exists.end()) return known->second;
  if (exists.size() >= kMostRemembered) exists.clear();
  return exists[lookId] = InIndex(lookId).Load() || QelContent::Contains(LookAssetPath(lookId));
}

// A text that is not a number becomes 0 and is refused, so a key like "mob_wolf" is never a look.
bool QelNpcLookLibrary::Has(std::string_view lookKey) { return Has(Parse<int32_t>(lookKey).value_or(0)); }

std::shared_ptr<Template> QelNpcLookLibrary::LoadPrefab(int32_t lookId) {
  if (lookId < 1) return nullptr;
  auto prefab = QelContent::Load<Template>(LookAssetPath(lookId));
  if (!prefab) prefab = InIndex(lookId).Load();
  // Replaces what Has remembered by what loading really gave. If a file is listed but can't be
  // loaded, Has answers false from now on.
  exists[lookId] = bool(prefab);
  if (prefab) loaded[lookId] = prefab;
  return prefab;
}

Ref<Node> QelNpcLookFactory::TrySpawn(int32_t lookId, Vec3 position, Quat rotation, Node* parent) {
  const auto prefab = QelNpcLookLibrary::LoadPrefab(lookId);
  if (!prefab) return nullptr;
  // The copy starts inactive, so that it does not run or show itself before its renderers and
  // animator are set up.
  Node& look = prefab->Make(parent, CopyAs::Inactive);
  look.SetName(fmt::format("Look_{}", lookId));
  NpcVisual::Placement{position, rotation, parent}.Put(look);
  SanitiseRenderers(look);
  BindClips(look, lookId);
  QelNpcAnimEventSink::Ensure(look);
  look.SetActive(true);

  const auto animator = look.Get<Animator>();
  static constexpr std::string_view kIdle[] = {"0_basic", "ANI_BREATH", "ANI_IDLE", "ANI_BREATH0", "basic", "clip_0"};
  QelChrClipBinder::Play(animator, NpcVisual::FirstState(animator, kIdle));
  QelFxPlugRunner::ApplyForLook(look, lookId);
  return look;
}
