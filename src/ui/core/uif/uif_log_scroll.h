// Makes the log text of a layout scroll, with the layout's own bar and arrows.
#pragma once
#include "engine/scene/ref.h"
#include "kit/engine.h"

namespace engine {
class Node;
class Scrollbar;
class ScrollView;
class Text;
}  // namespace engine

namespace QelUifLogScroll {

// Once for each panel; later calls give the same view. The text lies over the whole panel, except for the pads.
ScrollView& Ensure(Node& panel, Text& log, std::string_view scrollbarId, float bottomPad, float leftPad);
void RefreshContentHeight(Text& log, ScrollView&, bool stickToBottom);  // after each change of the text
void WireScrollbar(ScrollView&, Node& bar);

}  // namespace QelUifLogScroll
