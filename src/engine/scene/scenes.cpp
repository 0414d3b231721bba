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

// "Zones/harbor.scene" -> "harbor"
std::string_view NameOf(std::string_view path) {
  auto name = path.substr(path.find_last_of("/\\") + 1);
  return EndsFold(name, ".scene") ? name.substr(0, name.size() - 6) : name;
}

bool Fits(std::string_view asked, std::string_view path) {
  return EqualFold(asked, path) || EqualFold(asked, NameOf(path)) || EqualFold(std::string(asked) + ".scene", path);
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
  if (!store.Find(id)) return;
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
    while (!_reader.FillSome(kComponents))
      if (Clock::Real() >= until) return false;
    return true;
  }

  void Open(bool alone) {
    const auto roots = _reader.Finish();
    auto& store = SceneStore::Get();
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
  JsonDocument _document;
  TreeReader _reader;
};

SceneJob AskToOpen(std::shared_ptr<SceneFile> file, bool alone) {
  return SceneStore::Get().Ask([file, alone, load = std::shared_ptr<SceneLoad>()]() mutable {
    try {
      if (!load) load = std::make_shared<SceneLoad>(file->source);
      if (!alone && !load->ReadSome()) return false;
      load->Open(alone);
    } catch (const std::exception& e) {
      LogError("[Scene] {}: {}", file->source.path, e.what());
    }
    return true;
  });
}

}  // namespace

SceneStore& SceneStore::Get() {
  static SceneStore& store = *new SceneStore;
  return store;
}

SceneRecord* SceneStore::Find(int id) {
  auto found = std::ranges::find(scenes, id, &SceneRecord::id);
  return found == scenes.end() ? nullptr : &*found;
}

SceneRecord& SceneStore::Make(std::string_view path) {
  return scenes.emplace_back(++lastId, std::string(NameOf(path)), std::string(path));
}

std::vector<Node*>& SceneStore::RootsOf(const Node& root) {
  static std::vector<Node*> none;
  SceneRecord* scene = Find(root._scene);
  return scene ? scene->roots : none;
}

Scene SceneStore::SceneOf(const Node& node) const {
  const Node* root = &node;
  while (root->Parent()) root = root->Parent();
  return Handle(root->_scene);
}

SceneJob SceneStore::Ask(std::function<bool()> change) {
  changes.push_back(std::move(change));
  SceneJob job;
  job._job = ++asked;
  return job;
}

void SceneStore::ApplyChanges() {
  for (size_t due = changes.size(); due > 0; --due) {
    auto change = std::move(changes.front());
    changes.pop_front();
    if (!change()) return changes.push_front(std::move(change));
    ++applied;
  }
}

void SceneStore::GiveUpChanges() {
  changes.clear();
  applied = asked;
}

void SceneStore::Move(Node& root, int scene) {
  root.SetParent(nullptr);
  if (root._scene == scene || !Find(scene)) return;
  Lifecycle::Unlink(root);
  Lifecycle::Link(root, nullptr, scene);
}

Scene SceneStore::Handle(int id) {
  Scene scene;
  scene._id = id;
  return scene;
}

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

std::span<Node* const> Scene::Roots() const {
  auto* scene = SceneStore::Get().Find(_id);
  return scene ? std::span<Node* const>(scene->roots) : std::span<Node* const>();
}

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
