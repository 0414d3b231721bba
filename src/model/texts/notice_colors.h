// How a notice of the server looks and where it goes; and the colours of item names.
#pragma once
#include "engine/base/math.h"
#include "kit/engine.h"

struct QelItemResolved;

namespace QelNoticeColors {

struct Paint {
  Color Tint = kClear;
  uint8_t ChatType = 0;  // the chat line that it becomes; 0: none
  bool Top = false;      // also runs in the banner
  bool Routed = false;   // all this holds instead of what the notice's row says
  bool Rich = false;     // its text is markup
};

// `serverColor` came with the notice, 0 for none; `itemId` is the item it tells of.
Paint Resolve(int32_t textId, uint32_t serverColor = 0, uint32_t itemId = 0);
bool IsKillFragment(int32_t textId);  // a piece of a line about a kill
Color FromArgb(uint32_t argb);        // opaque; 0 is yellow

Color ItemTypeColor(uint8_t itemType, uint8_t needRace);
Color ItemNameColor(const QelItemResolved& item);
std::string ItemName(uint32_t itemId);  // its number when the tables don't know it

// A line of the message bus: its text, and whether that is markup.
struct Line {
  std::string_view Text;
  bool Rich = false;
};
Line Unwrap(std::string_view text);

}  // namespace QelNoticeColors
