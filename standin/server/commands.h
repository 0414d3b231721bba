// What tests and people can tell the servers, one command a line. One that can't be done throws.
#pragma once
#include "engine/base/text.h"
#include "standin/server/server.h"

using Words = std::span<const std::string>;  // the first is the command

struct Command {
  std::string_view name, arguments, what;
  std::string (*run)(Server&, Words);
};
std::span<const Command> WorldCommands();

inline std::runtime_error Wrong(const std::string& text) { return std::runtime_error("what is " + text + "?"); }

template <class T = uint16_t>
T Number(const std::string& text) {
  const auto value = Parse<T>(text);
  if (!value) throw Wrong(text);
  return *value;
}
