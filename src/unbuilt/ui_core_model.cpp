// Stands in for src/ui/core/model until it is built.
#include "kit/unbuilt.h"
#include "ui/core/model/msg_bus.h"

void QelMsgBus::System(std::string_view) { Unbuilt("QelMsgBus::System"); }
