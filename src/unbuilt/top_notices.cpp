// Stands in for src/model/chat/top_notices.h until it is built.
#include "model/chat/top_notices.h"

#include "kit/unbuilt.h"

bool QelTopNotices::IsRightTopLine(std::string_view) { return Unbuilt("QelTopNotices::IsRightTopLine", false); }
