/*
 * Floats an "Open" button over each warp gate that the player may use and stands near, and asks
 * the server for the gate's list when it is clicked. LateUpdate first brings the list of gate
 * visuals up to date, from the active gates or, failing these, from a scan of the scene, then
 * makes, shows and places the buttons. ResolveGate leads from a visual back to its gate data, both
 * for the range test and for the click. Only one list request is under way at a time.
 */
#include "world/hud/warp_gate_hud.h"

#include "engine/base/log.h"
#include "engine/render/renderer.h"
#include "kit/pick.h"
#include "model/chat/msg_bus.h"
#include "model/units/nation_names.h"
#include "model/units/player_state.h"
#include "model/zones/warp_table.h"
#include "net/game_client/game_client.h"
#include "net/session/net_session.h"
#include "ui/core/follow_screen.h"
#include "ui/core/world_open_button.h"
#include "world/units/unit_bounds.h"
#include "world/warp_gate.h"
#include "world/warp_gate_spawner.h"
#include "world/world_bootstrap.h"

namespace {

constexpr float kServerRange = 20;
// The name label begins 3 above the button and is 25 high: 3 + 25 = 28.
constexpr float kLabelRoom = 28;
constexpr float kAbove = 46;
constexpr Look kNameLook{.text = {1, 0.92f, 0.6f}, .size = 20, .align = Align::Lower};

int NationOf(std::string_view name) {
  // Returns 1 or 2 by the first stem that matches, ignoring case, and 0 for a name that tells
  // nothing.
  if (BeginsFold(name, QelWarpGateSpawner::kRizadStem) || ContainsFold(name, "obj_ka_transmark")) return 1;
  return BeginsFold(name, QelWarpGateSpawner::kVaRevadStem) || ContainsFold(name, "obj_el_transmark") ? 2 : 0;
}

QelWarpGate* NearestGate(Vec3 place, int nation) {
  const auto gates = QelWarpGate::Active();
  const auto* nearest = Nearest(gates, place, {QelWarpGateSpawner::kBindWithin, true}, [nation](QelWarpGate* gate) {
    // Gates closed to this nation yield no position and so are passed over, even when they are
    // closer.
    return gate->OpenTo(nation) ? std::optional(gate->Source()) : std::nullopt;
  });
  return nearest ? *nearest : nullptr;
}

QelWarpGate* ResolveGate(const Node& visual, int nation) {
  // The surest link comes first: a gate on the node itself, then one whose anchor lies in or
  // around the visual, and last the nearest open gate within binding range. The result may be
  // null.
  if (auto own = visual.Get<QelWarpGate>()) return own.get();
  for (QelWarpGate* gate : QelWarpGate::Active()) {
    const Node* anchor = gate->ButtonAnchor.get();
    if (anchor && (anchor->IsWithin(visual) || visual.IsWithin(*anchor))) return gate;
  }
  return NearestGate(visual.WorldPos(), nation);
}

bool IsNear(Vec3 player, const Node& visual, int nation) {
  const QelWarpGate* gate = ResolveGate(visual, nation);
  // Measures from the gate's source, as the click does, so a button that shows agrees with the
  // test made on clicking.
  return FlatDistance(player, gate ? gate->Source() : visual.WorldPos()) <= kServerRange;
}

Vec3 HeadPoint(const Node& visual) {
  const Box bounds = UnionBounds(visual, [](const Renderer& part) { return part.Running(); });
  // Empty bounds, or ones 40 or more across the diagonal, are no use for finding a head; a point
  // 2.2 above the pivot stands in.
  if (bounds.Empty() || glm::length(bounds.Size()) >= 40) return visual.WorldPos() + Vec3(0, 2.2f, 0);
  const Vec3 centre = bounds.Center();
  // The centre is raised to at least 1.4 above the bottom but not past the top: bounds from 0 to 2
  // give 1.4, from 0 to 1 give 1.
  return {centre.x, std::min(std::max(centre.y, bounds.min.y + 1.4f), bounds.max.y), centre.z};
}

std::string GateLabel(const Node& visual, int nation) {
  const auto gate = visual.Above<QelWarpGate>();
  return gate && !gate->DisplayName.empty() ? gate->DisplayName : fmt::format("{} Gate", NationName(nation, "Warp"));
}

bool HasRoom(const UiRect& button) {
  PixelBox box = PixelBox::Of(button);
  box.max.y += kLabelRoom;
  return QelWorldOpenButton::HasRoomFor(box);
}

}  // namespace

void QelWarpGateHud::LateUpdate() {
  const auto* world = QelWorldBootstrap::Instance();
  if (!GameClient(Gate::Gameplay) || !world || !world->LocalPlayer) {
    for (const Visual& visual : _visuals)
      if (visual.root) visual.root->SetActive(false);
    return;
  }
  const Ref<Camera> camera = world->WorldCamera ? world->WorldCamera : Camera::Main();
  if (!camera) return;
  // Has to precede the loop, which dereferences each visual's node: entries whose node is gone are
  // dropped here.
  RefreshVisuals();

  const int own = QelPlayerState::Current().Nation;
  for (Visual& visual : _visuals) {
    // A gate without a nation counts as the player's own. If the player's nation is 0 too, nothing
    // is shown; if only the player's is 0, gates of both nations are.
    const int nation = visual.nation ? visual.nation : own;
    const bool shown =
        nation != 0 && (own == 0 || own == nation) && IsNear(world->LocalPlayer->WorldPos(), *visual.node, nation);
    if (shown && !visual.root) MakeButton(visual, nation);
    if (visual.root) visual.root->SetActive(shown);
    if (shown) PlaceButton(visual, *camera);
  }
}

void QelWarpGateHud::RefreshVisuals() {
  const uint8_t zone = QelPlayerState::Current().Zone;
  const bool changed = _lastGateVersion != QelWarpGate::Version || _lastZone != zone;
  const bool anyGone = std::ranges::any_of(_visuals, [](const Visual& visual) { return !visual.node; });
  if (!_rebuild.Due(Clock::Game()) && !changed && !anyGone) return;
  // After a change the scan need not wait out the interval begun under the old state.
  if (changed) _sceneScan.Reset();
  _lastGateVersion = QelWarpGate::Version;
  _lastZone = zone;

  std::vector<Visual> found;
  for (QelWarpGate* gate : QelWarpGate::Active()) {
    const Ref<Node> seen = gate->ButtonAnchor ? gate->ButtonAnchor : gate->node();
    // Gates without an event cannot be opened, and gates sharing an anchor get one button, from
    // the first of them.
    if (gate->EventIndex < 1 || std::ranges::count(found, seen, &Visual::node)) continue;
    const int ofAnchor = gate->ButtonAnchor ? NationOf(seen->Name()) : 0;
    // A Belong above 2 is capped at 2; below 1 the anchor's name decides, or 0 if there is no
    // anchor.
    found.push_back({.node = seen, .nation = gate->Belong >= 1 ? std::min<int>(gate->Belong, 2) : ofAnchor});
  }
  if (found.empty() && _sceneScan.Due(Clock::Game())) ScanScene(found);

  // Buttons stay with their visuals. After a change of zone they are made anew: the nation may be another one.
  for (Visual& old : _visuals) {
    const auto kept = old.node && !changed ? std::ranges::find(found, old.node, &Visual::node) : found.end();
    if (kept != found.end())
      *kept = old;
    else if (old.root)
      Destroy(*old.root);
  }
  _visuals = std::move(found);
}

void QelWarpGateHud::ScanScene(std::vector<Visual>& found) {
  FoldSet stems = {"obj_ka_transmark00", "obj_el_transmark00", std::string(QelWarpGateSpawner::kRizadStem),
                   std::string(QelWarpGateSpawner::kVaRevadStem)};
  // Adds the shapes of the active gates to the known stems, so that a gate with another shape is
  // found too.
  for (const QelWarpGate* gate : QelWarpGate::Active()) stems.insert(gate->ShapeStem);
  std::vector<Node*> portals;
  for (const Scene& scene : Scenes::All())
    for (Node* root : scene.Roots())
      for (const std::string& stem : stems) QelWarpGateSpawner::FindVisuals(*root, stem, portals);
  for (Node* portal : portals) {
    // Nation 0 is passed because the player's own plays no part in the scan. The distance is
    // tested again below, since a link by component or anchor says nothing about how far apart the
    // two are.
    const QelWarpGate* gate = portal->Active() ? ResolveGate(*portal, 0) : nullptr;
    if (gate && gate->EventIndex > 0 &&
        FlatDistance(gate->Source(), portal->WorldPos()) <= QelWarpGateSpawner::kBindWithin)
      found.push_back({.node = portal, .nation = NationOf(portal->Name())});
  }
  if (!found.empty()) LogInfo("[Warp] HUD scene scan linked {} gate visual(s)", found.size());
}

void QelWarpGateHud::MakeButton(Visual& visual, int nation) {
  // One canvas serves all the buttons and is made along with the first.
  if (!_overlay) _overlay = Panel(AddLayer(node(), "WarpOpenCanvas", {.order = 200}), *this);
  const QelWarpGate* gate = ResolveGate(*visual.node, nation);
  // The group is switched by range in LateUpdate and the button inside it by PlaceButton, so
  // neither undoes the other.
  visual.root = _overlay.AddGroup(fmt::format("WarpOpen_{}", gate ? gate->EventIndex : 0), Stretched()).node();
  // The click keeps its own copies of node and nation, because the Visual itself moves when the
  // list is rebuilt.
  visual.button = QelWorldOpenButton::Create(*visual.root, "Open", *this,
                                             [this, seen = visual.node, nation] { OnOpenClicked(seen, nation); });
  visual.button->rect->PinTo(Vec2(0.5f));
  const Place above{.min = {0, 1}, .max = {1, 1}, .pivot = {0.5f, 0}, .pos = {0, 3}, .size = {80, 25}};
  Text& name = Panel(*visual.button, *this).AddLabel("Name", above, GateLabel(*visual.node, nation), kNameLook);
  auto& outline = name.node().Need<Outline>();
  outline.color = kBlack.WithAlpha(0.9f);
  outline.offset = {1, -1};
}

void QelWarpGateHud::PlaceButton(Visual& visual, const Camera& camera) {
  if (visual.headDue.Due(Clock::Game())) visual.head = HeadPoint(*visual.node);
  // A button under the finger must not slide away before the release.
  if (QelWorldOpenButton::Held()) return;
  UiRect& button = *visual.button->rect;
  // Testing also moves the button. It is tried 46 above the head first and 46 below only if that
  // fails, so it stays at the last place tried.
  const auto fits = [&](float above) {
    return FollowScreen(button, camera, visual.head, {0, above}, 1.5f) && HasRoom(button);
  };
  visual.button->SetActive(fits(kAbove) || fits(-kAbove));  // a small panel seldom covers both
}

void QelWarpGateHud::OnOpenClicked(Ref<Node> visual, int nation) {
  auto* game = GameClient(Gate::Gameplay);
  if (!game) return QelMsgBus::System("Not in game yet.");
  const QelWarpGate* gate = visual ? ResolveGate(*visual, nation) : nullptr;
  if (!gate || gate->EventIndex <= 0) {
    LogWarning("[Warp] Open: no OBJECT_EVENT data for '{}' (the map's object_events.json is missing)",
               visual ? visual->Name() : "?");
    return QelMsgBus::System("Gate data is missing for this map.");
  }
  // Recorded before the range test, so a click that is refused for distance sets it as well.
  QelWarpTable::OpenGate = uint16_t(gate->EventIndex);
  const Ref<Node> body = QelWorldBootstrap::Ensure().LocalPlayer;
  const Vec3 player = body ? body->WorldPos() : Vec3(0);
  const float distance = FlatDistance(player, gate->Source());
  LogInfo("[Warp] Open gate event={} npc={} dist={:.1f} gold={} pos=({:.0f},{:.0f}) eventPos=({:.0f},{:.0f}) visual={}",
          gate->EventIndex, gate->ControlNpcId, distance, QelPlayerState::Current().Gold, player.x, player.z,
          gate->SourceX, gate->SourceZ, visual->Name());
  // Tested again at the click, as the player may have moved since the button was last updated.
  if (distance > kServerRange) return QelMsgBus::System("Move closer to the gate.");
  if (_list.Busy()) return;
  // The handler and the waiting state are both in place before the request goes out, so the reply
  // finds them ready.
  GameEvents().OnObjectEvent.Set(*this, [this] {
    if (_list.Busy()) _list.Take();  // a dropped request still has to meet its list
  });
  _list.Begin();
  game->SendObjectEvent(gate->EventIndex, gate->ControlNpcId);
}
