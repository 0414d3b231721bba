// Stands in for src/model/chat until it is built.
#include "kit/unbuilt.h"
#include "model/chat/top_notices.h"

bool QelTopNotices::IsRightTopLine(std::string_view) { return Unbuilt("QelTopNotices::IsRightTopLine", false); }
