// A window for a gate's destinations, from the exported art. The gates show QelWarpScreen instead: nothing opens it.
//
//   if (auto window = QelQelmExportWarpFactory::Build(canvas)) window->SetActive(true);
#pragma once
#include "engine/scene/node.h"
#include "kit/engine.h"

namespace QelQelmExportWarpFactory {
Ref<Node> Build(Node& canvas);  // a new one each time, hidden; none without its art
}
