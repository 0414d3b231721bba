#pragma once

struct QelItemResolved;
struct QelPlayerState;

// Whether the own character may wear an item. The server decides; this spares the way.
namespace QelItemWearCheck {
bool CanEquip(const QelItemResolved& item, const QelPlayerState& player,
              bool announce);  // tells the player what is missing
bool MeetsRace(uint8_t myRace, uint8_t needRace);
bool MeetsClass(uint16_t myClass, uint16_t needClass);
}  // namespace QelItemWearCheck
