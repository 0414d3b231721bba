// Template: an object tree in a file (".prefab"), to be copied into a scene as often as wanted. Data assets (".asset") share
// its field format.
#pragma once
#include "engine/asset.h"

namespace engine {

class Node;

class Template : public Asset {
 public:
  static constexpr std::string_view kEndings = ".prefab .glb";
  static std::shared_ptr<Template> Load(const AssetSource&);
  Node& Make(Node* parent = nullptr) const;  // all fields and references are set before the first created callback

 private:
  friend class TemplateReader;
  Ref<Node> _source;  // kept out of every scene and search
};

// Builds the child that a template names as {"layout": path, "group": id}. The interface framework installs it.
extern std::function<Node*(Node& parent, std::string_view layout, std::string_view group)> buildLayout;

}  // namespace engine
