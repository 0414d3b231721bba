// Stands in for src/ui/screens/chat until it is built.
#include "kit/unbuilt.h"
#include "ui/screens/chat/chat_hud.h"
#include "ui/screens/chat/letter_hud.h"
#include "ui/screens/chat/notice_area_hud.h"

// Incoming chat, letters and notices are dropped after the method name goes to Unbuilt. These
// methods are also defined in chat_hud.cpp, letter_hud.cpp and notice_area_hud.cpp, which cannot
// be linked alongside this file.
void QelChatHud::Accept(const QelChatPacket&) { Unbuilt("QelChatHud::Accept"); }
void QelChatHud::ApplyChatTargetResult(bool, const std::string&) { Unbuilt("QelChatHud::ApplyChatTargetResult"); }
void QelLetterHud::Accept(const QelLetterMessage&) { Unbuilt("QelLetterHud::Accept"); }
void QelNoticeAreaHud::Push(const std::string&) { Unbuilt("QelNoticeAreaHud::Push"); }
