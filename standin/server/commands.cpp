// The table of features, and how a line becomes a command of one of them.
#include "standin/server/feature.h"

namespace {

std::vector<Feature>& Registered() {
  static std::vector<Feature> features;
  return features;
}

// From behind the opening quotation mark up to the closing one.
Word TakeQuoted(std::string_view& line) {
  Word word;
  word.quoted = true;
  for (size_t i = 1; i < line.size(); ++i) {
    if (line[i] == '"') {
      line.remove_prefix(i + 1);
      return word;
    }
    const bool escaped = line[i] == '\\' && ++i < line.size();
    if (i < line.size()) word += escaped && line[i] == 'n' ? '\n' : line[i];
  }
  throw std::runtime_error("a quotation mark is missing");
}

Word TakePlain(std::string_view& line) {
  const std::string_view text = line.substr(0, line.find_first_of(" \t\r"));
  line.remove_prefix(text.size());
  return {std::string(text)};
}

const Command* FindCommand(std::string_view name) {
  for (const Feature& feature : Features())
    for (const Command& command : feature.commands)
      if (command.name == name) return &command;
  return nullptr;
}

size_t RequiredArguments(const Command& command) {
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

CommandHandler::CommandHandler(void (*change)(World&, Hero&, Words))
    : run([change](Server& server, Words words) {
        change(server.world, server.Subject(), words);
        return "ok";
      }) {}

std::vector<Word> SplitWords(std::string_view line) {
  std::vector<Word> words;
  for (;;) {
    line.remove_prefix(std::min(line.find_first_not_of(" \t\r"), line.size()));
    if (line.empty()) return words;
    words.push_back(line.front() == '"' ? TakeQuoted(line) : TakePlain(line));
  }
}

std::string Server::Execute(std::string_view line, Hero* subject) try {
  return Execute(SplitWords(line), subject);
} catch (const std::exception& error) {
  return std::string("error: ") + error.what();
}

std::string Server::Execute(Words words, Hero* subject) {
  const Command* command = words.empty() ? nullptr : FindCommand(words[0]);
  if (!command) throw std::runtime_error("no such command; try help");
  if (words.size() <= RequiredArguments(*command))
    throw std::runtime_error(fmt::format("{} {}", command->name, command->arguments));
  _subject = subject;
  return command->handler.run(*this, words);
}
