// QelPlayerEquipApplier: dresses the bodies of players in what they wear.
//
//   QelPlayerEquipApplier::ApplyFromPlayer(body, avatarId, race, equipped, false, cospre, {.wings = true});
//   QelPlayerEquipApplier::ApplyFaceHair(body, avatarId, face, hair);
//   QelPlayerEquipApplier::ApplyClanVisuals(body, avatarId, {.clanId = 7, .clanName = "Tide", .capeId = 105});
//
// Dress whenever the look may have changed: a call with the same look does nothing. Every operation lifts the body's
// LookOverride while it works. Missing content is logged and leaves the body's own part in place.
#pragma once
#include "engine/scene/node.h"
#include "kit/engine.h"

struct QelEquipSlot;
struct QelItemData;
struct QelPlayerState;

namespace QelPlayerEquipApplier {

using Items = std::span<const QelItemData>;

// The costumes that a player has chosen not to see.
struct Hidden {
  bool wings = false;
  bool pathos = false;
  bool fairy = false;
};

struct CapeColor {
  uint8_t r = 0;
  uint8_t g = 0;
  uint8_t b = 0;

  static CapeColor FromPacked(uint32_t rgb) { return {uint8_t(rgb), uint8_t(rgb >> 8), uint8_t(rgb >> 16)}; }
  bool IsDyed() const { return r || g || b; }
  Color Tint() const { return IsDyed() ? Color{r / 255.f, g / 255.f, b / 255.f, 1} : kWhite; }
};

// All that decides a player's cape and clan addon.
struct ClanLook {
  int16_t clanId = 0;
  std::string_view clanName;
  uint8_t nation = 0;
  uint8_t clanGrade = 0;
  uint8_t clanRank = 0;
  int16_t capeId = 0;
  CapeColor capeColor;
  uint8_t capeType = 0;  // 1: a personal cape
  uint8_t capeAnim = 0;
  uint8_t level = 0;
};

// Armour, costumes and weapons. Race 0 stands for the race of the avatar id.
void ApplyFromPlayer(Node& body, std::string_view avatarId, uint8_t race, Items equipped, bool applyLocalClan,
                     Items cospre, Hidden hidden = {});
void ApplyFaceHair(Node& body, std::string_view avatarId, int face, int hair);
void ApplyNativeRaceBase(Node& body, std::string_view avatarId);  // what everybody of the race wears beneath

void ApplyWeaponPlugs(Node& body, std::string_view avatarId, uint32_t rhItemId, uint32_t lhItemId, bool weaponGlow);
// The bare body with weapons, by the slots of the character list. No slots: bare hands.
void ApplyHandPlugs(Node& body, std::string_view avatarId, std::span<const QelEquipSlot> equips, bool weaponGlow);
void ApplyBodyAndHands(Node& body, std::string_view avatarId, Items equipped);  // the same by the worn items

void ApplyClanVisuals(Node& body, std::string_view avatarId, const QelPlayerState& state);
void ApplyClanVisuals(Node& body, std::string_view avatarId, const ClanLook& look);
void PreviewPersonalCape(Node& body, std::string_view avatarId, int16_t capeId, CapeColor color);

// Takes everything off. An empty avatar id is guessed from the body.
void ForceRestoreBaseMeshes(Node& body, std::string_view avatarId);
void InvalidateCache(Node& body);
void DestroyDetached(Node& attachment);

void Invalidate();  // when the item tables change
void Reset();       // for tests: forgets all that was read from the packs

uint32_t ItemIdAt(Items items, int slot);  // 0 outside the list
int CountFilled(Items items);

}  // namespace QelPlayerEquipApplier
