/*
 * Hangs looping glow effects on both wrists for items with a pathos resource, and turns flat parts
 * of such effects to the camera. AttachPathosGlow finds the resource and plus level, lets
 * PathosEffects name the effects for each hand, and AttachPathosOnHand starts them on a new holder
 * node under the wrist. The holder's QelPathosHandFx keeps the started bundles, so they end with
 * it. The billboards work apart from this in LateUpdate and share one camera position per frame.
 */
#include "world/avatar/dress/pathos_glow.h"

#include "engine/base/clock.h"
#include "engine/render/camera.h"
#include "fx/fx_mgr.h"
#include "model/items/item_database.h"
#include "model/items/item_slot_map.h"
#include "world/avatar/dress/attachment_basics.h"
#include "world/avatar/dress/bone_lookup.h"
#include "world/avatar/dress/plug_effects.h"

namespace {

constexpr Vec3 kOnTheWrist{0, 0.02f, 0.04f};

QelFxBundle* StartGlow(Node& holder, Node& body, std::string_view effect) {
  QelFxBundle::Spawn spawn;
  spawn.MoveType = QelFxBundle::MoveNone;
  spawn.Source = body;
  spawn.SourceJoint = -1;
  spawn.Target = body;
  spawn.TargetJoint = -1;
  spawn.Follow = holder;
  spawn.InheritFollowRotation = true;
  spawn.Looping = true;
  spawn.PinLive = true;
  return QelFxMgr::Ensure().TriggerFile(fmt::format("fx\\{}.xml", effect), spawn);
}

void AttachPathosOnHand(Node& body, const Dress::Bones& bones, uint32_t itemId, bool rightHand,
                        std::span<const std::string_view> effects) {
  const std::string_view hand = Dress::HandName(rightHand);
  const int joint = Dress::ResolveLooksWristJoint(bones, rightHand);
  Node* wrist = Dress::BoneAt(bones, joint);
  // A missing wrist ends only this hand; AttachPathosGlow still tries the other one.
  if (!wrist) return LogWarning("[Equip] Pathos {} wrist missing item={}", hand, itemId);
  Node& holder = Node::Create(fmt::format("{}Pathos_{}", Dress::kCostumePrefix, hand), wrist);
  Dress::Place(holder, body, kOnTheWrist);
  auto& host = holder.Add<QelPathosHandFx>();
  int started = 0;
  for (std::string_view effect : effects) {
    QelFxBundle* glow = StartGlow(holder, body, effect);
    // Register ignores a null bundle, so an effect that failed to start shows up only in the
    // logged count.
    host.Register(glow);
    if (glow) ++started;
  }
  LogInfo("[Equip] Pathos glow item={} {} joint={} bone='{}' fx={}/{}", itemId, hand, joint, wrist->Name(), started,
          effects.size());
}

// All billboards share one search for the camera in each frame.
std::optional<Vec3> CameraPosition() {
  static int frame = -1;
  static std::optional<Vec3> position;
  // The exchange stores the current frame and yields the one seen last, so the first caller in a
  // frame searches and later callers get its answer, even when that was no camera.
  if (std::exchange(frame, Clock::Frame()) == Clock::Frame()) return position;
  const auto camera = Camera::Main();
  position = camera ? std::optional(camera->node().WorldPos()) : std::nullopt;
  return position;
}

}  // namespace

uint32_t Dress::PathosResource(uint32_t itemId) {
  if (itemId == 0) return 0;
  const QelItemResolved item = QelItemDatabase::Resolve(itemId);
  if (!item.Ok()) return 0;
  const uint32_t resource = item.ResrcId() ? item.ResrcId() : item.Basic->DwIDResrc;
  return QelItemSlotMap::IsPathosResrc(resource) ? resource : 0;
}

std::vector<std::string_view> Dress::PathosEffects(uint32_t resource, int plus, bool rightHand) {
  constexpr uint32_t kFirstResource = 50'860'000;
  constexpr std::string_view kColours[] = {"70302_new_myne_all", "70302_new_myne_allg", "70302_new_myne_allx",
                                           "70302_new_myne_allv"};
  constexpr int kHighPlus = 7;
  // The remainder picks the colour: resource 50'860'006 gives 6 % 4 = 2, the third name. A plus of
  // 8 then adds two more effects, the last one differing by hand.
  std::vector<std::string_view> effects = {kColours[(resource - kFirstResource) % std::size(kColours)]};
  if (plus > 0) effects.push_back("70302_new_myne_allplus");
  if (plus >= kHighPlus) effects.push_back(rightHand ? "70302_new_myne_allplusss" : "70302_new_myne_allpluss");
  return effects;
}

void Dress::AttachPathosGlow(Node& body, const Bones& bones, uint32_t itemId) {
  if (itemId == 0 || bones.empty()) return;
  const uint32_t resource = PathosResource(itemId);
  if (resource == 0) return LogInfo("[Equip] Pathos item={} has no wrist fx resource", itemId);
  const int plus = QelItemDatabase::Resolve(itemId).ResolvePlus();
  const auto right = PathosEffects(resource, plus, true);
  AttachPathosOnHand(body, bones, itemId, true, right);
  AttachPathosOnHand(body, bones, itemId, false, PathosEffects(resource, plus, false));
  LogInfo("[Equip] Pathos item={} resrc={} stem='{}' plus={}", itemId, resource, right.front(), plus);
}

void QelPathosBillboard::LateUpdate() {
  constexpr float kNearestSquared = 0.0001f;
  constexpr float kSmallestTurn = 0.35f;  // degrees
  const auto camera = CameraPosition();
  if (!camera) return;
  const Vec3 away = node().WorldPos() - *camera;
  if (glm::dot(away, away) < kNearestSquared) return;
  const Quat wanted = LookRotation(away);
  // A quaternion and its negative mean the same turn, hence the abs; the min keeps rounding from
  // pushing acos out of its domain. _lastRotation changes only when a turn is applied, so small
  // camera moves add up until they pass the limit.
  const float alike = std::min(std::abs(glm::dot(wanted, _lastRotation)), 1.f);
  if (glm::degrees(2 * std::acos(alike)) < kSmallestTurn) return;
  node().SetWorldRot(wanted);
  _lastRotation = wanted;
}
