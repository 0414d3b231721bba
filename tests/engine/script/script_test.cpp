/*
 * Runs whole headless plays of the engine from short text scripts and checks the exit status, the
 * logged errors and the screenshots. Play registers the classes, sets a built-in pack and a font,
 * writes each script to a temporary folder and starts RunLoop on it, while a worker thread answers
 * the script's server lines over TCP. Counter sits in the packed scene: taps and keys reach it
 * there, and its log lines and label are what the scripts look for.
 */
#include "engine/script/script.h"

#include <doctest/doctest.h>

#include "engine/base/log.h"
#include "engine/base/text.h"
#include "engine/base/threads.h"
#include "engine/gpu/gpu.h"
#include "engine/gpu/texture.h"
#include "engine/loop.h"
#include "engine/platform/files.h"
#include "engine/platform/input.h"
#include "engine/platform/tcp_stream.h"
#include "engine/scene/class_registry.h"
#include "engine/scene/scenes.h"
#include "engine/ui/canvas.h"
#include "engine/ui/controls.h"
#include "support/pack_maker.h"
#include "support/temp_folder.h"
#include "support/ui_stage.h"

using namespace engine;

namespace {

struct Counter : Component {
  Ref<Text> label;
  int count = 0;
  Worker worker;
  void Add() {
    ++count;
    LogInfo("count {}", count);
    // The label is rich text, so the bold tags are markup: the scripts look for "2 taps" without
    // them.
    label->Set(fmt::format("<b>{}</b> taps", count));
  }
  void Update() {
    if (Input::Pressed(Key::F5)) Add();
    if (Input::Pressed(Key::F6)) LogError("broken");
    if (Input::Pressed(Key::F7)) worker = Worker("Slow", Slow);
  }
  static void Slow(std::stop_token) {
    // Spins for a twentieth of a second by std::clock before it logs, so the line cannot be there
    // yet when the script first looks for it.
    for (const std::clock_t start = std::clock(); std::clock() - start < CLOCKS_PER_SEC / 20;) {
    }
    LogInfo("worked");
  }
  // The scene refers to both names as strings: "label" holds a node path and the button's onClick
  // calls "Add". Renaming one here means renaming it in kScene too.
  static void Fields(FieldList& f) { f("label", &Counter::label).Call<&Counter::Add>("Add"); }
};

// Under and Over share one position, and Over comes later among the children, so it covers Under.
// Hidden starts switched off. The failing cases below rely on both.
constexpr const char* kScene =
    R"({"roots":[{"name":"Canvas","components":[{"type":"Canvas"},{"type":"Counter","label":"/Canvas/Label"}],"children":[
  {"name":"Label","rect":{"pos":[0,200],"size":[400,40]},"components":[{"type":"Text","text":"none yet","rich":true}]},
  {"name":"Add","rect":{"size":[200,60]},"components":[{"type":"Image"},{"type":"Button","onClick":[{"at":"/Canvas","call":"Add"}]}]},
  {"name":"Hidden","active":false,"components":[{"type":"Image"}]},
  {"name":"Under","rect":{"pos":[0,-200]},"components":[{"type":"Image"}]},
  {"name":"Over","rect":{"pos":[0,-200]},"components":[{"type":"Image"}]}]}]})";

// The last command is a raw string, so its backslashes are literal: a script's server line has to
// arrive with quotes and escapes just as written. No script here writes "step 0.02"; its number is
// the fixedStep that Run passes.
std::string Answer(const std::string& command) {
  if (command == "gold") return "500";
  return command == "give 7" || command == "step 0.02" || command == R"(say "a \"b\"\n")" ? "ok" : "unknown command";
}

struct Play {
  TempFolder folder;
  std::vector<std::string> errors;
  // Declared after errors, which it fills, so it is destroyed before the vector is.
  LogListener listener{[this](LogLevel level, std::string_view line) {
    if (level == LogLevel::Error) errors.emplace_back(line);
  }};
  TcpListener server;
  // Declared last, so it is destroyed first, while the server still exists. A stop request shuts
  // the server down, which ends the wait in Accept and with it the loop.
  Worker standIn{"stand-in", [this](std::stop_token stop) {
                   std::stop_callback end(stop, [this] { server.Shutdown(); });
                   while (auto asked = server.Accept()) {
                     std::string line;
                     // Reads byte by byte up to a line feed, since one read need not match one
                     // command. The exchange empties the line for the next command on the same
                     // connection; when reading fails, the next connection is accepted.
                     for (uint8_t byte; asked->Read({&byte, 1});) {
                       line += char(byte);
                       if (byte != '\n') continue;
                       const std::string answer = Answer(Trim(std::exchange(line, ""))) + "\n";
                       asked->Write({reinterpret_cast<const uint8_t*>(answer.data()), answer.size()});
                     }
                   }
                 }};

  Play() {
    Register<Canvas, Text, Image, Button, Counter>();
    SetBuiltIn(OpenPack({{"First.scene", kScene}}));
    Font::standard = TestFont;
  }
  ~Play() {
    // The pack and the font are global, so they are taken back before the members go and the next
    // test starts without them.
    SetBuiltIn(nullptr);
    Font::standard = nullptr;
  }
  // Returns the status of the run: 0 if the script went through, 1 if it failed. The errors are
  // cleared first, so one Play can serve many runs and each sees just its own.
  int Run(const std::string& script) {
    Files::Write(folder / "play.txt", script);
    errors.clear();
    return RunLoop({.headless = true,
                    .width = 800,
                    .height = 600,
                    .script = folder / "play.txt",
                    .screenshots = folder.Path(),
                    .serverPort = server.Port(),
                    .fixedStep = 0.02},
                   "First");
  }
};

}  // namespace

TEST_CASE("a script plays the client from its window to its server") {
  Play play;
  // Two taps and F5 bring the count to 3; the drag must not add a fourth. The check with 1.4 and
  // 0.5 passes because there is one Counter and 1 is only 0.4 away from 1.4, within the tolerance.
  CHECK(play.Run("scene First        # the first one\n"
                 "text Label \"none yet\"\n"
                 "tap Add 2\n"
                 "log \"count 2\"\n"
                 "see \"2 taps\"\n"
                 "key F5\n"
                 "text Canvas/Label \"3 taps\"\n"
                 "drag Add 10,10\n"
                 "no \"4 taps\"\n"
                 "no Hidden\n"
                 "server give 7\n"
                 "server gold => 500\n"
                 "skip 30\n"
                 "size 640 480\n"
                 "text Label contains \"3 t\"\n"
                 "keep all nodes *\n"
                 "check nodes * == $all\n"
                 "check count Counter == 1.4 0.5\n"
                 "check server gold > 499\n"
                 "server say \"a \\\"b\\\"\\n\"\n"
                 "screenshot end\n") == 0);
  CHECK(play.errors.empty());
  CHECK(Files::Size(play.folder / "end.png") > 0);
}

TEST_CASE("a script that fails tells the line, the reason and what is on the screen") {
  Play play;
  // The reasons that end in "after 1 s" are for conditions that could still come true, so the
  // script waits out its timeout. A wrong command, a refused one or a wrong target is reported
  // without that ending.
  const std::pair<std::string, std::string> kCases[] = {{"tap Buy", "nothing has that name after 1 s"},
                                                        {"tap Hidden", "it is switched off after 1 s"},
                                                        {"tap Under", "it is covered by \"Over\" after 1 s"},
                                                        {"see \"Sold\"", "no such text after 1 s"},
                                                        {"text Label \"1 taps\"", "it shows \"none yet\" after 1 s"},
                                                        {"server take 7", "the server answers \"unknown command\""},
                                                        {"tap", "it takes: tap PLACE [TIMES]"},
                                                        {"check count Counter > 1", "it is 1 after 1 s"},
                                                        {"check x Nowhere > 1", "nothing has that name after 1 s"},
                                                        {"jump", "there is no such command"},
                                                        {"type Label \"x\"", "it takes no text"}};
  for (auto& [line, reason] : kCases) {
    // The blank line counts as well, which makes the tested line number 3 in the message.
    CHECK(play.Run("timeout 1\n\n" + line + "\n") == 1);
    // Stops here unless there is exactly one error, since the next check reads errors[0].
    REQUIRE(play.errors.size() == 1);
    CHECK(play.errors[0] == fmt::format("[Script] {}:3: {}\n  {}\nOn the screen:\n  Label \"none yet\"\n  Add\n",
                                        play.folder / "play.txt", line, reason));
  }
  CHECK(Files::Exists(play.folder / "failed.png"));
}

TEST_CASE("a script fails on lines of the log that it did not announce, and its clock holds for a worker") {
  Play play;
  // A log line accounts for one error only: after two F6 presses the second "broken" still fails
  // the run. The forbidden text ends in a line feed, so it means "count 1" and not "count 10".
  // With a timeout of 0 the worker's line is still waited for.
  const std::pair<std::string, int> kCases[] = {{"key F6", 1},
                                                {"key F6\nallow broken", 0},
                                                {"key F6\nlog broken", 0},
                                                {"key F6\nkey F6\nlog broken", 1},
                                                {"forbid \"count 1\\n\"\nkey F5", 1},
                                                {"timeout 0\nkey F7\nlog worked", 0}};
  for (auto& [script, status] : kCases) CHECK_MESSAGE(play.Run(script) == status, script);
}
