// Quests from offer to reward, by the steps, hunts and rewards of the game's tables.
#include "data/game_database.h"
#include "data/game_database_loader.h"
#include "data/rows/craft_rows.h"
#include "model/quests/quest_catalog.h"
#include "model/quests/quest_database.h"
#include "model/quests/quest_state.h"
#include "net/wire/opcodes.h"
#include "standin/server/feature.h"
#include "standin/world/bag.h"
#include "standin/world/npc_menu.h"

namespace {

using Step = QelQuestCatalog::Step;
using State = QelQuestState::State;

// Heroes take quests from NPCs, hunt for them and hand them in, and each hero's Journal keeps the
// state and kills of its quests. A row of the step table applies when its state equals the quest's
// and the hero's level suffices. OfferQuests announces that an NPC has such steps, OnStep opens
// the menu of one, and the choice made there calls Take, HandIn or SetState. CountKill moves a
// hunt from taken to ready. Changes of state go through SetState, which tells the client and drops
// removed quests, while the daily quest is also taken from a list of its own.
constexpr uint16_t kDaily = 1003;       // the automatic one, which can be done again and again
constexpr int32_t kNothingToday = 312;  // a talk; an NPC's greeting has the id of its kind
enum Line { kAccept = 1, kNotNow, kOnMyWay, kGiveUp, kClaim, kLater, kFarewell };
// Used both ways: the client's requests are routed by these numbers and the answers carry them
// back.
enum AutoSub : uint8_t { kAutoList = 1, kAutoChoice };

struct Progress {
  uint8_t state = State::None;
  // One counter for each group of the hunt, at the same index as the group's creatures and wanted
  // count.
  QelQuestPacket::Kills kills{};
};
using Journal = std::map<uint16_t, Progress>;

uint8_t StateOf(Hero& hero, uint16_t quest) {
  // A quest that is not in the journal counts as not taken. Using find keeps the question from
  // adding an entry.
  const auto found = hero.State<Journal>().find(quest);
  return found == hero.State<Journal>().end() ? uint8_t{State::None} : found->second.state;
}

bool Applies(const Step& step, Hero& hero) {
  // The state must match exactly, so a quest has separate steps for offering, for being under way
  // and for handing in.
  return uint8_t(step.bEventStatus) == StateOf(hero, uint16_t(step.iEventDataID)) && hero.Level >= step.bMinLevel;
}

std::vector<QelQuestGiveItem> RewardsOf(uint16_t quest) {
  std::vector<QelQuestGiveItem> items;
  // The quest must have a title row, since the result is used unchecked. It may lack an exchange
  // row and then has no rewards.
  const TABLE_ITEM_EXCHANGE* row = QelQuestCatalog::TryGetTitle(quest)->pItemExchangeData;
  for (size_t i = 0; row && i < row->iExchangeItemID.size(); ++i)
    if (row->iExchangeItemID[i]) items.push_back({row->iExchangeItemID[i], uint32_t(row->iExchangeItemCount[i])});
  return items;
}

std::vector<QelQuestAutoUnit> UnitsOf(uint16_t quest, const QelQuestPacket::Kills& kills) {
  std::vector<QelQuestAutoUnit> units;
  const auto* hunt = QelQuestCatalog::TryGetMonster(quest);
  for (size_t group = 0; hunt && group < kills.size(); ++group)
    if (const auto wanted = uint16_t(hunt->iMonsterCount[group]))
      units.push_back({uint32_t(hunt->iMonsterID[group][0]), kills[group], wanted});
  return units;
}

// ---- What the client is told

void Tell(World& world, const Hero& hero, const QelQuestPacket& message) {
  world.Tell(hero, QelPacket(Opcode::Quest, message));
}

void TellKills(World& world, const Hero& hero, uint16_t quest, const Progress& progress) {
  world.Tell(hero,
             QelPacket(Opcode::Quest, QelQuestOpcode::CountPanel, QelQuestCountPanelSub::Init, quest, progress.kills));
}

void TellDaily(World& world, Hero& hero) {
  QelQuestPacket counts{.Opcode = QelQuestOpcode::QuestAutoUnitCount};
  // Unless the daily quest is taken or ready, the count message still goes out, but with no title
  // and no units.
  if (const uint8_t state = StateOf(hero, kDaily); state == State::Taken || state == State::Ready) {
    Tell(world, hero,
         {.Opcode = QelQuestOpcode::QuestAuto, .GiveItems = RewardsOf(kDaily), .QuestAutoSub = kAutoChoice});
    counts.AutoTitle = QelQuestDatabase::GetMenu(kDaily);
    counts.AutoUnits = UnitsOf(kDaily, hero.State<Journal>()[kDaily].kills);
  }
  Tell(world, hero, counts);
}

void TellJournal(World& world, Hero& hero) {
  const Journal& journal = hero.State<Journal>();
  if (journal.empty()) return;
  QelQuestPacket list{.Opcode = QelQuestOpcode::QuestList, .ResetList = true};
  for (const auto& [quest, progress] : journal) list.List.push_back({quest, progress.state});
  Tell(world, hero, list);
  // The kills follow the list, one message for each quest, with the counters as they stand.
  for (const auto& [quest, progress] : journal) TellKills(world, hero, quest, progress);
  TellDaily(world, hero);
}

// ---- From offer to reward

void SetState(World& world, Hero& hero, uint16_t quest, uint8_t state) {
  Journal& journal = hero.State<Journal>();
  // Adds the entry if the quest is new. If it was there already, its kills stay as they were.
  journal[quest].state = state;
  Tell(world, hero, {.Opcode = QelQuestOpcode::EventState, .QuestId = quest, .State = state});
  if (state == State::Taken) TellKills(world, hero, quest, journal[quest]);
  // Comes after the client has been told. With the entry gone, StateOf gives None and the quest
  // can be taken anew.
  if (state == State::Removed) journal.erase(quest);
  // Last, so that a removed daily quest is already out of the journal and its counts go out empty.
  if (quest == kDaily) TellDaily(world, hero);
}

void Take(World& world, Hero& hero, uint16_t quest) {
  if (StateOf(hero, quest) != State::None) return;
  SetState(world, hero, quest, State::Taken);
  // With nothing to hunt or collect, no kill would ever make it ready, so it becomes ready right
  // after being taken.
  if (!QelQuestCatalog::HasHuntOrCollect(quest)) SetState(world, hero, quest, State::Ready);
}

// With a full bag the quest stays ready. The NPC's thanks follow its talk in the table.
void HandIn(World& world, Hero& hero, const Step& step) {
  constexpr int32_t kBagIsFull = 313;
  const auto quest = uint16_t(step.iEventDataID);
  // Checked again because the menu may be answered after the state has changed; otherwise a second
  // answer would pay twice.
  if (StateOf(hero, quest) != State::Ready) return;
  std::vector<Pieces> rewards;
  for (const QelQuestGiveItem& item : RewardsOf(quest)) rewards.push_back({item.ItemId, int32_t(item.Count)});
  // Prepared for a full bag; the talk is replaced once the rewards have been given.
  Menu answer{.npc = uint16_t(step.iNpcID), .talk = kBagIsFull, .choices = {{kFarewell}}};
  // Room is needed for all rewards together before the first is given, so the hero never gets just
  // some of them.
  if (HasRoomFor(hero, rewards)) {
    for (const Pieces& reward : rewards) Give(world, hero, reward.itemId, reward.count);
    SetState(world, hero, quest, State::Finished);
    // The daily quest passes through finished and is removed at once, which lets it be taken
    // again.
    if (quest == kDaily) SetState(world, hero, quest, State::Removed);
    answer.talk = int32_t(step.iEventTalkID) + 1;
  }
  ShowMenu(world, hero, answer);
}

std::vector<Menu::Choice> ChoicesOf(const Step& step) {
  const auto quest = uint16_t(step.iEventDataID);
  switch (uint8_t(step.bEventStatus)) {
    case State::None: return {{kAccept, [quest](World& world, Hero& hero) { Take(world, hero, quest); }}, {kNotNow}};
    // The step is captured by reference and used when the choice is made, so it must outlive the
    // menu. OnStep passes an entry of the catalog; a local copy would not do.
    case State::Ready: return {{kClaim, [&step](World& world, Hero& hero) { HandIn(world, hero, step); }}, {kLater}};
    default:
      return {{kOnMyWay},
              {kGiveUp, [quest](World& world, Hero& hero) { SetState(world, hero, quest, State::Removed); }}};
  }
}

bool OfferQuests(World& world, Hero& hero, const Npc& npc) {
  const uint16_t kind = npc.kind->id;
  bool any = false, givesQuests = false;
  for (const Step& step : QelGameDatabaseLoader::Db()->m_QuestHelperArray) {
    if (step.iNpcID != kind) continue;
    any = any || Applies(step, hero);
    // A step with state None is one that offers a quest, here counted even if it doesn't apply to
    // this hero.
    givesQuests = givesQuests || uint8_t(step.bEventStatus) == State::None;
  }
  // With a step that applies the client gets the NPC's kind and asks for a step through OnStep. An
  // NPC that has quests, but none for this hero now, gets a short talk instead.
  if (any)
    Tell(world, hero, {.Opcode = QelQuestOpcode::NpcMenus, .QuestHelperId = kind, .NpcId = kind});
  else if (givesQuests)
    ShowMenu(world, hero, {.npc = kind, .talk = kNothingToday, .choices = {{kFarewell}}});
  return any || givesQuests;
}

void OnStep(World& world, Hero& hero, QelByteBuffer& in) {
  const Step* step = QelQuestCatalog::TryGetHelper(in.Get<uint32_t>());
  // The step's number comes from the client, so it must exist and still suit the hero's state and
  // level.
  if (!step || !Applies(*step, hero)) return;
  const auto quest = uint16_t(step->iEventDataID);
  Tell(world, hero, {.Opcode = QelQuestOpcode::RewardList, .GiveItems = RewardsOf(quest)});
  ShowMenu(world, hero,
           {.npc = uint16_t(step->iNpcID),
            .quest = quest,
            .talk = int32_t(step->iEventTalkID),
            .choices = ChoicesOf(*step)});
}

void CountKill(World& world, Hero& hero, uint16_t creature) {
  for (auto& [quest, progress] : hero.State<Journal>()) {
    // Ready and finished quests, and those without a hunt, are passed over.
    const auto* hunt = progress.state == State::Taken ? QelQuestCatalog::TryGetMonster(quest) : nullptr;
    for (uint8_t group = 0; hunt && group < progress.kills.size(); ++group) {
      uint16_t& kills = progress.kills[group];
      // Any creature of the group counts, until the wanted number is reached. One creature can
      // count in several groups and quests.
      if (!std::ranges::count(hunt->iMonsterID[group], creature) || kills >= hunt->iMonsterCount[group]) continue;
      // Groups are numbered from 1 in the message. If the first group wants 5 and has 4, this
      // sends group 1 with 5, and a sixth kill is ignored.
      world.Tell(hero, QelPacket(Opcode::Quest, QelQuestOpcode::CountPanel, QelQuestCountPanelSub::Update, quest,
                                 uint8_t(group + 1), ++kills));
      if (quest == kDaily) TellDaily(world, hero);
      // Setting Ready changes an existing entry and neither adds nor erases one, so the loop over
      // the journal can go on.
      if (QelQuestCatalog::ObjectivesComplete(quest, &progress.kills)) SetState(world, hero, quest, State::Ready);
    }
  }
}

// ---- The automatic quest

// These only stand in the list: no character gets to their level.
std::vector<QelQuestAutoEntry> ComingDailies() {
  // Above the top level of 83 that the real daily quest is listed with. OnDailyChosen refuses
  // these quests by their numbers too.
  constexpr uint8_t kLevel = 90, kLastLevel = 99;
  const auto quest = [](uint16_t number, const char* name, uint8_t zone, uint32_t reward, uint32_t seconds) {
    return QelQuestAutoEntry{.QuestNum = number,
                             .Name = name,
                             .ZoneId = zone,
                             .LevelMin = kLevel,
                             .LevelMax = kLastLevel,
                             .ReqLoyaltyMonthly = 500,
                             .PlayMode = 1,
                             .RewardItemId = reward,
                             .QuestTime = seconds};
  };
  return {quest(1011, "Wolves at the Gate", 30, 140100001, 5400),
          quest(1012, "The Long Watch on the Walls of the Border Pass", 30, 900004000, 14400),
          quest(1013, "Embers of the Golem", 48, 140080000, 3600), quest(1014, "A Wanderer's Due", 0, 140040000, 90)};
}

void OnDailyList(World& world, Hero& hero, QelByteBuffer&) {
  constexpr uint8_t kTopLevel = 83;
  // Sent as both the whole and the remaining time, so each request shows a full day.
  constexpr uint32_t kDaySeconds = 86400;
  const Step& step = *QelQuestCatalog::TryGetTitle(kDaily);
  // Takes the last reward, as an entry has room for one. The exchange row must therefore yield at
  // least one.
  const QelQuestGiveItem reward = RewardsOf(kDaily).back();
  QelQuestAutoEntry entry{.QuestNum = kDaily,
                          .Name = std::string(QelQuestDatabase::GetMenu(kDaily)),
                          .ZoneId = step.bZoneID,
                          .LevelMin = step.bMinLevel,
                          .LevelMax = kTopLevel,
                          .RewardItemId = reward.ItemId,
                          .RewardCount = int32_t(reward.Count),
                          .QuestTime = kDaySeconds,
                          .RemainingTime = kDaySeconds};
  // Empty kills are passed on purpose: the list shows what is wanted, not how far the hero has
  // got.
  std::ranges::copy(UnitsOf(kDaily, {}), entry.Groups.begin());
  std::vector<QelQuestAutoEntry> list = ComingDailies();
  // The quest that can be taken goes in front of the coming ones.
  list.insert(list.begin(), entry);
  Tell(world, hero, {.Opcode = QelQuestOpcode::QuestAuto, .QuestAutoSub = kAutoList, .AutoQuestList = list});
}

void OnDailyChosen(World& world, Hero& hero, QelByteBuffer& in) {
  // A number other than the daily quest's gets the same notice as a level that is too low.
  if (in.Get<uint16_t>() != kDaily || hero.Level < QelQuestCatalog::TryGetTitle(kDaily)->bMinLevel)
    return TellNotice(world, hero, "Your level is too low for this quest.");
  // Handing in removes the quest, so this stops only one that is still in the journal.
  if (StateOf(hero, kDaily) != State::None) return TellNotice(world, hero, "You have taken this quest already.");
  Take(world, hero, kDaily);
}

// ---- Commands

void Quest(World& world, Hero& hero, Words words) {
  const auto quest = Number(words[1]);
  const auto state = Number<uint8_t>(words[2]);
  if (!QelQuestCatalog::TryGetTitle(quest)) throw Wrong(words[1]);
  if (state > State::Removed) throw Wrong(words[2]);
  // State 0 becomes Removed, so that the client is told and the entry is erased instead of staying
  // with state None.
  SetState(world, hero, quest, state == State::None ? uint8_t{State::Removed} : state);
}

void Slain(World& world, Hero& hero, Words words) {
  // Counts one at a time, so the hero gets the same messages as from real kills. A count of 0 or
  // less does nothing.
  for (int count = Number(words[2]); count > 0; --count) CountKill(world, hero, Number(words[1]));
}

std::string TellQuests(Server& server, Words) {
  std::string text;
  for (const auto& [quest, progress] : server.Subject().State<Journal>())
    if (progress.state != State::None) text += fmt::format("{}={} ", quest, progress.state);
  return text;
}

// A slain NPC is counted by the id of its kind, which is what the hunts list.
const FeatureRegistration kQuests({
    .routes =
        {
            {Opcode::Quest, QelQuestOpcode::NpcMenus, OnStep},
            {Opcode::Quest, QelQuestOpcode::QuestAuto, kAutoList, OnDailyList},
            {Opcode::Quest, QelQuestOpcode::QuestAuto, kAutoChoice, OnDailyChosen},
        },
    .commands =
        {
            {"quest", "ID STATE", "0 not taken, 1 taken, 2 finished, 3 to be handed in", Quest},
            {"slain", "CREATURE COUNT", "counts them for its quests", Slain},
            {"quests", "", "the state of each that it has taken", TellQuests},
        },
    .arrived = TellJournal,
    .talkedTo = OfferQuests,
    .killed = [](World& world, Hero& hero, const Npc& npc) { CountKill(world, hero, npc.kind->id); },
});

}  // namespace
