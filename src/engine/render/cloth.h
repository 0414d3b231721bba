// Cloth: lets the vertices of the skinned renderer on its object swing around their skinned positions.
//
//   Cloth& cloth = cape.Add<Cloth>();
//   cloth.coefficients = pins;             // one for each vertex of the mesh; without them all stay pinned
//   cloth.capsules = {chest, neck, head};
//   cloth.externalAcceleration = wind;
//
// It runs only while it is enabled and its renderer is seen; otherwise the mesh is drawn as skinned.
#pragma once
#include "engine/base/random.h"
#include "engine/render/mesh.h"
#include "engine/scene/component.h"

namespace engine {

class CapsuleCollider;
class SkinnedRenderer;

class Cloth : public Component {
 public:
  struct Coefficient {
    float maxDistance = 0;        // from the skinned position; 0 pins the vertex
    float collisionDistance = 0;  // kept between the vertex and the capsules
    static void Fields(FieldList&);
  };

  std::vector<Coefficient> coefficients;
  std::vector<Ref<CapsuleCollider>> capsules;  // the first three count
  bool useGravity = true;
  float damping = 0;  // this and the next three: 0 to 1
  float stretchingStiffness = 1;
  float bendingStiffness = 0;
  float friction = 0.5f;
  float sleepThreshold = 0.1f;      // metres a second, below which a cloth that nothing pushes stands still
  float worldVelocityScale = 0.5f;  // how much of the object's motion the cloth feels
  float worldAccelerationScale = 1;
  Vec3 externalAcceleration{0};
  Vec3 randomAcceleration{0};

  void ClearTransformMotion();  // the object's move since the last step has no effect, as after a teleport
  const Mesh* Simulated() const { return _simulating ? &_mesh : nullptr; }  // in world space

  void Advance(float seconds);  // the engine calls it before each frame is drawn
  void Disabled();
  static void Fields(FieldList&);

 private:
  // Vertices at one place, as along a texture seam, are one particle.
  struct Particle {
    uint32_t vertex = 0;
    Vec3 skinned{0};
    Vec3 position{0};
    Vec3 previous{0};
    Coefficient limits;
  };
  struct Link {
    uint32_t a = 0;
    uint32_t b = 0;
    bool bends = false;  // spans two neighbouring triangles
  };
  void Build(const Mesh&);
  void LinkParticles(const Mesh&);
  void Skin(const SkinnedRenderer&);
  Vec3 FollowObject(float seconds);
  void Step(Vec3 acceleration);
  void SolveLinks();
  void Collide(const CapsuleCollider&);
  void KeepNearSkin();
  bool AtRest() const;
  void WriteMesh(const Mesh& source);

  std::vector<Particle> _particles;
  std::vector<uint32_t> _particleOf;  // by vertex
  std::vector<Link> _links;
  std::vector<Mat4> _bones;
  Mesh _mesh;
  static inline uint64_t _made = 0;
  Random _random{++_made};  // its id would depend on the workers, and no run of a script would repeat
  uint32_t _builtFrom = 0;
  Vec3 _lastPosition{0};
  Vec3 _lastVelocity{0};
  float _owedSeconds = 0;
  bool _simulating = false;
  bool _asleep = false;
  bool _ignoreMotion = false;
};

}  // namespace engine
