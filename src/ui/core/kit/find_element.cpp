#include "ui/core/kit/find_element.h"

#include "engine/base/text.h"
#include "ui/core/uif/ui_element.h"

namespace {

bool Matches(const Node& node, std::string_view key, How how) {
  if (how.by != By::Id && node.Named(key, how.fold)) return true;
  auto tag = how.by == By::Name ? nullptr : node.Get<QelUiElement>();
  return tag && (how.fold == Case::Exact ? tag->id == key : EqualFold(tag->id, key));
}

// Ends when `take` has had enough.
template <class F>
bool Search(Node& node, std::string_view key, How how, F take) {
  if (how.self && Matches(node, key, how) && take(node)) return true;
  how.self = true;
  return std::ranges::any_of(node.Children(), [&](Node* child) { return Search(*child, key, how, take); });
}

}  // namespace

Ref<Node> FindElement(Node& root, std::string_view key, How how) {
  Ref<Node> found;
  if (!key.empty()) Search(root, key, how, [&](Node& node) { return found = node, true; });
  return found;
}

std::vector<Ref<Node>> FindElements(Node& root, std::string_view key, How how) {
  std::vector<Ref<Node>> found;
  if (!key.empty()) Search(root, key, how, [&](Node& node) { return found.push_back(node), false; });
  return found;
}
