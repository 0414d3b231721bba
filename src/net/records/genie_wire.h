#pragma once
#include "net/wire/byte_buffer.h"

// The options of the automatic hunt as the server keeps them. The options window works on two other forms: the raw
// array of its switches and sliders, and its numbered skill slots, which it lends as a pair of functions.
class QelGenieWire {
 public:
  static constexpr int AttackSkills = 12, RecoverySkills = 6, AssistSkills = 12, OtherFlags = 12, Vitals = 3;
  static constexpr size_t RawSize = 100, RawSkillOffset = 40;
  using Raw = std::array<uint8_t, RawSize>;
  using SlotReader = std::function<uint32_t(int slot)>;  // the id in a slot, 0 for none
  using SlotWriter = std::function<void(int slot, uint32_t id)>;

  bool AttackMode = false;
  uint8_t AttackType = 0;  // 0: off
  std::array<uint32_t, AttackSkills> AttackSkill{};
  bool RecoveryMode = false;
  std::array<uint32_t, RecoverySkills> RecoverySkill{};
  uint8_t RecoveryRate = 0, AttackRange = 0, ActivityRange = 0;
  std::array<bool, Vitals> VitalMode{};
  std::array<uint32_t, Vitals> VitalSkill{};  // potions: for hit points, for the pet, for mana
  std::array<uint8_t, Vitals> VitalRate{};
  bool AssistMode = false;
  std::array<uint32_t, AssistSkills> AssistSkill{};
  std::array<bool, AssistSkills> AssistParty{};
  std::array<bool, OtherFlags> Other{};
  uint16_t HpItemCount = 0, MpItemCount = 0;
  uint16_t PartyPassword = 0;
  uint32_t TransformSkillId = 0;

  void Fields(QelRecordIo& io);

  Raw ToRaw() const;
  // The baseline with what the raw array says; a short array says nothing about skills, or nothing at all.
  static QelGenieWire FromRaw(std::span<const uint8_t> raw, QelGenieWire baseline);

  void PullSlotMap(const SlotReader& read);
  void PullAssistTail(const SlotReader& read);
  void PushAssistTail(const SlotWriter& write) const;
  void PushVitals(const SlotWriter& write, const SlotReader& read) const;
};
