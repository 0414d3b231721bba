// Talk on all channels, whispers and announcements. A line that begins with "." is a command, and its answer comes back
// as a line.
#include "net/records/chat_packet.h"
#include "net/wire/opcodes.h"
#include "standin/server/feature.h"
#include "standin/world/fellows.h"

namespace {

// Carries talk between heroes and lets a bot answer a whisper. OnChat sends a line one of three
// ways: to the server as a command, to the chosen partner, or through Say to whoever Hears lets
// listen. The partner sits in the Talk state of the hero, set by OnChooseTarget or a command, and
// is looked up by name at each whisper. Tick feeds heroes that have a connection with made-up
// lines, at the rate kept in the same state.
constexpr double kBotAnswerSeconds = 1;

struct Talk {
  std::string partner;  // of its whispers
  float chatter = 0;    // lines a second that it hears
  float chatterDue = 0;
  int chatterHeard = 0;
};

QelPacket Line(const Hero& speaker, uint8_t type, const std::string& text) {
  const QelChatPacket line{
      .Type = type,
      .Nation = speaker.Nation,
      .SenderId = speaker.SocketId,
      .Sender = speaker.Name,
      .Message = text,
  };
  return QelPacket(Opcode::Chat, line);
}

bool Hears(Hero& listener, Hero& speaker, uint8_t type) {
  if (&listener == &speaker) return true;
  switch (type) {
    case QelChatType::Party:
    case QelChatType::Force: {
      // Two heroes without a party both hold an empty pointer and would compare equal, so the
      // first test is needed.
      const auto& party = speaker.State<PartySeat>().members;
      return party && party == listener.State<PartySeat>().members;
    }
    case QelChatType::Tovriks:
    case QelChatType::Alliance: return speaker.TovriksId > 0 && listener.TovriksId == speaker.TovriksId;
  }
  return listener.zone == speaker.zone;
}

void Say(World& world, Hero& speaker, uint8_t type, const std::string& text) {
  const QelPacket line = Line(speaker, type, text);
  for (Hero* listener : world.Heroes())
    if (Hears(*listener, speaker, type)) world.Tell(*listener, line);
}

// Takes names, not pointers, because time has passed since the whisper and either of them may have
// left. Then nothing is sent.
void AnswerAsBot(World& world, const std::string& bot, const std::string& player, const std::string& heard) {
  const Hero* from = FindOnline(world, bot);
  const Hero* to = FindOnline(world, player);
  const char* answer = heard.ends_with('?') ? "Ask Captain Ysolt, she knows." : "Good to hear from you.";
  if (from && to) world.Tell(*to, Line(*from, QelChatType::Private, answer));
}

void Whisper(World& world, Hero& speaker, const std::string& text) {
  const Hero* partner = FindOnline(world, speaker.State<Talk>().partner);
  if (!partner) return;
  world.Tell(speaker, Line(speaker, QelChatType::Private, text));
  world.Tell(*partner, Line(speaker, QelChatType::Private, text));
  if (partner->connection) return;
  world.After(kBotAnswerSeconds,
              [&world, bot = partner->Name, player = speaker.Name, text] { AnswerAsBot(world, bot, player, text); });
}

void OnChat(Server& server, Connection& client, QelByteBuffer& in) {
  const auto type = in.Get<uint8_t>();
  const auto text = in.Get<std::string>();
  Hero* hero = Played(client);
  if (!hero) return;
  // Tested before the channel, so a command works in a whisper too and is not passed on as talk.
  // ".say hello" runs "say hello", and the answer goes to this client alone.
  if (text.starts_with('.')) {
    const QelChatPacket answer{.Type = QelChatType::General,
                               .SenderId = -1,
                               .Sender = "Server",
                               .Message = server.Execute(text.substr(1), hero)};
    server.Send(client, Opcode::Chat, answer);
  } else if (type == QelChatType::Private) {
    Whisper(server.world, *hero, text);
  } else {
    Say(server.world, *hero, type, text);
  }
}

void OnChooseTarget(World& world, Hero& hero, QelByteBuffer& in) {
  const Hero* partner = FindOnline(world, in.Get<std::string>());
  const bool found = partner && partner != &hero;
  // A name that is not found, or the hero's own, clears the earlier partner instead of leaving it
  // in place.
  const std::string& name = hero.State<Talk>().partner = found ? partner->Name : "";
  world.Tell(hero, QelPacket(Opcode::ChatSelectTarget, QelChatTargetOpcode::Whisper, found, name));
}

// ---- Commands

void SayAloud(World& world, Hero& hero, Words words) {
  Say(world, hero, words.size() > 2 ? Number<uint8_t>(words[2]) : uint8_t{QelChatType::General}, words[1]);
}

void WhisperTo(World& world, Hero& hero, Words words) {
  if (!FindOnline(world, words[1])) throw Wrong(words[1]);
  // Set after the name was found, so a wrong one leaves the old partner alone. The new partner
  // stays for later whispers.
  hero.State<Talk>().partner = words[1];
  Whisper(world, hero, words[2]);
}

void Announce(World& world, Hero& hero, Words words) {
  const uint8_t type = words.size() > 2 ? Number<uint8_t>(words[2]) : uint8_t{QelChatType::WarSystem};
  world.TellZone(hero.zone, QelPacket(Opcode::Chat, QelChatPacket{.Type = type, .SenderId = -1, .Message = words[1]}));
}

void Chatter(World&, Hero& hero, Words words) { hero.State<Talk>().chatter = Number(words[1]); }

void Tick(World& world) {
  for (Hero* hero : world.Heroes()) {
    if (!hero->connection) continue;
    Talk& talk = hero->State<Talk>();
    // Lines owed pile up, and the fraction left over waits for the next tick. At 3 lines a second
    // and a tick of, say, half a second, 1.5 are owed: one goes out, 0.5 stays, and the next tick
    // sends two.
    for (talk.chatterDue += talk.chatter * float(World::kTickSeconds); talk.chatterDue >= 1; --talk.chatterDue) {
      const int n = ++talk.chatterHeard;
      const QelChatPacket line{.Type = n % 4 ? QelChatType::General : QelChatType::InfoChat,
                               .SenderId = -1,
                               .Sender = fmt::format("Trader{}", n % 17),
                               .Message = fmt::format("Selling lot {} at the harbour, ask for the price", n)};
      world.Tell(*hero, QelPacket(Opcode::Chat, line));
    }
  }
}

const FeatureRegistration kChat({
    .routes = {{Opcode::Chat, OnChat}, {Opcode::ChatSelectTarget, QelChatTargetOpcode::Whisper, OnChooseTarget}},
    .commands =
        {
            {"say", "TEXT [TYPE]", "it says this to its zone, or on another channel", SayAloud},
            {"whisper", "NAME TEXT", "it whispers this", WhisperTo},
            {"announce", "TEXT [TYPE]", "a line of the server for its zone; the usual type runs in the banner",
             Announce},
            {"chatter", "LINES", "it hears so many a second, every fourth also in its system log", Chatter},
        },
    .tick = Tick,
});

}  // namespace
