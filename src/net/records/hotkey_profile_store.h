#pragma once
#include "net/wire/byte_buffer.h"

// The sets of skill hotkeys that the server keeps for a character.
namespace QelHotkeyDataType {
enum : uint8_t {
  Profile1,
  Profile2,
  Profile3,
  Profile4,
  Profile5,
  Chaos,
  TowerDefense,
  MonsterStone1,
  MonsterStone2,
  MonsterStone3,
  MadClassEvent,
  Count,
  WireTypeCount = MadClassEvent  // the last one is never saved
};
std::string Name(uint8_t type);
}  // namespace QelHotkeyDataType

namespace QelHotkeyLayout {
constexpr int Pages = 8, Slots = 10, Cells = Pages * Slots;
constexpr int Index(int page, int slot) { return page * Slots + slot; }
}  // namespace QelHotkeyLayout

struct QelHotkeyEntry {
  uint8_t Type = 0;
  int32_t Page = 0, Slot = 0;
  uint32_t SkillId = 0;
};

// Page, slot and skill in one decimal number: 12345678 is page 1, slot 2, skill 345678.
namespace QelHotkeySlotCode {
constexpr uint32_t PageUnit = 10'000'000, SlotUnit = 1'000'000, SkillIdLimit = SlotUnit;
bool IsValid(int page, int slot, uint32_t skillId);
uint32_t Encode(int page, int slot, uint32_t skillId);   // throws std::out_of_range
std::optional<QelHotkeyEntry> TryDecode(uint32_t code);  // none for a code without a skill or beyond the pages
}  // namespace QelHotkeySlotCode

struct QelHotkeyBlock {
  uint8_t Type = 0;
  std::vector<uint32_t> Codes;
  void Fields(QelRecordIo& io);
};

// The client's copy of what the server has.
class QelHotkeyProfileStore {
 public:
  using Codes = std::vector<uint32_t>;

  bool HasLoaded() const { return _loadCount > 0; }  // since the last Clear
  int LoadCount() const { return _loadCount; }
  size_t TotalCodes() const;

  void Clear() { *this = {}; }
  void ApplyLoad(std::span<const QelHotkeyBlock> blocks);
  void ReplaceProfile(uint8_t type, Codes codes);
  const Codes& GetProfile(uint8_t type) const;
  int DecodeProfile(uint8_t type,
                    std::vector<QelHotkeyEntry>& into) const;  // appends; says how many codes made no sense

 private:
  std::array<Codes, QelHotkeyDataType::Count> _profiles;
  int _loadCount = 0;
};
