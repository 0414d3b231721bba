// ParticleSystem: emits small quads that face the camera, drawn with its first material in one draw.
//
//   sparks.maxParticles = 40;
//   sparks.Play();                         // with the systems below it
//   sparks.Stop(ParticleSystem::Live::Clear);
//   sparks.SetEnabled(false);              // hidden; the particles go on living while the object is active
//
// In a scene or template (pairs are least and most; the cone and the box emit along the object's +Z):
//   {"type": "ParticleSystem", "materials": ["Fx/Smoke"], "rate": 6, "lifetime": [2, 3], "speed": [0.4, 0.8],
//    "size": [0.3, 0.5], "shape": "cone", "angle": 12, "radius": 0.1, "space": "world",
//    "colorOverLife": [{"t": 0, "color": [1, 1, 1, 0.6]}, {"t": 1, "color": [1, 1, 1, 0]}],
//    "sizeOverLife": [{"t": 0, "value": 1}, {"t": 1, "value": 3}]}
#pragma once
#include "engine/base/random.h"
#include "engine/render/renderer.h"

namespace engine {

class ParticleSystem : public Renderer {
 public:
  using Base = Renderer;
  enum class Shape { Cone, Box, Sphere, Mesh };
  enum class Space { Local, World };
  enum class Live { Keep, Clear };  // what Stop does with the particles that are alive

  // Keys of a curve over a particle's life, by rising t from 0 to 1. A curve without keys is white, or 1.
  struct ColorKey {
    float t = 0;
    Color color = kWhite;
    static void Fields(FieldList&);
  };
  struct SizeKey {
    float t = 0;
    float value = 1;
    static void Fields(FieldList&);
  };

  bool playOnStart = true;  // whenever its object becomes active
  bool loop = true;
  float duration = 5;
  int maxParticles = 1000;
  Space space = Space::Local;

  bool emission = true;
  float rate = 10;  // per second
  float ratePerMetre = 0;
  int burst = 0;  // at the start of each cycle

  Vec2 lifetime{1};
  Vec2 speed{1};
  Vec2 size{1};
  Color color = kWhite;
  Color color2 = kClear;  // each particle takes a colour between the two; clear: `color` alone
  float gravity = 0;      // 1 = falls like a stone

  Shape shape = Shape::Cone;
  float angle = 25;
  float radius = 0.1f;
  Vec3 box{1};
  std::shared_ptr<Mesh> shapeMesh;  // emits from its vertices, along their normals

  Vec3 velocity{0};  // added all through the life, in the system's space
  std::vector<ColorKey> colorOverLife;
  std::vector<SizeKey> sizeOverLife;
  int frameColumns = 1;  // the texture as a grid of frames, played once over the life from the top left
  int frameRows = 1;
  float maxScreenSize = 0.5f;  // as a share of the screen's height

  // These three also reach the systems on the objects below.
  void Play();
  void Stop(Live = Live::Keep);
  void Clear();
  bool IsPlaying() const;  // emitting, or waiting for its last particles to die
  int Count() const { return int(_particles.size()); }

  void Advance(float seconds);  // the engine calls it before each frame is drawn
  Mesh* GetMesh() const override { return nullptr; }
  Box Bounds() const override;
  void Submit(DrawList&) override;
  static void Fields(FieldList&);

 private:
  struct Particle {
    Vec3 position{0};
    Vec3 velocity{0};
    Color color;
    float size = 1;
    float age = 0;
    float lifetime = 1;
  };
  void Begin();
  void MoveParticles(float seconds);
  float DueInStep(float seconds, float metres);
  void Emit(Vec3 shift);
  std::pair<Vec3, Vec3> PointOnShape();  // position and direction
  Vec3 RandomDirection();
  float Between(Vec2 range);
  void FillQuads(const DrawList&);

  std::vector<Particle> _particles;
  Box _box;  // around the particles, in the system's space
  static inline uint64_t _made = 0;
  Random _random{++_made};  // its id would depend on the workers, and no run of a script would repeat
  Mesh _quads;
  Vec3 _lastPosition{0};
  float _time = 0;
  float _owed = 0;  // the fraction of a particle that the last step left over
  bool _emitting = false;
  bool _burstDue = false;
  bool _wasActive = false;
};

}  // namespace engine
