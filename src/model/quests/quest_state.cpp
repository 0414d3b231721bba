/*
 * Keeps the player's quests in step with the server's packets and raises Changed for the
 * listeners. Apply takes a packet and passes news of a single quest on to Upsert. A quest's state
 * is held twice, in States for the order and in _stateOf for quick lookup, so changes go through
 * Put and Remove, which touch both. The end of the character's scope runs ForgetCharacter.
 */
#include "model/quests/quest_state.h"

#include "engine/base/log.h"

QelQuestState& QelQuestState::Current() {
  static QelQuestState state;
  return state;
}

void QelQuestState::ForgetCharacter() {
  States.clear();
  _stateOf.clear();
  _kills.clear();
  AutoTitle.clear();
  AutoUnits.clear();
  AutoQuestList.clear();
  AutoRewardItems.clear();
  RaiseChanged();
}

void QelQuestState::RaiseChanged() {
  Changed.RaiseGuarded(
      [](const std::exception& error) { LogError("[Quest] Changed subscriber failed: {}", error.what()); });
}

uint8_t QelQuestState::StateOf(uint16_t questId) const {
  const auto found = _stateOf.find(questId);
  return found == _stateOf.end() ? uint8_t{None} : found->second;
}

const QelQuestState::Kills* QelQuestState::TryGetKills(uint16_t questId) const {
  const auto found = _kills.find(questId);
  return found == _kills.end() ? nullptr : &found->second;
}

void QelQuestState::Apply(const QelQuestPacket& packet) {
  switch (packet.Opcode) {
    case QelQuestOpcode::QuestList:
      if (packet.List.empty()) break;  // tells nothing new
      States.clear();
      _stateOf.clear();
      // A full list drops the kill counts too, so TryGetKills gives null until a count panel
      // comes.
      _kills.clear();
      for (const QelQuestListEntry& entry : packet.List) Put(entry.QuestId, entry.State);
      break;
    case QelQuestOpcode::NpcMenus:
    case QelQuestOpcode::NpcMenus + 1:
    case QelQuestOpcode::ShowMap: return;  // for the NPC's window only
    case QelQuestOpcode::CountPanel: ApplyKills(packet); break;
    case QelQuestOpcode::RewardList: AutoRewardItems = packet.GiveItems; break;
    case QelQuestOpcode::QuestAutoUnitCount:
      AutoTitle = packet.AutoTitle;
      AutoUnits = packet.AutoUnits;
      break;
    case QelQuestOpcode::QuestAuto:
      // An empty list or reward here leaves the held one standing, whereas RewardList replaces the
      // reward even with nothing.
      if (!packet.AutoQuestList.empty()) AutoQuestList = packet.AutoQuestList;
      if (!packet.GiveItems.empty()) AutoRewardItems = packet.GiveItems;
      break;
    // Upsert raises Changed itself, so this returns past the call below.
    default: return Upsert(packet.QuestId, packet.State);
  }
  RaiseChanged();
}

void QelQuestState::Upsert(uint16_t questId, uint8_t state) {
  if (questId == 0) return;
  if (state == Removed)
    Remove(questId);
  else
    Put(questId, state);
  RaiseChanged();
}

void QelQuestState::Put(uint16_t questId, uint8_t state) {
  // The flag is true only for a new id. Otherwise the search must succeed, as both containers hold
  // the same ids; a repeated id keeps its place and takes the last state.
  if (_stateOf.insert_or_assign(questId, state).second)
    States.push_back({questId, state});
  else
    std::ranges::find(States, questId, &QelQuestListEntry::QuestId)->State = state;
}

void QelQuestState::Remove(uint16_t questId) {
  _stateOf.erase(questId);
  std::erase_if(States, [questId](const QelQuestListEntry& entry) { return entry.QuestId == questId; });
  _kills.erase(questId);
}

void QelQuestState::ApplyKills(const QelQuestPacket& packet) {
  if (packet.QuestId == 0) return;
  Kills& kills = _kills[packet.QuestId];
  // Groups count from 1. A KillGroup of 0 wraps round to the largest size_t and fails the size
  // check below.
  const size_t group = packet.KillGroup - size_t{1};
  if (packet.HasKillCounts)
    kills = packet.KillCounts;
  else if (packet.KillSubOpcode == QelQuestCountPanelSub::Update && group < kills.size())
    kills[group] = packet.KillCount;
}
