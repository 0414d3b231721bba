// Counts, takes and tells what a hero carries.
#pragma once
#include "standin/world/world.h"

constexpr int32_t kLargestStack = 9999;  // in stores and stalls
constexpr int32_t kFullStack = 32767;    // in the bag

struct Pieces {
  uint32_t itemId = 0;
  int32_t count = 1;
};

int32_t CountInBag(const Hero& hero, uint32_t itemId);
bool HasRoomFor(Hero hero, std::span<const Pieces> items);  // for all of them together; coins need none
void Award(World& world, Hero& hero, const Pieces& award);  // what has no room is kept for it, and it is told so
bool TakeFromBag(World& world, Hero& hero, uint32_t itemId, int32_t count);  // nothing when it has fewer

void TellPlace(World& world, Hero& hero, uint8_t place);  // to its player: what lies there in the bag now
void TellWorn(World& world, Hero& hero, uint8_t slot);    // the same of what it wears
void SetDurability(World& world, Hero& hero, uint8_t slot, int32_t left);  // of what it wears there
