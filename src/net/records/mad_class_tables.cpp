#include "net/records/mad_class_tables.h"

#include "data/game_database_loader.h"
#include "engine/base/json.h"
#include "engine/base/log.h"
#include "kit/engine.h"

namespace {

struct DataRow {
  int32_t ID = 0, CharItemGroupID = 0, Status = 0;
  static void Fields(FieldList& f) {
    f("ID", &DataRow::ID)("CharItemGroupID", &DataRow::CharItemGroupID)("Status", &DataRow::Status);
  }
};
struct ItemRow {
  int32_t GroupID = 0, SlotID = 0, ItemID = 0;
  static void Fields(FieldList& f) {
    f("GroupID", &ItemRow::GroupID)("SlotID", &ItemRow::SlotID)("ItemID", &ItemRow::ItemID);
  }
};

template <class Row>
std::vector<Row> Read(const char* table) {
  try {
    if (const auto text = QelGameDatabaseLoader::ReadTableBytes(table))
      return Json::Read<std::vector<Row>>(*text).value_or(std::vector<Row>());
  } catch (const JsonError& error) {
    LogWarning("[MadClass] {}: {}", table, error.what());
  }
  return {};
}

struct Tables {
  std::unordered_map<uint32_t, uint32_t> groupOf;               // of a character
  std::unordered_map<uint32_t, std::map<int, uint32_t>> items;  // of a group, by slot

  Tables() {
    for (const DataRow& row : Read<DataRow>("MAD_CLASS_CHAR_DATA"))
      if (row.ID > 0 && row.Status != 0) groupOf[row.ID] = row.CharItemGroupID;
    for (const ItemRow& row : Read<ItemRow>("MAD_CLASS_CHAR_ITEM"))
      if (row.GroupID > 0 && row.ItemID > 0) items[row.GroupID][row.SlotID] = row.ItemID;
  }
};

// Slots of the bag are no part of the looks.
void Place(QelMadClassTables::Preview& preview, int slot, uint32_t itemId) {
  using namespace QelInventoryLayout;
  QelItemData* place = slot >= 0 && slot < SlotMax                               ? &preview.Equipped[slot]
                       : slot >= InventoryCosp && slot < InventoryCosp + CospMax ? &preview.Cospre[slot - InventoryCosp]
                                                                                 : nullptr;
  if (!place || itemId == 0) return;
  *place = {};
  place->ItemId = itemId;
  place->Durability = place->Count = 1;
}

}  // namespace

QelMadClassTables::Preview QelMadClassTables::FillPreview(uint32_t charId, std::span<const uint32_t> packetItems) {
  static const Tables tables;
  Preview preview;
  const auto group = tables.groupOf.find(charId);
  if (group != tables.groupOf.end() && tables.items.contains(group->second))
    for (const auto& [slot, item] : tables.items.at(group->second)) Place(preview, slot, item);
  constexpr std::array<int, 10> kPacketEquip = {1, 4, 5, 6, 8, 10, 12, 13, 44, 45};
  for (size_t i = 0; i < std::min(packetItems.size(), kPacketEquip.size()); ++i)
    Place(preview, kPacketEquip[i], packetItems[i]);
  return preview;
}
