/*
 * Reads a script line by line and runs the client's frames while its commands are at work. Play
 * calls RunFile, which hands each line to Run; Run splits it with ReadWords, looks the command up
 * in the table that the ScriptCommand constructor fills, and calls it. Commands come back through
 * Frame, Do, Pass, Await or Find, and their frames go through RunFrame, which steps the server and
 * the client. A failure travels as an exception up to Play, where _file, _lineNumber, _line and
 * _cameFrom still tell its place.
 */
#include "engine/script/script.h"

#include "engine/base/background.h"
#include "engine/base/clock.h"
#include "engine/base/frame_parts.h"
#include "engine/base/text.h"
#include "engine/gpu/gpu.h"
#include "engine/loop.h"
#include "engine/platform/files.h"
#include "engine/platform/input.h"
#include "engine/script/control_port.h"
#include "engine/script/script_hand.h"
#include "engine/script/script_log.h"

namespace engine {
namespace {

constexpr double kLongestHold = 60;        // seconds of the wall clock
constexpr size_t kMostToldOnFailure = 50;  // elements on the screen

struct CommandRow {
  std::string usage;
  ScriptCommand::Action action;

  // "PLACE [TIMES]" has two names, one of them needed, so 1 or 2 arguments pass; "WINDOW PLACE
  // COMMAND..." takes 3 or more. The brackets and dots of a usage are thus rules and not just
  // help.
  bool Takes(size_t arguments) const {
    const auto names = usage.empty() ? std::vector<std::string>() : Split(usage, " ");
    const size_t least = std::ranges::count_if(names, [](const std::string& name) { return name[0] != '['; });
    return arguments >= least && (arguments <= names.size() || usage.find("...") != usage.npos);
  }
};

TextMap<CommandRow>& Commands() {
  // Made at the first call, so it is there whichever file's static commands register first.
  static TextMap<CommandRow> commands;
  return commands;
}

void AwaitBackground() {
  if (!Background::WaitUntilIdle(kLongestHold))
    throw ScriptError(fmt::format("a worker or a download is still busy after {} s", kLongestHold));
}

}  // namespace

ScriptCommand::ScriptCommand(std::string_view name, std::string_view usage, Action action) {
  // For commands at namespace scope this throws before main, so a name used twice ends the program
  // at the start.
  if (!Commands().try_emplace(std::string(name), CommandRow{std::string(usage), std::move(action)}).second)
    throw std::logic_error(fmt::format("Two script commands are called {}", name));
}

Script::Script(const LoopOptions& options) : _options(options), _log(std::make_unique<ScriptLog>()) {
  FramePartTimer::measures = options.fixedStep <= 0;
}

Script::~Script() { Gpu::rasterizes = true; }

bool Script::Play() {
  try {
    Frame();  // nothing is on the screen before
    RunFile(_options.script);
  } catch (const std::exception& e) {
    LogError("[Script] {}:{}: {}\n  {}\n{}On the screen:\n{}", _file, _lineNumber, Trim(_line), e.what(), _cameFrom,
             DescribeScreen(kMostToldOnFailure));
    // Loop::Frame is called directly below, because RunFrame would throw again if the client has
    // quit.
    Gpu::rasterizes = true;
    Loop::TakeScreenshot(Files::Join(_options.screenshots, "failed.png"));
    Loop::Frame();
    return false;
  }
  const auto unwanted = _log->Unwanted();
  if (!unwanted.empty()) LogError("[Script] Lines of the log that were not allowed:\n  {}", fmt::join(unwanted, "  "));
  return unwanted.empty();
}

// ---- Reading

void Script::Include(const std::string& file, ScriptWords words) {
  for (size_t i = 0; i < words.size(); ++i) variables[std::to_string(i + 1)] = words[i].text;
  const std::string outer = _cameFrom;
  _cameFrom = fmt::format("  from {}:{}: {}\n{}", _file, _lineNumber, Trim(_line), outer);
  // The folder is all up to the last slash: in "a/b.txt", "c.txt" means "a/c.txt". Without a
  // slash, rfind gives npos, npos + 1 is 0, and the name stays as it is.
  RunFile(file.starts_with('/') ? file : _file.substr(0, _file.rfind('/') + 1) + file);
  _cameFrom = outer;
}

void Script::RunFile(const std::string& path) {
  const auto text = Files::Read(path);
  if (!text) throw ScriptError(fmt::format("{} can't be read", path));
  // Only after the read, so that a missing file is reported at the line that asked for it.
  const std::string outer = std::exchange(_file, path);
  // The count is a local, since an included file sets _lineNumber to its own lines.
  for (int number = 1; const std::string& line : Split(*text, "\n")) {
    _lineNumber = number++;
    Run(line);
  }
  _file = outer;
}

void Script::Run(std::string_view line) {
  const std::string outer = std::exchange(_line, line);  // a command may run others
  const auto words = ReadWords(line);
  if (words.empty()) return;
  const auto found = Commands().find(words[0].text);
  if (found == Commands().end()) throw ScriptError("there is no such command");
  const auto& [name, command] = *found;
  if (!command.Takes(words.size() - 1)) throw ScriptError(fmt::format("it takes: {} {}", name, command.usage));
  command.action(*this, ScriptWords(words).subspan(1));
  _line = outer;
}

std::vector<ScriptWord> Script::ReadWords(std::string_view line) const {
  std::vector<ScriptWord> words;
  while (auto taken = TakeWord(line)) {
    if (!taken->quoted && taken->text.starts_with('#')) break;  // a comment
    ScriptWord& word = words.emplace_back(std::move(*taken));
    // Everything after the first $ is the name: if 1 holds "7", then "slot$1" becomes "slot7". The
    // value isn't split again, so one with spaces stays one word.
    const size_t sign = word.quoted ? word.text.npos : word.text.find('$');
    if (sign == word.text.npos) continue;
    const auto variable = variables.find(word.text.substr(sign + 1));
    if (variable == variables.end()) throw ScriptError(fmt::format("nothing is kept as {}", word.text.substr(sign)));
    word.text = word.text.substr(0, sign) + variable->second;
  }
  return words;
}

// ---- Time

// On a fixed step no time passes while anything else is at work, so each answer comes in the same frame in every run.
void Script::RunFrame(bool rasterize) {
  // The flag comes from the frame before: the one in which the client quits still completes, and
  // the next one throws.
  if (_clientHasQuit) throw ScriptError("the client has quit");
  if (_options.fixedStep > 0) {
    AwaitBackground();
    if (_options.serverPort != 0) AskServer(fmt::format("step {}", _options.fixedStep));
    // The server's step may have given the workers something new to do.
    AwaitBackground();
  }
  Gpu::rasterizes = rasterize;
  _clientHasQuit = !Loop::Frame() && !ignoresQuit;
  if (_options.fixedStep <= 0) profile.AddLastFrame();
}

// Drawing is left out only on a fixed step, without a window, and while rasterizesAll is off.
void Script::Frame() { RunFrame(rasterizesAll || _options.fixedStep <= 0 || !_options.headless); }

void Script::DoOutside(const std::string& file) { _outside = std::make_unique<ScriptHand>(file); }

void Script::Do(const InputEvent& event) {
  _outside ? _outside->Do(event) : PostInput(event);
  Frame();
  if (_outside) Await("the window hasn't got it", [this] { return _outside->HasCome(); });
}

void Script::DoInOneFrame(std::span<const InputEvent> events) {
  constexpr std::chrono::milliseconds kLongFrame(1000);  // in which the hand outside gets through with all
  for (const InputEvent& event : events) _outside ? _outside->Do(event) : PostInput(event);
  // The client stands still meanwhile, so that all the events are there for the one frame that
  // follows.
  if (_outside) std::this_thread::sleep_for(kLongFrame);
  Frame();
}

std::string Script::ScreenshotFile(const std::string& name) const {
  return Files::Join(_options.screenshots, name + ".png");
}

void Script::Screenshot(const std::string& name) {
  Loop::TakeScreenshot(ScreenshotFile(name));
  // Draws even where Frame would leave it out, or the picture would lack this frame.
  RunFrame(true);
}

void Script::Pass(double seconds) {
  // Added steps are inexact, and a sum a hair short of the end would cost one more frame. Zero
  // seconds run no frame at all.
  constexpr double kRounding = 1e-6;
  for (const double until = Clock::Real() + seconds - kRounding; Clock::Real() < until;) Frame();
}

// `done` is tested before the time, so a condition that holds already costs no frame and passes
// even with a timeout of 0. `why` is a reference because `done` may rewrite it at each try.
void Script::Await(const std::string& why, const std::function<bool()>& done) {
  for (const double until = Clock::Real() + timeout; !done(); Frame())
    if (Clock::Real() >= until) throw ScriptError(fmt::format("{} after {} s", why, timeout));
}

Spot Script::Find(const ScriptWord& place) {
  const Target target(place.text, place.quoted);
  std::optional<Spot> spot;
  std::string why;
  Await(why, [&] {
    spot = FindSpot(target, why);
    return spot.has_value();
  });
  return *spot;
}

std::string Script::AskServer(const std::string& command) {
  if (!_server) _server = std::make_unique<ControlPort>(_options.serverPort);
  return _server->Ask(command);
}

}  // namespace engine
