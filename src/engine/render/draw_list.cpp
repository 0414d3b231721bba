#include "engine/render/draw_list.h"

#include <bit>

#include "engine/base/clock.h"
#include "engine/gpu/texture.h"

namespace engine {

namespace {

constexpr Color kMagenta{1, 0, 1, 1};
constexpr int kBlendedQueue = 3000;

Vec4 ToVec(Color c) { return {c.r, c.g, c.b, c.a}; }

std::array<Vec4, 3> Rows(const Mat4& m) {
  return {Vec4{m[0][0], m[1][0], m[2][0], m[3][0]},
          {m[0][1], m[1][1], m[2][1], m[3][1]},
          {m[0][2], m[1][2], m[2][2], m[3][2]}};
}

// The same object, turned about the vertical until its front looks at the eye.
Mat4 TurnedTo(Vec3 eye, const Mat4& world) {
  Vec3 at(world[3]), back = at - eye;
  Mat4 turned = glm::mat4_cast(Yaw(glm::degrees(std::atan2(back.x, back.z))));
  for (int i = 0; i < 3; ++i) turned[i] *= glm::length(Vec3(world[i]));
  turned[3] = Vec4(at, 1);
  return turned;
}

BlendFactor Factor(float number) { return BlendFactor(uint8_t(glm::clamp(number, 0.f, 255.f))); }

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

// Solid things by program, picture and mesh, so that little changes between draws; blended ones from far to near.
uint64_t OrderOf(int queue, float distance, uint64_t source, unsigned features, const Texture* picture,
                 const void* mesh) {
  uint64_t first = uint64_t(glm::clamp(queue, 0, 65535)) << 48;
  if (queue >= kBlendedQueue) return first | (0xFFFFFFFFu - std::bit_cast<uint32_t>(std::max(distance, 0.f)));
  return first | source << 44 | uint64_t(features) << 40 | uint64_t(picture ? picture->Id() & 0xFFFFF : 0) << 20 |
         (std::hash<const void*>()(mesh) >> 4 & 0xFFFFF);
}

}  // namespace

void DrawList::Build(const Camera& camera, int frame) {
  _items.clear();
  _data.Clear();
  _skins.Clear();
  AddView(camera);
  GatherLights();
  auto each = [&](const ComponentClass& kind, auto add) {
    for (Component* c : kind.live) {
      if (!c->Running()) continue;
      auto& renderer = static_cast<Renderer&>(*c);
      if (renderer.forcedOff || !(camera.layers >> renderer.node().layer & 1)) continue;
      if (!renderer.GetMesh() || !InView(renderer.CullBounds())) continue;
      renderer._seenFrame = frame;
      add(renderer);
    }
  };
  each(ClassOf<MeshRenderer>(), [&](Renderer& r) { Add(r, nullptr); });
  each(ClassOf<SkinnedRenderer>(), [&](Renderer& r) { Add(r, static_cast<SkinnedRenderer*>(&r)); });
  std::ranges::stable_sort(_items, {}, &Item::order);
}

void DrawList::AddView(const Camera& camera) {
  _eye = camera.node().WorldPos();
  _forward = camera.node().Forward();
  ViewBlock view;
  view.viewProjection = camera.Projection() * camera.View();
  view.eye = Vec4(_eye, 1);
  view.fogColor = ToVec(environment.fogColor);
  view.fog = {environment.fogStart, 1 / std::max(environment.fogEnd - environment.fogStart, 0.01f),
              environment.fog ? 1 : 0, 0};
  view.sky = ToVec(environment.skyLight) * environment.lightIntensity;
  view.side = ToVec(environment.sideLight) * environment.lightIntensity;
  view.ground = ToVec(environment.groundLight) * environment.lightIntensity;
  _view = _data.Add(view);

  Mat4 rows = glm::transpose(view.viewProjection);
  for (int i = 0; i < 3; ++i) {
    _planes[size_t(i) * 2] = rows[3] + rows[i];
    _planes[size_t(i) * 2 + 1] = rows[3] - rows[i];
  }
}

bool DrawList::InView(const Box& box) const {
  if (box.Empty()) return false;
  Vec3 center = box.Center(), half = box.Size() * 0.5f;
  return std::ranges::all_of(
      _planes, [&](Vec4 p) { return glm::dot(Vec3(p), center) + glm::dot(glm::abs(Vec3(p)), half) + p.w >= 0; });
}

void DrawList::GatherLights() {
  _lights.clear();
  _lightsOfLayer.fill(0);
  for (Component* c : ClassOf<engine::Light>().live)
    if (auto& light = static_cast<engine::Light&>(*c); light.Running())
      _lights.push_back({light.layers, Vec4(-light.node().Forward(), 0), ToVec(light.color) * light.intensity});
}

size_t DrawList::LightsFor(uint8_t layer) {
  size_t& place = _lightsOfLayer[layer & 31];
  if (place) return place;
  LightsBlock block{};
  size_t count = 0;
  for (const Light& light : _lights)
    if (light.layers >> (layer & 31) & 1 && count < block.color.size()) {
      block.toLight[count] = light.toLight;
      block.color[count++] = light.color;
    }
  return place = _data.Add(block);
}

void DrawList::Add(Renderer& renderer, const SkinnedRenderer* skinned) {
  const MeshBuffers& mesh = BuffersOf(*renderer.GetMesh());
  Item item{.mesh = &mesh, .lights = LightsFor(renderer.node().layer)};
  if (skinned && mesh.bones) {
    item.features = ShaderFeature::Skinned;
    item.bones = _skins.Place(*skinned, mesh.bones, _data);
  }
  for (size_t i = 0; i < mesh.parts.size() && i < renderer.shared.size(); ++i)
    if (renderer.shared[i] && mesh.parts[i].count) {
      item.part = mesh.parts[i];
      AddPart(renderer, i, *renderer.shared[i], item);
    }
}

void DrawList::AddPart(const Renderer& renderer, size_t slot, const Material& m, Item item) {
  const Override* values = nullptr;
  for (auto& [at, o] : renderer._overrides)
    if (at == int(slot) || (at < 0 && !values)) values = &o;

  const ShaderRole& role = m.Role();
  Mat4 world = renderer.node().World();
  if (m.Number(Property::YawBillboard) != 0) world = TurnedTo(_eye, world);
  bool mirrored = glm::determinant(glm::mat3(world)) < 0, faded = renderer._fade < 1;
  Color color = &role == &ErrorShader() ? kMagenta : m.Tint(Property::Color);
  if (values && values->color) color = *values->color;
  color.a *= renderer._fade;
  Vec4 offset =
      m.Vector(Property::UvOffset) + glm::fract(m.Vector(Property::MoveUv) * float(std::fmod(Clock::Game(), 3600.0)));
  if (values && values->uvOffset) offset = Vec4(*values->uvOffset, 0, 0);

  item.material = &m;
  item.state = StateOf(m, faded, mirrored);
  item.picture = values && values->texture ? values->texture.get() : m.GetTexture(Property::MainTexture).get();
  float cutoff = CutoffOf(m);
  Vec4 extra(0);
  if (cutoff > 0) item.features |= ShaderFeature::Cutout;
  if (role.Lists(Property::Overlay)) {
    item.features |= ShaderFeature::Cloak;
    extra = {m.Number(Property::HasOverlay), m.Number(Property::HasEmission), 0, 0};
  }
  if (role.Lists(Property::ShineColor)) {
    item.features |= ShaderFeature::Shine;
    extra = ToVec(m.Tint(Property::ShineColor)) * m.Number(Property::ShineStrength) * m.Number(Property::ShinePulse, 1);
  }
  bool additive = item.state.target == BlendFactor::One;
  Vec4 options(cutoff, item.state.target != BlendFactor::Zero, additive, mirrored ? -1 : 1);
  item.object = _data.Add(ObjectBlock{Rows(world), ToVec(color), offset, options, extra});
  float distance = glm::dot(renderer.Bounds().Center() - _eye, _forward);
  item.order = OrderOf(faded ? std::max(m.queue, kBlendedQueue) : m.queue, distance, uint64_t(role.source),
                       item.features, item.picture, item.mesh);
  _items.push_back(item);
}

void DrawList::Draw() {
  if (_items.empty()) return;
  constexpr size_t kBonesSize = size_t(MeshBuffers::kMostBones) * 3 * sizeof(Vec4);
  _data.Send(kBonesSize);
  _data.Bind(Binding::View, _view, sizeof(ViewBlock));
  const GpuProgram* program = nullptr;
  const Texture* picture = nullptr;
  size_t lights = 0;
  bool first = true;
  for (const Item& item : _items) {
    GpuProgram& wanted = ProgramFor(item.material->Role().source, item.features);
    if (program != &wanted) {
      wanted.Use();
      program = &wanted;
    }
    if (first || picture != item.picture) Gpu::SetTexture(Binding::Picture, picture = item.picture);
    if (item.features & ShaderFeature::Cloak) {
      Gpu::SetTexture(Binding::Overlay, item.material->GetTexture(Property::Overlay).get());
      Gpu::SetTexture(Binding::Emission, item.material->GetTexture(Property::Emission).get());
    }
    Gpu::SetState(item.state);
    if (lights != item.lights) _data.Bind(Binding::Lights, lights = item.lights, sizeof(LightsBlock));
    _data.Bind(Binding::Object, item.object, sizeof(ObjectBlock));
    if (item.features & ShaderFeature::Skinned) _data.Bind(Binding::Bones, item.bones, kBonesSize);
    item.mesh->gpu.Draw(item.part.first, item.part.count);
    first = false;
  }
}

}  // namespace engine
