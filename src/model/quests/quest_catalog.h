// What the tables know of quests, seen by the player: which an NPC offers, what they ask for, and whether that is done.
#pragma once
#include "data/rows/quest_rows.h"
#include "net/records/quest_packet.h"

struct QelQuestState;

class QelQuestCatalog {
 public:
  using Step = TABLE_QUEST_HELPER;
  struct TalkOption {  // a line of an NPC's list
    uint32_t HelperId = 0;
    uint16_t QuestId = 0;
    std::string Label;
  };
  struct RewardStack {
    uint32_t ItemId = 0;
    int32_t Count = 0;
  };
  struct Taker {  // whom a step must suit
    uint8_t Nation = 0;
    uint16_t ClassId = 0;
    uint8_t Level = 1;
    static Taker Player();
  };

  static const Step* TryGetHelper(uint32_t stepId);
  static const Step* TryGetTitle(uint16_t questId);  // the first that names the quest
  static const TABLE_QUEST_MONSTER* TryGetMonster(uint16_t questId);
  static uint8_t JobGroupOf(uint16_t classId);  // 1 to 4; 0 for no known class
  static bool HelperMatchesPlayer(const Step& step, const Taker& player = Taker::Player());

  // What an NPC has for the player; the most urgent first.
  static std::vector<TalkOption> CollectNpcTalkOptions(uint16_t npcId);
  static const Step* TryGetNpcQuestHelper(uint16_t npcId);
  static std::optional<TalkOption> TryGetReadyTurnIn(uint16_t npcId, uint16_t questId = 0);  // of that quest, or of any
  static int CountReadyTalkOptions(uint16_t npcId);
  static const Step* TryGetNpcEntryHelper(uint16_t npcId);

  static bool HasHuntOrCollect(uint16_t questId);
  static bool ObjectivesComplete(uint16_t questId, const QelQuestPacket::Kills* kills);
  static std::optional<uint16_t> TryResolveQuestNpc(uint16_t questId);

  // The rewards of the automatic quest, found by what it hunts, for when the server announced none.
  static std::vector<RewardStack> CollectAutoRewards(std::string_view title, std::span<const QelQuestAutoUnit> units);

  static bool HasMatchingHelper(uint16_t questId, const Taker& player);  // to begin with; also without any step
  // Steps with which quests begin, by level: those that the player could take, and those not tried yet.
  static std::vector<const Step*> CollectAvailableQuests(const Taker& player, const QelQuestState& quests);
  static std::vector<const Step*> CollectAutoAcceptHelpers(const Taker& player, const QelQuestState& quests,
                                                           const std::set<uint16_t>& attempted);

  static void EnsureLoaded();  // waits for the tables, and tells the log once what they have
  static void Invalidate();
};
