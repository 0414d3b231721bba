// Keeps large windows and the HUD apart on a small screen. A window calls this when it opens and when it closes; every
// call walks the canvas, so none belongs in a frame's update.
//
//   QelMobilePanelLayout::PinRight(*_root->rect);     // on opening
//   QelMobilePanelLayout::RefreshHudDodge(*_root);    // after closing
#pragma once
#include "engine/ui/rect.h"
#include "kit/engine.h"

namespace QelMobilePanelLayout {

inline constexpr float TopReserve = 8, SidePad = 8;
inline constexpr int PanelSortAboveHud = 240;

// Into an upper corner.
void PinLeft(UiRect& window);
void PinRight(UiRect& window);

// These take any element of the canvas.
void RaiseChrome(Node& any);
void RaiseOpenPanels(Node& any);
void RefreshHudDodge(Node& any);  // the chat and the stick give way to a window on the left, the hotkeys on the right

void RaiseOverlay(UiRect& window, int sortingOrder);
void RaisePanel(UiRect& window);
void ApplyPanelSort(UiRect& window, bool front);
float MeasureWidth(const UiRect* window);

}  // namespace QelMobilePanelLayout
