// Scenes: named sets of root objects, loaded from ".scene" files of the application and of open packs.
//
//   Scenes::Load("Login");                          // at the start of the next frame; kept objects stay
//   Scenes::Loaded.Set(*this, &QelWorld::OnScene);  // its created callbacks have run, its started ones have not
#pragma once
#include "engine/scene/event.h"

namespace engine {

class Node;

class Scene {
 public:
  bool Valid() const;
  const std::string& Name() const;  // "harbor"
  const std::string& Path() const;  // "Assets/Zones/harbor.scene"; the name when it was made by code
  std::span<Node* const> Roots() const;
  bool operator==(const Scene&) const = default;

 private:
  friend struct SceneStore;
  int _id = 0;
};

// A change that was asked for. It is done at the start of the next frame, unless a large scene is being loaded.
class SceneJob {
 public:
  bool Done() const;

 private:
  friend struct SceneStore;
  int _job = 0;
};

// A scene is named by its path in the pack or by its file's name alone, in any case.
namespace Scenes {
bool CanLoad(std::string_view name);
SceneJob Load(std::string_view name);        // takes the place of every scene; one line to the log when it is unknown
SceneJob LoadBeside(std::string_view name);  // a little in each frame; throws when it is unknown
SceneJob Unload(Scene);
Scene Make(std::string_view name);  // an empty one

std::vector<Scene> All();           // in the order in which they came
Scene Find(std::string_view name);  // among the loaded ones; not valid when there is none
Scene Active();                     // where objects without a parent are made
void SetActive(Scene);

void Move(Node& root, Scene);
void Keep(Node& root);  // it survives scene loads, and stands in no listed scene
extern Event<Scene> Loaded;
}  // namespace Scenes

}  // namespace engine
