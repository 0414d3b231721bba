/*
 * Keeps the server's hotkey sets as packed numbers and unpacks them on request. ApplyLoad replaces
 * all sets at once and ReplaceProfile a single one; DecodeProfile then turns a set into entries
 * through TryDecode. Codes are stored unchecked, so bad ones show up only when decoded.
 */
#include "net/records/hotkey_profile_store.h"

std::string QelHotkeyDataType::Name(uint8_t type) {
  constexpr const char* kNames[] = {"Profile1",      "Profile2",      "Profile3",     "Profile4",
                                    "Profile5",      "Chaos",         "TowerDefense", "MonsterStone1",
                                    "MonsterStone2", "MonsterStone3", "MadClassEvent"};
  return type < Count ? kNames[type] : fmt::format("Type{}", type);
}

bool QelHotkeySlotCode::IsValid(int page, int slot, uint32_t skillId) {
  return page >= 0 && page < QelHotkeyLayout::Pages && slot >= 0 && slot < QelHotkeyLayout::Slots && skillId > 0 &&
         skillId < SkillIdLimit;
}

uint32_t QelHotkeySlotCode::Encode(int page, int slot, uint32_t skillId) {
  // Each part must stay within its digits: a skill of 1000000 would read as the next slot with no
  // skill.
  if (!IsValid(page, slot, skillId))
    throw std::out_of_range(fmt::format("hotkey code out of range page={} slot={} skill={}", page, slot, skillId));
  return page * PageUnit + slot * SlotUnit + skillId;
}

std::optional<QelHotkeyEntry> QelHotkeySlotCode::TryDecode(uint32_t code) {
  // The slot is a single digit and needs no check. Code 80000001 gives page 8, one beyond the
  // last, and is refused.
  const uint32_t page = code / PageUnit, slot = code / SlotUnit % 10, skill = code % SkillIdLimit;
  if (skill == 0 || page >= QelHotkeyLayout::Pages) return {};
  return QelHotkeyEntry{0, static_cast<int32_t>(page), static_cast<int32_t>(slot), skill};
}

void QelHotkeyBlock::Fields(QelRecordIo& io) {
  io(Type);
  io.List<uint8_t>(Codes, 4);
}

size_t QelHotkeyProfileStore::TotalCodes() const {
  size_t total = 0;
  for (const Codes& codes : _profiles) total += codes.size();
  return total;
}

void QelHotkeyProfileStore::ApplyLoad(std::span<const QelHotkeyBlock> blocks) {
  _profiles = {};
  for (const QelHotkeyBlock& block : blocks) {
    if (block.Type >= _profiles.size()) continue;
    // Blocks of the same type are joined in the order they come. Unknown types are dropped, and
    // the load counts even if nothing is left.
    Codes& codes = _profiles[block.Type];
    codes.insert(codes.end(), block.Codes.begin(), block.Codes.end());
  }
  ++_loadCount;
}

void QelHotkeyProfileStore::ReplaceProfile(uint8_t type, Codes codes) {
  if (type < _profiles.size()) _profiles[type] = std::move(codes);
}

const QelHotkeyProfileStore::Codes& QelHotkeyProfileStore::GetProfile(uint8_t type) const {
  // A reference is returned, so the empty set has to outlive the call.
  static const Codes kEmpty;
  return type < _profiles.size() ? _profiles[type] : kEmpty;
}

int QelHotkeyProfileStore::DecodeProfile(uint8_t type, std::vector<QelHotkeyEntry>& into) const {
  int skipped = 0;
  for (const uint32_t code : GetProfile(type)) {
    if (auto entry = QelHotkeySlotCode::TryDecode(code)) {
      // The code doesn't contain the type; TryDecode leaves it at 0.
      entry->Type = type;
      into.push_back(*entry);
    } else {
      ++skipped;
    }
  }
  return skipped;
}
