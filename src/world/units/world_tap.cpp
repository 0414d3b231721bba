/*
 * Tells the touches and clicks meant for the world from the rest, finds the unit at such a point,
 * and opens its stall or talks to it. The places where fingers came down are kept from frame to
 * frame, so Tapped has to see the touches of each frame, and a second call in the same frame no
 * longer reports a finger's tap. Picking asks physics first and falls back to the units' places on
 * the screen. Address tries the stall before the conversation.
 */
#include "world/units/world_tap.h"

#include "engine/physics/queries.h"
#include "engine/platform/input.h"
#include "engine/ui/pointer.h"
#include "model/trade/merchant_registry.h"
#include "model/units/targetable.h"
#include "net/session/net_session.h"
#include "skills/skill_use.h"
#include "world/avatar/remote/other_player.h"
#include "world/npc/npc_special.h"
#include "world/npc/npc_world.h"
#include "world/ports.h"
#include "world/units/local_player.h"
#include "world/units/user_world.h"

namespace WorldTap {

namespace {

bool CanBePicked(const QelTargetable& unit) { return !unit.HiddenFromLocal && !unit.node().Get<QelLocalPlayer>(); }

bool BelongsToUnit(const Collider& collider) {
  const Ref<QelTargetable> unit = collider.node().Above<QelTargetable>();
  return unit && CanBePicked(*unit);
}

// The thin ray goes first, so that a precise aim wins over a neighbour. If it meets no unit, a
// ball of radius 0.85 is swept along the same line and the closest of its hits counts. Triggers
// are included, for a unit's collider may be one, as a warp gate's is.
QelTargetable* PickByRay(const Ray& ray) {
  constexpr float kRange = 120, kThickness = 0.85f;
  constexpr ColliderFilter kUnits{.triggers = true, .wanted = BelongsToUnit};
  std::optional<Hit> nearest = Physics::Ray(ray.from, ray.dir, kRange, kUnits);
  if (!nearest) {
    std::array<Hit, 64> buffer;
    const auto hits = Physics::SweepAll({ray.from, ray.from, kThickness}, ray.dir, kRange, kUnits, buffer);
    if (hits.empty()) return nullptr;
    nearest = std::ranges::min(hits, {}, &Hit::distance);
  }
  return nearest->collider->node().Above<QelTargetable>().get();
}

QelTargetable* PickByScreen(const Camera& camera, Vec2 screen, Vec3 eye) {
  constexpr float kRange = 80, kChest = 0.85f;
  // Both the limit and the best so far: units at 50 and then 30 pixels bring it to 50 and 30,
  // while one at 90 is never taken.
  float bestPixels = 80;
  QelTargetable* best = nullptr;
  for (QelTargetable* unit : QelTargetable::Live()) {
    const Vec3 chest = unit->node().WorldPos() + Vec3(0, kChest, 0);
    if (!CanBePicked(*unit) || glm::distance(chest, eye) > kRange) continue;
    const Vec3 seen = camera.WorldToScreen(chest);
    const float pixels = glm::distance(Vec2(seen), screen);
    // A point behind the camera has no useful place on the screen. The negated comparison also
    // turns away a distance that is not a number.
    if (seen.z <= 0 || !(pixels < bestPixels)) continue;
    bestPixels = pixels;
    best = unit;
  }
  return best;
}

const QelOtherPlayer* RemoteBody(int16_t id) {
  auto* users = QelUserWorld::Instance();
  return users ? users->TryGet(id) : nullptr;
}

void TryOpenFriendlyNpc(const QelTargetable& unit) {
  if (unit.ServerIsTarget() || unit.IsDead || RemoteBody(unit.ServerId)) return;
  if (QelNpcSpecial::IsNonInteractive(unit.DisplayName)) return;
  TalkToNpc(unit.ServerId, QelNpcWorld::Ensure().TryGet(unit.ServerId));
}

// Whether the finger or the mouse button that goes down there means the world.
bool IsMeant(int finger, Vec2 pos, double at) {
  const auto* skills = QelSkillUse::Instance();
  return !TalksToNpc() && !(skills && skills->IsAimingRegion()) && !ui::IsOver(finger) && !ui::IsHasty(pos, at);
}

// Where the fingers came down that may still become a tap. One that moves on turns the camera.
std::map<int, Vec2> resting;

bool IsTap(const Touch& touch) {
  if (touch.phase == TouchPhase::Began) {
    // A finger's number may come again, so what is left of its last touch goes first.
    resting.erase(touch.finger);
    if (IsMeant(touch.finger, touch.pos, touch.at)) resting.emplace(touch.finger, touch.pos);
    return false;
  }
  const auto finger = resting.find(touch.finger);
  if (finger == resting.end()) return false;
  const bool rests = glm::distance(touch.pos, finger->second) < ui::TapSlack();
  if (rests && (touch.phase == TouchPhase::Moved || touch.phase == TouchPhase::Still)) return false;
  // A finger that strays is forgotten, so coming back to where it began makes no tap. One that
  // ends in any way but Ended is dropped as well.
  resting.erase(finger);
  return rests && touch.phase == TouchPhase::Ended;
}

}  // namespace

std::optional<Vec2> Tapped() {
  std::optional<Vec2> at;
  // Each touch must pass through IsTap, even after a tap is found, to keep the resting fingers up
  // to date. The last tap wins, and a mouse press wins over it.
  for (const Touch& touch : Input::Touches())
    if (IsTap(touch)) at = touch.pos;
  if (Input::MousePressed(0) && IsMeant(MouseFinger(0), Input::MousePos(), Input::MouseChangedAt(0)))
    at = Input::MousePos();
  return at;
}

QelTargetable* PickTargetable(const Camera& camera, Vec2 screen) {
  const Ray ray = camera.ScreenRay(screen);
  QelTargetable* unit = PickByRay(ray);
  return unit ? unit : PickByScreen(camera, screen, ray.from);
}

bool TryOpenMerchantStall(const QelTargetable& unit) {
  if (!unit.IsPlayer && unit.ServerIsTarget()) return false;
  if (unit.ServerId < 1 || !GameClient(Gate::Gameplay)) return false;
  const QelOtherPlayer* body = RemoteBody(unit.ServerId);
  // The registry and the body's own state are two sources for the same thing; either is enough.
  // Buying is asked first and decides how the stall opens.
  const auto bodyIs = [&](uint8_t state) { return body && body->IsMerchant && body->MerchantState == state; };
  const bool buys = QelMerchantRegistry::IsBuying(unit.ServerId) || bodyIs(QelMerchantRegistry::Buying);
  if (!buys && !QelMerchantRegistry::IsSelling(unit.ServerId) && !bodyIs(QelMerchantRegistry::Selling)) return false;
  OpenStall(unit.ServerId, buys);
  return true;
}

void Address(QelTargetable& unit) {
  if (unit.ServerId < 1 || !GameClient(Gate::Gameplay)) return;
  if (!TryOpenMerchantStall(unit)) TryOpenFriendlyNpc(unit);
}

}  // namespace WorldTap
