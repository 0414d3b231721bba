// Windows that are made from templates, straight on the HUD's canvas. `Ensure` finds the window or makes it, and
// answers it hidden, scaled and tagged for the HUD's index; none when the packs don't have it.
//
//   if (auto shop = QelQelmExportNpcTrading::Ensure(canvas)) BindTo(*shop);
#pragma once
#include "engine/scene/node.h"
#include "kit/engine.h"

namespace engine {
class Template;
}

namespace QelQelmExportAnvil {
Ref<Node> Ensure(Node& canvas);
}

// The anvil for accessories.
namespace QelQelmExportAnvilTaki {
Ref<Node> Ensure(Node& canvas);
}

namespace QelQelmExportNpcTrading {
Ref<Node> Ensure(Node& canvas);
}

// The inn's storage.
namespace QelQelmExportBankUi {
Ref<Node> Ensure(Node& canvas);
}

namespace QelQelmExportClassChange {
Ref<Node> Ensure(Node& canvas);
}

namespace QelQelmExportNameChange {
Ref<Node> Ensure(Node& canvas);
}

namespace QelQelmExportNationChange {
Ref<Node> Ensure(Node& canvas);
}

namespace QelQelmExportNpcQuestLook {
Ref<Node> Ensure(Node& canvas);
}

// The area of the private messages, which brings an overlay of its own.
namespace QelQelmExportPmArea {

Ref<Node> Ensure(Node& overlay);
std::shared_ptr<Template> LoadSlot();  // the window of one conversation

}  // namespace QelQelmExportPmArea

// The box that asks whether to trade.
namespace QelQelmExportTradeMessage {
Ref<Node> Ensure(Node& canvas);
}
