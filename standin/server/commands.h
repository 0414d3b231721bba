// What tests and people can tell the servers, one command a line, at the control port or in the chat behind a ".":
//
//   give 110010007 1
//   as Tove say "Fresh fish!\nToday only."
//
// A command that can't be done throws.
#pragma once
#include "engine/base/text.h"
#include "kit/engine.h"

class Server;
class World;
struct Hero;

struct Word : std::string {
  bool quoted = false;
};
using Words = std::span<const Word>;  // the first is the command
std::vector<Word> SplitWords(std::string_view line);

struct CommandHandler {
  CommandHandler(std::string (*question)(Server&, Words)) : run(question) {}
  // These two answer "ok". The character is Server::Subject.
  CommandHandler(void (*change)(Server&, Words));
  CommandHandler(void (*change)(World&, Hero&, Words));

  std::function<std::string(Server&, Words)> run;
};

struct Command {
  std::string_view name;
  std::string_view arguments;  // "ITEM [COUNT]": those without brackets must be there
  std::string_view help;
  CommandHandler handler;
};

inline std::runtime_error Wrong(const std::string& text) { return std::runtime_error("what is " + text + "?"); }

template <class T = uint16_t>
T Number(const std::string& text) {
  const auto value = Parse<T>(text);
  if (!value) throw Wrong(text);
  return *value;
}
