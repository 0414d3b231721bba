#include "engine/render/render.h"

#include "engine/assets/fields.h"
#include "engine/gpu/texture.h"
#include "engine/render/animation.h"
#include "engine/render/draw_list.h"
#include "engine/render/label_painter.h"

namespace engine {

namespace {

int drawnFrames = 0;

std::vector<Ref<Camera>> CamerasInOrder() {
  std::vector<Ref<Camera>> cameras;
  for (Component* c : ClassOf<Camera>().live)
    if (c->Running()) cameras.push_back(static_cast<Camera&>(*c));
  std::ranges::stable_sort(cameras, {}, [](Ref<Camera> c) { return c->order; });
  return cameras;
}

void DrawCamera(Camera& camera, const RenderTexture& target) {
  static DrawList& list = *new DrawList;  // outlive the device
  static LabelPainter& labels = *new LabelPainter;
  Ref<Camera> kept = camera;
  Camera::beforeCull(camera);
  if (!kept || !camera.Running()) return;
  list.Build(camera, drawnFrames);
  Gpu::SetTarget(&target);
  Gpu::Clear(camera.background, camera.clear == Camera::Clear::Color);
  list.Draw();
  labels.Draw(camera);
  Camera::afterRender(camera);
}

// The world has a picture of its own, which is then stretched over the screen.
const RenderTexture& WorldPicture() {
  static std::shared_ptr<RenderTexture> picture;
  glm::ivec2 size = glm::max(glm::ivec2(Vec2(Gpu::ScreenSize()) * Camera::renderScale), glm::ivec2(1));
  if (!picture || picture->Width() != size.x || picture->Height() != size.y)
    picture = RenderTexture::Make(size.x, size.y);
  return *picture;
}

void ShowOnScreen(const RenderTexture& picture) {
  static GpuProgram program(
      "screen",
      "out vec2 uv;"
      "void main() { uv = vec2(gl_VertexID & 1, gl_VertexID >> 1) * 2.0; gl_Position = vec4(uv * 2.0 - 1.0, 0, 1); }",
      "uniform sampler2D picture; in vec2 uv; out vec4 result;"
      "void main() { result = vec4(texture(picture, uv).rgb, 1); }");
  static GpuMesh whole(4, {});
  static const bool filled =
      (whole.SetVertices(std::span<const std::byte>()), whole.SetIndices(std::vector<uint16_t>{0, 2, 1}), true);
  (void)filled;
  Gpu::SetTarget(nullptr);
  Gpu::SetState({});
  program.Use();
  Gpu::SetTexture(0, &picture);
  whole.Draw(0, 3);
}

}  // namespace

int Scene3d::DrawnFrames() { return drawnFrames; }

void Scene3d::Draw() {
  ++drawnFrames;
  const RenderTexture* world = nullptr;
  for (Ref<Camera> camera : CamerasInOrder()) {
    if (!camera || !camera->Running()) continue;
    std::shared_ptr<RenderTexture> own = camera->target;
    const RenderTexture& target = own ? *own : *(world = &WorldPicture());
    DrawCamera(*camera, target);
    if (own) own->Finish();
  }
  Gpu::SetTarget(nullptr);
  if (!world) return Gpu::Clear(kBlack);
  world->Finish();
  ShowOnScreen(*world);
}

void RegisterScene3d() { Register<Camera, Light, MeshRenderer, SkinnedRenderer, Animator, ClipPlayer, Label3d>(); }

}  // namespace engine
