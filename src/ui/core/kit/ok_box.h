#pragma once
#include "engine/scene/node.h"
#include "engine/ui/controls.h"
#include "kit/engine.h"

// Leaves a message box of the layouts with nothing but its OK button, which does this. None when the layout lacks it.
Ref<Button> KeepOnlyOk(Node& box, Component& owner, std::function<void()> onOk);
