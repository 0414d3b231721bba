/*
 * Searches a tree depth first. Search serves both finders, and the answer of `take` decides: true
 * ends the walk at the first match, false goes on to collect them all. An empty key finds nothing,
 * so elements with an empty id aren't matched by it.
 */
#include "ui/core/kit/find_element.h"

#include "engine/base/text.h"
#include "ui/core/uif/ui_element.h"

namespace {

bool Matches(const Node& node, std::string_view key, FindOptions options) {
  if (options.by != By::Id && node.Named(key, options.fold)) return true;
  auto tag = options.by == By::Name ? nullptr : node.Get<QelUiElement>();
  return tag && (options.fold == Case::Exact ? tag->id == key : EqualFold(tag->id, key));
}

// Ends when `take` has had enough.
template <class F>
bool Search(Node& node, std::string_view key, FindOptions options, F take) {
  if (options.self && Matches(node, key, options) && take(node)) return true;
  // Only the root may be left out. `options` is a copy, so this changes nothing for the caller.
  options.self = true;
  return std::ranges::any_of(node.Children(), [&](Node* child) { return Search(*child, key, options, take); });
}

}  // namespace

Ref<Node> FindElement(Node& root, std::string_view key, FindOptions options) {
  Ref<Node> found;
  if (!key.empty())
    Search(root, key, options, [&](Node& node) {
      found = node;
      return true;
    });
  return found;
}

std::vector<Ref<Node>> FindElements(Node& root, std::string_view key, FindOptions options) {
  std::vector<Ref<Node>> found;
  if (!key.empty())
    Search(root, key, options, [&](Node& node) {
      found.push_back(node);
      return false;
    });
  return found;
}

Button& NeedButton(Node& element) {
  // A touch needs a graphic to land on, so an element without one gets a clear image. One that has
  // a graphic keeps its look.
  if (!element.Get<Graphic>()) element.Add<Image>().color = kClear;
  element.Get<Graphic>()->hit = true;
  return element.Need<Button>();
}
