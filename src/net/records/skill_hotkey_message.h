#pragma once
#include "net/records/hotkey_profile_store.h"

namespace QelSkillHotkeyOpcode {
enum : uint8_t { Save = 1, Load, SkillSoul };
}

struct QelSkillSoulEntry {
  uint16_t Key = 0;  // the skill's id without its last digit
  std::array<uint16_t, 3> Values{};
  void Fields(QelRecordIo& io) { io(Key, Values); }
};

struct QelSkillHotkeyMessage {
  uint8_t Sub = 0;
  std::vector<QelHotkeyBlock> Blocks;  // Load
  bool Truncated = false;              // fewer blocks than a full set, or one cut short
  std::vector<QelSkillSoulEntry> Souls;
  void Fields(QelRecordIo& io);

  // The request that saves the profiles; none of them without a store.
  static void WriteSave(QelByteBuffer& body, const QelHotkeyProfileStore* store);

 private:
  void ReadBlocks(QelByteBuffer& body);
};
