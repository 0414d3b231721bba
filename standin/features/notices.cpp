// What a player learns on coming: the notices and flash bonuses at the top right of the screen, and the week's events.
#include "net/wire/opcodes.h"
#include "standin/server/feature.h"

namespace {

constexpr uint8_t kTopRight = 2, kFlash = 9;

void Post(World& world, Hero& hero, const std::string& title, const std::string& message) {
  world.Tell(hero, QelPacket(Opcode::Notice, kTopRight, uint8_t{1}, title, message));
}

void Greet(World& world, Hero& hero) {
  Post(world, hero, "Open world", "Welcome to Amber Haven.|Type .help in the chat for its commands.");
}

void Notice(World& world, Hero& hero, Words words) { Post(world, hero, words[1], words[2]); }

void Flash(World& world, Hero& hero, Words words) {
  constexpr uint32_t kMinutes = 30;
  world.Tell(hero, QelPacket(Opcode::Notice, kFlash, Number<uint8_t>(words[1]), Number<uint32_t>(words[2]), kMinutes));
}

// ---- The week

enum Day : uint8_t { Daily, Sunday, Monday, Tuesday, Wednesday, Thursday, Friday, Saturday };

struct Entry {
  uint8_t type = 0;
  uint8_t day = Daily;
  uint8_t hour = 0, minute = 0;
  std::string name, description;  // without a name the client has its own
  void Fields(QelRecordIo& io) { io(type, day, hour, minute, name, description); }
};

std::vector<Entry> week = {
    {5, Daily, 19, 0, "", "Eight against eight at Border Watch. Hold the monument, and the watch is yours."},
    {6, Daily, 13, 30, "", "Everybody for themselves in the Dusk Vault, with borrowed arms."},
    {17, Daily, 8, 0, "Morning Tide", "Twice the experience in the Amber Fields, for one hour."},
    {4, Sunday, 20, 0, "", "The clans fight for the Iron Court and a week of its taxes."},
    {9, Monday, 21, 0, "", "Five lives each, in the Old Ring."},
    {2, Tuesday, 18, 30, "", "Thirty waves of monsters. Bring potions."},
    {7, Wednesday, 20, 30, "", "Three rooms, three bridges and a golem at the end."},
    {19, Thursday, 21, 0, "", "Fight for an hour as a class that is not your own."},
    {1, Friday, 20, 0, "", "The gates of the Border Pass open, and both nations march."},
    {8, Saturday, 16, 0, "", "Something has woken in the cellars."},
    {14, Saturday, 21, 30, "", "Take the stronghold before its walls are mended."},
};

void TellWeek(World& world, Hero& hero) {
  constexpr uint8_t kSchedule = 59;
  world.Tell(hero, QelPacket(Opcode::Event, kSchedule, ListOf<uint8_t>(week)));
}

void AddEvent(World& world, Hero& hero, Words words) {
  week.push_back({.hour = Number<uint8_t>(words[2]), .minute = Number<uint8_t>(words[3]), .name = words[1]});
  TellWeek(world, hero);
}

const FeatureRegistration kNotices({
    .commands =
        {
            {"top-notice", "TITLE MESSAGE", "a standing notice at the top right", Notice},
            {"flash", "TYPE BONUS", "a bonus for drops (1), experience (2) or war (3); 0 ends all", Flash},
            {"schedule", "NAME HOUR MINUTE", "adds an event of every day", AddEvent},
        },
    .entered = TellWeek,
    .arrived = Greet,
});

}  // namespace
