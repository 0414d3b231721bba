// The player's wishes for the automatic hunt: the record that the server keeps, and what may go into it.
//
//   std::string_view reject;
//   if (!options.TryAssign(QelGenieOptions::SlotAttack + 2, skillId, reject)) QelMsgBus::System(reject);
#pragma once
#include "net/records/genie_wire.h"

struct QelSkillRow;

class QelGenieOptions {
 public:
  static inline bool Running = false;  // the hunt's runtime steers the character

  // The first of each kind of slots. The old layouts number theirs from 1 to 24.
  static constexpr int SlotAttack = 1000, SlotRecovery = 2000, SlotVital = 3000, SlotAssist = 4000,
                       SlotTransform = 5000;
  enum Vital : int { Hp, Pet, Mp };  // of potions
  enum Flag : int {                  // of Wire.Other
    TownWithoutHp,
    TownWithoutMp,
    TownWithoutArrows,
    TownWithoutParty,
    PartyLeader,  // attack what the leader attacks
    TownWhenWorn,
    UseHammer,
    UseSpirit,
    FeedFamiliar,
    BasicAttackOff,
    TownWhenLast,
    SavedOption
  };

  QelGenieWire Wire;  // its switches and flags are read and written as they are

  void Load(const QelGenieWire& wire);
  void EnsureDefaults();                        // for what was never set
  void CopyFrom(std::span<const uint8_t> src);  // a whole record or only its raw array
  QelGenieWire::Raw Raw() const { return Wire.ToRaw(); }

  // Metres and percent, never 0 and never too much.
  uint8_t AttackRange() const { return Metres(Wire.AttackRange); }
  uint8_t ActRange() const { return Metres(Wire.ActivityRange); }
  uint8_t SkillRecoveryRate() const { return Percent(Wire.RecoveryRate); }
  uint8_t PotionRate(Vital kind) const { return Percent(Wire.VitalRate[static_cast<size_t>(kind)]); }
  void SetAttackRange(uint8_t metres) { Wire.AttackRange = Metres(metres); }
  void SetActRange(uint8_t metres) { Wire.ActivityRange = Metres(metres); }
  void SetSkillRecoveryRate(uint8_t percent) { Wire.RecoveryRate = Percent(percent); }
  void SetPotionRate(Vital kind, uint8_t percent) { Wire.VitalRate[static_cast<size_t>(kind)] = Percent(percent); }

  uint8_t ReturnHpTown() const { return static_cast<uint8_t>(std::min<int>(Wire.HpItemCount, UINT8_MAX)); }
  void SetReturnHpTown(uint8_t count) { Wire.HpItemCount = count; }

  bool AutoRAttack() const { return Wire.AttackType != 0; }
  void SetAutoRAttack(bool on) { Wire.AttackType = on ? std::max<uint8_t>(Wire.AttackType, 1) : uint8_t{0}; }

  // The nine rows of the options for going to town and for upkeep; false and ignored for any other.
  bool Etc(int row) const;
  void SetEtc(int row, bool on);
  static int EtcOther(int row);  // the row's flag, -1 without one

  // Skills and items in their slots; 0 is an empty slot.
  uint32_t ReadSlot(int slot) const;
  void WriteSlot(int slot, uint32_t id);
  bool TryAssign(int slot, uint32_t id, std::string_view& reject);  // else why not, for the player
  static bool Accepts(int slot, uint32_t id, std::string_view& reject);
  static bool TryValidateSlot(int uiSlot, uint32_t id, std::string_view& reject);  // of the old layouts

  // The rows of the old layouts.
  static bool IsAttackSlot(int uiSlot) { return uiSlot >= 1 && uiSlot <= 4; }
  static bool IsRecoverySlot(int uiSlot) { return uiSlot >= 5 && uiSlot <= 11; }
  static bool IsSupportSlot(int uiSlot) { return uiSlot >= 13 && uiSlot <= 24; }
  static std::optional<int> TryUiSlotToStored(int uiSlot);  // its place among the 15 skills of the raw array

  static bool IsAttackSkill(const QelSkillRow& skill);
  static bool IsRecoverySkill(const QelSkillRow& skill);
  static bool IsSupportBuff(const QelSkillRow& skill);
  static bool IsScrollSkill(const QelSkillRow& skill);

  static int PotionKind(uint32_t itemId);  // QelConsumables::Vital
  static bool IsHpPotion(uint32_t itemId);
  static bool IsMpPotion(uint32_t itemId);
  static bool IsPetPotion(uint32_t itemId);
  static bool IsPotionItem(uint32_t itemId);
  static bool IsScrollItem(uint32_t itemId);
  static int VitalWireIndex(uint32_t itemId);  // its Vital; -1 for anything but a potion

 private:
  static uint8_t Metres(uint8_t value) { return std::clamp<uint8_t>(value, 1, 50); }
  static uint8_t Percent(uint8_t value) { return std::clamp<uint8_t>(value, 1, 100); }
};
