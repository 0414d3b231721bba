/*
 * Turns names into loaded assets and keeps them, so that asking again gives the same object. Find
 * and All get a range of files from the archive, Suits picks those whose ending fits the kind, and
 * Load or AddAll read a file through Try on the first request and answer from its cache entry
 * afterwards. _loaded runs parallel to the archive's sorted files, so one index serves both. Find
 * and All throw when called off the main thread, as the caches have no lock.
 */
#include "engine/assets/assets.h"

#include "engine/base/log.h"
#include "engine/base/threads.h"

namespace engine {

std::function<std::shared_ptr<Asset>(const AssetKind&, std::string_view)> findAsset =
    [](const AssetKind& kind, std::string_view path) { return BuiltIn().Find(kind, path); };

std::string_view AssetSource::Ending() const {
  // Whichever comes last decides: in "UI/v1.2/kit" it is the "/", so the dot in the folder's name
  // is no ending.
  auto dot = path.find_last_of("./");
  return dot == path.npos || path[dot] == '/' ? "" : path.substr(dot);
}

std::string_view AssetSource::Stem() const {
  auto name = path.substr(path.rfind('/') + 1);
  return name.substr(0, name.size() - Ending().size());
}

std::optional<AssetSource> AssetSource::Beside(std::string_view ending) const {
  // "UI/Login/kit.png" with ".sprites.json" gives "UI/Login/kit.sprites.json". The archive takes
  // only ".json" off for its key, hence the comparison of endings below.
  std::string other = std::string(path.substr(0, path.size() - Ending().size())) + std::string(ending);
  auto found = archive->Find(other);
  for (auto& file : archive->Files().subspan(found.first, found.count))
    if (file.ending == found.ending) return AssetSource{archive, file.path, file.bytes, pack};
  return {};
}

uint32_t EndingBits(std::string_view endings) {
  uint32_t bits = 0;
  // The spaces around both sides make only whole endings match. ".png .jpg" gives bits 6 and 7,
  // which is 192; an ending that the archive doesn't know adds nothing.
  for (size_t i = 0; i < std::size(Archive::kEndings); ++i)
    if ((" " + std::string(endings) + " ").find(fmt::format(" {} ", Archive::kEndings[i])) != std::string::npos)
      bits |= 1u << i;
  return bits;
}

std::shared_ptr<TextAsset> TextAsset::Load(const AssetSource& source) {
  auto made = std::make_shared<TextAsset>();
  made->text = source.Text();
  if (made->text.starts_with("\xEF\xBB\xBF")) made->text.erase(0, 3);  // a byte order mark
  return made;
}

namespace {

// Never deleted, so a pack that goes away while the program exits can still take itself off the
// list.
std::vector<PackFile*>& Packs() {
  static auto& packs = *new std::vector<PackFile*>;
  return packs;
}

std::shared_ptr<PackFile>& Application() {
  static auto& pack = *new std::shared_ptr<PackFile>;
  return pack;
}

}  // namespace

PackFile& BuiltIn() {
  // Also applies after SetBuiltIn(nullptr). A reference from here lasts only as long as somebody
  // holds that pack, so don't keep it across SetBuiltIn.
  if (!Application()) Application() = std::make_shared<PackFile>(Archive::Empty(), "application");
  return *Application();
}
void SetBuiltIn(std::shared_ptr<PackFile> pack) { Application() = std::move(pack); }
std::span<PackFile* const> OpenPacks() { return Packs(); }

std::shared_ptr<PackFile> PackFile::Open(const std::string& path) {
  try {
    return std::make_shared<PackFile>(Archive::Open(path), path.substr(path.rfind('/') + 1));
  } catch (const std::exception& e) {
    LogWarning("[Pack] {} can't be read: {}", path, e.what());
    return nullptr;
  }
}

PackFile::PackFile(std::shared_ptr<const Archive> archive, std::string name)
    : _archive(std::move(archive)), _name(std::move(name)) {
  _loaded.resize(_archive->Files().size());
  const uint32_t text = EndingBits(".txt"), scene = EndingBits(".scene");
  for (auto& file : _archive->Files()) {
    // _names.size() is this file's index only until the push below. Suits reads the ending from
    // this first entry, not from those chained to it.
    _loaded[_names.size()].ending = file.ending ? file.ending : text;  // any other file is a text
    _names.push_back(file.path);
    if (file.ending == scene) _scenes.push_back(file.path);
  }
  Packs().push_back(this);
}

PackFile::~PackFile() { std::erase(Packs(), this); }

bool PackFile::Suits(size_t file, const AssetKind& kind, uint32_t asked) const {
  uint32_t ending = _loaded[file].ending;
  return ending & kind.endings && (!asked || asked == ending);
}

std::shared_ptr<Asset> PackFile::Find(const AssetKind& kind, std::string_view name, std::string_view folder) {
  if (!Main::IsThread()) throw std::logic_error("assets belong to the main thread");
  auto found = _archive->Find(name, folder);
  // A file that can't be loaded gives none, and the next one gets its turn: after a broken
  // "kit.png", "kit.jpg".
  for (uint32_t i = found.first; i < found.first + found.count; ++i)
    if (Suits(i, kind, found.ending))
      if (auto& asset = Load(i, kind)) return asset;
  // Comes second, so a file with "#" in its own name wins. The part after "#" must match in case.
  if (auto inside = name.find('#'); inside != name.npos)
    for (auto& asset : All(kind, name.substr(0, inside), folder))
      if (asset->name == name.substr(inside + 1)) return asset;
  return nullptr;
}

Assets PackFile::All(const AssetKind& kind, std::string_view name, std::string_view folder) {
  if (!Main::IsThread()) throw std::logic_error("assets belong to the main thread");
  Assets all;
  auto found = _archive->Find(name, folder);
  // Stops at the first file that gives anything. The folder is searched only when no file did, and
  // then without regard to the ending asked for.
  for (uint32_t i = found.first; i < found.first + found.count && all.empty(); ++i)
    if (Suits(i, kind, found.ending)) AddAll(i, kind, all);
  if (all.empty())
    for (uint32_t i = found.firstBelow; i < found.firstBelow + found.countBelow; ++i)
      if (Suits(i, kind, 0)) AddAll(i, kind, all);
  return all;
}

bool PackFile::Has(std::string_view name, std::string_view folder) const {
  auto found = _archive->Find(name, folder);
  auto files = _archive->Files().subspan(found.first, found.count);
  return std::ranges::any_of(files, [&](auto& file) { return !found.ending || found.ending == file.ending; });
}

PackFile::Loaded& PackFile::CacheOf(size_t file, const AssetKind& kind) {
  // Kinds are told apart by address, which works because KindOf keeps one object for each type.
  // Added entries lie on the heap, so references stay valid when loading one asset asks for
  // another kind.
  Loaded* at = &_loaded[file];
  while (at->kind && at->kind != &kind) {
    if (!at->next) at->next = std::make_unique<Loaded>();
    at = at->next.get();
  }
  at->kind = &kind;
  return *at;
}

void PackFile::Try(size_t index, const std::function<void(const AssetSource&)>& load) {
  const Archive::File& file = _archive->Files()[index];
  try {
    load({_archive, file.path, file.bytes, this});
  } catch (const std::exception& e) {
    LogWarning("[Pack] {}: {}: {}", _name, file.path, e.what());
  }
}

const std::shared_ptr<Asset>& PackFile::Load(size_t file, const AssetKind& kind) {
  Loaded& cache = CacheOf(file, kind);
  if (!std::exchange(cache.tried, true))  // a file that asks for itself while it is read gets none
    Try(file, [&](const AssetSource& source) {
      auto made = kind.load(source);
      if (made && made->name.empty()) made->name = source.Stem();
      cache.one = std::move(made);
    });
  return cache.one;
}

void PackFile::AddAll(size_t file, const AssetKind& kind, Assets& into) {
  if (!kind.loadAll) {
    if (auto& one = Load(file, kind)) into.push_back(one);
    return;
  }
  Loaded& cache = CacheOf(file, kind);
  if (!std::exchange(cache.triedAll, true))
    Try(file, [&](const AssetSource& source) { cache.all = kind.loadAll(source); });
  into.insert(into.end(), cache.all.begin(), cache.all.end());
}

void PackFile::ReleaseUnused() {
  // A count of 1 is the cache's own hold, and an empty pointer counts 0. One asset in use keeps
  // all that its file gave for that kind.
  auto unused = [](const std::shared_ptr<Asset>& asset) { return asset.use_count() <= 1; };
  // Goes round until a pass frees nothing, since what one asset held may lie in an entry already
  // passed.
  for (bool more = true; std::exchange(more, false);)  // a sprite lets go of its texture
    for (Loaded& first : _loaded)
      for (Loaded* at = &first; at; at = at->next.get())
        if ((at->one || !at->all.empty()) && unused(at->one) && std::ranges::all_of(at->all, unused)) {
          at->one = nullptr;
          // Lets the next request read the file again. Entries that hold nothing are skipped
          // above, so a failed file isn't retried or logged again.
          at->tried = at->triedAll = false;
          more = true;
          at->all.clear();
        }
}

}  // namespace engine
