/*
 * Finds scene files in the open packs, builds their objects and swaps whole scenes. Load,
 * LoadBeside and Unload settle their target at once but leave the change to a job queued in
 * SceneStore. Inside that job SceneLoad parses the file, and Open makes the new record, closes the
 * old scenes if asked to, attaches the roots and fires Loaded, in that order.
 */
#include "engine/scene/scenes.h"

#include "engine/assets/assets.h"
#include "engine/assets/tree_reader.h"
#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "engine/base/text.h"
#include "engine/scene/lifecycle.h"
#include "engine/scene/scene_store.h"

namespace engine {
namespace {

// Three spellings fit: the full path, the file's name, or the path without its ending.
// "assets/zones/HARBOR" is tried as "assets/zones/HARBOR.scene" and so fits
// "Assets/Zones/harbor.scene".
bool Fits(std::string_view asked, std::string_view path) {
  return EqualFold(asked, path) || EqualFold(asked, SceneStore::NameOf(path)) ||
         EqualFold(std::string(asked) + ".scene", path);
}

// The file is read when the scene is made, from a mapping that stays.
struct SceneFile : Asset {
  static constexpr std::string_view kEndings = ".scene";
  static std::shared_ptr<SceneFile> Load(const AssetSource& source) {
    auto made = std::make_shared<SceneFile>();
    made->source = source;
    return made;
  }
  AssetSource source;
};

std::shared_ptr<SceneFile> FindFile(std::string_view name) {
  for (PackFile* pack : OpenPacks())
    for (auto path : pack->Scenes())
      if (Fits(name, path)) return pack->Find<SceneFile>(path);
  return nullptr;
}

void Close(int id) {
  auto& store = SceneStore::Get();
  // A job may run after its scene has gone, as when Unload was asked for twice; then there is
  // nothing to do.
  if (!store.Find(id)) return;
  // Another scene becomes active before the first Destroy, so that objects made meanwhile don't
  // land in the one being emptied.
  if (store.active == id) {
    auto other = std::ranges::find_if(store.scenes,
                                      [&](const SceneRecord& s) { return s.id != id && s.id != SceneStore::kKept; });
    store.active = other == store.scenes.end() ? SceneStore::kKept : other->id;
  }
  while (!store.Find(id)->roots.empty()) Destroy(*store.Find(id)->roots.front());
  std::erase_if(store.scenes, [&](const SceneRecord& s) { return s.id == id; });
}

// Reads the whole file first, so that a broken one leaves everything as it is.
class SceneLoad {
 public:
  explicit SceneLoad(const AssetSource& source) : _path(source.path), _document(source.Text()), _reader(source.path) {
    simdjson::dom::array roots;
    if (_document.Root()["roots"].get(roots)) throw std::runtime_error("it has no list of roots");
    for (auto root : roots) _reader.Add(root);
  }

  // As much as a frame has time for. True: all is read.
  bool ReadSome() {
    constexpr double kSeconds = 0.02;
    constexpr size_t kComponents = 64;
    const double until = Clock::Real() + kSeconds;
    // The clock is read after a batch, so each call gets at least one batch done and may run over
    // by as much as one.
    while (!_reader.FillSome(kComponents))
      if (Clock::Real() >= until) return false;
    return true;
  }

  void Open(bool alone) {
    const auto roots = _reader.Finish();
    auto& store = SceneStore::Get();
    // Listed before Make, or the new scene would be closed along with the old ones.
    const auto old = Scenes::All();
    const int id = store.Make(_path).id;
    if (alone) {
      store.active = id;
      for (Scene scene : old) Close(SceneStore::Id(scene));
    }
    Lifecycle::Attach(roots, id);
    Scenes::Loaded(SceneStore::Handle(id));
  }

 private:
  std::string _path;
  // Declared before the reader and thus destroyed after it: the roots given to the reader are
  // views into this document.
  JsonDocument _document;
  TreeReader _reader;
};

SceneJob AskToOpen(std::shared_ptr<SceneFile> file, bool alone) {
  return SceneStore::Get().Ask([file, alone, load = std::shared_ptr<SceneLoad>()]() mutable {
    try {
      // Made on the job's first run and kept in the closure, so that a later run goes on where the
      // last one stopped.
      if (!load) load = std::make_shared<SceneLoad>(file->source);
      // False keeps the job for another frame. A load that replaces everything skips the slices
      // and opens in a single run.
      if (!alone && !load->ReadSome()) return false;
      load->Open(alone);
    } catch (const std::exception& e) {
      LogError("[Scene] {}: {}", file->source.path, e.what());
    }
    // True after an error too, so a broken file is logged once and not tried again.
    return true;
  });
}

}  // namespace

bool Scene::Valid() const { return _id && SceneStore::Get().Find(_id); }

const std::string& Scene::Name() const {
  static const std::string none;
  auto* scene = SceneStore::Get().Find(_id);
  return scene ? scene->name : none;
}

const std::string& Scene::Path() const {
  static const std::string none;
  auto* scene = SceneStore::Get().Find(_id);
  return scene ? scene->path : none;
}

// A view of the live list: adding or destroying roots may invalidate it, so copy it before a loop
// that does.
std::span<Node* const> Scene::Roots() const {
  auto* scene = SceneStore::Get().Find(_id);
  return scene ? std::span<Node* const>(scene->roots) : std::span<Node* const>();
}

// Jobs count upwards: with applied at 4, job 4 is done and job 5 is not.
bool SceneJob::Done() const { return _job <= SceneStore::Get().applied; }

Event<Scene> Scenes::Loaded;

bool Scenes::CanLoad(std::string_view name) { return bool(FindFile(name)); }

SceneJob Scenes::Load(std::string_view name) {
  if (auto file = FindFile(name)) return AskToOpen(file, true);
  LogError("[Scene] there is no scene \"{}\"", name);
  return {};
}

SceneJob Scenes::LoadBeside(std::string_view name) {
  if (auto file = FindFile(name)) return AskToOpen(file, false);
  throw std::runtime_error(fmt::format("there is no scene \"{}\"", name));
}

SceneJob Scenes::Unload(Scene scene) {
  return SceneStore::Get().Ask([id = SceneStore::Id(scene)] {
    Close(id);
    return true;
  });
}

Scene Scenes::Make(std::string_view name) { return SceneStore::Handle(SceneStore::Get().Make(name).id); }

std::vector<Scene> Scenes::All() {
  std::vector<Scene> all;
  for (auto& scene : SceneStore::Get().scenes)
    if (scene.id != SceneStore::kKept) all.push_back(SceneStore::Handle(scene.id));
  return all;
}

Scene Scenes::Find(std::string_view name) {
  for (auto& scene : SceneStore::Get().scenes)
    if (scene.id != SceneStore::kKept && Fits(name, scene.path)) return SceneStore::Handle(scene.id);
  return {};
}

Scene Scenes::Active() { return SceneStore::Handle(SceneStore::Get().active); }

void Scenes::SetActive(Scene scene) {
  if (scene.Valid()) SceneStore::Get().active = SceneStore::Id(scene);
}

void Scenes::Move(Node& root, Scene scene) { SceneStore::Get().Move(root, SceneStore::Id(scene)); }
void Scenes::Keep(Node& root) { SceneStore::Get().Move(root, SceneStore::kKept); }

}  // namespace engine
