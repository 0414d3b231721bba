/*
 * Reads the pack's drop list as JSON and hands it to the catalog, which then knows drops of
 * monsters only: the tables for NPCs and groups stay empty.
 */
#include "model/units/drop_file.h"

#include "boot/pack.h"
#include "engine/base/json.h"
#include "kit/engine.h"
#include "kit/guarded.h"
#include "model/units/drop_catalog.h"

namespace {

struct SlotRow : QelDropCatalog::Slot {
  static void Fields(FieldList& f) { f("item", &SlotRow::item)("pct", &SlotRow::pct); }
};

struct MonsterRow {
  int32_t id = 0, money = 0;
  std::vector<SlotRow> slots;
  static void Fields(FieldList& f) {
    f("id", &MonsterRow::id)("money", &MonsterRow::money)("slots", &MonsterRow::slots);
  }
};

void Read(std::string_view json) {
  QelDropCatalog::Source source;
  // Without a value from the reader there are no rows, and the catalog is filled with nothing.
  for (const MonsterRow& row : Json::Read<std::vector<MonsterRow>>(json).value_or(std::vector<MonsterRow>())) {
    // The monster's id serves as the number of its drop table too.
    source.monsters.protos[row.id] = {.drop = row.id, .money = row.money};
    source.monsters.drops[row.id].assign(row.slots.begin(), row.slots.end());
  }
  QelDropCatalog::Current().Fill(std::move(source));
}

}  // namespace

void EnsureDropFileLoaded() {
  static bool loaded = false;
  // Set before the loading, so a failed try isn't repeated.
  if (std::exchange(loaded, true)) return;
  if (const auto file = QelPack::Load<TextAsset>("Drops/monsters"))
    Guarded("[Drops] Unreadable", [&] { Read(file->text); });
}
