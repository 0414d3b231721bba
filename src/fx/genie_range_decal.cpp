/*
 * Draws a disc that clings to the terrain. Created builds the mesh once, with fixed triangles,
 * colours and uvs; Drape then rewrites only the positions, sampling the ground under each vertex.
 * It runs when the disc is shown, when the radius changes noticeably, and at intervals from
 * LateUpdate. The uvs hold the layout of the unit disc, from which Drape works out the offsets, so
 * they can't be changed for the texture's sake alone.
 */
#include "fx/genie_range_decal.h"

#include "engine/base/clock.h"
#include "engine/gpu/texture.h"
#include "engine/render/renderer.h"
#include "fx/fx_ground.h"
#include "fx/fx_math.h"

namespace {

using Decal = QelGenieRangeDecal;

constexpr float kSmallestRadius = 1.2f;
constexpr double kRebuildInterval = 0.1;
// One centre and 8 rings of 40 make 321.
constexpr uint32_t kVertices = 1 + Decal::Rings * Decal::Segments;

// Neighbouring bands share their end colour, so there is no jump between them. At 0.82, halfway
// from mid to rim, the alpha is 0.47. Only the vertices take these colours: with 8 rings, the
// strongest is the seventh, at 0.875, with an alpha of about 0.61.
Color RingColor(float t) {
  constexpr Vec4 kInner{0.18f, 1, 0.38f, 0.38f};
  constexpr Vec4 kMid{0.16f, 0.95f, 0.34f, 0.22f};
  constexpr Vec4 kRim{0.35f, 1, 0.45f, 0.72f};
  constexpr Vec4 kOuter{0.2f, 1, 0.4f, 0};
  const auto between = [t](Vec4 inner, Vec4 outer, float from, float to) {
    const Vec4 mixed = glm::mix(inner, outer, std::clamp((t - from) / (to - from), 0.f, 1.f));
    return Color{mixed.r, mixed.g, mixed.b, mixed.a};
  };
  if (t < 0.72f) return between(kInner, kMid, 0, 0.72f);
  return t < 0.92f ? between(kMid, kRim, 0.72f, 0.92f) : between(kRim, kOuter, 0.92f, 1);
}

// A faint fill with a bright ring near the edge.
float CookieAlpha(float distance) {
  // The fill falls from 0.75 in the middle to about 0.11 at the edge. The ring peaks at 0.93 and
  // is gone at 0.84; outwards it is cut off at 1, so the texture's corners stay clear.
  if (distance >= 1) return 0;
  const float fill = 1 - 0.85f * glm::smoothstep(0.f, 1.f, distance);
  const float ring = glm::smoothstep(0.f, 1.f, 1 - std::abs(distance - 0.93f) / 0.09f);
  return std::max(0.75f * fill, ring);
}

std::shared_ptr<Texture> MakeCookie() {
  constexpr int kSize = 160;
  // The middle is 79.5, between two pixels, which makes the picture symmetrical.
  constexpr float kMiddle = (kSize - 1) / 2.f;
  std::vector<Pixel> pixels;
  for (int y = 0; y < kSize; ++y)
    for (int x = 0; x < kSize; ++x) {
      const float alpha = CookieAlpha(glm::length(Vec2(x, y) - kMiddle) / kMiddle);
      pixels.push_back({255, 255, 255, uint8_t(alpha * 255 + 0.5f)});
    }
  auto cookie = Texture::Make(kSize, kSize, pixels);
  cookie->name = "GenieRangeCookie";
  return cookie;
}

// Every disc shares this one material, so the texture is computed a single time.
std::shared_ptr<Material> SharedMaterial() {
  static auto& material = *new std::shared_ptr<Material>;  // never freed: its texture would outlive the GPU
  if (material) return material;
  material = Material::Make("Qel/GenieRangeDecal");
  material->Set("_MainTex", MakeCookie());
  return material;
}

// Where a vertex lies on a disc of radius 1: the centre first, then ring by ring.
Vec2 OnUnitDisc(uint32_t vertex) {
  // Vertex 0 has no ring and would underflow below. Vertex 41 is the first of ring 2 and lies at
  // (0.25, 0).
  if (vertex == 0) return Vec2(0);
  const uint32_t ring = 1 + (vertex - 1) / Decal::Segments;
  const float angle = glm::two_pi<float>() * float((vertex - 1) % Decal::Segments) / Decal::Segments;
  return Vec2(std::cos(angle), std::sin(angle)) * (float(ring) / Decal::Rings);
}

std::vector<uint32_t> DiscTriangles() {
  // The modulo closes the ring: segment 40 is segment 0 again. Rings count from 1, as the centre
  // is no ring.
  const auto at = [](uint32_t ring, uint32_t segment) {
    return 1 + (ring - 1) * Decal::Segments + segment % Decal::Segments;
  };
  std::vector<uint32_t> indices;
  for (uint32_t j = 0; j < Decal::Segments; ++j) indices.insert(indices.end(), {0, at(1, j), at(1, j + 1)});
  for (uint32_t ring = 2; ring <= Decal::Rings; ++ring)
    for (uint32_t j = 0; j < Decal::Segments; ++j) {
      // Each gap between two rings is split into two triangles, wound the same way as the fan in
      // the middle. Turning one round would make it face the other way.
      indices.insert(indices.end(), {at(ring - 1, j), at(ring, j), at(ring - 1, j + 1)});
      indices.insert(indices.end(), {at(ring - 1, j + 1), at(ring, j), at(ring, j + 1)});
    }
  return indices;
}

std::shared_ptr<Mesh> MakeDisc() {
  auto mesh = std::make_shared<Mesh>();
  mesh->name = Decal::ObjectName;
  // The positions only get their number here; Drape fills them in.
  mesh->positions.Edit().resize(kVertices);
  for (uint32_t i = 0; i < kVertices; ++i) {
    mesh->uvs.Edit().push_back(0.5f + OnUnitDisc(i) / 2.f);
    mesh->colors.Edit().push_back(RingColor(glm::length(OnUnitDisc(i))));
  }
  mesh->SetTriangles(0, DiscTriangles());
  return mesh;
}

}  // namespace

QelGenieRangeDecal& QelGenieRangeDecal::ShowAt(Vec3 origin, float radius) {
  // A disc that is there already is moved and not doubled. The origin and radius must be set
  // before Drape reads them.
  const Ref<Decal> there = First<Decal>();
  Decal& decal = there ? *there : Node::Create(ObjectName).Add<Decal>();
  decal._origin = origin;
  decal._radius = std::max(kSmallestRadius, radius);
  decal.node().SetActive(true);
  decal.Drape();
  return decal;
}

void QelGenieRangeDecal::Hide(Ref<Node> host) {
  if (const auto decal = First<Decal>()) Destroy(decal->node());
  // A child of the host under the same name is removed as well, whether or not it carries this
  // component.
  if (const auto child = host ? host->Child(ObjectName) : nullptr) Destroy(*child);
}

void QelGenieRangeDecal::SetRadius(float radius) {
  radius = std::max(kSmallestRadius, radius);
  // The comparison is with the last radius applied, so small steps add up: from 20, a change to
  // 20.03 is ignored, but 20.06 takes effect.
  if (std::abs(radius - _radius) < 0.05f) return;
  _radius = radius;
  Drape();
}

void QelGenieRangeDecal::Created() {
  auto& renderer = node().Add<MeshRenderer>();
  // Renderer and component hold the same mesh, so what Drape edits is what is drawn.
  renderer.mesh = _mesh = MakeDisc();
  renderer.shared = {SharedMaterial()};
  renderer.castShadows = false;
  renderer.receiveShadows = false;
}

// The ground may still be loading when the hunt begins.
void QelGenieRangeDecal::LateUpdate() {
  if (Clock::Game() - _lastRebuild >= kRebuildInterval) Drape();
}

void QelGenieRangeDecal::Drape() {
  _lastRebuild = Clock::Game();
  // The node stays at height 0, so that a vertex can take the ground's world height as its own y.
  node().SetWorldPos({_origin.x, 0, _origin.z});
  // Where no ground is found, a vertex falls back to the ground at the centre, and if that is
  // missing too, to the height of the origin.
  const auto center = QelFxGround::TryGroundY(_origin).value_or(QelFxGround::Ground{.y = _origin.y});
  auto& positions = _mesh->positions.Edit();
  for (uint32_t i = 0; i < kVertices; ++i) {
    // A uv of 1 at radius 20 gives (1 - 0.5) * 40 = 20, the rim.
    const Vec2 offset = (_mesh->uvs[i] - 0.5f) * (2 * _radius);
    const auto ground = QelFxGround::TryGroundY(_origin + Vec3(offset.x, 0, offset.y)).value_or(center);
    // A normal near zero can't be normalized, so straight up stands in for it.
    const bool hasNormal = QelFxMath::SquaredLength(ground.normal) >= 0.01f;
    const Vec3 normal = hasNormal ? glm::normalize(ground.normal) : QelFxMath::Up;
    positions[i] = Vec3(offset.x, ground.y, offset.y) + normal * Lift;
  }
  // The heights have moved, and with stale bounds the disc could be culled while in view.
  _mesh->RecalcBounds();
}
