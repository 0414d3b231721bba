// The program's frame: input and clocks, started callbacks, updates, interface events, step routines, animation, late
// callbacks, freeing, interface layout, drawing.
#pragma once

namespace engine {

struct LoopOptions {
  bool headless = false;  // draws off screen
  int width = 1920, height = 1080;
  std::string title = "Client";
  std::string script;             // drives the client instead of a person (script.h)
  std::string screenshots = ".";  // where the script's screenshots go
  int serverPort = 0;             // control port of the stand-in server, for the script
  double fixedStep = 0;           // above 0: every frame takes this long by all clocks, and none waits for the real one
};

// Start-up hooks: when the program begins, before the first scene is loaded, and after its created callbacks.
enum class Phase { Register, BeforeFirstScene, AfterFirstScene };
void OnStartUp(Phase, std::function<void()>);

// Opens the window or the off-screen surface, loads the first scene and runs until the program quits or the script has
// ended. Returns the exit status.
int RunLoop(const LoopOptions&, std::string_view firstScene);

// The parts of RunLoop, for tests.
namespace Loop {
void Open(const LoopOptions&);
bool Frame();                                   // false: the program wants to quit
void FrameWithoutScreen(double fixedStep = 0);  // all but the drawing, and without Open. Exceptions get through
void Close();                                   // tells AppQuit, destroys every object, writes the preferences

void Pause(bool);                       // as the system does when another program comes to the front
void SetFrameRate(int perSecond);       // at most so many; 0 = no limit
int FrameRate();                        // as it was set
void Resize(int width, int height);     // the screen
void TakeScreenshot(std::string path);  // of the next frame, as PNG
}  // namespace Loop

// How long a class's callback took in the last frame, all its components together ("QelNetSession.Update"), or a stage
// of the loop: "window", "input", "started", "update", "interface", "steps", "animation", "late", "free", "layout",
// "draw", "overlay", "show", "frame". "work" is the main thread's CPU time in the whole frame.
namespace Timing {
int64_t LastNs(std::string_view name);  // 0 when there is no such thing
}

}  // namespace engine
