/*
 * Finds and starts the looping effects of a costume model and holds on to them until their host
 * goes. AttachStemFx takes the parts listed for a stem, from the effect table or else from JSON,
 * and matches bundle names only when nothing is listed. PlugEffects then picks a bone for each
 * effect, builds the spawn and registers the started bundle with the host. The host's Label must
 * be set before that, since it decides the bone prefix and how the effects follow. From then on
 * EffectHost shows, hides and stops them, checking first that each bundle is still its own.
 */
#include "world/avatar/dress/plug_effects.h"

#include "data/zarn_json.h"
#include "engine/assets/assets.h"
#include "engine/platform/files.h"
#include "fx/fx_mgr.h"
#include "fx/fx_plug_table.h"
#include "world/avatar/body/chr_body.h"
#include "world/avatar/body/chr_body_mark.h"
#include "world/avatar/dress/attachment_basics.h"
#include "world/avatar/dress/costume_plugs.h"
#include "world/avatar/dress/part_meshes.h"
#include "world/nameplates/nameplate.h"

// ---- Hosts

void EffectHost::Register(QelFxBundle* bundle) {
  if (bundle) _effects.push_back({bundle, bundle->Serial});
}

void EffectHost::ShowEffects(bool shown) {
  for (const Effect& effect : _effects)
    if (effect.IsAlive()) effect.bundle->node().SetActive(shown);
}

// Emptying the list before stopping means that a call coming back here during Stop finds nothing
// to stop twice.
void EffectHost::Destroyed() {
  for (const Effect& effect : std::exchange(_effects, {}))
    if (effect.IsAlive()) effect.bundle->Stop(true);
}

bool EffectHost::AnyAlive() const { return std::ranges::any_of(_effects, &Effect::IsAlive); }

// The serial is the one noted by Register. If 7 was noted and the bundle now has 8, the effect
// counts as gone although the bundle itself runs.
bool EffectHost::Effect::IsAlive() const { return bundle && bundle->Serial == serial && bundle->IsAlive(); }

// One matching host that has lost its effects makes the answer false. An empty prefix, or one that
// no label begins with, gives true.
bool QelCosprePlugFx::PlugsFxLive(Node& body, std::string_view labelPrefix) {
  if (labelPrefix.empty()) return true;
  bool live = true;
  body.Each<QelCosprePlugFx>([&](QelCosprePlugFx& host) {
    if (host.Label.starts_with(labelPrefix) && !host.FxLive()) live = false;
  });
  return live;
}

// Each hand needs just one living effect, since AllLive asks AnyAlive: a hand with one of three
// left still passes. A single dead hand fails the whole body.
bool QelPathosHandFx::HandsFxLive(Node& body) {
  bool live = bool(body.Below<QelPathosHandFx>());
  body.Each<QelPathosHandFx>([&](QelPathosHandFx& hand) { live = live && hand.AllLive(); });
  return live;
}

namespace Dress {

namespace {

// ---- Lists

float Num(const ZarnValue& value) {
  double number = 0;
  if (const auto* whole = value.As<int64_t>()) number = double(*whole);
  if (const auto* fraction = value.As<double>()) number = *fraction;
  if (const auto* text = value.As<std::string>()) number = Parse<double>(*text).value_or(0);
  // Written so that NaN fails the comparison and becomes 0, like infinities and numbers too large
  // for a float, such as 1e39.
  return std::abs(number) <= std::numeric_limits<float>::max() ? float(number) : 0;
}

const ZarnValue& Member(const ZarnRow& row, std::string_view key) {
  // Static, because callers get a reference to it that must outlive this call.
  static const ZarnValue none;
  const auto found = row.find(key);
  return found == row.end() ? none : found->second;
}

float PositiveOrOne(float scale) { return scale > 0 ? scale : 1; }

CospreFxPart PartOf(const ZarnRow& row) {
  CospreFxPart part;
  part.Bundle = QelZarnJson::S(row, "bundle");
  part.Index = Parse<int32_t>(QelZarnJson::S(row, "refIndex")).value_or(0);
  part.Scale = PositiveOrOne(Num(Member(row, "scale")));
  if (const auto* xyz = Member(row, "offsetPos").As<ZarnList>(); xyz && xyz->size() >= 3)
    part.Offset = {Num((*xyz)[0]), Num((*xyz)[1]), Num((*xyz)[2])};
  return part;
}

// The folders exist where artists try effects without making packs.
std::string CospreFxJson(std::string_view stem) {
  constexpr std::string_view kFolders[] = {"Resources/Data/Chr", "Resources/Fx/Chr", "Nodes/Chr/fairy",
                                           "Nodes/Chr/talisman", "Nodes/Chr/wing",   "Nodes/Chr/emblem",
                                           "Debug/Chr"};
  // Built-in text wins over loose files, and an empty text counts as missing. After that the first
  // folder with the file decides.
  const auto builtIn = BuiltIn().Find<TextAsset>(fmt::format("Fx/Chr/{}", stem));
  if (builtIn && !builtIn->text.empty()) return builtIn->text;
  for (std::string_view folder : kFolders)
    if (auto text = ReadLooseFile(fmt::format("{}/{}.json", folder, stem))) return std::move(*text);
  return "";
}

const std::vector<std::string>& FxBundleNames() {
  // The folder is listed once per run, so effects added later are not seen until a restart.
  static const std::vector<std::string> names = [] {
    constexpr std::string_view kEnding = ".prefab";
    std::vector<std::string> found;
    if (Files::ApplicationFolder().empty()) return found;
    for (const auto& file :
         Files::List(Files::Join(Files::ApplicationFolder(), "Resources/Fx/Bundles/root"), kEnding)) {
      // Without a slash rfind gives npos, and adding 1 wraps to 0, which keeps the whole name.
      // "root/z_glow_fx2.prefab" has start 5 and yields "z_glow_fx2".
      const size_t start = file.rfind('/') + 1;
      found.push_back(file.substr(start, file.size() - kEnding.size() - start));
    }
    return found;
  }();
  return names;
}

std::string FxKey(std::string_view name) { return Replace(Lower(name), "tinker_bell", "tinkerbal"); }

// ---- Places

bool IsCharacterBone(const Node& node) { return node.Name().starts_with("UPC_") || node.Name().starts_with("NPC_"); }

Node& WearerOf(Node& plug) {
  if (const auto mark = plug.Above<QelChrBodyMark>()) return mark->node();
  Node* root = &plug;
  while (root->Parent()) root = root->Parent();
  return *root;
}

// Starts the effects of one costume model.
class PlugEffects {
 public:
  explicit PlugEffects(QelCosprePlugFx& host)
      : _host(host),
        _plug(host.node()),
        _emblem(host.Label == Label::Emblem),
        _socketed(host.Label == Label::Fairy || host.Label == Label::Talisman),
        _bonePrefix(BonePrefixOf(host.Label)) {}

  std::string StartListed(std::span<const CospreFxPart> parts) {
    std::string lastBone;
    for (const CospreFxPart& part : parts) {
      // For an emblem the index names a joint of the wearer, for other models a bone of the
      // costume itself.
      Node& bone = _emblem ? CharacterJoint(part.Index) : PlugFxBone(part.Index, true);
      if (Start(bone, part)) lastBone = bone.Name();
    }
    return fmt::format("{}@{}", _started, lastBone);
  }

  std::string StartByName(std::string_view stem) {
    Node& usual = PlugFxBone(0, false);
    for (const std::string& name : FxBundleNames()) {
      if (!BundleMatchesStem(name, stem)) continue;
      const int index = BoneIndexFromBundle(name);
      Start(index != 0 ? PlugFxBone(index, true) : usual, {.Bundle = fmt::format("fx\\{}.xml", name), .Index = index});
    }
    // Only a last resort, for when none of the matching bundles could be started.
    if (_started == 0 && FxKey(stem).find("wings_spread") != std::string::npos)
      Start(usual, {.Bundle = "fx\\z_spread_my_wings_j.xml"});
    return fmt::format("{}@{}", _started, usual.Name());
  }

 private:
  static std::string_view BonePrefixOf(std::string_view label) {
    if (label == Label::Wing) return "WING_";
    if (label == Label::Fairy) return "FAIRY_";
    if (label == Label::Talisman) return "TALISMAN_";
    return label == Label::Emblem ? "EMBLEM_" : "";
  }

  // These follow a bone of the costume model; the others stick to theirs.
  bool AreModelEffects() const { return _emblem || _socketed; }

  Node& CharacterJoint(int index) const {
    const auto joint = QelChrBody::FindJoint(WearerOf(_plug), index);
    return joint ? *joint : _plug;
  }

  // Bone 0 of a fairy or the like is its root, so an effect that nobody placed prefers bone 1.
  Node& PlugFxBone(int index, bool authored) const {
    if (_bonePrefix.empty()) return _plug;
    const auto numbered = [&](int number) { return _plug.Find(fmt::format("{}{}", _bonePrefix, number)).get(); };
    // A fairy's unplaced effect tries FAIRY_1, then FAIRY_0, then the first node whose name begins
    // with FAIRY_, and last the plug itself. A listed index 0 goes straight to FAIRY_0, and wings
    // never prefer bone 1.
    Node* bone = index < 1 && !authored && AreModelEffects() ? numbered(1) : nullptr;
    if (!bone) bone = numbered(std::max(index, 0));
    if (!bone) bone = FirstBelow(_plug, [&](const Node& node) { return node.Name().starts_with(_bonePrefix); });
    return bone ? *bone : _plug;
  }

  bool IsModelBone(const Node& node) const { return &node != &_plug && !IsCharacterBone(node); }

  Node& ModelFxBone(int index) const {
    Node& named = PlugFxBone(index, false);
    if (IsModelBone(named)) return named;
    if (const auto bone = QelChrBody::FindPlugBone(_plug, std::max(index, 0)); bone && !IsCharacterBone(*bone))
      return *bone;
    Node* first = nullptr;
    _plug.Each<SkinnedRenderer>([&](SkinnedRenderer& skin) {
      // The nearest host above the bone must be this one; otherwise a bone belonging to another
      // costume model could be taken.
      for (const Ref<Node>& bone : skin.bones)
        if (!first && bone && !IsCharacterBone(*bone) && bone->Above<QelCosprePlugFx>() == &_host) first = bone.get();
    });
    return first ? *first : named;
  }

  // The sign keeps its place over the ground, but follows the unit's root at the height of the name.
  void PlaceEmblemAboveName(QelFxBundle::Spawn& spawn) const {
    constexpr float kEmblemAbovePlate = 0.62f;
    constexpr float kHeightWithoutPlate = 2.47f;
    const auto plate = _plug.Above<QelNameplate>();
    Node& unit = plate ? plate->node() : WearerOf(_plug);
    // The offset is still relative to the old Follow here, so it goes through world space into the
    // unit's space before Follow is replaced. Only x and z survive, as the next line sets the
    // height.
    spawn.FollowOffset = unit.ToLocal(spawn.Follow->ToWorld(spawn.FollowOffset));
    spawn.FollowOffset.y = plate ? kEmblemAbovePlate : kHeightWithoutPlate;
    spawn.Follow = plate ? plate->AboveHead() : unit;
  }

  QelFxBundle::Spawn SpawnAt(Node& bone, const CospreFxPart& part) const {
    QelFxBundle::Spawn spawn;
    spawn.MoveType = QelFxBundle::MoveNone;
    spawn.Source = _plug;
    spawn.SourceJoint = AreModelEffects() ? -1 : part.Index;
    spawn.Target = AreModelEffects() ? &_plug : nullptr;
    spawn.TargetJoint = -1;
    // A fairy or talisman whose bone turned out to be the plug itself or a character bone looks
    // once more for a bone of its own model.
    spawn.Follow = _socketed && !IsModelBone(bone) ? ModelFxBone(part.Index) : bone;
    spawn.FollowOffset = part.Offset;
    spawn.InheritFollowRotation = true;
    spawn.FollowDir3D = true;
    spawn.Looping = true;
    spawn.StickParent = !AreModelEffects();
    spawn.PinLive = true;
    // Has to come after Follow and FollowOffset are set, because it reads both and replaces them.
    if (_emblem) PlaceEmblemAboveName(spawn);
    return spawn;
  }

  bool Start(Node& bone, const CospreFxPart& part) {
    QelFxBundle::Spawn spawn = SpawnAt(bone, part);
    Ref<Node> socket;
    if (_socketed && !IsCharacterBone(*spawn.Follow)) {
      socket = Node::Create("PlugFxSocket", spawn.Follow.get());
      // The offset moves into the socket's own position and is zeroed in the spawn, or it would
      // count twice. An offset of (0, 0.5, 0) puts the socket half a unit up and leaves the effect
      // at the socket's origin.
      socket->SetPos(std::exchange(spawn.FollowOffset, Vec3(0)));
      spawn.Follow = socket;
    }
    QelFxBundle* bundle = QelFxMgr::Ensure().TriggerFile(part.Bundle, spawn);
    if (!bundle) {
      // Nothing else would remove the socket, since the host knows only bundles.
      if (socket) Destroy(*socket);
      return false;
    }
    bundle->ScaleFx = part.Scale;
    _host.Register(bundle);
    ++_started;
    return true;
  }

  QelCosprePlugFx& _host;
  Node& _plug;
  bool _emblem;
  bool _socketed;
  std::string_view _bonePrefix;
  int _started = 0;
};

}  // namespace

std::vector<CospreFxPart> ReadCospreFxParts(std::string_view json) {
  const ZarnValue root = QelZarnJson::Deserialize(json);
  // A root that is no object, or has no parts list, gives an empty result. Elements that are no
  // objects or name no bundle are skipped.
  const auto* list = root.As<ZarnRow>() ? Member(*root.As<ZarnRow>(), "parts").As<ZarnList>() : nullptr;
  if (!list) return {};
  std::vector<CospreFxPart> parts;
  for (const ZarnValue& element : *list)
    if (const auto* row = element.As<ZarnRow>())
      if (CospreFxPart part = PartOf(*row); !part.Bundle.empty()) parts.push_back(std::move(part));
  return parts;
}

std::vector<CospreFxPart> CospreFxParts(std::string_view stem) {
  std::vector<CospreFxPart> parts;
  const QelFxPlugTable* table = QelFxPlugTable::Instance();
  // An entry whose parts all lack a bundle counts as no entry, so the JSON is still tried.
  if (const auto* entry = table ? table->Find(stem) : nullptr)
    for (const auto& part : entry->parts)
      if (!part.bundle.empty())
        parts.push_back({part.bundle, part.refIndex, part.offsetPos, PositiveOrOne(part.scale)});
  return parts.empty() ? ReadCospreFxParts(CospreFxJson(stem)) : parts;
}

// By the whole stem, or by the stem without its last number. Short keys would match too much.
bool BundleMatchesStem(std::string_view bundleName, std::string_view stem) {
  constexpr size_t kShortestKey = 8;
  const std::string name = FxKey(bundleName);
  const auto matches = [&](std::string_view key) { return key.size() >= kShortestKey && name.starts_with(key); };
  const std::string key = FxKey(stem);
  // Stem "wing_angel_12" also tries "wing_angel", ten letters long, and so matches
  // "wing_angel_gold_fx2". Stem "fairy_01" matches only as a whole, since "fairy" is shorter than
  // eight.
  return matches(key) || matches(TrimEnd(TrimEnd(key, "0123456789"), "_"));
}

int BoneIndexFromBundle(std::string_view bundleName) {
  constexpr std::string_view kMark = "_fx";
  const std::string name = Lower(bundleName);
  // The last mark counts, and only the digits right behind it: "z_glow_fx12_b" gives 12. Without a
  // mark or digits the result is 0, which StartByName takes as no bone named.
  const size_t mark = name.rfind(kMark);
  if (mark == name.npos) return 0;
  const std::string_view rest = std::string_view(name).substr(mark + kMark.size());
  return Parse<int32_t>(rest.substr(0, rest.find_first_not_of("0123456789"))).value_or(0);
}

std::string AttachStemFx(QelCosprePlugFx& host, std::string_view stem) {
  if (stem.empty()) return "0";
  const auto parts = CospreFxParts(stem);
  // Names are not tried when listed parts exist but fail to start; the log then shows "0@".
  return parts.empty() ? PlugEffects(host).StartByName(stem) : PlugEffects(host).StartListed(parts);
}

}  // namespace Dress
