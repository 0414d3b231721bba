// What one pass looks at: the scene through a camera, or through the sun for its shadow map.
#pragma once
#include "engine/base/math.h"

namespace engine {

class Camera;

class RenderView {
 public:
  RenderView() = default;
  explicit RenderView(const Camera&);
  RenderView(Vec3 eye, Quat rotation, const Mat4& projection, uint32_t layers);

  bool Sees(const Box&) const;
  bool FogEndsIn(const Box&) const;  // its far side melts there
  bool SeesLayer(uint8_t layer) const { return _layers >> (layer & 31) & 1; }
  float DepthOf(Vec3 point) const { return glm::dot(point - _eye, _axes[2]); }
  float HeightAt(float depth) const { return depth * _heightPerDepth; }  // metres that a camera's image spans there

  Vec3 Eye() const { return _eye; }
  Vec3 Right() const { return _axes[0]; }
  Vec3 Up() const { return _axes[1]; }
  Vec4 Sight() const { return _sight; }  // the direction and distance of the camera's subject; 0 without one
  const Mat4& ViewProjection() const { return _viewProjection; }

 private:
  Vec3 _eye{0};
  glm::mat3 _axes{1};
  Mat4 _viewProjection{1};
  std::array<Vec4, 6> _planes{};
  float _heightPerDepth = 1;
  Vec4 _sight{0};
  float _meltsFrom = std::numeric_limits<float>::infinity();  // metres from the eye
  float _farthest = std::numeric_limits<float>::infinity();   // beyond it all is fog
  uint32_t _layers = 0;
};

}  // namespace engine
