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
  // A corpse may still lie there when its id has a new owner: the newest counts.
  const auto rank = [](const QelTargetable& unit) { return std::pair(!unit.IsPlayer, unit.Id()); };
  QelTargetable* found = nullptr;
  for (QelTargetable* unit : _live) {
    const bool known = unit->IsPlayer || unit->ServerId > 0;
    if (known && unit->ServerId == serverId && (!found || rank(*unit) > rank(*found))) found = unit;
  }
  return found;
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

void QelTargetable::Disabled() {
  _live.back()->_liveIndex = _liveIndex;
  _live[_liveIndex] = _live.back();
  _live.pop_back();
}
