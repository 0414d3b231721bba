/*
 * Draws a scrolling row of chevrons as one mesh that is rebuilt on a timer. Show creates the
 * instance if there is none and wakes its node, which Hide puts to sleep again. LateUpdate clears
 * the mesh, then Rebuild spaces the arrows from the own body toward _target and AddArrow lays each
 * on the ground. Callers only change _target; the picture follows at the next rebuild.
 */
#include "world/quest_path_arrows.h"

#include "engine/gpu/texture.h"
#include "engine/render/renderer.h"
#include "fx/fx_ground.h"
#include "kit/pick.h"
#include "world/world_bootstrap.h"

namespace {

constexpr std::string_view kObjectName = "QuestPathArrows";
constexpr int kMaxArrows = 14;
constexpr float kSpacing = 3.2f, kArrowSize = 1.5f, kLift = 0.08f, kScrollSpeed = 2.2f;
constexpr float kNearCutoff = 2.2f, kFirstArrow = 1.32f, kFreeAtTarget = 1.2f, kShortestPath = 2.7f;
constexpr Color kTint{1, 0.86f, 0.32f, 0.85f};

std::shared_ptr<Texture> PaintChevron() {
  constexpr int kSide = 64;
  std::vector<Pixel> pixels;
  for (int y = 0; y < kSide; ++y) {
    for (int x = 0; x < kSide; ++x) {
      const float fromMiddle = std::abs(float(x) / (kSide - 1) - 0.5f);
      // The line sits at 0.62 in the middle column and at 0.28 where fromMiddle is 0.4, which
      // makes a V. Alpha falls to 0 at 0.16 from it.
      const float fromLine = std::abs(float(y) / (kSide - 1) - (0.62f - 0.85f * fromMiddle));
      const float alpha = fromMiddle > 0.46f ? 0 : glm::smoothstep(0.f, 1.f, 1 - fromLine / 0.16f);
      pixels.push_back({.r = 255, .g = 255, .b = 255, .a = uint8_t(alpha * 255)});
    }
  }
  return Texture::Make(kSide, kSide, pixels);
}

// The arrows fade in at the player and out at the target.
float AlphaAt(float share) {
  // At share 1/12 the first factor is 0.5 and the second 1, so the alpha is half the tint's. It is
  // full from 1/6 to 5/6 of the way.
  return glm::smoothstep(0.f, 1.f, 6 * share) * glm::smoothstep(0.f, 1.f, 6 * (1 - share)) * kTint.a;
}

}  // namespace

void QelQuestPathArrows::Show(Vec3 target) {
  if (!_live) _live = Node::Create(kObjectName).Add<QelQuestPathArrows>();
  _live->_target = target;
  _live->_rebuild.Reset();
  _live->node().SetActive(true);
}

void QelQuestPathArrows::UpdateTarget(Vec3 target) {
  if (_live && _live->node().ActiveSelf()) _live->_target = target;
}

void QelQuestPathArrows::Hide() {
  if (!_live) return;
  _live->_mesh->Clear();
  _live->node().SetActive(false);
}

void QelQuestPathArrows::Created() {
  const auto material = Material::Make("Qel/GenieRangeDecal");
  material->Set("_MainTex", PaintChevron());
  // White, because tint and fade are written into the vertex colours.
  material->Set("_Tint", kWhite);
  material->Set("_Color", kWhite);
  _mesh->name = kObjectName;
  auto& renderer = node().Add<MeshRenderer>();
  renderer.mesh = _mesh;
  renderer.shared = {material};
  renderer.castShadows = false;
  renderer.receiveShadows = false;
}

void QelQuestPathArrows::LateUpdate() {
  if (!_rebuild.Due(Clock::Game())) return;
  _mesh->Clear();
  if (const Node* body = QelWorldBootstrap::OwnBody()) Rebuild(body->WorldPos());
}

void QelQuestPathArrows::Rebuild(Vec3 from) {
  const float distance = FlatDistance(from, _target);
  // Negated so that a NaN distance stops here too; it also keeps the division below away from 0.
  if (!(distance >= kShortestPath)) return;
  const Vec3 ahead = (_target - from) * Vec3(1, 0, 1) / distance;
  // The phase wraps after exactly one spacing, when each arrow's place is taken by the next one,
  // so the row seems to flow on.
  const auto phase = float(std::fmod(Clock::Game() * kScrollSpeed, kSpacing));
  // At distance 10 this is 7.8 / 3.2 + 1 = 3.4, so 3 arrows. The limit applies before the cast,
  // which keeps huge distances within int.
  const int count = int(std::min((distance - kNearCutoff) / kSpacing + 1, float(kMaxArrows)));
  std::vector<uint32_t> indices;
  for (int i = 0; i < count; ++i) {
    const float along = phase + kFirstArrow + kSpacing * float(i);
    if (along <= distance - kFreeAtTarget) AddArrow(from + ahead * along, ahead, AlphaAt(along / distance), indices);
  }
  if (indices.empty()) return;
  _mesh->SetTriangles(0, std::move(indices));
  _mesh->RecalcBounds();
}

void QelQuestPathArrows::AddArrow(Vec3 place, Vec3 ahead, float alpha, std::vector<uint32_t>& indices) {
  const auto ground = QelFxGround::TryGroundY(place).value_or(QelFxGround::Ground{.y = place.y});
  const Vec3 up = glm::length(ground.normal) < 0.1f ? Vec3(0, 1, 0) : glm::normalize(ground.normal);
  const Vec3 centre = Vec3(place.x, ground.y, place.z) + up * kLift;
  const Vec3 side(ahead.z, 0, -ahead.x);
  // Must come before the corners are added: the size is then the index of this quad's first
  // vertex.
  for (uint32_t corner : {0, 3, 2, 0, 2, 1}) indices.push_back(uint32_t(_mesh->positions.size()) + corner);
  for (Vec2 uv : {Vec2(0, 0), Vec2(1, 0), Vec2(1, 1), Vec2(0, 1)}) {
    _mesh->positions.Edit().push_back(centre + (side * (uv.x - 0.5f) + ahead * (uv.y - 0.5f)) * kArrowSize);
    _mesh->uvs.Edit().push_back(uv);
    _mesh->colors.Edit().push_back(kTint.WithAlpha(alpha));
  }
}
