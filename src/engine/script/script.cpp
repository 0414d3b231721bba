#include "engine/script/script.h"

#include <numeric>

#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "engine/base/text.h"
#include "engine/base/threads.h"
#include "engine/gpu/gpu.h"
#include "engine/platform/device.h"
#include "engine/platform/files.h"
#include "engine/platform/input.h"
#include "engine/platform/tcp_stream.h"
#include "engine/scene/node.h"
#include "engine/scene/scenes.h"
#include "engine/script/script_view.h"
#include "engine/ui/controls.h"

namespace engine {
namespace {

struct ScriptError : std::runtime_error {
  using std::runtime_error::runtime_error;
};

struct Word {
  std::string text;
  bool quoted = false;
  float Number() const {
    auto number = Parse<float>(text);
    if (!number) throw ScriptError(fmt::format("\"{}\" is no number", text));
    return *number;
  }
};
using Words = std::vector<Word>;

// tap "Log In" 2   # a remark
Words ReadWords(std::string_view line) {
  Words words;
  for (;;) {
    line.remove_prefix(std::min(line.find_first_not_of(" \t\r"), line.size()));
    if (line.empty() || line.front() == '#') return words;
    bool quoted = line.front() == '"';
    if (quoted) line.remove_prefix(1);
    auto end = std::min(line.find_first_of(quoted ? "\"" : " \t\r"), line.size());
    if (quoted && end == line.size()) throw ScriptError("a quotation mark is missing");
    words.push_back({std::string(line.substr(0, end)), quoted});
    line.remove_prefix(std::min(end + (quoted ? 1 : 0), line.size()));
  }
}

Key KeyNamed(std::string_view name) {
  constexpr std::string_view kFirst[] = {"",      "Return", "Escape", "Space", "Tab", "Backspace", "Delete",  "Left",
                                         "Right", "Up",     "Down",   "Home",  "End", "Shift",     "Control", "Alt"};
  for (size_t i = 1; i < std::size(kFirst); ++i)
    if (EqualFold(name, kFirst[i])) return Key(i);
  auto number = Parse<int>(name.substr(std::min<size_t>(name.size(), 1)));
  if (name.size() == 1 && name[0] >= 'A' && name[0] <= 'Z') return Key(int(Key::A) + name[0] - 'A');
  if (name.starts_with('D') && number && *number >= 0 && *number <= 9) return Key(int(Key::D0) + *number);
  if (name.starts_with('F') && number && *number >= 1 && *number <= 12) return Key(int(Key::F1) + *number - 1);
  throw ScriptError(fmt::format("there is no key \"{}\"", name));
}

// Every line of the log, from all threads.
class HeardLog {
 public:
  std::optional<size_t> Find(std::string_view text, size_t from) {
    std::lock_guard lock(_mutex);
    for (size_t i = from; i < _lines.size(); ++i)
      if (_lines[i].find(text) != std::string::npos) return i;
    return {};
  }

 private:
  std::mutex _mutex;
  std::vector<std::string> _lines;
  LogListener _listener{[this](LogLevel, std::string_view line) {
    std::lock_guard lock(_mutex);
    _lines.emplace_back(line);
  }};
};

class Script {
 public:
  explicit Script(const LoopOptions& options) : _options(options) {}
  bool Run();

 private:
  struct Command {
    std::string_view name, usage;
    size_t least, most;  // words that follow
    void (Script::*run)(const Words&);
  };
  static const Command kCommands[];

  void RunFile(const std::string& path);
  void RunLine(const std::string& line);
  void Frame() {
    if (_over) throw ScriptError("the client has quit");
    _over = !Loop::Frame();
    _taken.push_back(double(Timing::LastNs("frame")) / 1e6);
    _worked.push_back(double(Timing::LastNs("work")) / 1e6);
  }
  // Goes on with the frames until `look` finds something; else the command fails with the reason.
  auto Await(auto look) {
    for (double until = Clock::Real() + _timeout;; Frame()) {
      if (auto found = look()) return found;
      if (Clock::Real() >= until) throw ScriptError(fmt::format("{} after {} s", _why, _timeout));
    }
  }
  Spot Find(const Word& place) {
    Target target(place.text, place.quoted);
    return *Await([&] { return FindSpot(target, _why); });
  }
  void Pass(double seconds) {
    for (double until = Clock::Real() + seconds; Clock::Real() < until;) Frame();
  }
  void Touch(Vec2 at, TouchPhase phase, int finger = 0) {
    PostTouch(finger, at, phase);
    Frame();
  }

  void Tap(const Words&);
  void Hold(const Words&);
  void Drag(const Words&);
  void Wheel(const Words&);
  void Down(const Words&);
  void Move(const Words&);
  void Up(const Words&);
  void Type(const Words&);
  void PressKey(const Words&);
  void See(const Words&);
  void No(const Words&);
  void ShowsText(const Words&);
  void Is(const Words&);
  void InScene(const Words&);
  void Log(const Words&);
  void NoLog(const Words&);
  void Server(const Words&);
  void Wait(const Words& w) { Pass(w[0].Number()); }
  void Skip(const Words& w) {
    Clock::Skip(w[0].Number());
    Frame();
  }
  void Size(const Words&);
  void Safe(const Words&);
  void Pause(const Words&);
  void Ends(const Words&);
  void Stay(const Words&);
  void Timeout(const Words& w) { _timeout = w[0].Number(); }
  void Picture(const Words& w) { TakePicture(w[0].text); }
  void Include(const Words& w) { RunFile(_file.substr(0, _file.rfind('/') + 1) + w[0].text); }
  void Frames(const Words&);
  void List(const Words&) { LogInfo("[Script] on the screen:\n{}", DescribeScreen()); }
  void TakePicture(const std::string& name) {
    Loop::TakePicture(Files::Join(_options.pictures, name + ".png"));
    Frame();
  }

  const LoopOptions& _options;
  HeardLog _log;
  size_t _heard = 0;  // lines of the log that "log" has passed
  double _timeout = 10;
  std::string _why, _file, _line;
  int _number = 0, _passed = 0;
  bool _over = false;  // the last frame was the client's last
  std::vector<double> _taken,
      _worked;  // ms a frame since the last "frames": by the clock, and the main thread's work without drawing
  std::array<Vec2, 10> _fingers{};
};

constexpr Script::Command Script::kCommands[] = {
    {"tap", "PLACE [TIMES]", 1, 2, &Script::Tap},
    {"hold", "PLACE SECONDS", 2, 2, &Script::Hold},
    {"drag", "FROM TO [SECONDS]", 2, 3, &Script::Drag},
    {"wheel", "PLACE NOTCHES", 2, 2, &Script::Wheel},
    {"down", "PLACE [FINGER]", 1, 2, &Script::Down},
    {"move", "PLACE [FINGER]", 1, 2, &Script::Move},
    {"up", "[FINGER]", 0, 1, &Script::Up},
    {"type", "FIELD TEXT", 2, 2, &Script::Type},
    {"key", "NAME [SECONDS]", 1, 2, &Script::PressKey},
    {"see", "PLACE", 1, 1, &Script::See},
    {"no", "PLACE", 1, 1, &Script::No},
    {"text", "PLACE TEXT", 2, 2, &Script::ShowsText},
    {"is", "PLACE on|off|usable|unusable", 2, 2, &Script::Is},
    {"scene", "NAME", 1, 1, &Script::InScene},
    {"log", "TEXT", 1, 1, &Script::Log},
    {"nolog", "TEXT", 1, 1, &Script::NoLog},
    {"server", "LINE...", 1, 99, &Script::Server},
    {"wait", "SECONDS", 1, 1, &Script::Wait},
    {"skip", "SECONDS", 1, 1, &Script::Skip},
    {"size", "WIDTH HEIGHT", 2, 2, &Script::Size},
    {"safe", "LEFT TOP RIGHT BOTTOM", 4, 4, &Script::Safe},
    {"pause", "SECONDS", 1, 1, &Script::Pause},
    {"ends", "", 0, 0, &Script::Ends},
    {"timeout", "SECONDS", 1, 1, &Script::Timeout},
    {"picture", "NAME", 1, 1, &Script::Picture},
    {"include", "FILE", 1, 1, &Script::Include},
    {"frames", "[NAME]", 0, 1, &Script::Frames},
    {"list", "", 0, 0, &Script::List},
    {"stay", "", 0, 0, &Script::Stay},
};

void Script::RunLine(const std::string& line) {
  Words words = ReadWords(line);
  if (words.empty()) return;
  auto command = std::ranges::find(kCommands, words[0].text, &Command::name);
  if (command == std::end(kCommands)) throw ScriptError("there is no such command");
  words.erase(words.begin());
  if (words.size() < command->least || words.size() > command->most)
    throw ScriptError(fmt::format("it takes: {} {}", command->name, command->usage));
  (this->*command->run)(words);
  ++_passed;
}

void Script::RunFile(const std::string& path) {
  auto text = Files::Read(path);
  if (!text) throw ScriptError(fmt::format("{} can't be read", path));
  std::string outer = std::exchange(_file, path);
  int number = 0;
  for (auto& line : Split(*text, "\n")) {
    _number = ++number;
    _line = line;
    RunLine(line);
  }
  _file = outer;
}

bool Script::Run() {
  double begin = Clock::Real();
  try {
    Frame();  // nothing is on the screen before
    RunFile(_options.script);
    LogInfo("[Script] {}: {} commands in {:.1f} s", _options.script, _passed, Clock::Real() - begin);
    return true;
  } catch (const std::exception& e) {
    LogError("[Script] {}:{}: {}\n  {}\nOn the screen:\n{}", _file, _number, Trim(_line), e.what(), DescribeScreen());
  }
  Loop::TakePicture(Files::Join(_options.pictures, "failed.png"));
  Loop::Frame();
  return false;
}

void Script::Tap(const Words& w) {
  Spot spot = Find(w[0]);
  for (int i = w.size() > 1 ? int(w[1].Number()) : 1; i > 0; --i) {
    Touch(spot.at, TouchPhase::Began);
    Touch(spot.at, TouchPhase::Ended);
  }
}

void Script::Hold(const Words& w) {
  Spot spot = Find(w[0]);
  Touch(spot.at, TouchPhase::Began);
  Pass(w[1].Number());
  Touch(spot.at, TouchPhase::Ended);
}

void Script::Drag(const Words& w) {
  Vec2 from = Find(w[0]).at, to = Find(w[1]).at;
  double begin = Clock::Real(), seconds = w.size() > 2 ? w[2].Number() : 0.2;
  Touch(from, TouchPhase::Began);
  for (double now = begin; now < begin + seconds; now = Clock::Real())
    Touch(glm::mix(from, to, float((now - begin) / seconds)), TouchPhase::Moved);
  Touch(to, TouchPhase::Moved);
  Touch(to, TouchPhase::Ended);
}

void Script::Wheel(const Words& w) {
  PostInput({.kind = InputEvent::Kind::MouseMove, .touch = {.pos = Find(w[0]).at}});
  PostInput({.kind = InputEvent::Kind::Wheel, .wheel = w[1].Number()});
  Frame();
}

void Script::Down(const Words& w) {
  auto finger = size_t(w.size() > 1 ? w[1].Number() : 0) % _fingers.size();
  Touch(_fingers[finger] = Find(w[0]).at, TouchPhase::Began, int(finger));
}

void Script::Move(const Words& w) {
  auto finger = size_t(w.size() > 1 ? w[1].Number() : 0) % _fingers.size();
  Touch(_fingers[finger] = Find(w[0]).at, TouchPhase::Moved, int(finger));
}

void Script::Up(const Words& w) {
  auto finger = size_t(w.empty() ? 0 : w[0].Number()) % _fingers.size();
  Touch(_fingers[finger], TouchPhase::Ended, int(finger));
}

void Script::Type(const Words& w) {
  Spot spot = Find(w[0]);
  Touch(spot.at, TouchPhase::Began);
  Touch(spot.at, TouchPhase::Ended);
  Ref<InputField> field = ui::Focused();
  if (!field) throw ScriptError("it takes no text");
  if (!field->Value().empty()) field->Set("");
  PostInput({.kind = InputEvent::Kind::Text, .text = w[1].text});
  Frame();
}

void Script::PressKey(const Words& w) {
  Key key = KeyNamed(w[0].text);
  PostInput({.kind = InputEvent::Kind::Key, .down = true, .key = key});
  Frame();
  if (w.size() > 1) Pass(w[1].Number());
  PostInput({.kind = InputEvent::Kind::Key, .down = false, .key = key});
  Frame();
}

void Script::See(const Words& w) { Find(w[0]); }

void Script::No(const Words& w) {
  Target target(w[0].text, w[0].quoted);
  Await([&] {
    bool gone = !FindSpot(target, _why);
    _why = "it is still there";
    return gone;
  });
}

void Script::ShowsText(const Words& w) {
  Spot spot = Find(w[0]);
  Await([&] {
    std::string shown = spot.node ? ShownText(*spot.node) : "";
    _why = fmt::format("it shows \"{}\"", shown);
    return shown == w[1].text;
  });
}

void Script::Is(const Words& w) {
  Spot spot = Find(w[0]);
  const std::string& wanted = w[1].text;
  Await([&] {
    auto toggle = spot.node ? spot.node->Get<Toggle>() : nullptr;
    auto control = spot.node ? spot.node->Get<Control>() : nullptr;
    _why = fmt::format("it is not {}", wanted);
    if (wanted == "on" || wanted == "off") return toggle && toggle->IsOn() == (wanted == "on");
    return control && control->Usable() == (wanted == "usable");
  });
}

void Script::InScene(const Words& w) {
  Await([&] {
    _why = fmt::format("the scene is \"{}\"", Scenes::Active().Name());
    return Scenes::Find(w[0].text).Valid();
  });
}

void Script::Log(const Words& w) {
  _heard = 1 + *Await([&] {
             _why = "no such line was logged";
             return _log.Find(w[0].text, _heard);
           });
}

void Script::NoLog(const Words& w) {
  if (_log.Find(w[0].text, 0)) throw ScriptError("such a line was logged");
}

// A thread of its own waits for the answer, so that the client goes on meanwhile.
void Script::Server(const Words&) {
  std::string line = Trim(_line.substr(_line.find("server") + 6)), wanted = "ok", answer;
  if (auto arrow = line.find("=>"); arrow != line.npos) {
    wanted = Trim(line.substr(arrow + 2));
    line = Trim(line.substr(0, arrow));
  }
  std::atomic<bool> done = false;
  Worker asking("Script", [&](std::stop_token stop) {
    try {
      TcpStream server = TcpStream::Connect("127.0.0.1", _options.serverPort, 5);
      std::stop_callback end(stop, [&] { server.Shutdown(); });
      line += '\n';
      server.Write({reinterpret_cast<const uint8_t*>(line.data()), line.size()});
      for (uint8_t byte; server.Read({&byte, 1}) && byte != '\n';) answer += char(byte);
    } catch (const std::exception& e) {
      answer = e.what();
    }
    done = true;
  });
  auto until = std::chrono::steady_clock::now() + std::chrono::duration<double>(_timeout);  // by its clock, not by ours
  for (; !done; Frame())
    if (std::chrono::steady_clock::now() > until) throw ScriptError("the server does not answer");
  if (!answer.starts_with(wanted)) throw ScriptError(fmt::format("the server answers \"{}\"", answer));
}

void Script::Size(const Words& w) {
  Loop::Resize(int(w[0].Number()), int(w[1].Number()));
  Frame();
}

void Script::Safe(const Words& w) {
  Vec2 screen = Device::ScreenSize(), corner(w[0].Number(), w[3].Number());
  Device::Edit().safeArea = {corner, screen - corner - Vec2(w[2].Number(), w[1].Number())};
  Frame();
}

void Script::Pause(const Words& w) {
  Loop::Pause(true);
  std::this_thread::sleep_for(std::chrono::duration<double>(w[0].Number()));
  Loop::Pause(false);
  Frame();
}

void Script::Ends(const Words&) {
  for (double until = Clock::Real() + _timeout; !_over; Frame())
    if (Clock::Real() >= until) throw ScriptError("the client goes on");
}

void Script::Frames(const Words& w) {
  if (!w.empty() && !_worked.empty())  // for ./bench, in seconds
    LogInfo("[Figure] {0} {1:.6f}\n[Figure] {0}.longest_frame {2:.6f}", w[0].text,
            std::accumulate(_worked.begin(), _worked.end(), 0.0) / 1e3, std::ranges::max(_worked) / 1e3);
  auto tell = [](std::string_view what, std::vector<double>& ms) {
    std::ranges::sort(ms);
    auto at = [&](size_t percent) { return ms.empty() ? 0 : ms[(ms.size() - 1) * percent / 100]; };
    LogInfo("[Script] {} frames {}: half of them below {:.1f} ms, 99 % below {:.1f}, the longest {:.1f}", ms.size(),
            what, at(50), at(99), at(100));
    ms.clear();
  };
  tell("by the clock", _taken);
  tell("of the main thread's work", _worked);
}

void Script::Stay(const Words&) {
  while (Loop::Frame()) {
  }
}

}  // namespace

bool RunScript(const LoopOptions& options) { return Script(options).Run(); }

}  // namespace engine
