#pragma once
#include "net/records/character_records.h"

// With what the world is entered. From then on it follows the player from zone to zone.
struct QelEnterGameContext {
  static std::optional<QelEnterGameContext> Current;  // none outside the world

  int32_t NationId = 0;   // 1 or 2; 0: not known yet
  int32_t SlotIndex = 0;  // of the character in the account's list
  std::string CharacterName;
  std::string AvatarId;
  int32_t ZoneId = 21;
  int32_t ZoneLookId = 0;  // 0: the zone's own
  std::string MapId = "rezaded";
  float SpawnX = 352, SpawnY = 0, SpawnZ = 400;  // the height is only a hint
  std::vector<QelEquipSlot> Equips;              // as in QelCharSelectInfo

  void Place(const QelSelCharResult&);  // where the server has put the character
};

inline std::optional<QelEnterGameContext> QelEnterGameContext::Current;
