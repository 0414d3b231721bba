// Stands in for src/world/hud until it is built.
#include "kit/unbuilt.h"
#include "world/hud/warp_screen.h"

void QelWarpScreen::Show(const std::vector<QelWarpInfo>&) { Unbuilt("QelWarpScreen::Show"); }
void QelWarpScreen::HandleResult(uint8_t, uint8_t) { Unbuilt("QelWarpScreen::HandleResult"); }
