// Where large windows lie, and above what. A window calls this when it opens; raising walks the canvas, so it doesn't
// belong in a frame's update.
//
//   QelMobilePanelLayout::PinRight(*_root->rect);
#pragma once
#include "engine/ui/rect.h"
#include "kit/engine.h"

namespace QelMobilePanelLayout {

inline constexpr float TopReserve = 8, SidePad = 8;
inline constexpr int PanelSortAboveHud = 240;

// Into an upper corner, above the HUD.
void PinLeft(UiRect& window);
void PinRight(UiRect& window);

// These take any element of the canvas.
void RaiseChrome(Node& any);
void RaiseOpenPanels(Node& any);

void RaiseOverlay(UiRect& window, int sortingOrder);
void RaisePanel(UiRect& window);    // above the HUD, which makes room for it
void RaiseInvitation(UiRect& box);  // above every window, and out of the way of whoever fights or writes
float MeasureWidth(const UiRect* window);

}  // namespace QelMobilePanelLayout
