#include "engine/render/draw_list.h"

#include <bit>

#include "engine/base/clock.h"
#include "engine/base/frame_parts.h"
#include "engine/gpu/texture.h"
#include "engine/render/quality.h"
#include "engine/render/sky.h"
#include "engine/render/terrain.h"

namespace engine {

namespace {

constexpr Color kMagenta{1, 0, 1, 1};
constexpr int kBlendedQueue = 3000;
constexpr double kWavePeriod = 200 * glm::pi<double>();  // the water's waves all repeat after so many seconds

Vec4 ToVec(Color c) { return {c.r, c.g, c.b, c.a}; }

std::array<Vec4, 3> Rows(const Mat4& m) {
  Mat4 rows = glm::transpose(m);
  return {rows[0], rows[1], rows[2]};
}

// The same object, turned about the vertical until its front looks at the eye.
Mat4 TurnedTo(Vec3 eye, const Mat4& world) {
  Vec3 at(world[3]);
  Vec3 back = at - eye;
  Mat4 turned = glm::mat4_cast(Yaw(glm::degrees(std::atan2(back.x, back.z))));
  for (int i = 0; i < 3; ++i) turned[i] *= glm::length(Vec3(world[i]));
  turned[3] = Vec4(at, 1);
  return turned;
}

BlendFactor Factor(float number) { return BlendFactor(number > 0 ? uint8_t(std::min(number, 255.f)) : 0); }

GpuState StateOf(const Material& m, bool faded, bool mirrored) {
  const ShaderRole& role = m.Role();
  GpuState s{
      .depthTest = true, .depthWrite = m.Number(Property::DepthWrite, role.depthWrite) != 0, .mirrored = mirrored};
  if (role.blended) {
    s.source = BlendFactor::SourceAlpha;
    s.target = role.additive ? BlendFactor::One : BlendFactor::OneMinusSourceAlpha;
  }
  s.source = Factor(m.Number(Property::SourceBlend, float(s.source)));
  s.target = Factor(m.Number(Property::TargetBlend, float(s.target)));
  if (faded && s.target == BlendFactor::Zero) {
    s.source = BlendFactor::SourceAlpha;
    s.target = BlendFactor::OneMinusSourceAlpha;
  }
  s.cull = m.Number(Property::Cull, role.bothSides ? 0 : 2) == 0 ? Cull::None : Cull::Back;
  return s;
}

float CutoffOf(const Material& m) {
  const ShaderRole& role = m.Role();
  if (!role.Lists(Property::Cutoff) || (role.cutoutByKeyword && !m.Keyword("_ALPHATEST_ON"))) return 0;
  return m.Number(Property::Cutoff, role.cutoutByKeyword ? 0.5f : 0.01f);
}

bool TexturesDecoded(const Material& m, const Texture* mainTexture) {
  return std::ranges::all_of(m.Role().textures, [&](const TextureSlot& slot) {
    const Texture* texture = slot.property == Property::MainTexture ? mainTexture : m.GetTexture(slot.property).get();
    return !texture || texture->Decoded();
  });
}

// Blended draws go from far to near. Solid ones go by program and texture, so that little changes between draws, and
// within those from near to far, so that hidden pixels are not shaded.
uint64_t OrderOf(int queue, float depth, ShaderSource source, unsigned features, const Texture* texture) {
  uint64_t first = uint64_t(glm::clamp(queue, 0, 65535)) << 48;
  uint32_t distance = std::bit_cast<uint32_t>(depth > 0 ? depth : 0.f);
  if (queue >= kBlendedQueue) return first | ~distance;
  uint64_t textureId = texture ? texture->Id() & 0xFFFFF : 0;
  return first | uint64_t(source) << 44 | uint64_t(features) << 36 | textureId << 16 | distance >> 16;
}

ViewBlock BlockOf(const RenderView& view, const Shadow* shadow) {
  const Environment& e = environment;
  ViewBlock block{
      .viewProjection = view.ViewProjection(),
      .eye = Vec4(view.Eye(), float(std::fmod(Clock::Game(), kWavePeriod))),
      .fogColor = ToVec(e.fogColor),
      .fog = {e.fogStart, 1 / std::max(e.fogEnd - e.fogStart, 0.01f), e.fog ? 1 : 0, 0},
      .sky = ToVec(e.skyLight) * e.lightIntensity,
      .side = ToVec(e.sideLight) * e.lightIntensity,
      .ground = ToVec(e.groundLight) * e.lightIntensity,
      .sight = view.Sight(),
  };
  if (const Sky* sky = Sky::Shown()) {
    block.fogColor = (ToVec(sky->haze) + ToVec(sky->sunwardHaze)) * 0.5f;
    block.fogSunward = (ToVec(sky->sunwardHaze) - ToVec(sky->haze)) * 0.5f;
    block.sunward = Vec4(sky->node().Forward(), 0);
  }
  if (!shadow) return block;
  constexpr float kFilterTexels = 4;
  const Light& sun = *shadow->light;
  block.toShadowMap = shadow->view.ViewProjection();
  block.shadow = {sun.shadowStrength, sun.shadowNormalBias * kFilterTexels * shadow->texelSize,
                  sun.shadowBias / shadow->depthRange, 0};
  return block;
}

}  // namespace

RenderView::RenderView(const Camera& camera)
    : RenderView(camera.node().WorldPos(), camera.node().WorldRot(), camera.Projection(), camera.layers) {
  if (!camera.subject) return;
  constexpr Vec3 kMiddle{0, 0.95f, 0};  // of a person who stands there
  const Vec3 way = camera.subject->WorldPos() + kMiddle - _eye;
  if (const float length = glm::length(way); length > 0) _sight = Vec4(way / length, length);
}

RenderView::RenderView(Vec3 eye, Quat rotation, const Mat4& projection, uint32_t layers)
    : _eye(eye), _axes(glm::mat3_cast(rotation)), _heightPerDepth(2 / projection[1][1]), _layers(layers) {
  _viewProjection = projection * glm::translate(Mat4(glm::transpose(_axes)), -eye);
  Mat4 rows = glm::transpose(_viewProjection);
  for (int i = 0; i < 3; ++i) {
    _planes[size_t(i) * 2] = rows[3] + rows[i];
    _planes[size_t(i) * 2 + 1] = rows[3] - rows[i];
  }
}

bool RenderView::Sees(const Box& box) const {
  if (box.Empty()) return false;
  Vec3 center = box.Center();
  Vec3 half = box.Size() * 0.5f;
  return std::ranges::all_of(
      _planes, [&](Vec4 p) { return glm::dot(Vec3(p), center) + glm::dot(glm::abs(Vec3(p)), half) + p.w >= 0; });
}

void DrawList::Begin(const RenderView& view, const Shadow* shadow, bool castersOnly) {
  _items.clear();
  _data.Clear();
  _skins.Clear();
  _lightsOfLayer.fill({});
  _view = view;
  _shadow = shadow;
  _castersOnly = castersOnly;
  _viewBlock = _data.Add(BlockOf(view, shadow));
}

bool DrawList::InView(const Renderer& renderer) const {
  return renderer.Running() && !renderer.forcedOff && _view.SeesLayer(renderer.node().layer) &&
         _view.Sees(renderer.CullBounds());
}

void DrawList::Build(const RenderView& view, int frame, const Shadow* shadow) {
  const FramePartTimer timer(FramePart::Culling);
  Begin(view, shadow, false);
  for (Component* c : ClassOf<Renderer>().live) {
    auto& renderer = static_cast<Renderer&>(*c);
    if (!InView(renderer)) continue;
    renderer._seenFrame = frame;
    renderer.Submit(*this);
  }
  for (Component* c : ClassOf<Terrain>().live)
    if (c->Running() && view.SeesLayer(c->node().layer)) static_cast<Terrain&>(*c).Submit(*this);
  Sort();
}

void DrawList::BuildCasters(const RenderView& view) {
  const FramePartTimer timer(FramePart::Culling);
  Begin(view, nullptr, true);
  for (Component* c : ClassOf<Renderer>().live)
    if (auto& renderer = static_cast<Renderer&>(*c); renderer.castShadows && InView(renderer)) renderer.Submit(*this);
  Sort();
}

void DrawList::Sort() {
  _sorted.clear();
  for (uint32_t i = 0; i < _items.size(); ++i) _sorted.emplace_back(_items[i].order, i);
  std::ranges::sort(_sorted);
}

const DrawList::Lights& DrawList::LightsFor(uint8_t layer) {
  Lights& lights = _lightsOfLayer[layer & 31];
  if (lights.place) return lights;
  LightsBlock block{};
  for (Component* c : ClassOf<Light>().live) {
    auto& light = static_cast<Light&>(*c);
    if (!light.Running() || !(light.layers >> (layer & 31) & 1) || lights.count == block.color.size()) continue;
    block.toLight[lights.count] = Vec4(-light.node().Forward(), _shadow && _shadow->light == &light);
    block.color[lights.count++] = ToVec(light.color) * light.intensity;
  }
  lights.place = _data.Add(block);
  return lights;
}

void DrawList::AddMesh(const Renderer& renderer, const Mesh& mesh, const Mat4* world, const SkinnedRenderer* skin) {
  const MeshBuffers& buffers = BuffersOf(mesh);
  DrawCall call{.mesh = &buffers,
                .world = world,
                .bounds = renderer.Bounds(),
                .layer = renderer.node().layer,
                .receiveShadows = renderer.receiveShadows,
                .fade = renderer._fade};
  if (skin && buffers.bones) call.bones = _skins.Place(*skin, buffers.bones, _data);
  for (; call.part < buffers.parts.size() && call.part < renderer.shared.size(); ++call.part) {
    call.material = renderer.shared[call.part].get();
    call.values = nullptr;
    for (auto& [slot, values] : renderer._overrides)
      if (slot == int(call.part) || (slot < 0 && !call.values)) call.values = &values;
    if (call.material && buffers.parts[call.part].count) Add(call);
  }
}

ObjectBlock DrawList::ObjectOf(const DrawCall& call) const {
  const Material& m = *call.material;
  Mat4 world = call.world ? *call.world : Mat4(1);
  if (call.world && m.Number(Property::YawBillboard) != 0) world = TurnedTo(_view.Eye(), world);
  Color color = &m.Role() == &ErrorShader() ? kMagenta : m.Tint(Property::Color);
  if (call.values && call.values->color) color = *call.values->color;
  color.a *= call.fade;
  Vec4 offset = m.Vector(Property::UvOffset);
  if (m.Has(Property::MoveUv)) offset += Vec4(glm::fract(glm::dvec4(m.Vector(Property::MoveUv)) * Clock::Game()));
  if (call.values && call.values->uvOffset) offset = Vec4(*call.values->uvOffset, 0, 0);
  return {.world = Rows(world),
          .color = ToVec(color),
          .uv = offset,
          .cutoff = CutoffOf(m),
          .handedness = glm::determinant(glm::mat3(world)) < 0 ? -1.f : 1.f,
          .values = m.Role().values ? m.Role().values(m) : ShaderValues{}};
}

void DrawList::AddLighting(const DrawCall& call, Item& item) {
  const Lights& lights = LightsFor(call.layer);
  item.lights = lights.place;
  if (item.source == ShaderSource::Effect) return;
  if (lights.count > 1) item.features |= ShaderFeature::SeveralLights;
  if (_shadow && call.receiveShadows && _shadow->view.Sees(call.bounds)) item.features |= ShaderFeature::Shadowed;
}

void DrawList::Add(const DrawCall& call) {
  const Material& m = *call.material;
  const bool faded = call.fade < 1;
  ObjectBlock object = ObjectOf(call);
  Item item{.mesh = call.mesh,
            .part = call.mesh->parts[call.part],
            .material = &m,
            .mainTexture = m.GetTexture(Property::MainTexture).get(),
            .state = StateOf(m, faded, object.handedness < 0),
            .source = _castersOnly ? ShaderSource::Depth : m.Role().source,
            .features = _castersOnly ? 0 : m.Role().features,
            .bones = call.bones.value_or(0)};
  object.blended = item.state.target != BlendFactor::Zero;
  object.additive = item.state.target == BlendFactor::One;
  if (_castersOnly && (object.blended != 0 || m.Role().source == ShaderSource::Effect)) return;
  if (call.values && call.values->texture) item.mainTexture = call.values->texture.get();
  if (!waitsForTextures && !TexturesDecoded(m, item.mainTexture)) return;
  if (call.bones) item.features |= ShaderFeature::Skinned;
  if (object.cutoff > 0) item.features |= ShaderFeature::Cutout;
  if (!_castersOnly) AddLighting(call, item);
  item.object = _data.Add(object);
  item.order = OrderOf(faded ? std::max(m.queue, kBlendedQueue) : m.queue, _view.DepthOf(call.bounds.Center()),
                       item.source, item.features, item.mainTexture);
  _items.push_back(item);
}

void DrawList::BindTextures(const Item& item, BoundTextures& bound) {
  std::span<const TextureSlot> slots = item.material->Role().textures;
  for (size_t unit = 0; unit < slots.size(); ++unit) {
    const TextureSlot& slot = slots[unit];
    const Texture* texture =
        slot.property == Property::MainTexture ? item.mainTexture : item.material->GetTexture(slot.property).get();
    if (std::exchange(bound[unit], texture) == texture) continue;
    const int mipLimit = slot.kind == TextureSlot::Map ? 0 : quality.textureMipLimit;
    if (slot.kind == TextureSlot::Layers)
      Gpu::SetTextureLayers(int(unit), texture, mipLimit);
    else
      Gpu::SetTexture(int(unit), texture, mipLimit);
  }
}

void DrawList::Draw() {
  if (_items.empty()) return;
  constexpr size_t kBonesSize = size_t(MeshBuffers::kMostBones) * 3 * sizeof(Vec4);
  _data.Send(kBonesSize);
  _data.Bind(BlockBinding::View, _viewBlock, sizeof(ViewBlock));
  if (_shadow) Gpu::SetTexture(kShadowMapUnit, _shadow->depths);
  const Item* last = nullptr;
  BoundTextures bound;
  for (auto [order, index] : _sorted) {
    const Item& item = _items[index];
    if (!last || last->source != item.source || last->features != item.features) {
      ProgramFor(item.source, item.features).Use();
      bound = {};
    }
    BindTextures(item, bound);
    Gpu::SetState(item.state);
    if (item.lights && (!last || last->lights != item.lights))
      _data.Bind(BlockBinding::Lights, item.lights, sizeof(LightsBlock));
    _data.Bind(BlockBinding::Object, item.object, sizeof(ObjectBlock));
    if (item.features & ShaderFeature::Skinned) _data.Bind(BlockBinding::Bones, item.bones, kBonesSize);
    item.mesh->gpu.Draw(item.part.first, item.part.count);
    last = &item;
  }
}

}  // namespace engine
