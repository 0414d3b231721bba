/*
 * Keeps the list of enabled gates and tells from it whose destinations an event index stands for.
 */
#include "world/warp_gate.h"

#include "model/units/player_state.h"
#include "model/zones/warp_table.h"

void QelWarpGate::Enabled() {
  _active.push_back(this);
  ++Version;
  QelWarpTable::gateObjectFor = GateObjectFor;
}

void QelWarpGate::Disabled() {
  std::erase(_active, this);
  ++Version;
}

int32_t QelWarpGate::GateObjectFor(uint16_t eventIndex) {
  std::set<int32_t> owners;
  std::optional<int32_t> asked;
  for (const QelWarpGate* gate : _active) {
    if (gate->Belong <= 0) continue;
    owners.insert(gate->Belong);
    if (static_cast<uint16_t>(gate->EventIndex) == eventIndex) asked = gate->Belong;
  }
  // With owners 1 and 2, an index that no owned gate carries falls back to the player's nation.
  // Gates of everybody don't count as owners.
  return owners.size() < 2 ? 0 : asked.value_or(QelPlayerState::Current().Nation);
}
