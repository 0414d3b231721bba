// What the bots do all day, and the crowd of walkers.
#include "net/records/chat_packet.h"
#include "net/records/own_character_records.h"
#include "net/wire/opcodes.h"
#include "standin/server/feature.h"
#include "standin/world/walk.h"

namespace {

using namespace QelInventoryLayout;

// Moves and speaks for the heroes that have no connection. Start gives the named bots their habits
// and Crowd adds walkers that mill about; from then on Tick gives each of them a turn about every
// half second, in which it either waits for its revival or follows its habit. The habits walk
// through GoTo and Stroll and strike through Fight. What must last from one turn to the next is
// kept in Mind, whose home is the place where the bot stood when GiveHabit was called.
constexpr float kWalkSpeed = 1.5f;
constexpr float kRunSpeed = 4.5f;
constexpr float kReach = 2;
constexpr double kTurnSeconds = 0.5;  // a bot acts so often
constexpr double kStrikeSeconds = 1.5;
constexpr double kDeadSeconds = 15;
constexpr double kRestSeconds = 20;  // between two fights, so that players find toads too
constexpr uint16_t kToad = 1101;

// One per bot. Without a habit it just stands there. The goal is empty between two walks. The
// habits share busyUntil for the pause after a walk, the time between blows and the change of
// stance, which works because a bot has only one habit.
struct Mind {
  void (*habit)(World&, Hero&) = nullptr;
  Vec3 home{0};
  std::optional<Vec3> goal;
  double actsAt = 0;
  double busyUntil = 0;
  bool mourned = false;
  size_t linesSaid = 0;
};

bool paused = false;

// Clients are told a place one turn further ahead, so that the body never runs out of way between two messages.
bool GoTo(World& world, Hero& bot, Vec3 goal, float speed) {
  const Vec3 way = FlatWay(bot.At(), goal);
  // Checked before the step, so arrival is noticed a turn after the last step at the earliest. It
  // also keeps the yaw: with no way left, atan2 would turn the bot to 0.
  if (glm::length(way) < 0.01f) return true;
  // The boost is in percent: at 100 a walker keeps its 1.5 and covers 0.75 per turn.
  speed *= float(bot.boost.speed) / 100;
  const float step = speed * float(kTurnSeconds);
  bot.sits = false;
  // x comes first, so yaw 0 looks along z and a quarter turn along x. Crowd places its walkers by
  // the same rule.
  bot.yaw = std::atan2(way.x, way.z);
  bot.PutAt(Toward(bot.At(), goal, step));
  // At() is already the new place here, which puts this point two steps from the old one.
  const Vec3 ahead = Toward(bot.At(), goal, step);
  world.TellOthers(bot, QelPacket(Opcode::Move, bot.SocketId, ahead.x, ahead.y, ahead.z, speed, true));
  return false;
}

// True when it has just arrived.
bool Stroll(World& world, Hero& bot, float radius) {
  Mind& mind = bot.State<Mind>();
  if (world.Now() < mind.busyUntil) return false;
  // Drawn once and kept over the turns until it is reached; otherwise the bot would change its
  // mind at every step.
  if (!mind.goal) mind.goal = SomewhereAround(mind.home, radius, world.random);
  if (!GoTo(world, bot, *mind.goal, kWalkSpeed)) return false;
  mind.goal.reset();
  mind.busyUntil = world.Now() + world.random.Range(1, 6);
  return true;
}

void Fight(World& world, Hero& bot, int16_t target, Vec3 place) {
  if (FlatDistance(bot.At(), place) > kReach) {
    // Stops 1.4 short of the target, on the bot's own side. That lies well within the reach of 2,
    // so a target that shifts a little needn't be followed at once.
    GoTo(world, bot, Toward(place, bot.At(), kReach * 0.7f), kRunSpeed);
    return;
  }
  double& busyUntil = bot.State<Mind>().busyUntil;
  if (world.Now() < busyUntil) return;
  // Set before the blow, so the next one comes 1.5 seconds later, about every third turn.
  busyUntil = world.Now() + kStrikeSeconds;
  Strike(world, bot, target, [&](bool kills) {
    const auto result = kills ? QelAttackResult::TargetDead : QelAttackResult::Success;
    world.TellZone(bot.zone, BlowOf(bot.SocketId, target, result));
  });
}

// ---- Habits

void Mill(World& world, Hero& bot) { Stroll(world, bot, 3); }

void WalkAndChat(World& world, Hero& bot) {
  static constexpr const char* kLines[] = {
      "Fine weather for the harbour.",
      "The toads are back in the south field.",
      "Captain Ysolt pays well, and at once.",
      "Keep away from Vey.",
      "Reed hats east of the bridge. Take red potions along.",
      "Maud keeps my things at the inn. One sleeps better.",
      "Marn and Kesh look for company.",
      "Old Bram still looks up at the point every night.",
      "A sword from the bandits? Dorrek gives coins for it.",
      "My boots are from the Watch. Yours will be, too.",
      "Did you hear the golem last night?",
  };
  // Stroll has to come first, as it does the walking. The dice fall only on the turn of an
  // arrival, and one arrival in eight on average brings a line.
  if (!Stroll(world, bot, 6) || world.random.Below(8) != 0) return;
  // Bots with different ids start at different lines and go through the list in order: of the
  // eleven lines, id 14 begins with index 3, then says index 4.
  const QelChatPacket line{.Type = QelChatType::General,
                           .Nation = bot.Nation,
                           .SenderId = bot.SocketId,
                           .Sender = bot.Name,
                           .Message = kLines[(bot.SocketId + bot.State<Mind>().linesSaid++) % std::size(kLines)]};
  world.TellZone(bot.zone, QelPacket(Opcode::Chat, line));
}

// Only those of the camp, and none that a player is fighting. He rests between two fights.
void HuntToads(World& world, Hero& bot) {
  const Mind& mind = bot.State<Mind>();
  for (const auto& [id, npc] : world.ZoneOf(bot).npcs) {
    const bool free = !npc.foe || npc.foe == bot.SocketId;
    if (npc.kind->id != kToad || npc.Dead() || !npc.respawns || !free || FlatDistance(npc.at, mind.home) > 30) continue;
    // A toad that already fights him is answered at once. A new one has to wait until 20 seconds
    // after busyUntil, which is 21.5 seconds after his last blow. If it is too early, the search
    // goes on, because a later toad may be the one he is fighting.
    if (npc.foe || world.Now() >= mind.busyUntil + kRestSeconds) return Fight(world, bot, id, npc.at);
  }
  // Reached only in a turn without a fight, so he never heals between two blows.
  if (bot.Hp < bot.HpMax / 2) SetHp(world, bot, bot.HpMax);
}

void Waylay(World& world, Hero& bot) {
  const Vec3 home = bot.State<Mind>().home;
  // Only players have a connection, so he leaves other bots alone. The distance counts from his
  // home, not from himself; that way nobody can lure him off step by step.
  for (const Hero* other : world.Around(bot))
    if (other->connection && !other->hidden && CanStrike(world, bot, other->SocketId) &&
        FlatDistance(other->At(), home) < 8)
      return Fight(world, bot, other->SocketId, other->At());
  // With nobody near he runs back. Once he is home, GoTo returns before it sends anything, so
  // calling it every turn does no harm.
  GoTo(world, bot, home, kRunSpeed);
}

void SitNowAndThen(World& world, Hero& bot) {
  double& busyUntil = bot.State<Mind>().busyUntil;
  if (world.Now() < busyUntil) return;
  busyUntil = world.Now() + 20;
  bot.sits = !bot.sits;
  const uint32_t stance = bot.sits ? Hero::Sits : Hero::Stands;
  world.TellOthers(bot, QelPacket(Opcode::StateChange, bot.SocketId, Hero::kStanceChange, stance));
}

// Replaces the whole Mind and takes the present place as home, so the bot must have been put there
// before. An id of 37 may act from the seventh tick of the world's time on.
void GiveHabit(Hero& bot, void (*habit)(World&, Hero&)) {
  // Not all in the same tick.
  bot.State<Mind>() = {.habit = habit, .home = bot.At(), .actsAt = bot.SocketId % 10 * World::kTickSeconds};
}

void Start(World& world) {
  const std::map<std::string, void (*)(World&, Hero&)> habits = {
      {"Tove", WalkAndChat}, {"Rusk", HuntToads}, {"Vey", Waylay}, {"Osk", SitNowAndThen}, {"Orla", WalkAndChat}};
  for (Hero* bot : world.Heroes()) {
    // Bots with other names get no habit but still a home, which Mourn needs to revive them.
    GiveHabit(*bot, habits.contains(bot->Name) ? habits.at(bot->Name) : nullptr);
    bot->seeksParty = bot->Name == "Marn" || bot->Name == "Kesh";
  }
}

void Mourn(World& world, Hero& bot) {
  // Called in every turn while the bot is dead, but only the first call of a death may set the
  // timer.
  if (std::exchange(bot.State<Mind>().mourned, true)) return;
  // Keeps the name and not the reference, as the bot may have been removed before the time is up.
  world.After(kDeadSeconds, [&world, name = bot.Name] {
    Hero* fallen = world.FindBot(name);
    if (!fallen) return;
    // Cleared even if something else has revived the bot meanwhile; otherwise its next death would
    // set no timer.
    fallen->State<Mind>().mourned = false;
    if (fallen->Dead()) Revive(world, *fallen, fallen->State<Mind>().home);
  });
}

void Tick(World& world) {
  if (paused) return;
  for (Hero* bot : world.Heroes()) {
    if (bot->connection) continue;
    Mind& mind = bot->State<Mind>();
    if (world.Now() < mind.actsAt) continue;
    // Half a tick early, so that the due time falls between two ticks and a rounding error can't
    // delay the turn by a whole tick. With ticks of 0.1 it is due after 0.45 and acts on the
    // fifth.
    mind.actsAt = world.Now() + kTurnSeconds - World::kTickSeconds / 2;
    if (bot->Dead())
      Mourn(world, *bot);
    else if (mind.habit)
      mind.habit(world, *bot);
  }
}

// ---- The crowd

struct Look {
  uint8_t nation;
  uint8_t race;
  uint16_t classId;
  uint32_t right;
  uint32_t left;
};

// Walkers take these rows in turn, so number 7 looks like number 0 again. The class has to fit the
// nation: 1xx for nation 1, 2xx for nation 2. A hand that isn't named stays 0, which means empty.
constexpr Look kLooks[] = {
    {.nation = 1, .race = 1, .classId = 105, .right = 110010000, .left = 110020000},
    {.nation = 2, .race = 12, .classId = 207, .right = 110050000},
    {.nation = 1, .race = 2, .classId = 107, .left = 110030000},
    {.nation = 2, .race = 13, .classId = 211, .right = 110040000},
    {.nation = 1, .race = 3, .classId = 109, .right = 110040000},
    {.nation = 2, .race = 11, .classId = 205, .right = 110010101},
    {.nation = 1, .race = 4, .classId = 111, .right = 110010005},
};

std::string WalkerName(size_t n) {
  static constexpr const char* kStarts[] = {"Al", "Bri", "Cor", "Da", "Ed", "Fen", "Gar", "Hal", "Io", "Kel", "Lun"};
  static constexpr const char* kEnds[] = {"dric", "na", "wen", "mund", "ric", "la", "vin", "ra", "to"};
  // 11 starts and 9 ends have no common factor, so stepping through both at once gives all 99
  // pairs before one repeats. Number 0 is Aldric, 11 is Alwen and 99 is Aldric2. With lengths that
  // share a factor, names would repeat within a round, and Mourn finds its bot by name.
  const size_t round = n / (std::size(kStarts) * std::size(kEnds));
  return fmt::format("{}{}{}", kStarts[n % std::size(kStarts)], kEnds[n % std::size(kEnds)],
                     round ? std::to_string(round + 1) : "");
}

void Dress(Hero& walker, size_t n, Random& random) {
  const Look& look = kLooks[n % std::size(kLooks)];
  std::tie(walker.Nation, walker.Race, walker.ClassId) = std::tie(look.nation, look.race, look.classId);
  walker.Face = uint8_t(random.Below(3));
  walker.Hair = uint8_t(n % 6 == 0 ? 9 : random.Below(3));  // style 9 leaves the helmet to be seen
  walker.HairR = uint8_t(random.Between(40, 230));
  // Green is a part of red and blue a part of green, so the hair is always some shade of brown.
  walker.HairG = uint8_t(walker.HairR * random.Range(0.5f, 0.85f));
  walker.HairB = uint8_t(walker.HairG * random.Range(0.5f, 0.9f));
  if (look.right) walker.Equipped[HandRight] = NewItem(look.right);
  if (look.left) walker.Equipped[HandLeft] = NewItem(look.left);
  // Every second walker wears armour. The ids rise by 10000 from slot to slot, from 120010000 for
  // Upper to 120050000 for Shoes, so the order of the slots matters.
  if (n % 2 == 0)
    for (uint32_t item = 120010000; const auto slot : {Upper, QelInventoryLayout::Lower, Head, Gloves, Shoes})
      walker.Equipped[slot] = NewItem(std::exchange(item, item + 10000));
  if (n % 9 == 4) walker.Cospre[0] = NewItem(130010000);
  if (n % 5 == 1) walker.CapeId = 105;
}

void Decorate(Hero& walker, size_t n) {
  walker.PersonalSymbol = int16_t(n % 3 == 0 ? n + 1 : 0);
  walker.IsChicken = n % 13 == 7;
  if (n % 4 != 0) return;
  walker.TovriksId = walker.Nation;
  walker.TovriksName = walker.Nation == 1 ? "Harbour Watch" : "Grey Gulls";
  // Only the very first walker gets duty 1 and a rank; numbers 4, 8, 12 and so on get duty 5.
  walker.TovrikDuty = n == 0 ? 1 : 5;
  walker.Rank = n == 0;
}

// In a spiral, which fills a circle evenly. Clients learn of them all by one region list.
void Crowd(World& world, Hero& hero, Words words) {
  constexpr float kGoldenAngle = 2.39996f;
  for (int i = 0, count = Number(words[1]); i < count; ++i) {
    // Asked anew for each walker, so a second call continues the names and the spiral instead of
    // starting over on the same places.
    const size_t n = world.CrowdSize();
    Hero walker;
    walker.Name = WalkerName(n);
    walker.zone = hero.zone;
    walker.Authority = QelAuthorityType::User;
    walker.yaw = std::fmod(n * kGoldenAngle, glm::radians(360.0f));
    // The distance grows with the root of the number, which gives each walker about the same area:
    // number 0 stands 2 away, number 100 stands 15 away.
    walker.PutAt(hero.At() + Vec3(std::sin(walker.yaw), 0, std::cos(walker.yaw)) * (2 + 1.3f * std::sqrt(float(n))));
    Dress(walker, n, world.random);
    Decorate(walker, n);
    walker.TakeLevel(uint8_t(world.random.Between(20, 80)));
    // The walker has been moved from, so the habit goes to the hero that the world now holds. Its
    // place was set above and becomes its home.
    GiveHabit(world.AddToCrowd(std::move(walker)), Mill);
  }
  world.ListPlayers(hero.zone);
}

void Disperse(World& world, Hero&, Words) {
  world.RemoveCrowd();
  // Walkers may have been added in several zones, so each zone gets a new list.
  for (const Zone& zone : world.Zones()) world.ListPlayers(zone.id);
}

// Only Tick looks at this, so a revival that Mourn has already set still happens.
void Pause(Server&, Words words) { paused = Number(words[1]) != 0; }

void Wear(World& world, Hero& hero, Words words) {
  const auto slot = Number<uint8_t>(words[1]);
  // Has to come before the slot is used as an index.
  if (slot >= SlotMax) throw Wrong(words[1]);
  const auto itemId = Number<uint32_t>(words[2]);
  const QelItemData& item = hero.Equipped[slot] = itemId ? NewItem(itemId) : QelItemData();
  world.TellOthers(hero, QelPacket(Opcode::UserLookChange, hero.SocketId, slot, item.ItemId, item.Durability));
}

const FeatureRegistration kBots({
    .commands =
        {
            {"crowd", "COUNT", "more walkers around it", Crowd},
            {"disperse", "", "the crowd is gone", Disperse},
            {"idle", "0|1", "bots and walkers do nothing by themselves", Pause},
            {"wear", "SLOT ITEM", "the others see it put this on; 0 takes it off", Wear},
        },
    .start = Start,
    .tick = Tick,
});

}  // namespace
