// The program's frame: input and clocks, started callbacks, updates, interface events, step routines, animation, late
// callbacks, freeing, interface layout, drawing.
#pragma once
#include "engine/math.h"

namespace engine {

struct LoopOptions {
  bool headless = false;  // draws off screen
  int width = 1920, height = 1080;
  std::string title = "Client";
  std::string script;          // drives the client instead of a person (script.h)
  std::string pictures = ".";  // where the script's pictures go
  double fixedStep = 0;        // above 0: every frame takes this much game time
};

// Start-up hooks in three phases.
enum class Phase { Register, BeforeFirstScene, AfterFirstScene };
void OnStartUp(Phase, std::function<void()>);

// Opens the window or the off-screen surface, loads the first scene and runs until Quit. Returns the exit status.
int RunLoop(const LoopOptions&, std::string_view firstScene);

namespace Loop {
void Open(const LoopOptions&);  // for tests: the parts of RunLoop
void Frame();
void Close();
bool SavePicture(const std::string& path);  // of the last drawn frame
}  // namespace Loop

// Time of a class's callback in the last frame ("QelNetSession.Update"), or of a stage of the loop ("layout", "draw").
namespace Timing {
int64_t LastNs(std::string_view name);
}

}  // namespace engine
