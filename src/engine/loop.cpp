/*
 * Runs the program as frames, each a walk through one table of named stages. RunLoop goes from the
 * start-up hooks over Open and the first scene to repeated Frame calls, or to a script, and ends
 * in Close even after an exception. The parts share one `state`, which Open and Close replace
 * whole, so what is set before Open is lost. Frame logs what a stage throws and goes on with the
 * next; FrameWithoutScreen skips the stages that need a screen and lets exceptions out.
 */
#include "engine/loop.h"

#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "engine/base/random.h"
#include "engine/base/threads.h"
#include "engine/gpu/gpu.h"
#include "engine/gpu/texture.h"
#include "engine/media/audio.h"
#include "engine/platform/device.h"
#include "engine/platform/files.h"
#include "engine/platform/input.h"
#include "engine/platform/prefs.h"
#include "engine/platform/screen.h"
#include "engine/render/render.h"
#include "engine/scene/class_registry.h"
#include "engine/scene/lifecycle.h"
#include "engine/scene/scene_store.h"
#include "engine/scene/step.h"
#include "engine/script/script.h"
#include "engine/ui/ui.h"

namespace engine {
namespace {

using SteadyClock = std::chrono::steady_clock;

enum class Needs : uint8_t { Nothing, Screen };

struct Stage {
  const char* name;
  void (*run)();
  Needs needs = Needs::Nothing;
  int64_t ns = 0;
};

struct State {
  std::unique_ptr<Screen> screen;
  std::string screenshot;  // wanted of the frame at hand
  bool paused = false;
  int frameRate = 60;
  SteadyClock::time_point due;  // of the next frame
  double fixedStep = 0;
};
State state;
std::atomic<double> fixedTime = 0;  // the clocks' own time; any thread may ask for it

void TakeInput() {
  fixedTime += state.fixedStep;
  Clock::NextFrame();
  state.screen->TakeInput();
}

void BeginFrame() {
  BeginInputFrame();
  Main::Drain();
  SceneStore::Get().ApplyChanges();
}

void RunLate() {
  Lifecycle::RunStarted();  // of what was made in this frame
  Lifecycle::RunLateUpdates();
}

void DrawInterface() { ui::Draw(Gpu::ScreenSize().x, Gpu::ScreenSize().y); }

void Show() {
  if (!state.screenshot.empty()) {
    glm::ivec2 size = Gpu::ScreenSize();
    Files::MakeFolderFor(state.screenshot);
    if (!WritePng(state.screenshot, size.x, size.y, Gpu::ReadScreen()))
      LogError("[Loop] {} can't be written", state.screenshot);
    // Also after a failed write, so one request gives one error and not one in every frame.
    state.screenshot.clear();
  }
  state.screen->Show();
}

// The order is the frame: freeing comes after the last callbacks and before layout and drawing.
// Timing::LastNs tests "frame" and "work" first, so no stage may bear those names.
Stage stages[] = {{"window", TakeInput, Needs::Screen},
                  {"input", BeginFrame},
                  {"started", Lifecycle::RunStarted},
                  {"update", Lifecycle::RunUpdates},
                  {"interface", ui::Dispatch},
                  {"steps", Steps::Run},
                  {"animation", Scene3d::Animate},
                  {"late", RunLate},
                  {"free", Lifecycle::FreeDestroyed},
                  {"layout", ui::UpdateNow},
                  {"draw", Scene3d::Draw, Needs::Screen},
                  {"overlay", DrawInterface, Needs::Screen},
                  {"show", Show, Needs::Screen}};
int64_t frameNs = 0, workNs = 0;

int64_t CpuNs() {
  timespec time{};
  clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
  return int64_t(time.tv_sec) * 1'000'000'000 + time.tv_nsec;
}

int64_t NsSince(SteadyClock::time_point begin) { return std::chrono::nanoseconds(SteadyClock::now() - begin).count(); }

// Made at first use, so static objects elsewhere can add hooks before main in whatever order they
// are built. It is not deleted, so it outlives them.
auto& Hooks() {
  static auto& hooks = *new std::map<Phase, std::vector<std::function<void()>>>;
  return hooks;
}

void RunHooks(Phase phase) {
  for (auto& hook : Hooks()[phase]) hook();
}

// Both clocks read fixedTime, which the window stage moves on: with a step of 0.02, 50 frames
// later they show about 1 and 1,900,000,001, however long the frames really took.
void MakeRepeatable() {
  constexpr double kStart = 1'900'000'000;  // an evening in March 2030
  fixedTime = 0;
  Clock::SetSource({.seconds = [] { return fixedTime.load(); }, .unix = [] { return kStart + fixedTime; }});
  Random::FixSeeds(1);
}

void WaitForNextFrame() {
  if (!state.frameRate || state.fixedStep > 0) return;
  std::this_thread::sleep_until(state.due);
  auto now = SteadyClock::now();
  auto frame = std::chrono::nanoseconds(1'000'000'000 / state.frameRate);
  // At 60 a frame is 16,666,666 ns. Waking 2 ms late still moves `due` by one frame, so the next
  // wait is shorter and the rate holds; waking 50 ms late starts a new count from now.
  state.due = (now - state.due < frame ? state.due : now) + frame;  // a late frame isn't made up for
}

}  // namespace

void OnStartUp(Phase phase, std::function<void()> hook) { Hooks()[phase].push_back(std::move(hook)); }

void Loop::Open(const LoopOptions& options) {
  state = {};
  Main::Claim();
  state.screen = std::make_unique<Screen>(options);
  // Keeps a first sound from opening the device; it would not close one that is open.
  if (options.headless) Audio::Silence();
  state.fixedStep = options.fixedStep;
  if (state.fixedStep > 0) MakeRepeatable();
}

bool Loop::Frame() {
  if (state.paused) {
    state.screen->TakeInput();
    std::this_thread::sleep_for(std::chrono::milliseconds(20));
    return !Device::QuitAsked();
  }
  auto begin = SteadyClock::now();
  const int64_t cpu = CpuNs();
  for (Stage& stage : stages) {
    auto from = SteadyClock::now();
    try {
      stage.run();
    } catch (const std::exception& e) {  // a listener failed: the game goes on with the next stage
      LogError("[Loop] {}: {}", stage.name, e.what());
    }
    stage.ns = NsSince(from);
  }
  frameNs = NsSince(begin);
  workNs = CpuNs() - cpu;
  // After the measurements, so the wait counts neither as frame nor as work.
  WaitForNextFrame();
  return !Device::QuitAsked();
}

void Loop::FrameWithoutScreen(double fixedStep) {
  Clock::NextFrame(fixedStep);
  for (const Stage& stage : stages)
    if (stage.needs == Needs::Nothing) stage.run();
}

// Objects hear of the end while they still exist, and destroying them stops their sounds before
// the audio closes. RunLoop comes here even if Open was not reached, so each step must bear that
// nothing was opened.
void Loop::Close() {
  Lifecycle::TellAll(Callback::AppQuit);
  Lifecycle::DestroyEverything();
  Audio::Close();
  Prefs::Close();
  state = {};
  Clock::SetSource({});
  Random::FixSeeds(0);
}

void Loop::Pause(bool paused) {
  if (std::exchange(state.paused, paused) == paused) return;
  Lifecycle::TellAll(Callback::AppPaused, paused);
  Audio::Pause(paused);
  if (paused) Prefs::Flush();
}

void Loop::SetFrameRate(int perSecond) { state.frameRate = perSecond; }
int Loop::FrameRate() { return state.frameRate; }
void Loop::Resize(int width, int height) { state.screen->Resize(width, height); }
void Loop::TakeScreenshot(std::string path) { state.screenshot = std::move(path); }

int RunLoop(const LoopOptions& options, std::string_view firstScene) {
  int status = 1;
  try {
    std::optional<Script> script;
    if (!options.script.empty()) script.emplace(options);
    RunHooks(Phase::Register);
    Loop::Open(options);
    RunHooks(Phase::BeforeFirstScene);
    Scenes::Load(firstScene);
    SceneStore::Get().ApplyChanges();
    RunHooks(Phase::AfterFirstScene);
    while (!script && Loop::Frame()) {
    }
    status = !script || script->Play() ? 0 : 1;
  } catch (const std::exception& e) {
    LogError("[Loop] {}", e.what());
  }
  Loop::Close();
  return status;
}

int64_t Timing::LastNs(std::string_view name) {
  if (name == "frame") return frameNs;
  if (name == "work") return workNs;
  for (const Stage& stage : stages)
    if (name == stage.name) return stage.ns;
  auto dot = name.rfind('.');
  const ComponentClass* type = dot == name.npos ? nullptr : FindClass(name.substr(0, dot));
  if (!type) return 0;
  // "QelNetSession.Update" is split at its last dot and gives that class's updateNs. ".LateUpdate"
  // doesn't end with ".Update", dot included, so the two can't be mixed up.
  return name.ends_with(".LateUpdate") ? type->lateNs : name.ends_with(".Update") ? type->updateNs : 0;
}

}  // namespace engine
