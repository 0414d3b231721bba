// Stands in for src/ui/screens/chat/chat_hud.h until it is built.
#include "ui/screens/chat/chat_hud.h"

#include "kit/unbuilt.h"

// Each method ignores its arguments and passes only its own name to Unbuilt, so no chat state is
// kept here; Accept and ApplyChatTargetResult are also defined in ui_screens_chat.cpp, and one
// program can link only one definition of each.
void QelChatHud::Accept(const QelChatPacket&) { Unbuilt("QelChatHud::Accept"); }
void QelChatHud::ApplyChatTargetResult(bool, const std::string&) { Unbuilt("QelChatHud::ApplyChatTargetResult"); }
void QelChatHud::ClearEarly() { Unbuilt("QelChatHud::ClearEarly"); }
void QelChatHud::DeliverSlavePrivate(const std::string&) { Unbuilt("QelChatHud::DeliverSlavePrivate"); }
