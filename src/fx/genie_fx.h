// The marker above a player who hunts automatically.
#pragma once
#include "engine/scene/node.h"
#include "kit/engine.h"

namespace QelGenieFx {

void Show(Node& body);
void Hide(Node& body);

}  // namespace QelGenieFx
