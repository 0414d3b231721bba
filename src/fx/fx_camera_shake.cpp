/*
 * Shakes the camera with a damped sine wave. Start sets up the one shared Shake, whose camera
 * listeners advance the wave, shift the camera before culling and put it back after rendering.
 */
#include "fx/fx_camera_shake.h"

#include "engine/base/clock.h"
#include "engine/base/random.h"
#include "engine/render/camera.h"
#include "fx/fx_actor.h"
#include "fx/fx_math.h"
#include "fx/fx_table.h"

namespace {

constexpr float kPi = glm::pi<float>();

struct Preset {
  float timeScale;
  float frequency;
  float amplitude;  // metres
};

Preset PresetOf(int32_t type) {
  switch (type) {
    case 1: return {.timeScale = 2, .frequency = 3, .amplitude = 0.5f};
    case 2: return {.timeScale = 2, .frequency = 3, .amplitude = 3};
    case 3: return {.timeScale = 5, .frequency = 2, .amplitude = 0.5f};
    case 4: return {.timeScale = 5, .frequency = 2, .amplitude = 0.25f};
    default: return {.timeScale = 10, .frequency = 1, .amplitude = 0.25f};
  }
}

class Shake {
 public:
  void Start(int32_t type, float delay) {
    _preset = PresetOf(type);
    _delay = delay;
    // Without a delay the wave starts over at once, even if one is running.
    if (!(delay > 0)) Begin();
  }

 private:
  void Begin() {
    _delay = 0;
    _active = true;
    _phase = 0;
    _height = 0;
  }

  void Step(float dt) {
    if (_delay > 0) {
      _delay -= dt;
      if (_delay <= 0) Begin();
    }
    const auto [timeScale, frequency, amplitude] = _preset;
    // The frequencies are whole numbers, so the sine is zero here and the shake ends without a
    // jump.
    if (_phase >= frequency * kPi) _active = false;
    if (!_active) {
      _height = 0;
      return;
    }
    // Starts above zero and grows, so each swing is weaker. Type 1 first dips about 0.2 m, near
    // phase 0.52.
    const float damping = kPi / frequency + _phase;
    _height = -amplitude * std::sin(frequency * _phase) / (damping * damping);
    // With timeScale 2 this holds from 0.5 to 1.57; with 10 never, as 0.314 is below 0.5.
    const bool slow = _phase > 0.5f && _phase < kPi / timeScale;  // the first swing lingers
    _phase += dt * kPi * (slow ? 1 : timeScale);
  }

  void Displace(Camera& camera) {
    constexpr float kLookAhead = 10;
    if (&camera != QelFxActor::Camera()) return;
    // Steps once a frame, however often the camera is drawn.
    if (std::exchange(_lastFrame, Clock::Frame()) != Clock::Frame()) Step(float(Clock::Delta()));
    if (_height == 0) return;
    Node& eye = camera.node();
    _displaced = camera;
    _savedPos = eye.Pos();
    _savedRot = eye.Rot();
    const Vec3 lift = QelFxMath::Up * _height;
    // The point 10 m ahead shifts by timeScale times the lift, the eye by the lift itself.
    eye.SetWorldRot(LookRotation(eye.Forward() * kLookAhead + lift * _preset.timeScale - lift));
    eye.SetWorldPos(eye.WorldPos() + lift);
  }

  void Restore(Camera& camera) {
    if (_displaced != &camera) return;
    camera.node().SetPos(_savedPos);
    camera.node().SetRot(_savedRot);
    _displaced = nullptr;
  }

  Preset _preset = PresetOf(0);
  float _delay = 0;
  bool _active = false;
  float _phase = 0;
  float _height = 0;
  int _lastFrame = -1;
  Ref<Camera> _displaced;
  Vec3 _savedPos{0};
  Quat _savedRot = QelFxMath::NoRotation;
  Token _beforeCull = Camera::beforeCull.Listen([this](Camera& camera) { Displace(camera); });
  Token _afterRender = Camera::afterRender.Listen([this](Camera& camera) { Restore(camera); });
};

}  // namespace

void QelFxCameraShake::CheckEarthFx(int32_t fxId, bool sourceIsMe, bool targetFx) {
  static Random random;
  if (!Enabled || random.Below(5) != 0) return;
  const QelFxEffectRow* row = QelFxTable::Find(fxId);
  if (!row || row->EarthquakeType < 1) return;
  // Stays still only for a foreign target effect with MyEarthquake and without CameraShake.
  if (sourceIsMe || row->CameraShake || !targetFx || !row->MyEarthquake)
    Start(row->EarthquakeType, row->EarthquakeStart);
}

void QelFxCameraShake::Start(int32_t type, float delay) {
  static Shake shake;
  shake.Start(type, delay);
}
