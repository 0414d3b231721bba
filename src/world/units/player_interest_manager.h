// QelPlayerInterestManager: decides which of the other players get a body, and how detailed. It only writes its wish
// into their records.
//
//   interest.Touch(record);                       // whenever it has moved
//   if (interest.Due(now))
//     for (auto* record : interest.Evaluate({x, z}, now, IsInParty)) Show(*record, record->WantTier);
#pragma once
#include "world/units/remote_player_state.h"

class QelPlayerInterestManager {
 public:
  using Record = QelRemotePlayerState;
  using Records = std::vector<Record*>;
  using IsForced = bool (*)(const Record&);  // gets a body at any distance, beyond the limits

  static constexpr float CellSize = 16;
  static constexpr double Interval = 0.25;

  struct Radii {
    float near = 0;
    float mid = 0;
    float far = 0;
    float hysteresis = 0;
  };

  void Touch(Record&);  // files it by its position
  void Remove(Record&);
  // Those that have or await a body are looked at even when they have left the surroundings.
  void Track(Record&);
  void Untrack(Record&);
  const Records& Tracked() const { return _tracked; }
  void Clear();

  bool Due(double now) const { return now >= _nextAt; }
  const Records& Evaluate(Vec2 origin, double now, IsForced = nullptr);  // those whose wanted tier has changed
  static QelPlayerLodTier TierFor(const Record&, const Radii&);

 private:
  void RemoveFromCell(Record&);
  void ScanAround(Vec2 origin, float radius);
  void Consider(Record&, float distSqr, bool forced);
  void GrantTiers(const Radii&, IsForced);
  void Want(Record&, QelPlayerLodTier);

  std::unordered_map<int64_t, Records> _cells;
  Records _tracked;
  Records _candidates;
  Records _changed;
  int32_t _stamp = 0;
  double _nextAt = 0;
};
