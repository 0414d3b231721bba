// Scripts drive the client as a player would, one command a line. tests/scripts/README.md lists the commands.
//
// A feature adds commands, values and places of its own in a file of src/app/script/:
//
//   const ScriptCommand kWalk("walk", "X Z", [](Script& script, ScriptWords words) {
//     Player().WalkTo(words[0].Number(), words[1].Number());
//     script.Await("it is still walking", [] { return !Player().Walks(); });
//   });
//   const ScriptValue kX("player.x", [] { return Player().X(); });                          // check player.x > 350
//   const ScriptValue kHp("unit.hp", [](const std::string& name) { return Unit(name).Hp; });  // check unit.hp Toad == 0
#pragma once
#include "engine/script/frame_profile.h"
#include "engine/script/script_view.h"
#include "engine/script/script_word.h"

namespace engine {

class ControlPort;
struct InputEvent;
struct LoopOptions;
class ScriptHand;
class ScriptLog;

class Script {
 public:
  explicit Script(const LoopOptions& options);  // hears the log from now on
  ~Script();

  // Runs LoopOptions::script with the open loop. A command that fails ends it: the log tells its line and what was on
  // the screen instead, and "failed.png" shows it.
  bool Play();

  // ---- For commands. Seconds are those of the client's clock.
  void Run(std::string_view line);
  void Include(const std::string& file, ScriptWords words = {});  // beside this one; the words are its $1, $2 ...
  void Frame();
  void Do(const InputEvent&);                      // what a player's fingers do, and the frames until the client has it
  void DoInOneFrame(std::span<const InputEvent>);  // as on a slow phone
  void DoOutside(const std::string& file);         // from now on, by commands for xdotool
  bool ActsOutside() const { return bool(_outside); }
  void Pass(double seconds);
  // Goes on with the frames until `done`. When the time is up, the command fails with what `why` holds then.
  void Await(const std::string& why, const std::function<bool()>& done);
  Spot Find(const ScriptWord& place);              // waits for it
  std::string AskServer(const std::string& line);  // a command for the stand-in server, and its answer
  void Screenshot(const std::string& name);
  std::string ScreenshotFile(const std::string& name) const;
  bool ClientHasQuit() const { return _clientHasQuit; }
  ScriptLog& Log() { return *_log; }

  double timeout = 10;
  double serverDistance = 0;   // how long an answer takes at least; what a "server" command causes comes as late
  bool rasterizesAll = false;  // and not only the frames of screenshots
  bool ignoresQuit = false;
  std::map<std::string, std::string> variables;
  FrameProfile profile;  // since the last "frames"

 private:
  void RunFile(const std::string& path);
  void RunFrame(bool rasterize);
  std::vector<ScriptWord> ReadWords(std::string_view line) const;

  const LoopOptions& _options;
  std::unique_ptr<ScriptLog> _log;
  std::unique_ptr<ControlPort> _server;
  std::unique_ptr<ScriptHand> _outside;
  std::string _file;
  std::string _line;
  int _lineNumber = 0;
  std::string _cameFrom;  // the lines that have included the file
  bool _clientHasQuit = false;
};

// Another timeout for what a command does while this lives.
class ScriptTimeout {
 public:
  ScriptTimeout(Script& script, double seconds) : _script(script), _before(std::exchange(script.timeout, seconds)) {}
  ~ScriptTimeout() { _script.timeout = _before; }
  ScriptTimeout(const ScriptTimeout&) = delete;

 private:
  Script& _script;
  double _before;
};

struct ScriptCommand {
  using Action = std::function<void(Script&, ScriptWords arguments)>;
  // `usage` tells how many words follow: "PLACE [TIMES]", or "WORDS..." for one or more.
  ScriptCommand(std::string_view name, std::string_view usage, Action action);
};

// A number, a text or a truth ("true", "false") that "check", "keep" and "print" can name. It may take one argument.
class ScriptValue {
 public:
  template <class Read>
  ScriptValue(std::string_view name, Read read) {
    if constexpr (std::is_invocable_v<Read>) {
      Add(name, false, [read](const std::string&) { return fmt::format("{}", read()); });
    } else {
      Add(name, true, [read](const std::string& argument) { return fmt::format("{}", read(argument)); });
    }
  }

 private:
  static void Add(std::string_view name, bool takesArgument, std::function<std::string(const std::string&)> read);
};

}  // namespace engine
