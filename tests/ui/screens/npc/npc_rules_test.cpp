// What the menus of NPCs read like, whose portrait is shown, what the tracker lists, and which class a change leads to.
#include <doctest/doctest.h>

#include "model/quests/quest_state.h"
#include "support/game_tables.h"
#include "ui/screens/npc/local_command_screens.h"
#include "ui/screens/npc/npc_menu.h"
#include "ui/screens/npc/npc_portrait.h"
#include "ui/screens/npc/quest_tracker_hud.h"

namespace {

// The values must match the MenuID numbers in the table below, as the packets refer to texts by
// them.
enum Line { kAccept = 1, kCancel, kChat, kYes };

struct Journal {
  const GameTables tables{
      {{"QUEST_MENU", R"([{"MenuID":1,"MenuString":"I ACCEPT"},{"MenuID":2,"MenuString":"cancel it"},
                                              {"MenuID":3,"MenuString":" Chat\uFFFD"},{"MenuID":4,"MenuString":"yes"}])"}}};
  QelQuestState& quests = QelQuestState::Current();

  // Quest states live in an object shared by the cases, so each case empties it. The loop ends
  // only because Removed takes the entry out of the list.
  ~Journal() {
    while (!quests.States.empty()) quests.Upsert(quests.States.back().QuestId, QelQuestState::Removed);
  }
};

}  // namespace

TEST_CASE_FIXTURE(Journal, "a menu's rows and its two quest actions follow the quest's state") {
  // kOffered is never given a state, which is what makes it a quest not yet taken.
  constexpr int kOffered = 1, kTaken = 2, kReady = 3;
  quests.Upsert(kTaken, QelQuestState::Taken);
  quests.Upsert(kReady, QelQuestState::Ready);
  // Writes each row as label=target, then the targets of completing and giving up after the bar.
  const auto read = [](int32_t quest, std::vector<int32_t> lines) {
    QelSelectMsgPacket packet;
    packet.QuestId = quest;
    std::ranges::copy(lines, packet.ButtonTextIds.begin());
    const NpcMenu menu(packet);
    std::string text;
    for (const NpcMenu::Row& row : menu.Rows()) text += fmt::format("{}={} ", row.label, row.target);
    return text + fmt::format("| {} {}", menu.QuestActions().complete, menu.QuestActions().giveUp);
  };
  // A target is the line's place in the packet, not among the rows: the 0 in the middle gives no
  // row, yet Chat keeps 2.
  CHECK(read(kOffered, {kCancel, 0, kChat}) == "cancel it=0 Chat=2 | 2 0");
  CHECK(read(kOffered, {}) == "OK=-2 | 0 -2");
  CHECK(read(kTaken, {kChat, kCancel}) == "Chat=0 cancel it=1 | -2 1");
  CHECK(read(kTaken, {kChat, kAccept}) == "Chat=0 I ACCEPT=1 | 1 -2");
  // For a ready quest the cancel and yes lines are renamed, but keep their order and targets.
  CHECK(read(kReady, {kCancel, kYes}) == "Give Up=0 Complete=1 | 1 0");
  // With no line to accept, a Complete row is put in front with the target -1.
  CHECK(read(kReady, {kCancel}) == "Complete=-1 Give Up=0 | -1 0");
  // 65539 has the same low 16 bits as kReady, so this fails if the id is cut to 16 bits before the
  // lookup.
  CHECK(read(kReady + 65536, {kAccept}) == "I ACCEPT=0 | 0 -2");
}

TEST_CASE_FIXTURE(Journal, "the tracker lists five quests, those that are ready first") {
  for (const uint16_t quest : {9, 8, 7, 6, 5, 4, 3}) quests.Upsert(quest, QelQuestState::Taken);
  quests.Upsert(9, QelQuestState::Ready);
  quests.Upsert(7, QelQuestState::Ready);
  quests.Upsert(3, QelQuestState::Finished);
  std::vector<int> listed;
  for (const auto& entry : QelQuestTrackerHud::BuildEntries()) listed.push_back(entry.QuestId);
  // The ready quests 7 and 9 come first, then the taken ones, each group by rising id. Finished
  // quest 3 drops out, and 8 would be the sixth.
  CHECK(listed == std::vector{7, 9, 4, 5, 6});
  CHECK(QelQuestTrackerHud::Truncate("Çınar", 5) == "Çınar");
  // The limit counts letters, not bytes, and includes the ellipsis: four letters and the sign make
  // five.
  CHECK(QelQuestTrackerHud::Truncate("Çınarlı", 5) == "Çına…");
}

TEST_CASE("a portrait is found by the name without its title") {
  CHECK(QelNpcPortrait::ResolveStem(" [Smith] Shozin") == "hepa");
  CHECK(QelNpcPortrait::ResolveStem("Old Bram's Boy") == "old_brams_boy");
  // With nothing usable left of a name, all of these end at the same portrait.
  for (const char* nameless : {"", "[Guard]", "npc_12", "?!"}) CHECK(QelNpcPortrait::ResolveStem(nameless) == "kron");
}

TEST_CASE("another job keeps the rank") {
  // The first argument gives the hundreds and the last one the new job. 105 is the first advanced
  // class of its job, so job 3 in nation 2 gives 209; 212 is a second one, so job 1 gives 106.
  // There is no job 5, hence 0.
  CHECK(QelLocalCommandScreens::MapJobClass(1, 102, 4) == 104);
  CHECK(QelLocalCommandScreens::MapJobClass(2, 105, 3) == 209);
  CHECK(QelLocalCommandScreens::MapJobClass(1, 212, 1) == 106);
  CHECK(QelLocalCommandScreens::MapJobClass(1, 105, 5) == 0);
}
