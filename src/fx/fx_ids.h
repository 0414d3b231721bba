// The effects that code plays by itself. All others are named by the tables.
#pragma once

namespace QelFxIds {

// Fixed effect ids, with helpers that pick one of a pair by nation. The enum is unscoped over
// int32_t, so its names pass directly as an FxId.
enum : int32_t {
  ClassChange = 603,
  Blood = 10002,
  BloodSecond = 10048,
  LevelUpRizad = 10012,
  LevelUpVarevad = 10018,
  RegenVarevad = 10019,
  RegenRizad = 10020,
  WarpRizad = 10046,
  WarpVarevad = 10047,
  Zever = 30745,

  // Main and tail alternate for each element, and the target ids below keep the same order: ice,
  // the second, has 10023, 10024 and 10032.
  SwordFireMain = 10021,
  SwordFireTail = 10022,
  SwordIceMain = 10023,
  SwordIceTail = 10024,
  SwordLightningMain = 10025,
  SwordLightningTail = 10026,
  SwordPoisonMain = 10027,
  SwordPoisonTail = 10028,
  SwordFireTarget = 10031,
  SwordIceTarget = 10032,
  SwordLightningTarget = 10033,
  SwordPoisonTarget = 10034,

  RegionTargetElRogue = 10035,
  RegionTargetElWizard = 10036,
  RegionTargetElPriest = 10037,
  RegionTargetKaRogue = 10038,
  RegionTargetKaWizard = 10039,
  RegionTargetKaPriest = 10040,
  RegionPoison = 10100,
  TargetPointer = 30001,
  ZonePointer = 30002,

  PathosAllx = 50861,
  PathosAllplus = 50862,
  PathosAllplusss = 50863,
  PathosAllpluss = 50864,

  NpcEffectInn = 13061,
  NpcEffectWeapon = 13062,
  NpcEffectArmor = 13063,
  NpcEffectSundries = 13064,
  NpcEffectPotion = 13065,
  NpcEffectAccessory = 13066,
  ExclaMark = 91006,
  QuestMark = 91007,

  // The same number as RegionPoison, so the two cannot be told apart by id or both be cases of one
  // switch.
  ItemFail = 10100,
  ItemSuccess = 10101,
};

constexpr int32_t LimitFxDamage = 64;
constexpr uint8_t NationRizad = 1;
constexpr uint8_t NationVarevad = 2;

// Every nation other than NationVarevad, 0 included, gets the Rizad effect; the two helpers below
// do the same.
constexpr int32_t LevelUpForNation(uint8_t nation) { return nation == NationVarevad ? LevelUpVarevad : LevelUpRizad; }
constexpr int32_t RegenForNation(uint8_t nation) { return nation == NationVarevad ? RegenVarevad : RegenRizad; }
constexpr int32_t WarpForNation(uint8_t nation) { return nation == NationVarevad ? WarpVarevad : WarpRizad; }

}  // namespace QelFxIds
