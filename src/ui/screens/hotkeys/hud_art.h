// The discs, rings and plates that the parts of the HUD share. Each comes from the packs, or is drawn when they lack
// it.
//
//   image.sprite = QelHudArt::Frame();
#pragma once
#include "engine/ui/graphic.h"
#include "kit/engine.h"

namespace QelHudArt {

std::shared_ptr<Sprite> Frame();    // a gold ring
std::shared_ptr<Sprite> Well();     // a dark disc
std::shared_ptr<Sprite> Mask();     // a white disc
std::shared_ptr<Sprite> Disc();     // the same, never from the packs
std::shared_ptr<Sprite> Attack();   // a red disc in a gold rim
std::shared_ptr<Sprite> Diamond();  // drawn as a small white disc
std::shared_ptr<Sprite> Plate();    // a dark box with a gold border
std::shared_ptr<Sprite> Pill();     // a small one
std::shared_ptr<Sprite> White();
std::shared_ptr<Sprite> Surround();  // white round a clear disc

}  // namespace QelHudArt
