/*
 * Simulates cloth as particles joined by links, each held within a set distance of its place on
 * the skinned mesh. Once a frame Advance rebuilds the particles if the mesh has changed, skins
 * them, carries them along with the object, runs fixed steps for the time owed, and writes the
 * result in world space. Velocity is not stored: it is the difference between a particle's
 * position and its previous one, so code that changes just one of the two also changes the speed.
 * While `_simulating` is false, Simulated gives no mesh, and the next Advance that can run starts
 * from the skinned pose.
 */
#include "engine/render/cloth.h"

#include "engine/assets/fields.h"
#include "engine/physics/collider.h"
#include "engine/render/renderer.h"
#include "engine/scene/node.h"

namespace engine {

namespace {

constexpr float kStep = 1.f / 60;
// Time beyond this is dropped: after a frame of 0.1 s the cloth moves on by 2/60 s only.
constexpr int kMostSteps = 2;  // in a frame
constexpr int kIterations = 2;
constexpr size_t kMostCapsules = 3;
constexpr float kGravity = 9.81f;
// At 2 m/s and a worldVelocityScale of 0.5 this gives 2 * 0.5 * 8 = 8 m/s² against the motion.
constexpr float kAirDrag = 8;            // acceleration by the head wind, for each metre a second
constexpr float kMostSpeed = 20;         // anything faster is a teleport
constexpr float kMostAcceleration = 60;  // uneven frames must not whip the cloth
// It depends on kStep: full damping keeps 0.9 of the velocity after one step and 0.81 after two.
constexpr float kDampingPerStep = 0.1f;  // share of the velocity that full damping takes

Vec3 Limited(Vec3 vector, float most) {
  float length = glm::length(vector);
  return length > most ? vector * (most / length) : vector;
}

Vec3 SkinnedPosition(const Mesh& mesh, size_t vertex, std::span<const Mat4> bones, const Mat4& rest) {
  Vec4 from(mesh.positions[vertex], 1);
  // A mesh without weights, and below a bone number out of range, follow the object's own matrix.
  if (vertex >= mesh.weights.size()) return Vec3(rest * from);
  const SkinWeight& skin = mesh.weights[vertex];
  Vec4 sum(0);
  for (size_t i = 0; i < 4; ++i)
    if (skin.weight[i] > 0) sum += (skin.bone[i] < bones.size() ? bones[skin.bone[i]] : rest) * from * skin.weight[i];
  // The w of the sum is the total weight, as the matrices are affine. A vertex without any weight
  // follows the first bone.
  return Vec3(sum.w > 0 ? sum : (bones.empty() ? rest : bones[0]) * from);
}

}  // namespace

void Cloth::ClearTransformMotion() { _ignoreMotion = true; }
// The next Advance then starts from the skinned pose instead of going on from positions that are
// out of date.
void Cloth::Disabled() { _simulating = false; }

// Vertices merge only when their coordinates are equal bit for bit. If vertices 0 and 2 share a
// place, `_particleOf` becomes 0, 1, 0, and the seam between them can't open.
void Cloth::Build(const Mesh& mesh) {
  _builtFrom = mesh.positions.Version();
  _simulating = false;
  _particles.clear();
  _particleOf.clear();
  std::map<std::array<uint32_t, 3>, uint32_t> byPlace;
  for (uint32_t vertex = 0; vertex < mesh.positions.size(); ++vertex) {
    auto place = std::bit_cast<std::array<uint32_t, 3>>(mesh.positions[vertex] + 0.f);  // the sum makes -0 into 0
    auto [entry, fresh] = byPlace.try_emplace(place, uint32_t(_particles.size()));
    // The first vertex at a place speaks for the others: Skin reads only its weights and its
    // coefficient.
    if (fresh) _particles.push_back({.vertex = vertex});
    _particleOf.push_back(entry->second);
  }
  LinkParticles(mesh);
}

// Each edge resists stretching; the two vertices that face each other across an edge resist bending.
void Cloth::LinkParticles(const Mesh& mesh) {
  _links.clear();
  // Maps an edge, its ends in ascending order, to the corner across it in the first triangle that
  // had it. Triangles 0 1 2 and 2 1 3 share the edge 1-2, so the second one adds a bending link
  // from 0 to 3.
  std::map<std::pair<uint32_t, uint32_t>, uint32_t> opposite;
  auto addEdge = [&](uint32_t a, uint32_t b, uint32_t across) {
    // Merged vertices can make an edge of no length, which has nothing to hold.
    if (a == b) return;
    auto [entry, fresh] = opposite.try_emplace(std::minmax(a, b), across);
    if (fresh)
      _links.push_back({.a = a, .b = b});
    else if (entry->second != across)
      _links.push_back({.a = entry->second, .b = across, .bends = true});
  };
  for (const auto& part : mesh.triangles)
    for (size_t i = 0; i + 2 < part.size(); i += 3) {
      if (std::max({part[i], part[i + 1], part[i + 2]}) >= _particleOf.size()) continue;
      auto corner = [&](size_t n) { return _particleOf[part[i + n % 3]]; };
      for (size_t n = 0; n < 3; ++n) addEdge(corner(n), corner(n + 1), corner(n + 2));
    }
}

// The limits are read again each frame, so changed coefficients count without a rebuild. Vertices
// past the end of the list get the default, which pins them.
void Cloth::Skin(const SkinnedRenderer& renderer) {
  _bones.resize(renderer.bones.size());
  for (size_t i = 0; i < _bones.size(); ++i) _bones[i] = renderer.SkinMatrix(i);
  for (Particle& particle : _particles) {
    particle.skinned = SkinnedPosition(*renderer.mesh, particle.vertex, _bones, node().World());
    particle.limits = particle.vertex < coefficients.size() ? coefficients[particle.vertex] : Coefficient();
  }
}

// The particles travel with the object; what they feel of its motion is the acceleration that this returns.
Vec3 Cloth::FollowObject(float seconds) {
  Vec3 moved = node().WorldPos() - std::exchange(_lastPosition, node().WorldPos());
  bool starts = !std::exchange(_simulating, true);
  for (Particle& particle : _particles) {
    // Moving both positions by the same amount leaves the velocity as it was. At a start both are
    // the skinned place, so the cloth begins without speed.
    particle.position = starts ? particle.skinned : particle.position + moved;
    particle.previous = starts ? particle.skinned : particle.previous + moved;
  }
  // The flag is exchanged first, so it is used up even when another reason applies. The negated
  // comparison is also true for zero seconds, which keeps the divisions below from dividing by
  // zero.
  bool ignored = std::exchange(_ignoreMotion, false) || starts || !(glm::length(moved) < kMostSpeed * seconds);
  Vec3 velocity = ignored ? Vec3(0) : moved / seconds;
  Vec3 change = velocity - std::exchange(_lastVelocity, velocity);
  if (ignored) return Vec3(0);
  // Going from 0 to 2 m/s within 1/60 s is a change of 120 m/s², limited to 60. With the default
  // scales the cloth feels 8 + 60 = 68 m/s² backwards.
  return -velocity * (worldVelocityScale * kAirDrag) -
         Limited(change / seconds, kMostAcceleration) * worldAccelerationScale;
}

void Cloth::Step(Vec3 acceleration) {
  const float kept = 1 - std::clamp(damping, 0.f, 1.f) * kDampingPerStep;
  for (Particle& particle : _particles) {
    // Stores the old position as the previous one and yields the distance covered in the last
    // step, which stands for the velocity.
    Vec3 move = particle.position - std::exchange(particle.previous, particle.position);
    bool pinned = !(particle.limits.maxDistance > 0);
    particle.position = pinned ? particle.skinned : particle.position + move * kept + acceleration * (kStep * kStep);
  }
  // The order ranks the rules: capsules correct what the links did, and the distance to the skin
  // has the last word, even over a capsule. An empty entry among the first three capsules still
  // uses up its place.
  for (int i = 0; i < kIterations; ++i) SolveLinks();
  for (size_t i = 0; i < std::min(capsules.size(), kMostCapsules); ++i)
    if (capsules[i] && capsules[i]->Running()) Collide(*capsules[i]);
  KeepNearSkin();
}

// A link's rest length is the distance of its ends on the skinned mesh, so that scaled bodies need nothing more.
void Cloth::SolveLinks() {
  for (const Link& link : _links) {
    Particle& a = _particles[link.a];
    Particle& b = _particles[link.b];
    float freeA = a.limits.maxDistance > 0;
    float freeB = b.limits.maxDistance > 0;
    Vec3 along = b.position - a.position;
    float length = glm::length(along);
    // Two pinned ends can't move, and ends that coincide give no direction; either would divide by
    // zero below.
    if (freeA + freeB == 0 || length < 1e-6f) continue;
    float stiffness = std::clamp(link.bends ? bendingStiffness : stretchingStiffness, 0.f, 1.f);
    // Ends 1.2 apart with a rest length of 1 and full stiffness each move 0.1 closer, or a lone
    // free end moves 0.2. Links that are too short push apart in the same way.
    Vec3 correction = along * ((1 - glm::distance(a.skinned, b.skinned) / length) * stiffness / (freeA + freeB));
    a.position += correction * freeA;
    b.position -= correction * freeB;
  }
}

void Cloth::Collide(const CapsuleCollider& capsule) {
  Vec3 scale = capsule.node().WorldScale();
  // A capsule no higher than twice its radius becomes a sphere. Its axis then has no length, hence
  // the lower bound of axisSquared.
  Vec3 half(0, std::max(capsule.height * 0.5f - capsule.radius, 0.f), 0);
  Vec3 bottom = capsule.node().ToWorld(capsule.center - half);
  Vec3 axis = capsule.node().ToWorld(capsule.center + half) - bottom;
  float radius = capsule.radius * std::max(scale.x, scale.z);
  float axisSquared = std::max(glm::dot(axis, axis), 1e-12f);
  for (Particle& particle : _particles) {
    Vec3 nearest = bottom + axis * std::clamp(glm::dot(particle.position - bottom, axis) / axisSquared, 0.f, 1.f);
    float distance = glm::distance(particle.position, nearest);
    float least = radius + particle.limits.collisionDistance;
    if (distance >= least || distance < 1e-6f) continue;
    particle.position = nearest + (particle.position - nearest) * (least / distance);
    // Moves the previous position towards the new one, which takes that share of the velocity,
    // including what the push out of the capsule added. With a friction of 1 the particle stops.
    particle.previous = glm::mix(particle.previous, particle.position, std::clamp(friction, 0.f, 1.f));
  }
}

void Cloth::KeepNearSkin() {
  for (Particle& particle : _particles)
    particle.position =
        particle.skinned + Limited(particle.position - particle.skinned, std::max(particle.limits.maxDistance, 0.f));
}

bool Cloth::AtRest() const {
  // Compares the distance of one step: the default of 0.1 m/s allows about 1.7 mm.
  return std::ranges::all_of(_particles, [&](const Particle& particle) {
    return glm::distance(particle.position, particle.previous) < sleepThreshold * kStep;
  });
}

void Cloth::WriteMesh(const Mesh& source) {
  auto& positions = _mesh.positions.Edit();
  positions.resize(_particleOf.size());
  for (size_t i = 0; i < positions.size(); ++i) positions[i] = _particles[_particleOf[i]].position;
  _mesh.uvs = source.uvs;
  _mesh.colors = source.colors;
  _mesh.triangles = source.triangles;
  _mesh.RecalcNormals();
}

void Cloth::Advance(float seconds) {
  auto renderer = node().Get<SkinnedRenderer>();
  if (!renderer || !renderer->Seen() || !renderer->mesh || renderer->mesh->positions.empty()) {
    // A cloth that comes into view again starts from the skinned pose.
    _simulating = false;
    return;
  }
  if (_builtFrom != renderer->mesh->positions.Version()) Build(*renderer->mesh);
  // Must come before FollowObject, which sets `_simulating` again.
  if (!_simulating) _asleep = false;
  Skin(*renderer);
  // One gust for the whole cloth, drawn anew each frame. The braces fix the order of the three
  // draws.
  Vec3 gust{_random.Range(-1, 1), _random.Range(-1, 1), _random.Range(-1, 1)};
  Vec3 push = FollowObject(seconds) + externalAcceleration + randomAcceleration * gust;
  // The animation may have moved the skin even while the cloth sleeps. This shifts positions but
  // not the previous ones, so AtRest below notices the motion and wakes the cloth; slow motion
  // adds up until it does.
  KeepNearSkin();
  // Gravity is not part of the push, or a hanging cloth could never sleep.
  _asleep = _asleep && push == Vec3(0) && AtRest();
  // At 144 frames a second the third frame reaches 0.0208 s, runs one step and keeps 0.0042 s for
  // later.
  _owedSeconds = _asleep ? 0 : std::min(_owedSeconds + seconds, kStep * kMostSteps);
  for (; _owedSeconds >= kStep; _owedSeconds -= kStep) {
    Step(push + Vec3(0, useGravity ? -kGravity : 0, 0));
    _asleep = AtRest();
  }
  // Needed without a step too, since the object may have carried the particles along.
  WriteMesh(*renderer->mesh);
}

void Cloth::Coefficient::Fields(FieldList& f) {
  f("maxDistance", &Coefficient::maxDistance)("collisionDistance", &Coefficient::collisionDistance);
}

void Cloth::Fields(FieldList& f) {
  f("coefficients", &Cloth::coefficients)("capsules", &Cloth::capsules)("useGravity", &Cloth::useGravity);
  f("damping", &Cloth::damping)("friction", &Cloth::friction)("sleepThreshold", &Cloth::sleepThreshold);
  f("stretchingStiffness", &Cloth::stretchingStiffness)("bendingStiffness", &Cloth::bendingStiffness);
  f("worldVelocityScale", &Cloth::worldVelocityScale)("worldAccelerationScale", &Cloth::worldAccelerationScale);
  f("externalAcceleration", &Cloth::externalAcceleration)("randomAcceleration", &Cloth::randomAcceleration);
}

}  // namespace engine
