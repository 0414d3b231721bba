// Scenes: named sets of root objects, loaded from ".scene" files of the application and of open packs.
#pragma once
#include "engine/event.h"

namespace engine {

class Node;

class Scene {
 public:
  bool Valid() const;
  const std::string& Name() const;
  std::span<Node* const> Roots() const;
  bool operator==(const Scene&) const = default;

 private:
  friend struct SceneStore;
  int _id = 0;
};

class SceneJob {
 public:
  bool Done() const;
  float Progress() const;

 private:
  friend struct SceneStore;
  int _job = 0;
};

namespace Scenes {
void Load(std::string_view name);  // at the start of the next frame; replaces every scene, kept objects stay
bool CanLoad(std::string_view nameOrPath);
SceneJob LoadBeside(std::string_view name);  // throws for an unknown name
SceneJob Unload(Scene);
std::span<const Scene> All();
Scene Active();
Scene Find(std::string_view name);  // not valid when it isn't loaded
void SetActive(Scene);
Scene Make(std::string_view name);  // an empty one
void Move(Node& root, Scene);
void Keep(Node& root);  // survives scene loads; in no listed scene
extern Event<Scene> Loaded;
}  // namespace Scenes

}  // namespace engine
