// Stands in for src/ui/screens/chat/model until it is built.
#include "kit/unbuilt.h"
#include "ui/screens/chat/model/notice_table.h"

bool QelNoticeTable::IsChatSuppressed(std::string_view) { return Unbuilt("QelNoticeTable::IsChatSuppressed", false); }
