// sources: src/[b-z]*/**/*.cpp src/app/routes/*.cpp
// Any bytes as a layout: read, built, measured and painted.
#include "engine/platform/device.h"
#include "engine/scene/lifecycle.h"
#include "engine/scene/node.h"
#include "engine/ui/canvas.h"
#include "engine/ui/ui.h"
#include "ui/core/uif/uif_builder.h"
#include "ui/core/uif/uif_json.h"

// A text that throws and one that gives no file both leave the optional empty, and then nothing is
// built.
extern "C" int LLVMFuzzerTestOneInput(const char* bytes, size_t size) {
  std::optional<QelUifFile> file;
  try {
    file = QelUifJson::ParseFile({bytes, size});
  } catch (const std::runtime_error&) {
  }
  if (!file) return 0;
  // Set before building, so that the same bytes are measured against the same screen in every run.
  Device::Edit().screenSize = {1280, 720};
  Node& scene = Node::Create("Scene");
  QelUifBuilder::Build(*file, scene);
  QelUifBuilder::CollectFromHierarchy(scene);
  ui::UpdateNow();
  ui::Paint();
  Destroy(scene);
  Lifecycle::FreeDestroyed();
  return 0;
}
