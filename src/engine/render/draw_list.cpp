/*
 * Gathers all draws of one pass and then issues them. Build and BuildCasters start with Begin,
 * which drops the last pass and writes the view's block, then let the renderers that are in view
 * submit themselves. Their meshes come through AddMesh, which splits them into parts, and Add
 * settles the state, the queue and the program features of each part. Uniform blocks go into one
 * shared buffer and the draw items hold places in it, so those places hold only until the next
 * Begin. Draw comes last, since it uploads that buffer before it binds anything from it.
 */
#include "engine/render/draw_list.h"

#include "engine/base/clock.h"
#include "engine/base/frame_parts.h"
#include "engine/gpu/texture.h"
#include "engine/render/quality.h"
#include "engine/render/sky.h"
#include "engine/render/terrain.h"

namespace engine {

namespace {

constexpr size_t kMostCopied = 1024;                     // vertices of a mesh that is copied in every frame
// About 628 s. A wave sin(k * t) fits into it whenever k is a multiple of 0.01, as 0.01 * 200 pi =
// 2 pi, so the wrapped time shows no jump.
constexpr double kWavePeriod = 200 * glm::pi<double>();  // the water's waves all repeat after so many seconds

Vec4 ToVec(Color c) { return {c.r, c.g, c.b, c.a}; }

// glm keeps columns, so the transposed matrix yields rows. The fourth row of an affine matrix is
// always 0, 0, 0, 1 and is left out.
std::array<Vec4, 3> Rows(const Mat4& m) {
  Mat4 rows = glm::transpose(m);
  return {rows[0], rows[1], rows[2]};
}

// The same object, turned about the vertical until its front looks at the eye.
Mat4 TurnedTo(Vec3 eye, const Mat4& world) {
  // Only the place and the size of the old matrix survive; its own rotation is dropped. The height
  // difference to the eye plays no part. With the eye at the origin and the object at (3, 0, 3)
  // the angle is atan2(3, 3), 45 degrees.
  Vec3 at(world[3]);
  Vec3 back = at - eye;
  Mat4 turned = glm::mat4_cast(Yaw(glm::degrees(std::atan2(back.x, back.z))));
  for (int i = 0; i < 3; ++i) turned[i] *= glm::length(Vec3(world[i]));
  turned[3] = Vec4(at, 1);
  return turned;
}

// Materials give blend factors as floats. A float outside a byte's range must not be cast, so 300
// becomes 255, and -1 or NaN becomes 0.
BlendFactor Factor(float number) { return BlendFactor(number > 0 ? uint8_t(std::min(number, 255.f)) : 0); }

GpuState StateOf(const Material& m, bool faded, bool mirrored) {
  const ShaderRole& role = m.Role();
  GpuState s{
      .depthTest = true, .depthWrite = m.Number(Property::DepthWrite, role.depthWrite) != 0, .mirrored = mirrored};
  if (role.blended) {
    s.source = BlendFactor::SourceAlpha;
    s.target = role.additive ? BlendFactor::One : BlendFactor::OneMinusSourceAlpha;
  }
  // The role's choice is only the fallback here: a number in the material wins over it.
  s.source = Factor(m.Number(Property::SourceBlend, float(s.source)));
  s.target = Factor(m.Number(Property::TargetBlend, float(s.target)));
  // An opaque part ignores its alpha, so fading would not show. One that blends already keeps its
  // own factors.
  if (faded && s.target == BlendFactor::Zero) {
    s.source = BlendFactor::SourceAlpha;
    s.target = BlendFactor::OneMinusSourceAlpha;
  }
  s.cull = m.Number(Property::Cull, role.bothSides ? 0 : 2) == 0 ? Cull::None : Cull::Back;
  return s;
}

float CutoffOf(const Material& m) {
  const ShaderRole& role = m.Role();
  // 0 stands for no alpha test at all; Add sets the Cutout feature only for values above it.
  if (!role.Lists(Property::Cutoff) || (role.cutoutByKeyword && !m.Keyword("_ALPHATEST_ON"))) return 0;
  return m.Number(Property::Cutoff, role.cutoutByKeyword ? 0.5f : 0.01f);
}

// The main texture is passed in because an override may have replaced the material's own. A slot
// without a texture doesn't hold the part back.
bool TexturesDecoded(const Material& m, const Texture* mainTexture) {
  return std::ranges::all_of(m.Role().textures, [&](const TextureSlot& slot) {
    const Texture* texture = slot.property == Property::MainTexture ? mainTexture : m.GetTexture(slot.property).get();
    return !texture || texture->Decoded();
  });
}

// A blended mesh can't change its place among the others, but when they are small, all of them become one.
bool IsCopied(const Mesh& mesh, const Material& m) {
  // 1024 vertices still pass, 1025 don't. A mesh that fails any of these tests is drawn from its
  // own buffers, see AddMesh.
  return m.Role().source == ShaderSource::Effect && m.queue >= DrawBatches::kBlendedQueue && mesh.Readable() &&
         mesh.triangles.size() == 1 && mesh.weights.empty() && mesh.positions.size() <= kMostCopied;
}

// The time travels in eye.w, wrapped while it is still a double, so that the float stays fine
// after hours. Fog gets the inverse of its length: from 50 to 250 that is 1 / 200 = 0.005. The
// lower bound of 0.01 avoids a division by zero when start and end coincide.
ViewBlock BlockOf(const RenderView& view, const Shadow* shadow) {
  const Environment& e = environment;
  ViewBlock block{
      .viewProjection = view.ViewProjection(),
      .eye = Vec4(view.Eye(), float(std::fmod(Clock::Game(), kWavePeriod))),
      .fogColor = ToVec(e.fogColor),
      .fog = {e.fogStart, 1 / std::max(e.fogEnd - e.fogStart, 0.01f), e.fog ? 1 : 0, e.kMeltsFrom},
      .sky = ToVec(e.skyLight) * e.lightIntensity,
      .side = ToVec(e.sideLight) * e.lightIntensity,
      .ground = ToVec(e.groundLight) * e.lightIntensity,
      .sight = view.Sight(),
  };
  if (const Sky* sky = Sky::Shown()) {
    // Stored as the middle and half the difference, so that middle plus or minus half gives both
    // ends. Haze 0.2 and sunward haze 0.6 become 0.4 and 0.2.
    block.fogColor = (ToVec(sky->haze) + ToVec(sky->sunwardHaze)) * 0.5f;
    block.fogSunward = (ToVec(sky->sunwardHaze) - ToVec(sky->haze)) * 0.5f;
    block.sunward = Vec4(sky->node().Forward(), 0);
  }
  if (!shadow) return block;
  constexpr float kFilterTexels = 4;
  const Light& sun = *shadow->light;
  block.toShadowMap = shadow->view.ViewProjection();
  // The normal bias is scaled by the width of the filter in metres: 0.4 with texels of 0.05 m
  // gives 0.4 * 4 * 0.05 = 0.08 m. The depth bias becomes a share of the depth range.
  block.shadow = {sun.shadowStrength, sun.shadowNormalBias * kFilterTexels * shadow->texelSize,
                  sun.shadowBias / shadow->depthRange, 0};
  return block;
}

// As narrow as the way on which the programs let things give way, and a little longer.
std::optional<RenderView> WayToSubject(const RenderView& view) {
  constexpr float kWidest = 3, kNearClip = 0.01f;
  const Vec4 sight = view.Sight();
  // Without a distance to a subject there is no way to keep clear, and Add then never sets
  // GivesWay.
  if (sight.w <= 0) return std::nullopt;
  // A box 6 wide and high that starts at the eye. With a subject 10 away it ends at 13.
  const Mat4 projection = glm::ortho(-kWidest, kWidest, -kWidest, kWidest, kNearClip, sight.w + kWidest);
  return RenderView(view.Eye(), LookRotation(Vec3(sight)), projection, ~0u);
}

}  // namespace

void DrawList::Begin(const RenderView& view, const Shadow* shadow, bool castersOnly) {
  _batches.Clear();
  _looks.clear();
  _data.Clear();
  _skins.Clear();
  // The old places point into data that was just cleared, so each layer must make its block anew.
  _lightsOfLayer.fill({});
  _view = view;
  _wayToSubject = castersOnly ? std::nullopt : WayToSubject(view);
  // Only the address is kept, so the caller's Shadow has to live until Draw is done.
  _shadow = shadow;
  _castersOnly = castersOnly;
  // Must be the first block added: LightsFor takes place 0 for "not made yet", so no block of
  // lights may lie there.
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
    // BuildCasters leaves this mark alone, so a renderer of which only the shadow is needed
    // doesn't count as seen.
    renderer._seenFrame = frame;
    renderer.Submit(*this);
  }
  // Terrains are tested for their layer only, not for their bounds.
  for (Component* c : ClassOf<Terrain>().live)
    if (c->Running() && view.SeesLayer(c->node().layer)) static_cast<Terrain&>(*c).Submit(*this);
  _batches.Finish(_data);
}

void DrawList::BuildCasters(const RenderView& view) {
  const FramePartTimer timer(FramePart::Culling);
  Begin(view, nullptr, true);
  for (Component* c : ClassOf<Renderer>().live)
    if (auto& renderer = static_cast<Renderer&>(*c); renderer.castShadows && InView(renderer)) renderer.Submit(*this);
  _batches.Finish(_data);
}

const DrawList::Lights& DrawList::LightsFor(uint8_t layer) {
  // Made at the first request of a layer and reused for the rest of the pass. The mask keeps the
  // index inside the 32 entries.
  Lights& lights = _lightsOfLayer[layer & 31];
  if (lights.place) return lights;
  LightsBlock block{};
  for (Component* c : ClassOf<Light>().live) {
    auto& light = static_cast<Light&>(*c);
    // Once the block is full, further lights are left out in the order of the live list.
    if (!light.Running() || !(light.layers >> (layer & 31) & 1) || lights.count == block.color.size()) continue;
    // The fourth number is 1 for the one light that the shadow map belongs to, and 0 for the
    // others.
    block.toLight[lights.count] = Vec4(-light.node().Forward(), _shadow && _shadow->light == &light);
    block.color[lights.count++] = ToVec(light.color) * light.intensity;
  }
  // Added even when no light shines on the layer, so that the place is set and the search isn't
  // repeated.
  lights.place = _data.Add(block);
  return lights;
}

size_t DrawList::PlaceOf(const MaterialBlock& block) {
  // Equal blocks share one place, so parts that look alike refer to the same data.
  auto known = std::ranges::find(_looks, block, &std::pair<MaterialBlock, size_t>::first);
  if (known == _looks.end()) known = _looks.insert(known, {block, _data.Add(block)});
  return known->second;
}

void DrawList::AddMesh(const Renderer& renderer, const Mesh& mesh, const Mat4* world, const SkinnedRenderer* skin) {
  MeshPart part{.world = world,
                .bounds = renderer.Bounds(),
                .layer = renderer.node().layer,
                .receiveShadows = renderer.receiveShadows,
                .givesWay = renderer.givesWay,
                .fade = renderer._fade};
  size_t count = 1;
  // Exactly one of small and mesh gets set. A small mesh never asks for GPU buffers here.
  if (renderer.shared.size() == 1 && renderer.shared[0] && IsCopied(mesh, *renderer.shared[0])) {
    part.small = &mesh;
  } else {
    part.mesh = &BuffersOf(mesh);
    count = part.mesh->parts.size();
    if (skin && part.mesh->bones) part.bones = _skins.Place(*skin, part.mesh->bones, _data);
  }
  // The shorter list decides: three sub-meshes with two materials give two parts.
  for (; part.part < count && part.part < renderer.shared.size(); ++part.part) {
    part.material = renderer.shared[part.part].get();
    part.values = nullptr;
    // Values for this very slot win over those with a negative slot, which hold for all parts,
    // whichever comes first. With red for -1 and blue for 1, part 0 is red and part 1 blue.
    for (auto& [slot, values] : renderer._overrides)
      if (slot == int(part.part) || (slot < 0 && !part.values)) part.values = &values;
    if (part.material && (part.small || part.mesh->parts[part.part].count)) Add(part);
  }
}

ObjectBlock DrawList::ObjectOf(const MeshPart& part, const Mat4& world) const {
  const Material& m = *part.material;
  Color color = m.Tint(Property::Color);
  // Replaced before the fade is applied, so an overridden color fades too.
  if (part.values && part.values->color) color = *part.values->color;
  color.a *= part.fade;
  Vec2 offset(m.Vector(Property::UvOffset));
  // Whole turns of the texture don't show, so only the fraction is kept, in doubles: 0.1 per
  // second after 3605 s is 360.5, thus 0.5.
  if (m.Has(Property::MoveUv)) offset += Vec2(glm::fract(glm::dvec4(m.Vector(Property::MoveUv)) * Clock::Game()));
  if (part.values && part.values->uvOffset) offset = *part.values->uvOffset;
  return {.world = Rows(world), .color = ToVec(color), .uv = offset, .cutoff = CutoffOf(m)};
}

void DrawList::AddLighting(const MeshPart& part, DrawItem& item) {
  if (item.source == ShaderSource::Effect) return;
  const Lights& lights = LightsFor(part.layer);
  item.lights = lights.place;
  if (lights.count > 1) item.features |= ShaderFeature::SeveralLights;
  // Parts outside the shadow map's view are spared the lookup.
  if (_shadow && part.receiveShadows && _shadow->view.Sees(part.bounds)) item.features |= ShaderFeature::Shadowed;
}

void DrawList::Add(const MeshPart& part) {
  const Material& m = *part.material;
  const ShaderRole& role = m.Role();
  if (_castersOnly && role.source == ShaderSource::Effect) return;
  const bool faded = part.fade < 1;
  Mat4 world = part.world ? *part.world : Mat4(1);
  // Vertices in world space have no pivot to turn about, so they are left as they are.
  if (part.world && m.Number(Property::YawBillboard) != 0) world = TurnedTo(_view.Eye(), world);
  // A negative determinant, as from the scale (-1, 1, 1), reverses the winding, and culling would
  // otherwise take the wrong side.
  const bool mirrored = role.source != ShaderSource::Effect && glm::determinant(glm::mat3(world)) < 0;
  const ObjectBlock object = ObjectOf(part, world);
  DrawItem item{.queue = faded ? std::max(m.queue, DrawBatches::kBlendedQueue) : m.queue,
                .depth = _view.DepthOf(part.bounds.Center()),
                .mesh = part.mesh,
                .part = part.mesh ? part.mesh->parts[part.part] : MeshBuffers::Part{},
                .small = part.small,
                .material = &m,
                .mainTexture = m.GetTexture(Property::MainTexture).get(),
                .state = StateOf(m, faded, mirrored),
                .source = _castersOnly ? ShaderSource::Depth : role.source,
                .features = _castersOnly ? 0 : role.features,
                .bones = part.bones.value_or(0)};
  // Judged by the final state, not by the role, since a material's numbers or a fade can change
  // it. A fading part thus casts no shadow.
  const bool blended = item.state.target != BlendFactor::Zero;
  if (_castersOnly && blended) return;
  // Has to come before the texture test, which must wait for the texture that is really drawn.
  if (part.values && part.values->texture) item.mainTexture = part.values->texture.get();
  if (!waitsForTextures && !TexturesDecoded(m, item.mainTexture)) return;
  // What stands where the fog ends melts into the sky. The far plane alone would cut it anew in each turn.
  if (!blended && !(role.features & ShaderFeature::Backdrop) && _view.FogEndsIn(part.bounds)) {
    // The last queue before the blended ones, so that the opaque things behind are drawn already.
    // The flag blended stays false, and so the look below remains that of an opaque part.
    item.queue = std::max(item.queue, DrawBatches::kBlendedQueue - 1);
    item.state.source = BlendFactor::SourceAlpha;
    item.state.target = BlendFactor::OneMinusSourceAlpha;
  }
  if (part.bones) item.features |= ShaderFeature::Skinned;
  if (object.cutoff > 0) item.features |= ShaderFeature::Cutout;
  // Programs that may leave pixels out cost more, as the GPU can't tell early what they hide.
  const bool light = blended && role.source == ShaderSource::Effect;
  // Skinned parts never give way, as they may be the very body that the camera follows.
  const bool ofBody = part.bones || !part.givesWay;
  if (_wayToSubject && role.givesWay && !ofBody && !light && _wayToSubject->Sees(part.bounds))
    item.features |= ShaderFeature::GivesWay;
  if (_castersOnly) {
    if (object.cutoff <= 0) item.mainTexture = nullptr;  // nothing reads it
  } else {
    item.look = PlaceOf({.values = role.values ? role.values(m) : ShaderValues{},
                         .blended = blended ? 1.f : 0.f,
                         .additive = item.state.target == BlendFactor::One ? 1.f : 0.f});
    AddLighting(part, item);
  }
  _batches.Add(item, object);
}

void DrawList::Draw() {
  if (_batches.Empty()) return;
  _data.Send(DrawBatches::kLongestBlock);
  _data.Bind(BlockBinding::View, _viewBlock, sizeof(ViewBlock));
  // Bound once for the whole pass; the Shadowed feature decides which parts use it.
  if (_shadow) Gpu::SetTexture(kShadowMapUnit, _shadow->depths);
  _batches.Draw(_data);
}

}  // namespace engine
