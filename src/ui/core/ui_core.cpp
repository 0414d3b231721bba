/*
 * Registers the component classes of the interface and fills two hooks, `buildLayout` and
 * `elementId`, through which other code can build layout groups and read element ids without
 * knowing the classes here.
 */
#include "ui/core/ui_core.h"

#include "engine/assets/template.h"
#include "engine/scene/node.h"
#include "engine/script/script_view.h"
#include "ui/core/kit/drag_move.h"
#include "ui/core/layout_components.h"
#include "ui/core/npc_quest_layout.h"
#include "ui/core/safe_area.h"
#include "ui/core/uif/ui_button_visual.h"
#include "ui/core/uif/ui_element.h"
#include "ui/core/uif/ui_progress.h"
#include "ui/core/uif/uif_builder.h"
#include "ui/core/uif/uif_json.h"

namespace {

// Appends one group of a layout file below `parent`. Returns null if the file doesn't load or the
// group isn't made, so callers must check.
Node* BuildLayout(Node& parent, std::string_view path, std::string_view group) {
  auto file = QelUifJson::Load(path, fmt::format("[Template] Missing {}", path), fmt::format("[Template] {}: ", path));
  QelUifBuilder::BuildResult unused;
  auto made = file ? QelUifBuilder::AppendScreenGroup(*file, parent, unused, group, false) : nullptr;
  return made ? &made->node() : nullptr;
}

}  // namespace

void RegisterUiCore() {
  Register<QelUiElement, QelUiButtonVisual, QelUiProgress, QelSafeAreaBleed, QelSafeAreaDriver, DragMove>();
  Register<ContentFitterRefresh, ImageBouncingEffects, InputFormatter, LoadingScreen, versionText>();
  Register<QuestCollectItemSlot, UINpcQuest>();
  buildLayout = BuildLayout;
  elementId = [](const Node& node) {
    const auto tag = node.Get<QelUiElement>();
    // The view points into the tag's own id, so it mustn't outlive the component; a node without a
    // tag gives an empty id.
    return tag ? std::string_view(tag->id) : "";
  };
}
