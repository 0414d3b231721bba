// Stands in for src/ui/screens/status/server_channel_hud.h until it is built.
#include "ui/screens/status/server_channel_hud.h"

#include "kit/unbuilt.h"

// The channel number, clock text and delivered messages are dropped, and only the method name
// reaches Unbuilt, so Refresh has no stored values to show.
void QelServerChannelHud::Refresh() { Unbuilt("QelServerChannelHud::Refresh"); }
void QelServerChannelHud::SetChannel(uint32_t) { Unbuilt("QelServerChannelHud::SetChannel"); }
void QelServerChannelHud::SetServerClock(const std::string&) { Unbuilt("QelServerChannelHud::SetServerClock"); }
// Both strings have the same type, so swapping them would compile.
void QelServerChannelHud::Deliver(uint8_t, const std::string&, const std::string&) {
  Unbuilt("QelServerChannelHud::Deliver");
}
