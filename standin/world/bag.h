// Counts, takes and tells what a hero carries.
#pragma once
#include "standin/world/world.h"

int32_t CountInBag(const Hero& hero, uint32_t itemId);
bool TakeFromBag(World& world, Hero& hero, uint32_t itemId, int32_t count);  // nothing when it has fewer

// Tells its player what lies in a place of the bag now, or what is worn there.
void TellPlace(World& world, Hero& hero, uint8_t place, bool worn = false);
