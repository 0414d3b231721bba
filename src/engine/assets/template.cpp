/*
 * Loads an object tree that stands in no scene, from glTF or through a TreeReader; the Template
 * owns it until its destructor.
 */
#include "engine/assets/template.h"

#include "engine/assets/tree_reader.h"
#include "engine/base/json.h"
#include "engine/base/text.h"
#include "engine/render/gltf_model.h"
#include "engine/scene/lifecycle.h"

namespace engine {

std::function<Node*(Node& parent, std::string_view layout, std::string_view group)> buildLayout;

std::shared_ptr<Template> Template::Load(const AssetSource& source) {
  if (!EndsFold(source.path, ".prefab")) return std::make_shared<Template>(GltfModel(source).MakeNodes());
  JsonDocument document(source.Text());
  TreeReader reader(source.path);
  reader.Add(document.Root());
  auto roots = reader.Finish();
  // Empty when the root's own template or layout can't be made. Finish has released the tree, so
  // the reader won't discard it.
  return roots.empty() ? nullptr : std::make_shared<Template>(*roots.front());
}

Template::~Template() { Lifecycle::Discard(_source); }

}  // namespace engine
