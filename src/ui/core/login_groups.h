// The login scene's windows: groups on the canvas "GameCanvas", of which one is shown at a time.
#pragma once
#include "engine/scene/node.h"
#include "kit/engine.h"

namespace QelUiPanels {

Ref<Node> FindGameCanvas();  // also while it is hidden
void EnsureCanvasActive(Node& canvas);
Ref<Node> FindGroup(Node& root,
                    std::string_view groupId);  // of several the largest, but first of all the root's own child
// A new one is hidden. The last two are the log's lines for a layout that can't be had.
Ref<Node> FindOrBuildGroup(Node& canvas, std::string_view groupId, std::string_view layout, std::string_view missing,
                           std::string_view broken);
void SetGroupActive(Node& root, std::string_view groupId, bool active);
void HideAuthPanels(Node& canvas);  // the choice of a nation, and whatever shows or makes characters

}  // namespace QelUiPanels
