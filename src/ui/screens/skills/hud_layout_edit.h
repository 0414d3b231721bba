// The places that the player has given the parts of the HUD.
//
//   if (QelHudLayout::Editing) return;
#pragma once

namespace QelHudLayout {

inline bool Editing = false;  // the controls are being arranged, and don't act

}
