/*
 * Dresses the body of another player and fits it to its detail tier. A request only raises
 * _dressPending and waits in the world's queue until ApplyDeferredDress carries it out; ApplyDress
 * then puts on items, face, hair and clan look. RedressClan ends in ApplyLodVisuals, which gathers
 * the parts again when _lodDirty is set, switches them by tier and queues the body for MergeParts.
 * A merged body must be restored before its parts are changed or gathered.
 */
#include "boot/mobile_perf.h"
#include "boot/settings.h"
#include "boot/tuning/crowd_skin.h"
#include "engine/render/cloth.h"
#include "engine/render/particle_system.h"
#include "kit/guarded.h"
#include "model/items/item_slot_map.h"
#include "net/records/user_info_packet.h"
#include "net/records/worn_cape.h"
#include "skills/polymorph_view.h"
#include "world/avatar/anim/player_anim_driver.h"
#include "world/avatar/body/look_override.h"
#include "world/avatar/dress/costume_plugs.h"
#include "world/avatar/dress/player_equip_applier.h"
#include "world/avatar/remote/other_player.h"
#include "world/nameplates/nameplate.h"
#include "world/units/character_ground_snap.h"
#include "world/units/remote_player_state.h"
#include "world/units/user_world.h"

using enum QelPlayerLodTier;

namespace {

// A cube around a centre of zero, so from -2 to 2 on each axis.
constexpr Vec3 kLodBoundsSize{4};

bool IsCosmeticRoot(const Node& node) {
  const std::string& name = node.Name();
  return name.starts_with("Cape_") || name.starts_with("Plug_Cosp_") || name.starts_with("ClanAddon_");
}

// Whether the node or one of its parents below the body passes the test.
bool UnderAny(const Node& start, const Node& body, bool (*test)(const Node&)) {
  // The body itself is never tested. This matters for IsStallOrPlate: the nameplate component sits
  // on the body's node, and with that included every part would count as plate and no stall keeper
  // could be hidden.
  for (const Node* node = &start; node && node != &body; node = node->Parent())
    if (test(*node)) return true;
  return false;
}

bool IsStallOrPlate(const Node& node) { return node.Get<QelStallPart>() || node.Get<QelNameplate>(); }

void CollectCosmetics(const Node& parent, std::vector<Ref<Node>>& found) {
  for (Node* child : parent.Children()) {
    if (IsCosmeticRoot(*child)) found.push_back(child);
    // Goes on below a match too, so a cosmetic within another gets its own entry.
    CollectCosmetics(*child, found);
  }
}

int ThrottleOf(QelPlayerLodTier tier) {
  if (tier == Near) return 1;
  return tier == Mid ? 2 : 4;
}

}  // namespace

// ---- Dressing

void QelOtherPlayer::QueueDressIfNear() {
  auto* players = QelUserWorld::Instance();
  // A request that isn't queued here stays pending, and SetLod tries again with each new tier.
  if (players && _dressPending && _lodTier >= Mid) players->EnqueueDress(*this);
}

void QelOtherPlayer::RequestRedress() {
  _dressPending = true;
  QueueDressIfNear();
}

void QelOtherPlayer::ApplyDeferredDress() {
  // The flag falls even without a record. It also makes a second turn in the queue harmless.
  if (!std::exchange(_dressPending, false) || !_info) return;
  ApplyDress();
  ResnapGround();
}

// A merged body is taken apart first, or the dresser would take its hidden parts for switched off.
void QelOtherPlayer::ApplyDress() {
  // Relies on _info being set, which both callers check; the lines below use it unchecked.
  const LookOverride::Lifted lifted(node());
  if (auto skin = node().Get<QelCrowdSkin>()) skin->Restore();
  // Guarded by itself, so that a failure with the items still leaves face, hair and clan look to
  // be applied.
  Guarded(fmt::format("[OtherPlayer] Equip apply failed '{}'", DisplayName), [this] { ApplyEquipVisuals(); });
  QelPlayerEquipApplier::ApplyFaceHair(node(), AvatarId, _info->Face, _info->Hair);
  RedressClan("Clan visuals");
}

void QelOtherPlayer::ApplyEquipVisuals() {
  auto equipped = _info->ToEquippedSlots();
  // Empties the slot in this local list only. The record keeps the helmet, so it returns when the
  // player shows it again.
  if (_info->HidingHelmet) equipped[QelInventoryLayout::Head] = {};
  // The driver gets the hands from the same list as the dresser, so moves and weapons match.
  EnsureAnimDriver().BindRemoteHands(QelWeaponAnimResolve::FromEquipped(equipped));
  const auto costumes = _info->ToCospreSlots(QelItemSlotMap::OpcVisualSlot);
  // Hidden costumes are passed as an empty list. Wings vanish by the player's choice or by the
  // local setting, the other two by the setting alone.
  QelPlayerEquipApplier::ApplyFromPlayer(node(), AvatarId, _info->Race, equipped, false,
                                         _info->HidingCospre ? QelPlayerEquipApplier::Items() : costumes,
                                         {.wings = _info->HidingWings || QelSettings::HideOthersWings,
                                          .pathos = QelSettings::HideOthersPathos,
                                          .fairy = QelSettings::HideOthersFairy});
}

// A new cape has new parts, which take the body's tier too.
void QelOtherPlayer::RedressClan(std::string_view step) {
  const LookOverride::Lifted lifted(node());
  if (auto skin = node().Get<QelCrowdSkin>()) skin->Restore();
  // All but the level comes from the record, which is why SetClan and SetWornCape write there
  // before they call this.
  const QelPlayerEquipApplier::ClanLook look{
      .clanId = _info->TovriksId,
      .clanName = _info->TovriksName,
      .nation = _info->Nation,
      .clanGrade = _info->TovriksGrade,
      .clanRank = _info->TovriksRank,
      .capeId = _info->CapeId,
      .capeColor = QelPlayerEquipApplier::CapeColor::FromPacked(_info->CapeColor),
      .capeType = _info->CapeType,
      .capeAnim = _info->CapeAnim,
      .level = Level};
  Guarded(fmt::format("[OtherPlayer] {} failed '{}'", step, DisplayName),
          [&] { QelPlayerEquipApplier::ApplyClanVisuals(node(), AvatarId, look); });
  // The lists may still name parts of the old cape. While the tier is None the next call does
  // nothing, and the flag waits for the first SetLod.
  _lodDirty = true;
  ApplyLodVisuals();
}

int QelOtherPlayer::SlotToVisualIndex(uint8_t pos) {
  // The wire position of each visual slot. No position reaches the sixth.
  constexpr int kPositions[QelUserInfoPacket::VisualEquipCount] = {4,  10, 1,  12, 13, -1, 6,  8,
                                                                   42, 43, 44, 45, 46, 49, 51, 52};
  // Position 12 is found at index 3, while 5 isn't in the table and gives -1. The -1 in the table
  // can't match, as pos is unsigned.
  const int* found = std::ranges::find(kPositions, pos);
  return found == std::end(kPositions) ? -1 : int(found - kPositions);
}

void QelOtherPlayer::ApplyLookChange(uint8_t pos, uint32_t itemId, uint16_t durability) {
  if (!_info) return;
  const int index = SlotToVisualIndex(pos);
  if (index < 0) {
    if (QelMobilePerf::VerboseLog)
      LogInfo("[OtherPlayer] LookChange sid={} pos={} item={} — no visual slot", ServerId, pos, itemId);
    return;
  }
  // Item 0 empties the slot, with a count of 0.
  _info->VisualEquips[size_t(index)] = {.ItemId = itemId, .Durability = int16_t(durability), .Count = itemId ? 1 : 0};
  if (QelMobilePerf::VerboseLog)
    LogInfo("[OtherPlayer] LookChange sid={} pos={} vis={} item={}", ServerId, pos, index, itemId);
  // Several changes before the body's turn cost only one dressing, which reads the finished
  // record.
  RequestRedress();
}

void QelOtherPlayer::ApplyHelmetToggle(bool hideHelmet, bool hideCospre) {
  if (!_info) return;
  _info->HidingHelmet = hideHelmet;
  _info->HidingCospre = hideCospre;
  RequestRedress();
}

void QelOtherPlayer::SetWornCape(const QelWornCape& cape) {
  if (!_info) return;
  _info->CapeType = cape.CapeType;
  _info->CapeSymbolType = cape.SymbolType;
  _info->CapeId = cape.CapeId;
  _info->CapeColor = cape.Color;
  _info->CapeAnim = cape.Anim;
  // While a dress is pending the record is enough, for that dress applies the cape too.
  if (!_dressPending) RedressClan("Cape update");
}

std::optional<QelOtherPlayer::HeldItems> QelOtherPlayer::TryVisualHands() const {
  if (!_info) return std::nullopt;
  // Taken from the record and not from the models, so the answer is current even while the dress
  // is pending.
  const auto equipped = _info->ToEquippedSlots();
  return HeldItems{.right = equipped[QelInventoryLayout::HandRight].ItemId,
                   .left = equipped[QelInventoryLayout::HandLeft].ItemId};
}

// ---- Detail tiers

void QelOtherPlayer::SetLod(QelPlayerLodTier tier) {
  // None is refused here; only Bind and PrepareForPool set it. The same tier passes again when the
  // parts have to be gathered anew.
  if (tier == None || (tier == _lodTier && !_lodDirty)) return;
  // Set before the calls below, which all work from the field, apart from the throttle.
  _lodTier = tier;
  ApplyLodVisuals();
  _throttle.Set(ThrottleOf(tier));
  ApplyTierToAttachments();
  QueueDressIfNear();
}

void QelOtherPlayer::RefreshViewOptions() {
  if (_lodTier == None) return;
  // Forces a merged body apart and its parts to be gathered again, so that changed settings apply
  // to all of them.
  _lodDirty = true;
  ApplyLodVisuals();
  ApplyTierToAttachments();
  SetGenieVisible(GenieActive);  // effects may be wanted again
}

int QelOtherPlayer::PlateTier() const {
  if (_lodTier == None) return QelNameplate::TierHidden;
  // At Mid the full plate depends on the crowd setting; Far gets the reduced one either way.
  const bool full = _lodTier == Near || (_lodTier == Mid && !QelSettings::CrowdFit);
  return full ? QelNameplate::TierFull : QelNameplate::TierReduced;
}

void QelOtherPlayer::ApplyTierToAttachments() {
  if (auto plate = node().Get<QelNameplate>()) plate->SetLodTier(PlateTier());
  OnBodyView(*this);
}

// The parts of a disguise would be merged into the body that it hides.
bool QelOtherPlayer::WantsMerging() const {
  const auto disguise = node().Get<QelPolymorphView>();
  return _lodTier != None && QelSettings::CrowdFit && !(disguise && disguise->Shown());
}

bool QelOtherPlayer::MergeParts() {
  // Asked again because tier, setting or disguise may have changed while the body waited in the
  // queue.
  if (!WantsMerging()) return false;
  auto& skin = node().Need<QelCrowdSkin>();
  if (skin.Active()) return false;
  const LookOverride::Lifted lifted(node());
  // Takes the list from the last CollectLodParts, which ApplyLodVisuals runs before it queues the
  // body.
  const bool merged = skin.TryCombine(_smrs);
  skin.SetNear(_lodTier == Near);
  return merged;
}

// A body shows its separate parts until its turn to be merged comes: that takes long, and a crowd moves all at once.
void QelOtherPlayer::ApplyLodVisuals() {
  if (_lodTier == None) return;
  const LookOverride::Lifted lifted(node());
  const bool near = _lodTier == Near;
  if (auto skin = node().Get<QelCrowdSkin>()) {
    // Must come before CollectLodParts, so that the lists are made from the separate parts.
    if (_lodDirty || !WantsMerging()) skin->Restore();
    skin->SetNear(near);
  }
  if (std::exchange(_lodDirty, false)) CollectLodParts();
  if (auto* players = QelUserWorld::Instance(); players && WantsMerging()) players->EnqueueMerge(*this);

  for (const auto& part : _smrs) {
    // The lists hold references to parts that may have been destroyed since they were gathered.
    if (!part) continue;
    part->cullCenter = Vec3(0);
    part->cullSize = kLodBoundsSize;
  }
  for (const auto& cloth : _cloths)
    if (cloth) cloth->SetEnabled(near);
  // Capes, costume plugs and clan pieces stay at every tier; only cloth and loose effects are kept
  // for Near.
  for (const auto& cosmetic : _cosmetics)
    if (cosmetic) cosmetic->SetActive(true);
  for (const auto& effect : _fxNodes)
    if (effect) effect->SetActive(near);
  // Comes last because dressing may have brought new renderers, which a hidden stall keeper must
  // not show.
  ApplyMerchantBody();
}

void QelOtherPlayer::CollectLodParts() {
  _smrs.clear();
  _cloths.clear();
  _cosmetics.clear();
  _fxNodes.clear();
  node().Each<SkinnedRenderer>([this](SkinnedRenderer& part) { _smrs.push_back(part); });
  node().Each<Cloth>([this](Cloth& cloth) { _cloths.push_back(cloth); });
  CollectCosmetics(node(), _cosmetics);
  node().Each<ParticleSystem>([this](ParticleSystem& effect) {
    // Effects within a cosmetic are left out, or they would go dark beyond Near although the
    // cosmetic stays visible.
    if (!UnderAny(effect.node(), node(), IsCosmeticRoot)) _fxNodes.push_back(effect.node());
  });
}

// A setting lets the market show only the stalls, without their keepers.
void QelOtherPlayer::ApplyMerchantBody() {
  if (!IsMerchant || QelSettings::ShowPazarCharacters) return LookOverride::Clear(node(), LookOverride::Layer::Stall);
  // The function holds its own reference to the body instead of this, so it doesn't depend on how
  // long the component lives.
  LookOverride::Set(node(), LookOverride::Layer::Stall, [body = Ref(node())](LookOverride::Edit& edit) {
    body->Each<Renderer>([&](Renderer& part) {
      if (!UnderAny(part.node(), *body, IsStallOrPlate)) edit.SetEnabled(part, false);
    });
    edit.SwitchOffWorn(*body, Dress::IsEmblem);
  });
}
