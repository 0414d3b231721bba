// What a player learns on coming: the notices and flash bonuses at the top right of the screen, and the week's events.
#include "net/wire/opcodes.h"
#include "standin/server/feature.h"

namespace {

// Sends notices, bonus signs and the week's events to one hero at a time. The week is one list for
// the whole server; each hero gets it on entering, and the greeting on arriving. Commands add to
// the list or send a notice or a bonus sign.
constexpr uint8_t kTopRight = 2, kFlash = 9;

void Post(World& world, Hero& hero, const std::string& title, const std::string& message) {
  world.Tell(hero, QelPacket(Opcode::Notice, kTopRight, uint8_t{1}, title, message));
}

void Greet(World& world, Hero& hero) {
  Post(world, hero, "Open world", "Welcome to Amber Haven.|Type .help in the chat for its commands.");
}

void Notice(World& world, Hero& hero, Words words) { Post(world, hero, words[1], words[2]); }

void Flash(World& world, Hero& hero, Words words) {
  // Sent with each sign, whatever its type; the command has no word for it.
  constexpr uint32_t kMinutes = 30;
  world.Tell(hero, QelPacket(Opcode::Notice, kFlash, Number<uint8_t>(words[1]), Number<uint32_t>(words[2]), kMinutes));
}

// ---- The week

enum Day : uint8_t { Daily, Sunday, Monday, Tuesday, Wednesday, Thursday, Friday, Saturday };

// A row of the list as it goes over the wire. Fields sets the order of the values there, so a
// change to it changes the message.
struct Entry {
  uint8_t type = 0;
  uint8_t day = Daily;
  uint8_t hour = 0, minute = 0;
  std::string name, description;  // without a name the client has its own
  void Fields(QelRecordIo& io) { io(type, day, hour, minute, name, description); }
};

// Each is begun by a command, which its text names.
std::vector<Entry> week = {
    {5, Daily, 19, 0, "",
     "Whoever is in its queue is taken to Border Watch for two minutes, and gets 5,000 coins. "
     "It begins when somebody says .event border"},
    {17, Daily, 8, 0, "Marsh Cull", "A race for toads and boars. It begins when somebody says .event race"},
    {1, Sunday, 20, 0, "",
     "Whoever is in the game when it begins gets 5,000 coins at its end. It begins when somebody says .event war"},
    {19, Monday, 21, 0, "Mad Class",
     "Fight as a class that is not your own. It begins when somebody says .event class"},
    {1, Wednesday, 20, 30, "",
     "Whoever is in the game when it begins gets 5,000 coins at its end. It begins when somebody says .event war"},
    {19, Friday, 21, 0, "Mad Class",
     "Fight as a class that is not your own. It begins when somebody says .event class"},
};

// Sends the whole list each time, not only what is new.
void TellWeek(World& world, Hero& hero) {
  constexpr uint8_t kSchedule = 59;
  world.Tell(hero, QelPacket(Opcode::Event, kSchedule, ListOf<uint8_t>(week)));
}

void AddEvent(World& world, Hero& hero, Words words) {
  // Type and day keep their defaults, 0 and Daily, and the description stays empty. The entry
  // joins the shared week, but only this hero is told now; others get it when they next enter.
  week.push_back({.hour = Number<uint8_t>(words[2]), .minute = Number<uint8_t>(words[3]), .name = words[1]});
  TellWeek(world, hero);
}

const FeatureRegistration kNotices({
    .commands =
        {
            {"top-notice", "TITLE MESSAGE", "a standing notice at the top right", Notice},
            {"flash", "TYPE BONUS", "shows the sign of a bonus for drops (1), experience (2) or war (3); 0 hides all",
             Flash},
            {"schedule", "NAME HOUR MINUTE", "adds an event of every day", AddEvent},
        },
    .entered = TellWeek,
    .arrived = Greet,
});

}  // namespace
