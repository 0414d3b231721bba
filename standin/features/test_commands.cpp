// Commands for tests: faults of the connection, canned answers, what was requested, and the time.
//
// Opcodes are hexadecimal. BYTES are words of hexadecimal digits, quoted texts (which travel with their length) and
// numbers with their type: 01ff "Brann" u16:300 i32:-1 f32:1.5. In a pattern ".." is any byte and a last "*" any rest.
#include "standin/server/feature.h"

namespace {

// Gives tests their commands: they set traps and faults, compare the recorded requests, and
// control time. Arguments become hexadecimal text first, which is then either matched digit by
// digit or turned into bytes. Most commands only change the state of the Server, such as its
// traps, faults and requests. A bad argument or a failed expectation is reported by throwing. The
// first word of a command is its own name, so arguments begin at index 1.
uint8_t Byte(const std::string& text) {
  const auto value = ParseHex(text);
  if (!value || *value > 0xFF) throw Wrong(text);
  return static_cast<uint8_t>(*value);
}

std::string AsHex(const Word& word) {
  const size_t colon = word.find(':');
  // A bare word is taken as digits without a check, since it may be a pattern with ".." or "*".
  // The lower case matters because Matches compares characters.
  if (!word.quoted && colon == word.npos) return Lower(word);
  const std::string type = word.substr(0, colon);
  // For a quoted text without a colon, npos + 1 wraps to 0, so this does not throw. Neither part
  // is used for quoted texts.
  const std::string value = word.substr(colon + 1);
  QelByteBuffer bytes;
  if (word.quoted) {
    bytes.PutText(word);
  } else if (type == "u8") {
    bytes.Put(Number<uint8_t>(value));
  } else if (type == "u16") {
    bytes.Put(Number<uint16_t>(value));
  } else if (type == "i16") {
    bytes.Put(Number<int16_t>(value));
  } else if (type == "u32") {
    bytes.Put(Number<uint32_t>(value));
  } else if (type == "i32") {
    // The cast keeps the bits: -1 goes out as ffffffff.
    bytes.Put(static_cast<uint32_t>(Number<int32_t>(value)));
  } else if (type == "f32") {
    bytes.Put(Number<float>(value));
  } else {
    throw Wrong(word);
  }
  return HexOf(bytes.Bytes());
}

// Words are joined without a gap, so "01 ff" and "01ff" mean the same.
std::string Pattern(Words words) {
  std::string hex;
  for (const Word& word : words) hex += AsHex(word);
  return hex;
}

std::vector<uint8_t> Bytes(Words words) {
  const auto bytes = FromHex(Pattern(words));
  if (!bytes) throw Wrong(Pattern(words));
  return {bytes->begin(), bytes->end()};
}

// A dot stands for one digit, hence two for a byte. Without a final "*" the lengths must agree
// too.
bool Matches(std::string_view hex, std::string_view pattern) {
  if (pattern.ends_with('*')) {
    pattern.remove_suffix(1);
    // Cuts the request to the length of the pattern: for "01*", 01ff02 becomes 01 and matches. A
    // request shorter than the pattern stays short and fails. A lone "*" compares nothing with
    // nothing and so matches everything.
    hex = hex.substr(0, pattern.size());
  }
  return std::ranges::equal(hex, pattern, [](char digit, char wanted) { return wanted == '.' || digit == wanted; });
}

// Throws instead of returning null, so the commands can use the result at once.
Connection& Client(Server& server) {
  if (auto* client = server.Newest()) return *client;
  throw std::runtime_error("nobody is connected");
}

// ---- Faults

template <Trap::Kind kind>
void SetTrap(Server& server, Words words) {
  // What the body means depends on the kind: for Reply it is the body of the answer, for the
  // others the beginning of the request to wait for.
  server.traps.push_back({.kind = kind, .opcode = Byte(words[1]), .body = Bytes(words.subspan(2))});
}

// A Reply trap whose body is a single byte, read as decimal, unlike the opcode.
void Refuse(Server& server, Words words) {
  server.traps.push_back({.kind = Trap::Reply, .opcode = Byte(words[1]), .body = {Number<uint8_t>(words[2])}});
}

template <auto field>
void SetFault(Server& server, Words words) {
  // Without a number the fault is simply switched on, which is how bad-footer is used.
  server.faults.*field = words.size() > 1 ? Number(words[1]) : 1;
}

// The member belongs to the class, so this holds for all connections and not just the newest.
void MoveAway(Server&, Words words) { Connection::distanceMs = Number(words[1]); }
void NoRestore(Server& server, Words) { server.restores = false; }
void Drop(Server& server, Words) { Client(server).Close(); }

void Raw(Server& server, Words words) {
  const auto bytes = Bytes(words.subspan(1));
  // At least the opcode is needed to make a message.
  if (bytes.empty()) throw Wrong(words[1]);
  // The faults are passed along, so a raw message suffers from them like an answer.
  Client(server).Send(QelPacket::FromPayload(bytes), server.faults);
}

// The list of unrouted requests is kept, so Quit still reports them.
void Clear(Server& server, Words) {
  server.traps.clear();
  server.faults = {};
  server.requests = {};
  server.restores = true;
}

// ---- What was requested

std::runtime_error ItWas(const std::deque<std::string>& requests) {
  constexpr ptrdiff_t kMostTold = 8;
  // Walks back from the newest request, over at most eight of them.
  const auto end = requests.rbegin() + std::min(std::ssize(requests), kMostTold);
  return std::runtime_error(fmt::format("it was {}", fmt::join(requests.rbegin(), end, ", before that ")));
}

void Expect(Server& server, Words words) {
  auto& requests = server.requests[Byte(words[1])];
  const std::string pattern = Pattern(words.subspan(2));
  const auto found = std::ranges::find_if(requests, [&](const std::string& hex) { return Matches(hex, pattern); });
  if (found == requests.end()) throw ItWas(requests);
  // Everything up to the match goes as well, which forces an order: after A, B, C, expecting B
  // leaves only C, and expecting A then fails.
  requests.erase(requests.begin(), found + 1);
}

// Removes nothing, so it can be repeated. It sees only what Expect has left.
void ExpectNone(Server& server, Words words) {
  const auto& requests = server.requests[Byte(words[1])];
  // Without a pattern, one request with this opcode is enough to fail.
  const std::string pattern = words.size() > 2 ? Pattern(words.subspan(2)) : "*";
  if (std::ranges::any_of(requests, [&](const std::string& hex) { return Matches(hex, pattern); }))
    throw ItWas(requests);
}

std::string TrapsLeft(Server& server, Words) { return std::to_string(server.traps.size()); }
std::string Unrouted(Server& server, Words) { return fmt::format("{}", fmt::join(server.unrouted, ", ")); }

// ---- Time

double Seconds(const std::string& text) {
  constexpr double kMost = 24 * 3600;
  const auto seconds = Number<double>(text);
  // Written as a negation so that NaN is refused too, as its comparisons are all false.
  if (!(seconds >= 0 && seconds <= kMost)) throw Wrong(text);
  return seconds;
}

void Freeze(Server& server, Words) { server.frozen = true; }
void Thaw(Server& server, Words) { server.frozen = false; }
void Run(Server& server, Words words) { server.world.Advance(Seconds(words[1])); }
void Step(Server& server, Words words) { server.StepClock(Seconds(words[1])); }

// ---- The rest

std::string As(Server& server, Words words) {
  Hero* named = server.FindHero(words[1]);
  // FindHero may also find a character that is not playing. It counts only with a connection or as
  // a bot.
  if (!named || (!named->connection && !server.world.FindBot(words[1])))
    throw std::runtime_error(words[1] + " is not in the game");
  // The rest starts with the name of the inner command, so its arguments have their usual indexes.
  return server.Execute(words.subspan(2), named);
}

void EmptyBags(Server& server, Words) {
  for (Account& account : server.accounts)
    for (Hero& hero : account.heroes) {
      // Players in the game are passed over, as nothing is sent here that would tell their
      // clients.
      if (hero.connection) continue;
      hero.Inventory = {};
      // Taken after the bag is emptied, so that the stored weight agrees with it. Warehouses and
      // vaults are left alone.
      hero.Weight = hero.Load();
    }
}

// The chat cuts long lines.
std::string Help(Server&, Words words) {
  constexpr size_t kOnAPage = 8;
  std::vector<const Command*> all;
  for (const Feature& feature : Features())
    for (const Command& command : feature.commands) all.push_back(&command);
  // Rounds up: 27 commands make (27 + 7) / 8 = 4 pages.
  const size_t pages = (all.size() + kOnAPage - 1) / kOnAPage;
  const size_t page = words.size() > 1 ? Number<size_t>(words[1]) : 1;
  // The commands below are in the list themselves, so page 1 exists and words[1] is read only if
  // it was given.
  if (page < 1 || page > pages) throw Wrong(words[1]);
  std::string text = fmt::format("Page {} of {}", page, pages);
  // Page 2 shows entries 8 to 15; the last page may be shorter.
  for (size_t i = (page - 1) * kOnAPage; i < std::min(page * kOnAPage, all.size()); ++i)
    text += fmt::format("; .{} {}: {}", all[i]->name, all[i]->arguments, all[i]->help);
  return text;
}

// The exit code lets whatever started the servers notice a request without a route.
void Quit(Server& server, Words) { std::exit(server.unrouted.empty() ? EXIT_SUCCESS : EXIT_FAILURE); }

// Has no routes: these are reached only as commands. One template serves all trap kinds and
// another the faults, so a new one needs little more than a line here.
const FeatureRegistration kTestCommands({
    .commands =
        {
            {"silent", "OP [BEGIN]", "the next such request gets no answer", SetTrap<Trap::Silent>},
            {"drop-on", "OP [BEGIN]", "the connection ends before the request is read", SetTrap<Trap::DropOn>},
            {"drop-before", "OP [BEGIN]", "it ends before the answer to what has been done", SetTrap<Trap::DropBefore>},
            {"drop-after", "OP [BEGIN]", "the connection ends behind the answer", SetTrap<Trap::DropAfter>},
            {"short", "OP [BEGIN]", "half of the answer is missing", SetTrap<Trap::Short>},
            {"dup", "OP [BEGIN]", "the answer comes twice", SetTrap<Trap::Twice>},
            {"reply", "OP [BYTES]", "the answer has the same opcode and this body", SetTrap<Trap::Reply>},
            {"refuse", "OP CODE", "the answer is this decimal code alone", Refuse},
            {"delay", "MS", "all answers come later", SetFault<&ConnectionFaults::delayMs>},
            {"distance", "MS", "no answer comes sooner from now on", MoveAway},
            {"split", "SIZE", "answers come in pieces", SetFault<&ConnectionFaults::split>},
            {"garbage", "SIZE", "nonsense before the next answer", SetFault<&ConnectionFaults::garbage>},
            {"bad-footer", "", "the next answer ends wrongly", SetFault<&ConnectionFaults::badFooter>},
            {"no-restore", "", "who lost the connection is not let back in", NoRestore},
            {"clear", "", "all is well again, and nothing was requested", Clear},
            {"drop", "", "ends the newest connection", Drop},
            {"raw", "BYTES", "sends this message, opcode first", Raw},

            {"expect", "OP [PATTERN]", "such a request came after the last expected one of its opcode", Expect},
            {"expect-no", "OP [PATTERN]", "none came", ExpectNone},
            {"traps", "", "how many have not sprung yet", TrapsLeft},
            {"unknown", "", "requests that have no route", Unrouted},

            {"freeze", "", "the world's time stands still", Freeze},
            {"thaw", "", "it goes on", Thaw},
            {"run", "SECONDS", "so much of the world's time passes at once", Run},
            {"step", "SECONDS", "the servers' clock moves by this, and from now on only when it is told", Step},

            {"as", "NAME COMMAND", "a command for this bot or player, and not for the newest player", As},
            {"empty-bags", "", "of all characters that aren't in the game", EmptyBags},
            {"help", "[PAGE]", "this", Help},
            {"quit", "", "ends the servers: as a failure when a request had no route", Quit},
        },
});

}  // namespace
