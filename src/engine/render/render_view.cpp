/*
 * Turns an eye, a rotation and a projection into the matrix and the six planes that boxes are
 * tested against. The camera's constructor runs the general one first, then adds fog limits and
 * the line to its subject, which needs the eye. A view built directly, as for a shadow map, keeps
 * infinite fog distances.
 */
#include "engine/render/render_view.h"

#include "engine/render/camera.h"
#include "engine/scene/node.h"

namespace engine {

RenderView::RenderView(const Camera& camera)
    : RenderView(camera.node().WorldPos(), camera.node().WorldRot(), camera.Projection(), camera.layers) {
  if (environment.fog) {
    _meltsFrom = glm::mix(environment.fogStart, environment.fogEnd, Environment::kMeltsFrom);
    _farthest = environment.fogEnd;
  }
  if (!camera.subject) return;
  constexpr Vec3 kMiddle{0, 0.95f, 0};  // of a person who stands there
  const Vec3 way = camera.subject->WorldPos() + kMiddle - _eye;
  if (const float length = glm::length(way); length > 0) _sight = Vec4(way / length, length);
}

RenderView::RenderView(Vec3 eye, Quat rotation, const Mat4& projection, uint32_t layers)
    : _eye(eye), _axes(glm::mat3_cast(rotation)), _heightPerDepth(2 / projection[1][1]), _layers(layers) {
  _viewProjection = projection * glm::translate(Mat4(glm::transpose(_axes)), -eye);
  // A point is in view when each of its clip x, y and z lies between -w and w; every such bound
  // becomes a plane that is not negative inside. The planes aren't normalised, as only the sign
  // counts.
  Mat4 rows = glm::transpose(_viewProjection);
  for (int i = 0; i < 3; ++i) {
    _planes[size_t(i) * 2] = rows[3] + rows[i];
    _planes[size_t(i) * 2 + 1] = rows[3] - rows[i];
  }
}

bool RenderView::Sees(const Box& box) const {
  if (box.Empty() || glm::distance(glm::clamp(_eye, box.min, box.max), _eye) > _farthest) return false;
  Vec3 center = box.Center();
  Vec3 half = box.Size() * 0.5f;
  return std::ranges::all_of(
      _planes, [&](Vec4 p) { return glm::dot(Vec3(p), center) + glm::dot(glm::abs(Vec3(p)), half) + p.w >= 0; });
}

bool RenderView::FogEndsIn(const Box& box) const {
  return glm::length(glm::max(glm::abs(box.min - _eye), glm::abs(box.max - _eye))) > _meltsFrom;
}

}  // namespace engine
