// The items that change a character. The client asks what one is for as it asks for the contents of a package.
//
//   if (OfferChange(world, hero, itemId)) return;
#pragma once
#include "standin/world/world.h"

bool OfferChange(World& world, Hero& hero, uint32_t itemId);  // true: it is such an item, and this has answered
