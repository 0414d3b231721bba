// Commands about the lines and the accounts. Opcodes are hexadecimal.
#include "standin/server/commands.h"

namespace {

std::vector<Command> All();

uint8_t Byte(const std::string& text) {
  const auto value = ParseHex(text);
  if (!value || *value > 0xFF) throw Wrong(text);
  return static_cast<uint8_t>(*value);
}

Connection& Client(Server& server) {
  if (auto* client = server.Newest()) return *client;
  throw std::runtime_error("nobody is connected");
}

std::string Trap(Server& server, Words words) {
  server.traps.push_back(
      {words[0], Byte(words[1]), words.size() > 2 ? static_cast<uint8_t>(Number(words[2])) : uint8_t{0}});
  return "ok";
}

std::string Raw(Server& server, Words words) {
  const auto bytes = FromHex(words[1]);
  if (!bytes || bytes->empty()) throw Wrong(words[1]);
  Client(server).Send(QelPacket::FromPayload({reinterpret_cast<const uint8_t*>(bytes->data()), bytes->size()}),
                      server.lines);
  return "ok";
}

std::string Logout(Server& server, Words words) {
  server.Send(Client(server), Opcode::Logout, uint8_t{1}, words[1] != "0");
  return "ok";
}

std::string Expect(Server& server, Words words) {
  const std::string& asked = server.asked[Byte(words[1])];
  return asked == Lower(words[2]) ? "ok" : "error: it was " + asked;
}

std::string NewAccount(Server& server, Words words) {
  if (server.FindAccount(words[1])) throw std::runtime_error("there is one");
  server.accounts.emplace_back().name = words[1];
  return "ok";
}

std::string State(Server& server, Words words) {
  Account* account = server.FindAccount(words[1]);
  if (!account) throw Wrong(words[1]);
  std::vector<std::string> names;
  for (size_t place = 0; place < Account::kPlaces; ++place) names.push_back(account->At(place).Name);
  return fmt::format("nation={} characters={}", account->nation, fmt::join(names, ","));
}

std::string Clear(Server& server, Words) {
  server.traps.clear();
  server.lines = {};
  server.asked = {};
  server.restores = true;
  return "ok";
}

std::string Quit(Server& server, Words) { std::exit(server.unknown.empty() ? EXIT_SUCCESS : EXIT_FAILURE); }

std::string Help(Server&, Words) {
  std::string text;
  for (const Command& c : All()) text += fmt::format("{} {}: {}; ", c.name, c.arguments, c.what);
  return text;
}

template <auto field>
std::string Line(Server& server, Words words) {
  server.lines.*field = words.size() > 1 ? Number(words[1]) : 1;
  return "ok";
}

constexpr Command kCommands[] = {
    {"silent", "OP", "the next such request gets no answer", Trap},
    {"drop-on", "OP", "the line ends instead of an answer", Trap},
    {"drop-after", "OP", "the line ends behind the answer", Trap},
    {"short", "OP", "half of the answer is missing", Trap},
    {"dup", "OP", "the answer comes twice", Trap},
    {"refuse", "OP CODE", "the answer is this code alone", Trap},

    {"delay", "MS", "all answers come later", Line<&LineFaults::delayMs>},
    {"split", "BYTES", "answers come in pieces", Line<&LineFaults::split>},
    {"garbage", "BYTES", "nonsense before the next answer", Line<&LineFaults::garbage>},
    {"bad-footer", "", "the next answer ends wrongly", Line<&LineFaults::badFooter>},
    {"no-restore", "", "who lost the line is not let back in",
     [](Server& server, Words) {
       server.restores = false;
       return std::string("ok");
     }},
    {"clear", "", "all is well again, and nothing was asked", Clear},

    {"drop", "", "ends the newest line",
     [](Server& server, Words) {
       Client(server).Close();
       return std::string("ok");
     }},
    {"logout", "0|1", "the notice that the game ends, with a way back or without", Logout},
    {"raw", "HEX", "sends this message", Raw},

    {"expect", "OP HEX", "whether the last such request was this", Expect},
    {"traps", "", "how many have not sprung yet",
     [](Server& server, Words) { return std::to_string(server.traps.size()); }},
    {"unknown", "", "requests that have no route", [](Server& server, Words) { return server.unknown; }},
    {"account", "NAME", "makes one that has chosen nothing yet", NewAccount},
    {"state", "ACCOUNT", "what is known of it", State},
    {"help", "", "this", Help},
    {"quit", "", "ends the servers: as a failure when a request had no route", Quit},
};

std::vector<Command> All() {
  std::vector<Command> all(std::begin(kCommands), std::end(kCommands));
  std::ranges::copy(WorldCommands(), std::back_inserter(all));
  return all;
}

}  // namespace

std::string Server::Execute(const std::string& line) {
  auto words = Split(Trim(line), " ");
  const auto all = All();
  const auto command = std::ranges::find(all, words[0], &Command::name);
  if (command == all.end()) return "error: no such command; try help";
  const auto wanted = command->arguments.empty() ? 0 : 1 + std::ranges::count(command->arguments, ' ');
  if (std::ssize(words) <= wanted) return fmt::format("error: {} {}", command->name, command->arguments);
  try {
    return command->run(*this, words);
  } catch (const std::exception& error) {
    return std::string("error: ") + error.what();
  }
}
