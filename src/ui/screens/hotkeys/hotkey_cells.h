// HotkeyCells: what the hotkey bar holds, on all its pages, and the two forms in which that is kept: the device's
// preferences and the server's profile.
//
//   cells.LoadPrefs("Brann");
//   cells.At(page, slot) = HotkeyCell::OfSkill(105001);
//   cells.SavePrefs("Brann");
#pragma once
#include "net/records/hotkey_profile_store.h"

struct HotkeyCell {
  enum class Kind : uint8_t { Empty, Skill, Item };  // stored by these numbers

  Kind kind = Kind::Empty;
  uint32_t id = 0;
  uint32_t itemSkill = 0;  // the server knows an item only by its skill; 0 until it is looked up

  static HotkeyCell OfSkill(uint32_t skillId) { return {.kind = Kind::Skill, .id = skillId}; }
  static HotkeyCell OfItem(uint32_t itemId, uint32_t skillId) {
    return {.kind = Kind::Item, .id = itemId, .itemSkill = skillId};
  }
  bool IsSkill() const { return kind == Kind::Skill && id != 0; }
  bool IsItem() const { return kind == Kind::Item && id != 0; }
  bool InUse() const { return IsSkill() || IsItem(); }
  bool operator==(const HotkeyCell&) const = default;
};

class HotkeyCells {
 public:
  HotkeyCell& At(int page, int slot) { return _cells.at(size_t(QelHotkeyLayout::Index(page, slot))); }
  const HotkeyCell& At(int page, int slot) const { return _cells.at(size_t(QelHotkeyLayout::Index(page, slot))); }
  bool HasAnyLocal() const;

  void LoadPrefs(std::string_view character);
  void SavePrefs(std::string_view character) const;

  // Gives the skills of another class their ids in this one. True when that has changed a cell.
  bool MigrateForClass(uint16_t classId);

  // False when the server has no hotkeys at all: then the cells in use stay.
  bool TakeProfile(const QelHotkeyProfileStore&);
  std::vector<uint32_t> ExportProfile();  // looks up the skills of the items that lack one

 private:
  void MigrateLegacyPrefs(std::string_view character);
  std::array<HotkeyCell, QelHotkeyLayout::Cells> _cells;
};
