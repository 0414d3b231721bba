// What a price in items takes from a hero's bag.
#pragma once
#include "standin/world/world.h"

int32_t CountInBag(const Hero& hero, uint32_t itemId);
bool TakeFromBag(World& world, Hero& hero, uint32_t itemId, int32_t count);  // nothing when it has fewer
