/*
 * Puts a look on a body and takes it off again, leaving the detailed work to the Dress functions.
 * ApplyFromPlayer compares a key of the requested look with the one kept on the body's mark; if
 * they differ, costumes have come off or there is no mark, it applies armour, costumes, weapons
 * and, if asked, clan visuals. ForceRestoreBaseMeshes strips the body and clears the key, so the
 * next dressing runs in full. Several of these functions call each other while holding a
 * LookOverride::Lifted, so lifting has to work nested.
 */
#include "world/avatar/dress/player_equip_applier.h"

#include "model/items/item_database.h"
#include "model/items/item_glb.h"
#include "model/items/plug_catalog.h"
#include "model/units/player_state.h"
#include "net/records/character_records.h"
#include "net/session/new_char_stats.h"
#include "world/avatar/body/chr_body_mark.h"
#include "world/avatar/body/look_override.h"
#include "world/avatar/dress/attachment_basics.h"
#include "world/avatar/dress/base_looks.h"
#include "world/avatar/dress/bone_lookup.h"
#include "world/avatar/dress/capes.h"
#include "world/avatar/dress/clan_visuals.h"
#include "world/avatar/dress/costume_items.h"
#include "world/avatar/dress/part_cache.h"
#include "world/avatar/dress/part_meshes.h"
#include "world/avatar/dress/part_stems.h"
#include "world/avatar/dress/weapon_plugs.h"

namespace QelPlayerEquipApplier {

namespace {

using Dress::PartRole;
using Dress::Truth;
using Slot = QelInventoryLayout::EquipSlot;

// Commas part the ids and a bar ends the list, so 12,3 and 1,23 stay apart and worn items cannot
// be mistaken for costumes.
void AppendIds(std::string& key, Items items) {
  for (const QelItemData& item : items)
    fmt::format_to(std::back_inserter(key), "{}{}", &item == items.data() ? "" : ",", item.ItemId);
  key += '|';
}

// Equal for two dressings that would give the same look.
std::string VisualKey(std::string_view avatarId, uint8_t race, Items equipped, bool applyLocalClan, Items cospre,
                      Hidden hidden) {
  // For avatar "av", race 1, worn items 12 and 3, no costumes, nothing hidden and no clan, the
  // result is av|1|12,3||000|0.
  std::string key = fmt::format("{}|{}|", avatarId, race);
  AppendIds(key, equipped);
  AppendIds(key, cospre);
  key += fmt::format("{:d}{:d}{:d}|{:d}", hidden.wings, hidden.pathos, hidden.fairy, applyLocalClan);
  // Without clan visuals the player's state stays out, so a change of clan or cape does not dress
  // such a body anew.
  if (!applyLocalClan) return key;
  const QelPlayerState& player = QelPlayerState::Current();
  key += fmt::format("|{}|{}|{}|{},{},{}", player.TovriksId, player.TovriksName, player.CapeId, player.CapeR(),
                     player.CapeG(), player.CapeB());
  // Novices and some zones have capes of their own.
  return key + fmt::format("|{},{}|{},{}|{}|{}", player.TovriksGrade, player.TovriksRank, player.CapeType,
                           player.CapeAnim, player.Level, player.Zone);
}

void TraceDressing(std::string_view avatarId, uint8_t race, Items equipped, Items cospre, Hidden hidden) {
  const auto worn = [&](Slot slot) { return ItemIdAt(equipped, slot); };
  Dress::Trace(
      "[Equip] ApplyFromPlayer avatar='{}' race={} upper={} lower={} head={} glove={} shoe={} rh={} lh={} cosp={} "
      "hideWings={} hidePathos={} hideFairy={}",
      avatarId, race, worn(Slot::Upper), worn(Slot::Lower), worn(Slot::Head), worn(Slot::Gloves), worn(Slot::Shoes),
      worn(Slot::HandRight), worn(Slot::HandLeft), CountFilled(cospre), Truth(hidden.wings), Truth(hidden.pathos),
      Truth(hidden.fairy));
}

void ApplyArmorParts(Dress::PartCache& parts, uint8_t race, Items equipped) {
  const auto wear = [&](PartRole role, Slot slot) { parts.ApplyArmorRole(role, ItemIdAt(equipped, slot), race); };
  wear(PartRole::Upper, Slot::Upper);
  if (const uint32_t upper = ItemIdAt(equipped, Slot::Upper); Dress::IsRobeItem(upper)) {
    // A robe takes the place of both parts, so whatever sits in the lower slot is ignored while it
    // is worn.
    parts.HidePartRole(PartRole::Lower);
    Dress::Trace("[Equip] Robe upper={} — hide lower", upper);
  } else {
    wear(PartRole::Lower, Slot::Lower);
  }
  wear(PartRole::Hands, Slot::Gloves);
  wear(PartRole::Feet, Slot::Shoes);
  wear(PartRole::HairHelmet, Slot::Head);
}

void DestroyRuntimeVisuals(Node& body) {
  Dress::DetachAll(body, [](Node& node) { return Dress::IsRuntimeAttachment(node) || Dress::BelongsToCape(node); });
}

// The restore must come before the weapons, because it strips attachments and resets renderers. It
// also clears the visual key, so a later ApplyFromPlayer does not take this body for dressed.
void ArmBareBody(Node& body, std::string_view avatarId, uint32_t rhItemId, uint32_t lhItemId, bool weaponGlow) {
  const LookOverride::Lifted lifted(body);
  ForceRestoreBaseMeshes(body, avatarId);
  ApplyWeaponPlugs(body, avatarId, rhItemId, lhItemId, weaponGlow);
}

}  // namespace

void ApplyFromPlayer(Node& body, std::string_view avatarId, uint8_t race, Items equipped, bool applyLocalClan,
                     Items cospre, Hidden hidden) {
  QelItemDatabase::EnsureLoaded();
  // Race 0 is settled before the key is built, so a call with 0 and one with the inferred race
  // share a key.
  if (race == 0) race = QelNewCharStats::InferRaceFromAvatarId(avatarId);
  const auto mark = body.Get<QelChrBodyMark>();
  std::string key = VisualKey(avatarId, race, equipped, applyLocalClan, cospre, hidden);
  // An equal key alone is not enough, as costumes may have come off since. A body without a mark
  // is dressed on every call.
  if (mark && mark->EquipVisualKey == key && Dress::CospreStillAttached(body, cospre, hidden)) return;

  TraceDressing(avatarId, race, equipped, cospre, hidden);
  const LookOverride::Lifted lifted(body);
  ApplyArmorParts(Dress::PartCache::Ensure(body, avatarId), race, equipped);
  Dress::ApplyCospreItems(body, avatarId, race, cospre, hidden);
  ApplyWeaponPlugs(body, avatarId, ItemIdAt(equipped, Slot::HandRight), ItemIdAt(equipped, Slot::HandLeft), true);
  if (applyLocalClan) ApplyClanVisuals(body, avatarId, QelPlayerState::Current());
  if (mark) mark->EquipVisualKey = std::move(key);
}

void ApplyFaceHair(Node& body, std::string_view avatarId, int face, int hair) {
  const LookOverride::Lifted lifted(body);
  // The Dress:: qualifier is vital: the bare name would find this function itself and recurse
  // without end. The wrappers for the race base and the weapons below rely on it too.
  Dress::ApplyFaceHair(body, avatarId, face, hair);
}

void ApplyNativeRaceBase(Node& body, std::string_view avatarId) {
  const LookOverride::Lifted lifted(body);
  Dress::ApplyNativeRaceBase(body, avatarId);
}

// ---- Weapons

void ApplyWeaponPlugs(Node& body, std::string_view avatarId, uint32_t rhItemId, uint32_t lhItemId, bool weaponGlow) {
  const LookOverride::Lifted lifted(body);
  Dress::ApplyWeaponPlugs(body, avatarId, rhItemId, lhItemId, weaponGlow);
}

void ApplyHandPlugs(Node& body, std::string_view avatarId, std::span<const QelEquipSlot> equips, bool weaponGlow) {
  constexpr size_t kSlotRightHand = 3;
  constexpr size_t kSlotLeftHand = 4;
  // These indexes belong to the character list, not to EquipSlot. With four entries the right hand
  // is read from index 3, and the left, past the end, counts as empty.
  const auto held = [&](size_t slot) { return slot < equips.size() ? equips[slot].ItemId : 0; };
  ArmBareBody(body, avatarId, held(kSlotRightHand), held(kSlotLeftHand), weaponGlow);
}

void ApplyBodyAndHands(Node& body, std::string_view avatarId, Items equipped) {
  ArmBareBody(body, avatarId, ItemIdAt(equipped, Slot::HandRight), ItemIdAt(equipped, Slot::HandLeft), true);
}

// ---- Clan and cape

void ApplyClanVisuals(Node& body, std::string_view avatarId, const QelPlayerState& state) {
  // clanName is only a view, so state must live through the call. The packed colour has red in its
  // lowest byte: 0x000102 gives r 2, g 1, b 0.
  ApplyClanVisuals(body, avatarId,
                   ClanLook{.clanId = state.TovriksId,
                            .clanName = state.TovriksName,
                            .nation = state.Nation,
                            .clanGrade = state.TovriksGrade,
                            .clanRank = state.TovriksRank,
                            .capeId = state.CapeId,
                            .capeColor = CapeColor::FromPacked(state.CapeColor),
                            .capeType = state.CapeType,
                            .capeAnim = state.CapeAnim,
                            .level = state.Level});
}

void ApplyClanVisuals(Node& body, std::string_view avatarId, const ClanLook& look) {
  const LookOverride::Lifted lifted(body);
  Dress::ApplyClanVisuals(body, avatarId, look);
}

void PreviewPersonalCape(Node& body, std::string_view avatarId, int16_t capeId, CapeColor color) {
  // Cape 0 returns before anything is detached, so the present cape stays on.
  if (capeId == 0) return;
  const LookOverride::Lifted lifted(body);
  Dress::DetachAll(body, Dress::BelongsToCape);
  const ClanLook look{.capeId = capeId, .capeColor = color, .capeType = Dress::kPersonalCape};
  Dress::AttachTableCape(body, Dress::ResolveBonesOrdered(body, avatarId), avatarId, look, false);
}

// ---- Taking off

void ForceRestoreBaseMeshes(Node& body, std::string_view avatarId) {
  const LookOverride::Lifted lifted(body);
  DestroyRuntimeVisuals(body);
  Dress::RestoreDeliveredSkins(body);
  const std::string id = avatarId.empty() ? Dress::GuessAvatarId(body) : std::string(avatarId);
  Dress::RestoreRenderersFromReference(body, id);
  Dress::ApplyNativeRaceBase(body, id);
  if (const auto parts = body.Get<Dress::PartCache>()) Destroy(*parts);
  // Left in place, the key could make ApplyFromPlayer skip a body that has just been stripped.
  if (const auto mark = body.Get<QelChrBodyMark>()) mark->EquipVisualKey.clear();
}

// Does more than drop the key: the body is undressed, under an avatar id guessed from it.
void InvalidateCache(Node& body) { ForceRestoreBaseMeshes(body, ""); }

void DestroyDetached(Node& attachment) { Dress::DestroyDetached(attachment); }

// Dressed bodies keep their visual keys, so forgetting the stems does not by itself get them
// dressed again.
void Invalidate() { Dress::ForgetStems(); }

void Reset() {
  Dress::ForgetStems();
  Dress::ForgetWarnings();
  Dress::ForgetSkeletons();
  Dress::ForgetMaterials();
  Dress::ForgetLookMaterials();
  Dress::PartCache::ForgetSharedMeshes();
  QelItemGlb::Reset();
  QelPlugCatalog::Reload();
}

// Slots serve directly as indexes, so items must stand in EquipSlot order; a short or empty list
// is allowed.
uint32_t ItemIdAt(Items items, int slot) {
  return slot >= 0 && size_t(slot) < items.size() ? items[size_t(slot)].ItemId : 0;
}

int CountFilled(Items items) {
  return int(std::ranges::count_if(items, [](const QelItemData& item) { return !item.IsEmpty(); }));
}

}  // namespace QelPlayerEquipApplier
