/*
 * Drives a particle system from the part's clock: where it stands, which way it faces, how many
 * particles it may hold and whether it emits. Begin and the later ticks go through Drive, which
 * asks DetailCount for the number and Place for the position. With a valid clip the part follows
 * the centre of a posed shape, otherwise its own velocity. Once stopped, it dies when the system
 * has no particles left.
 */
#include "fx/fx_particle_part.h"

#include "engine/assets/fields.h"
#include "engine/base/text.h"
#include "engine/render/camera.h"
#include "fx/fx_bundle.h"
#include "fx/fx_math.h"

using namespace QelFxMath;

namespace {

constexpr float kDefaultRange = 30;

// A zero vector has no direction to normalize, so a part at rest faces forward.
Vec3 DirectionOf(Vec3 motion) { return motion == Vec3(0) ? Forward : Normalized(motion); }

}  // namespace

void QelFxParticlePart::Fields(FieldList& f) {
  using P = QelFxParticlePart;
  QelFxPart::Fields(f);
  f("system", &P::system)("numParticle", &P::numParticle)("numCreate", &P::numCreate);
  f("emitType", &P::emitType)("emitDir", &P::emitDir);
  f("distanceNumFix", &P::distanceNumFix)("rangeMin", &P::rangeMin)("rangeMax", &P::rangeMax);
  f("animKey", &P::animKey)("shapeMover", &P::shapeMover)("shapeAnimator", &P::shapeAnimator);
  f("shapeClip", &P::shapeClip)("shapeFrmWhole", &P::shapeFrmWhole)("meshFps", &P::meshFps);
  f("shapeCenterRef", &P::shapeCenterRef)("shapeCenterLocal", &P::shapeCenterLocal);
}

void QelFxParticlePart::Bind(QelFxBundle& bundle) {
  QelFxPart::Bind(bundle);
  if (animKey) _clip.Bind(shapeAnimator, shapeClip);
}

void QelFxParticlePart::Init() {
  QelFxPart::Init();
  if (system) system->Stop(ParticleSystem::Live::Clear);
  _emitting = false;
  _shapePos = pos;
  if (!_clip.IsValid()) return;
  ApplyShape(0);
  // Without this the first tick would take the jump from the last run's centre for motion, and aim
  // the emitter along it.
  _previousCenter = CurrPos;
}

void QelFxParticlePart::Begin() {
  QelFxPart::Begin();
  if (!system) return;
  // Placed and limited before it plays, so that the first burst comes from the right spot.
  Drive(0);
  system->Play();
  system->Advance(0);  // its burst comes now: one slow frame can outlast a short part
}

void QelFxParticlePart::Stop() {
  QelFxPart::Stop();
  if (system) system->Stop();
  _emitting = false;
}

void QelFxParticlePart::SetRendered(bool on) {
  if (system) system->SetEnabled(on && IsShown());
}

void QelFxParticlePart::Tick(float dt) {
  if (BaseTick(dt) && system) Drive(dt);
}

void QelFxParticlePart::Drive(float dt) {
  const int detail = DetailCount();
  // Summed in 64 bits so that a huge `numCreate` cannot overflow. Of 30 particles thinned to 15,
  // with `numCreate` 1, 16 are allowed; at full detail 31 is cut back to 30.
  const int64_t allowed = int64_t(detail) + std::max(1, numCreate);
  system->maxParticles = int(std::clamp<int64_t>(allowed, 1, std::max(1, numParticle)));
  if (Bundle) Place(dt);
  // With EmitNormal this stays false, as `_emitting` does, so the system's own emission setting is
  // left alone.
  const bool wanted = state == QelFxPartState::Live && !NeedHide && detail != 0 && emitType != EmitNormal;
  if (std::exchange(_emitting, wanted) != wanted) system->emission = wanted;
  SetRendered(detail != 0);
}

int QelFxParticlePart::DetailCount() const {
  // A standalone bundle, or a missing camera, gives distance 0 and so no thinning.
  const Camera* camera = Bundle && !Bundle->Standalone ? QelFxActor::Camera() : nullptr;
  const float distance = camera ? glm::distance(camera->node().WorldPos(), Bundle->Pos) : 0;
  // Linear between the two: for 30 particles, from 25 to 45, a distance of 35 leaves 10 * 30 / 20
  // = 15.
  const auto thinned = [&](float from, float to) { return ToInt((to - distance) * float(numParticle) / (to - from)); };
  int count = numParticle;
  if (!distanceNumFix) {
    const float from = rangeMin > 0 ? rangeMin : kDefaultRange;
    const float to = rangeMax > 0 ? rangeMax : kDefaultRange;
    // This test comes first, so equal bounds, such as the default 30 and 30, cannot reach the
    // division by `to - from`.
    if (distance >= to) return 0;
    if (distance > from) count = std::max(1, thinned(from, to));
  }
  if (distance >= GlobalCullDist) return 0;
  return distance > GlobalFadeDist ? std::min(count, std::max(0, thinned(GlobalFadeDist, GlobalCullDist))) : count;
}

void QelFxParticlePart::Place(float dt) {
  const Quat frame = Bundle->jointRotation ? NoRotation : FromZ(Bundle->Dir);
  if (!_clip.IsValid()) Move(dt);
  const Vec3 motion = _clip.IsValid() ? FollowShape(dt) : CurrVelocity;
  Node& emitter = system->node();
  // With `animKey` the position is already an offset in world axes, so it must not be turned
  // again.
  emitter.SetWorldPos(Bundle->Pos + (animKey ? CurrPos : frame * CurrPos));
  emitter.SetWorldRot(FromZ(FromZ(frame * DirectionOf(motion)) * emitDir));
  emitter.SetScale(Vec3(Scale()));
}

// Gives the way that the shape's centre has come since the last tick.
Vec3 QelFxParticlePart::FollowShape(float dt) {
  const float frame = CurrLife * meshFps;
  CurrVelocity += acceleration * dt;
  _shapePos += CurrVelocity * dt;
  ApplyShape(shapeFrmWhole > 0 ? std::fmod(frame, shapeFrmWhole) : frame);
  return CurrPos - std::exchange(_previousCenter, CurrPos);
}

// Poses the shape, and takes its centre as the part's place.
void QelFxParticlePart::ApplyShape(float frame) {
  // The mover is set before the clip is sampled and the centre read, because the centre is taken
  // in world space from the finished pose. Its turn comes from the whole clock, not from steps.
  if (shapeMover) {
    shapeMover->SetPos(_shapePos);
    shapeMover->SetRot(EulerD3D(rotVelocity * CurrLife));
    shapeMover->SetScale(Vec3(Scale()));
  }
  _clip.SampleFrame(frame);
  // Subtracted here because Place adds the bundle's position again.
  const Vec3 base = Bundle ? Bundle->Pos : node().WorldPos();
  if (shapeCenterRef)
    CurrPos = shapeCenterRef->ToWorld(shapeCenterLocal) - base;
  else
    CurrPos = shapeMover ? shapeMover->WorldPos() - base : Vec3(0);
}
