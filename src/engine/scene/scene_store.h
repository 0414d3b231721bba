// Which scenes there are and which root objects each has. scenes.h is the face of it.
#pragma once
#include "engine/scene/node.h"
#include "engine/scene/scenes.h"

namespace engine {

struct SceneRecord {
  int id;
  std::string name, path;
  std::vector<Node*> roots;
};

struct SceneStore {
  static constexpr int kKept = 1;  // objects that survive scene loads; no listed scene

  std::deque<SceneRecord> scenes{{kKept, "", "", {}}};
  int active = kKept, lastId = kKept;

  static SceneStore& Get();
  static std::string_view NameOf(std::string_view path);  // "Zones/harbor.scene" -> "harbor"
  SceneRecord* Find(int id);
  SceneRecord& Make(std::string_view path);
  std::vector<Node*>& RootsOf(const Node&);  // of the scene that holds this root
  Scene SceneOf(const Node&) const;
  static Scene Handle(int id);
  static int Id(Scene scene) { return scene._id; }
  void Move(Node& root, int scene);

  // Changes that were asked for in the last frame; the loop carries them out first thing, in their order. One
  // that returns false goes on in the next frame.
  SceneJob Ask(std::function<bool()> change);
  void ApplyChanges();
  void GiveUpChanges();
  std::deque<std::function<bool()>> changes;
  int asked = 0, applied = 0;
};

}  // namespace engine
