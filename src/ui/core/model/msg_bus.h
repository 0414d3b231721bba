#pragma once

// One-line texts for the player. The windows that show them listen here.
namespace QelMsgBus {
void System(std::string_view text);  // the usual feedback
}
