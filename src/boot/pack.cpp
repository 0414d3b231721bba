/*
 * Maps an asset path to a content pack, opens that pack when first needed and looks inside, with
 * the application package as the fallback for Find and FindAll. One table keeps the state of each
 * pack, another the hashes of files. With a patch server, LocalPackMatches must have compared a
 * pack's file with the saved manifest before OpenBundle will open it. After a file is replaced,
 * Forget has to come first and then a new check.
 */
#include "boot/pack.h"

#include "boot/client_config.h"
#include "boot/r2_client.h"
#include "engine/assets/template.h"
#include "engine/base/json.h"
#include "engine/base/log.h"
#include "engine/base/text.h"
#include "engine/base/threads.h"
#include "engine/platform/files.h"
#include "engine/scene/step.h"
#include "kit/engine.h"

namespace {

constexpr std::string_view kResources = "Assets/Resources/";

struct Bundle {
  std::shared_ptr<PackFile> pack;
  bool checked = false;  // its file is what the patch server has published
  bool failed = false;   // it can't be opened, until there is another file
};
TextMap<Bundle> bundles;

struct KnownHash {
  int64_t size = -1, writeTime = 0;
  std::string sha256;
};
TextMap<KnownHash> hashes;  // by file

bool loginPacksVerified = false;

Bundle& BundleOf(std::string_view name) {
  // Looked up before inserting, so a string is made only for a name that is new. Asking about a
  // pack creates its entry.
  auto known = bundles.find(name);
  return known == bundles.end() ? bundles[std::string(name)] : known->second;
}

std::string WithSlashes(std::string_view path) { return Replace(path, "\\", "/"); }

std::string_view WithoutLeadingSlashes(std::string_view path) {
  return path.substr(std::min(path.find_first_not_of("/\\"), path.size()));
}

// What the pack of a path gives, else the other pack where it may be.
template <class F>
auto Ask(std::string_view path, F ask) {
  // A default result, a null pointer or an empty list, means "not here" and sends the search on.
  // Most packs have no alternate; OpenBundle gives none for the empty name.
  auto home = QelPack::BundleForPath(path);
  for (auto name : {home, QelPack::AlternateBundle(home)})
    if (PackFile* pack = QelPack::OpenBundle(name))
      if (auto found = ask(*pack); found != decltype(found)()) return found;
  return std::invoke_result_t<F, PackFile&>();
}

KnownHash FileFacts(const std::string& file) { return {Files::Size(file), Files::WriteTime(file), ""}; }

bool HashKnown(const std::string& file, const KnownHash& now) {
  auto known = hashes.find(file);
  // Size and write time stand for the content, which spares reading a whole pack again.
  return known != hashes.end() && known->second.size == now.size && known->second.writeTime == now.writeTime;
}

}  // namespace

// ---- Assets

std::shared_ptr<Asset> QelPack::Find(const AssetKind& kind, std::string_view path) {
  if (path.empty()) return nullptr;
  auto inPack = WithoutLeadingSlashes(path);
  if (auto found = Ask(path, [&](PackFile& pack) { return pack.Find(kind, inPack, kResources); })) return found;
  // The application package gets the path as the caller gave it, with any leading slashes.
  return BuiltIn().Find(kind, path);
}

Assets QelPack::FindAll(const AssetKind& kind, std::string_view path) {
  if (path.empty()) return {};
  auto inPack = WithoutLeadingSlashes(path);
  auto found = Ask(path, [&](PackFile& pack) { return pack.All(kind, inPack, kResources); });
  return found.empty() ? BuiltIn().All(kind, path) : found;
}

// Unlike Find, this passes no resources root to the pack and doesn't fall back to the application
// package.
std::shared_ptr<Asset> QelPack::FindAssetPath(const AssetKind& kind, std::string_view assetPath) {
  return Ask(assetPath, [&](PackFile& pack) { return pack.Find(kind, assetPath); });
}

Assets QelPack::FindAllAtAssetPath(const AssetKind& kind, std::string_view assetPath) {
  return Ask(assetPath, [&](PackFile& pack) { return pack.All(kind, assetPath); });
}

void QelPack::ClearLoadCache() {
  // The packs themselves stay open; their entries in the table aren't touched.
  for (PackFile* pack : OpenPacks()) pack->ReleaseUnused();
}

// ---- Packs

std::string_view QelPack::BundleForPath(std::string_view path) {
  struct Row {
    std::string_view folder, bundle;
  };
  static constexpr Row kRows[] = {{"Chr/", kChrBundleName},
                                  {"Maps/", kMapsBundleName},
                                  {"Fx/", kFxBundleName},
                                  {"effects/", kFxBundleName},
                                  {"UI/", kUiBundleName},
                                  {"Icons/", kUiBundleName},
                                  {"NpcImg/", kUiBundleName},
                                  {"Sound/", kSoundBundleName},
                                  {"Assets/Nodes/", kNodesBundleName},
                                  {"Nodes/", kNodesBundleName},
                                  {"Assets/Zones/", kZonesBundleName}};
  // Declared outside the branch because path goes on pointing into it.
  std::string slashed;
  if (path.find('\\') != path.npos) path = slashed = WithSlashes(path);
  if (BeginsFold(path, kResources)) path.remove_prefix(kResources.size());
  auto row = std::ranges::find_if(kRows, [&](const Row& r) { return BeginsFold(path, r.folder); });
  return row == std::end(kRows) ? kMiscBundleName : row->bundle;
}

std::string_view QelPack::AlternateBundle(std::string_view bundleName) {
  // Sound and misc stand in for each other, so a sound filed under misc is still found.
  return bundleName == kSoundBundleName ? kMiscBundleName : bundleName == kMiscBundleName ? kSoundBundleName : "";
}

PackFile* QelPack::OpenBundle(std::string_view bundleName) {
  if (bundleName.empty()) return nullptr;
  Bundle& bundle = BundleOf(bundleName);
  // An open pack is returned at once. A failed one isn't tried again until Forget, and an
  // unchecked one stays closed while patching is on.
  if (bundle.pack || bundle.failed || (PatchEnabled() && !bundle.checked)) return bundle.pack.get();
  std::string file = BundleDownloadPath(bundleName);
  // Not marked as failed, so a file that arrives later is opened by the next call.
  if (!Files::Exists(file)) return nullptr;
  bundle.pack = PackFile::Open(file);
  bundle.failed = !bundle.pack;
  return bundle.pack.get();
}

bool QelPack::IsBundleOpen(std::string_view bundleName) { return bool(BundleOf(bundleName).pack); }

// The name is taken by value because the coroutine outlives the call that starts it. A pack
// already open costs no frame.
Step QelPack::CoEnsureLoaded(std::string bundleName) {
  if (bundleName.empty() || IsBundleOpen(bundleName)) co_return;
  if (!Files::Exists(BundleDownloadPath(bundleName)))
    LogError("[Pack] Missing {}", bundleName);
  else if (!OpenBundle(bundleName))
    LogError("[Pack] Could not open {}", bundleName);
  co_await NextFrame();  // one pack a frame
}

Step QelPack::CoPreloadCharacterHall() {
  for (const char* name : {kMiscBundleName, kChrBundleName, kNodesBundleName}) co_await CoEnsureLoaded(name);
}

// ---- Maps

std::string QelPack::LeafName(std::string_view value) {
  // "Maps\harbor.day.scene" becomes "harbor.day.scene", then "harbor.day", then "harbor". A dot at
  // the very start is kept.
  std::string leaf = Trim(WithSlashes(value));
  leaf.erase(0, leaf.rfind('/') + 1);
  if (EndsFold(leaf, ".scene")) leaf.resize(leaf.size() - 6);
  if (auto dot = leaf.rfind('.'); dot != leaf.npos && dot > 0) leaf.resize(dot);
  return leaf;
}

std::optional<std::string> QelPack::TryResolveZoneScene(std::string_view mapOrScene) {
  std::string leaf = LeafName(mapOrScene);
  PackFile* zones = leaf.empty() ? nullptr : OpenBundle(kZonesBundleName);
  if (!zones) return {};
  for (std::string_view scene : zones->Scenes()) {
    auto parts = Split(scene, "/");
    // "harbor" fits both "Assets/Zones/harbor/main.scene", by its folder, and
    // "Assets/Zones/harbor.scene", by its file name. The first fit in the pack's order wins.
    bool folder = parts.size() > 1 && EqualFold(parts[parts.size() - 2], leaf);
    if (folder || EqualFold(parts.back(), leaf + ".scene")) return std::string(scene);
  }
  return {};
}

int QelPack::ZoneSceneCount() {
  PackFile* zones = OpenBundle(kZonesBundleName);
  return zones ? int(zones->Scenes().size()) : -1;
}

std::shared_ptr<Template> QelPack::LoadMapRoot(std::string_view mapId) {
  PackFile* maps = mapId.empty() ? nullptr : OpenBundle(kMapsBundleName);
  if (!maps) return nullptr;
  // The slashes on both sides keep "harbor" from matching a folder "harbor2".
  std::string folder = "/" + LeafName(mapId) + "/";
  for (std::string_view name : maps->Names())
    if (ContainsFold(name, "/MapRoot") && ContainsFold(name, folder)) return maps->Find<Template>(name);
  return nullptr;
}

// ---- Checks

bool QelPack::PatchEnabled() { return QelR2Client::Enabled(); }
std::string QelPack::BundleDownloadPath(std::string_view bundleName) {
  // The data folder's copy is the one that OpenBundle and the checks use.
  return Files::Join(Files::Join(Files::DataFolder(), "packs"), bundleName);
}
std::string QelPack::BundlePath(std::string_view bundleName) {
  return Files::Join(Files::Join(Files::StreamingFolder(), "packs"), bundleName);
}
std::string QelPack::ManifestPath() { return BundleDownloadPath("manifest.json"); }

void QelPack::SaveManifest(std::string_view json) {
  Files::MakeFolderFor(ManifestPath());
  Files::Write(ManifestPath(), json);
}

std::optional<QelPackManifest> QelPack::LoadLocalManifest() {
  try {
    // A missing file is parsed as empty text. Only JSON errors are caught here.
    return Json::Read<QelPackManifest>(Files::Read(ManifestPath()).value_or(""));
  } catch (const JsonError& error) {
    LogWarning("[Pack] {}: {}", ManifestPath(), error.what());
    return {};
  }
}

// The entry lies inside the manifest that was passed in, so the pointer is good only while that
// manifest lives.
const QelPackEntry* QelPack::FindEntry(const std::optional<QelPackManifest>& manifest, std::string_view id) {
  if (!manifest || id.empty()) return nullptr;
  auto entry = std::ranges::find(manifest->packs, id, &QelPackEntry::id);
  return entry == manifest->packs.end() ? nullptr : &*entry;
}

std::string QelPack::Sha256Of(const std::string& file) {
  // Taken before hashing: if the file changes meanwhile, the remembered facts no longer fit and
  // the next call hashes again.
  KnownHash now = FileFacts(file);
  if (!HashKnown(file, now)) {
    now.sha256 = Files::Sha256(file);
    hashes[file] = now;
  }
  return hashes[file].sha256;
}

// Fills the same table as Sha256Of, so a later LocalPackMatches needn't read the whole file on the
// calling thread.
Step QelPack::CoHash(std::string bundleName) {
  std::string file = BundleDownloadPath(bundleName);
  KnownHash now = FileFacts(file);
  if (HashKnown(file, now) || !Files::Exists(file)) co_return;
  std::atomic<bool> done = false;
  // Declared after now and done, so it is destroyed before the variables its thread writes to.
  Worker worker("QelPackHash", [&](std::stop_token) {
    now.sha256 = Files::Sha256(file);
    // Set last: the coroutine reads the hash only after it has seen this flag.
    done = true;
  });
  co_await Until([&done] { return done.load(); });
  // Stored here and not in the worker, which keeps the table out of that thread.
  hashes[file] = now;
}

bool QelPack::LocalPackMatches(std::string_view bundleName) {
  std::string file = BundleDownloadPath(bundleName);
  auto manifest = LoadLocalManifest();
  const QelPackEntry* entry = FindEntry(manifest, bundleName);
  // The hash comes last, since it may have to read the whole file. No manifest, no entry or an
  // entry without a hash is no match. Upper and lower case in the hash don't matter.
  bool matches = entry && !entry->sha256.empty() && Files::Exists(file) && EqualFold(Sha256Of(file), entry->sha256);
  // This is what allows OpenBundle to open the pack. A later mismatch doesn't take it back; Forget
  // does.
  if (matches) BundleOf(bundleName).checked = true;
  return matches;
}

// Resets all three marks and drops this table's hold on the open pack.
void QelPack::Forget(std::string_view bundleName) { BundleOf(bundleName) = {}; }

// Without a patch server the answer is yes, and the file isn't looked at.
bool QelPack::PackFileReady(std::string_view bundleName) { return !PatchEnabled() || LocalPackMatches(bundleName); }

bool QelPack::LoginPacksReady() {
  if (!PatchEnabled()) return true;
  // Stops at the first pack that doesn't match, so those after it stay unchecked. A success is
  // remembered, a failure is tried again on the next call.
  if (!loginPacksVerified) loginPacksVerified = std::ranges::all_of(kLoginBundleNames, LocalPackMatches);
  return loginPacksVerified;
}

// Settles only the answer of LoginPacksReady. It doesn't mark the single packs as checked, which
// OpenBundle asks for while patching is on.
void QelPack::MarkLoginPacksVerified() { loginPacksVerified = true; }
