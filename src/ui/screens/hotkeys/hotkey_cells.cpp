/*
 * Holds the cells of the hotkey bar and converts them to and from the device's preferences and the
 * server's profile. LoadPrefs and an accepted TakeProfile replace every cell, while
 * MigrateForClass changes skill ids in place. Neither TakeProfile nor MigrateForClass writes the
 * preferences, so a caller that wants to keep the result has to call SavePrefs afterwards.
 */
#include "ui/screens/hotkeys/hotkey_cells.h"

#include "engine/base/log.h"
#include "engine/platform/prefs.h"
#include "items/service/item_service.h"
#include "kit/engine.h"
#include "model/items/item_database.h"
#include "model/skills/skill_class_gate.h"
#include "model/skills/skill_database.h"
#include "model/skills/skill_kinds.h"

namespace {

constexpr std::string_view kPrefsPrefix = "QelHotkey2_", kLegacyPrefsPrefix = "QelHotkey_";
constexpr int kPrefsVersion = 2, kLegacySlots = 8;

std::string KeyOf(std::string_view prefix, std::string_view character, auto suffix) {
  return fmt::format("{}{}_{}", prefix, character, suffix);
}

// The older format may lack the kind; then the skill table tells it.
HotkeyCell ReadCell(const std::string& key) {
  const auto id = uint32_t(Prefs::Int(key));
  if (id == 0) return {};
  const int kind = Prefs::Int(key + "_k");
  if (kind == int(HotkeyCell::Kind::Skill)) return HotkeyCell::OfSkill(id);
  // Without a stored kind, an id that the skill table knows is a skill and any other is taken for
  // an item. The item's skill stays 0 until SkillOnServer needs it.
  if (kind == int(HotkeyCell::Kind::Item) || !QelSkillDatabase::Find(id)) return HotkeyCell::OfItem(id, 0);
  return HotkeyCell::OfSkill(id);
}

HotkeyCell CellOf(const QelSkillRow& skill) {
  // A skill that uses up an item is held as that item, and its own id is kept beside it for the
  // export.
  if (IsItemSkill(skill) && skill.dwExhaustItem != 0) return HotkeyCell::OfItem(skill.dwExhaustItem, skill.dwID);
  return HotkeyCell::OfSkill(skill.dwID);
}

// Takes the cell by reference to store the skill it looks up, so later exports needn't ask again.
// A result of 0 isn't remembered and is looked up anew.
uint32_t SkillOnServer(HotkeyCell& cell) {
  if (cell.IsSkill()) return cell.id;
  if (cell.itemSkill == 0) cell.itemSkill = QelItemService::ResolveHotkeySkillId(QelItemDatabase::Resolve(cell.id));
  return cell.itemSkill;
}

}  // namespace

bool HotkeyCells::HasAnyLocal() const { return std::ranges::any_of(_cells, &HotkeyCell::InUse); }

void HotkeyCells::LoadPrefs(std::string_view character) {
  _cells = {};
  if (Prefs::Int(KeyOf(kPrefsPrefix, character, "v")) < kPrefsVersion) return MigrateLegacyPrefs(character);
  for (size_t index = 0; index < _cells.size(); ++index) {
    const std::string key = KeyOf(kPrefsPrefix, character, index);
    HotkeyCell& cell = _cells[index] = ReadCell(key);
    if (cell.IsItem()) cell.itemSkill = uint32_t(Prefs::Int(key + "_s"));
  }
}

void HotkeyCells::MigrateLegacyPrefs(std::string_view character) {
  for (int index = 0; index < QelHotkeyLayout::Pages * kLegacySlots; ++index)
    At(index / kLegacySlots, index % kLegacySlots) = ReadCell(KeyOf(kLegacyPrefsPrefix, character, index));
  SavePrefs(character);
  if (const auto count = std::ranges::count_if(_cells, &HotkeyCell::InUse))
    LogInfo("[Hotkey] prefs migrated v1→v2 for '{}' cells={}", character, count);
}

// Empty cells are written too, as zeros, or a cleared slot would come back at the next load. The
// version goes last, and from then on LoadPrefs no longer migrates.
void HotkeyCells::SavePrefs(std::string_view character) const {
  for (size_t index = 0; index < _cells.size(); ++index) {
    const std::string key = KeyOf(kPrefsPrefix, character, index);
    Prefs::SetInt(key, int(_cells[index].id));
    Prefs::SetInt(key + "_k", int(_cells[index].kind));
    Prefs::SetInt(key + "_s", int(_cells[index].itemSkill));
  }
  Prefs::SetInt(KeyOf(kPrefsPrefix, character, "v"), kPrefsVersion);
  Prefs::Save();
}

bool HotkeyCells::MigrateForClass(uint16_t classId) {
  bool changed = false;
  for (HotkeyCell& cell : _cells) {
    const QelSkillRow* held = cell.IsSkill() ? QelSkillDatabase::Find(cell.id) : nullptr;
    const QelSkillRow* own = held ? QelSkillClassGate::ResolveForClass(*held, classId) : nullptr;
    // Left alone are items, skills that the table lacks, those without a counterpart in this
    // class, and those that already have the right id.
    if (!own || own->dwID == cell.id) continue;
    LogInfo("[Hotkey] Migrated slot skill {} → {}", cell.id, own->dwID);
    cell.id = own->dwID;
    changed = true;
  }
  return changed;
}

bool HotkeyCells::TakeProfile(const QelHotkeyProfileStore& store) {
  // If both sides are empty it goes on, and returns true with nothing applied.
  if (store.TotalCodes() == 0 && HasAnyLocal()) return false;
  std::vector<QelHotkeyEntry> entries;
  const int invalid = store.DecodeProfile(QelHotkeyDataType::Profile1, entries);
  int applied = 0, items = 0;
  // Cleared only once the profile is accepted. Slots that it doesn't name, or whose skill is
  // unknown here, end up empty.
  _cells = {};
  for (const QelHotkeyEntry& entry : entries) {
    const QelSkillRow* skill = QelSkillDatabase::Find(entry.SkillId);
    if (!skill) continue;
    const HotkeyCell& cell = At(entry.Page, entry.Slot) = CellOf(*skill);
    ++applied;
    items += cell.IsItem();
  }
  // With 10 decoded entries, 8 of them applied, and 2 invalid codes, this logs unknown=2 and
  // raw=12.
  LogInfo("[Hotkey] server profile applied={} items={} unknown={} invalid={} raw={}", applied, items,
          std::ssize(entries) - applied, invalid, std::ssize(entries) + invalid);
  return true;
}

std::vector<uint32_t> HotkeyCells::ExportProfile() {
  std::vector<uint32_t> codes;
  for (int page = 0; page < QelHotkeyLayout::Pages; ++page)
    for (int slot = 0; slot < QelHotkeyLayout::Slots; ++slot) {
      HotkeyCell& cell = At(page, slot);
      if (!cell.InUse()) continue;
      const uint32_t skill = SkillOnServer(cell);
      // A cell that fails stays on the bar and is only left out of the codes, for instance an item
      // whose skill came back as 0, if that is no hotkey skill.
      if (QelHotkeySlotCode::IsValid(page, slot, skill) && QelItemService::IsHotkeySkillId(skill))
        codes.push_back(QelHotkeySlotCode::Encode(page, slot, skill));
      else
        LogInfo("[Hotkey] export skipped page={} slot={} kind={} id={} skill={}", page, slot,
                cell.IsSkill() ? "Skill" : "Item", cell.id, skill);
    }
  return codes;
}
