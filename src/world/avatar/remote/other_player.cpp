/*
 * Fills the body of another player from its record and keeps it in step with later messages. Bind
 * clears what the last player left, prepares the target and the collider and calls ApplyInfo,
 * which spreads the record over identity, place, stall, nameplate, clothes and stance. The setters
 * change single values; some write into the shared record too, because dressing reads from there.
 * PrepareForPool takes everything off again before the body serves someone else.
 */
#include "world/avatar/remote/other_player.h"

#include "boot/mobile_perf.h"
#include "boot/tuning/crowd_skin.h"
#include "engine/assets/fields.h"
#include "engine/physics/collider.h"
#include "engine/render/label3d.h"
#include "fx/genie_fx.h"
#include "kit/guarded.h"
#include "kit/pick.h"
#include "model/trade/merchant_registry.h"
#include "model/units/targetable.h"
#include "net/records/own_character_records.h"
#include "net/records/user_info_packet.h"
#include "skills/polymorph_view.h"
#include "world/avatar/anim/player_anim_driver.h"
#include "world/avatar/body/blink_fx.h"
#include "world/avatar/body/chr_body_mark.h"
#include "world/avatar/body/chr_select_avatar.h"
#include "world/avatar/body/look_override.h"
#include "world/avatar/dress/player_equip_applier.h"
#include "world/avatar/remote/stealth_visual.h"
#include "world/nameplates/nameplate.h"
#include "world/units/character_ground_snap.h"
#include "world/units/remote_player_state.h"
#include "world/units/seeking_party.h"

namespace {

// Used on binding and on pooling alike, so a dead or hidden player leaves no such state to the
// next.
void ResetVitals(QelTargetable& unit) {
  unit.HiddenFromLocal = false;
  unit.Hp = 0;
  unit.HpMax = 0;
  unit.IsDead = false;
}

}  // namespace

QelTargetable* QelOtherPlayer::Targetable() const { return _targetable.get(); }
uint8_t QelOtherPlayer::CapeType() const { return _info ? _info->CapeType : 0; }
uint8_t QelOtherPlayer::TovriksRank() const { return _info ? _info->TovriksRank : 0; }

void QelOtherPlayer::Bind(int16_t serverId, std::string_view avatarId, Record info) {
  ServerId = serverId;
  AvatarId = avatarId;
  IsMerchant = false;
  MerchantState = 0;
  MerchantAdvert.clear();
  GenieActive = false;
  _lodTier = QelPlayerLodTier::None;
  // With the tier None this makes the next SetLod do its full work, whichever tier it brings.
  _lodDirty = true;
  _hasTarget = false;
  _planarSpeed = 0;
  _invisibility = 0;
  // True for the first Bind of this body only. PrepareForPool puts this scale back, so reading it
  // again later could take over a changed one.
  if (!_baseScale) {
    _baseScale = node().Scale();
    StripSelectOnlyComponents();
  }

  _targetable = node().Need<QelTargetable>();
  _targetable->ServerId = serverId;
  _targetable->IsPlayer = true;
  _targetable->Level = 1;
  ResetVitals(*_targetable);
  // Before the record, so that an invisible player can't be touched either.
  if (!node().Below<Collider>()) {
    auto& capsule = node().Add<CapsuleCollider>();
    capsule.height = 1.8f;
    capsule.radius = 0.35f;
    capsule.center = {0, 0.9f, 0};
  }
  ApplyInfo(std::move(info), true);
  // ApplyPlace sets this too, but not without a record or with coordinates that aren't finite;
  // then the former player's place would remain.
  _lastPos = node().WorldPos();
}

void QelOtherPlayer::StripSelectOnlyComponents() {
  if (auto hallAvatar = node().Get<QelChrSelectAvatar>()) Destroy(*hallAvatar);
  node().Each<Label3d>([](Label3d& label) {
    // A label whose name holds none of these words goes together with its node.
    if (!ContainsAny(label.node().Name(), {"Nameplate", "NameFill", "Clan", "Outline"})) Destroy(label.node());
  });
}

void QelOtherPlayer::ApplyInfo(Record info, bool deferDress) {
  // A missing record changes nothing; the old one stays in force.
  if (!info) return;
  _info = std::move(info);
  ApplyIdentity(*_info);
  ApplyPlace(*_info);
  ApplyStall();
  RefreshNameplate();  // before an emblem is hung above it

  // Assigned rather than just raised: dressing at once also settles an older request, and
  // ApplyDeferredDress then finds nothing to do.
  _dressPending = deferDress || _lodTier == QelPlayerLodTier::Far;
  if (_dressPending)
    QueueDressIfNear();
  else
    ApplyDress();

  ApplyStance(_info->ResHpType);
  ResnapGround();
  SetInvisibility(_info->Invisibility);
  SetGenieVisible(_info->GenieStatus);
}

void QelOtherPlayer::ApplyIdentity(const QelUserInfoPacket& info) {
  Nation = info.Nation;
  DisplayName = info.Name;
  UserType = info.UserType;
  TovriksId = info.TovriksId;
  TovriksName = info.TovriksId < 1 ? "" : Trim(info.TovriksName);
  Level = info.Level;
  NeedParty = info.NeedParty;
  Fame = info.Fame;
  PartyLeader = info.PartyLeader;
  IsChicken = info.IsChicken;
  PlayerMarkVersion = info.PlayerMarkVersion;
  PlayerId = info.PlayerId;
  ClanMarkVersion = info.TovriksId ? info.MarkVersion : 0;
  Rank = info.Rank;
  PersonalRank = info.PersonalRank();
  TovriksRankSymbol = info.TovriksRankSymbol;
  PersonalRankSymbol = info.PersonalRankSymbol;
  Tag = info.Tag;
  TagA = info.TagA;
  TagR = info.TagR;
  TagG = info.TagG;
  TagB = info.TagB;
  // There is no target before the first Bind; the fields above are filled all the same.
  if (!_targetable) return;
  _targetable->DisplayName = DisplayName;
  _targetable->Nation = Nation;
  _targetable->Level = Level;
  _targetable->IsGm = QelAuthorityType::IsGm(info.Authority);
  _targetable->SetServerIsTarget(info.IsTarget);
}

void QelOtherPlayer::ApplyPlace(const QelUserInfoPacket& info) {
  _hasTarget = false;
  _planarSpeed = 0;
  SetYaw(glm::degrees(info.Yaw));
  // The turn is already applied by now. A place that isn't finite leaves the body where it stands.
  if (!std::isfinite(info.X) || !std::isfinite(info.Z)) return;
  Vec3 place(info.X, 0, info.Z);
  _authoredY = info.Y;
  QelCharacterGroundSnap::SnapAuthoredPosition(place, info.Y);
  node().SetWorldPos(place);
  // Target and last place both move along, and _hasTarget is off, so the jump to the new place
  // isn't taken for a walk.
  _targetPos = place;
  _lastPos = place;
}

void QelOtherPlayer::ApplyStall() {
  const auto* stall = QelMerchantRegistry::TryGet(ServerId);
  // A player without an entry keeps the merchant state it had; this method never switches it off.
  if (!stall) return;
  IsMerchant = true;
  MerchantState = stall->State;
  MerchantAdvert = stall->Advert;
  OnBodyView(*this);
}

// That in which it comes into view, and not one into which it changes.
void QelOtherPlayer::ApplyStance(uint8_t stance) {
  // Death takes the way of a live change, while the other stances are handed to the driver
  // directly.
  if (stance == QelRemotePlayerState::StanceDead) return ChangeStance(stance);
  SetDead(false);
  EnsureAnimDriver().TakeStance(stance == QelRemotePlayerState::StanceSitting);
}

// ---- What the nameplate shows

std::string QelOtherPlayer::ClanLabel() const {
  if (TovriksId < 1) return "";
  // A clan whose name isn't known shows its number: id 12 becomes "Clan#12".
  return TovriksName.empty() ? fmt::format("Clan#{}", TovriksId) : TovriksName;
}

void QelOtherPlayer::RefreshNameplate() {
  auto& plate = QelNameplate::Ensure(node());
  plate.SetOtherPlayer(DisplayName, Nation, ClanLabel());
  QelSeekingParty::ApplyNeedParty(plate, NeedParty, Level);
  // PlateTier answers None with hidden, so a body that has no tier yet leaves the plate's own tier
  // alone.
  if (_lodTier != QelPlayerLodTier::None) plate.SetLodTier(PlateTier());
}

void QelOtherPlayer::SetClan(int16_t clanId, std::string_view clanName, uint8_t grade, uint8_t fame) {
  const bool member = clanId >= 1;
  TovriksId = clanId;
  TovriksName = member ? Trim(clanName) : "";
  Fame = member ? fame : 0;
  if (!member) ClanMarkVersion = 0;
  if (_info) {
    // RedressClan builds the look from the record and not from the fields above, so the record
    // must be written first.
    _info->TovriksId = clanId;
    _info->TovriksName = TovriksName;
    _info->TovriksGrade = member ? grade : 0;
    _info->Fame = Fame;
    if (!member) {
      _info->CapeId = 0;
      _info->AllianceId = 0;
    }
    // A pending dress will call RedressClan itself and read the values just stored.
    if (!_dressPending) RedressClan("Clan visuals");
  }
  RefreshNameplate();
}

void QelOtherPlayer::SetClanMark(uint16_t version) {
  // Keeps the 16 bits but may change the sign: 40000 is stored as -25536.
  ClanMarkVersion = int16_t(version);
  RefreshNameplate();
}

void QelOtherPlayer::SetRankSymbols(int16_t clan, int16_t personal) {
  TovriksRankSymbol = clan;
  PersonalRankSymbol = personal;
  RefreshNameplate();
}

void QelOtherPlayer::SetFame(uint8_t fame) {
  Fame = fame;
  RefreshNameplate();
}

void QelOtherPlayer::SetTag(std::string_view tag, uint8_t r, uint8_t g, uint8_t b, uint8_t a) {
  // Body and record have fields of the same names, so one generic lambda fills both, and applying
  // the same record again keeps the tag.
  const auto store = [&](auto& holder) {
    holder.Tag = tag;
    holder.TagR = r;
    holder.TagG = g;
    holder.TagB = b;
    holder.TagA = a;
  };
  store(*this);
  if (_info) store(*_info);
  RefreshNameplate();
}

void QelOtherPlayer::ApplyNeedParty(uint8_t needParty) {
  NeedParty = needParty;
  QelSeekingParty::ApplyNeedParty(QelNameplate::Ensure(node()), needParty, Level);
}

// ---- Markers and flags

void QelOtherPlayer::SetMerchant(bool active, uint8_t state, std::optional<std::string> advert) {
  IsMerchant = active;
  MerchantState = active ? state : 0;
  MerchantAdvert = active ? advert.value_or(MerchantAdvert) : "";
  RefreshNameplate();
  // Before the first tier this is left to ApplyLodVisuals, which ends with the same call.
  if (_lodTier != QelPlayerLodTier::None) ApplyMerchantBody();
}

void QelOtherPlayer::SetGenieVisible(bool on) {
  // Remembered so that RefreshViewOptions can show or hide the effect again.
  GenieActive = on;
  if (on)
    QelGenieFx::Show(node());
  else
    QelGenieFx::Hide(node());
}

void QelOtherPlayer::ApplyServerIsTarget(bool isTarget, std::string_view source) {
  if (!_targetable || _targetable->ServerIsTarget() == isTarget) return;
  if (QelMobilePerf::VerboseLog)
    LogInfo("[Target] sid={} isTarget={} from={}", ServerId, isTarget ? "True" : "False", source);
  _targetable->SetServerIsTarget(isTarget);
}

void QelOtherPlayer::SetInvisibility(uint8_t type) {
  // Kept apart from the look, which also depends on what the local player can detect and can be
  // worked out again later.
  _invisibility = type;
  RefreshStealthLook();
}

void QelOtherPlayer::RefreshStealthLook() {
  if (_invisibility) {
    const bool seen = QelStealthVisual::LocalCanDetect();
    // Only an invisible player needs the component; for a visible one it is reset if present.
    node().Need<QelStealthVisual>().SetLook(seen ? QelStealthLook::Ghost : QelStealthLook::Hidden);
  } else if (auto stealth = node().Get<QelStealthVisual>()) {
    stealth->SetLook(QelStealthLook::None);
  }
}

// Nothing of this player may show on the next one who gets the body.
bool QelOtherPlayer::PrepareForPool() {
  const bool prepared = Guarded(fmt::format("[OtherPlayer] Pool prepare failed '{}'", DisplayName), [this] {
    const LookOverride::Lifted lifted(node());
    // Comes before the base meshes are restored, as a merged body hides its separate parts.
    if (auto skin = node().Get<QelCrowdSkin>()) skin->Restore();
    // Should the body still wait in the dress queue, ApplyDeferredDress will now do nothing.
    _dressPending = false;
    DressQueued = false;
    UserType = 0;
    IsMerchant = false;
    // Reads IsMerchant, so that must be false by now for the stall's override to be lifted.
    ApplyMerchantBody();
    _hasTarget = false;
    _planarSpeed = 0;
    _throttle.Set(1);
    _lodTier = QelPlayerLodTier::None;
    _lodDirty = true;
    // Sent after the tier became None, by which the listeners tell that the body is leaving.
    OnBodyView(*this);
    SetInvisibility(0);
    SetGenieVisible(false);
    QelBlinkFx::Stop(node());
    if (auto disguise = node().Get<QelPolymorphView>()) disguise->Hide();
    QelPlayerEquipApplier::ForceRestoreBaseMeshes(node(), AvatarId);
    if (auto mark = node().Below<QelChrBodyMark>()) mark->EquipVisualKey.clear();
    if (_anim) _anim->ResetRemote();
    // Set directly, because RefreshNameplate passes no tier on while the tier is None.
    if (auto plate = node().Get<QelNameplate>()) plate->SetLodTier(QelNameplate::TierHidden);
    if (_targetable) ResetVitals(*_targetable);
    node().SetScale(_baseScale.value_or(Vec3(1)));
  });
  // After a failure the record stays, and the caller gets false.
  if (prepared) _info.reset();
  return prepared;
}
