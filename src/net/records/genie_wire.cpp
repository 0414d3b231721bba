/*
 * Translates the options of the automatic hunt between the server's record and the two forms that
 * the options window uses. EachFlag and EachSkill hold the layout of the raw array once, and ToRaw
 * and FromRaw walk it in opposite directions. What the array has no room for comes from FromRaw's
 * baseline, or travels through the numbered slots with the Pull and Push methods. Those touch only
 * potions, the skill in the last mixed slot and the later assist skills.
 */
#include "net/records/genie_wire.h"

#include "model/autohunt/genie_options.h"
#include "model/skills/skill_database.h"
#include "model/skills/skill_row.h"

namespace {

// The window's slots that take potions as well as skills, and those of the later assist skills.
constexpr int kFirstMixed = 5, kLastMixed = 12;
constexpr int kFirstTail = 4, kTailToSlot = 13;

// Which byte of the raw array belongs to which option, for both ways.
void EachFlag(auto& options, auto at) {
  at(0, options.AttackMode);
  at(2, options.RecoveryMode);
  at(3, options.Other[4]);
  at(7, options.AssistMode);
  for (int i = 0; i < 12; ++i) at(8 + i, options.AssistParty[i]);
  at(20, options.AttackRange);
  at(21, options.ActivityRange);
  at(22, options.RecoveryRate);
  // The array has mana before the pet: VitalMode[2] goes to byte 5 and VitalRate[2] to byte 24.
  constexpr std::array<int, 3> kVitalOrder = {0, 2, 1};
  for (int i = 0; i < 3; ++i) {
    at(4 + i, options.VitalMode[kVitalOrder[i]]);
    at(23 + i, options.VitalRate[kVitalOrder[i]]);
  }
  for (int i = 0; i < 4; ++i) at(26 + i, options.Other[i]);
  at(30, options.Other[10]);
  for (int i = 0; i < 4; ++i) at(31 + i, options.Other[5 + i]);
  at(37, options.Other[9]);
}

// Fifteen ids of four bytes fill the array exactly: attack from 40, recovery from 72, assist from
// 84 up to 100. The record's further entries aren't in it.
void EachSkill(auto& options, auto at) {
  size_t offset = QelGenieWire::RawSkillOffset;
  auto some = [&](auto& skills, int count, bool canBePotion) {
    for (int i = 0; i < count; ++i, offset += 4) at(offset, skills[i], canBePotion);
  };
  some(options.AttackSkill, 8, true);
  some(options.RecoverySkill, 3, true);
  some(options.AssistSkill, 4, false);
}

// A count of 300 goes out as 255. If 255 comes back, FromRaw keeps the 300; any other value
// replaces it.
uint8_t Capped(uint16_t count) { return wire::Nearest<uint8_t>(count); }

bool SlotHolds(const QelGenieWire::SlotReader& read, uint32_t id) {
  for (int slot = kFirstMixed; slot <= kLastMixed; ++slot)
    if (id != 0 && read(slot) == id) return true;
  return false;
}

void PlaceEmpty(std::span<uint32_t> list, uint32_t id) {
  if (std::ranges::count(list, id)) return;
  const auto free = std::ranges::find(list, 0u);
  if (free != list.end()) *free = id;
}

}  // namespace

void QelGenieWire::Fields(QelRecordIo& io) {
  io(AttackMode, AttackType, AttackSkill, RecoveryMode, RecoverySkill, RecoveryRate, AttackRange, ActivityRange);
  for (int i = 0; i < Vitals; ++i) io(VitalMode[i], VitalSkill[i], VitalRate[i]);
  io(AssistMode);
  for (int i = 0; i < AssistSkills; ++i) io(AssistSkill[i], AssistParty[i]);
  io(Other, HpItemCount, MpItemCount, PartyPassword, TransformSkillId);
}

QelGenieWire::Raw QelGenieWire::ToRaw() const {
  Raw raw{};
  EachFlag(*this, [&](int index, uint8_t value) { raw[index] = value; });
  // A type of 3 goes out as 1, so the way back needs a baseline that still has the 3.
  raw[1] = AttackType != 0;
  raw[35] = Capped(HpItemCount);
  raw[36] = Capped(MpItemCount);
  EachSkill(*this, [&](size_t offset, uint32_t id, bool) { std::memcpy(&raw[offset], &id, sizeof id); });
  return raw;
}

QelGenieWire QelGenieWire::FromRaw(std::span<const uint8_t> raw, QelGenieWire baseline) {
  // The highest byte read before the skills is 37, so this length is enough for all switches and
  // sliders.
  if (raw.size() < RawSkillOffset) return baseline;
  EachFlag(baseline, [&](int index, auto& option) { option = raw[index]; });
  baseline.AttackType = raw[1] ? std::max<uint8_t>(baseline.AttackType, 1) : 0;  // on again as it was
  // The slider ends at 255: left there, it keeps a higher count.
  if (raw[35] != Capped(baseline.HpItemCount)) baseline.HpItemCount = raw[35];
  if (raw[36] != Capped(baseline.MpItemCount)) baseline.MpItemCount = raw[36];
  if (raw.size() < RawSize) return baseline;
  EachSkill(baseline, [&](size_t offset, uint32_t& id, bool canBePotion) {
    std::memcpy(&id, &raw[offset], sizeof id);
    // Potions have their place in VitalSkill, so one in a skill slot must not be saved as a skill
    // too.
    if (canBePotion && QelGenieOptions::IsPotionItem(id)) id = 0;
  });
  return baseline;
}

void QelGenieWire::PullSlotMap(const SlotReader& read) {
  std::array<uint32_t, Vitals> found{};
  bool anyEmpty = false;
  for (int slot = kFirstMixed; slot <= kLastMixed; ++slot) {
    const uint32_t id = read(slot);
    anyEmpty |= id == 0;
    const int vital = id ? QelGenieOptions::VitalWireIndex(id) : -1;
    // The first potion of a kind wins; later ones are ignored.
    if (vital >= 0 && found[vital] == 0) found[vital] = id;
  }
  for (int i = 0; i < Vitals; ++i) {
    if (found[i] != 0) {
      // A potion that no slot shows counts as removed only if a slot is empty. With all eight
      // full, PushVitals may have found no room for it, so it is kept.
      VitalSkill[i] = found[i];
    } else if (anyEmpty && !SlotHolds(read, VitalSkill[i])) {
      VitalSkill[i] = 0;
    }
  }
  const uint32_t last = read(kLastMixed);
  const QelSkillRow* skill = last && QelGenieOptions::VitalWireIndex(last) < 0 ? QelSkillDatabase::Find(last) : nullptr;
  // Potions were dealt with above, and an id that the database doesn't know is not stored.
  if (!skill) return;
  if (QelGenieOptions::IsAttackSkill(*skill)) {
    PlaceEmpty(AttackSkill, last);
  } else if (skill->IsHpVitalSkill() || skill->IsMpVitalSkill() || QelGenieOptions::IsSupportBuff(*skill)) {
    PlaceEmpty(RecoverySkill, last);
  }
}

void QelGenieWire::PullAssistTail(const SlotReader& read) {
  // Entries 4 to 11 are slots 17 to 24. An empty slot gives 0 and so clears its entry.
  for (int i = kFirstTail; i < AssistSkills; ++i) AssistSkill[i] = read(i + kTailToSlot);
}

void QelGenieWire::PushAssistTail(const SlotWriter& write) const {
  for (int i = kFirstTail; i < AssistSkills; ++i) write(i + kTailToSlot, AssistSkill[i]);
}

void QelGenieWire::PushVitals(const SlotWriter& write, const SlotReader& read) const {
  for (const uint32_t potion : VitalSkill) {
    if (potion == 0 || SlotHolds(read, potion)) continue;
    for (int slot = kFirstMixed; slot <= kLastMixed; ++slot) {
      // The reader has to show what the writer has just written, or two potions would go to the
      // same slot. With one slot free, the potion for hit points gets it.
      if (read(slot) != 0) continue;
      write(slot, potion);
      break;
    }
  }
}
