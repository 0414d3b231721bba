/*
 * Simulates particles on the CPU and draws them as one mesh of camera-facing quads. Advance makes
 * a step: it drops everything while the object is inactive; otherwise it starts if that is due,
 * ages and moves the living, emits what time, distance and bursts bring, and measures the box.
 * Submit then writes _quads for the view at hand, so another view fills them again. Particles are
 * stored in the space that `space` names, and emission, gravity, bounds and drawing each convert
 * for it.
 */
#include "engine/render/particle_system.h"

#include "engine/assets/fields.h"
#include "engine/render/draw_list.h"

namespace engine {

namespace {

constexpr float kGravity = 9.81f;
constexpr int kMostParticles = 10'000;  // of one system, whatever its file says
constexpr int kMostFrames = 64;         // along a side of the texture
// Keeps the divisor above 0 where age is divided by lifetime and where the cycle is wrapped by
// fmod.
constexpr float kShortest = 0.001f;     // lifetime and duration

float Mix(float a, float b, float share) { return a + (b - a) * share; }
Color Mix(Color a, Color b, float share) {
  return {Mix(a.r, b.r, share), Mix(a.g, b.g, share), Mix(a.b, b.b, share), Mix(a.a, b.a, share)};
}

// Linear between neighbouring keys, constant before the first and after the last. `next` is the
// first key later than t, so its distance from the key before is above 0. With value 1 at t = 0
// and 3 at t = 1, t = 0.25 gives 1.5.
template <class Key, class Value>
Value Evaluate(const std::vector<Key>& keys, Value Key::*value, float t, Value otherwise) {
  if (keys.empty()) return otherwise;
  auto next = std::ranges::find_if(keys, [&](const Key& key) { return key.t > t; });
  if (next == keys.begin()) return keys.front().*value;
  if (next == keys.end()) return keys.back().*value;
  const Key& last = *(next - 1);
  return Mix(last.*value, (*next).*value, (t - last.t) / (next->t - last.t));
}

Rect FrameAt(float t, int columns, int rows) {
  glm::ivec2 grid = glm::clamp(glm::ivec2(columns, rows), 1, kMostFrames);
  // The min keeps the last frame when the product rounds up to the number of frames.
  int frame = std::min(int(t * float(grid.x * grid.y)), grid.x * grid.y - 1);
  Vec2 size = 1.f / Vec2(grid);
  // Frames count from the top but v from the bottom, so the row is flipped. With 4 columns and 2
  // rows, t = 0.5 is frame 4: position (0, 0), size (0.25, 0.5).
  return {Vec2(frame % grid.x, grid.y - 1 - frame / grid.x) * size, size};
}

// Particles grow and shrink with their object.
float ScaleOf(const Node& node) {
  Vec3 scale = node.WorldScale();
  return (scale.x + scale.y + scale.z) / 3;
}

// Only their number decides the triangles.
void SetQuadCount(Mesh& mesh, size_t quads) {
  mesh.triangles.resize(1);
  // Edit() would renew the version and have the same indices sent again.
  if (mesh.triangles[0].size() == quads * 6) return;
  auto& indices = mesh.triangles[0].Edit();
  indices.clear();
  for (uint32_t first = 0; first < quads * 4; first += 4)
    indices.insert(indices.end(), {first, first + 1, first + 2, first, first + 2, first + 3});
}

}  // namespace

void ParticleSystem::Begin() {
  _wasActive = node().Active();
  // A system that is still emitting goes on with its cycle; Play does not restart it.
  if (_emitting) return;
  _emitting = true;
  _burstDue = true;
  _time = 0;
  _owed = 0;
  // The way the object went while it was inactive would otherwise count for ratePerMetre, and
  // leave a trail.
  _lastPosition = node().WorldPos();
}

void ParticleSystem::Play() {
  node().Each<ParticleSystem>([](ParticleSystem& system) { system.Begin(); }, Inactive::No);
}

void ParticleSystem::Stop(Live live) {
  node().Each<ParticleSystem>([](ParticleSystem& system) {
    system._emitting = false;
    system._wasActive = system.node().Active();  // so that a start that is still due does not undo this
  });
  if (live == Live::Clear) Clear();
}

void ParticleSystem::Clear() {
  node().Each<ParticleSystem>([](ParticleSystem& system) {
    system._particles.clear();
    system._box = {};
  });
}

bool ParticleSystem::IsPlaying() const {
  // The last term covers a start that is due but waits for the next Advance.
  return node().Active() && (_emitting || !_particles.empty() || (playOnStart && !_wasActive));
}

void ParticleSystem::Advance(float seconds) {
  if (!node().Active()) {
    _particles.clear();
    _box = {};
    _emitting = false;
    // Lets the next active step see a fresh activation and start again if playOnStart is set.
    _wasActive = false;
    return;
  }
  if (!std::exchange(_wasActive, true) && playOnStart) Begin();
  // Runs before the emission, so new particles are first drawn at age 0 and where they were born.
  MoveParticles(seconds);
  Vec3 moved = node().WorldPos() - std::exchange(_lastPosition, node().WorldPos());
  float due = _emitting ? DueInStep(seconds, glm::length(moved)) : 0;
  // Negative when maxParticles was lowered below the living count; `count` is then negative too
  // and the loop does not run. Limiting `due` while it is still a float keeps a huge rate from
  // overflowing the int.
  int room = std::clamp(maxParticles, 0, kMostParticles) - Count();
  int count = due > 0 ? int(std::min(due, float(room))) : 0;
  // Spreads the new ones back along the way of this step: after 2 m with 4 due, they are shifted
  // by 0, 0.5, 1 and 1.5 m. Emit uses the shift in world space alone, since local particles travel
  // with the object.
  for (int i = 0; i < count; ++i) Emit(-moved * (float(i) / float(count)));  // a trail has no gaps
  _box = {};
  for (const Particle& particle : _particles) _box.Add(particle.position);
}

void ParticleSystem::MoveParticles(float seconds) {
  for (Particle& particle : _particles) particle.age += seconds;
  // Written as a negation so that a NaN age or lifetime also removes the particle.
  std::erase_if(_particles, [](const Particle& particle) { return !(particle.age < particle.lifetime); });
  if (_particles.empty()) return;
  Vec3 pull(0, -kGravity * gravity, 0);
  // Local particles turn with the object, so the pull is turned back by its rotation to point down
  // in the world.
  if (space == Space::Local) pull = glm::conjugate(node().WorldRot()) * pull;
  for (Particle& particle : _particles) {
    particle.velocity += pull * seconds;
    // The system's own velocity is added afresh in each step and not stored in the particle, so
    // changing it affects the living at once.
    particle.position += (particle.velocity + velocity) * seconds;
  }
}

// Moves the cycle on, and tells how many whole particles the step brings.
float ParticleSystem::DueInStep(float seconds, float metres) {
  float cycle = std::max(duration, kShortest);
  // Without loop, the steady rate ends with the cycle: if 0.1 s are left, a step of 0.5 s counts
  // as 0.1 s.
  float emitting = loop ? seconds : std::min(seconds, cycle - _time);
  float bursts = std::exchange(_burstDue, false) ? float(burst) : 0;
  _time += seconds;
  if (_time >= cycle) {
    // Keeps what ran over, so cycles do not drift. A step longer than several cycles still makes
    // just one burst due, and that comes with the next step.
    _time = std::fmod(_time, cycle);
    _emitting = loop;
    _burstDue = loop;
  }
  float steady = _owed + rate * emitting + ratePerMetre * metres;
  // A rate that is not finite must not reach _owed, where it would spoil all later steps. With
  // emission off the cycle still runs on, and a burst that was due is lost.
  if (!emission || !std::isfinite(steady)) return 0;
  // At rate 10 and steps of 0.016 s, 0.16 is added each time; the seventh step reaches 1.12, emits
  // one and keeps 0.12.
  _owed = steady - std::floor(steady);
  return std::floor(steady) + bursts;
}

float ParticleSystem::Between(Vec2 range) { return Mix(range.x, range.y, float(_random.Unit())); }

Vec3 ParticleSystem::RandomDirection() {
  // A height drawn evenly from -1 to 1 gives directions spread evenly over the sphere; two even
  // angles would crowd them at the poles.
  float y = Between({-1, 1});
  float turn = Between({0, glm::two_pi<float>()});
  float ring = std::sqrt(1 - y * y);
  return {ring * std::cos(turn), y, ring * std::sin(turn)};
}

std::pair<Vec3, Vec3> ParticleSystem::PointOnShape() {
  constexpr Vec3 kForward(0, 0, 1);
  if (shape == Shape::Box) return {Vec3{Between({-1, 1}), Between({-1, 1}), Between({-1, 1})} * box * 0.5f, kForward};
  if (shape == Shape::Sphere) {
    Vec3 direction = RandomDirection();
    // The cube root makes the ball equally dense: half of the particles start beyond 0.79 of the
    // radius.
    return {direction * radius * std::cbrt(Between({0, 1})), direction};
  }
  if (shape == Shape::Mesh) {
    // A mesh after DropCpuCopy has no positions left, so its particles start at the origin along
    // +Z.
    if (!shapeMesh || shapeMesh->positions.empty()) return {Vec3(0), kForward};
    auto vertex = size_t(_random.Below(int(shapeMesh->positions.size())));
    return {shapeMesh->positions[vertex], vertex < shapeMesh->normals.size() ? shapeMesh->normals[vertex] : kForward};
  }
  float turn = Between({0, glm::two_pi<float>()});
  // The square root spreads the points evenly over the disc instead of crowding them in the
  // middle.
  float share = std::sqrt(Between({0, 1}));
  Vec3 outwards(std::cos(turn), std::sin(turn), 0);
  // The lean grows with the distance from the axis: at angle 25, a particle halfway out leans by
  // 12.5 degrees.
  float tilt = glm::radians(angle) * share;
  return {outwards * radius * share, outwards * std::sin(tilt) + kForward * std::cos(tilt)};
}

void ParticleSystem::Emit(Vec3 shift) {
  auto [position, direction] = PointOnShape();
  Particle particle{.position = position,
                    .velocity = direction * Between(speed),
                    .color = color2 == kClear ? color : Mix(color, color2, Between({0, 1})),
                    .size = Between(size),
                    .lifetime = std::max(kShortest, Between(lifetime))};
  if (space == Space::World) {
    particle.position = node().ToWorld(position) + shift;
    // The 3x3 part turns and scales the velocity but leaves out the object's position.
    particle.velocity = glm::mat3(node().World()) * particle.velocity;
  }
  _particles.push_back(particle);
}

Box ParticleSystem::Bounds() const {
  if (_box.Empty()) return {node().WorldPos(), node().WorldPos()};
  // Between keys the curve stays within their values, so the largest key bounds the whole of it.
  float growth = sizeOverLife.empty() ? 1 : std::ranges::max(sizeOverLife, {}, &SizeKey::value).value;
  // A quad's corner lies half a diagonal from its center, about 0.71 of its width, whichever way
  // the camera looks: 1.41 for size 2. Leaving maxScreenSize out can only make the box larger.
  Vec3 reach(std::max(size.x, size.y) * growth * ScaleOf(node()) * glm::one_over_root_two<float>());
  Box centers = space == Space::World ? _box : _box.Moved(node().World());
  return {centers.min - reach, centers.max + reach};
}

void ParticleSystem::FillQuads(const DrawList& list) {
  SetQuadCount(_quads, _particles.size());
  constexpr Vec2 kCorners[] = {{0, 0}, {0, 1}, {1, 1}, {1, 0}};
  const RenderView& view = list.View();
  const float scale = ScaleOf(node());
  // Renews the versions, which has BuffersOf send the vertices again. The lists are cleared but
  // keep their memory for the next frame.
  auto& positions = _quads.positions.Edit();
  auto& uvs = _quads.uvs.Edit();
  auto& colors = _quads.colors.Edit();
  positions.clear();
  uvs.clear();
  colors.clear();
  for (const Particle& particle : _particles) {
    float t = particle.age / particle.lifetime;
    Vec3 center = space == Space::World ? particle.position : node().ToWorld(particle.position);
    float largest = view.HeightAt(std::max(view.DepthOf(center), 0.f)) * maxScreenSize;
    // The limit comes last, after object scale and curve, so that a particle close to the camera
    // cannot fill the screen.
    float width = std::min(particle.size * scale * Evaluate(sizeOverLife, &SizeKey::value, t, 1.f), largest);
    Color tint = particle.color * Evaluate(colorOverLife, &ColorKey::color, t, kWhite);
    Rect frame = FrameAt(t, frameColumns, frameRows);
    for (Vec2 corner : kCorners) {
      // Four corners for each particle, in the order that SetQuadCount's indices expect; kCorners
      // and those indices have to change together.
      positions.push_back(center + (view.Right() * (corner.x - 0.5f) + view.Up() * (corner.y - 0.5f)) * width);
      uvs.push_back(frame.pos + frame.size * corner);
      colors.push_back(tint);
    }
  }
}

void ParticleSystem::Submit(DrawList& list) {
  if (_particles.empty() || list.CastersOnly()) return;
  FillQuads(list);
  list.AddMesh(*this, _quads, nullptr);
}

void ParticleSystem::ColorKey::Fields(FieldList& f) { f("t", &ColorKey::t)("color", &ColorKey::color); }
void ParticleSystem::SizeKey::Fields(FieldList& f) { f("t", &SizeKey::t)("value", &SizeKey::value); }

void ParticleSystem::Fields(FieldList& f) {
  using S = ParticleSystem;
  Renderer::Fields(f);
  f("playOnStart", &S::playOnStart)("loop", &S::loop)("duration", &S::duration)("maxParticles", &S::maxParticles);
  f.Enum("space", &S::space, {"local", "world"});
  f("emission", &S::emission)("rate", &S::rate)("ratePerMetre", &S::ratePerMetre)("burst", &S::burst);
  f("lifetime", &S::lifetime)("speed", &S::speed)("size", &S::size);
  f("color", &S::color)("color2", &S::color2)("gravity", &S::gravity);
  // The names stand in the order of Shape's values, as those of `space` do for Space; a new value
  // needs its name at the same place.
  f.Enum("shape", &S::shape, {"cone", "box", "sphere", "mesh"});
  f("angle", &S::angle)("radius", &S::radius)("box", &S::box)("shapeMesh", &S::shapeMesh);
  f("velocity", &S::velocity)("colorOverLife", &S::colorOverLife)("sizeOverLife", &S::sizeOverLife);
  f("frameColumns", &S::frameColumns)("frameRows", &S::frameRows)("maxScreenSize", &S::maxScreenSize);
}

}  // namespace engine
