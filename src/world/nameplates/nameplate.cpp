/*
 * Shows names, speech and health above units, as a screen panel or as a lighter label in the
 * scene. The setters first call Become to say whose plate it is and then Apply to store the texts.
 * LateUpdate does the rest each frame: it checks whether the plate is wanted, follows the head's
 * height, refreshes the texts now and then, and chooses between panel and label. Both are created
 * on first need and afterwards hidden rather than destroyed, so a plate can switch between them
 * cheaply.
 */
#include "world/nameplates/nameplate.h"

#include "boot/mobile_perf.h"
#include "boot/settings.h"
#include "boot/ui_fonts.h"
#include "engine/platform/device.h"
#include "engine/render/camera.h"
#include "engine/render/label3d.h"
#include "kit/pick.h"
#include "model/social/king_title_registry.h"
#include "model/social/party_state.h"
#include "model/units/player_state.h"
#include "model/units/targetable.h"
#include "model/units/zone_ability_state.h"
#include "model/zones/physics_layers.h"
#include "net/game_client/clan_mark_cache.h"
#include "world/avatar/remote/other_player.h"
#include "world/nameplates/nameplate_panel.h"
#include "world/units/character_ground_snap.h"
#include "world/units/unit_bounds.h"
#include "world/units/user_world.h"
#include "world/world_bootstrap.h"

namespace {

constexpr float kHeadGap = 0.08f;
constexpr float kLabelGap = 0.35f;
// On a screen 1080 pixels high this is 22.5 pixels.
constexpr float kLabelLeastHeight = 1 / 48.f;  // of the screen's
constexpr float kLowestHead = 1.28f;
constexpr float kHighestHead = 2.38f;
// Smaller changes of a player's measured height are ignored, so that the plate doesn't follow each
// movement of the body.
constexpr float kHeadDeadband = 0.07f;
constexpr double kSpeechSeconds = 5;
constexpr uint8_t kMerchantUserType = 1;

bool IsSolid(const Renderer& part) { return part.Running() && !IsParticles(part); }

bool IsPartOfBody(const Renderer& part) {
  if (!IsSolid(part) || QelCharacterGroundSnap::IsAccessoryRenderer(part, false)) return false;
  const Vec3 size = part.Bounds().Size();
  // Tiny parts and those marked by name would distort the height without belonging to the visible
  // body.
  return std::max({size.x, size.y, size.z}) >= 0.04f && !ContainsAny(part.node().Name(), {"collision_skin", "[skip]"});
}

std::optional<float> MeasureHead(const Node& unit) {
  const float height = UnionBounds(unit, IsPartOfBody).max.y - unit.WorldPos().y;
  // Written as a negated range so that NaN, which fails both comparisons, is turned away as well.
  if (!(height >= 0.05f && height <= 80)) return std::nullopt;
  return height;
}

Node* FindSpeaker(int16_t socketId, const std::string& name) {
  const auto& player = QelPlayerState::Current();
  // The test for an empty name matters: without it, a message without a name would match an own
  // name that is still empty.
  if (socketId == player.SocketId || (!name.empty() && EqualFold(name, player.Name)))
    return QelWorldBootstrap::OwnBody();
  const auto* others = QelUserWorld::Instance();
  if (!others) return nullptr;
  // Id 0 means that none is known, so the name alone decides. It is also the second try for an id
  // without a body.
  QelOtherPlayer* body = socketId != 0 ? others->TryGet(socketId) : nullptr;
  if (!body) body = others->TryGetByName(name);
  return body ? &body->node() : nullptr;
}

}  // namespace

QelNameplate& QelNameplate::Ensure(Node& unit) {
  if (const auto plate = unit.Get<QelNameplate>()) return *plate;
  for (const char* oldLabel : {"Name", "Nameplate"})  // some templates bring their own
    if (const auto label = unit.Child(oldLabel)) Destroy(*label);
  return unit.Add<QelNameplate>();
}

float QelNameplate::CullDistance() { return QelMobilePerf::NameplateCull(); }

// ---- Of anybody in sight

void QelNameplate::PushSymbols(int16_t socketId, int16_t tovriksSymbol, int16_t personalSymbol) {
  // The own symbols live in the player state, whose Changed event carries them on. For anybody
  // else both the party entry and the body in the world are updated, since one can exist without
  // the other.
  if (auto& player = QelPlayerState::Current(); socketId == player.SocketId) {
    player.TovriksSymbol = tovriksSymbol;
    player.PersonalSymbol = personalSymbol;
    return player.Changed();
  }
  if (QelPartyMember* member = QelPartyState::Current().Find(socketId)) {
    member->TovriksSymbol = tovriksSymbol;
    member->PersonalSymbol = personalSymbol;
  }
  if (auto* others = QelUserWorld::Instance()) others->HandleRankSymbols(socketId, tovriksSymbol, personalSymbol);
}

void QelNameplate::ShowSpeech(int16_t socketId, const std::string& name, const std::string& message) {
  if (Node* speaker = message.empty() ? nullptr : FindSpeaker(socketId, name)) Ensure(*speaker).SetSpeech(message);
}

// ---- Whose it is

void QelNameplate::Become(Kind kind, int16_t socketId, uint8_t nation) {
  // Bodies are pooled: what the last wearer said must not stand above the next one.
  if (kind != _kind || socketId != _socketId) _speechTime.Stop();
  _kind = kind;
  _socketId = socketId;
  _nation = nation;
  _hostileHint = false;
  // Lets TrackHead measure again, since a plate that belonged to an NPC was locked to that body's
  // height.
  _headLocked = false;
  // Ends a glide towards the last wearer's height; the next measurement sets a new target.
  _headTargetLocalY = _headLocalY;
  // Only the own plate listens to the player state. A body that changes hands has to drop the
  // subscription.
  auto& playerChanged = QelPlayerState::Current().Changed;
  if (kind == Kind::LocalPlayer)
    playerChanged.Set(*this, &QelNameplate::ScheduleTexts);
  else
    playerChanged.Drop(*this);
}

void QelNameplate::SetLocalPlayer(std::string_view name, std::string_view clanName) {
  const auto& player = QelPlayerState::Current();
  Become(Kind::LocalPlayer, player.SocketId, player.Nation);
  Apply(name, ColorSelf, clanName);
}

void QelNameplate::SyncFromPlayerState() {
  // Does nothing on the plates of others. A state without a name keeps the one on display, and the
  // clan's name is passed on only with a clan id of at least 1.
  if (_kind != Kind::LocalPlayer) return;
  const auto& player = QelPlayerState::Current();
  SetLocalPlayer(player.Name.empty() ? _displayName : player.Name, player.TovriksId >= 1 ? player.TovriksName : "");
}

void QelNameplate::SetOtherPlayer(std::string_view name, uint8_t nation, std::string_view clanName) {
  const auto body = node().Get<QelOtherPlayer>();
  // Must come before ResolveBaseColor, which reads the kind and nation stored here. Without a body
  // the socket id is 0.
  Become(Kind::Player, body ? body->ServerId : 0, nation);
  Apply(name, ResolveBaseColor(), clanName);
}

void QelNameplate::SetNpc(std::string_view name, bool hostile, uint8_t nation) {
  Become(Kind::Npc, 0, nation);
  // Set after Become, which clears it, and before ResolveBaseColor, which may need it.
  _hostileHint = hostile;
  Apply(name, ResolveBaseColor(), "");
}

void QelNameplate::Apply(std::string_view name, Color color, std::string_view clanName) {
  _displayName = name;
  _clanName = clanName;
  _color = color;
  ApplyTexts();
  ScheduleTexts();  // callers go on to change the unit
}

void QelNameplate::SetInfoString(const std::string& text, Color color) {
  _info = {text, color};
  ApplyTexts();
}

void QelNameplate::ClearInfoString() {
  // Keeps the colour, and skips the work of ApplyTexts when there is nothing to clear.
  if (!_info.text.empty()) SetInfoString("", _info.color);
}

void QelNameplate::SetSpeech(std::string_view message) {
  _speech = message;
  // A new message restarts the five seconds. ShowPanel checks the timer each frame, so nothing
  // else has to remove the speech.
  _speechTime.Start(kSpeechSeconds);
}

void QelNameplate::SetLodTier(int tier) {
  // The exchange stores the tier and returns the old one, so the texts are scheduled only on a
  // real change.
  if (std::exchange(_lodTier, tier) != tier) ScheduleTexts();
  SetEnabled(tier < TierHidden);
}

void QelNameplate::SetLodVisible(bool visible) { SetEnabled(visible); }

QelTargetable* QelNameplate::Targetable() const { return node().Get<QelTargetable>().get(); }

bool QelNameplate::IsHostileDisplay() const {
  // The unit's own verdict wins. Without a targetable, an NPC goes by the hint from SetNpc and a
  // player by the nation, as Become leaves players without a hint.
  if (const QelTargetable* unit = Targetable()) return unit->IsHostileForDisplay();
  return _hostileHint || (_kind != Kind::Npc && QelZoneAbilityState::IsEnemyNation(_nation));
}

Color QelNameplate::ResolveBaseColor() const {
  if (_kind == Kind::LocalPlayer) return ColorSelf;
  if (_kind == Kind::Npc) return IsHostileDisplay() ? ColorHostileNpc : ColorFriendlyNpc;
  const auto body = node().Get<QelOtherPlayer>();
  // Tested before hostility, so a merchant keeps this colour even when hostile.
  if (body && body->UserType == kMerchantUserType) return ColorSlaveMerchant;
  return IsHostileDisplay() ? ColorEnemyPc : ColorAllyPc;
}

// ---- Its life

void QelNameplate::Enabled() {
  QelPartyState::Current().Changed.Set(*this, &QelNameplate::ScheduleTexts);
  QelKingTitleRegistry::Changed.Set(*this, &QelNameplate::ScheduleTexts);
  QelClanMarkCache::Current().Changed.Set(*this, &QelNameplate::ScheduleTexts);
  QelTargetable::HostilityChanged.Set(*this, [this](QelTargetable& unit) {
    // The event is shared by all units, so each plate picks out its own.
    if (&unit.node() == &node()) ScheduleTexts();
  });
}

// Hides without destroying, so that LateUpdate can also call it each frame while the plate isn't
// wanted.
void QelNameplate::Disabled() {
  HidePanel();
  HideCrowdLabel();
}

void QelNameplate::Destroyed() {
  // The panel isn't created under the unit's node, so it would outlive the unit if it weren't
  // destroyed here.
  if (_panel) Destroy(_panel->node());
  if (_crowdLabel) Destroy(_crowdLabel->node());
}

void QelNameplate::HidePanel() {
  if (_panel) _panel->node().SetActive(false);
}

void QelNameplate::HideCrowdLabel() {
  if (_crowdLabel) _crowdLabel->SetEnabled(false);
}

// ---- Each frame

void QelNameplate::LateUpdate() {
  const auto camera = Camera::Main();
  // Leaves before TrackHead, which spares the measuring of bodies whose plate isn't shown.
  if (!camera || !Wanted(*camera)) return Disabled();
  const double now = Clock::Real();
  TrackHead(now);
  // Refreshes the texts even when no event came: every 1.5 seconds for the own plate, every 3 for
  // the others.
  if (now >= _refreshDecorAt) {
    ApplyTexts();
    _refreshDecorAt = now + (_kind == Kind::LocalPlayer ? 1.5 : 3);
  }
  const bool isTarget = QelTargetable::Current && &QelTargetable::Current->node() == &node();
  // With CrowdFit on, the own character and the current target keep the full panel and the rest
  // get the label. With it off, everybody gets a panel.
  const bool inCrowd = QelSettings::CrowdFit && _kind != Kind::LocalPlayer && !isTarget;
  // The label is updated even where the panel is shown; there it is invisible but still holds its
  // place.
  if (QelSettings::CrowdFit)
    ShowCrowdLabel(inCrowd);
  else
    HideCrowdLabel();
  if (inCrowd)
    HidePanel();
  else
    ShowPanel(*camera);
}

bool QelNameplate::Wanted(const Camera& camera) const {
  if (Suppressed || glm::distance(camera.node().WorldPos(), node().WorldPos()) >= CullDistance()) return false;
  // NPCs carry socket id 0, so they are kept out of the party lookup.
  const bool inParty = _kind != Kind::Npc && QelPartyState::Current().FindIndex(_socketId) >= 0;
  return QelSettings::AllowNameplate(_kind == Kind::Npc, _kind == Kind::LocalPlayer, IsHostileDisplay(), inParty);
}

// An NPC is measured once. Players change their gear, and their plates glide to the new height.
void QelNameplate::TrackHead(double now) {
  const bool isNpc = _kind == Kind::Npc;
  if (now >= _headRefreshAt && !_headLocked) {
    _headRefreshAt = now + (_kind == Kind::LocalPlayer ? 0.35 : 0.55);
    // Measured over all solid parts and not clamped, for NamePlace. An NPC 5 units high has its
    // head height capped at 2.38, but its label stands at 5.35.
    if (isNpc) _giantHeight = UnionBounds(node(), IsSolid).max.y - node().WorldPos().y;
    // A failed measurement keeps the old height and leaves an NPC unlocked, so it is tried again
    // at the next interval.
    if (const auto measured = MeasureHead(node())) {
      const float head = std::clamp(*measured, kLowestHead, kHighestHead);
      // With a target of 1.80, a measured 1.85 is ignored and 1.88 is taken.
      if (isNpc || std::abs(head - _headTargetLocalY) >= kHeadDeadband) _headTargetLocalY = head;
      _headLocked = isNpc;
    }
  }
  // Players cover a tenth of the remaining way per frame: from 1.80 towards 2.00 the steps are
  // 1.82, then 1.838. An NPC jumps there at once.
  _headLocalY = glm::mix(_headLocalY, _headTargetLocalY, isNpc ? 1 : 0.1f);
  if (_aboveHead) _aboveHead->SetPos({0, _headLocalY, 0});
}

// Created when first asked for, at the present height; from then on TrackHead moves it along.
Node& QelNameplate::AboveHead() {
  if (!_aboveHead) {
    _aboveHead = Node::Create("AboveHead", &node());
    _aboveHead->SetPos({0, _headLocalY, 0});
  }
  return *_aboveHead;
}

void QelNameplate::ShowPanel(const Camera& camera) {
  const Vec3 head = camera.WorldToScreen(node().WorldPos() + Vec3(0, _headLocalY + kHeadGap, 0));
  // z is the depth in front of the camera. A head behind it would still project to some place on
  // the screen.
  if (head.z <= 0.05f) return HidePanel();
  // A panel that has lost parts is removed here, before the test below that makes a new one.
  if (_panel && !_panel->Complete()) Destroy(_panel->node());
  if (!_panel) {
    _panel = QelNameplatePanel::Create("NP_" + node().Name());
    // A new panel has no content yet, so it has to be filled even if the texts didn't change.
    _panelStale = true;
  }
  // Texts are handed over only after a change, while speech, health and position below follow each
  // frame. The name is renewed too, as the unit may have been renamed.
  if (std::exchange(_panelStale, false)) {
    _panel->node().SetName("NP_" + node().Name());
    _panel->Show(_content);
  }
  _panel->node().SetActive(true);
  _panel->SetSpeech(_speechTime.Running() ? std::string_view(_speech) : "");
  _panel->SetHealth(HealthRatio());
  _panel->Animate();
  _panel->MoveOver(head, Neighbour());
}

// In a fight the own character and its target stand so close that their names would cover each other.
const QelNameplatePanel* QelNameplate::Neighbour() const {
  const Node* own = QelWorldBootstrap::OwnBody();
  const Node* target = QelTargetable::Current ? &QelTargetable::Current->node() : nullptr;
  // Both must exist and differ, and this plate must belong to one of them; all other plates have
  // no neighbour to avoid.
  if (!own || !target || own == target || (&node() != own && &node() != target)) return nullptr;
  const auto plate = (&node() == own ? target : own)->Get<QelNameplate>();
  return plate ? plate->_panel.get() : nullptr;
}

std::optional<float> QelNameplate::HealthRatio() const {
  const QelTargetable* unit = Targetable();
  // A maximum below 1 gives no ratio, which also keeps a division by zero away. No value means no
  // bar.
  if (!QelSettings::HealthBar || !unit || unit->HpMax < 1 || !unit->IsAlive()) return std::nullopt;
  return unit->HpRatio();
}

// Where there is a panel the label can't be seen, and keeps the names of the crowd out of its place.
void QelNameplate::ShowCrowdLabel(bool seen) {
  if (!_crowdLabel) {
    _crowdLabel = Node::Create("CrowdName", &node()).Add<Label3d>();
    _crowdLabel->font = QelUiFonts::Bold();
    _crowdLabel->hiddenBy = QelPhysicsLayers::MapMask;
  }
  // Undoes HideCrowdLabel, which ran if the plate was unwanted or CrowdFit was off.
  _crowdLabel->SetEnabled(true);
  // At 1080 pixels this gives 22.5 for a visible label and 45 for the place held behind a panel.
  _crowdLabel->leastPixels = Device::ScreenSize().y * kLabelLeastHeight * (seen ? 1 : 2);  // a panel has icons too
  if (_crowdLabel->text != _displayName) _crowdLabel->text = _displayName;
  _crowdLabel->color = _content.name.color.WithAlpha(seen ? 1 : 0);
  const QelTargetable* unit = Targetable();
  const bool fallen = unit && unit->IsDead;  // its name must not hide that of who stands over it
  // The place of a panel is never given up. Among visible labels a fallen unit yields to all, a
  // standing one to those nearer.
  _crowdLabel->givesWay = !seen    ? Label3d::GivesWay::Never
                          : fallen ? Label3d::GivesWay::ToAll
                                   : Label3d::GivesWay::ToNearer;
  Node& label = _crowdLabel->node();
  // Moves the label only once it is more than 0.02 off, so tiny changes of height don't touch it.
  if (glm::distance(label.WorldPos(), NamePlace()) > 0.02f) label.SetWorldPos(NamePlace());
}

Vec3 QelNameplate::NamePlace() const {
  // The larger height counts: for players usually the gliding head, for tall NPCs the unclamped
  // one.
  return node().WorldPos() + Vec3(0, std::max(_headLocalY, _giantHeight) + kLabelGap, 0);
}
