// Which scenes there are and which root objects each has. scenes.h is the face of it.
#pragma once
#include "engine/node.h"
#include "engine/scenes.h"

namespace engine {

struct SceneRecord {
  int id;
  std::string name;
  std::vector<Node*> roots;
};

struct SceneStore {
  static constexpr int kKept = 1;  // objects that survive scene loads; no listed scene

  std::deque<SceneRecord> scenes{{kKept, "", {}}};
  int active = kKept, lastId = kKept;

  static SceneStore& Get();
  SceneRecord* Find(int id);
  SceneRecord& Make(std::string_view name);
  std::vector<Node*>& RootsOf(const Node&);  // of the scene that holds this root
  Scene SceneOf(const Node&) const;
  static Scene Handle(int id);
  static int Id(Scene scene) { return scene._id; }
};

}  // namespace engine
