#include "net/records/in_flight.h"

#include "model/chat/msg_bus.h"

void TellUnanswered(std::string_view line) {
  if (!line.empty()) QelMsgBus::System(line);
}
