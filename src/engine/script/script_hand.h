// ScriptHand: a script's hand outside the program. It writes commands for xdotool, so the mouse and the keys of the
// whole desktop do what the script asks for, and that comes back in through the window as a player's input does.
//
//   ScriptHand hand("/tmp/xdotool");      // a pipe that `xdotool -` reads
//   hand.Do(event);
//   while (!hand.HasCome()) script.Frame();
#pragma once
#include <fstream>

#include "engine/platform/input.h"

namespace engine {

class ScriptHand {
 public:
  explicit ScriptHand(const std::string& file);
  void Do(const InputEvent&);
  bool HasCome();  // whether the client has it; asked once a frame

 private:
  std::ofstream _commands;
  InputEvent _done{};
  std::string _typed;
};

}  // namespace engine
