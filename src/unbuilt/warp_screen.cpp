// Stands in for src/world/hud/warp_screen.h until it is built.
#include "world/hud/warp_screen.h"

#include "kit/unbuilt.h"

void QelWarpScreen::Show(const std::vector<QelWarpInfo>&) { Unbuilt("QelWarpScreen::Show"); }
void QelWarpScreen::HandleResult(uint8_t, uint8_t) { Unbuilt("QelWarpScreen::HandleResult"); }
