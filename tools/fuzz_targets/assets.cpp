// Any bytes as each of the small asset files: a material, a texture's named parts, a height map.
#include "engine/assets/assets.h"

#include <SDL_log.h>

#include "engine/render/terrain.h"
#include "engine/scene/lifecycle.h"
#include "engine/ui/canvas.h"
#include "engine/ui/graphic.h"
#include "engine/ui/ui.h"
#include "support/pack_maker.h"

using namespace engine;

namespace {

// Two by two white pixels, not compressed.
const std::string kPicture("\0\0\2\0\0\0\0\0\0\0\0\0\2\0\2\0\x18\0\xFF\xFF\xFF\xFF\xFF\xFF\xFF\xFF\xFF\xFF\xFF\xFF",
                           30);

// A damaged part may load and still upset the drawing, so each sprite is drawn in three kinds,
// partly filled and with its aspect kept.
void Paint(const std::vector<std::shared_ptr<Sprite>>& sprites) {
  Node& window = Node::Create("Window");
  window.Add<Canvas>();
  for (const auto& sprite : sprites) {
    for (const Image::Kind kind : {Image::Kind::Simple, Image::Kind::Sliced, Image::Kind::Filled}) {
      auto& image = Node::Create("Image", &window).Add<Image>();
      image.sprite = sprite;
      image.kind = kind;
      image.fill = 0.4f;
      image.keepAspect = true;
    }
  }
  ui::UpdateNow();
  ui::Paint();
  Destroy(window);
}

void Sample(const std::shared_ptr<HeightMap>& heights) {
  auto& terrain = Node::Create("Terrain").Add<Terrain>();
  terrain.heights = heights;
  terrain.size = Vec3(9);
  // Takes in both edges, 0 and 1, where a look at the next height would leave the map.
  // SampleHeight is given lengths up to the size of 9, SampleNormal fractions.
  for (const float at : {0.f, 0.3f, 0.9f, 1.f}) {
    terrain.SampleHeight(9 * at, 9 * (1 - at));
    terrain.SampleNormal(at, 1 - at);
  }
  Destroy(terrain.node());
}

}  // namespace

extern "C" int LLVMFuzzerInitialize(int*, char***) {
  // Broken input is the rule here, and logging it would slow the runs.
  SDL_LogSetAllPriority(SDL_LOG_PRIORITY_CRITICAL);
  return 0;
}

extern "C" int LLVMFuzzerTestOneInput(const char* bytes, size_t size) {
  const std::string file(bytes, size);
  // The same bytes serve as three files, while the picture stays valid so that the named parts
  // have something to be cut from.
  const auto pack =
      OpenPack({{"look.mat", file}, {"parts.tga", kPicture}, {"parts.sprites.json", file}, {"hills.bytes", file}});
  if (const auto material = pack->Find<Material>("look")) {
    // The shader is changed on a copy, so the texture below is asked of the material as it was
    // loaded.
    material->Copy()->SetShader("Diffuse");
    material->GetTexture("_MainTex");
  }
  Paint(pack->All<Sprite>("parts"));
  if (const auto heights = pack->Find<HeightMap>("hills")) Sample(heights);
  // One process runs many inputs, so the nodes destroyed in this run are freed here, or they would
  // pile up.
  Lifecycle::FreeDestroyed();
  return 0;
}
