// Stands in for src/ui/core/model until it is built.
#include "kit/unbuilt.h"
#include "ui/core/model/top_notices.h"

bool QelTopNotices::IsRightTopLine(std::string_view) { return Unbuilt("QelTopNotices::IsRightTopLine", false); }
