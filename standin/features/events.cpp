// The timed events. Each begins by a command, for everybody who plays, and runs to its end; the opponents in them are
// only numbers.
#include "net/records/cr_event_data.h"
#include "net/records/mad_class_tables.h"
#include "net/wire/opcodes.h"
#include "standin/server/feature.h"
#include "standin/world/bag.h"

namespace {

constexpr uint8_t kBorderWatch = 84;
constexpr uint16_t kToad = 1101, kBoar = 1102;
constexpr uint32_t kHpPotion = 140010000, kSupplyCrate = 140100001, kMonsterStone = 300144036;

// The base of every event's state, which each hero has for itself. An empty endsAt means that the
// event isn't running, so assigning {} to the state ends it.
struct Running {
  std::optional<double> endsAt;

  // Being explicit, it works in conditions but doesn't turn into a number by accident. A message
  // therefore has to ask for bool(war).
  explicit operator bool() const { return endsAt.has_value(); }
  // Call it only while the event runs, as it reads endsAt without a test. It rounds to whole
  // seconds: 299.6 left is told as 300.
  uint16_t Left(const World& world) const { return wire::Nearest<uint16_t>(std::lround(*endsAt - world.Now())); }
  // False for an event that isn't running, so Tick can ask about each of them without a test of
  // its own.
  bool TimeIsUp(const World& world) const { return endsAt && world.Now() >= *endsAt; }
};

// ---- The collection race

enum class RaceSub : uint8_t { Data = 1, Kills, Completed, End };

// Places with the same index belong together: three of the first creature and two of the second.
// The rewards go by place too, but are all paid at the end: one crate, 20 potions and 5000
// experience. Places not named here stay zero.
struct Race : Running {
  QelCrEventData data{.Protos = {kToad, kBoar},
                      .Needs = {3, 2},
                      .RewardIds = {kSupplyCrate, kHpPotion},
                      .RewardCounts = {1, 20},
                      .RewardExp = {0, 0, 5000},
                      .Limit = 1,
                      .ZoneId = kTown,
                      .Name = "Marsh Cull"};
  std::array<uint32_t, QelCrEventData::Most> kills{};
};

void TellRace(World& world, Hero& hero) {
  Race& race = hero.State<Race>();
  if (!race) return;
  // Worked out anew at each sending, since TellRunning shows the same race again to a hero who
  // enters later.
  race.data.RemainSeconds = race.Left(world);
  world.Tell(hero, QelPacket(Opcode::CollectionRace, RaceSub::Data, race.data));
  world.Tell(hero, QelPacket(Opcode::CollectionRace, RaceSub::Kills, race.kills));
}

void StartRace(World& world, Hero& hero, double endsAt) {
  // The inner braces fill the Running base, and all else takes its default. A second start
  // therefore drops the kills and the completion of the first.
  hero.State<Race>() = {{endsAt}};
  TellRace(world, hero);
}

void EndRace(World& world, Hero& hero) {
  hero.State<Race>() = {};
  world.Tell(hero, QelPacket(Opcode::CollectionRace, RaceSub::End));
}

void CountRaceKill(World& world, Hero& hero, uint16_t creature) {
  Race& race = hero.State<Race>();
  QelCrEventData& data = race.data;
  // For a creature that isn't in the race this is the size of the list, which the next line must
  // test before it uses the index.
  const auto target = size_t(std::ranges::find(data.Protos, creature) - data.Protos.begin());
  // A creature whose need is met no longer counts, so a fourth kill of the first kind changes
  // nothing. An unused place has a need of 0 and is full from the beginning.
  if (!race || target == data.Protos.size() || race.kills[target] >= data.Needs[target]) return;
  ++race.kills[target];
  world.Tell(hero, QelPacket(Opcode::CollectionRace, RaceSub::Kills, race.kills));
  // Kills never go above the needs, so both lists become equal exactly once in a race: at {3, 2}
  // with the rest zero. That keeps the rewards from being paid twice.
  if (!std::ranges::equal(race.kills, data.Needs)) return;
  world.Tell(hero, QelPacket(Opcode::CollectionRace, RaceSub::Completed, ++data.Completed));
  for (size_t i = 0; i < QelCrEventData::Most; ++i) {
    if (data.RewardIds[i] != 0) Award(world, hero, {data.RewardIds[i], int32_t(data.RewardCounts[i])});
    if (data.RewardExp[i] != 0) GainExp(world, hero, int32_t(data.RewardExp[i]));
  }
}

// ---- The war

constexpr uint8_t kWarScore = 12, kWarState = 1, kWarPoints = 2;
constexpr int32_t kWarPay = 5000;

// Each hero has its own war with its own scores. As scoresAt begins at 0, the first tick after the
// start scores at once.
struct War : Running {
  uint32_t rizad = 0, varevad = 0;
  double scoresAt = 0;
};

void TellWar(World& world, Hero& hero) {
  const War& war = hero.State<War>();
  // Left may be asked only while the war runs. EndWar calls this after it has cleared the state,
  // and then the client gets false, 0 seconds and two scores of 0.
  const uint32_t seconds = war ? war.Left(world) : 0;
  world.Tell(hero, QelPacket(Opcode::MapEvent, kWarScore, kWarState, bool(war), seconds));
  world.Tell(hero, QelPacket(Opcode::MapEvent, kWarScore, kWarPoints, war.rizad, war.varevad));
}

void StartWar(World& world, Hero& hero, double endsAt) {
  if (hero.State<War>()) Give(world, hero, kCoins, kWarPay);  // for the one that this one ends
  // The payment above has to come first, because this wipes the old war and its scores.
  hero.State<War>() = {{endsAt}};
  TellWar(world, hero);
}

void Fight(World& world, Hero& hero) {
  constexpr double kSecondsBetweenScores = 5;
  War& war = hero.State<War>();
  if (!war || world.Now() < war.scoresAt) return;
  // Counted from now and not from the last due time, so a late tick isn't made up for. A war that
  // begins at 100 stands at 3 to 2 on its first tick and at 6 to 4 about five seconds later.
  war.scoresAt = world.Now() + kSecondsBetweenScores;
  war.rizad += 3;
  war.varevad += 2;
  world.Tell(hero, QelPacket(Opcode::MapEvent, kWarScore, kWarPoints, war.rizad, war.varevad));
}

void EndWar(World& world, Hero& hero) {
  // Cleared before TellWar, which reads the state to tell whether the war goes on.
  hero.State<War>() = {};
  TellWar(world, hero);
  Give(world, hero, kCoins, kWarPay);
  // Only EndSignup brings players to that zone. A war begun by command may end anywhere else, and
  // then the hero stays where it is.
  if (hero.zone == kBorderWatch) world.Travel(hero, kTown);
}

// ---- The class pick

constexpr uint8_t kClassPick = 15, kClassList = 1, kClassChoice = 2;

struct ClassPick : Running {
  bool askedAgain = false;  // since it fell
};

struct Borrowed {
  uint32_t id = 0;
  std::string name;
  uint16_t classId = 0;
  uint8_t race = 0;
  std::array<uint32_t, 10> items{};
  // The order here is the order in the message, so the fields can't be moved freely.
  void Fields(QelRecordIo& io) { io(id, name, classId, race, items); }
};

// The game's tables dress them; the server adds the weapons.
std::vector<Borrowed> BorrowedFor(const Hero& hero) {
  constexpr size_t kRightHand = 3;
  const auto armed = [&](uint32_t id, const char* name, int job, uint32_t weapon) {
    // The class holds the nation in its hundreds: job 6 of nation 2 gives 206.
    Borrowed character{.id = id, .name = name, .classId = uint16_t(hero.Nation * 100 + job)};
    character.items[kRightHand] = weapon;
    return character;
  };
  // The list is built anew at each call. OnClassChosen looks up an id that was offered from an
  // earlier list, so the ids must stay the same between calls.
  return {armed(1, "Harbour Guard", 5, 110010000), armed(2, "Border Reaver", 6, 110010000),
          armed(3, "Reed Stalker", 7, 110050000), armed(4, "Ember Caller", 9, 110040000)};
}

void OfferClasses(World& world, Hero& hero) {
  const std::vector<Borrowed> characters = BorrowedFor(hero);
  world.Tell(hero, QelPacket(Opcode::MapEvent, kClassPick, kClassList, true, hero.Dead(), ListOf<uint8_t>(characters)));
}

// A familiar stays with its owner.
void PutOn(World& world, Hero& hero, const decltype(Hero::Equipped)& gear) {
  for (uint8_t slot = 0; slot < gear.size(); ++slot) {
    QelItemData& worn = hero.Equipped[slot];
    // Only a slot that is empty before and after is passed over. One that is worn now and empty in
    // the new gear goes on, so that it is cleared and everybody is told.
    if (slot == QelInventoryLayout::Shoulder || (worn.IsEmpty() && gear[slot].IsEmpty())) continue;
    worn = gear[slot];
    TellWorn(world, hero, slot);
    world.TellOthers(hero, QelPacket(Opcode::UserLookChange, hero.SocketId, slot, worn.ItemId, worn.Durability));
  }
  // Once after the loop, since both depend on the whole gear and not on a single slot.
  TellRatings(world, hero);
  TellWeight(world, hero);
}

// What the client's picture of the character shows.
void LendGear(World& world, Hero& hero, const Borrowed& character) {
  auto gear = QelMadClassTables::FillPreview(character.id, character.items).Equipped;
  for (QelItemData& item : gear)
    if (!item.IsEmpty()) item = NewItem(item.ItemId);
  // Kept only at the first loan. At a second pick the hero wears lent gear, and saving that would
  // lose its own.
  if (!hero.ownGear) hero.ownGear = hero.Equipped;
  PutOn(world, hero, gear);
}

void TakeGearBack(World& world, Hero& hero) {
  // The exchange empties ownGear in the same step, so a further call finds nothing to return.
  // EndClassPick and Leave can both call this, in either order.
  if (const auto own = std::exchange(hero.ownGear, {})) PutOn(world, hero, *own);
}

void StartClassPick(World& world, Hero& hero, double endsAt) {
  hero.State<ClassPick>() = {{endsAt}};
  OfferClasses(world, hero);
}

void OnClassChosen(World& world, Hero& hero, QelByteBuffer& in) {
  enum class Result : uint8_t { Accepted = 1, NotFound, NoEvent };
  const std::vector<Borrowed> characters = BorrowedFor(hero);
  const auto chosen = std::ranges::find(characters, in.Get<uint32_t>(), &Borrowed::id);
  const bool offered = chosen != characters.end();
  // Without a running event the answer is NoEvent, whatever id was sent.
  const Result result = !hero.State<ClassPick>() ? Result::NoEvent : offered ? Result::Accepted : Result::NotFound;
  world.Tell(hero, QelPacket(Opcode::MapEvent, kClassPick, kClassChoice, result));
  if (result != Result::Accepted) return;
  // The chosen character is an element of the local list, which must live until this call is done.
  LendGear(world, hero, *chosen);
  if (hero.Dead()) Revive(world, hero, world.ZoneOf(hero).Home());
}

void AskTheFallen(World& world, Hero& hero) {
  ClassPick& pick = hero.State<ClassPick>();
  // The exchange stores whether the hero is dead and returns what held a tick ago. Only the tick
  // that goes from alive to dead gives false and then true, so each fall brings one offer. Getting
  // up resets it for the next fall.
  if (pick && !std::exchange(pick.askedAgain, hero.Dead()) && hero.Dead()) OfferClasses(world, hero);
}

void TellOwnClass(World& world, const Hero& hero) {
  world.Tell(hero, QelPacket(Opcode::MapEvent, kClassPick, kClassList, false, false));
}

void EndClassPick(World& world, Hero& hero) {
  hero.State<ClassPick>() = {};
  TellOwnClass(world, hero);
  TakeGearBack(world, hero);
}

// ---- The border war's queue

constexpr uint8_t kTemple = 7, kBorderWar = 4, kJoin = 2, kLeave = 4;
enum class Signup : uint8_t { Open = 1, Joined, Left = 4, Counts, Over };

// It adds no field, but it needs a type of its own because State finds an event by its type.
struct Queue : Running {};
std::set<const Hero*> queued;  // all see the same numbers

void TellQueued(World& world, const Hero& hero, Signup kind) {
  std::array<uint16_t, 2> waiting{};
  // The comparison serves as the index: nation 2 counts in the second place, any other in the
  // first. Two players of nation 1 and one of nation 2 give {2, 1}.
  for (const Hero* player : queued) ++waiting[player->Nation == 2];
  world.Tell(hero, QelPacket(Opcode::Event, kTemple, kBorderWar, kind, waiting));
}

// Goes to everybody whose signup is open, whether they have joined or not.
void TellNumbers(World& world) {
  for (Hero* hero : world.Heroes())
    if (hero->connection && hero->State<Queue>()) TellQueued(world, *hero, Signup::Counts);
}

void TellSignup(World& world, Hero& hero) {
  const Queue& queue = hero.State<Queue>();
  if (!queue) return;
  const std::array<uint8_t, 320> rewards{};  // the client skips them
  world.Tell(hero, QelPacket(Opcode::Event, kTemple, kBorderWar, Signup::Open, queue.Left(world),
                             std::string("Border Defense War"), rewards));
  TellQueued(world, hero, Signup::Counts);
}

void StartSignup(World& world, Hero& hero, double endsAt) {
  // Start calls this for each player in turn: the first call empties the queue of an earlier
  // signup, and the later ones find it empty.
  queued.clear();
  hero.State<Queue>() = {{endsAt}};
  TellSignup(world, hero);
}

void OnQueue(World& world, Hero& hero, QelByteBuffer& in) {
  const auto [wish, event] = in.Get<std::array<uint8_t, 2>>();
  if (!hero.State<Queue>() || event != kBorderWar) return;
  if (wish == kJoin) {
    // Inserted before the answer, so the numbers in it already include this hero. A second wish to
    // join doesn't count it twice.
    queued.insert(&hero);
    TellQueued(world, hero, Signup::Joined);
  } else if (wish == kLeave) {
    queued.erase(&hero);
    world.Tell(hero, QelPacket(Opcode::Event, kTemple, kBorderWar, Signup::Left));
  }
  TellNumbers(world);
}

void EndSignup(World& world, Hero& hero) {
  constexpr double kBattleSeconds = 120;
  world.Tell(hero, QelPacket(Opcode::Event, kTemple, kBorderWar, Signup::Over));
  // Those who didn't join stop at the next line: for them the signup is just over. The others are
  // taken off the queue and go to war.
  hero.State<Queue>() = {};
  if (queued.erase(&hero) == 0) return;
  world.Travel(hero, kBorderWatch);
  StartWar(world, hero, world.Now() + kBattleSeconds);
}

// ---- The monster stone

constexpr uint8_t kStone = 6, kStoneWon = 10, kStoneTime = 5;

struct Room : Running {
  uint8_t zone = 0;
  // The ids of those still to be killed; the room is won when the last one is gone.
  std::set<int16_t> monsters;
};
// The zones that are rooms, and when each is free again.
std::map<uint8_t, double> freeFrom = {{81, 0}, {82, 0}, {83, 0}};

void TellRoomTime(World& world, Hero& hero) {
  const Room& room = hero.State<Room>();
  // OpenRoom doesn't send the time itself. It comes through CatchUp, when the hero has arrived in
  // the room.
  if (room && hero.zone == room.zone) world.Tell(hero, QelPacket(Opcode::Radozoz, kStoneTime, room.Left(world)));
}

void OpenRoom(World& world, Hero& hero, uint8_t zoneId) {
  constexpr double kSeconds = 600;
  Room& room = hero.State<Room>() = {{world.Now() + kSeconds}, zoneId};
  // The zone stays taken for as long as its room runs, and OnStone passes over it until then.
  freeFrom[zoneId] = *room.endsAt;
  Zone& zone = *world.FindZone(zoneId);
  zone.npcs.clear();  // those of somebody who left the game in it
  for (float aside : {-2.f, 2.f})
    room.monsters.insert(world.Spawn(zone, *world.FindCreature(kToad), {kToad, zone.x + aside, zone.z + 5}).id);
  // Last, so that the monsters are already there when the hero comes.
  world.Travel(hero, zoneId);
}

void OnStone(World& world, Hero& hero, QelByteBuffer& in) {
  enum class Result : uint8_t { Entered = 1, NoStone, NotNow = 5, TooWeak = 9 };
  const bool hasStone = in.Get<uint32_t>() == kMonsterStone && CountInBag(hero, kMonsterStone) > 0;
  // The map is ordered by zone, so this finds the free room with the lowest number.
  const auto free = std::ranges::find_if(freeFrom, [&](const auto& room) { return room.second <= world.Now(); });
  // Each test below may replace the result of the one before, so the last that applies wins. A
  // weak hero without a stone is told NoStone, not TooWeak.
  Result result = Result::Entered;
  if (hero.Hp < hero.HpMax / 2) result = Result::TooWeak;
  if (hero.State<Room>() || world.ZoneOf(hero).war || free == freeFrom.end()) result = Result::NotNow;
  if (!hasStone) result = Result::NoStone;
  world.Tell(hero, QelPacket(Opcode::Event, kStone, result));
  if (result != Result::Entered) return;
  // The stone is used up only here, when a room is certain; a refusal leaves it in the bag.
  TakeFromBag(world, hero, kMonsterStone, 1);
  OpenRoom(world, hero, free->first);
}

void CountRoomKill(World& world, Hero& hero, const Npc& npc) {
  constexpr uint32_t kSecondsToLoot = 10;
  Room& room = hero.State<Room>();
  // A creature that isn't of this room erases nothing and ends here. So does the first of the two
  // monsters, since one is left. Only the second goes on to the reward.
  if (room.monsters.erase(npc.id) == 0 || !room.monsters.empty()) return;
  // Both times move together, so the zone becomes free just when its room closes. A room opened at
  // 100 would end at 700; won at 200, it ends at 210.
  room.endsAt = freeFrom[room.zone] = world.Now() + kSecondsToLoot;
  world.Tell(hero, QelPacket(Opcode::Event, kStoneWon, true, kSecondsToLoot));
  Award(world, hero, {kSupplyCrate});
}

void CloseRoom(World& world, Hero& hero) {
  // The state is emptied first and the work goes on with a copy, so the hero has no room any more
  // when it travels.
  const Room room = std::exchange(hero.State<Room>(), {});
  // Only a room that ran out of time still has monsters to remove.
  for (int16_t monster : room.monsters) world.Remove(*world.FindZone(room.zone), monster);
  if (hero.zone == room.zone) world.Travel(hero, kTown);
}

// ---- All of them

void TellRunning(World& world, Hero& hero) {
  TellRace(world, hero);
  TellSignup(world, hero);
  // The race and the signup test for themselves whether they run. TellWar doesn't: without this
  // test it would tell of a war that is over.
  if (hero.State<War>()) TellWar(world, hero);
  if (!hero.State<ClassPick>()) return;
  TellOwnClass(world, hero);  // what was lent before it left has gone back, which a client in the hall wasn't told
  OfferClasses(world, hero);
}

void CatchUp(World& world, Hero& hero) {
  TellRoomTime(world, hero);
  if (hero.State<Queue>()) TellQueued(world, hero, Signup::Counts);
}

void Leave(World& world, Hero& hero) {
  // The queue holds plain pointers, so a hero who leaves must be taken out here. The others learn
  // the new numbers only if it was in it.
  if (queued.erase(&hero) > 0) TellNumbers(world);
  TakeGearBack(world, hero);
}

void Tick(World& world) {
  // A copy, as those who are sent to another zone leave the list.
  for (Hero* hero : std::vector(world.Heroes())) {
    // Bots have no connection and take no part in the timed events.
    if (!hero->connection) continue;
    Fight(world, *hero);
    AskTheFallen(world, *hero);
    if (hero->State<Race>().TimeIsUp(world)) EndRace(world, *hero);
    if (hero->State<War>().TimeIsUp(world)) EndWar(world, *hero);
    if (hero->State<ClassPick>().TimeIsUp(world)) EndClassPick(world, *hero);
    // This may start a war, and as Fight and the test of the war have already run, its first score
    // comes with the next tick.
    if (hero->State<Queue>().TimeIsUp(world)) EndSignup(world, *hero);
    if (hero->State<Room>().TimeIsUp(world)) CloseRoom(world, *hero);
  }
}

void Killed(World& world, Hero& hero, const Npc& npc) {
  CountRaceKill(world, hero, npc.kind->id);
  CountRoomKill(world, hero, npc);
}

// Whose client loads a zone meanwhile sees it on arrival.
void Start(Server& server, Words words) {
  constexpr uint16_t kUsualSeconds = 300;
  const std::map<std::string, void (*)(World&, Hero&, double)> events = {
      {"race", StartRace}, {"war", StartWar}, {"class", StartClassPick}, {"border", StartSignup}};
  World& world = server.world;
  // A stone isn't timed: it goes to the one subject of the command, and nothing starts before it
  // is used.
  if (words[1] == "stone") return Award(world, server.Subject(), {kMonsterStone});
  // Tested before the loop, so an unknown word starts nothing for anybody.
  if (!events.contains(words[1])) throw Wrong(words[1]);
  // Worked out once for all players, so that the event ends for them at the same moment.
  const double endsAt = world.Now() + (words.size() > 2 ? Number(words[2]) : kUsualSeconds);
  for (Account& account : server.accounts)
    for (Hero& player : account.heroes)
      if (player.connection) events.at(words[1])(world, player, endsAt);
}

void RaceKills(World& world, Hero& hero, Words words) {
  // Each goes the way of a real kill, with its messages and the reward. A count of zero or less
  // does nothing.
  for (int count = Number(words[2]); count > 0; --count) CountRaceKill(world, hero, Number(words[1]));
}

// The subs in a route are read before its handler runs, so OnQueue begins with the wish and
// OnStone with the item.
const FeatureRegistration kEvents({
    .routes =
        {
            {Opcode::MapEvent, kClassPick, kClassChoice, OnClassChosen},
            {Opcode::Event, kTemple, OnQueue},
            {Opcode::Event, kStone, OnStone},
        },
    .commands =
        {
            {"event", "race|war|class|border|stone [SECONDS]", "starts it for all who play; a stone goes into its bag",
             Start},
            {"race-kills", "CREATURE COUNT", "counts them for its race", RaceKills},
        },
    .tick = Tick,
    .entered = TellRunning,
    .arrived = CatchUp,
    .left = Leave,
    .killed = Killed,
});

}  // namespace
