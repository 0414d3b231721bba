/*
 * Carries a unit's hit points and the messages around them, chosen by the sub-opcode.
 */
#include "net/records/target_hp_packet.h"

void QelTargetHpPacket::Fields(QelRecordIo& io) {
  io(TargetId, Echo, HpMax, Hp, HpChange, IsTarget, NameColor, HpVisible, SearchDrop);
  auto count = static_cast<uint8_t>(Skills.size());
  io(count);
  // Two skills need 13 bytes: 8 for them and 5 for the progress. Without those, Skills stays as it
  // was.
  if (!io.Has(count * 4 + 5, HasSkills)) return;
  Skills.resize(count);
  for (uint32_t& skill : Skills) io(skill);
  io(Progress);
}

void QelTargetHpMessage::Fields(QelRecordIo& io) {
  io(Sub);
  if (Sub == QelTargetHpOpcode::Damage) io(Damage);
  if (Sub == QelTargetHpOpcode::Mark) io(MarkSid);
  if (Sub == QelTargetHpOpcode::HostileList) io.List<uint32_t>(Hostile, 3);
}
