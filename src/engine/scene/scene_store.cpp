/*
 * Keeps the scenes with their root nodes, and a queue of scene changes to run later. Only a root's
 * scene id counts, so SceneOf climbs to the root first. Ask numbers the changes and ApplyChanges
 * counts the finished ones in the same order, which lets a job's number be compared with that
 * count.
 */
#include "engine/scene/scene_store.h"

#include "engine/base/text.h"
#include "engine/scene/lifecycle.h"

namespace engine {

SceneStore& SceneStore::Get() {
  static SceneStore& store = *new SceneStore;
  return store;
}

std::string_view SceneStore::NameOf(std::string_view path) {
  // Without a slash, npos + 1 wraps to 0 and the whole path is kept.
  auto name = path.substr(path.find_last_of("/\\") + 1);
  return EndsFold(name, ".scene") ? name.substr(0, name.size() - 6) : name;
}

SceneRecord* SceneStore::Find(int id) {
  auto found = std::ranges::find(scenes, id, &SceneRecord::id);
  return found == scenes.end() ? nullptr : &*found;
}

SceneRecord& SceneStore::Make(std::string_view path) {
  return scenes.emplace_back(++lastId, std::string(NameOf(path)), std::string(path));
}

std::vector<Node*>& SceneStore::RootsOf(const Node& root) {
  // Shared by all roots without a listed scene, so callers must not add to it.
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
  // The count is taken up front, so changes asked for meanwhile wait for the next call. An
  // unfinished one returns to the front and holds back those behind it.
  for (size_t due = changes.size(); due > 0; --due) {
    auto change = std::move(changes.front());
    changes.pop_front();
    if (!change()) return changes.push_front(std::move(change));
    ++applied;
  }
}

void SceneStore::GiveUpChanges() {
  changes.clear();
  // Dropped changes count as applied, so that later job numbers still match the count.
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

}  // namespace engine
