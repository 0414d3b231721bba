// Any text as a template: refused with a reason, or made, run for a frame, copied and destroyed.
#include "engine/assets/template.h"

#include <SDL_log.h>

#include "engine/base/clock.h"
#include "engine/render/render.h"
#include "engine/scene/lifecycle.h"
#include "engine/ui/canvas.h"
#include "engine/ui/controls.h"
#include "engine/ui/layout.h"

extern "C" int LLVMFuzzerInitialize(int*, char***) {
  using namespace engine;
  SDL_LogSetAllPriority(SDL_LOG_PRIORITY_CRITICAL);
  RegisterScene3d();
  // A template names its components by type, so these must be registered before the first one is
  // loaded.
  Register<Canvas, CanvasGroup, ClipRect, Text, Image, Outline, Button, Toggle, Slider, InputField, ScrollView, Stack,
           Grid>();
  return 0;
}

extern "C" int LLVMFuzzerTestOneInput(const char* bytes, size_t size) {
  using namespace engine;
  std::shared_ptr<Template> made;
  AssetSource source;
  source.path = "fuzz.prefab";
  source.bytes = std::as_bytes(std::span(bytes, size));
  try {
    made = Template::Load(source);
  } catch (const std::runtime_error&) {
    // Nothing has been made yet, so there is nothing to destroy.
    return 0;
  }
  Node& live = made->Make();
  // The copy is made with the original as its parent, so destroying live below takes both.
  Copy(live, &live);
  // The second round updates what the first has already started and changed.
  for (int i = 0; i < 2; ++i) {
    Clock::NextFrame();
    Lifecycle::RunStarted();
    Lifecycle::RunUpdates();
    Lifecycle::RunLateUpdates();
  }
  Destroy(live);
  Lifecycle::FreeDestroyed();
  return 0;
}
