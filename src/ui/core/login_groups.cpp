/*
 * Finds the groups of the login screens by id, builds a missing one from its layout file, and
 * switches them on and off. The lookups by id go through FindGroup, which settles on one element
 * when several carry the same id.
 */
#include "ui/core/login_groups.h"

#include "engine/ui/canvas.h"
#include "ui/core/kit/find_element.h"
#include "ui/core/uif/uif_builder.h"
#include "ui/core/uif/uif_json.h"

namespace {

// Larger groups win, and a direct child of the root gets a million on top: at 100 by 100 it scores
// 1,010,000 and beats a nested 800 by 600 with 480,000. An area below 1 gives way to that of
// Size().
float Score(const Node& group, const Node& root) {
  const auto area = [](Vec2 size) { return std::abs(size.x * size.y); };
  const float shown = area(group.rect->Local().size);
  return (shown < 1 ? area(group.rect->Size()) : shown) + (group.Parent() == &root ? 1e6f : 0);
}

}  // namespace

Ref<Node> QelUiPanels::FindGameCanvas() {
  Ref<Node> found;
  All<Canvas>([&](Canvas& canvas) {
    if (!found && canvas.node().Named("GameCanvas")) found = canvas.node();
  });
  return found;
}

void QelUiPanels::EnsureCanvasActive(Node& canvas) {
  canvas.SetActive(true);
  if (auto layer = canvas.Get<Canvas>()) layer->SetEnabled(true);
}

Ref<Node> QelUiPanels::FindGroup(Node& root, std::string_view groupId) {
  auto groups = FindElements(root, groupId);
  // Score reads the rectangle, so elements without one have to go first.
  std::erase_if(groups, [](auto& group) { return !group->rect; });
  const auto best = std::ranges::max_element(groups, {}, [&](auto& group) { return Score(*group, root); });
  return best == groups.end() ? nullptr : *best;
}

Ref<Node> QelUiPanels::FindOrBuildGroup(Node& canvas, std::string_view groupId, std::string_view layout,
                                        std::string_view missing, std::string_view broken) {
  if (auto there = FindGroup(canvas, groupId)) return there;
  const auto file = QelUifJson::Load(layout, missing, broken);
  QelUifBuilder::BuildResult unused;
  if (file) QelUifBuilder::ReplaceScreenGroup(*file, canvas, unused, groupId, true);
  // Searched for again, since the build may have failed; then the result is none.
  return FindGroup(canvas, groupId);
}

void QelUiPanels::SetGroupActive(Node& root, std::string_view groupId, bool active) {
  // A group that isn't there is passed over, so HideAuthPanels can name some that were never
  // built.
  if (auto group = FindGroup(root, groupId)) group->SetActive(active);
}

void QelUiPanels::HideAuthPanels(Node& canvas) {
  for (auto id : {"Group_NationSelect", "Group_Ka_CharacterSelect", "Group_El_CharacterSelect",
                  "Group_Ka_CharacterCreate", "Group_El_CharacterCreate"})
    SetGroupActive(canvas, id, false);
}
