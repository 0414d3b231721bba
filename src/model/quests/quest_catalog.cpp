/*
 * Answers which quests an NPC has for the player, what a quest asks for and gives, and which
 * quests could be begun. The cache callback indexes the quest steps by NPC and by quest, and the
 * queries weigh those steps against the player's nation, class and level and the state of the
 * quest. Both indexes hold pointers into the database tables, and so do the steps handed out,
 * which must not outlive those tables.
 */
#include "model/quests/quest_catalog.h"

#include "data/game_database.h"
#include "data/rows/craft_rows.h"
#include "data/table_cache.h"
#include "engine/base/log.h"
#include "engine/base/text.h"
#include "model/quests/quest_state.h"
#include "model/quests/quest_texts.h"
#include "model/units/player_state.h"

using QuestStep = QelQuestCatalog::Step;

namespace {

constexpr uint16_t kNoOffer = 500;  // a quest that is never offered in lists

// 0 stands for no quest. Such a step is still indexed under its NPC, but under no quest.
uint16_t QuestOf(const QuestStep& step) {
  return step.iEventDataID > 0 ? static_cast<uint16_t>(step.iEventDataID) : uint16_t{0};
}

using Steps = std::map<uint16_t, std::vector<const QuestStep*>>;
// Under each key the steps keep the order of the table. TryGetTitle and TryGetNpcEntryHelper
// depend on that, as they take the first.
Steps stepsOfNpc, stepsOfQuest;
TableCache cache([](const CGameDatabase& db) {
  // Cleared first, so that another run leaves neither doubled steps nor pointers into old tables.
  stepsOfNpc.clear();
  stepsOfQuest.clear();
  for (const QuestStep& step : db.m_QuestHelperArray) {
    if (step.iID == 0) continue;
    if (step.iNpcID > 0) stepsOfNpc[static_cast<uint16_t>(step.iNpcID)].push_back(&step);
    if (const uint16_t quest = QuestOf(step)) stepsOfQuest[quest].push_back(&step);
  }
  LogInfo("[QuestCatalog] titles={} monsters={} helpers={} npcEntry={}", stepsOfQuest.size(),
          db.m_QuestMonsterArray.size(), db.m_QuestHelperArray.size(), stepsOfNpc.size());
});

std::span<const QuestStep* const> StepsOf(const Steps& steps, uint16_t id) {
  // The cache callback fills the maps, so the cache is asked before the lookup. Callers can't tell
  // an unready cache from an unknown id: both give an empty span.
  if (!cache.Ready()) return {};
  const auto found = steps.find(id);
  return found == steps.end() ? std::span<const QuestStep* const>() : found->second;
}

bool Begins(const QuestStep& step) {
  return step.bEventStatus == QUEST_STATUS::NotHave || step.bEventStatus == QUEST_STATUS::Seed;
}

// How well a step suits the state of its quest; 0: not at all.
int Score(QUEST_STATUS status, uint8_t state) {
  // Tested before Finished, so a Deleted step scores 1 in whatever state the quest is. That makes
  // it the fallback which a step scoring 2 or 3 displaces.
  if (status == QUEST_STATUS::Deleted) return 1;
  if (state == QelQuestState::Finished) return 0;
  if (state == QelQuestState::None && status == QUEST_STATUS::Seed) return 2;
  return static_cast<uint8_t>(status) == state ? 3 : 0;
}

// Lower comes first in the sort of BestSteps.
int TalkPriority(uint8_t state) { return state == QelQuestState::Ready ? 0 : state == QelQuestState::Taken ? 1 : 2; }

// The step of each quest that the NPC has for the player now; the most urgent first.
std::vector<const QuestStep*> BestSteps(uint16_t npcId) {
  std::vector<const QuestStep*> best;
  // Keeps the index of each quest's step in best, so a step with a higher score can take over the
  // same place.
  std::unordered_map<uint16_t, size_t> places;  // by quest
  const auto& quests = QelQuestState::Current();
  const auto player = QelQuestCatalog::Taker::Player();
  for (const QuestStep* step : StepsOf(stepsOfNpc, npcId)) {
    const uint16_t quest = QuestOf(*step);
    const uint8_t state = quests.StateOf(quest);
    const int score = Score(step->bEventStatus, state);
    if (quest == 0 || score == 0 || !QelQuestCatalog::HelperMatchesPlayer(*step, player)) continue;
    // Of two steps with equal scores the earlier in the table stays, because only a higher score
    // replaces it.
    const auto [place, isNew] = places.try_emplace(quest, best.size());
    if (isNew)
      best.push_back(step);
    else if (score > Score(best[place->second]->bEventStatus, state))
      best[place->second] = step;
  }
  // Sorts by urgency and then by level: a Ready quest of level 50 stands before a Taken one of
  // level 10. Equal keys keep their order.
  std::ranges::stable_sort(best, {}, [&](const QuestStep* step) {
    return std::pair(TalkPriority(quests.StateOf(QuestOf(*step))), step->bMinLevel);
  });
  return best;
}

bool LooksReady(uint16_t questId) {
  const auto& quests = QelQuestState::Current();
  const uint8_t state = quests.StateOf(questId);
  // A taken quest also counts when its kills already suffice, though its state isn't Ready yet.
  // This serves the label; IsReady goes by the state alone.
  return state == QelQuestState::Ready ||
         (state == QelQuestState::Taken && QelQuestCatalog::ObjectivesComplete(questId, quests.TryGetKills(questId)));
}

bool IsReady(const QelQuestCatalog::TalkOption& option) {
  return QelQuestState::Current().StateOf(option.QuestId) == QelQuestState::Ready;
}

void SortByLevel(std::vector<const QuestStep*>& steps) {
  // The quest number breaks ties between equal levels, so the order doesn't hang on how the list
  // was gathered.
  std::ranges::stable_sort(steps, {}, [](const QuestStep* step) { return std::pair(step->bMinLevel, QuestOf(*step)); });
}

}  // namespace

QelQuestCatalog::Taker QelQuestCatalog::Taker::Player() {
  const auto& player = QelPlayerState::Current();
  return {player.Nation, player.ClassId, player.Level};
}

const QuestStep* QelQuestCatalog::TryGetHelper(uint32_t stepId) {
  const CGameDatabase* db = stepId ? cache.Tables() : nullptr;
  return db ? db->m_QuestHelperArray.Find(stepId) : nullptr;
}

const QuestStep* QelQuestCatalog::TryGetTitle(uint16_t questId) {
  // The first step in the table stands for the quest as a whole.
  const auto steps = StepsOf(stepsOfQuest, questId);
  return steps.empty() ? nullptr : steps.front();
}

const TABLE_QUEST_MONSTER* QelQuestCatalog::TryGetMonster(uint16_t questId) {
  const CGameDatabase* db = questId ? cache.Tables() : nullptr;
  return db ? db->m_QuestMonsterArray.Find(questId) : nullptr;
}

uint8_t QelQuestCatalog::JobGroupOf(uint16_t classId) {
  // Drops the nation from ids of three digits: 107 and 207 both become 7 and so group 2. Smaller
  // ids are used as they are.
  switch (classId > 99 ? classId % 100 : classId) {
    case 1:
    case 5:
    case 6:
    case 13:
    case 14:
    case 15: return 1;
    case 2:
    case 7:
    case 8: return 2;
    case 3:
    case 9:
    case 10: return 3;
    case 4:
    case 11:
    case 12: return 4;
  }
  // A class without a group fits just the steps that are open to all classes.
  return 0;
}

bool QelQuestCatalog::HelperMatchesPlayer(const QuestStep& step, const Taker& player) {
  constexpr uint8_t kAnyClass = 5, kBothNations = 3;
  const bool nation = step.bNation == 0 || step.bNation == kBothNations || step.bNation == player.Nation;
  const bool job = step.bClass == 0 || step.bClass == kAnyClass || step.bClass == JobGroupOf(player.ClassId);
  // There is no upper level. A step with bNation 3, bClass 2 and bMinLevel 30 suits class 207 at
  // level 35 in either nation.
  return step.bMinLevel <= player.Level && nation && job;
}

// ---- What an NPC offers.

std::vector<QelQuestCatalog::TalkOption> QelQuestCatalog::CollectNpcTalkOptions(uint16_t npcId) {
  std::vector<TalkOption> options;
  for (const QuestStep* step : BestSteps(npcId)) {
    const uint16_t quest = QuestOf(*step);
    std::string label = QelQuestTexts::FormatNpcListLabel(quest, *step);
    // A quest without a label isn't offered at all. TryGetNpcQuestHelper skips by the same rule,
    // so it returns the step of the first option here.
    if (label.empty()) continue;
    // The text may already carry the mark, which would otherwise appear twice.
    if (LooksReady(quest) && !ContainsFold(label, "(completed)")) label += " (completed)";
    options.push_back({step->iID, quest, std::move(label)});
  }
  return options;
}

const QuestStep* QelQuestCatalog::TryGetNpcQuestHelper(uint16_t npcId) {
  for (const QuestStep* step : BestSteps(npcId))
    if (!QelQuestTexts::FormatNpcListLabel(QuestOf(*step), *step).empty()) return step;
  return nullptr;
}

std::optional<QelQuestCatalog::TalkOption> QelQuestCatalog::TryGetReadyTurnIn(uint16_t npcId, uint16_t questId) {
  // With questId 0 the first ready quest is taken, which is the one of the lowest level, as
  // BestSteps sorts by level among the ready ones.
  for (const TalkOption& option : CollectNpcTalkOptions(npcId))
    if (IsReady(option) && (questId == 0 || option.QuestId == questId)) return option;
  return std::nullopt;
}

int QelQuestCatalog::CountReadyTalkOptions(uint16_t npcId) {
  return static_cast<int>(std::ranges::count_if(CollectNpcTalkOptions(npcId), IsReady));
}

const QuestStep* QelQuestCatalog::TryGetNpcEntryHelper(uint16_t npcId) {
  // Neither the player nor the state of a quest plays a part here, unlike in TryGetNpcQuestHelper.
  const auto steps = StepsOf(stepsOfNpc, npcId);
  return steps.empty() ? nullptr : steps.front();
}

// ---- What a quest asks for.

bool QelQuestCatalog::HasHuntOrCollect(uint16_t questId) {
  const auto* hunt = TryGetMonster(questId);
  return hunt && std::ranges::any_of(hunt->iMonsterCount, [](int32_t count) { return count != 0; });
}

bool QelQuestCatalog::ObjectivesComplete(uint16_t questId, const QelQuestPacket::Kills* kills) {
  // This also covers a quest without a monster row, so the pointer below can't be null. A quest
  // with nothing to hunt is reported as not complete, where the loop alone would call it complete.
  if (!HasHuntOrCollect(questId)) return false;
  const auto& wanted = TryGetMonster(questId)->iMonsterCount;
  // Each group has to reach its own count, and a surplus in one doesn't help another. With 10 and
  // 5 wanted, 10 and 5 will do but 20 and 4 won't. Without kills each group stands at 0.
  for (size_t group = 0; group < wanted.size(); ++group)
    if ((kills ? (*kills)[group] : 0) < wanted[group]) return false;
  return true;
}

std::optional<uint16_t> QelQuestCatalog::TryResolveQuestNpc(uint16_t questId) {
  const QuestStep* title = TryGetTitle(questId);
  // The NPC of the first step wins. Failing that, the loop returns the first Finish step with an
  // NPC.
  if (title && title->iNpcID > 0) return static_cast<uint16_t>(title->iNpcID);
  const QuestStep* best = nullptr;
  for (const QuestStep* step : StepsOf(stepsOfQuest, questId)) {
    if (step->iNpcID <= 0) continue;
    if (step->bEventStatus == QUEST_STATUS::Finish) return static_cast<uint16_t>(step->iNpcID);
    // Without a Finish step the last Stared one is used, and without that the first step that
    // names an NPC.
    if (!best || step->bEventStatus == QUEST_STATUS::Stared) best = step;
  }
  return best ? std::optional(static_cast<uint16_t>(best->iNpcID)) : std::nullopt;
}

// ---- The automatic quest.

namespace {

// Each group of the hunt has a unit of its own among those wanted, and no unit is left over.
bool UnitsMatchQuest(const TABLE_QUEST_MONSTER& hunt, std::span<const QelQuestAutoUnit> units) {
  // Matched units are taken off this list, so one unit can't serve two groups. If a hunt wants 5
  // of 11 or 12 and 5 of 13, the units 11 and 13 with Max 5 match, but 11 and 12 leave the second
  // group without a unit.
  std::vector<const QelQuestAutoUnit*> left;
  for (const QelQuestAutoUnit& unit : units) left.push_back(&unit);
  for (size_t group = 0; group < hunt.iMonsterID.size(); ++group) {
    const int32_t count = hunt.iMonsterCount[group];
    if (count == 0) continue;
    const auto found = std::ranges::find_if(left, [&](const QelQuestAutoUnit* unit) {
      return unit->Max == count && unit->UnitId != 0 &&
             std::ranges::count(hunt.iMonsterID[group], static_cast<int64_t>(unit->UnitId)) > 0;
    });
    if (found == left.end()) return false;
    left.erase(found);
  }
  return left.empty();
}

// How much of the automatic quest's title the title of a quest has.
size_t TitleScore(std::string title, std::string_view questTitle) {
  static constexpr std::string_view kCommon[] = {"hunt", "hours", "hour", "repeat", "party", "solo"};
  // Turns "(Solo)" into the plain word "Solo", which kCommon then filters out.
  for (char& c : title)
    if (std::string_view("-()/,").find(c) != std::string_view::npos) c = ' ';
  size_t score = 0;
  for (const std::string& word : Split(title, " ")) {
    const bool common = std::ranges::any_of(kCommon, [&](std::string_view other) { return EqualFold(word, other); });
    // Each word found adds its own Units, so longer words weigh more and several matches add up.
    // Short and common words are left out because they would fit too many titles.
    if (Units(word) >= 4 && !common && ContainsFold(questTitle, word)) score += static_cast<size_t>(Units(word));
  }
  return score;
}

void AddExchange(const TABLE_ITEM_EXCHANGE& exchange, std::vector<QelQuestCatalog::RewardStack>& rewards) {
  for (size_t i = 0; i < exchange.iExchangeItemID.size(); ++i) {
    const uint32_t item = exchange.iExchangeItemID[i];
    if (item == 0) continue;
    // A count of 0 or less is taken as one piece.
    const int32_t count = std::max(exchange.iExchangeItemCount[i], 1);
    // Repeated items are merged: 2 and then 3 of the same item become one stack of 5.
    const auto stack = std::ranges::find(rewards, item, &QelQuestCatalog::RewardStack::ItemId);
    if (stack == rewards.end())
      rewards.push_back({item, count});
    else
      stack->Count += count;
  }
}

}  // namespace

std::vector<QelQuestCatalog::RewardStack> QelQuestCatalog::CollectAutoRewards(std::string_view title,
                                                                              std::span<const QelQuestAutoUnit> units) {
  // An empty list has to stop here, since UnitsMatchQuest would accept it for a hunt whose counts
  // are all 0.
  const CGameDatabase* db = units.empty() ? nullptr : cache.Tables();
  if (!db) return {};
  std::optional<std::pair<size_t, uint16_t>> best;  // score, quest
  for (const TABLE_QUEST_MONSTER& hunt : db->m_QuestMonsterArray) {
    if (hunt.iID == 0 || !UnitsMatchQuest(hunt, units)) continue;
    const auto quest = static_cast<uint16_t>(hunt.iID);
    const size_t score = TitleScore(std::string(title), QelQuestTexts::ResolveTitle(quest));
    // The units decide which quests come into question, and the title only chooses among them. The
    // first match is taken even with score 0, and on a tie the earlier one stays.
    if (!best || score > best->first) best = {score, quest};
  }
  std::vector<RewardStack> rewards;
  // Without a match this asks for quest 0, which the index doesn't hold, so the loop has nothing
  // to do.
  for (const QuestStep* step : StepsOf(stepsOfQuest, best ? best->second : uint16_t{0})) {
    if (step->pItemExchangeData && HelperMatchesPlayer(*step)) AddExchange(*step->pItemExchangeData, rewards);
    // Stops at the first step that yields something, so the rewards of several steps aren't added
    // up.
    if (!rewards.empty()) break;
  }
  return rewards;
}

// ---- What the player could begin.

bool QelQuestCatalog::HasMatchingHelper(uint16_t questId, const Taker& player) {
  const auto steps = StepsOf(stepsOfQuest, questId);
  // A quest without steps counts as matching, and so does each quest while the cache isn't ready.
  return steps.empty() || std::ranges::any_of(steps, [&](const QuestStep* step) {
           return Begins(*step) && HelperMatchesPlayer(*step, player);
         });
}

std::vector<const QuestStep*> QelQuestCatalog::CollectAvailableQuests(const Taker& player,
                                                                      const QelQuestState& quests) {
  std::vector<const QuestStep*> offers;
  if (!cache.Ready()) return offers;
  for (const auto& [quest, steps] : stepsOfQuest) {
    const uint8_t state = quests.StateOf(quest);
    // Quests under way are left out. The test relies on the order of the state values, with Taken
    // as the lowest and Ready as the highest of them.
    if (state >= QelQuestState::Taken && state <= QelQuestState::Ready) continue;
    const auto suits = std::ranges::find_if(
        steps, [&](const QuestStep* step) { return Begins(*step) && HelperMatchesPlayer(*step, player); });
    if (suits == steps.end()) continue;
    // The first step represents the quest if the player has its level; otherwise the step that
    // suits does. With a first step of level 40 and a suitable one of level 20, a player of level
    // 25 gets the latter.
    const bool titleFits = quest != kNoOffer && steps.front()->bMinLevel <= player.Level;
    offers.push_back(titleFits ? steps.front() : *suits);
  }
  SortByLevel(offers);
  return offers;
}

std::vector<const QuestStep*> QelQuestCatalog::CollectAutoAcceptHelpers(const Taker& player,
                                                                        const QelQuestState& quests,
                                                                        const std::set<uint16_t>& attempted) {
  std::vector<const QuestStep*> offers;
  if (!cache.Ready()) return offers;
  for (const auto& [quest, steps] : stepsOfQuest) {
    const uint8_t state = quests.StateOf(quest);
    const bool begun = state >= QelQuestState::Taken && state <= QelQuestState::Ready;
    // An attempted quest is held back only when its state is something other than None.
    if (quest == kNoOffer || begun || (state != QelQuestState::None && attempted.contains(quest))) continue;
    const QuestStep* best = nullptr;
    // Picks one step per quest: the first that suits, except that a NotHave step displaces a Seed
    // step.
    for (const QuestStep* step : steps)
      if (Begins(*step) && HelperMatchesPlayer(*step, player))
        if (!best || (best->bEventStatus == QUEST_STATUS::Seed && step->bEventStatus == QUEST_STATUS::NotHave))
          best = step;
    if (best) offers.push_back(best);
  }
  SortByLevel(offers);
  return offers;
}

// Asks for the cache ahead of the first query; the answer isn't needed here.
void QelQuestCatalog::EnsureLoaded() { cache.Ready(); }
void QelQuestCatalog::Invalidate() { cache.Invalidate(); }
