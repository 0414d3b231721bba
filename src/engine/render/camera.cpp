/*
 * Turns a camera's pose and lens settings into matrices, and uses them to convert between world
 * points and pixels. TargetSize gives both the aspect of the projection and the pixel scale, so
 * WorldToScreen and ScreenRay agree with each other. SeesThrough takes its line of sight from
 * RenderView instead.
 */
#include "engine/render/camera.h"

#include "engine/assets/fields.h"
#include "engine/gpu/gpu.h"
#include "engine/gpu/texture.h"
#include "engine/physics/queries.h"
#include "engine/render/render_view.h"
#include "engine/scene/node.h"

namespace engine {

Environment environment;

Vec2 Camera::TargetSize() const {
  // A screen of size zero counts as one pixel, so that divisions by this size stay finite.
  return target ? Vec2(target->Width(), target->Height()) : glm::max(Vec2(Gpu::ScreenSize()), Vec2(1));
}

Mat4 Camera::View() const {
  // The conjugate undoes a unit rotation. The object's own scale is left out, so it can't stretch
  // the view.
  Mat4 turn = glm::mat4_cast(glm::conjugate(node().WorldRot()));
  return glm::translate(turn, -node().WorldPos());
}

Mat4 Camera::Projection() const {
  Vec2 size = TargetSize();
  return glm::perspective(glm::radians(fov), aspect > 0 ? aspect : size.x / size.y, nearClip, farClip);
}

Vec3 Camera::WorldToScreen(Vec3 point) const {
  Vec4 seen = View() * Vec4(point, 1);
  Vec4 at = Projection() * seen;
  // The absolute w keeps a point behind the camera from being mirrored through the centre; its
  // negative z alone tells that it is behind.
  float depth = std::max(std::abs(at.w), 1e-6f);
  return Vec3((Vec2(at) / depth * 0.5f + 0.5f) * TargetSize(), seen.z);
}

Ray Camera::ScreenRay(Vec2 pixels) const {
  Vec2 at = pixels / TargetSize() * 2.f - 1.f;
  Mat4 p = Projection();
  // Undoes the projection's scaling at depth 1. With fov 90 and aspect 1 both factors are 1, so
  // the right edge gives (1, 0, 1), 45 degrees aside.
  Vec3 dir(at.x / p[0][0], at.y / p[1][1], 1);
  return {node().WorldPos(), glm::normalize(node().WorldRot() * dir)};
}

// As HidesSubject in the programs, which leave out half of the pixels at this distance from the way to the subject.
bool Camera::SeesThrough(const Hit& hit) const {
  constexpr float kAside = 2, kFoot = 0.5f;
  const Collider::Kind kind = hit.collider->GetKind();
  if (kind == Collider::Kind::Terrain || kind == Collider::Kind::Capsule) return false;  // the land, and bodies
  const Vec4 sight = RenderView(*this).Sight();
  const Vec3 dir(sight), fromEye = hit.point - node().WorldPos();
  const float along = glm::dot(fromEye, dir);
  // With the subject 10 straight ahead along +Z, a hit at (1, 0, 4) from the eye gives way. One at
  // (0, -1, 4) lies more than kFoot below the subject's height and stays, as does one beyond the
  // subject.
  return along < sight.w && glm::length(fromEye - dir * along) < kAside && fromEye.y > dir.y * sight.w - kFoot;
}

Ref<Camera> Camera::Main() {
  for (Component* c : ClassOf<Camera>().live)
    if (c->Running() && c->node().mainCamera) return static_cast<Camera&>(*c);
  return nullptr;
}

void Camera::Fields(FieldList& f) {
  f("order", &Camera::order)("layers", &Camera::layers)("fov", &Camera::fov);
  f("nearClip", &Camera::nearClip)("farClip", &Camera::farClip);
  f("aspect", &Camera::aspect)("background", &Camera::background)("multisample", &Camera::multisample);
  f.Enum("clear", &Camera::clear, {"color", "depth"});
}

void PostEffect::Fields(FieldList& f) {
  f("sharpen", &PostEffect::sharpen)("sharpenClamp", &PostEffect::sharpenClamp)("antiAlias", &PostEffect::antiAlias);
  f("saturation", &PostEffect::saturation)("contrast", &PostEffect::contrast)("brightness", &PostEffect::brightness);
  f("dither", &PostEffect::dither);
}

void Light::Fields(FieldList& f) {
  f("color", &Light::color)("intensity", &Light::intensity)("layers", &Light::layers);
  f("shadows", &Light::shadows)("shadowStrength", &Light::shadowStrength);
  f("shadowBias", &Light::shadowBias)("shadowNormalBias", &Light::shadowNormalBias);
  f("bakedColor", &Light::bakedColor)("bakedIntensity", &Light::bakedIntensity);
}

}  // namespace engine
