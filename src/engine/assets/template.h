// Template: an object tree in a file (".prefab", ".glb"), to be copied into a scene as often as wanted.
//
//   auto shop = pack->Find<Template>("UI/Shop");
//   Node& window = shop->Make(&canvas);          // all fields and references are set before the first created callback
#pragma once
#include "engine/assets/asset.h"
#include "engine/scene/node.h"

namespace engine {

class Template : public Asset {
 public:
  static constexpr std::string_view kEndings = ".prefab .glb";
  static std::shared_ptr<Template> Load(const AssetSource&);
  explicit Template(Node& loose) : _source(loose) {}
  ~Template() override;

  Node& Make(Node* parent = nullptr, CopyAs as = CopyAs::Source) const { return Copy(_source, parent, as); }
  Node& Source() const { return _source; }  // to look at: it stands in no scene, and no search finds it

 private:
  Node& _source;
};

// Builds the child that a template names as {"layout": path, "group": id}. The interface framework installs it.
extern std::function<Node*(Node& parent, std::string_view layout, std::string_view group)> buildLayout;

}  // namespace engine
