#pragma once
#include "net/wire/byte_buffer.h"

namespace QelQuestOpcode {
enum : uint8_t {
  QuestList = 1,
  EventState,
  CheckEvent,
  QuestComplete,
  GiveUp,
  Accept,
  NpcMenus,
  CountPanel = 9,
  RewardList,
  ShowMap,
  ReturnAcceptState,
  QuestAutoUnitCount,
  QuestAuto
};
}
namespace QelQuestCountPanelSub {
enum : uint8_t { Init = 1, Update };
}

struct QelQuestListEntry {
  uint16_t QuestId = 0;
  uint8_t State = 0;
  void Fields(QelRecordIo& io) { io(QuestId, State); }
};

struct QelQuestGiveItem {
  uint32_t ItemId = 0, Count = 0;
};

struct QelQuestAutoUnit {  // what to hunt, and how far that is
  uint32_t UnitId = 0;
  uint16_t Count = 0, Max = 0;
  void Fields(QelRecordIo& io) { io(UnitId, Count, Max); }
};

struct QelQuestAutoEntry {  // a daily quest
  uint16_t QuestNum = 0;
  std::string Name;
  uint8_t ZoneId = 0, Nation = 0, LevelMin = 0, LevelMax = 0;
  int32_t ReqLoyaltyMonthly = 0;
  uint8_t PlayMode = 0;
  uint32_t RewardItemId = 0;
  int32_t RewardCount = 0;
  uint32_t QuestTime = 0, RemainingTime = 0;
  std::array<QelQuestAutoUnit, 4> Groups;
  bool Fields(QelRecordIo& io);  // whether it was whole
};

// Everything about quests; the opcode decides which fields are filled.
struct QelQuestPacket {
  static constexpr int KillGroups = 4;
  using Kills = std::array<uint16_t, KillGroups>;  // so far, of each group of monsters

  uint8_t Opcode = 0;
  bool ResetList = false;
  uint16_t QuestId = 0;
  uint8_t State = 0;
  uint32_t QuestHelperId = 0;
  uint16_t NpcId = 0;

  uint8_t KillSubOpcode = 0, KillGroup = 0;
  uint16_t KillCount = 0;
  Kills KillCounts{};
  bool HasKillCounts = false;

  std::vector<QelQuestListEntry> List;
  std::vector<QelQuestGiveItem> GiveItems;

  std::string AutoTitle;
  std::vector<QelQuestAutoUnit> AutoUnits;
  uint8_t QuestAutoSub = 0;
  std::vector<QelQuestAutoEntry> AutoQuestList;

  void Fields(QelRecordIo& io);

 private:
  void CountPanel(QelRecordIo& io);
  void Auto(QelRecordIo& io);
};
