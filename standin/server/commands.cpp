// The table of features, and how a line becomes a command of one of them.
#include "engine/script/script_word.h"
#include "standin/server/feature.h"

namespace {

// The list is made at the first call. Registrations are globals of several files, built in no
// fixed order, so a plain global list might not exist yet when the first one adds to it.
std::vector<Feature>& Registered() {
  static std::vector<Feature> features;
  return features;
}

// The first match wins, so of two commands with one name, the feature registered earlier has it.
const Command* FindCommand(std::string_view name) {
  for (const Feature& feature : Features())
    for (const Command& command : feature.commands)
      if (command.name == name) return &command;
  return nullptr;
}

size_t RequiredArguments(const Command& command) {
  // "ITEM [COUNT]" gives 1. The check for empty names keeps a command without arguments at 0.
  return std::ranges::count_if(Split(command.arguments, " "),
                               [](const std::string& name) { return !name.empty() && name[0] != '['; });
}

}  // namespace

FeatureRegistration::FeatureRegistration(Feature feature) { Registered().push_back(std::move(feature)); }

const std::vector<Feature>& Features() { return Registered(); }

CommandHandler::CommandHandler(void (*change)(Server&, Words))
    : run([change](Server& server, Words words) {
        change(server, words);
        return "ok";
      }) {}

// The subject is looked up at each run, not when the command is registered.
CommandHandler::CommandHandler(void (*change)(World&, Hero&, Words))
    : run([change](Server& server, Words words) {
        change(server.world, server.Subject(), words);
        return "ok";
      }) {}

std::vector<Word> SplitWords(std::string_view line) {
  std::vector<Word> words;
  while (auto word = TakeWord(line)) words.push_back({std::move(word->text), word->quoted});
  return words;
}

// Whatever throws, in splitting the line or in the command, becomes the answer's text.
std::string Server::Execute(std::string_view line, Hero* subject) try {
  return Execute(SplitWords(line), subject);
} catch (const std::exception& error) {
  return std::string("error: ") + error.what();
}

std::string Server::Execute(Words words, Hero* subject) {
  const Command* command = words.empty() ? nullptr : FindCommand(words[0]);
  if (!command) throw std::runtime_error("no such command; try help");
  // The command's own word counts in size(): one required argument needs two words.
  if (words.size() <= RequiredArguments(*command))
    throw std::runtime_error(fmt::format("{} {}", command->name, command->arguments));
  // Set before the run, because handlers reach their hero through Subject.
  _subject = subject;
  return command->handler.run(*this, words);
}
