// How far the player is with each quest, as the server tells it.
#pragma once
#include "engine/scene/event.h"
#include "kit/engine.h"
#include "net/records/game_scope.h"
#include "net/records/quest_packet.h"

struct QelQuestState {
  // What else the server calls a quest's state: 1 taken, 2 finished, 3 to be handed in. Without a state it isn't taken.
  enum State : uint8_t { None, Taken, Finished, Ready, Removed };
  using Kills = QelQuestPacket::Kills;

  static QelQuestState& Current();

  Event<> Changed;  // a listener that fails is logged, and the others still hear it

  std::vector<QelQuestListEntry> States;  // in the server's order
  uint8_t StateOf(uint16_t questId) const;
  const Kills* TryGetKills(uint16_t questId) const;

  // The automatic quest: what to hunt, which there are, and the reward last announced.
  std::string AutoTitle;
  uint16_t SelectedAutoQuestNum = 0;
  std::vector<QelQuestAutoUnit> AutoUnits;
  std::vector<QelQuestAutoEntry> AutoQuestList;
  std::vector<QelQuestGiveItem> AutoRewardItems;

  void Apply(const QelQuestPacket& packet);
  void Upsert(uint16_t questId, uint8_t state);  // Removed forgets the quest

 private:
  void Put(uint16_t questId, uint8_t state);
  void Remove(uint16_t questId);
  void ApplyKills(const QelQuestPacket& packet);
  void ForgetCharacter();
  void RaiseChanged();

  std::unordered_map<uint16_t, uint8_t> _stateOf;  // the same as in States: it is asked for in every frame
  std::map<uint16_t, Kills> _kills;
  EndsWith _character{GameScope::Character, [this] { ForgetCharacter(); }};
};
