// The prompt that names the cost of a repair. Its screen writes the price and wires "Repair" and "Cancel".
//
//   _root = QelQelmExportRepairMenu::Ensure(canvas);
#pragma once
#include "engine/scene/node.h"
#include "kit/engine.h"

namespace QelQelmExportRepairMenu {

inline constexpr std::string_view RootName = "RepairMenu";

Ref<Node> Ensure(Node& canvas);  // a new one each time, hidden; none without its art

}  // namespace QelQelmExportRepairMenu
