#pragma once

// The standing notices at the top right of the screen.
namespace QelTopNotices {
bool IsRightTopLine(std::string_view text);  // only repeats one of them
}
