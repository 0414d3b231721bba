// Stands in for src/ui/screens/chat/notice_area_hud.h until it is built.
#include "ui/screens/chat/notice_area_hud.h"

#include "kit/unbuilt.h"

void QelNoticeAreaHud::Push(const std::string&) { Unbuilt("QelNoticeAreaHud::Push"); }
