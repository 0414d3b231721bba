// QelFxParticlePart: places and aims a particle system, and thins it out with the distance from the camera.
//
//   {"type": "QelFxParticlePart", "system": "/heal/Motes", "numParticle": 30, "emitType": 1, "emitDir": [0, 1, 0],
//    "life": 0.8, "rangeMin": 25, "rangeMax": 45}
#pragma once
#include "engine/render/particle_system.h"
#include "fx/fx_clip_driver.h"
#include "fx/fx_part.h"

class QelFxParticlePart : public QelFxPart {
 public:
  using Base = QelFxPart;
  enum : int { EmitNormal, EmitSpread, EmitGather };
  static constexpr float GlobalFadeDist = 50;
  static constexpr float GlobalCullDist = 75;

  Ref<ParticleSystem> system;
  int numParticle = 0;        // at full detail
  int numCreate = 1;          // always allowed on top
  int emitType = EmitNormal;  // with any other, it stops emitting while it is hidden or far away
  Vec3 emitDir{0, 0, -1};     // seen along its motion
  bool distanceNumFix = false;
  float rangeMin = 0;  // between these it is thinned out; 0 means 30
  float rangeMax = 0;

  bool animKey = false;  // it follows a point of an animated shape
  Ref<Node> shapeMover;
  Ref<Animator> shapeAnimator;
  std::shared_ptr<Clip> shapeClip;
  float shapeFrmWhole = 0;
  float meshFps = 30;
  Ref<Node> shapeCenterRef;
  Vec3 shapeCenterLocal{0};
  static void Fields(FieldList&);

  QelFxPartType Type() const override { return QelFxPartType::Particle; }
  void Bind(QelFxBundle&) override;
  void Init() override;
  void Begin() override;
  void Stop() override;
  void Tick(float dt) override;

 private:
  bool IsDead() const override { return !system || system->Count() == 0; }
  void SetRendered(bool on) override;
  void Drive(float dt);
  void Place(float dt);
  Vec3 FollowShape(float dt);
  void ApplyShape(float frame);
  int DetailCount() const;

  QelFxClipDriver _clip;
  Vec3 _shapePos{0};
  Vec3 _previousCenter{0};
  bool _emitting = false;
};
