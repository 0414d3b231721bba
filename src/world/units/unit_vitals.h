// The hit points and the death of the units around, as the server reports them.
//
//   UnitVitals::Apply(answer);     // of any unit, selected or not
#pragma once

struct QelTargetHpPacket;

namespace UnitVitals {

// Keeps the points on the unit, lets it die or live again with them, and tells the player what has changed.
void Apply(const QelTargetHpPacket& points);

}  // namespace UnitVitals
