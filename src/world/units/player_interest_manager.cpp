/*
 * Keeps other players' records in a grid of square cells, so that an evaluation looks only at
 * cells near the origin and at the tracked records. Touch keeps the grid current. Evaluate
 * collects candidates, sorts them by distance, hands out tiers within the body limits and returns
 * the records whose wanted tier changed. The grid and the lists hold plain pointers, so a record
 * must go through Remove before it is destroyed or moved in memory.
 */
#include "world/units/player_interest_manager.h"

#include <ranges>

#include "boot/mobile_perf.h"
#include "engine/base/text.h"

using enum QelPlayerLodTier;

namespace {

// Rounds down instead of towards zero, so the cells beside the origin stay apart: 1 m gives cell 0
// and -1 m gives cell -1.
int32_t CellOf(float metres) { return ToInt(std::floor(metres / QelPlayerInterestManager::CellSize)); }

// The row is cut to 32 bits before it is joined. Otherwise the sign bits of a negative row, such
// as -1, would overwrite the column in the upper half.
int64_t KeyOf(int64_t column, int64_t row) { return int64_t(uint64_t(column) << 32 | uint32_t(row)); }

float DistSqr(const QelRemotePlayerState& record, Vec2 origin) {
  const Vec2 offset = Vec2(record.Position.x, record.Position.z) - origin;
  return glm::dot(offset, offset);
}

}  // namespace

void QelPlayerInterestManager::Touch(Record& record) {
  const int64_t key = KeyOf(CellOf(record.Position.x), CellOf(record.Position.z));
  // The key alone is not enough: a record in no cell has key 0 by default, which is also the key
  // of the real cell 0, 0.
  if (record.CellIndex >= 0 && key == record.CellKey) return;
  RemoveFromCell(record);
  Records& cell = _cells[key];
  record.CellKey = key;
  record.CellIndex = int32_t(cell.size());
  cell.push_back(&record);
}

void QelPlayerInterestManager::RemoveFromCell(Record& record) {
  if (record.CellIndex < 0) return;
  Records& cell = _cells.at(record.CellKey);
  // Removal in constant time: the last record takes over the freed place and its index. When the
  // record is itself the last, this changes nothing, and the index is reset at the end.
  cell.back()->CellIndex = record.CellIndex;
  cell[record.CellIndex] = cell.back();
  cell.pop_back();
  if (cell.empty()) _cells.erase(record.CellKey);
  record.CellIndex = -1;
}

void QelPlayerInterestManager::Remove(Record& record) {
  RemoveFromCell(record);
  Untrack(record);
}

void QelPlayerInterestManager::Track(Record& record) {
  const bool matters = record.Forced || record.Tier != None || record.SpawnQueued || record.Visual;
  if (matters && std::ranges::find(_tracked, &record) == _tracked.end()) _tracked.push_back(&record);
}

void QelPlayerInterestManager::Untrack(Record& record) { std::erase(_tracked, &record); }

void QelPlayerInterestManager::Clear() {
  _cells.clear();
  _tracked.clear();
}

// A record that already has a tier keeps it a little longer, so that it does not flicker at the
// border. With a near radius of 10 and a hysteresis of 2, a player at 11 stays Near if it was
// Near, but one that was Mid does not become Near.
QelPlayerLodTier QelPlayerInterestManager::TierFor(const Record& record, const Radii& radii) {
  const float distance = std::sqrt(record.DistSqr);
  for (const auto& [tier, radius] : {std::pair(Near, radii.near), {Mid, radii.mid}, {Far, radii.far}})
    if (distance <= radius + (record.Tier >= tier ? radii.hysteresis : 0)) return tier;
  return None;
}

const QelPlayerInterestManager::Records& QelPlayerInterestManager::Evaluate(Vec2 origin, double now,
                                                                            IsForced isForced) {
  _nextAt = now + Interval;
  // A record whose EvalStamp equals this number has been considered in the present round; the
  // loops below rely on it.
  ++_stamp;
  _changed.clear();
  _candidates.clear();
  const Radii radii{.near = QelMobilePerf::TierNear(),
                    .mid = QelMobilePerf::TierMid(),
                    .far = QelMobilePerf::TierFar(),
                    .hysteresis = QelMobilePerf::TierHysteresis};

  ScanAround(origin, radii.far + radii.hysteresis);
  // The scan misses forced players who are far away, so they are picked up from the tracked list.
  for (Record* record : _tracked)
    if (record->EvalStamp != _stamp && isForced && isForced(*record)) Consider(*record, DistSqr(*record, origin), true);
  GrantTiers(radii, isForced);
  // Tracked records that nobody considered have left the surroundings and lose their body. The
  // list returned is reused, so it holds only until the next evaluation.
  for (Record* record : _tracked | std::views::reverse)
    if (record->EvalStamp != _stamp) Want(*record, None);
  return _changed;
}

void QelPlayerInterestManager::ScanAround(Vec2 origin, float radius) {
  // One cell more than the radius needs: 40 m is 2.5 cells, rounded up to 3, so 4 cells are
  // searched to each side of the middle one.
  const int64_t reach = ToInt(std::ceil(radius / CellSize)) + 1;
  const int64_t middleColumn = CellOf(origin.x);
  const int64_t middleRow = CellOf(origin.y);
  for (int64_t column = middleColumn - reach; column <= middleColumn + reach; ++column) {
    for (int64_t row = middleRow - reach; row <= middleRow + reach; ++row) {
      const auto cell = _cells.find(KeyOf(column, row));
      if (cell == _cells.end()) continue;
      for (Record* record : cell->second)
        if (const float distSqr = DistSqr(*record, origin); distSqr <= radius * radius)
          Consider(*record, distSqr, false);
    }
  }
}

void QelPlayerInterestManager::Consider(Record& record, float distSqr, bool forced) {
  record.DistSqr = std::isnan(distSqr) ? INFINITY : distSqr;  // it is sorted by
  record.Forced = forced;
  record.EvalStamp = _stamp;
  _candidates.push_back(&record);
}

void QelPlayerInterestManager::GrantTiers(const Radii& radii, IsForced isForced) {
  // The nearest come first, so that the limited bodies go to them.
  std::ranges::sort(_candidates, {}, &Record::DistSqr);
  int bodiesLeft = QelMobilePerf::MaxVisualPlayers();
  int nearLeft = QelMobilePerf::MaxNearPlayers();
  for (Record* record : _candidates) {
    // A forced player gets at least Mid even when no bodies are left, yet still uses up the
    // allowance. The counters can therefore fall below zero, which is why they are compared with
    // <= 0.
    record->Forced = record->Forced || (isForced && isForced(*record));
    QelPlayerLodTier tier = TierFor(*record, radii);
    if (record->Forced)
      tier = std::max(tier, Mid);
    else if (bodiesLeft <= 0)
      tier = None;
    else if (nearLeft <= 0)
      tier = std::min(tier, Mid);
    if (tier != None) --bodiesLeft;
    if (tier == Near) --nearLeft;
    Want(*record, tier);
  }
}

void QelPlayerInterestManager::Want(Record& record, QelPlayerLodTier tier) {
  if (std::exchange(record.WantTier, tier) != tier) _changed.push_back(&record);
}
