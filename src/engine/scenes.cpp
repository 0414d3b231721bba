/*
 * Keeps the one table of scenes and turns handles into records by searching it for their id. A
 * handle whose scene is gone yields an empty name and no roots.
 */
#include "engine/scenes.h"

#include "engine/lifecycle.h"
#include "engine/scene_store.h"

namespace engine {

SceneStore& SceneStore::Get() {
  // Never deleted, so destructors that run at exit can still reach it.
  static SceneStore& store = *new SceneStore;
  return store;
}

SceneRecord* SceneStore::Find(int id) {
  auto found = std::ranges::find(scenes, id, &SceneRecord::id);
  return found == scenes.end() ? nullptr : &*found;
}

// Ids count up and are not used twice: the first scene made gets 2. Appending to a deque leaves
// references to earlier records valid.
SceneRecord& SceneStore::Make(std::string_view name) { return scenes.emplace_back(++lastId, std::string(name)); }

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

bool Scene::Valid() const { return _id && SceneStore::Get().Find(_id); }

const std::string& Scene::Name() const {
  static const std::string none;
  auto* scene = SceneStore::Get().Find(_id);
  return scene ? scene->name : none;
}

std::span<Node* const> Scene::Roots() const {
  auto* scene = SceneStore::Get().Find(_id);
  return scene ? std::span<Node* const>(scene->roots) : std::span<Node* const>();
}

Scene SceneStore::Handle(int id) {
  Scene scene;
  scene._id = id;
  return scene;
}

}  // namespace engine
