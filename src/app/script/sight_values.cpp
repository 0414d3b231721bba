// The script value "seen": how much of the own character the world's camera shows, against an image of him alone.
#include "engine/gpu/gpu.h"
#include "engine/gpu/texture.h"
#include "engine/render/camera.h"
#include "engine/render/render.h"
#include "engine/render/renderer.h"
#include "engine/scene/node.h"
#include "engine/script/script.h"
#include "world/world_bootstrap.h"

namespace {

using Renderers = std::vector<Ref<Renderer>>;

// Draws the scene into a small image with the given renderers forced off, then turns them on again
// and gives the camera back its usual target. Pass only renderers that weren't forced off before,
// since all of them end up switched on.
std::vector<Pixel> DrawWithout(Camera& camera, const Renderers& hidden) {
  constexpr int kWidth = 640, kHeight = 360;
  const auto image = RenderTexture::Make(kWidth, kHeight, RenderTexture::Kind::Plain);
  camera.target = image;
  for (const Ref<Renderer> renderer : hidden) renderer->forcedOff = true;
  Gpu::rasterizes = true;
  Scene3d::Draw();
  for (const Ref<Renderer> renderer : hidden) renderer->forcedOff = false;
  camera.target = nullptr;
  return image->Read();
}

double Seen() {
  const auto& world = QelWorldBootstrap::Ensure();
  if (!world.LocalPlayer || !world.WorldCamera) throw ScriptError("the character isn't in the world");
  Renderers body, others;
  All<Renderer>([&](Renderer& renderer) {
    // Renderers already forced off are left out of both lists, or drawing would switch them on for
    // good.
    if (!renderer.forcedOff) (renderer.node().IsWithin(*world.LocalPlayer) ? body : others).push_back(renderer);
  });
  const auto all = DrawWithout(*world.WorldCamera, {});
  const auto alone = DrawWithout(*world.WorldCamera, others);
  // The body joins the list only after the image of him alone is drawn; from here on it hides
  // everything.
  others.insert(others.end(), body.begin(), body.end());
  const auto nobody = DrawWithout(*world.WorldCamera, others);
  double whole = 0, seen = 0;
  for (size_t i = 0; i < all.size(); ++i) {
    // Where he alone looks the same as nobody, the pixel is background and isn't his.
    if (alone[i] == nobody[i]) continue;
    ++whole;
    // His pixel counts as seen when the full scene shows the same colour there: 1500 such pixels
    // out of 2000 give 0.75.
    seen += all[i] == alone[i];
  }
  return seen / whole;
}

const ScriptValue kSeen("seen", Seen);

}  // namespace
