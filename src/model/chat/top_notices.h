// QelTopNotices: the texts of the standing notices at the top right of the screen. The chat drops what repeats them.
//
//   QelTopNotices::RememberNeedle("Double experience");
//   QelTopNotices::IsRightTopLine("<b>double experience until Sunday</b>")     // true
#pragma once

namespace QelTopNotices {

void RememberNeedle(std::string_view notice);  // the newest 48 are kept, also when their bars are gone
void ForgetNeedle(std::string_view notice);
void SetShown(std::span<const std::string> notices);  // the titles and messages of the bars
bool IsRightTopLine(std::string_view text);

}  // namespace QelTopNotices
