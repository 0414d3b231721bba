/*
 * Draws the 3D part of a frame: moves cloth and particles on, raises the frame count, then goes
 * through the running cameras by ascending order. A camera with its own target draws into that.
 * The others share one image at the render scale, which a last pass copies to the screen before
 * their labels are drawn. Camera callbacks may remove cameras midway, so cameras are held as Refs
 * and tested again after such calls.
 */
#include "engine/render/render.h"

#include "engine/assets/fields.h"
#include "engine/base/clock.h"
#include "engine/gpu/texture.h"
#include "engine/render/animation.h"
#include "engine/render/cloth.h"
#include "engine/render/label_painter.h"
#include "engine/render/particle_system.h"
#include "engine/render/passes.h"
#include "engine/render/quality.h"
#include "engine/render/sky.h"
#include "engine/render/terrain.h"

namespace engine {

namespace {

int drawnFrames = 0;

std::vector<Ref<Camera>> CamerasInOrder() {
  std::vector<Ref<Camera>> cameras;
  for (Component* c : ClassOf<Camera>().live)
    if (c->Running()) cameras.push_back(static_cast<Camera&>(*c));
  // Stable, so cameras of equal order keep their places from the live list.
  std::ranges::stable_sort(cameras, {}, [](Ref<Camera> c) { return c->order; });
  // What is drawn on the screen before a camera that clears it would never be seen.
  const auto clearsScreen = [](Ref<Camera> c) { return !c->target && c->clear == Camera::Clear::Color; };
  // Searched from the back; base() - 1 is that camera itself, so only those before it can go. With
  // screen A, target B, clearing C and screen D, A is dropped and B, C, D remain.
  const auto lastClear = std::find_if(cameras.rbegin(), cameras.rend(), clearsScreen);
  if (lastClear == cameras.rend()) return cameras;
  const auto wiped =
      std::ranges::remove_if(cameras.begin(), lastClear.base() - 1, [](Ref<Camera> c) { return !c->target; });
  cameras.erase(wiped.begin(), wiped.end());
  return cameras;
}

void AdvanceClothAndParticles() {
  const auto seconds = float(Clock::Delta());
  All<Cloth>([&](Cloth& cloth) {
    if (cloth.Running()) cloth.Advance(seconds);
  });
  All<ParticleSystem>([&](ParticleSystem& system) { system.Advance(seconds); });
}

void DrawLabels(const Camera& camera) {
  static LabelPainter painter;
  painter.Draw(camera);
}

void DrawCamera(Camera& camera, const RenderTexture& target) {
  // These are never freed, as the device may be gone when the program ends.
  static DrawList& list = *new DrawList;
  static ShadowPass& shadows = *new ShadowPass;
  // The callback may destroy the camera, so this Ref must be tested before the reference is used
  // again.
  Ref<Camera> kept = camera;
  Camera::beforeCull(camera);
  if (!kept || !camera.Running()) return;
  list.waitsForTextures = bool(camera.target);  // the screen is drawn again at once, a portrait perhaps never
  // The shadow pass sets its own target while this call's arguments are evaluated, so the camera's
  // target may only be set afterwards.
  list.Build(RenderView(camera), drawnFrames, camera.target ? nullptr : shadows.Draw(camera));
  Gpu::SetTarget(&target);
  Gpu::Clear(camera.background, camera.clear == Camera::Clear::Color);
  list.Draw();
  Camera::afterRender(camera);
}

// The cameras of the screen draw into one target at the render scale; the first of them decides its kind.
const RenderTexture& WorldTarget(const Camera& first) {
  static std::shared_ptr<RenderTexture> target;
  auto kind = first.multisample ? RenderTexture::Kind::Multisampled : RenderTexture::Kind::Plain;
  // A tiny scale still leaves one pixel each way; 1920 x 1080 at 0.5 gives 960 x 540.
  glm::ivec2 size = glm::max(glm::ivec2(Vec2(Gpu::ScreenSize()) * quality.renderScale), glm::ivec2(1));
  if (!target || target->Width() != size.x || target->Height() != size.y || target->GetKind() != kind)
    target = RenderTexture::Make(size.x, size.y, kind);
  return *target;
}

}  // namespace

int Scene3d::DrawnFrames() { return drawnFrames; }

void Scene3d::Draw() {
  AdvanceClothAndParticles();
  ++drawnFrames;
  const RenderTexture* world = nullptr;
  Ref<PostEffect> effect;
  const auto cameras = CamerasInOrder();
  for (Ref<Camera> camera : cameras) {
    if (!camera || !camera->Running()) continue;
    // This copy keeps the target alive until Finish, even if a callback gives the camera another
    // one.
    if (std::shared_ptr<RenderTexture> own = camera->target) {
      DrawCamera(*camera, *own);
      if (camera) DrawLabels(*camera);
      own->Finish();
      continue;
    }
    if (!world) world = &WorldTarget(*camera);
    // With several screen cameras, the last running effect in their order applies to the whole
    // shared image.
    if (auto beside = camera->node().Get<PostEffect>(); beside && beside->Running()) effect = beside;
    DrawCamera(*camera, *world);
  }
  Gpu::SetTarget(nullptr);
  if (!world) return Gpu::Clear(kBlack);
  world->Finish();
  DrawPostPass(*world, effect.get());
  for (Ref<Camera> camera : cameras)
    if (camera && camera->Running() && !camera->target) DrawLabels(*camera);
}

void RegisterScene3d() {
  Register<Camera, PostEffect, Light, MeshRenderer, SkinnedRenderer, Animator, ClipPlayer, Label3d>();
  Register<Terrain, Sky, ParticleSystem, Cloth>();
}

}  // namespace engine
