// What the server tells of quests, what the tables know of them, and what the player reads.
#include <doctest/doctest.h>

#include "model/quests/quest_catalog.h"
#include "model/quests/quest_database.h"
#include "model/quests/quest_state.h"
#include "model/quests/quest_texts.h"
#include "model/units/player_state.h"
#include "net/records/game_scope.h"
#include "support/game_tables.h"

namespace {

// Counts how often Changed is raised. The base is built before the members, so Changed exists when
// token starts to listen. The listener holds this, so an object must not be copied or moved.
struct Quests : QelQuestState {
  int changes = 0;
  Token token = Changed.Listen([this] { ++changes; });
  // Keeps the order of States, so the expected texts fix that order as well.
  std::string Shown() const {
    std::vector<std::string> states;
    for (const auto& entry : States) states.push_back(fmt::format("{}:{}", entry.QuestId, entry.State));
    return fmt::format("{}", fmt::join(states, " "));
  }
};

QelQuestPacket State(uint16_t quest, uint8_t state) {
  return {.Opcode = QelQuestOpcode::EventState, .QuestId = quest, .State = state};
}
QelQuestPacket List(std::vector<QelQuestListEntry> list) {
  return {.Opcode = QelQuestOpcode::QuestList, .List = std::move(list)};
}

}  // namespace

TEST_CASE("the server's messages about quests") {
  // Sub-opcode 2 reports a single group of quest 4. The row "all kills" uses sub-opcode 1, which
  // brings the four counts at once.
  const auto kill = [](uint8_t group, uint16_t count) {
    return QelQuestPacket{
        .Opcode = QelQuestOpcode::CountPanel, .QuestId = 4, .KillSubOpcode = 2, .KillGroup = group, .KillCount = count};
  };
  const auto killsAre = [](QelQuestPacket::Kills kills) {
    // Captures the counts by value, because the returned check outlives the parameter.
    return [kills](const Quests& q) { return q.TryGetKills(4) && *q.TryGetKills(4) == kills; };
  };
  const auto noKills = [](const Quests& q) { return !q.TryGetKills(4); };
  struct {
    std::string what;
    std::vector<QelQuestPacket> messages;
    // Changed can be raised even when nothing visible differs: an empty list counts, and so do
    // kills for groups 0 and 5, which lie outside the four groups and alter no count. The messages
    // with opcodes 7, 8 and 11 raise nothing.
    int changes;
    // State 4 means given up and removes the quest together with its kills, and quest 0 is never
    // stored. A quest listed twice keeps its last state, so {4, 1} followed by {4, 3} shows as
    // 4:3.
    std::string states;
    // For what the states don't show. Two empty messages differ here: a second QuestAuto leaves
    // the earlier quest and items, while a second RewardList clears the items.
    std::function<bool(const Quests&)> then = [](const Quests&) { return true; };
  } cases[] = {
      {"all, the last word counts", {List({{4, 1}, {5, 2}, {4, 3}})}, 1, "4:3 5:2"},
      {"an empty list tells nothing", {List({{4, 1}}), List({})}, 2, "4:1"},
      {"one", {State(4, 1), State(0, 1), State(4, 3), State(9, 4)}, 3, "4:3"},
      {"given up, with its kills", {State(4, 1), kill(1, 7), State(4, 4)}, 3, "", noKills},
      {"a new list, without kills", {kill(1, 7), List({{4, 1}})}, 2, "4:1", noKills},
      {"kills of a group", {kill(2, 7), kill(0, 8), kill(5, 9)}, 3, "", killsAre({0, 7, 0, 0})},
      {"all kills",
       {kill(4, 7),
        {.Opcode = QelQuestOpcode::CountPanel,
         .QuestId = 4,
         .KillSubOpcode = 1,
         .KillCounts = {1, 2},
         .HasKillCounts = true}},
       2,
       "",
       killsAre({1, 2, 0, 0})},
      {"for the NPC's window",
       {{.Opcode = 7, .QuestId = 4}, {.Opcode = 8, .QuestId = 4}, {.Opcode = 11, .QuestId = 4}},
       0,
       ""},
      {"the automatic quest keeps what isn't told anew",
       {{.Opcode = QelQuestOpcode::QuestAuto, .GiveItems = {{1, 2}}, .AutoQuestList = {{}}},
        {.Opcode = QelQuestOpcode::QuestAuto}},
       2,
       "",
       [](const Quests& q) { return q.AutoQuestList.size() == 1 && q.AutoRewardItems.size() == 1; }},
      {"no reward",
       {{.Opcode = QelQuestOpcode::RewardList, .GiveItems = {{1, 2}}}, {.Opcode = QelQuestOpcode::RewardList}},
       2,
       "",
       [](const Quests& q) { return q.AutoRewardItems.empty(); }},
  };
  for (const auto& each : cases) {
    CAPTURE(each.what);
    // Built anew for each case, so the count starts at 0 and no quest carries over.
    Quests quests;
    for (const auto& message : each.messages) quests.Apply(message);
    CHECK(quests.Shown() == each.states);
    CHECK(quests.changes == each.changes);
    CHECK(each.then(quests));
  }
  Quests quests;
  quests.Apply(State(4, 1));
  quests.Apply(kill(1, 7));
  // Losing the connection keeps states and kills, so a reconnect finds them. Leaving the character
  // drops both.
  OnScopeEnded(GameScope::Connection);
  CHECK(quests.Shown() == "4:1");
  OnScopeEnded(GameScope::Character);
  CHECK(quests.Shown() == "");
  CHECK_FALSE(quests.TryGetKills(4));
}

TEST_CASE("a listener that fails keeps no other from hearing of a quest") {
  QelQuestState quests;
  int heard = 0;
  // The failing listener registers first, so the second hears something only if the exception is
  // caught between the two.
  const Token first = quests.Changed.Listen([] { throw std::runtime_error("broken"); });
  const Token second = quests.Changed.Listen([&] { ++heard; });
  quests.Apply(State(4, 1));
  // An empty list changes no quest but still notifies, which makes three calls with the end of the
  // scope.
  quests.Apply(List({}));
  OnScopeEnded(GameScope::Character);
  CHECK(heard == 3);
}

TEST_CASE("what an NPC offers, and what the player reads about it") {
  // In QUEST_HELPER, sEventDataIndex is the quest and bEventStatus the state that a step belongs
  // to. Quest 4 has steps for not started (0) and running (1), quest 6 asks for level 90, and
  // quest 7 has a step for ready (3). Two rows share the index 8, and the later one, for quest 9,
  // replaces the earlier.
  const GameTables tables(
      {
          {"QUEST_HELPER", R"([{"nIndex":1,"sNpcID":70,"sEventDataIndex":4,"bEventStatus":255,"GuideID":1},
                       {"nIndex":2,"sNpcID":70,"sEventDataIndex":4,"bEventStatus":0,"GuideID":2},
                       {"nIndex":3,"sNpcID":70,"sEventDataIndex":4,"bEventStatus":1,"GuideID":3,"nExchangeIndex":8},
                       {"nIndex":4,"sNpcID":70,"sEventDataIndex":5,"bEventStatus":2,"GuideID":1},
                       {"nIndex":5,"sNpcID":70,"sEventDataIndex":5,"bEventStatus":4,"GuideID":4},
                       {"nIndex":6,"sNpcID":70,"sEventDataIndex":6,"bEventStatus":0,"GuideID":1,"bLevel":90},
                       {"nIndex":7,"sNpcID":70,"sEventDataIndex":7,"bEventStatus":3,"GuideID":5},
                       {"nIndex":8,"sEventDataIndex":8,"bEventStatus":1},
                       {"nIndex":8,"sEventDataIndex":9,"bEventStatus":1}])"},
          {"QUEST_MENU", R"([{"MenuID":2,"MenuString":"Help <SelfName>/now"},{"MenuID":3,"MenuString":"Well?"},
                             {"MenuID":4,"MenuString":"Thanks"},{"MenuID":5,"MenuString":"Orcs (COMPLETED) "}])"},
          {"QUEST_GUIDE", R"([{"GuideID":1,"MenuName":"Seed"},{"GuideID":2,"MenuName":"no"}])"},
          {"QUEST_TALK", R"([{"TalkID":2,"TalkString":"Speak"}])"},
          {"QUEST_MONSTER", R"([{"sQuestNum":4,"sNum1a":80,"sCount1":3,"sNum3a":99,"sNum3b":81,"sCount3":2}])"},
          {"NPC", R"([{"sSid":80,"strName":"<[Wild] Orc>"},{"sSid":81,"strName":"Wolf"}])"},
          {"ITEM_EXCHANGE", R"([{"nIndex":8,"nExchangeItemNum1":11,"nExchangeItemCount1":5}])"},
      },
      {QelQuestCatalog::Invalidate});
  auto& quests = QelQuestState::Current();
  QelPlayerState::Current().Level = 60;
  // Joined in the order returned, so the checks also fix which option the player sees first.
  const auto offers = [] {
    std::vector<std::string> labels;
    for (const auto& option : QelQuestCatalog::CollectNpcTalkOptions(70))
      labels.push_back(fmt::format("{} {}", option.HelperId, option.Label));
    return fmt::format("{}", fmt::join(labels, ", "));
  };
  // Quest 4 isn't started, so helper 2 offers it, labelled by what is to be hunted rather than by
  // its menu text. Quest 6 is hidden at level 60, and quest 7 has no step for a quest not yet
  // taken.
  CHECK(offers() == "2 Hunt Orc, 5 Thanks");
  quests.Apply(List({{4, 1}, {5, 2}, {7, 3}}));
  // Quest 7 is now in state 3, ready to hand in, and moves to the front. Quest 4 is running, so
  // helper 3 takes the place of helper 2.
  CHECK(offers() == "7 Orcs (COMPLETED), 3 Hunt Orc, 5 Thanks");
  CHECK(QelQuestCatalog::CountReadyTalkOptions(70) == 1);
  CHECK(QelQuestCatalog::TryGetReadyTurnIn(70)->QuestId == 7);
  CHECK_FALSE(QelQuestCatalog::TryGetReadyTurnIn(70, 4));
  // Quest 4 asks for 3 kills in the first group and 2 in the third, so "some" is one short and
  // "all" is just enough.
  const QelQuestPacket::Kills some = {3, 0, 1, 0}, all = {3, 0, 2, 0};
  quests.Apply({.Opcode = QelQuestOpcode::CountPanel, .QuestId = 4, .KillCounts = all, .HasKillCounts = true});
  CHECK(offers() == "7 Orcs (COMPLETED), 3 Hunt Orc (completed), 5 Thanks");
  CHECK_FALSE(QelQuestCatalog::ObjectivesComplete(4, &some));
  // Without known kills a hunt isn't complete, and neither is quest 5, which has no row in
  // QUEST_MONSTER.
  CHECK_FALSE(QelQuestCatalog::ObjectivesComplete(4, nullptr));
  CHECK_FALSE(QelQuestCatalog::ObjectivesComplete(5, &all));

  // The first monster id of the third group, 99, has no name in the NPC table, so the second, 81,
  // supplies "Wolf". The objective keeps "[Wild]", which the shorter menu label leaves out.
  CHECK(QelQuestTexts::FormatObjectives(4, &some) == "Hunt [Wild] Orc 3/3\nHunt Wolf 1/2");
  // NPC 70 has no row in the NPC table either, so the text falls back on its id.
  CHECK(QelQuestTexts::FormatTrackerProgress(4, 3, &all) == "Ready — talk to Npc_70");
  CHECK(QelQuestTexts::FormatTrackerProgress(5, 1, nullptr) == "Talk to Npc_70");
  // The text after the slash is cut off, and the placeholder is filled in. A slash at the very
  // start, as in "/whole" below, doesn't cut, since nothing would be left.
  CHECK(QelQuestTexts::ResolveNpcMenuLabel(4, QelQuestCatalog::TryGetHelper(2)) == "Help Hero");
  CHECK(QelQuestTexts::ResolveTitle(4) == "Seed");
  CHECK_FALSE(QelQuestCatalog::TryGetTitle(8));  // its only step was given to another quest
  CHECK(QelQuestCatalog::TryGetTitle(9)->iID == 8);
  CHECK(QelQuestTexts::FirstLine("/whole") == "/whole");
  CHECK(QelQuestTexts::FirstLine(std::string(57, 'a')) == std::string(56, 'a') + "…");
  CHECK(QelQuestDatabase::ResolveHeader(2) == "Speak");
  CHECK(QelQuestDatabase::GetMenu(-1) == "");

  const QelQuestAutoUnit units[] = {{81, 0, 2}, {80, 0, 3}, {80, 0, 3}};
  // The units match the objectives in another order, and helper 3 leads through exchange 8 to five
  // of item 11. The call below, with a repeated third unit and the bare title, finds no reward.
  const auto rewards = QelQuestCatalog::CollectAutoRewards("Seed (Hunt)", std::span(units).first(2));
  REQUIRE(rewards.size() == 1);
  CHECK(rewards[0].Count == 5);
  CHECK(QelQuestCatalog::CollectAutoRewards("Seed", units).empty());

  const QelQuestState fresh;
  // The catalog judges by the player and state handed in, not by the current ones. At level 60
  // quest 4 can be taken, and at 90 quest 6 joins it.
  CHECK(QelQuestCatalog::CollectAvailableQuests({.Level = 60}, fresh).size() == 1);
  CHECK(QelQuestCatalog::CollectAutoAcceptHelpers({.Level = 90}, fresh, {}).size() == 2);
  CHECK(QelQuestCatalog::JobGroupOf(113) == 1);
  CHECK(QelQuestCatalog::JobGroupOf(212) == 4);
  CHECK(QelQuestCatalog::JobGroupOf(120) == 0);
  // The player and the quests are shared with other tests, so both are put back.
  QelPlayerState::Current().Level = 1;
  OnScopeEnded(GameScope::Character);
}
