// The login scene's windows: groups on the canvas "GameCanvas", of which one is shown at a time.
#pragma once
#include "engine/node.h"
#include "kit/engine.h"

namespace QelUiPanels {

Ref<Node> FindGameCanvas();  // also while it is hidden
void EnsureCanvasActive(Node& canvas);
Ref<Node> FindGroup(Node& root, std::string_view groupId);  // of several the largest, but first of all the root's own child
Ref<Node> FindOrBuildGroup(Node& canvas, std::string_view groupId, std::string_view layout);  // a new one is hidden
void SetGroupActive(Node& root, std::string_view groupId, bool active);
void HideAuthPanels(Node& canvas);  // the choice of a nation, and whatever shows or makes characters

}  // namespace QelUiPanels
