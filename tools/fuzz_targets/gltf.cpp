// Models from outside: either refused with a reason or whole.
#include "engine/render/gltf_model.h"
#include "engine/scene/lifecycle.h"

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
  using namespace engine;
  AssetSource source;
  source.path = "Models/fuzz.glb";
  source.bytes = {reinterpret_cast<const std::byte*>(data), size};
  try {
    GltfModel model(source);
    model.Clips();
    Lifecycle::Discard(model.MakeNodes());
  } catch (const std::exception&) {
  }
  return 0;
}
