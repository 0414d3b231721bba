/*
 * Puts a counter before a stall's keeper and a display of wares over his head. AttachLocal makes
 * the stall under the body, and SetLod then decides by tier and distance which of the two are
 * wanted. A wanted display is only a wish at first: LateUpdate makes it when the keeper comes into
 * view, and then moves it along each frame. The displays hang on one canvas shared by all stalls,
 * apart from the bodies. The crowd budget is shared too: any stall's LateUpdate may run it for
 * all, and it grants displays to the nearest ones.
 */
#include "ui/screens/market/merchant_stall.h"

#include "boot/pack.h"
#include "boot/settings.h"
#include "engine/assets/template.h"
#include "engine/base/log.h"
#include "engine/platform/input.h"
#include "engine/scene/scenes.h"
#include "items/tooltip/item_tooltip_ui.h"
#include "kit/pick.h"
#include "kit/timing.h"
#include "model/trade/merchant_registry.h"
#include "model/units/player_state.h"
#include "model/units/targetable.h"
#include "ui/core/follow_screen.h"
#include "ui/core/kit/code_window.h"
#include "ui/core/kit/find_element.h"
#include "ui/core/kit/pixel_box.h"
#include "ui/core/world_open_button.h"
#include "ui/screens/market/pazar_tool_tip_hud.h"
#include "ui/screens/market/pazar_util.h"
#include "ui/screens/market/stall_prop.h"
#include "world/avatar/remote/other_player.h"
#include "world/nameplates/nameplate.h"
#include "world/ports.h"
#include "world/units/local_player.h"
#include "world/units/remote_player_state.h"
#include "world/units/unit_bounds.h"
#include "world/world_bootstrap.h"

namespace {

using Tier = QelPlayerLodTier;

constexpr std::string_view kSectionResource = "UI/QelmExport/PazarSection/PazarSection";
constexpr size_t kCrowdSectionCap = 8;
constexpr double kCrowdBudgetInterval = 0.2;
constexpr float kMaxViewDistance = 35;
constexpr float kLimitedSectionDistance = 12;
constexpr float kLimitedStallDistance = 18;

// One timer for all stalls: each calls TickCrowdBudget every frame, but between forced passes only
// the first call after the interval does the work.
Every crowdTick{kCrowdBudgetInterval};
// Remembers that the budget has decided over displays, so that switching CrowdFit off gives them
// back once and not every frame.
bool crowdBudgetInForce = false;

// A setting of 2 is held to 1.6 and one of 0.1 raised to 0.4.
Vec2 DisplayScale() { return Vec2(std::clamp(QelSettings::PazarSectionScale, 0.4f, 1.6f)); }

// In the middle of the canvas, standing on its lower edge.
void PlaceDisplay(UiRect& display, Vec2 size) {
  display.SetAnchors(Vec2(0.5f), Vec2(0.5f)).SetPivot({0.5f, 0}).SetSize(size).SetScale(DisplayScale());
}

// The narrower limit wins: 12 whenever sections are limited, 18 when only the view is, and 35 with
// neither.
float SectionViewDistance() {
  if (QelSettings::LimitPazarSections) return kLimitedSectionDistance;
  return QelSettings::LimitPazarView ? kLimitedStallDistance : kMaxViewDistance;
}

Ref<Camera> ViewCamera() {
  static Ref<Camera> camera;
  static int foundInFrame = -1;
  // The main camera is looked up once a frame, however many stalls ask. A change of camera is
  // therefore noticed in the next frame.
  if (std::exchange(foundInFrame, Clock::Frame()) != Clock::Frame()) camera = Camera::Main();
  return camera;
}

Node& WorldCanvas() {
  static Ref<Node> canvas;
  if (canvas) return *canvas;
  canvas = Node::Create("PazarWorldCanvas");
  Scenes::Keep(*canvas);
  MakeLayer(*canvas, {.order = 88, .match = 0.5f});
  return *canvas;
}

Node& BuildProceduralDisplay(Node& canvas) {
  Node& box = Node::Create("MerchantDisplayFallback", &canvas);
  PlaceDisplay(box.Add<UiRect>(), {180, 49});
  box.Add<Image>().color = {0.22f, 0.24f, 0.28f, 0.92f};
  return box;
}

// "UPC_17_Ilse" is "Ilse".
std::string_view StripUpcPrefix(std::string_view name) {
  // The search starts behind the tag and stops at the first underscore, so "UPC_17_Ilse_B" gives
  // "Ilse_B". "UPC_17" has no such underscore and "UPC_17_" nothing after it, so both stay whole.
  constexpr std::string_view kTag = "UPC_";
  const size_t end = name.starts_with(kTag) ? name.find('_', kTag.size()) : name.npos;
  return end == name.npos || end + 1 == name.size() ? name : name.substr(end + 1);
}

std::string RemoteName(const Node& body) {
  const auto player = body.Above<QelOtherPlayer>();
  return std::string(StripUpcPrefix(player && !player->DisplayName.empty() ? player->DisplayName : body.Name()));
}

bool IsOfflineKeeper(const Node& body) {
  constexpr uint8_t kMerchantUserType = 1;
  const auto player = body.Above<QelOtherPlayer>();
  return player && player->UserType == kMerchantUserType;
}

Tier TierOf(const Node& body) {
  const auto player = body.Above<QelOtherPlayer>();
  // A body that belongs to no other player, such as one's own, counts as near.
  if (!player) return Tier::Near;
  return player->LodTier() == Tier::None ? Tier::Far : player->LodTier();
}

bool IsBodyPart(const Renderer& part) {
  // The counter hangs under the body as well, and name plates may float above it. Counted in, they
  // would falsify the head's height and push the display upwards.
  return part.IsEnabled() && !IsParticles(part) && !part.node().Above<QelStallPart>() &&
         !ContainsAny(part.node().Name(), {"Nameplate", "NameFill", "NameOutline", "Clan"});
}

// Displays and "Open" buttons may lie over each other, but not over the rest of the interface.
bool HasRoom(const Node& display) {
  return QelWorldOpenButton::HasRoomFor(PixelBox::Around(display),
                                        [](const Node& hit) { return bool(hit.Above<QelMerchantDisplayTag>()); });
}

}  // namespace

// ---- All stalls

QelMerchantStall& QelMerchantStall::AttachLocal(Node& body, std::span<const uint32_t> itemIds, bool slaveVariant,
                                                bool buying) {
  const auto known = body.Below<QelMerchantStall>();
  // The counter is built for one variant and one kind, so a stall that differs in either is
  // replaced, not changed.
  if (known && known->_slaveVariant == slaveVariant && known->_buying == buying) {
    if (!itemIds.empty()) known->RefreshIcons(itemIds);
    return *known;
  }
  DetachLocal(body);
  auto& stall = Node::Create("MerchantStall", &body).Add<QelMerchantStall>();
  // These four must be set before SetLod, which measures the distance to _follow, treats one's own
  // stall apart and builds the counter from the other two.
  stall._follow = body;
  stall._isLocalOwner = bool(body.Above<QelLocalPlayer>());
  stall._slaveVariant = slaveVariant;
  stall._buying = buying;
  stall.RefreshIcons(itemIds);
  stall.SetLod(TierOf(body));
  return stall;
}

void QelMerchantStall::DetachLocal(Node& body) {
  // The first pass finds the stalls beneath the body, the second those that follow it but hang
  // elsewhere.
  body.Each<QelMerchantStall>([](QelMerchantStall& stall) { Destroy(stall.node()); });
  All<QelMerchantStall>([&](QelMerchantStall& stall) {
    if (stall._follow == &body) Destroy(stall.node());
  });
}

void QelMerchantStall::RefreshViewLimits() {
  // Setting the same tier again makes each stall measure its distance against the current
  // settings. That may grant more displays than the crowd allows, so the budget is forced right
  // afterwards.
  All<QelMerchantStall>([](QelMerchantStall& stall) { stall.SetLod(stall._lod); });
  TickCrowdBudget(true);
}

void QelMerchantStall::TickCrowdBudget(bool force) {
  if (!QelSettings::CrowdFit) {
    // The flag is cleared before the call, because RefreshViewLimits comes back here. The second
    // time it finds false and the recursion ends.
    if (std::exchange(crowdBudgetInForce, false)) RefreshViewLimits();
    return;
  }
  if (force) crowdTick.Reset();
  if (!crowdTick.Due(Clock::Real())) return;
  crowdBudgetInForce = true;

  // Without an own body all distances are 0, and the stable sort leaves the stalls in the order in
  // which they were found.
  const Node* player = QelWorldBootstrap::OwnBody();
  std::vector<std::pair<float, QelMerchantStall*>> near;
  All<QelMerchantStall>([&](QelMerchantStall& stall) {
    if (stall.CompetesForDisplay())
      near.emplace_back(player ? glm::distance(player->WorldPos(), stall._follow->WorldPos()) : 0, &stall);
  });
  std::ranges::stable_sort(near, {}, [](const auto& offer) { return offer.first; });
  for (size_t rank = 0; rank < near.size(); ++rank) {
    QelMerchantStall& stall = *near[rank].second;
    // Ranks 0 to 7 get a display and the ninth stall is turned down. This overrides what SetLod
    // wished, but FollowKeeper still hides those out of range.
    stall.WantDisplay(rank < kCrowdSectionCap);
    // Each display goes behind those handled before it: stalls at distances 3, 5 and 9 end up as
    // 9, 5, 3 from back to front.
    if (stall._display) stall._display->SetIndex(0);  // the nearest ends up in front of the others
  }
}

void QelMerchantStall::ApplySectionScale() {
  All<QelMerchantStall>([](QelMerchantStall& stall) {
    if (stall._display) stall._display->rect->SetScale(DisplayScale());
  });
}

// ---- What is shown of one

bool QelMerchantStall::CompetesForDisplay() const { return !_isLocalOwner && _lod == Tier::Near && _follow; }

QelMerchantStall::Wanted QelMerchantStall::WantedParts() const {
  Wanted wanted{.prop = _lod >= Tier::Mid, .display = _lod == Tier::Near};
  const auto camera = ViewCamera();
  // One's own stall is never limited by distance, and without a camera there is nothing to measure
  // from.
  if (_isLocalOwner || !_follow || !camera) return wanted;
  const float distance = glm::distance(camera->node().WorldPos(), _follow->WorldPos());
  // With both limits on, a near stall at distance 15 keeps its counter but loses the display, and
  // at 20 it loses both.
  if (QelSettings::LimitPazarView && distance > kLimitedStallDistance) return {};
  if (QelSettings::LimitPazarSections && distance > kLimitedSectionDistance) wanted.display = false;
  return wanted;
}

void QelMerchantStall::SetLod(Tier tier) {
  _lod = _isLocalOwner ? Tier::Near : tier;
  const Wanted wanted = WantedParts();
  // Built when first wanted and from then on only switched, so coming and going costs no
  // rebuilding.
  if (wanted.prop && !_prop) _prop = BuildStallProp(node(), _buying, _slaveVariant);
  if (_prop) _prop->SetActive(wanted.prop);
  WantDisplay(wanted.display);
}

void QelMerchantStall::WantDisplay(bool wanted) {
  // Granting only sets the flag, and FollowKeeper shows the display once it has a place. Refusing
  // hides it at once, since LateUpdate no longer touches a display that isn't wanted.
  _displayWanted = wanted;
  if (!wanted) HideDisplay();
}

void QelMerchantStall::HideDisplay() {
  if (_display) _display->SetActive(false);
}

void QelMerchantStall::LateUpdate() {
  TickCrowdBudget(false);
  if (_displayWanted && _follow) FollowKeeper();
}

void QelMerchantStall::Destroyed() {
  // The display hangs on the shared canvas and wouldn't go with the stall's own node.
  if (_display) Destroy(*_display);
}

// The display is made only here, so that those which the crowd budget turns down cost nothing.
void QelMerchantStall::FollowKeeper() {
  constexpr float kAboveHead = 0.35f;
  constexpr float kLeastDepth = 0.1f;
  constexpr float kSlack = 1.5f;
  const auto camera = ViewCamera();
  if (!camera) return HideDisplay();
  // Going through all the renderers of a body is costly, so the height is measured at intervals,
  // while the place on the ground is read each frame.
  if (Clock::Game() >= _refreshHeadAt) RefreshHeadHeight();
  Vec3 anchor = _follow->WorldPos();
  anchor.y = _headWorldY + kAboveHead;
  const bool inRange = glm::distance(camera->node().WorldPos(), anchor) <= SectionViewDistance();
  // A point behind the camera could still yield a place on the screen, hence the test of depth.
  // Written this way round it also turns down a depth that isn't a number.
  if (!inRange || !(camera->WorldToScreen(anchor).z >= kLeastDepth)) return HideDisplay();
  EnsureDisplay();
  if (!_display->ActiveSelf()) {
    _display->SetActive(true);
    _display->SetIndex(-1);
  }
  FollowScreen(*_display->rect, *camera, anchor, Vec2(0), kSlack);
  // Not switched off, since its place can only be told while it is laid out.
  auto& group = _display->Need<CanvasGroup>();
  group.blocksHits = HasRoom(*_display);
  // Without room the display is both unseen and open to taps, which reach what lies beneath it.
  group.alpha = group.blocksHits ? 1 : 0;
}

void QelMerchantStall::RefreshHeadHeight() {
  constexpr double kInterval = 2.5;
  constexpr float kUsualHeight = 1.7f;
  const Box body = UnionBounds(*_follow, IsBodyPart);
  // A body with no visible parts is taken to be 1.7 high: standing at 10 its head is at 11.7, and
  // the display's anchor at 12.05.
  _headWorldY = body.Empty() ? _follow->WorldPos().y + kUsualHeight : body.max.y;
  _refreshHeadAt = Clock::Game() + kInterval;
}

// ---- The display

void QelMerchantStall::EnsureDisplay() {
  if (_display) return;
  if (!BuildSection(WorldCanvas())) _display = BuildProceduralDisplay(WorldCanvas());
  _display->Add<QelMerchantDisplayTag>().Owner = _follow;
  // The ids may have come long before the display, when there were no slots to fill. The plain box
  // has none either, so there this changes nothing.
  ApplyDisplayIcons();
}

bool QelMerchantStall::BuildSection(Node& canvas) {
  constexpr Vec2 kSectionPlace{0, 60};
  static unsigned made = 0;
  const auto layout = QelPack::Load<Template>(kSectionResource);
  if (!layout) {
    LogWarning("[Merchant] Layout '{}' is missing: a plain box takes its place", kSectionResource);
    return false;
  }
  // The copy stays inactive while it is set up, and FollowKeeper switches it on.
  Node& display = layout->Make(&canvas, CopyAs::Inactive);
  display.SetName(fmt::format("PazarSection_{}", ++made));
  PlaceDisplay(display.Need<UiRect>(), Vec2(0));
  const auto normal = display.Child("Pazar");
  const auto offline = display.Child("SlaveMerchant");
  // The offline section serves the slave variant, and any stall if the normal one is missing. A
  // slave variant without an offline section takes the normal one. With neither, the caller falls
  // back to the plain box.
  const auto section = (_slaveVariant && offline) || !normal ? offline : normal;
  if (!section) {
    Destroy(display);
    return false;
  }
  for (const Ref<Node>& child : {display.Child("ItemSlot"), normal, offline})
    if (child) child->SetActive(child == section);
  section->Need<UiRect>().SetPos(kSectionPlace);
  _display = display;
  WireSection(*section);
  return true;
}

void QelMerchantStall::WireSection(Node& section) {
  const auto plate = section.Find("AfkMerchantOwner");
  if (const auto name = plate ? plate->Get<Text>() : nullptr) {
    // The name is chosen by a player, so markup in it is shown as typed.
    name->rich = false;
    name->smallest = 8;
    name->Set(_isLocalOwner ? QelPlayerState::Current().Name : RemoteName(*_follow));
    if (_slaveVariant || IsOfflineKeeper(*_follow)) name->color = QelNameplate::ColorSlaveMerchant;
  }
  if (const auto open = section.Find("open"); open && _isLocalOwner) {
    open->SetActive(false);
  } else if (const auto button = open ? open->Below<Button>() : nullptr) {
    QelWorldOpenButton::StyleExisting(*open, "Open", QelWorldOpenButton::Tone::Blue);
    OnClick(button->node(), *this, [this] { OpenSellerStall(); });
  }
  const auto items = section.Find("items");
  // The children are named "ItemSlot", "ItemSlot (1)" and so on up to "ItemSlot (3)". One that is
  // missing leaves its entry null, and ApplyDisplayIcons passes over it.
  for (size_t i = 0; items && i < DisplaySlots; ++i)
    _slots[i] = items->Child(i == 0 ? "ItemSlot" : fmt::format("ItemSlot ({})", i));
}

void QelMerchantStall::RefreshIcons(std::span<const uint32_t> itemIds) {
  _itemIds = {};
  // Gaps are closed: 0, 7, 0, 9, 4, 5, 6 becomes 7, 9, 4, 5. With fewer wares the remaining
  // entries stay 0, and their slots are hidden.
  for (size_t shown = 0; const uint32_t id : itemIds)
    if (id != 0 && shown < DisplaySlots) _itemIds[shown++] = id;
  ApplyDisplayIcons();
}

void QelMerchantStall::ApplyDisplayIcons() {
  for (size_t i = 0; i < DisplaySlots; ++i) {
    const Ref<Node> slot = _slots[i];
    if (!slot) continue;
    slot->SetActive(_itemIds[i] != 0);
    QelmPazarUtil::FillSlotVisual(slot, _itemIds[i], "");
    QelmPazarUtil::SetTextUnder(slot, "amont", "");
    if (const auto button = QelmPazarUtil::SlotButton(slot))
      OnClick(button->node(), *this, [this, i] { ShowSlotToolTip(_itemIds[i]); });
  }
}

// ---- Taps

int16_t QelMerchantStall::SellerSid() const {
  const auto unit = _follow ? _follow->Above<QelTargetable>() : nullptr;
  // 0 stands for no known seller, and both callers treat it so.
  return unit ? unit->ServerId : 0;
}

void QelMerchantStall::OpenSellerStall() const {
  if (const int16_t sid = SellerSid(); sid > 0) OpenStall(sid, QelMerchantRegistry::IsBuying(sid));
}

void QelMerchantStall::ShowSlotToolTip(uint32_t itemId) {
  QelPazarToolTipHud::Hide();
  auto& tooltip = QelItemTooltipUi::Ensure(hudCanvas ? hudCanvas.get() : &WorldCanvas());
  // One's own stall, or one whose keeper has no server id, gets a plain tooltip, as there is
  // nothing to open.
  if (_isLocalOwner || SellerSid() < 1) return tooltip.Show({.itemId = itemId}, Input::MousePos());
  // The tooltip can outlast the stall, so it holds a reference that is tested at the tap.
  tooltip.ShowAction(itemId, Input::MousePos(), "Pazarı Gör", [stall = Ref(*this)] {
    if (stall) stall->OpenSellerStall();
  });
}
