/*
 * Keeps the one selected unit and the list of enabled ones. Select and Clear set Current before
 * they raise SelectionChanged, so listeners already read the new choice. Lookup by id goes through
 * the registered function pointers and gives null while neither is set.
 */
#include "model/units/targetable.h"

#include "engine/base/log.h"
#include "model/units/zone_ability_state.h"

void QelTargetable::Select(QelTargetable* unit) {
  if (unit && unit->HiddenFromLocal) return Clear();
  const QelTargetable* owner = unit ? FindByServerId(unit->ServerId) : nullptr;
  if (owner && owner != unit && !owner->IsPlayer)
    unit->ServerId = unit->Hp = unit->HpMax = 0;  // its id went to another
  Current = unit;
  SelectionChanged(unit);
  if (unit)
    LogInfo("[Target] {} '{}' sid={} lv={} hp={}/{} isTarget={} manual={}", unit->IsPlayer ? "Pc" : "Npc",
            unit->DisplayName, unit->ServerId, unit->Level, unit->Hp, unit->HpMax, unit->_serverIsTarget,
            unit->ManualSelect);
}

void QelTargetable::Clear() {
  Current = nullptr;
  SelectionChanged(nullptr);
}

QelTargetable* QelTargetable::FindByServerId(int16_t serverId) {
  QelTargetable* npc = findNpc ? findNpc(serverId) : nullptr;
  return npc || !findPlayer ? npc : findPlayer(serverId);
}

void QelTargetable::SetServerIsTarget(bool isTarget) {
  if (std::exchange(_serverIsTarget, isTarget) != isTarget) HostilityChanged(*this);
}

bool QelTargetable::IsHostileForDisplay() const {
  return _serverIsTarget || (IsPlayer && QelZoneAbilityState::IsEnemyNation(Nation));
}

void QelTargetable::Enabled() {
  _liveIndex = _live.size();
  _live.push_back(this);
}

// Needs an earlier Enabled. The last unit moves into the gap, so no search is needed but the order
// is lost; for the last unit itself both assignments change nothing.
void QelTargetable::Disabled() {
  _live.back()->_liveIndex = _liveIndex;
  _live[_liveIndex] = _live.back();
  _live.pop_back();
}
