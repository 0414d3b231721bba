#include "engine/render/passes.h"

#include "engine/gpu/texture.h"
#include "engine/render/quality.h"

namespace engine {

namespace {

constexpr int kShadowMapSizes[] = {512, 768, 1024, 2048};
constexpr float kCasterReach = 60;  // how far towards the sun a tower may stand and still cast its shadow here

const Light* ShadowLight() {
  for (Component* c : ClassOf<Light>().live)
    if (auto& light = static_cast<Light&>(*c); light.Running() && light.shadows) return &light;
  return nullptr;
}

constexpr const char* kWholeScreen = R"(
out vec2 uv;
void main() {
  uv = vec2(gl_VertexID & 1, gl_VertexID >> 1) * 2.0;
  gl_Position = vec4(uv * 2.0 - 1.0, 0.0, 1.0);
}
)";

constexpr const char* kCopy = R"(
uniform sampler2D image;
in vec2 uv;
out vec4 result;
void main() { result = vec4(texture(image, uv).rgb, 1.0); }
)";

// Two more samples give a blurred colour. At a hard edge they lie along it and are mixed in, which smooths its steps;
// elsewhere the colour is pushed away from them, which sharpens faint detail.
constexpr const char* kGrade = R"(
uniform sampler2D image;
uniform vec2 texel;
uniform vec4 edges;  // sharpen, its clamp, anti-alias, dither
uniform vec4 grade;  // saturation, contrast, brightness
in vec2 uv;
out vec4 result;

float Luma(vec3 color) { return dot(color, vec3(0.299, 0.587, 0.114)); }

void main() {
  vec3 center = texture(image, uv).rgb;
  vec2 slope = vec2(dFdx(Luma(center)), dFdy(Luma(center)));
  float edge = smoothstep(0.025, 0.07, length(slope));
  vec2 along = texel * mix(vec2(0.6), vec2(-slope.y, slope.x) * (1.3 / max(length(slope), 1e-4)), step(0.3, edge));
  vec3 detail = center - (texture(image, uv - along).rgb + texture(image, uv + along).rgb) * 0.5;
  float faint = 1.0 - smoothstep(0.015, 0.045, abs(Luma(detail)));  // sharpening more would draw outlines
  vec3 sharpened = clamp(detail * edges.x * faint, -center * edges.y, center * edges.y);
  vec3 color = center + mix(sharpened, detail * (-0.6 * edges.z), smoothstep(0.0, 0.5, edge));
  color = mix(vec3(Luma(color)), color, grade.x);
  color = ((color - 0.5) * grade.y + 0.5) * grade.z;
  float noise = fract(dot(gl_FragCoord.xy, vec2(0.7548777, 0.5698403))) - 0.5;
  result = vec4(color + noise * edges.w * 0.5, 1.0);
}
)";

const GpuMesh& ScreenTriangle() {
  static const auto triangle = [] {
    auto made = std::make_unique<GpuMesh>(4, std::vector<VertexPart>());
    made->SetVertices(std::span<const std::byte>());
    made->SetIndices(std::vector<uint16_t>{0, 2, 1});
    return made;
  }();
  return *triangle;
}

}  // namespace

// The map covers a ball in front of the camera. Its size is fixed and it moves by whole texels, so that the edges of
// shadows do not crawl while the camera moves or turns.
void ShadowPass::Aim(const Camera& camera, const Light& light) {
  const float radius = quality.shadowDistance * 0.75f;
  const Quat rotation = light.node().WorldRot();
  _shadow.light = &light;
  _shadow.depths = _map.get();
  _shadow.texelSize = 2 * radius / float(_map->Width());
  _shadow.depthRange = kCasterReach + 2 * radius;
  Vec3 center = camera.node().WorldPos() + camera.node().Forward() * (quality.shadowDistance * 0.5f);
  Vec3 snapped = glm::round(glm::conjugate(rotation) * center / _shadow.texelSize) * _shadow.texelSize;
  Mat4 projection = glm::ortho(-radius, radius, -radius, radius, 0.f, _shadow.depthRange);
  _shadow.view =
      RenderView(rotation * (snapped - Vec3(0, 0, kCasterReach)), rotation, projection, camera.layers & light.layers);
}

const Shadow* ShadowPass::Draw(const Camera& camera) {
  const Light* light = ShadowLight();
  if (!light || quality.shadows == Quality::Shadows::Off || !(quality.shadowDistance > 0)) {
    _map.reset();
    return nullptr;
  }
  int size = kShadowMapSizes[std::clamp(quality.shadowResolution, 0, 3)];
  if (!_map || _map->Width() != size) _map = RenderTexture::Make(size, size, RenderTexture::Kind::Depth);
  Aim(camera, *light);
  _casters.waitsForTextures = false;
  _casters.BuildCasters(_shadow.view);
  Gpu::SetTarget(_map.get());
  Gpu::Clear(kWhite, false);
  _casters.Draw();
  return &_shadow;
}

void DrawPostPass(const RenderTexture& world, const PostEffect* effect) {
  static GpuProgram copy("copy", kWholeScreen, kCopy);
  static GpuProgram grade("post effect", kWholeScreen, kGrade);
  Gpu::SetTarget(nullptr);
  Gpu::drawKind = DrawKind::Other;
  Gpu::SetState({});
  (effect ? grade : copy).Use();
  if (effect) {
    grade.Set("texel", 1.f / Vec2(world.Width(), world.Height()));
    grade.Set("edges", Vec4(effect->sharpen, effect->sharpenClamp, effect->antiAlias, effect->dither));
    grade.Set("grade", Vec4(effect->saturation, effect->contrast, effect->brightness, 0));
  }
  Gpu::SetTexture(0, &world);
  ScreenTriangle().Draw(0, 3);
}

}  // namespace engine
