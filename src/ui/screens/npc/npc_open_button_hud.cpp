/*
 * Keeps an open button over each nearby NPC that can be opened, and starts the talk when it is
 * clicked. LateUpdate collects the candidates anew each frame, nearest first, lets ShowOpen create
 * or move their buttons, and then hides those that weren't seen. The views are kept by server id
 * in _buttons, so an NPC that comes back into range finds its button again. A click carries only
 * the id, and the unit is looked up at that moment.
 */
#include "ui/screens/npc/npc_open_button_hud.h"

#include "boot/settings.h"
#include "engine/base/log.h"
#include "engine/base/text.h"
#include "model/chat/msg_bus.h"
#include "model/units/targetable.h"
#include "net/session/net_session.h"
#include "ui/core/follow_screen.h"
#include "ui/core/world_open_button.h"
#include "world/nameplates/nameplate.h"
#include "world/npc/npc_special.h"
#include "world/npc/npc_unit.h"
#include "world/npc/npc_world.h"
#include "world/ports.h"
#include "world/units/unit_bounds.h"
#include "world/world_bootstrap.h"

namespace {

bool IsBodyPart(const Renderer& part) {
  const std::string& name = part.node().Name();
  return part.IsEnabled() && !IsParticles(part) && !IsNameplatePart(part) && !name.starts_with("FX_") &&
         !ContainsFold(name, "Nameplate");
}

Vec3 ResolveCenter(const Node& unit) {
  // A body 2 high gives its own middle. One without parts, or with a height outside these bounds,
  // gives a point 1 above the unit's position.
  constexpr float kLowest = 0.05f, kHighest = 12;
  const Box body = UnionBounds(unit, IsBodyPart);
  const bool plausible = !body.Empty() && body.Size().y > kLowest && body.Size().y < kHighest;
  return plausible ? body.Center() : unit.WorldPos() + Vec3(0, 1, 0);
}

bool IsInFront(const Camera& camera, Vec3 point) {
  constexpr float kNearest = 0.05f;
  return glm::dot(point - camera.node().WorldPos(), camera.node().Forward()) > kNearest;
}

// A little above the NPC's middle, but over its name where it would hide that.
Vec2 PlaceAbove(const QelNpcUnit& unit, Vec3 center, const UiRect& canvas, const Camera& camera) {
  constexpr float kAbove = 46;
  constexpr float kNameRoom = 32;  // half of the button and half of the name
  const auto plate = unit.node().Get<QelNameplate>();
  if (!plate) return {0, kAbove};
  const bool chosen = QelTargetable::Current && &QelTargetable::Current->node() == &unit.node();
  if (chosen) return {0, 0};  // its name is larger, over a health bar
  const auto heightOf = [&](Vec3 point) { return canvas.ToLocal(Vec2(camera.WorldToScreen(point))).y; };
  const float name = heightOf(plate->NamePlace()) - heightOf(center);
  // A name 60 above the middle is only 14 from the button's usual 46, so the button moves to 92. A
  // name at 100 is 54 away and leaves it at 46.
  return {0, std::abs(name - kAbove) < kNameRoom ? name + kNameRoom : kAbove};
}

}  // namespace

void QelNpcOpenButtonHud::LateUpdate() {
  const Node* player = QelWorldBootstrap::OwnBody();
  if (!GameClient(Gate::Gameplay) || !player) return HideAll();
  const Ref<Camera> camera = Camera::Main();
  if (!camera) return;
  CollectCandidates(*player, *camera);
  for (const Candidate& candidate : _candidates) ShowOpen(*candidate.unit, *camera);
  for (auto& [id, view] : _buttons) {
    // Reading the mark also clears it, so each frame has to earn it anew. A view whose NPC is gone
    // loses its root here and its entry just below.
    if (view.root) view.root->SetActive(std::exchange(view.seen, false));
    if (view.root && !view.follow) Destroy(*view.root);
  }
  std::erase_if(_buttons, [](const auto& entry) { return !entry.second.root; });
}

void QelNpcOpenButtonHud::CollectCandidates(const Node& player, const Camera& camera) {
  _candidates.clear();
  QelNpcWorld::Ensure().EachUnit([&](QelNpcUnit& unit) {
    const Vec3 place = unit.node().WorldPos();
    const float distance = glm::distance(place, player.WorldPos());
    // Written as a negation so that a distance that is not a number is refused too.
    if (!(distance <= InteractRange) || unit.ServerId < 1 || !IsInFront(camera, place)) return;
    if (unit.node().IsWithin(player) || !QelNpcSpecial::HasOpenAction(&unit)) return;
    // Inserted in order of distance, so that the cap below cuts off the farthest.
    _candidates.insert(std::ranges::upper_bound(_candidates, distance, {}, &Candidate::distance), {&unit, distance});
  });
  if (QelSettings::CrowdFit && _candidates.size() > CrowdOpenCap) _candidates.resize(CrowdOpenCap);
}

void QelNpcOpenButtonHud::ShowOpen(QelNpcUnit& unit, const Camera& camera) {
  constexpr float kSlack = 1.5f;
  ButtonView& view = EnsureButton(unit);
  if (view.centerDue.Due(Clock::Game())) view.center = ResolveCenter(unit.node());
  // Marked before the return below: while a button is held its view stays up, and only the moving
  // stops.
  view.seen = true;
  if (QelWorldOpenButton::Held()) return;
  UiRect& button = *view.button->rect;
  const Vec2 above = PlaceAbove(unit, view.center, *view.root->rect, camera);
  // The room is checked second, because it is measured on the button where FollowScreen has put
  // it.
  view.button->SetActive(FollowScreen(button, camera, view.center, above, kSlack) &&
                         QelWorldOpenButton::HasRoomFor(PixelBox::Of(button)));
}

QelNpcOpenButtonHud::ButtonView& QelNpcOpenButtonHud::EnsureButton(QelNpcUnit& unit) {
  const int16_t id = unit.ServerId;
  ButtonView& view = _buttons[id];
  // The same id may meanwhile belong to another unit; its old button is then destroyed and a new
  // view replaces the whole entry, the kept centre included.
  if (view.root && view.follow == &unit) return view;
  if (view.root) Destroy(*view.root);
  if (!_overlay) _overlay = Panel(AddLayer(node(), "NpcOpenCanvas", {.order = 200}), *this);
  Node& root = _overlay.AddGroup(fmt::format("NpcOpen_{}", id), Stretched()).node();
  // The action captures the id and not the unit, which may be gone by the time of the click.
  Node& button = QelWorldOpenButton::Create(
      root, "Open", *this, [this, id] { OnOpenClicked(id); }, QelWorldOpenButton::Tone::Red);
  button.SetActive(false);  // until it has its place
  return view = {.follow = unit, .root = root, .button = button};
}

void QelNpcOpenButtonHud::OnOpenClicked(int16_t serverId) {
  if (!GameClient(Gate::Gameplay)) {
    LogWarning("[NpcOpen] Click ignored — not INGAME yet");
    return QelMsgBus::System("Not in game yet.");
  }
  LogInfo("[NpcOpen] Open sid={}", serverId);
  TalkToNpc(serverId, QelNpcWorld::Ensure().TryGet(serverId));
}

void QelNpcOpenButtonHud::HideAll() {
  // Only hidden, not destroyed, so the buttons can be used again once the player is back in play.
  for (auto& [id, view] : _buttons)
    if (view.root) view.root->SetActive(false);
}

void QelNpcOpenButtonHud::Destroyed() {
  if (_overlay) Destroy(_overlay.node());
}
